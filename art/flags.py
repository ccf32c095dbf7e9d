#!/usr/bin/env python3
"""Draws assets/flags, one for each nation of assets/data/Nations.csv, from the npm package flag-icons."""

import csv
import io
import subprocess
import tarfile
import tempfile
from pathlib import Path

from PIL import Image

PACKAGE = "flag-icons@7.6.0"
WIDTH = 250
COLOURS = 128

assets = Path(__file__).resolve().parent.parent / "assets"


def draw(svg):
    png = subprocess.run(["rsvg-convert", "--width", str(WIDTH), "--background-color", "white"], input=svg, capture_output=True, check=True).stdout
    return Image.open(io.BytesIO(png)).convert("RGB").quantize(COLOURS, dither=Image.Dither.NONE)


with tempfile.TemporaryDirectory() as folder:
    subprocess.run(["npm", "pack", "--silent", PACKAGE], cwd=folder, check=True, stdout=subprocess.DEVNULL)
    with tarfile.open(next(Path(folder).glob("*.tgz"))) as package:
        read = lambda name: package.extractfile(f"package/{name}").read()
        (assets / "flags/LICENSE").write_bytes(read("LICENSE"))
        with open(assets / "data/Nations.csv", encoding="utf-8-sig") as nations:
            for nation, *_ in csv.reader(nations):
                name = nation.lower()
                draw(read(f"flags/4x3/{name}.svg")).save(assets / f"flags/{name}.png", optimize=True)
