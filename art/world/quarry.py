"""The quarry: ochre terraces round a turquoise lake. `blender -b --python quarry.py` writes its model."""
import os
import sys

import bpy
import numpy as np

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import kit
import land
import light
import props
import race
from kit import lerp, smoothstep
from land import at, mixed, noise, rough

LIGHT = light.Light(sun='#FFDCA6', strength=1.5, azimuth=-44, height=49, softness=1.2, sky='#C4BCEE', earth='#DE9A66', fill=0.60,
                  zenith='#3F97BE', middle='#A3D2D4', horizon='#FFE6C6', glow=0.25,
                  fog=((0, 0, '#FFD9A6'), (16, 0.0, '#FFD9A6'), (45, 0.14, '#FFD2A4'), (110, 0.42, '#F9C9AC'), (260, 0.70, '#EFC6B8'),
                       (600, 0.84, '#DDC3C8'), (1500, 0.95, '#EAD3CC')))
EYE, LOOK = (0.5, -11.0, 2.9), (0.5, 0, 2.30)


def soil(x, y, rut, lip):
    top = mixed('#E9A968', (0.7 * smoothstep(-0.3, 0.6, rough(at(x * 0.5, y), 3, 4)), '#F4C386'), (0.8 * rut, '#B06A36'),
                (0.5 * smoothstep(1.2, 2.0, abs(y)), '#D9954F'),
                (0.85 * smoothstep(1.25, 0.75, np.hypot((x + 0.4) / 2.7, y / 1.9) + 0.15 * rough(at(x, y), 3, 6)), '#9C5E36'))
    crust = mixed('#9A5630', (smoothstep(-0.2, 0.5, rough(at(x * 2.5, y * 9), 3, 6)), '#7C4228'))
    return lerp(top, crust, lip[..., None])


def dust(x, y):
    return mixed('#EDB878', (smoothstep(-0.1, 0.7, rough(at(x * 0.12, y * 0.12, 0), 3, 9)), '#D99A5E'))


STRATA = [(4.2, '#D98A52'), (1.3, '#F3C48E'), (2.6, '#BF6C42'), (0.7, '#F7D6A8'), (3.4, '#E2A065'), (1.0, '#A95A3C'), (2.4, '#EBB37A')]


def build(puddle=False):
    ground = kit.material('ground', rough=0.95, gloss=0.06, grain=0.9, grain_size=1.6)
    stone = kit.material('stone', rough=0.9, gloss=0.08, grain=0.6, grain_size=9.0)
    land.strata_image('earth', land.EARTH, [(0.55, '#BE7A4A'), (0.30, '#DDA56C'), (0.75, '#A9623F'), (0.16, '#EFC998'), (0.60, '#99553A'), (0.45, '#C78A58')],
                      '#E3BF98', seed=4)
    land.strata_image('strata', land.WALL, STRATA, cracks=0.35, seed=6)
    wall_rock = kit.material('wall', rough=0.95, gloss=0.04, texture='strata')
    cut = kit.material('cut', rough=0.95, gloss=0.03, texture='earth')
    height = land.profile([(-16, 0.2), (-10, 0.0), (-7.2, 0.15), (-5.2, 1.00), (-4.3, 1.52), (-3.95, 1.52), (-3.5, 0.9), (-3.0, 0.18), (-1, 0.0),
                           (1.6, 0.05), (3.0, 0.70), (4.0, 1.28), (4.7, 1.32), (6.4, 0.62), (8.5, 0.05), (16, 0.3)])
    near = land.track(height, -13, 13, soil, ground, cut)
    x, y = np.meshgrid(np.linspace(-26, 26, 120), np.linspace(14, 2.0, 34), indexing='ij')
    z = height(x) * smoothstep(7, 2, y) * 0.9 - 0.25 + 0.35 * rough(at(x * 0.25, y * 0.3), 4, 31) - 1.6 * smoothstep(6, 14, y)
    near.append(land.sheet('shoulder', np.stack([x, y, z], -1),
                           mixed('#DC9C5C', (smoothstep(-0.2, 0.7, rough(at(x * 0.4, y * 0.4), 3, 12)), '#EDB878')), ground))

    def behind(x, y):
        return float(np.interp(x, *[a for a in (np.linspace(-16, 16, 200), height(np.linspace(-16, 16, 200)))])) * float(smoothstep(7, 2, y)) * 0.9 - 0.25
    boulders = [land.stone('boulder', 1, ground, c, k, 110) for k, c in enumerate(('#D08A52', '#E2A56C', '#B9683F'))]
    r = np.random.RandomState(4)
    near += land.scatter(boulders, [(x, y, behind(x, y), s) for x, y, s in [(-9.5, 4.2, .8), (-8.3, 3.6, .4), (7.4, 4.4, .9), (8.6, 3.7, .45), (1.2, 5.6, .5), (2.0, 5.2, .28),
                                    (-1.6, 6.5, .45)] + [(r.uniform(-12, 12), r.uniform(2.6, 8), r.uniform(.06, .2)) for _ in range(45)]], 2)
    stuff = [props.place(props.tyres(4, 1), -2.9, 2.75, 0.0), props.place(props.tyres(3, 2), -2.2, 2.9, -0.05), props.place(props.tyres(2, 3), -1.55, 2.75, -0.05),
             props.place(props.flag(3.0, 'second', 0), -5.35, 2.6, 0.85), props.place(props.flag(3.0, 'main', 2), -6.4, 2.6, 0.4),
             props.place(props.arrows(2), 0.9, 3.1, -0.15, -4), props.place(props.fence(5.2, 3), 6.9, 2.9, 0.15, 3)]
    tufts = [props.tuft('#D8A94F', k) for k in range(3)]
    near += land.scatter(tufts, [(x, y, behind(x, y) + 0.22, r.uniform(0.8, 1.6)) for x, y in zip(r.uniform(-12, 12, 40), r.uniform(2.4, 6, 40))], 5, 0.0)
    near += land.scatter(tufts, [(x, -1.80, float(height(x)) + 0.10, r.uniform(0.7, 1.2)) for x in (-7.6, -7.1, -2.35, 2.0, 2.3, 6.0, 7.9, 8.3)], 7, 0.0)
    near += stuff
    if puddle:
        mud = kit.material('mud', '#4C6E6C', rough=0.05, gloss=0.9)
        x, y = np.meshgrid(np.linspace(-2.6, 1.9, 30), np.linspace(1.5, -1.4, 20), indexing='ij')
        near.append(land.sheet('mud', np.stack([x, y, 0.005 + 0 * x], -1), np.ones((*x.shape, 3)), mud))
    # the quarry floor with its lake
    far = []
    x, y = np.meshgrid(np.linspace(-1, 1, 130), np.geomspace(900, 13, 70), indexing='ij')
    x = x * (60 + y * 0.8)
    basin = smoothstep(1.15, 0.75, np.hypot((x - 6) / 40, (y - 52) / 27) + 0.12 * rough(at(x * 0.07, y * 0.07), 3, 5))
    z = -1.9 + 0.5 * rough(at(x * 0.05, y * 0.05), 3, 8) - 3.2 * basin
    far.append(land.sheet('floor', np.stack([x, y, z], -1), dust(x, y), stone))
    water = kit.material('water', '#22A7A4', rough=0.2, gloss=0.30)
    x, y = np.meshgrid(np.linspace(-60, 70, 20), np.linspace(95, 20, 12), indexing='ij')
    lake = land.sheet('lake', np.stack([x, y, -2.65 + 0 * x], -1), mixed('#FFFFFF', (0 * x, '#FFFFFF')), water)
    wall = [(-4, -2.2), (-1.5, -0.9), (0, 0.8), (0.5, 4.6), (1.0, 5.0), (5, 5.2), (5.6, 9.4), (6.2, 9.8), (12, 10.0), (12.8, 15.0), (13.6, 15.4), (40, 16)]
    far.append(land.cliff('terrace left', [(-60, 30), (-34, 35), (-23, 42), (-18, 54), (-20, 72), (-30, 95)], wall, stone, wall_rock, dust, 0.8, 0.7, 1.3, 1))
    far.append(land.cliff('terrace right', [(36, 120), (27, 92), (30, 70), (38, 57), (52, 50), (90, 48)],
                          [(a, b * 0.9) for a, b in wall], stone, wall_rock, dust, 0.9, 0.8, 1.4, 5))
    high = [(-12, -3), (-3, 1), (0, 4), (1.5, 14), (3, 15), (14, 16), (16, 27), (18, 28), (34, 29), (37, 40), (40, 41), (120, 44)]
    far.append(land.cliff('terrace far', [(-190, 130), (-90, 150), (-45, 170), (-20, 230), (-12, 330)], high, stone, wall_rock, dust, 2.6, 2.2, 3.6, 9))
    far.append(land.cliff('terrace far', [(62, 330), (66, 230), (84, 180), (120, 160), (200, 150)], [(a, b * 0.8) for a, b in high], stone, wall_rock, dust, 2.6, 2.2, 3.6, 12))
    for k, (y, base, tall) in enumerate(((560, 18, 62), (1050, 30, 150))):
        def butte(x):
            n = noise(at(x * 4.2 / y, 5 + k), 3)
            return base + tall * (0.55 * smoothstep(-0.02, 0.10, n) + 0.30 * smoothstep(0.22, 0.30, n) + 0.05 * noise(at(x * 25 / y, 1), 2))
        far.append(land.hills('mesa', y, -y, y, butte, lambda x, y, z, t: mixed('#C07B62', (smoothstep(0.30, 0.5, t), '#D59A7C'), (smoothstep(0.75, 0.8, t), '#E3B294')), stone, 0.10, 260, 10))
        far[-1].location.z = -8     # no sky below them
    far.append(props.place(props.digger(), 13.5, 25, -1.9, 172, 1.15))
    far.append(props.place(props.tower(), 15, 122, -1.5, 8, 1.1))
    trees = [props.pine(4.5, '#4F7F58', k) for k in range(3)]
    far += land.scatter(trees, [(x, y, z, r.uniform(0.7, 1.3)) for x, y, z in
                                [(-34, 46, 10.2), (-31, 47, 10.2), (-29, 50, 10.2), (-27, 42, 5.2), (-38, 41, 5.2), (37, 64, 4.6), (40, 62, 4.6), (46, 60, 4.6), (52, 66, 9.0), (57, 66, 9.0)]], 3, 0)
    clouds = kit.material('cloud', '#FFFFFF', rough=1, gloss=0, haze=0.45, glow=0.12)
    sky = [land.cloud((-640, 1300, 285), 120, clouds, 3), land.cloud((650, 1300, 210), 80, clouds, 8),
           land.cloud((-130, 1350, 230), 60, clouds, 11)]
    for o in trees + tufts + boulders:
        o.location = (0, -60, -60)
    return near, far + sky, [lake]


if __name__ == '__main__':
    kit.reset()
    near, far, water = build(puddle=light.wanted())
    kit.ambient(near, reach=1.0, rays=32, vary=0, edge=0.12)
    kit.ambient(far, reach=12, rays=24, vary=0, edge=0.14)
    print('triangles', kit.triangles(*near, *far, *water))
    if light.wanted():
        dirt = kit.material('dirt', rough=1, gloss=0)
        race.jump(-1.35, 1.95, 13, (-0.09, -0.02), 6, -4, yaw=-9, roll=6)
        path = [(-1.45, 2.05), (-2.3, 2.0), (-3.3, 1.85), (-4.2, 1.62), (-5.2, 1.15), (-7.0, 0.45)]
        race.trail(path, EYE, '#FFEFD6')
        race.clods(path, dirt, '#9A5A30')
        light.camera(EYE, LOOK, 36)
        light.render('quarry', LIGHT, samples=int(os.environ.get('SAMPLES', 200)))
    light.export('Quarry', near + far + water)
