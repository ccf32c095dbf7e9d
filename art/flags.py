#!/usr/bin/python3
"""Draws the flags in assets/flags that are made of bands, crosses and discs. The others are missing."""

from math import cos, pi, sin
from pathlib import Path

from PIL import Image, ImageDraw

WIDTH = 250
FINE = 4  # drawn so many times larger, for smooth edges

black, white, gold = "#000000", "#ffffff", "#ffce00"
red, orange, yellow, green, blue, light = "#d21034", "#ff7a00", "#fcd116", "#00843d", "#0f3f93", "#5fb4e5"

# nation: height by width, then the colours of the bands from the top, with their shares where they differ
LYING = {
    "at": (2 / 3, red, white, red),
    "am": (1 / 2, red, blue, orange),
    "bg": (3 / 5, white, green, red),
    "bo": (2 / 3, red, yellow, green),
    "bw": (2 / 3, (light, 9), (white, 1), (black, 4), (white, 1), (light, 9)),
    "co": (2 / 3, (yellow, 2), blue, red),
    "cr": (3 / 5, blue, white, (red, 2), white, blue),
    "de": (3 / 5, black, red, gold),
    "ee": (7 / 11, "#0072ce", black, white),
    "es": (2 / 3, red, (yellow, 2), red),
    "ga": (3 / 4, green, yellow, blue),
    "gm": (2 / 3, (red, 6), (white, 1), (blue, 4), (white, 1), (green, 6)),
    "hu": (1 / 2, red, white, green),
    "id": (2 / 3, red, white),
    "lt": (3 / 5, yellow, green, red),
    "lu": (3 / 5, red, white, "#00a3e0"),
    "lv": (1 / 2, ("#9d2235", 2), white, ("#9d2235", 2)),
    "mc": (4 / 5, red, white),
    "mu": (2 / 3, red, blue, yellow, green),
    "nl": (2 / 3, "#ae1c28", white, "#21468b"),
    "pl": (5 / 8, white, red),
    "ru": (2 / 3, white, blue, red),
    "sl": (2 / 3, green, white, light),
    "th": (2 / 3, red, white, (blue, 2), white, red),
    "ua": (2 / 3, "#0057b7", "#ffd700"),
    "ye": (2 / 3, red, white, black),
}
# the same from the left
STANDING = {
    "be": (13 / 15, black, yellow, red),
    "ci": (2 / 3, orange, white, green),
    "fr": (2 / 3, "#002654", white, "#ce1126"),
    "gn": (2 / 3, red, yellow, green),
    "ie": (1 / 2, green, white, orange),
    "it": (2 / 3, "#008c45", white, "#cd212a"),
    "ml": (2 / 3, green, yellow, red),
    "ng": (1 / 2, green, white, green),
    "pe": (2 / 3, red, white, red),
    "ro": (2 / 3, "#002b7f", yellow, "#ce1126"),
    "td": (2 / 3, "#002664", yellow, "#c60c30"),
}
# nation: units high and wide, ground, then for each cross its colour, its edges from the left and from the top
CROSSES = {
    "ch": (32, 32, "#da291c", (white, (13, 19), (13, 19), 6)),
    "dk": (28, 37, "#c8102e", (white, (12, 16), (12, 16), 0)),
    "fi": (11, 18, white, ("#002f6c", (5, 8), (4, 7), 0)),
    "fo": (16, 22, white, ("#005eb8", (6, 10), (6, 10), 0), ("#ef3340", (7, 9), (7, 9), 0)),
    "is": (18, 25, "#02529c", (white, (7, 11), (7, 11), 0), ("#dc1e35", (8, 10), (8, 10), 0)),
    "no": (16, 22, "#ba0c2f", (white, (6, 10), (6, 10), 0), ("#00205b", (7, 9), (7, 9), 0)),
    "se": (10, 16, "#006aa7", ("#fecc02", (5, 7), (4, 6), 0)),
}
# nation: height by width, ground, disc, the middle from the left and the radius as shares of the width
DISCS = {
    "bd": (3 / 5, "#006a4e", "#f42a41", 0.45, 0.2),
    "jp": (2 / 3, white, "#bc002d", 0.5, 0.2),
    "pw": (5 / 8, "#0099ff", "#ffff00", 0.45, 0.1875),
}


class Flag:
    """A flag whose places are given as shares of its width and height."""

    def __init__(self, ratio, ground=white):
        self.ratio = ratio
        self.picture = Image.new("RGB", (WIDTH * FINE, round(WIDTH * ratio) * FINE), ground)
        self.draw = ImageDraw.Draw(self.picture)

    def polygon(self, colour, *points):
        width, height = self.picture.size
        self.draw.polygon([(x * width, y * height) for x, y in points], fill=colour)

    def box(self, colour, left, top, right, bottom):
        width, height = self.picture.size
        self.draw.rectangle(
            (round(left * width), round(top * height), round(right * width) - 1, round(bottom * height) - 1),
            fill=colour)

    def star(self, colour, x, y, radius):
        """Around a point, with a radius as a share of the width."""
        corners = [(pi * i / 5, radius * (1 if i % 2 == 0 else 0.382)) for i in range(10)]
        self.polygon(colour, *((x + r * sin(a), y - r * cos(a) / self.ratio) for a, r in corners))

    def save(self, nation):
        small = self.picture.resize((WIDTH, self.picture.height // FINE), Image.LANCZOS)
        folder = Path(__file__).parent.parent / "assets" / "flags"
        folder.mkdir(exist_ok=True)
        small.save(folder / f"{nation}.png", optimize=True)


def bands(ratio, *colours, standing=False):
    flag = Flag(ratio)
    shares = [band if isinstance(band, tuple) else (band, 1) for band in colours]
    total = sum(share for _, share in shares)
    start = 0
    for colour, share in shares:
        end = start + share / total
        flag.box(colour, *((start, 0, end, 1) if standing else (0, start, 1, end)))
        start = end
    return flag


def crosses(height, width, ground, *layers):
    flag = Flag(height / width, ground)
    for colour, (left, right), (top, bottom), margin in layers:
        flag.box(colour, left / width, margin / height, right / width, 1 - margin / height)
        flag.box(colour, margin / width, top / height, 1 - margin / width, bottom / height)
    return flag


def disc(ratio, ground, colour, x, radius):
    flag = Flag(ratio, ground)
    width, height = flag.picture.size
    flag.draw.ellipse(((x - radius) * width, height / 2 - radius * width,
                       (x + radius) * width, height / 2 + radius * width), fill=colour)
    return flag


def united_states():
    flag = bands(10 / 19, *([("#b31942", 1), (white, 1)] * 6), ("#b31942", 1))
    flag.box("#0a3161", 0, 0, 0.4, 7 / 13)
    for row in range(9):
        for column in range(row % 2, 11, 2):
            flag.star(white, 0.4 * (column + 1) / 12, 7 / 13 * (row + 1) / 10, 0.0162)
    return flag


def united_kingdom():
    """In units of a thirtieth of the height."""
    flag = Flag(1 / 2, "#012169")

    def stripe(colour, start, end, low, high):
        """Along a diagonal, from one point to another; low and high are the distances of its edges."""
        (x, y), (to_x, to_y) = start, end
        length = ((to_x - x) ** 2 + (to_y - y) ** 2) ** 0.5
        side = (-(to_y - y) / length, (to_x - x) / length)
        flag.polygon(colour, *(((px + d * side[0]) / 60, (py + d * side[1]) / 30)
                               for px, py, d in ((x, y, low), (to_x, to_y, low), (to_x, to_y, high), (x, y, high))))

    middle, corners = (30, 15), ((-6, -3), (66, -3), (66, 33), (-6, 33))
    for corner in corners:
        stripe(white, middle, corner, -3, 3)
    for corner in corners:
        stripe("#c8102e", middle, corner, -2, 0)
    for colour, half in ((white, 5), ("#c8102e", 3)):
        flag.box(colour, (30 - half) / 60, 0, (30 + half) / 60, 1)
        flag.box(colour, 0, (15 - half) / 30, 1, (15 + half) / 30)
    return flag


for nation, flag in LYING.items():
    bands(*flag).save(nation)
for nation, flag in STANDING.items():
    bands(*flag, standing=True).save(nation)
for nation, flag in CROSSES.items():
    crosses(*flag).save(nation)
for nation, flag in DISCS.items():
    disc(*flag).save(nation)
united_states().save("us")
united_kingdom().save("gb")
