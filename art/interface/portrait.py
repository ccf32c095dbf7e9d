"""The picture of players who have chosen none, that of their opponents, and those of the riders whom the server brings
along: `python3 portrait.py` cuts them out of the riders on Screens/face and Screens/rival."""
from pathlib import Path

from PIL import Image, ImageColor

ASSETS = Path(__file__).resolve().parents[2] / 'assets'
SIDE = 300
RIDER_SIDE = 160
# How far the colours of a rider are turned, of 256, and the colours behind him, below and above.
RIDERS = [(0, '#087F8A', '#6FB0B4'), (24, '#8E2FA8', '#C48BD4'), (60, '#F0532D', '#F9A98F'), (96, '#2766C8', '#8FB2E6'),
          (120, '#FF8A1F', '#FFC48A'), (144, '#3E7D3A', '#9CC39A'), (168, '#C4740C', '#F2C27A'), (196, '#43294A', '#97829C'),
          (216, '#1F7F3A', '#8FC49E'), (236, '#7A6559', '#C2B3A9')]
OPPONENT = (0, '#FF8A1F', '#FFB878')  # as on the search for one
ground = Image.linear_gradient('L').resize((SIDE, SIDE))


def cut(name):
    picture = Image.open(ASSETS / f'textures/Screens/{name}.png').convert('RGBA').crop((100, 20, 460, 380))
    return picture.resize((SIDE, SIDE), Image.LANCZOS)


def turn(picture, hue):
    """The same picture with all colours turned: somebody else's gear."""
    if not hue:
        return picture
    alpha, (colour, strength, light) = picture.getchannel('A'), picture.convert('RGB').convert('HSV').split()
    strength = strength.point(lambda value: value * .66)
    turned = Image.merge('HSV', (colour.point(lambda value: (value + hue) % 256), strength, light)).convert('RGBA')
    turned.putalpha(alpha)
    return turned


def portrait(face, hue, below, above):
    colours = [Image.new('RGBA', face.size, ImageColor.getrgb(colour)) for colour in (below, above)]
    picture = Image.composite(*colours, ground)
    picture.alpha_composite(turn(face, hue))
    return picture.convert('RGB')


face = cut('face')
pictures = ASSETS / 'textures/ProfilePictures'
portrait(face, *RIDERS[0]).save(pictures / 'DefaultProfilePicture.png', optimize=True)
portrait(cut('rival'), *OPPONENT).save(pictures / 'DefaultOpponentPicture.png', optimize=True)
for number, rider in enumerate(RIDERS[1:], 1):
    picture = portrait(face, *rider).resize((RIDER_SIDE, RIDER_SIDE), Image.LANCZOS)
    picture.save(ASSETS / f'data/Riders/{number}.png', optimize=True)
