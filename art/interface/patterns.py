"""Draws assets/textures/RiderGear/Patterns: what the skin tool can lay over a garment. White; opaque where it is seen."""
import os
import subprocess

SIZE = 256
STAR = "128 40 150 100 212 104 164 144 180 204 128 170 76 204 92 144 44 104 106 100"
PATTERNS = {
    "empty": "",
    "stripes": '<path d="M0 32h256M0 96h256M0 160h256M0 224h256" stroke="#FFF" stroke-width="32"/>',
    "checks": '<path d="M0 0h128v128H0zM128 128h128v128H128z" fill="#FFF"/>',
    "dots": '<circle cx="64" cy="64" r="36" fill="#FFF"/><circle cx="192" cy="192" r="36" fill="#FFF"/>',
    "zigzag": '<path d="M-32 96 32 32 96 96 160 32 224 96 288 32M-32 224l64-64 64 64 64-64 64 64 64-64" fill="none" stroke="#FFF" stroke-width="28"/>',
    "stars": f'<polygon points="{STAR}" fill="#FFF"/>',
}

if __name__ == "__main__":
    folder = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/RiderGear/Patterns")
    os.makedirs(folder, exist_ok=True)
    for name, marks in PATTERNS.items():
        svg = f'<svg xmlns="http://www.w3.org/2000/svg" width="{SIZE}" height="{SIZE}">{marks}</svg>'
        subprocess.run(["rsvg-convert", "-o", f"{folder}/{name}.png"], input=svg.encode(), check=True)
