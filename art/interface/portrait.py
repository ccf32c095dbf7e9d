"""The picture of players who have chosen none: `python3 portrait.py` cuts it out of the rider on Screens/face."""
from pathlib import Path

from PIL import Image

TEXTURES = Path(__file__).resolve().parents[2] / 'assets' / 'textures'
SIDE = 300

face = Image.open(TEXTURES / 'Screens' / 'face.png').convert('RGBA').crop((100, 20, 460, 380))
face = face.resize((SIDE, SIDE), Image.LANCZOS)
ground = Image.linear_gradient('L').resize((SIDE, SIDE))
portrait = Image.composite(Image.new('RGBA', face.size, '#087F8A'), Image.new('RGBA', face.size, '#6FB0B4'), ground)
portrait.alpha_composite(face)
portrait.convert('RGB').save(TEXTURES / 'ProfilePictures' / 'DefaultProfilePicture.png', optimize=True)
