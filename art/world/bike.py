"""The dirt bike. `blender -b --python bike.py` writes its model."""
import math
import os
import sys

import numpy as np

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import kit
import light
from kit import block, both, box, hull, join, lathe, lerp, material, mesh, shell, tube

REAR, FRONT, BASE = 0.331, 0.356, 1.45                  # wheel radii, wheel base
RAKE = math.radians(27)
UP = np.array([-math.sin(RAKE), 0, math.cos(RAKE)])     # along the fork
AHEAD = np.array([math.cos(RAKE), 0, math.sin(RAKE)])   # across the fork
AXLE = np.array([BASE, 0, FRONT])
PIVOT = (0.56, 0, 0.45)

COLOURS = dict(main='#0E9FA6', second='#FF4F1F', light='#FFF3DC', dark='#2B2430')


def steer(along, ahead=0.0, y=0.0):
    """A point on the fork, measured from the front axle."""
    return AXLE + UP * along + AHEAD * ahead + [0, y, 0]


def materials(colours):
    c = {**COLOURS, **colours}
    return dict(
        plastic=material('plastic', rough=0.27, gloss=0.55, texture='graphics'),
        main=material('main', c['main'], rough=0.27, gloss=0.55),
        second=material('second', c['second'], rough=0.35, gloss=0.4),
        plate=material('plate', c['light'], rough=0.4, gloss=0.4),
        dark=material('dark', c['dark'], rough=0.6, gloss=0.25),
        seat=material('seat', '#3A3038', rough=0.8, gloss=0.12),
        rubber=material('rubber', '#3B3335', rough=0.9, gloss=0.10),
        alloy=material('alloy', '#C6CBD6', rough=0.30, gloss=0.4, metal=0.65),
        cast=material('cast', '#7C757A', rough=0.5, gloss=0.3, metal=0.35),
        pipe=material('pipe', '#D9B98C', rough=0.25, gloss=0.5, metal=0.75))


# ---------------------------------------------------------------- wheels

def knobs(radius, width, rows, mat):
    """Two blocks on the crown, then two on the shoulders, all round the tyre."""
    vertices, faces = [], []
    for row in range(rows):
        pattern = ((-0.21, 0.17, 0), (0.21, 0.17, 0)) if row % 2 else ((-0.43, 0.13, 42), (0, 0.13, 0), (0.43, 0.13, -42))
        for side, half, lean in pattern:
            a = 2 * math.pi * row / rows
            out, along = np.array([math.cos(a), 0, math.sin(a)]), np.array([-math.sin(a), 0, math.cos(a)])
            c, s = math.cos(math.radians(lean)), math.sin(math.radians(lean))
            top, across = out * c + np.array([0, -s, 0]), np.array([0, c, 0]) + out * s
            foot = out * (radius - 0.026 - (0.016 if lean else 0)) + np.array([0, side * width, 0])
            long = math.pi * radius / rows * (0.62 if lean == 0 else 0.70)
            first = len(vertices)
            for high, slim in ((0, 1.0), (0.026, 0.80)):
                vertices += [foot + top * high + along * long * i * slim + across * half * width * j * slim
                             for i, j in ((-1, -1), (1, -1), (1, 1), (-1, 1))]
            faces += [(first + 4, first + 5, first + 6, first + 7)]
            faces += [(first + k, first + (k + 1) % 4, first + 4 + (k + 1) % 4, first + 4 + k) for k in range(4)]
    return mesh('knobs', vertices, faces, mat)


def brake(radius, metal, arms):
    """A disc and the arms that hold it to the hub."""
    y = -0.052
    rotor = lathe('disc', [(radius, y + 0.003), (radius, y - 0.003), (radius - 0.034, y - 0.003), (radius - 0.034, y + 0.003)],
                  metal, 28, closed=True)
    for k, v in enumerate(rotor.data.vertices):      # a wavy edge sheds mud
        v.co.xz *= 1 + (0.035 if k % 4 < 2 else -0.035)
    parts = [rotor]
    for k in range(5):
        a = 2 * math.pi * k / 5
        parts.append(tube('arm', [(0.03 * math.cos(a), y, 0.03 * math.sin(a)),
                                  ((radius - 0.03) * math.cos(a + 0.5), y, (radius - 0.03) * math.sin(a + 0.5))],
                          0.006, arms, sides=4, steps=1, caps=False))
    return parts


def wheel(name, centre, radius, width, rows, disc, m):
    w = width / 2
    tyre = [(radius - 0.086, 0.55 * w), (radius - 0.070, 0.86 * w), (radius - 0.046, w), (radius - 0.026, 0.80 * w),
            (radius - 0.016, 0.36 * w)]
    tyre += [(r, -y) for r, y in reversed(tyre)]
    rim = radius - 0.078
    parts = [lathe('tyre', tyre, m['rubber'], 30),
             knobs(radius, width, rows, m['rubber']),
             lathe('rim', [(rim + 0.002, 0.030), (rim - 0.008, 0.012), (rim - 0.008, -0.012), (rim + 0.002, -0.030),
                           (rim - 0.020, -0.018), (rim - 0.025, 0), (rim - 0.020, 0.018)][::-1], m['second'], 30, closed=True),
             lathe('hub', [(0.016, 0.075), (0.020, 0.045), (0.044, 0.036), (0.044, 0.026), (0.026, 0.014),
                           (0.026, -0.014), (0.044, -0.026), (0.044, -0.036), (0.020, -0.045), (0.016, -0.075)],
                   m['cast'], 12, caps=True)]
    for k in range(28):
        side = 1 if k % 2 else -1
        turn = 2 * math.pi * k / 28
        lead = turn + (0.75 if k % 4 < 2 else -0.75)
        parts.append(tube('spoke', [(0.042 * math.cos(lead), side * 0.031, 0.042 * math.sin(lead)),
                                    ((rim - 0.015) * math.cos(turn), side * 0.006, (rim - 0.015) * math.sin(turn))],
                          0.0032, m['alloy'], sides=3, steps=1, caps=False))
    wheel = join(name, parts + brake(disc, m['alloy'], m['dark']))
    wheel.location = centre
    return wheel


# ---------------------------------------------------------------- moving parts

def swingarm(m):
    arm = block('arm', [(-0.05, 0.305), (0.05, 0.300), (0.34, 0.355), (0.58, 0.405), (0.60, 0.450), (0.57, 0.490),
                        (0.40, 0.475), (0.04, 0.362), (-0.05, 0.360)], -0.128, -0.098, m['alloy'], 0.008)
    parts = both(arm)
    parts.append(tube('bridge', [(0.42, -0.10, 0.42), (0.42, 0.10, 0.42)], 0.03, m['alloy'], steps=1))
    parts += both(lathe('nut', [(0.020, -0.128), (0.020, -0.142), (0.012, -0.146)], m['dark'], 8, (0, 0, REAR), caps=True))
    # the chain side
    parts.append(lathe('sprocket', [(0.105, 0.082), (0.105, 0.076), (0.072, 0.076), (0.072, 0.082)], m['second'], 24,
                       (0, 0, REAR), closed=True))
    loop = [(0.11 * math.cos(a), 0.079, REAR + 0.11 * math.sin(a)) for a in np.linspace(1.6, 4.6, 8)]
    loop += [(0.60 + 0.035 * math.cos(a), 0.079, 0.45 + 0.035 * math.sin(a)) for a in np.linspace(-1.5, 1.5, 5)]
    parts.append(tube('chain', loop, 0.008, m['dark'], sides=4, steps=1, closed=True))
    parts.append(block('guard', [(0.10, 0.405), (0.42, 0.490), (0.40, 0.505), (0.08, 0.418)], 0.06, 0.10, m['dark'], 0.004))
    return join('swingarm', parts, PIVOT)


def shock(m):
    low, high = np.array([0.40, 0, 0.50]), np.array([0.53, 0, 0.86])
    way = high - low
    turns, sides = 6.5, 7
    coil = []
    for i in range(int(turns * sides) + 1):
        a, t = 2 * math.pi * i / sides, i / (turns * sides)
        u = np.array([way[2], 0, -way[0]]) / np.linalg.norm(way)
        coil.append(low + way * (0.16 + 0.60 * t) + 0.042 * (math.cos(a) * u + math.sin(a) * np.array([0, 1, 0])))
    parts = [tube('spring', coil, 0.0095, m['second'], sides=4, steps=1),
             tube('body', [low, low + way * 0.55], 0.020, m['alloy'], steps=1),
             tube('top', [low + way * 0.5, high], 0.030, m['dark'], steps=1)]
    return join('shock', parts, tuple(high))


def fork(m):
    """Everything that turns with the handlebar and does not slide."""
    parts = []
    for y in (-0.108, 0.108):
        parts.append(tube('leg', [steer(0.34, 0, y), steer(0.36, 0, y), steer(0.64, 0, y), steer(0.70, 0, y), steer(0.90, 0, y)],
                          [0.030, 0.033, 0.033, 0.030, 0.030], m['dark'], sides=10, steps=1))
        parts.append(tube('cap', [steer(0.90, 0, y), steer(0.915, 0, y)], [0.024, 0.020], m['second'], steps=1))
    for along, deep in ((0.655, 0.045), (0.845, 0.036)):
        a, b = steer(along), steer(along + deep)
        outline = [a - AHEAD * 0.055, a + AHEAD * 0.035, b + AHEAD * 0.035, b - AHEAD * 0.055]
        parts.append(block('clamp', [(p[0], p[2]) for p in outline], -0.145, 0.145, m['alloy'], 0.012))
    # handlebar: rises from the clamp, bends out and sweeps back to the grips
    bar = [steer(0.945, 0, 0), steer(0.945, 0, 0.09), steer(0.965, -0.01, 0.15), steer(1.02, -0.055, 0.22),
           steer(1.035, -0.085, 0.30), steer(1.035, -0.125, 0.41)]
    whole = [p * [1, -1, 1] for p in bar[:0:-1]] + bar
    parts.append(tube('bar', whole, 0.0135, m['second'], sides=8, steps=2))
    parts += both(tube('post', [steer(0.88, 0, -0.05), steer(0.955, 0, -0.05)], 0.018, m['dark'], steps=1))
    parts.append(tube('pad', [steer(1.005, -0.02, -0.13), steer(1.005, -0.02, 0.13)], 0.030, m['main'], sides=8, steps=1))
    grip = [p * [1, -1, 1] for p in (lerp(bar[4], bar[5], 0.12), lerp(bar[4], bar[5], 0.15), lerp(bar[4], bar[5], 0.96), bar[5])]
    parts += both(tube('grip', grip, [0.026, 0.019, 0.019, 0.024], m['rubber'], sides=8, steps=1))
    lever = [lerp(bar[4], bar[5], t) * [1, -1, 1] + AHEAD * f for t, f in ((0.0, 0.015), (0.1, 0.040), (0.85, 0.052))]
    parts += both(tube('lever', lever, [0.008, 0.007, 0.008], m['alloy'], sides=5, steps=2))
    hand = [[lerp(bar[4], bar[5], t) * [1, -1, 1] + [f + lean, 0, u] for t, f in ((1.06, 0.035), (0.80, 0.085), (0.35, 0.095), (-0.10, 0.080))]
            for u, lean in ((0.045, -0.035), (0.010, 0.004), (-0.040, 0.0), (-0.075, -0.03))]
    parts += both(shell('hand guard', hand, m['main'], 7, 5, 0.006))
    # front fender: a crown with creased skirts, from behind the fork to the tip
    spine = [(0.99, 0.775, 0.055), (1.07, 0.865, 0.076), (1.20, 0.928, 0.092), (1.36, 0.943, 0.096), (1.54, 0.928, 0.092),
             (1.70, 0.892, 0.076), (1.81, 0.858, 0.050)]
    parts.append(fender(spine, m['plastic'], 13))
    # number plate
    plate = [[steer(0.93, 0.105, y) for y in (-0.075, 0, 0.075)], [steer(0.88, 0.125, y) for y in (-0.115, 0, 0.115)],
             [steer(0.76, 0.110, y) for y in (-0.110, 0, 0.110)], [steer(0.68, 0.075, y) for y in (-0.070, 0, 0.070)]]
    for row in plate:
        row[1] = row[1] + AHEAD * 0.02
    parts.append(shell('plate', [r[::-1] for r in plate], m['plate'], 7, 6, 0.010, 0.003))
    seven = [(-0.045, 0.060), (0.045, 0.060), (0.045, 0.028), (0.004, -0.065), (-0.032, -0.065), (0.006, 0.026), (-0.045, 0.026)]
    ink = [[steer(0.805 + v * 0.95, 0.1515 - 1.3 * u * u + depth, u) for u, v in seven] for depth in (0.0, 0.004)]
    parts.append(mesh('seven', ink[0] + ink[1], [tuple(range(7, 14))[::-1]] + [(k, (k + 1) % 7, 7 + (k + 1) % 7, 7 + k)[::-1] for k in range(7)], m['dark']))
    return join('fork', parts, tuple(steer(0.75, -0.02)))


def fork_lower(m):
    """Slides with the front wheel."""
    parts = []
    for y in (-0.108, 0.108):
        parts.append(tube('slider', [steer(0.02, 0.0, y), steer(0.50, 0, y)], 0.024, m['alloy'], sides=8, steps=1))
        parts.append(tube('lug', [steer(-0.045, 0.01, y), steer(-0.02, 0.01, y), steer(0.05, 0, y), steer(0.09, 0, y)],
                          [0.026, 0.034, 0.034, 0.026], m['cast'], sides=8, steps=1))
    guard = [[steer(a, f, -0.108 + y) for a in (0.345, 0.26, 0.14, 0.03)] for f, y in
             ((0.050, 0.020), (0.048, -0.020), (0.020, -0.044), (-0.030, -0.030))]
    parts += both(shell('fork guard', guard, m['plastic'], 5, 5, 0.005))
    return join('fork_lower', parts, tuple(AXLE))


def fender(spine, mat, n):
    """A plate over a wheel: (x, z, half width) along its middle, creased near the edges."""
    across = ((1, -0.42), (0.86, -0.08), (0.40, 0.02), (0, 0.06), (-0.40, 0.02), (-0.86, -0.08), (-1, -0.42))
    curves = [[(x, side * w, z + drop * w) for x, z, w in spine] for side, drop in across]
    return shell('fender', curves, mat, n, len(across), 0.007, 0.002, smooth=False)


# ---------------------------------------------------------------- body

def frame(m):
    steel = m['second']
    parts = [tube('down', [(1.055, 0, 0.93), (0.99, 0, 0.74), (0.93, 0, 0.50)], 0.022, steel, steps=2)]
    for rail in ([(1.04, -0.03, 1.00), (0.86, -0.085, 0.93), (0.64, -0.105, 0.76), (0.555, -0.105, 0.56), (0.55, -0.10, 0.36)],
                 [(0.93, -0.01, 0.52), (0.90, -0.07, 0.375), (0.80, -0.095, 0.305), (0.60, -0.10, 0.300), (0.53, -0.10, 0.36)],
                 [(0.66, -0.09, 0.83), (0.40, -0.09, 0.860), (0.02, -0.08, 0.915)],
                 [(0.56, -0.10, 0.60), (0.36, -0.10, 0.74), (0.10, -0.085, 0.895)]):
        parts += both(tube('rail', rail, 0.0175, steel, sides=6, steps=2))
    parts.append(tube('head', [steer(0.65, -0.02), steer(0.85, -0.02)], 0.036, steel, sides=10, steps=1))
    return parts


def engine(m):
    lean = 6
    s, c = math.sin(math.radians(lean)), math.cos(math.radians(lean))

    def up(h, x=0.0):
        return 0.735 + s * h + c * x, 0.545 + c * h - s * x
    case = [(0.545, 0.40), (0.60, 0.345), (0.80, 0.335), (0.875, 0.385), (0.885, 0.47), (0.83, 0.545), (0.64, 0.56), (0.56, 0.52)]
    parts = [block('case', case, -0.105, 0.105, m['cast'], 0.020, 2)]
    parts += both(lathe('cover', [(0.098, -0.10), (0.098, -0.128), (0.088, -0.140), (0.050, -0.146), (0.044, -0.152)], m['dark'],
                        18, (0.655, 0, 0.445), caps=True))
    parts += both(lathe('cover', [(0.062, -0.10), (0.062, -0.125), (0.052, -0.134)], m['alloy'], 16, (0.815, 0, 0.435), caps=True))
    for k in range(6):
        a = 2 * math.pi * k / 6 + 0.3
        parts.append(lathe('bolt', [(0.008, -0.138), (0.008, -0.148)], m['alloy'], 6,
                           (0.655 + 0.076 * math.cos(a), 0, 0.445 + 0.076 * math.sin(a)), caps=True))
    core = [up(0.0, -0.07), up(0.0, 0.07), up(0.25, 0.07), up(0.25, -0.07)]
    parts.append(block('cylinder', core, -0.068, 0.068, m['dark'], 0.01))
    for k in range(8):
        h, grow = 0.030 + k * 0.0275, 0.012 * math.sin(math.pi * (k + 1) / 9)
        x, z = up(h)
        parts.append(box('fin', (x, 0, z), (0.185 + 2 * grow, 0.205 + 2 * grow, 0.011), m['alloy'], 0.0035, tilt=lean))
    x, z = up(0.262)
    parts.append(box('head', (x, 0, z), (0.15, 0.16, 0.035), m['second'], 0.010, tilt=lean))
    parts.append(tube('spark', [(x, 0, z), (x + 0.01, 0, z + 0.05)], 0.014, m['dark'], steps=1))
    parts.append(hull('skid', [(0.50, 0.285, 0.300, 0.07, 0.09), (0.66, 0.270, 0.292, 0.08, 0.11), (0.82, 0.276, 0.300, 0.08, 0.11),
                               (0.91, 0.33, 0.365, 0.05, 0.08), (0.955, 0.42, 0.44, 0.03, 0.05)], m['dark'], 8, 2))
    parts.append(hull('carburettor', [(0.52, 0.66, 0.74, 0.035, 0.035), (0.60, 0.655, 0.745, 0.045, 0.045), (0.66, 0.66, 0.73, 0.03, 0.03)],
                      m['dark'], 8, 1))
    return parts


def exhaust(m):
    """An expansion chamber: it swells in front of the engine and slims down towards the silencer."""
    path = [(0.835, 0, 0.660), (0.905, -0.01, 0.640), (0.955, -0.06, 0.560), (0.930, -0.125, 0.455), (0.830, -0.165, 0.460),
            (0.720, -0.170, 0.540), (0.600, -0.160, 0.618), (0.480, -0.152, 0.662), (0.370, -0.150, 0.690)]
    size = [0.024, 0.028, 0.040, 0.054, 0.056, 0.046, 0.032, 0.024, 0.022]
    parts = [tube('chamber', path, size, m['pipe'], sides=10, steps=3)]
    way = [(0.385, -0.150, 0.686), (0.365, -0.150, 0.691), (0.345, -0.151, 0.697), (0.02, -0.155, 0.790), (-0.01, -0.156, 0.798)]
    parts.append(tube('silencer', way, [0.030, 0.050, 0.054, 0.054, 0.044], m['dark'], sides=12, steps=1))
    parts.append(tube('band', [(0.32, -0.151, 0.704), (0.29, -0.151, 0.713)], 0.057, m['alloy'], sides=12, steps=1))
    parts.append(tube('tip', [(-0.005, -0.156, 0.797), (-0.045, -0.157, 0.808)], 0.026, m['alloy'], sides=8, steps=1))
    return parts


def plastics(m):
    skin = m['plastic']
    parts = [hull('tank', [(0.66, 0.82, 0.955, 0.10, 0.09), (0.76, 0.82, 1.005, 0.13, 0.10), (0.88, 0.82, 1.045, 0.14, 0.11),
                           (0.99, 0.86, 1.050, 0.11, 0.085), (1.035, 0.92, 1.02, 0.07, 0.05)], skin, 12, 3),
             lathe('cap', [(0.036, 0.0), (0.036, -0.02), (0.028, -0.028)], m['dark'], 12, caps=True)]
    cap = parts[-1]
    co = np.array([v.co for v in cap.data.vertices])[:, [0, 2, 1]] * [1, 1, -1] + [0.915, 0, 1.045]
    cap.data.vertices.foreach_set('co', co.ravel())
    shroud = [[(0.60, -0.125, 0.885), (0.78, -0.150, 0.975), (0.96, -0.172, 1.025), (1.13, -0.178, 1.005)],
              [(0.59, -0.140, 0.860), (0.78, -0.178, 0.910), (0.97, -0.205, 0.930), (1.145, -0.196, 0.920)],
              [(0.60, -0.138, 0.835), (0.78, -0.182, 0.845), (0.96, -0.205, 0.825), (1.10, -0.190, 0.800)],
              [(0.62, -0.125, 0.820), (0.78, -0.165, 0.800), (0.92, -0.180, 0.740), (1.02, -0.168, 0.690)]]
    parts += both(shell('shroud', shroud, skin, 9, 7, 0.008, 0.003))
    side = [[(-0.20, -0.088, 0.975), (0.10, -0.116, 0.938), (0.36, -0.128, 0.915), (0.58, -0.128, 0.900)],
            [(-0.19, -0.104, 0.955), (0.10, -0.148, 0.890), (0.35, -0.160, 0.850), (0.55, -0.150, 0.835)],
            [(-0.15, -0.098, 0.930), (0.10, -0.142, 0.842), (0.32, -0.152, 0.780), (0.50, -0.140, 0.752)]]
    parts += both(shell('side plate', side, skin, 9, 5, 0.007, 0.003))
    tail = [(-0.375, 1.060, 0.062), (-0.30, 1.028, 0.084), (-0.15, 0.990, 0.102), (0.05, 0.955, 0.112), (0.22, 0.935, 0.112)]
    parts.append(fender(tail, skin, 10))
    parts.append(hull('seat', [(-0.02, 0.930, 0.975, 0.085, 0.060), (0.06, 0.925, 0.995, 0.108, 0.085), (0.30, 0.900, 0.968, 0.126, 0.100),
                               (0.54, 0.885, 0.958, 0.122, 0.092), (0.72, 0.905, 1.000, 0.100, 0.074), (0.83, 0.96, 1.045, 0.070, 0.050)],
                      m['seat'], 12, 3, 3.2))
    piping = [(-0.02, -0.075, 0.945), (0.06, -0.100, 0.947), (0.30, -0.117, 0.922), (0.54, -0.111, 0.908), (0.72, -0.091, 0.940), (0.83, -0.064, 0.990)]
    parts += both(tube('piping', piping, 0.0065, m['second'], 4, 1))
    parts.append(hull('airbox', [(0.16, 0.80, 0.92, 0.05, 0.07), (0.30, 0.70, 0.92, 0.07, 0.09), (0.46, 0.68, 0.90, 0.07, 0.09),
                                 (0.58, 0.72, 0.88, 0.05, 0.07)], m['dark'], 8, 1))
    return parts


def fittings(m):
    parts = both(block('peg', [(0.47, 0.385), (0.53, 0.385), (0.53, 0.410), (0.47, 0.410)], -0.235, -0.125, m['alloy'], 0.004))
    parts += both(block('bracket', [(0.49, 0.36), (0.56, 0.34), (0.57, 0.40), (0.50, 0.41)], -0.135, -0.10, m['dark'], 0.005))
    parts.append(tube('brake', [(0.55, -0.15, 0.36), (0.66, -0.165, 0.33), (0.76, -0.165, 0.345)], [0.009, 0.009, 0.013], m['alloy'], 6, 3))
    parts.append(tube('gear', [(0.60, 0.16, 0.42), (0.70, 0.165, 0.41), (0.75, 0.185, 0.42)], [0.009, 0.008, 0.013], m['alloy'], 6, 2))
    return parts


# ---------------------------------------------------------------- graphics

SHEET = (2048, 1024)
LETTERS = (((0.2, 0), (0, 0.25), (0, 0.75), (0.2, 1), (0.75, 1), (0.95, 0.75), (0.95, 0.25), (0.75, 0), (0.2, 0)), ((0.6, 0.35), (1.0, -0.1))), \
    (((0, 0), (0, 1), (0.7, 1), (0.95, 0.8), (0.7, 0.5), (0, 0.5)), ((0.5, 0.5), (0.95, 0))), \
    (((0, 1), (0, 0.25), (0.2, 0), (0.75, 0), (0.95, 0.25), (0.95, 1)),), (((0, 0), (0.95, 1)), ((0, 1), (0.95, 0)))   # Q R U X
AREA = (-0.44, 0.66, 2.30, 0.575)   # x, z, length and height in metres that one half of the sheet covers


def graphics(colours):
    """Paint the plastics in side view, in metres: upper half for the right-hand side, lower half for the left."""
    from PIL import Image, ImageDraw
    c = {**COLOURS, **colours}
    w, h = SHEET[0], SHEET[1] // 2
    halves = []
    for left in (False, True):
        sheet = Image.new('RGB', (w * 2, h * 2), c['main'])
        d = ImageDraw.Draw(sheet)

        def pixels(points):
            return [((x - AREA[0]) / AREA[2] * w * 2, (1 - (z - AREA[1]) / AREA[3]) * h * 2) for x, z in points]

        def shape(points, colour):
            d.polygon(pixels(points), c[colour])
        # shroud: a broad flash that grows towards the front
        shape([(0.56, 0.84), (0.80, 0.868), (1.20, 0.965), (1.20, 0.70), (0.95, 0.60), (0.60, 0.78)], 'light')
        shape([(0.56, 0.83), (0.80, 0.850), (1.20, 0.935), (1.20, 0.70), (0.95, 0.60), (0.60, 0.78)], 'second')
        # the name, in letters made of strokes
        for n, strokes in enumerate(LETTERS):
            for line in strokes:
                spot = [(0.815 + 0.062 * n + 0.042 * x + 0.010 * z, 0.787 + 0.050 * z + 0.13 * (0.062 * n + 0.042 * x)) for x, z in line]
                if left:
                    spot = [(1.862 - x, z + 0.26 * (0.931 - x)) for x, z in spot]
                stroke = pixels(spot)
                d.line(stroke, c['light'], 22, joint='curve')
                for x, z in (stroke[0], stroke[-1]):
                    d.ellipse((x - 11, z - 11, x + 11, z + 11), c['light'])
        # side plate with the number
        shape([(-0.08, 1.0), (0.44, 1.0), (0.36, 0.66), (-0.16, 0.66)], 'light')
        shape([(0.47, 1.0), (0.50, 1.0), (0.42, 0.66), (0.39, 0.66)], 'light')
        seven = [(0.0, 1.0), (0.62, 1.0), (0.62, 0.80), (0.34, 0.0), (0.10, 0.0), (0.36, 0.78), (0.0, 0.78)]
        if left:
            seven = [(0.62 - x, z) for x, z in seven]
        shape([(0.175 + 0.140 * x, 0.812 + 0.092 * z) for x, z in seven], 'dark')
        # tail and front fender tips
        shape([(-0.44, 1.2), (-0.27, 1.2), (-0.30, 0.9), (-0.44, 0.9)], 'second')
        shape([(-0.27, 1.2), (-0.25, 1.2), (-0.28, 0.9), (-0.30, 0.9)], 'light')
        shape([(1.62, 1.0), (1.86, 1.0), (1.86, 0.6), (1.56, 0.6)], 'second')
        shape([(1.59, 1.0), (1.62, 1.0), (1.56, 0.6), (1.53, 0.6)], 'light')
        halves.append(sheet.resize((w, h), Image.LANCZOS))
    whole = Image.new('RGB', SHEET)
    whole.paste(halves[0], (0, 0))
    whole.paste(halves[1], (0, h))
    kit.image('graphics', np.asarray(whole, np.float32) / 255)


def lay_graphics(o):
    """Texture coordinates from the side for everything made of plastic."""
    uv = o.data.uv_layers['UV'].data
    at = np.array(o.location)
    for p in o.data.polygons:
        left = (p.center.y + at[1]) > 0.0005 or (abs(p.center.y) < 0.0005 and p.normal.y > 0)
        for k in p.loop_indices:
            x, _, z = np.array(o.data.vertices[o.data.loops[k].vertex_index].co) + at
            uv[k].uv = (x - AREA[0]) / AREA[2], ((z - AREA[1]) / AREA[3] + (0 if left else 1)) / 2


# ---------------------------------------------------------------- the whole

def build(**colours):
    """All parts of the bike, rear axle above x = 0, wheels on z = 0."""
    graphics(colours)
    m = materials(colours)
    parts = [join('body', frame(m) + engine(m) + exhaust(m) + plastics(m) + fittings(m)),
             swingarm(m), shock(m), fork(m), fork_lower(m),
             wheel('wheel_rear', (0, 0, REAR), REAR, 0.125, 36, 0.112, m),
             wheel('wheel_front', tuple(AXLE), FRONT, 0.095, 40, 0.128, m)]
    for o in parts:
        lay_graphics(o)
    kit.ambient(parts, reach=0.35, rays=40)
    return parts


if __name__ == '__main__':
    kit.reset()
    bike = build()
    print('triangles', {o.name: kit.triangles(o) for o in bike}, kit.triangles(*bike))
    if light.wanted():
        import studio
        studio.shoot('bike', bike, (0.77, 0, 0.580), turn=30, distance=3.45, height=0.42)
    light.export('Bike', bike)
