"""A rider on his bike as a plain white shape, which the track editor tints: assets/textures/Things/rider.png.

His axles are 148 units apart, 0.57 of the picture's width; his tyres stand on its lower edge, in its middle.
"""
import os
import subprocess

WHITE = 'fill="#FFF"'
LINE = 'fill="none" stroke="#FFF" stroke-linecap="round" stroke-linejoin="round"'

SHAPES = (
    "M50 -40L88 -46L102 -18L88 4H56L46 -14Z",  # engine
    "M72 -46L92 -66L108 -52L94 -34Z",
    "M36 -82L4 -92L-44 -108C-52 -108 -52 -101 -44 -98L8 -72L40 -58Z",  # tail, seat, tank, front fender
    "M62 -74L14 -78L26 -48L62 -42Z",
    "M102 -92C84 -86 62 -82 24 -86L4 -93L6 -85L26 -75L74 -70Z",
    "M116 -92L132 -56L106 -36L78 -50L66 -72L96 -90Z",
    "M108 -78C132 -84 170 -76 196 -46C168 -60 140 -62 114 -60Z",
    "M116 -108L131 -104L130 -78L117 -76Z",
    "M54 -20L54 -36L76 -36L75 -22L91 -15V-7H55Z",  # boot, back
    "M16 -114C16 -134 36 -162 66 -178C84 -186 99 -176 97 -160C86 -146 68 -124 50 -104C34 -97 17 -102 16 -114Z",
)
HELMET = (
    "M76 -196C74 -220 92 -232 108 -230C116 -230 122 -226 126 -221L126 -212L112 -210L110 -198L116 -190L132 -192L134 -180L118 -174H96C84 -176 77 -184 76 -196Z",
    "M106 -231L148 -230L141 -218L116 -215Z",
)
LINES = (
    (9, "M0 0L62 -16"), (8, "M60 -14L58 -56L100 -82"), (6, "M100 -50C116 -36 108 -4 84 -2"), (13, "M30 -50L-14 -68"),
    (7, "M148 0L112 -88"), (11, "M148 0L134 -34"), (6, "M112 -90L106 -106L96 -110"),
    (22, "M30 -116L86 -96L64 -34"), (19, "M80 -64L65 -30"), (17, "M80 -162L126 -142"), (13, "M126 -142L101 -112"),
)

if __name__ == "__main__":
    parts = [f'<path d="{d}" {WHITE}/>' for d in SHAPES]
    parts += [f'<path d="{d}" stroke-width="{width}" {LINE}/>' for width, d in LINES]
    parts += [f'<g transform="translate(12 18) rotate(8 104 -200)">{"".join(f"<path d={chr(34)}{d}{chr(34)} {WHITE}/>" for d in HELMET)}</g>']
    parts += [f'<circle cx="99" cy="-110" r="9" {WHITE}/>']
    for x in (0, 148):
        parts.append(f'<circle cx="{x}" r="30" fill="none" stroke="#FFF" stroke-width="11"/><circle cx="{x}" r="7" {WHITE}/>'
                     f'<circle cx="{x}" r="35.5" fill="none" stroke="#FFF" stroke-width="5" stroke-dasharray="5.3 4"/>')
    svg = f'<svg xmlns="http://www.w3.org/2000/svg" width="416" height="416" viewBox="-56 -222 260 260">{"".join(parts)}</svg>'
    path = os.path.join(os.path.dirname(os.path.abspath(__file__)), "../../assets/textures/Things/rider.png")
    subprocess.run(["rsvg-convert", "-o", path], input=svg.encode(), check=True)
