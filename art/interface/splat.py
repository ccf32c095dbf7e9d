"""Draws assets/textures/Events/Splat.png: a splash of mud, for a number."""
import math
import os
import random
import subprocess

COLOUR, WIDTH, HEIGHT, DROPS = "#8A5430", 76, 60, 11

numbers = random.Random(3)
points = []
for i in range(2 * DROPS):
    reach = (0.72, 1)[i % 2] * numbers.uniform(0.86, 1.1)
    points.append((WIDTH / 2 * reach * math.cos(math.pi * i / DROPS), HEIGHT / 2 * reach * math.sin(math.pi * i / DROPS)))
middles = [((a[0] + b[0]) / 2, (a[1] + b[1]) / 2) for a, b in zip(points, points[1:] + points[:1])]
path = f"M{middles[-1][0]:.1f} {middles[-1][1]:.1f}" + "".join(
    f"Q{p[0]:.1f} {p[1]:.1f} {m[0]:.1f} {m[1]:.1f}" for p, m in zip(points, middles))
drops = "".join(f'<circle cx="{WIDTH * x}" cy="{HEIGHT * y}" r="{r}"/>'
                for x, y, r in ((0.62, -0.42, 4), (-0.6, 0.44, 5), (0.64, 0.34, 3), (-0.56, -0.5, 3)))
svg = (f'<svg xmlns="http://www.w3.org/2000/svg" width="224" height="168" viewBox="-56 -42 112 84">'
       f'<g fill="{COLOUR}"><path d="{path}"/>{drops}</g></svg>')
target = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Events/Splat.png")
subprocess.run(["rsvg-convert", "-o", target], input=svg.encode(), check=True)
