#!/usr/bin/python3
"""Makes the sounds of the game: ./make.py for all, ./make.py music or another module's name for a part."""

import sys
from importlib import import_module

for name in sys.argv[1:] or ("engine", "effects", "interface", "music"):
    import_module(name).write_all()
