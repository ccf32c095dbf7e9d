"""Iceland: black sand, moss and basalt under a low sun. `blender -b --python iceland.py` writes the pieces of its levels."""
import math
import os
import sys

import numpy as np

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import kit
import land
import level
import props
from kit import lerp, mixed, smoothstep
from land import at, noise, rough
from level import around

MOSS, GRASS, LEAF = '#9EA655', '#81924E', '#C4BD6B'


def soil(x, y, rut, lip):
    """Pale where wheels have packed it, so that it stands out from the moss; its lip is dark."""
    ash = mixed('#B3A4A4', (0.7 * smoothstep(-0.3, 0.6, rough(around(x, level.TRACK, 2, y, 1), 3, 4)), '#CDBEB8'), (0.7 * rut, '#75666C'))
    green = mixed(GRASS, (smoothstep(-0.1, 0.5, rough(around(x, level.TRACK, 0.7, y), 3, 7)), MOSS), (smoothstep(0.1, 0.6, rough(around(x, level.TRACK, 0.9, y), 3, 2)), '#6C7C48'))
    edge = smoothstep(1.5, 1.8, abs(y) + 0.20 * rough(around(x, level.TRACK, 1.25, y), 3, 13))
    crust = mixed('#3A2C38', (smoothstep(-0.2, 0.5, rough(around(x, level.TRACK, 0.4, y, 0.11), 3, 6)), '#2C2230'))
    return lerp(lerp(ash, green, edge[..., None]), crust, lip[..., None])


def meadow(length, size):
    """Moss and grass for a tile; its patches are `size` metres wide."""
    def colours(x, y):
        return mixed(GRASS, (smoothstep(-0.2, 0.5, rough(around(x, length, size, y), 3, 7)), MOSS), (smoothstep(0.2, 0.7, rough(around(x, length, size / 2, y), 3, 3)), LEAF),
                     (0.8 * smoothstep(0.25, 0.5, rough(around(x, length, size * 1.5, y), 3, 15)), '#7F7A70'))
    return colours


def moss(x, y):
    return mixed(GRASS, (smoothstep(-0.2, 0.5, rough(at(x * 0.10, y * 0.10), 3, 7)), MOSS), (smoothstep(0.2, 0.7, rough(at(x * 0.2, y * 0.2), 3, 3)), LEAF))


def river(x, y):
    """1 where the river runs, which comes from a pool below the cliffs."""
    bend = 120 + 26 * np.sin(y * 0.075) + 0.25 * (y - 60)
    run = np.exp(-((x - bend) / (4.5 + 0.05 * y)) ** 2) * smoothstep(96, 88, y)
    return np.maximum(run, smoothstep(1.2, 0.7, np.hypot((x - 60) / 26, (y - 34) / 9) + 0.1 * rough(around(x, level.FLOOR, 9, y), 3, 5)))


def floor_relief(x, y):
    return -1.5 + np.maximum(1.5 * rough(around(x, level.FLOOR, 20, y), 3, 8), -0.7) * smoothstep(14, 26, y) + 0.03 * np.maximum(y - 60, 0) * smoothstep(900, 300, y) - 2.6 * river(x, y)


def floor_soil(x, y):
    return lerp(meadow(level.FLOOR, 10)(x, y), kit.rgb('#7A707C'), smoothstep(0.25, 0.6, river(x, y))[..., None])


def peaks(length, base, tall, wide, seed):
    """The crest of a mountain range that repeats: broad peaks `wide` metres apart."""
    def height(x):
        r = sum((1 - abs(noise(around(x, length, wide / 2 ** k), seed + k))) / 2.2 ** k for k in range(4)) / 1.75
        return base + tall * np.clip((r - 0.45) / 0.5, 0, 1.2)
    return height


def snowy(length, snow):
    """Dark rock, moss at the foot, snow in the gullies near the top."""
    def colour(x, z, t):
        gully = rough(around(x, length, length / 90, t * 1.5, 1), 3, 23)
        high = z / z.max()
        return mixed('#6F7460', (smoothstep(0.12, 0.35, high), '#6C6A7C'), (smoothstep(snow - 0.04, snow + 0.06, high + 0.30 * gully), '#FFFFFF'))
    return colour


def coast(ground, things):
    """A beach with the sea behind it, where a lighthouse stands on a rock and boats lie at anchor."""
    sea = kit.material('sea', rough=0.25, gloss=0.5, grain=0.3, grain_size=11)
    near, far = level.coast(ground, sea, lambda x, y: mixed('#7B7079', (smoothstep(-0.2, 0.5, rough(around(x, level.FLOOR, 5, y), 3, 7)), '#8F8389')))
    parts = []
    for x, y, size in ((70, 62, 6.5), (64, 60, 4.2), (76.5, 60.5, 4.6), (71, 56.5, 3.0), (180, 78, 4.5), (186, 80, 7), (20, 96, 5), (131, 40, 1.8), (134, 41.5, 2.6)):
        rock = level.soften(level.finish(land.stone('rock', size, ground, '#6C6474', int(x), 110, 0.6), ground=False))
        parts.append(props.place(rock, x, y, -3.2))
    for o, x, y, z, turn in ((props.lighthouse(), 70, 62, 0.2, 0), (props.boat('main'), 112, 47, -3, 12), (props.boat('second'), 12, 58, -3, -160), (props.boat('main'), 158, 90, -3, 200)):
        parts.append(props.place(level.finish(o, 2.0, mat=things, ground=False), x, y, z, turn))
    for o in parts:
        o.data.transform(o.matrix_basis)
        o.matrix_basis.identity()
    return [kit.merge('Coast', [near] + parts), far]


def volcano(lava, high=150.0, wide=300.0):
    """A mountain that burns: its near half, with glowing streams that come from the crater."""
    a, t = np.meshgrid(np.linspace(math.pi * 1.04, math.pi * 1.96, 70), np.linspace(0, 1, 20), indexing='ij')
    ridges = rough(at(5 * np.cos(a), 5 * np.sin(a), t * 1.2), 3, 5)
    far = lerp(0.13, 1.0, t ** 1.15) * wide * (1 + 0.07 * ridges)
    z = high * ((1 - t) ** 1.7 * (1 + 0.10 * ridges * smoothstep(0, 0.3, t)) + 0.05 * noise(at(6 * a), 3) * smoothstep(0.12, 0, t)) - 8
    way = a + 0.10 * noise(at(t * 5, a * 2), 4)
    stream = sum(smoothstep(wide_, wide_ * 0.3, abs(way - math.pi * at_)) * smoothstep(end, end * 0.5, t) for at_, wide_, end in ((1.36, 0.055, 0.62), (1.47, 0.040, 0.38), (1.56, 0.075, 0.85), (1.68, 0.035, 0.45)))
    rock = mixed('#241C28', (smoothstep(-0.3, 0.5, ridges), '#3A2E3C'), (smoothstep(0.10, 0.0, t), '#C8502A'), (stream, '#FF8A3A'), (smoothstep(0.5, 1.0, stream) * smoothstep(0.6, 0.1, t), '#FFD27A'))
    return land.sheet('Volcano', np.stack([far * np.cos(a), far * np.sin(a), z], -1), rock, lava, 60)


FACE = [(-6, -4.5), (-2, 0.5), (0, 2), (0.5, 11.0), (1.2, 11.8), (4, 12.5), (7, 12.7)]


def pieces():
    ground = kit.material('ground', rough=0.95, gloss=0.06, grain=0.8, grain_size=1.6)
    bank = kit.material('bank', rough=0.95, gloss=0.06, grain=0.8, grain_size=1.6)
    stone = kit.material('stone', rough=0.9, gloss=0.05, grain=0.45, grain_size=9.0)
    hills = kit.material('hills', rough=0.9, gloss=0.05, grain=0.45, grain_size=9.0)
    things = kit.material('props', rough=0.7, gloss=0.15)
    land.strata_image('earth', land.EARTH, [(0.60, '#6A5C66'), (0.14, '#C98A5A'), (0.70, '#574B58'), (0.30, '#83727A'), (0.55, '#4D4350'), (0.10, '#D8C7B4')],
                      '#A2949C', seed=4)
    land.columns_image('strata', land.WALL, ('#5D5672', '#7D7590', '#A39AAD'), 6)
    land.fall_image()
    cut = kit.material('cut', rough=0.95, gloss=0.03, texture='earth')
    wall = kit.material('wall', rough=0.9, gloss=0.05, texture='strata')
    water = kit.material('water', '#7FC0CF', rough=0.2, gloss=0.6, grain=0.35, grain_size=14)
    white = kit.material('white water', rough=0.6, gloss=0.2, texture='fall', glow=0.25)

    made = [level.shade_tile(level.track(soil, ground, cut), level.TRACK, 1.0),
            level.shade_tile(level.bank(meadow(level.BANK, 3.3), bank), level.BANK, 1.0),
            *level.floor(floor_relief, floor_soil, stone, water, -2.6),
            *coast(ground, things),
            level.finish(volcano(kit.material('lava', rough=0.95, gloss=0.03, glow=0.9, haze=0.35)), 12, 24, 0, ground=False)]

    def cliff(name, path, steps, seed, falls):
        o = level.soften(level.finish(land.cliff(name, path, steps, stone, wall, moss, 1.0, 0.9, 1.8, seed, vary=0.1), 12, 64, 0.14, ground=False))
        water = [level.finish(part, 0.5, 16, 0, ground=False) for x, wide in falls for part in land.waterfall(o, x, wide, white)]
        made.append(kit.merge(name, [o] + water))
    cliff('Cliff 1', [(-84, 56), (-72, 28), (-52, 9), (-30, 1), (-8, 0), (14, 3), (38, 0), (62, 10), (80, 30), (90, 58)], FACE, 1, [(-8, 2.0), (-5.9, 0.8), (36, 1.1)])
    cliff('Cliff 2', [(-60, 50), (-50, 26), (-30, 6), (0, 0), (26, 4), (46, 20), (56, 48)], [(a, b * 0.82) for a, b in FACE], 3, [(8, 1.3)])
    for k, (y, length, base, tall, wide, snow) in enumerate(((330, 520, 16, 42, 110, 0.90), (680, 940, 34, 130, 250, 0.72), (1150, 1500, 80, 210, 430, 0.58))):
        made.append(level.ridge(f'Mountains {k + 1}', y, length, peaks(length, base, tall, wide, 31 + 5 * k), snowy(length, snow), hills, 0.28 * y, 150, 14))
    made += level.clouds((3, 5, 11))

    def thing(name, o, **more):
        made.append(level.named(name, level.finish(o, mat=things, **more)))
    thing('House', props.turf_house(), reach=3)
    thing('Church', props.church(), reach=3)
    thing('Barn', props.barn(), reach=3)
    thing('Laundry', props.laundry())
    for k in range(2):
        thing(f'Snag {k + 1}', props.snag(k, 3.0 + 1.2 * k))
    made.append(level.named('Cairn', level.finish(props.cairn(ground, ('#8B8292', '#766E80', '#A0949C'), 2))))
    for k in range(3):
        thing(f'Sheep {k + 1}', props.sheep(k + 1))
        thing(f'Tuft {k + 1}', props.tuft('#C9C860', k))
    pillars = kit.material('pillar', '#8A8194', rough=0.8, gloss=0.12)
    for k, (wide, seed) in enumerate(((4.4, 3), (2.6, 5))):     # as deep as the cut earth that they stand in front of
        thing(f'Columns {k + 1}', level.group([(props.columns(wide, lambda x: -0.45 - 0.45 * abs(np.sin(x * 1.3 + k)), -60, pillars, seed), 0, -0.62)]), ground=False)
    thing('Marker', props.marker(1.35))
    thing('Flags', level.group([(props.flag(3.0, 'main', 2), -0.65, 0), (props.flag(3.0, 'second', 0), 0.5, 0)]))
    thing('Fence', props.fence(5.2, 3))
    made += level.stones(ground, ('#8B8292', '#766E80', '#A0949C'))
    thing('Start', props.arch(props.start_sign('main'), 'old_wood', 'wood', '#8DB255'))
    thing('Finish', props.arch(props.finish_sign(), 'old_wood', 'second', '#8DB255'))
    thing('Barrier', props.barrier())
    thing('Arm', props.arm(), ground=False)
    return made


if __name__ == '__main__':
    kit.reset()
    level.export('Iceland', pieces())
