"""Draws assets/textures/Maps: the land of each zone of the career with the road between its tracks, and a small view
of it for the list of zones.

A road begins at the lower left, runs back and forth over three ledges, and ends at the boss on the right. Around a
screen of 1280 x 720 there is more land, for screens of other shapes."""
import io
import math
import os
import random
import subprocess

from PIL import Image

W, H = 1280, 720
BESIDE, ABOVE = 200, 120
ROWS, COLUMNS, BOSS = (452, 316, 180), (148, 344, 540, 736), (1064, 220)    # where the career's menu has its buttons
INK = "#2B1730"
TARGET = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Maps")

# sky above and below, far hills, the tops of three ledges with their faces, plants, the road and its edge
ZONES = [
    ("#57B8CF", "#E9F2C2", "#A9C79A", (("#BFD07E", "#94A95A"), ("#A6C168", "#7A9448"), ("#8CB055", "#4F6C38")), "#5C7F3C", "#F2DDA4", "#7C6234"),
    ("#55B9C4", "#FFE0A6", "#D9A08A", (("#F1C58E", "#D9A070"), ("#EDB06A", "#C67A45"), ("#E79C50", "#A8532B")), "#8E8A45", "#FFE9BC", "#8A4A1C"),
    ("#5FB4DA", "#F3F4EE", "#C9D6E0", (("#F4F0E6", "#D2CCC4"), ("#EAE4D8", "#BDB4AE"), ("#DFD7CA", "#978C8C")), "#B9B08A", "#FFFFFF", "#8B7F86"),
    ("#7FB3B4", "#DDE7CB", "#8FB3A2", (("#8FB07C", "#66845E"), ("#6F9868", "#4B6B4C"), ("#557F52", "#2F4A38")), "#2F5A40", "#D8C08E", "#4A4030"),
    ("#7C97B4", "#C9D8DC", "#8CA5B5", (("#8FA89A", "#6C8580"), ("#718F86", "#4F6C70"), ("#58787A", "#30484F")), "#3D6258", "#C7BFA6", "#3F4648"),
    ("#6A4560", "#F0916A", "#7C5263", (("#8A6467", "#6A4750"), ("#6E4C55", "#4E333F"), ("#553844", "#33202C")), "#3B2530", "#E8A27C", "#2B1A24"),
]


def mix(a, b, share):
    pairs = [(int(a[i:i + 2], 16), int(b[i:i + 2], 16)) for i in (1, 3, 5)]
    return "#" + "".join(f"{round(x + (y - x) * share):02X}" for x, y in pairs)


def smooth(points):
    """A path through points, as soft curves."""
    path = f"M{points[0][0]:.1f} {points[0][1]:.1f}"
    for i in range(len(points) - 1):
        before, a, b, after = points[max(i - 1, 0)], points[i], points[i + 1], points[min(i + 2, len(points) - 1)]
        path += "C" + " ".join(f"{v:.1f}" for v in (
            a[0] + (b[0] - before[0]) / 6, a[1] + (b[1] - before[1]) / 6,
            b[0] - (after[0] - a[0]) / 6, b[1] - (after[1] - a[1]) / 6, *b))
    return path


def fade(key, top, bottom):
    return (f'<linearGradient id="{key}" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{top}"/>'
            f'<stop offset="1" stop-color="{bottom}"/></linearGradient>')


def road():
    nodes = [(COLUMNS[i if row % 2 == 0 else 3 - i], ROWS[row] + 22) for row in range(3) for i in range(4)] + [(BOSS[0], ROWS[2] + 22)]
    path = f"M{nodes[0][0]} {nodes[0][1]}"
    for (ax, ay), (bx, by) in zip(nodes, nodes[1:]):
        side = 96 if ax > 400 else -96
        path += f"L{bx} {by}" if ay == by else f"C{ax + side} {ay - 6} {bx + side} {by + 6} {bx} {by}"
    return path


def land(number, sky, low, far, ledges, plant, lane, edge):
    r = random.Random(number)
    left, right, bottom = -BESIDE - 60, W + BESIDE + 60, H + ABOVE
    below = f"L{right} {bottom}L{left} {bottom}Z"
    along = range(left, right + 40, 40)
    defs, body = [fade("sky", sky, low)], [f'<rect x="{left}" y="{-ABOVE}" width="{right - left}" height="{ABOVE + 320}" fill="url(#sky)"/>']
    body.append(f'<path d="{smooth([(x, 178 - r.uniform(10, 92)) for x in range(left, right + 76, 76)])}{below}" fill="{far}"/>')
    for i, ((top, face), y) in enumerate(zip(ledges, reversed(ROWS))):
        phase = r.uniform(0, 6)
        crest = [(x, y - 10 + 9 * math.sin(x / 130 + phase)) for x in along]
        foot = [(x, y + 60 + 5 * math.sin(x / 70 + phase)) for x in along]
        defs.append(fade(f"face{i}", face, mix(face, INK, 0.28)))
        body.append(f'<path d="{smooth(crest)}{below}" fill="{top}"/>')
        for _ in range(20):
            x, size = r.uniform(left, right), r.uniform(9, 19)
            ground = y - 6 + 9 * math.sin(x / 130 + phase)
            body.append(f'<path d="M{x - size:.0f} {ground:.0f}q{size * .2:.0f} {-size * 1.3:.0f} {size:.0f} {-size * 1.4:.0f}'
                        f'q{size * .9:.0f} {size * .1:.0f} {size:.0f} {size * 1.4:.0f}z" fill="{mix(plant, top, r.uniform(0, .4))}"/>')
        body.append(f'<path d="{smooth(foot)}{below}" fill="{mix(top, "#FFFFFF", .4)}"/>')
        body.append(f'<path d="{smooth([(x, y + 4) for x, y in foot])}{below}" fill="url(#face{i})"/>')
        for _ in range(34):
            body.append(f'<path d="M{r.uniform(left, right):.0f} {y + 72:.0f}v{r.uniform(10, 40):.0f}" stroke="{mix(face, INK, .4)}" '
                        'stroke-width="4" stroke-linecap="round" opacity=".4"/>')
    for colour, width, opacity in ((edge, 30, .55), (lane, 20, .85)):
        body.append(f'<path d="{road()}" fill="none" stroke="{colour}" stroke-opacity="{opacity}" stroke-width="{width}" stroke-linecap="round"/>')
    defs.append(f'<linearGradient id="shade" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{INK}" stop-opacity="0"/>'
                f'<stop offset="1" stop-color="{INK}" stop-opacity=".9"/></linearGradient>')
    body.append(f'<rect x="{left}" y="540" width="{right - left}" height="180" fill="url(#shade)"/>'
                f'<rect x="{left}" y="719.5" width="{right - left}" height="{ABOVE + 1}" fill="{INK}" opacity=".9"/>')
    return (-BESIDE, -ABOVE, W + 2 * BESIDE, H + 2 * ABOVE), "".join(defs), "".join(body)


def view(_, sky, low, far, ledges, *rest):
    """The upper part of a small plate; the lower one is for its name."""
    hill = ledges[1][1]
    return (0, 0, 184, 108), fade("sky", sky, low), (
        '<rect width="184" height="60" fill="url(#sky)"/>'
        f'<path d="M0 40L30 22L62 40L96 16L140 44L184 26V60H0Z" fill="{far}"/><path d="M0 50L36 30L66 46L108 24L150 48L184 38V60H0Z" fill="{hill}"/>'
        f'<rect y="47" width="184" height="61" fill="{mix(hill, INK, .9)}"/>')


def save(name, drawing, scale=1):
    (x, y, w, h), defs, body = drawing
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{x} {y} {w} {h}" width="{w * scale}" height="{h * scale}"><defs>{defs}</defs>{body}</svg>'
    picture = subprocess.run(["rsvg-convert"], input=svg.encode(), capture_output=True, check=True).stdout
    flat = Image.open(io.BytesIO(picture)).convert("RGB").quantize(128, dither=Image.Dither.FLOYDSTEINBERG)
    flat.save(os.path.join(TARGET, name + ".png"), optimize=True)


os.makedirs(TARGET, exist_ok=True)
for number, zone in enumerate(ZONES, 1):
    save(f"zone{number}", land(number, *zone))
    save(f"view{number}", view(number, *zone), 2)
