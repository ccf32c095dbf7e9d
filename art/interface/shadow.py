"""Draws assets/textures/Things/shadow.png: the soft shadow below a thing on a card; white, to be tinted."""
import os
import subprocess

svg = '''<svg xmlns="http://www.w3.org/2000/svg" width="128" height="32">
<radialGradient id="s" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="16" gradientTransform="translate(64 16) scale(4 1)">
<stop offset="0" stop-color="#FFF"/><stop offset=".45" stop-color="#FFF" stop-opacity=".72"/><stop offset="1" stop-color="#FFF" stop-opacity="0"/></radialGradient>
<rect width="128" height="32" fill="url(#s)"/></svg>'''
target = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Things/shadow.png")
subprocess.run(["rsvg-convert", "-o", target], input=svg.encode(), check=True)
