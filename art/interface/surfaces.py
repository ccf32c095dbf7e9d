"""Draws assets/textures/Surfaces: a piece of each surface that a track can have, for the buttons that paint it."""
import os
import random
import subprocess

WIDTH, HEIGHT = 148, 136


def pebbles(seed):
    """Light stones of many sizes."""
    dice = random.Random(seed)
    return "".join(
        f'<ellipse cx="{dice.uniform(8, 140):.0f}" cy="{dice.uniform(8, 128):.0f}" rx="{dice.uniform(7, 17):.0f}" '
        f'ry="{dice.uniform(5, 10):.0f}" fill="#E0A070" opacity=".7"/>' for _ in range(13))


def ripples():
    """As wind leaves them."""
    waves = "".join(f"M-8 {y}q20 -16 40 0t40 0t40 0t40 0" for y in range(14, 140, 27))
    return f'<path d="{waves}" fill="none" stroke="#FFF0C0" stroke-width="8" opacity=".75"/>'


def puddles():
    """Water that catches the light."""
    out = ""
    for x, y, radius in ((46, 34, 40), (112, 72, 32), (40, 106, 28)):
        out += f'<ellipse cx="{x}" cy="{y}" rx="{radius}" ry="13" fill="#8FB6B4" opacity=".75"/>'
        out += (f'<path d="M{x - radius * .7:.0f} {y - 3}h{radius * .7:.0f}" stroke="#FFF" stroke-width="6" '
                'stroke-linecap="round" opacity=".8"/>')
    return out


SURFACES = {"Dirt": ("#A0562B", pebbles(4)), "Sand": ("#E3AE4B", ripples()), "Mud": ("#5B4038", puddles())}

if __name__ == "__main__":
    folder = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Surfaces")
    os.makedirs(folder, exist_ok=True)
    for name, (colour, marks) in SURFACES.items():
        svg = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH}" height="{HEIGHT}">'
               f'<rect width="100%" height="100%" fill="{colour}"/>{marks}</svg>')
        subprocess.run(["rsvg-convert", "-o", f"{folder}/{name}.png"], input=svg.encode(), check=True)
