"""The rider in his gear. `blender -b --python rider.py` writes his model.

He is modelled standing on the pegs: that is his rest pose, so animation bends him only a little."""
import math
import os
import sys

import bpy
import numpy as np

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import bike
import clay
import kit
import light
from clay import along, ball, band, blend, brick, cut, limb, mirror, pick, plane
from kit import lerp

COLOURS = dict(jersey='#FF4F1F', second='#0E9FA6', light='#FFF3DC', dark='#2B2430', trousers='#47406A', lens='#FFB02E')


def bend(a, b, first, second, towards):
    """The middle joint of a limb from a to b that bends towards a direction."""
    a, b = np.asarray(a, float), np.asarray(b, float)
    way = b - a
    d = min(np.linalg.norm(way), first + second - 1e-4)
    way /= np.linalg.norm(way)
    t = (d * d + first ** 2 - second ** 2) / (2 * d)
    out = np.asarray(towards, float)
    out = out - way * np.dot(out, way)
    return a + way * t + out / np.linalg.norm(out) * math.sqrt(max(first ** 2 - t * t, 0))


GRIP = np.array([0.887, 0.350, 1.231])
J = dict(pelvis=(0.285, 0, 1.13), waist=(0.36, 0, 1.235), chest=(0.53, 0, 1.42), neck=(0.655, 0, 1.565), head=(0.70, 0, 1.635),
         crown=(0.80, 0, 1.92), shoulder=(0.585, 0.185, 1.495), wrist=(0.822, 0.375, 1.285), hand=tuple(GRIP),
         hip=(0.325, 0.10, 1.12), ankle=(0.470, 0.195, 0.515), toe=(0.66, 0.215, 0.45))
J['elbow'] = tuple(bend(J['shoulder'], J['wrist'], 0.285, 0.255, (-0.25, 0.85, 0.35)))
J['knee'] = tuple(bend(J['hip'], J['ankle'], 0.445, 0.445, (0.9, 0.22, 0.3)))
J = {k: np.array(v, float) for k, v in J.items()}


SEVEN = [(-0.5, 0.5), (0.5, 0.5), (0.5, 0.15), (0.06, -0.5), (-0.34, -0.5), (0.05, 0.12), (-0.5, 0.12)]


def side(p, a, b):
    """How far a point lies above the line from a to b when seen from the side."""
    way = (b - a) * [1, 0, 1]
    return (p - a) @ (np.array([-way[2], 0, way[0]]) / np.linalg.norm(way))


def draped(field, radius, *lines):
    """Folds along some lines, moved onto the surface of a field so that they never hang in the air."""
    folds = []
    for line in lines:
        at = kit.resample(kit.spline(line, 6), 7)
        for _ in range(6):
            at = at - field(at)[:, None] * clay.normals(field, at, 0.004)
        folds.append(at)
    return lambda p: np.minimum.reduce([clay.stroke(p, f, radius) for f in folds])


# ---------------------------------------------------------------- jersey

def bust(p):
    q = mirror(p)
    s, e, w = J['shoulder'], J['elbow'], J['wrist']
    body = limb(p * [1, 0.76, 1], J['waist'] - [0.05, 0, 0.065], J['chest'], 0.132, 0.146)
    body = blend(body, ball(p, J['chest'] + [0.045, 0, 0.050], (0.140, 0.200, 0.130), 40), 0.08)
    body = blend(body, ball(q, s - [0.005, 0.015, 0.005], 0.094), 0.05)
    sleeve = blend(limb(q, s, e, 0.084, 0.071), limb(q, e, lerp(e, w, 0.80), 0.072, 0.050), 0.025)
    return blend(body, sleeve, 0.05)


BELLY = draped(bust, 0.016, [(0.53, 0, 1.26), (0.50, 0.12, 1.27), (0.42, 0.18, 1.31), (0.33, 0.17, 1.36)],
               [(0.48, 0, 1.22), (0.45, 0.12, 1.23), (0.38, 0.18, 1.26), (0.28, 0.15, 1.30)],
               [(0.58, 0.10, 1.33), (0.52, 0.19, 1.36), (0.44, 0.20, 1.40)], [(0.62, 0.15, 1.40), (0.55, 0.20, 1.43), (0.47, 0.18, 1.47)])
ELBOW = draped(bust, 0.013, *[[lerp(J['shoulder'], J['elbow'], t) + d for d in ([0.0, -0.03, 0.09], [0.09, 0.02, 0.02], [0.05, 0.03, -0.08])] for t in (0.55, 0.72, 0.90)])


def jersey(p):
    q = mirror(p)
    e, w = J['elbow'], J['wrist']
    body = blend(blend(bust(p), BELLY(q), 0.028), ELBOW(q), 0.020)
    body = blend(body, limb(p, J['chest'] + [0.06, 0, 0.07], J['neck'] + [0.004, 0, 0.004], 0.105, 0.080), 0.05)
    hem = plane(p, J['waist'] - [0.065, 0, 0.080], (-0.62, 0, -0.78)) + 0.006 * np.sin(p[:, 1] * 40)
    body = np.maximum(body, hem)
    cuff = plane(q, lerp(e, w, 0.80), w - e)
    return np.where(np.linalg.norm(q - w, axis=1) < 0.15, np.maximum(body, cuff), body)


def jersey_colour(c):
    def colour(p, n):
        q = mirror(p)
        s, e, w = J['shoulder'], J['elbow'], J['wrist']
        spine = along(p, J['waist'], J['neck'])
        arm, fore = along(q, s, e), along(q, e, w)
        on_arm = (arm > 0.30) & (q[:, 1] > 0.19)
        back = J['neck'] - J['waist']
        back = np.array([-back[2], 0, back[0]]) / np.linalg.norm(back)
        front = np.clip((0.075 - (p - J['chest']) @ back) / 0.003, 0, 1)
        wedge = spine - 1.1 * abs(p[:, 1])
        chest, thin = band(wedge, 0.20, 0.38, 0.012) * ~on_arm * front, band(wedge, 0.42, 0.47, 0.012) * ~on_arm * front
        cuff = np.clip((fore - 0.20) / 0.03, 0, 1) * (arm > 0.8)
        stripe = band(arm, 0.46, 0.62, 0.02) * on_arm * (fore < 0.05)
        collar = np.clip((along(p, J['chest'], J['neck']) - 0.98) / 0.03, 0, 1) * (abs(p[:, 1]) < 0.10)
        number = clay.inside(-p[:, 1] / 0.20, (spine - 0.52) / 0.60, SEVEN) * (n @ back > 0.35)
        return pick(c['jersey'], (chest, c['light']), (thin, c['second']), (stripe, c['light']), (cuff, c['second']), (collar, c['dark']), (number, c['light']))
    return colour


# ---------------------------------------------------------------- trousers

def trousers(p):
    q = mirror(p)
    h, k, a = J['hip'], J['knee'], J['ankle']
    seat = ball(p, J['pelvis'] + [0.02, 0, 0.015], (0.135, 0.160, 0.125), -20)
    seat = blend(seat, ball(q, J['pelvis'] + [-0.015, 0.070, -0.005], 0.108), 0.05)
    seat = blend(seat, limb(p * [1, 0.78, 1], J['pelvis'], J['waist'], 0.11, 0.105), 0.05)
    leg = blend(limb(q, h, k, 0.118, 0.082), limb(q, k, lerp(k, a, 0.50), 0.080, 0.070), 0.03)
    leg = blend(leg, ball(q, k + [0.016, 0.004, 0.004], (0.062, 0.066, 0.100), -28), 0.02)
    t = along(q, h, k)
    leg = leg - 0.0035 * np.sin(t * 75) * band(t, 0.66, 0.86, 0.06) * (side(q, h, k) > 0.0)
    back = k + [-0.075, 0, -0.015]
    for dx, dz in ((-0.035, 0.040), (0.0, 0.0), (0.012, -0.045)):
        m = back + [dx, 0, dz]
        leg = blend(leg, clay.stroke(q, [m + [0.03, -0.06, 0], m + [-0.008, 0, 0], m + [0.035, 0.068, 0.01]], 0.014), 0.02)
    body = blend(seat, leg, 0.05)
    for d in (0.02, 0.065, 0.11):
        body = blend(body, clay.stroke(q, [h + [0.05 + d, -0.03, 0.085 - d * 0.3], h + [0.03 + d, 0.075, 0.055 - d * 0.4], h + [d - 0.02, 0.105, -0.03 - d * 0.3]], 0.014), 0.028)
    low = plane(q, lerp(k, a, 0.42), a - k)
    return np.where(q[:, 2] < 0.95, np.maximum(body, low), body)


def trousers_colour(c):
    def colour(p, n):
        q = mirror(p)
        h, k = J['hip'], J['knee']
        t, s = along(q, h, k), side(q, h, k)
        outer = n[:, 1] * np.sign(p[:, 1]) > 0.05
        panel = band(s + 0.10 * (t - 0.5), -0.042, 0.036, 0.003) * band(t + 2.0 * s, 0.10, 0.80, 0.01) * outer
        edge = band(s + 0.10 * (t - 0.5), -0.042, 0.036, 0.003) * band(t + 2.0 * s, 0.02, 0.065, 0.01) * outer
        knee = np.clip((0.100 - np.linalg.norm((q - k - [0.030, 0, 0.0]) * [1, 1, 0.85], axis=1)) / 0.003, 0, 1)
        belt = np.clip((along(p, J['pelvis'], J['waist']) - 0.62) / 0.04, 0, 1) * (p[:, 0] < 0.46)
        return pick(c['trousers'], (panel, c['light']), (edge, c['jersey']), (knee, c['dark']), (belt, c['dark']))
    return colour


# ---------------------------------------------------------------- boots

STRAPS = (0.50, 0.66, 0.83)


def boots(p):
    q = mirror(p)
    k, a = J['knee'], J['ankle']
    top = lerp(k, a, 0.34)
    shaft = blend(limb(q, top, a + [0, 0, 0.02], 0.084, 0.064), limb(q, lerp(k, a, 0.42) + [0.030, 0.004, 0], a + [0.045, 0, 0.055], 0.062, 0.046), 0.010)
    foot = limb(q, a + [0.015, 0, -0.012], (0.625, 0.212, 0.476), 0.063, 0.049)
    foot = blend(foot, ball(q, (0.645, 0.214, 0.470), (0.068, 0.058, 0.048)), 0.025)
    foot = blend(foot, ball(q, (0.432, 0.191, 0.482), (0.058, 0.056, 0.066)), 0.025)
    body = blend(shaft, foot, 0.035)
    height = along(q, k, a)
    for m in STRAPS:
        body = body - 0.006 * band(height, m - 0.032, m + 0.032, 0.015) * (q[:, 2] > 0.55)
    flat = q * [1, 1, 0]
    sole = np.maximum(limb(flat, (0.425, 0.190, 0), (0.650, 0.214, 0), 0.061, 0.062), abs(q[:, 2] - 0.428) - 0.016)
    body = blend(np.maximum(body, 0.428 - q[:, 2]), sole, 0.006)
    return np.maximum(body, -plane(q, top, a - k))


def boots_colour(c):
    def colour(p, n):
        q = mirror(p)
        k, a = J['knee'], J['ankle']
        t, s = along(q, k, a), side(q, k, a)
        low = q[:, 2] < 0.55
        strap = sum(band(t, m - 0.036, m + 0.036, 0.006) for m in STRAPS) * ~low * (s < 0.045)
        plate = np.clip((s - 0.048) / 0.003, 0, 1) * band(t, 0.30, 0.90, 0.01) * ~low
        patch = np.clip((0.040 - abs(s + 0.02) - 0.6 * abs(t - 1.0)) / 0.003, 0, 1) * (q[:, 1] > a[1])
        cap = np.clip((q[:, 0] - 0.640 + 0.4 * (q[:, 2] - 0.47)) / 0.003, 0, 1) * low
        sole = np.clip((0.446 - q[:, 2]) / 0.002, 0, 1)
        return pick(c['light'], (plate, c['second']), (strap, c['jersey']), (patch, c['dark']), (cap, c['second']), (sole, c['dark']))
    return colour


# ---------------------------------------------------------------- gloves

def gloves(p):
    q = mirror(p)
    bar = np.array([-0.035, 0.110, -0.019]) / 0.117
    w, g = J['wrist'], GRIP
    hand = ball(q, g + [0.004, 0.002, 0.018], (0.046, 0.056, 0.040), 25)
    hand = blend(hand, limb(q, w - (g - w) * 0.15, g + [-0.012, 0, 0.020], 0.046, 0.040), 0.03)
    for s in (-0.042, -0.014, 0.014, 0.042):
        m = g + bar * s
        arc = [m + [0.024, 0, 0.036], m + [0.048, 0, 0.006], m + [0.032, 0, -0.030], m + [-0.002, 0, -0.038]]
        finger = np.minimum.reduce([limb(q, u, v, 0.0172, 0.0165) for u, v in zip(arc, arc[1:])])
        hand = blend(hand, finger, 0.008)
        hand = blend(hand, ball(q, m + [0.022, 0, 0.046], (0.018, 0.011, 0.010)), 0.006)
    thumb = limb(q, g + bar * -0.050 + [-0.020, 0, 0.010], g + bar * -0.056 + [0.014, 0, -0.026], 0.019, 0.016)
    hand = blend(hand, thumb, 0.012)
    cuff = limb(q, w - (g - w) * 0.55, w + (g - w) * 0.05, 0.060, 0.050)
    cuff = np.maximum(cuff, np.maximum(-plane(q, w - (g - w) * 0.55, g - w), plane(q, w + (g - w) * 0.05, g - w)))
    return blend(hand, cuff, 0.006)


def gloves_colour(c):
    def colour(p, n):
        q = mirror(p)
        back = np.clip((n[:, 2] * 0.8 + n[:, 0] * 0.6 - 0.35) / 0.1, 0, 1)
        cuff = np.clip((0.10 - along(q, J['wrist'], GRIP)) / 0.03, 0, 1)
        return pick(c['dark'], (back, c['light']), (cuff, c['dark']))
    return colour


# ---------------------------------------------------------------- helmet

HEAD, NOD, BIG = np.array([0.760, 0, 1.722]), 6, 1.10   # its middle, the degrees it looks down, and how much larger than life


def helmet(p):
    q = clay.tilt(p - HEAD, NOD) / BIG
    shell = ball(q, (-0.010, 0, 0.015), (0.172, 0.142, 0.158))
    jaw = ball(q, (0.085, 0, -0.085), (0.132, 0.098, 0.062), 10)
    jaw = blend(jaw, limb(mirror(q), (-0.02, 0.095, -0.065), (0.16, 0.045, -0.090), 0.048, 0.042), 0.04)
    body = blend(shell, jaw, 0.05)
    crest = limb(mirror(q), (0.08, 0.045, 0.155), (-0.15, 0.045, 0.075), 0.018, 0.022)
    body = blend(body, crest, 0.03)
    port = brick(q, (0.150, 0, -0.003), (0.105, 0.118, 0.056), 0.035, -4)
    body = cut(body, port, 0.012)
    neck = limb(q, (-0.03, 0, -0.06), (-0.05, 0, -0.25), 0.085, 0.10)
    body = cut(body, neck, 0.015)
    body = np.maximum(body, plane(q, (0, 0, -0.128), (0.10, 0, -1)))
    for z in (-0.075, -0.098):
        body = cut(body, brick(mirror(q), (0.19, 0.034, z), (0.04, 0.020, 0.006), 0.004, 8), 0.004)
    return body * BIG


def helmet_colour(c):
    def colour(p, n):
        q = clay.tilt(p - HEAD, NOD) / BIG
        y = abs(q[:, 1])
        wave = q[:, 2] - 0.30 * q[:, 0]
        swoosh = band(wave, -0.005, 0.055, 0.002) * (q[:, 0] < 0.085)
        thin = band(wave, 0.066, 0.078, 0.002) * (q[:, 0] < 0.085)
        top = band(y, 0, 0.026, 0.002) * (q[:, 2] > 0.08)
        chin = np.clip((-0.055 - q[:, 2] + 0.25 * (q[:, 0] - 0.1)) / 0.002, 0, 1) * (q[:, 0] > 0.02)
        inside = (np.linalg.norm((q - [-0.01, 0, 0.0]) / [0.150, 0.126, 0.140], axis=1) < 0.93) & (q[:, 2] > -0.115) & (q[:, 0] > 0.02)
        vents = (q[:, 0] > 0.10) & (np.minimum(abs(q[:, 2] + 0.075), abs(q[:, 2] + 0.098)) < 0.007) & (abs(y - 0.034) < 0.021)
        return pick(c['light'], (swoosh, c['jersey']), (thin, c['second']), (top, c['jersey']), (chin, c['second']),
                    (inside, c['dark']), (vents, c['dark']))
    return colour


def goggles(c):
    """A frame and a mirrored lens that fill the opening, and the peak."""
    def place(x, y, z):
        a = math.radians(-NOD)
        return HEAD + BIG * np.array([x * math.cos(a) - z * math.sin(a), y, x * math.sin(a) + z * math.cos(a)])
    parts, rim = [], []
    for k in range(20):
        a = 2 * math.pi * k / 20
        s, t = math.cos(a), math.sin(a)
        s, t = np.sign(s) * abs(s) ** 0.62, np.sign(t) * abs(t) ** 0.75
        nose = 0.014 * math.exp(-(s / 0.25) ** 2) if t < 0 else 0
        rim.append((0.104 * s, 0.050 * t + nose))
    frame = kit.material('frame', c['dark'], rough=0.6, gloss=0.2)
    glass = kit.material('lens', c['lens'], rough=0.12, gloss=0.9, metal=0.5, glow=0.35)

    def ring(scale, depth):
        return [place(0.160 - 3.6 * (y * scale) ** 2 + depth, -y * scale, z * scale - 0.002) for y, z in rim]
    parts.append(kit.loft('frame', [ring(1.06, -0.035), ring(1.03, 0.004), ring(0.92, 0.008), ring(0.88, -0.002)], frame, caps=False))
    vertices = [place(0.164 - 3.6 * (0.095 * s) ** 2 - 0.006 * t * t, -0.095 * s, 0.046 * (1 - 0.25 * abs(s) ** 4) * t - 0.002)
                for s in np.linspace(-1, 1, 9) for t in (-1, -0.5, 0, 0.5, 1)]
    faces = [(i * 5 + j, (i + 1) * 5 + j, (i + 1) * 5 + j + 1, i * 5 + j + 1) for i in range(8) for j in range(4)]
    parts.append(kit.mesh('lens', vertices, faces, glass))
    peak = kit.material('peak', c['second'], rough=0.35, gloss=0.45)
    rows = []
    for y in (1, 0.80, 0.42, 0, -0.42, -0.80, -1):
        drop = {1: -0.050, 0.80: -0.010, 0.42: 0.004, 0: 0.002}[abs(y)]
        rows.append([place(0.01, 0.128 * y, 0.136 + drop * 1.2), place(0.09, 0.126 * y, 0.158 + drop), place(0.19, 0.114 * y, 0.170 + drop * 0.7),
                     place(0.285, 0.088 * y, 0.163 + drop * 0.35)])
    parts.append(kit.shell('peak', rows, peak, 7, 7, 0.007, 0.002, smooth=False))
    return parts


# ---------------------------------------------------------------- the whole

GEAR = dict(   # field, colours, from, to, voxel, triangles, bones, roughness, gloss
    jersey=(jersey, jersey_colour, (0.14, -0.58, 1.04), (0.94, 0.58, 1.68), 0.009, 2500, ('spine', 'chest', 'upper_arm', 'forearm'), 0.85, 0.12),
    trousers=(trousers, trousers_colour, (0.08, -0.38, 0.66), (0.88, 0.38, 1.34), 0.009, 2000, ('pelvis', 'thigh', 'shin'), 0.85, 0.12),
    boots=(boots, boots_colour, (0.34, -0.34, 0.39), (0.82, 0.34, 0.88), 0.007, 1700, ('shin', 'foot'), 0.45, 0.35),
    gloves=(gloves, gloves_colour, (0.72, -0.48, 1.12), (0.98, 0.48, 1.40), 0.0055, 1400, ('hand',), 0.8, 0.12),
    helmet=(helmet, helmet_colour, (0.54, -0.20, 1.53), (1.06, 0.20, 1.95), 0.0065, 1800, ('head',), 0.25, 0.5))


def build(size=512, **colours):
    """Five garments, each with its own texture so that the garage can change one, and the goggles."""
    c = {**COLOURS, **colours}
    parts = []
    for name, (field, colour, low, high, step, count, _, rough, gloss) in GEAR.items():
        m = kit.material(name, rough=rough, gloss=gloss, texture=name)
        o = clay.mould(name, field, low, high, step, count, m)
        clay.unwrap(o)
        clay.paint(o, colour(c), field, size)
        parts.append(o)
    parts.append(kit.join('goggles', goggles(c)))
    kit.ambient(parts, reach=0.30, rays=40, edge=0, vary=0)
    return parts


# ---------------------------------------------------------------- bones

MIDDLE = dict(pelvis=('pelvis', 'waist', None), spine=('waist', 'chest', 'pelvis'), chest=('chest', 'neck', 'spine'),
              head=('head', 'crown', 'chest'))
SIDES = dict(upper_arm=('shoulder', 'elbow', 'chest'), forearm=('elbow', 'wrist', 'upper_arm'), hand=('wrist', 'hand', 'forearm'),
             thigh=('hip', 'knee', 'pelvis'), shin=('knee', 'ankle', 'thigh'), foot=('ankle', 'toe', 'shin'))


def bones():
    """name, head, tail, parent of all sixteen bones, parents first."""
    out = [(name, J[a], J[b], parent) for name, (a, b, parent) in MIDDLE.items()]
    for end, flip in (('.L', [1, 1, 1]), ('.R', [1, -1, 1])):
        for name, (a, b, parent) in SIDES.items():
            out.append((name + end, J[a] * flip, J[b] * flip, parent if parent in MIDDLE else parent + end))
    return out


def rig(parts):
    """An armature in the rest pose, and every vertex tied to the bones near it."""
    data = bpy.data.armatures.new('rig')
    o = bpy.data.objects.new('rig', data)
    bpy.context.scene.collection.objects.link(o)
    bpy.context.view_layer.objects.active = o
    bpy.ops.object.mode_set(mode='EDIT')
    for name, head, tail, parent in bones():
        b = data.edit_bones.new(name)
        b.head, b.tail = head, tail
        if parent:
            b.parent = data.edit_bones[parent]
    bpy.ops.object.mode_set(mode='OBJECT')
    for part in parts:
        allowed = GEAR[part.name][6] if part.name in GEAR else ('head',)
        skin(part, [b for b in bones() if b[0].split('.')[0] in allowed])
        part.parent = o
        part.modifiers.new('rig', 'ARMATURE').object = o
    return o


def skin(o, near):
    p = np.array([v.co for v in o.data.vertices])
    pull = []
    for name, head, tail, _ in near:
        t = along(p, head, tail).clip(0, 1)[:, None]
        d = np.linalg.norm(p - lerp(head, tail, t), axis=1)
        other = (p[:, 1] < -0.02) if name.endswith('.L') else (p[:, 1] > 0.02) if name.endswith('.R') else False
        pull.append(np.where(other, 0, 1 / (d + 0.01) ** 5))
    pull = np.array(pull)
    pull[pull < np.sort(pull, 0)[-min(4, len(pull))]] = 0
    pull /= pull.sum(0)
    for (name, *_), weights in zip(near, pull):
        group = o.vertex_groups.new(name=name)
        for i in np.nonzero(weights > 0.01)[0]:
            group.add([int(i)], float(weights[i]), 'REPLACE')


if __name__ == '__main__':
    kit.reset()
    rider = build()
    print('triangles', {o.name: kit.triangles(o) for o in rider}, kit.triangles(*rider))
    if light.wanted():
        import studio
        machine = bike.build()
        clay_bike = kit.material('clay', '#EDB98C', rough=0.9, gloss=0.08)
        for o in machine:
            for k in range(len(o.data.materials)):
                o.data.materials[k] = clay_bike
        behind = studio.copies(rider + machine, (2.30, 1.15, 0), 128)
        studio.shoot('rider', rider + machine + behind, (1.42, 0.48, 0.95), turn=34, distance=4.9, height=0.22)
    light.export('Rider', rider + [rig(rider)])
