#!/usr/bin/env python3
"""Pictures of what players can win and buy, for where no model is filmed.

Run it to write assets/textures/Things/NAME.png. Those that end in "colour" are white: the game lays them over the
picture of the same name, in the colour of the thing. Needs Debian's librsvg2-bin."""
import os
import subprocess

INK, CHALK, SUN, FLAME, LAGOON = "#2B1730", "#FFF8EC", "#FFC92B", "#F0532D", "#087F8A"
METAL, STEEL = "#C9BFC1", "#94858F"


def p(d, fill, more=""):
    return f'<path d="{d}" fill="{fill}" {more}/>'


def line(d, colour, width, more=""):
    return f'<path d="{d}" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round" {more}/>'


def circle(x, y, r, fill):
    return f'<circle cx="{x}" cy="{y}" r="{r}" fill="{fill}"/>'


def put(picture, x, y, scale=1, turn=0):
    return f'<g transform="translate({x} {y}) scale({scale}) rotate({turn})">{picture}</g>'


def nut(x, y, scale):
    return put(p("M0 -9L10 -4V5L0 10L-10 5V-4Z", "#C4740C") + p("M0 -11L10 -6V1L0 6L-10 1V-6Z", SUN)
               + '<ellipse cx="0" cy="-2.5" rx="4.6" ry="3.3" fill="#8A4A0A"/>' + p("M-8.5 -5.5L0 -9.7L8.5 -5.5L0 -8Z", "#FFF1B8"), x, y, scale)


def nuts(*places):
    return "".join(nut(*place) for place in places)


def bucket():
    return (line("M18 44C20 10 80 10 82 44", STEEL, 4)
            + nuts((50, 26, 1.25), (32, 34, 1.25), (68, 34, 1.25), (42, 40, 1.3), (60, 41, 1.3), (27, 44, 1.1), (75, 44, 1.1), (51, 48, 1.3))
            + p("M14 46H86L78 92C77 95 75 96 72 96H28C25 96 23 95 22 92Z", LAGOON) + p("M14 46H34L36 96H28C25 96 23 95 22 92Z", "#1E9AA3")
            + p("M11 43H89V51H11Z", "#1E9AA3") + p("M50 58L62 65V79L50 86L38 79V65Z", SUN) + circle(50, 72, 5.5, LAGOON))


def drop(x, y, scale, fill, light):
    return put(p("M0 -14C-8 -2 -15 6 -15 16A15 15 0 0 0 15 16C15 6 8 -2 0 -14Z", fill) + line("M-8 17A8 8 0 0 0 -2 24", light, 3.5), x, y, scale)


def can():
    return (p("M14 30L34 12H80C86 12 88 15 88 20V88C88 94 85 96 80 96H22C16 96 14 94 14 88Z", LAGOON)
            + p("M14 30L34 12H44L24 34V96H22C16 96 14 94 14 88Z", "#1E9AA3") + p("M46 18H78V28H46Z", "#04525C")
            + put(p("M-10 -5H10V6H-10Z", SUN), 23, 17, turn=-42) + drop(54, 54, 1, CHALK, LAGOON))


def spray(colour):
    """The can without its paint, or the paint alone."""
    if colour:
        return (p("M30 38H72V90C72 94 69 96 65 96H37C33 96 30 94 30 90ZM30 54V78H72V54Z", "#FFF", 'fill-rule="evenodd"') + circle(51, 66, 8, "#FFF")
                + "".join(circle(*place, "#FFF") for place in ((34, 8, 4), (24, 4, 4), (22, 17, 4), (10, 10, 8))))
    return (p("M44 6H58V16H44Z", INK) + p("M38 16H64V26H38Z", METAL) + p("M30 36C30 28 36 25 51 25S72 28 72 36V40H30Z", STEEL)
            + p("M30 54H72V78H30Z", CHALK))


def sticker():
    """Half off its paper."""
    return (put(p("M-40 -34H40V34H-40Z", METAL), 50, 54, turn=-6) + put(p("M-38 -32H20L38 -14V32H-38Z", CHALK), 50, 50, turn=-6)
            + put(p("M20 -32L38 -14H20Z", STEEL), 50, 50, turn=-6) + put(p("M4 -26L-20 6H-4L-8 28L20 -8H4Z", FLAME), 48, 50, turn=-6))


def experience():
    return (p("M50 2L90 16V50C90 74 74 90 50 98C26 90 10 74 10 50V16Z", INK) + p("M50 11L82 22V50C82 69 69 82 50 89C31 82 18 69 18 50V22Z", "#FF8A1F")
            + line("M32 48L50 32L68 48M32 68L50 52L68 68", CHALK, 8, 'stroke-linejoin="round"'))


THINGS = {
    "brass-1": nuts((50, 40, 2), (32, 62, 2), (68, 62, 2)),
    "brass-2": nuts((50, 26, 1.7), (35, 42, 1.7), (65, 42, 1.7), (20, 60, 1.7), (50, 60, 1.7), (80, 60, 1.7), (35, 78, 1.7), (65, 78, 1.7)),
    "brass-3": bucket(),
    "brass-4": put(bucket(), 24, 0, .74) + put(bucket(), 0, 26, .74) + nuts((86, 88, 1.1), (76, 92, 1.1)),
    "octane-1": drop(50, 35, 1.9, "#2CCBC6", CHALK),
    "octane-2": drop(50, 18, 1.1, "#2CCBC6", CHALK) + drop(27, 60, 1.1, "#2CCBC6", CHALK) + drop(73, 60, 1.1, "#2CCBC6", CHALK),
    "octane-3": can(),
    "octane-4": put(can(), 28, 0, .72) + put(can(), 0, 27, .72),
    "experience": experience(),
    "paint": spray(False),
    "paint colour": spray(True),
    "sticker": sticker(),
}

if __name__ == "__main__":
    folder = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Things")
    os.makedirs(folder, exist_ok=True)
    for name, picture in THINGS.items():
        svg = f'<svg xmlns="http://www.w3.org/2000/svg" width="320" height="320" viewBox="0 0 100 100">{picture}</svg>'
        subprocess.run(["rsvg-convert", "-o", f"{folder}/{name}.png"], input=svg.encode(), check=True)
    print(len(THINGS), "things")
