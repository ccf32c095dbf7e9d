"""Draws assets/textures/Screens/rays.png: the rays of a low sun, which fade outwards; white, to be tinted."""
import math
import os
import subprocess

SIDE, RAYS = 512, 12
half = SIDE / 2


def corner(turn, distance):
    return f"{half + distance * math.cos(turn):.1f} {half + distance * math.sin(turn):.1f}"


rays = "".join(f"M{half} {half}L{corner(i * math.tau / RAYS, half)}L{corner((i + .45) * math.tau / RAYS, half)}Z" for i in range(RAYS))
svg = f'''<svg xmlns="http://www.w3.org/2000/svg" width="{SIDE}" height="{SIDE}">
<radialGradient id="f"><stop offset="0" stop-color="#FFF"/><stop offset=".35" stop-color="#FFF" stop-opacity=".5"/><stop offset="1" stop-color="#FFF" stop-opacity="0"/></radialGradient>
<radialGradient id="g"><stop offset="0" stop-color="#FFF" stop-opacity=".8"/><stop offset=".7" stop-color="#FFF" stop-opacity="0"/></radialGradient>
<path d="{rays}" fill="url(#f)"/><circle cx="{half}" cy="{half}" r="{half}" fill="url(#g)"/></svg>'''
target = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Screens/rays.png")
subprocess.run(["rsvg-convert", "-o", target], input=svg.encode(), check=True)
