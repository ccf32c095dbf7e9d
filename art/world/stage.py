"""Where bikes and riders are shown: a round stage, and the winners' podium.
`blender -b --python stage.py` writes their models."""
import os
import sys

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import kit
import light
import props
from kit import box, join, lathe

WIDE, DEEP = 1.3, 1.1                 # metres, of each winner's place
PLACES = ((0, 0.66), (-WIDE, 0.45), (WIDE, 0.32))     # first to third: along x, and how high


def stage(radius=1.55, high=0.16):
    p = props.paints()
    parts = [lathe('top', [(0.01, high), (radius - 0.03, high), (radius, high - 0.03)], p['light'], 64),
             lathe('band', [(radius, high - 0.03), (radius, high - 0.09)], p['second'], 64),
             lathe('foot', [(radius, high - 0.09), (radius, 0.0)], p['main'], 64)]
    for o in parts:
        props.lay_down(o, (0, 0, 0))
    return join('stage', parts)


def podium():
    p, parts = props.paints(), []
    for x, high in PLACES:
        parts.append(box('place', (x, 0, high / 2), (WIDE - 0.01, DEEP, high), p['light'], 0.03))
        parts.append(box('edge', (x, 0, high - 0.05), (WIDE + 0.02, DEEP + 0.03, 0.07), p['second'], 0.015))
    return join('podium', parts)


if __name__ == '__main__':
    for name, build in (('Stage', stage), ('Podium', podium)):
        kit.reset()
        o = build()
        kit.ambient([o], reach=0.4, rays=40, edge=0.08, vary=0.05)
        light.export(name, [o])
