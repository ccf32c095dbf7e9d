"""The quarry: ochre terraces round turquoise lakes. `blender -b --python quarry.py` writes the pieces of its levels."""
import os
import sys

import numpy as np
from mathutils import Matrix
from mathutils.bvhtree import BVHTree

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import kit
import land
import level
import props
from kit import lerp, mixed, smoothstep
from land import at, noise, rough
from level import around


def soil(x, y, rut, lip):
    """Pale where wheels have packed it, so that it stands out from the bank; its lip is dark."""
    top = mixed('#EDC08A', (0.7 * smoothstep(-0.3, 0.6, rough(around(x, level.TRACK, 2, y, 1), 3, 4)), '#F9DDB0'), (0.75 * rut, '#B87444'),
                (0.7 * smoothstep(1.5, 2.0, abs(y) + 0.2 * rough(around(x, level.TRACK, 1, y), 2, 8)), '#C98450'))
    crust = mixed('#5A2A20', (smoothstep(-0.2, 0.5, rough(around(x, level.TRACK, 0.4, y, 0.11), 3, 6)), '#46201C'))
    return lerp(top, crust, lip[..., None])


def bank_soil(x, y):
    return mixed('#D08A4C', (smoothstep(-0.2, 0.7, rough(around(x, level.BANK, 2.5, y), 3, 12)), '#E2A566'), (0.7 * smoothstep(4.5, 2.2, y), '#B06A38'))


def floor_soil(x, y):
    return mixed('#EDB878', (smoothstep(-0.1, 0.7, rough(around(x, level.FLOOR, 8, y), 3, 9)), '#D99A5E'))


def dust(x, y):
    return mixed('#EDB878', (smoothstep(-0.1, 0.7, rough(at(x * 0.12, y * 0.12, 0), 3, 9)), '#D99A5E'))


def floor_relief(x, y):
    basin = smoothstep(1.15, 0.75, np.hypot((x - 115) / 68, (y - 58) / 33) + 0.12 * rough(around(x, level.FLOOR, 14, y), 3, 5))
    return -1.9 + 0.5 * rough(around(x, level.FLOOR, 20, y), 3, 8) * smoothstep(14, 24, y) - 3.2 * basin


STRATA = [(4.2, '#D98A52'), (1.3, '#F3C48E'), (2.6, '#BF6C42'), (0.7, '#F7D6A8'), (3.4, '#E2A065'), (1.0, '#A95A3C'), (2.4, '#EBB37A')]
WALL = [(-4, -3.4), (-1.5, -0.9), (0, 0.8), (0.5, 4.6), (1.0, 5.0), (5, 5.2), (5.6, 9.4), (6.2, 9.8), (12, 10.0), (12.8, 15.0), (13.6, 15.4), (16, 15.5)]
HIGH = [(-12, -5), (-3, 1), (0, 4), (1.5, 14), (3, 15), (14, 16), (16, 27), (18, 28), (34, 29), (37, 40), (40, 41), (46, 41.5)]


def mesa(length, base, tall, seed):
    """Flat-topped mountains that repeat."""
    def height(x):
        n = noise(around(x, length, length / 5), seed)
        return base + tall * (0.55 * smoothstep(-0.02, 0.10, n) + 0.30 * smoothstep(0.22, 0.30, n) + 0.05 * noise(around(x, length, length / 30), 2))
    return height


def mesa_colour(x, z, t):
    return mixed('#C07B62', (smoothstep(0.30, 0.5, t), '#D59A7C'), (smoothstep(0.75, 0.8, t), '#E3B294'))


def pines(o, places):
    """Pine trees on a terrace, as part of it: (x, y, size) each."""
    rock = BVHTree.FromPolygons(*kit.world_mesh([o]))
    trees = []
    for k, (x, y, size) in enumerate(places):
        tree = props.pine(5.2 * size, '#4F7F58', k)
        tree.data.transform(Matrix.Translation(rock.ray_cast((x, y, 99), (0, 0, -1))[0]))
        trees.append(level.finish(tree, 1.5, 24, mat=kit.material('props'), ground=False))
    return kit.merge(o.name, [o] + trees)


def wood(seed, count, wide, deep, colours):
    """Some tall pines as one piece, `wide` metres along the track."""
    r = np.random.RandomState(seed)
    return level.group([(props.pine(r.uniform(7, 12), colours[k % len(colours)], seed + k), wide * ((k + r.uniform(0.2, 0.8)) / count - 0.5), r.uniform(0, deep))
                        for k in range(count)])


def pieces():
    ground = kit.material('ground', rough=0.95, gloss=0.06, grain=0.9, grain_size=1.6)
    bank = kit.material('bank', rough=0.95, gloss=0.06, grain=0.9, grain_size=1.6)
    stone = kit.material('stone', rough=0.9, gloss=0.08, grain=0.6, grain_size=9.0)
    hills = kit.material('hills', rough=0.9, gloss=0.08, grain=0.6, grain_size=9.0)
    things = kit.material('props', rough=0.65, gloss=0.2)
    land.strata_image('earth', land.EARTH, [(0.55, '#BE7A4A'), (0.30, '#DDA56C'), (0.75, '#A9623F'), (0.16, '#EFC998'), (0.60, '#99553A'), (0.45, '#C78A58')],
                      '#E3BF98', seed=4)
    land.strata_image('strata', land.WALL, STRATA, seed=6)
    wall = kit.material('wall', rough=0.95, gloss=0.04, texture='strata')
    cut = kit.material('cut', rough=0.95, gloss=0.03, texture='earth')
    water = kit.material('water', '#22A7A4', rough=0.2, gloss=0.30, grain=0.35, grain_size=14)

    made = [level.shade_tile(level.track(soil, ground, cut), level.TRACK, 1.0),
            level.shade_tile(level.bank(bank_soil, bank), level.BANK, 1.0),
            *level.floor(floor_relief, floor_soil, stone, water, -2.65)]

    def cliff(name, path, steps, seed, along, up, jag, trees=()):
        o = level.soften(level.finish(land.cliff(name, path, steps, stone, wall, dust, along, up, jag, seed, smooth=60), 12, 64, 0.14, ground=False))
        made.append(pines(o, trees) if trees else o)
    cliff('Terrace 1', [(-58, 44), (-48, 24), (-33, 8), (-10, 0), (9, 3), (27, 0), (45, 9), (56, 25), (62, 46)], WALL, 1, 1.1, 0.9, 1.3,
          [(-26, 8.5, 0.9), (-23, 8, 1.15), (11, 12, 1.0), (14.5, 13, 0.8), (17, 11.5, 1.2)])
    cliff('Terrace 2', [(-44, 42), (-36, 20), (-21, 5), (0, 0), (19, 5), (33, 18), (42, 42)], [(a, b * 0.8) for a, b in WALL], 5, 1.1, 0.9, 1.4,
          [(-10, 11.5, 1.0), (-6.5, 10.5, 0.75), (13, 7, 1.1)])
    cliff('Far terrace 1', [(-120, 90), (-98, 38), (-52, 8), (0, 0), (44, 10), (92, 40), (118, 95)], HIGH, 9, 3.2, 2.6, 2)
    cliff('Far terrace 2', [(-88, 80), (-70, 30), (-30, 4), (18, 0), (58, 22), (84, 80)], [(a, b * 0.75) for a, b in HIGH], 12, 3.2, 2.6, 2)
    made.append(level.ridge('Mesas', 560, 700, mesa(700, 16, 62, 3), mesa_colour, hills, 90))
    made.append(level.ridge('Far mesas', 1050, 1300, mesa(1300, 28, 150, 7), mesa_colour, hills, 150))
    made += level.clouds((3, 8, 11))

    def thing(name, o, **more):
        made.append(level.named(name, level.finish(o, mat=things, **more)))
    thing('Digger', props.digger())
    thing('Truck', props.truck())
    thing('Containers', level.group([(props.container('main'), 0, 0), (props.container('yellow'), 6.6, 0.6)]))
    thing('Tower', props.tower(), reach=6)
    thing('Cone', props.cone())
    thing('Pine', props.pine(4.2, '#4F7F58', 1))
    for k, count in enumerate((3, 4, 5)):
        thing(f'Wood {k + 1}', wood(7 + 10 * k, count, 3.4 * count, 5, ('#3F6F5E', '#4C7F66', '#35605A')), reach=3)
    thing('Heap 1', props.heap(2.4, 1))
    thing('Heap 2', level.group([(props.heap(1.7, 2), -2.6, 0.5), (props.heap(2.3, 3), 1.2, 0)]))
    thing('Tyres 1', level.group([(props.tyres(4, 1), -0.7, 0.05), (props.tyres(3, 2), 0, 0.2), (props.tyres(2, 3), 0.68, 0)]))
    thing('Tyres 2', level.group([(props.tyres(3, 4), -0.36, 0), (props.tyres(4, 5), 0.33, 0.1)]))
    thing('Flags', level.group([(props.flag(3.0, 'second', 2), -0.65, 0), (props.flag(3.0, 'main', 0), 0.5, 0)]))
    thing('Arrows', props.arrows(2))
    thing('Fence', props.fence(5.2, 3))
    for k in range(3):
        thing(f'Tuft {k + 1}', props.tuft('#D8A94F', k))
        thing(f'Fern {k + 1}', props.tuft('#7FA65C', 10 + k, 16, 0.5))
    made += level.stones(ground, ('#D08A52', '#E2A56C', '#B9683F'))
    thing('Start', props.arch(props.start_sign()))
    thing('Finish', props.arch(props.finish_sign(), 'second', 'main'))
    thing('Barrier', props.barrier())
    thing('Arm', props.arm(), ground=False)
    return made


if __name__ == '__main__':
    kit.reset()
    level.export('Quarry', pieces())
