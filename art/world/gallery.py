"""What the gallery shows its figures with: steps to fall down and a ball to reach for.
`blender -b --python gallery.py` writes their models."""
import math
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import kit
import light
import props
from kit import box, join, lathe

STEP, RISE, DEEP, COUNT = 0.5, 0.33, 2.2, 6   # metres, as the colliders of Gallery/Ragdoll


def steps():
    """Boxes of falling height along x, each with a painted edge."""
    p, parts = props.paints(), []
    for k in range(COUNT):
        high = RISE * (COUNT - k)
        x = STEP * (k + 0.5)
        parts.append(box('step', (x, 0, high / 2 - 0.02), (STEP, DEEP, high - 0.04), p['old_wood'], 0.012))
        parts.append(box('tread', (x + 0.01, 0, high - 0.03), (STEP + 0.02, DEEP + 0.04, 0.06), p['wood'], 0.012))
        parts.append(box('edge', (x + STEP / 2 - 0.02, 0, high - 0.028), (0.09, DEEP + 0.045, 0.066), p['light' if k % 2 else 'second'], 0.012))
    return join('steps', parts)


def ball(radius=0.11):
    """Two bowls with a light band between them."""
    p = props.paints()

    def ring(degrees):
        return radius * math.cos(math.radians(degrees)), radius * math.sin(math.radians(degrees))
    parts = [lathe('top', [ring(a) for a in (89, 75, 60, 45, 30, 15)], p['second'], 24),
             lathe('band', [ring(a) for a in (15, 0, -15)], p['light'], 24),
             lathe('low', [ring(a) for a in (-15, -30, -45, -60, -75, -89)], p['main'], 24)]
    for o in parts:
        props.lay_down(o, (0, 0, 0))
    return join('ball', parts)


if __name__ == '__main__':
    for name, build in (('Steps', steps), ('Ball', ball)):
        kit.reset()
        o = build()
        kit.ambient([o], reach=0.4, rays=40, edge=0.08, vary=0.05)
        light.export(name, [o])
