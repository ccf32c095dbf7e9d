"""Draws assets/textures/Screens/backdrop.png: late sun, leaning bands of light and far hills, behind screens full of cards."""
import math
import os
import subprocess

WIDTH, HEIGHT = 1280, 720


def hills(y, height, phase, colour, foot, rim):
    """One row of hills whose foot sinks into another colour, with light on its edge."""
    points = []
    for x in range(-40, WIDTH + 80, 40):
        wave = math.sin(x / 210 + phase) + .55 * math.sin(x / 93 + 2 * phase) + .25 * math.sin(x / 41 + 3 * phase)
        points.append(f"{x} {y - height * (.5 + wave / 3.6):.1f}")
    line = "M" + "L".join(points)
    return (f'<linearGradient id="h{y}" x1="0" y1="0" x2="0" y2="1"><stop stop-color="{colour}"/><stop offset="1" stop-color="{foot}"/></linearGradient>'
            f'<path d="{line}V{HEIGHT}H-40Z" fill="url(#h{y})"/><path d="{line}" fill="none" stroke="{rim}" stroke-width="5" stroke-linejoin="round"/>')


bands = "".join(f'<path d="M{x + 100} 0h{width}L{x + width} {HEIGHT}H{x}Z" fill="#FFF" opacity="{opacity}"/>'
                for x, width, opacity in ((120, 130, .16), (420, 300, .12), (900, 90, .16), (1060, 260, .1)))
svg = f'''<svg xmlns="http://www.w3.org/2000/svg" width="{WIDTH}" height="{HEIGHT}">
<linearGradient id="sky" x1="0" y1="0" x2="0" y2="1"><stop stop-color="#7CC9C9"/><stop offset=".24" stop-color="#FFE3AC"/>
<stop offset=".62" stop-color="#F3AE62"/><stop offset="1" stop-color="#B5582F"/></linearGradient>
<rect width="{WIDTH}" height="{HEIGHT}" fill="url(#sky)"/>{bands}
{hills(630, 80, 1.9, "#C97A45", "#A34E2D", "#F7BE78")}{hills(706, 70, 4.2, "#9C4A2C", "#6E2E28", "#D98A50")}</svg>'''
target = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Screens/backdrop.png")
subprocess.run(["rsvg-convert", "-o", target], input=svg.encode(), check=True)
