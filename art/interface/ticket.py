"""Draws assets/textures/Ticket.png: an entry ticket with bitten edges, to be stretched between its corners of 32 pixels."""
import os
import subprocess

SIDE, BITE, STEP = 128, 5, 16
bites = "".join(f'<circle cx="{x}" cy="{y}" r="{BITE}"/>'
                for i in range(SIDE // STEP) for x, y in ((0, i * STEP + 8), (SIDE, i * STEP + 8)))
svg = f'''<svg xmlns="http://www.w3.org/2000/svg" width="{SIDE}" height="{SIDE}">
<mask id="m"><rect width="{SIDE}" height="{SIDE}" fill="#FFF"/><g fill="#000">{bites}</g></mask>
<g mask="url(#m)"><rect width="{SIDE}" height="{SIDE}" rx="6" fill="#FFC92B"/>
<rect x="14" y="10" width="{SIDE - 28}" height="{SIDE - 20}" rx="8" fill="none" stroke="#C4740C" stroke-width="4"/></g></svg>'''
target = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Ticket.png")
subprocess.run(["rsvg-convert", "-o", target], input=svg.encode(), check=True)
