"""Riders in their gear, a man and a woman. `blender -b --python rider.py` writes their models."""
import math
import os
import sys

import bmesh
import bpy
import numpy as np

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import clay
import gear
import kit
import light
from body import BIG, GRIP, HEAD, J, NOD, bones, on_head, side
from clay import along, ball, band, blend, brick, cut, limb, mirror, plane
from kit import lerp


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


# ---------------------------------------------------------------- pants

def pants(p):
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


# ---------------------------------------------------------------- helmet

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


def peak(mat):
    rows = []
    for y in (1, 0.80, 0.42, 0, -0.42, -0.80, -1):
        drop = {1: -0.050, 0.80: -0.010, 0.42: 0.004, 0: 0.002}[abs(y)]
        rows.append([on_head(0.01, 0.128 * y, 0.136 + drop * 1.2), on_head(0.09, 0.126 * y, 0.158 + drop),
                     on_head(0.19, 0.114 * y, 0.170 + drop * 0.7), on_head(0.285, 0.088 * y, 0.163 + drop * 0.35)])
    return kit.shell('peak', rows, mat, 7, 7, 0.007, 0.002, smooth=False)


def hair(mat):
    """A pony tail in the wind."""
    line = [(-0.10, 0, -0.070), (-0.20, 0, -0.082), (-0.31, 0, -0.062), (-0.42, 0, -0.088), (-0.50, 0, -0.165)]
    return kit.tube('hair', [on_head(*p) for p in line], (0.030, 0.036, 0.054, 0.042, 0.006), mat, sides=8, steps=3)


def frame(mat):
    """What holds the lens in the helmet's opening."""
    rim = []
    for k in range(20):
        a = 2 * math.pi * k / 20
        s, t = math.cos(a), math.sin(a)
        s, t = np.sign(s) * abs(s) ** 0.62, np.sign(t) * abs(t) ** 0.75
        nose = 0.014 * math.exp(-(s / 0.25) ** 2) if t < 0 else 0
        rim.append((0.104 * s, 0.050 * t + nose))

    def ring(scale, depth):
        return [on_head(0.160 - 3.6 * (y * scale) ** 2 + depth, -y * scale, z * scale - 0.002) for y, z in rim]
    return kit.loft('frame', [ring(1.06, -0.035), ring(1.03, 0.004), ring(0.92, 0.008), ring(0.88, -0.002)], mat, caps=False)


def lens(mat):
    vertices = [on_head(0.164 - 3.6 * (0.095 * s) ** 2 - 0.006 * t * t, -0.095 * s, 0.046 * (1 - 0.25 * abs(s) ** 4) * t - 0.002)
                for s in np.linspace(-1, 1, 9) for t in (-1, -0.5, 0, 0.5, 1)]
    faces = [(i * 5 + j, (i + 1) * 5 + j, (i + 1) * 5 + j + 1, i * 5 + j + 1) for i in range(8) for j in range(4)]
    return kit.mesh('lens', vertices, faces, mat)


def strap(mat):
    """The band that runs from the frame around the helmet."""
    rings = []
    for a in np.radians(np.linspace(56, 304, 25)):
        way = on_head(math.cos(a), math.sin(a), 0) - on_head(0, 0, 0)
        way /= np.linalg.norm(way)
        ring = []
        for z, out in ((-0.027, -0.004), (-0.024, 0.006), (0.024, 0.006), (0.027, -0.004)):
            at = on_head(0.20 * math.cos(a), 0.20 * math.sin(a), z)
            for _ in range(12):
                at = at - way * helmet(at[None])[0]
            ring.append(at + way * out)
        rings.append(ring)
    return kit.loft('strap', rings, mat, caps=False)


# ---------------------------------------------------------------- the whole

CLOTH = dict(   # field, from, to, voxel, triangles
    jersey=(jersey, (0.14, -0.58, 1.04), (0.94, 0.58, 1.68), 0.009, 2230),
    pants=(pants, (0.08, -0.38, 0.66), (0.88, 0.38, 1.34), 0.009, 1800),
    boots=(boots, (0.34, -0.34, 0.39), (0.82, 0.34, 0.88), 0.007, 1600),
    gloves=(gloves, (0.72, -0.48, 1.12), (0.98, 0.48, 1.40), 0.0055, 1300),
    helmet=(helmet, (0.54, -0.20, 1.53), (1.06, 0.20, 1.95), 0.0065, 1560))

GEAR = dict(   # further parts, bones
    helmet=((peak, hair), ('head',)),
    goggles=((frame, lens, strap), ('head',)),
    gloves=((), ('hand',)),
    jersey=((), ('spine', 'chest', 'upper_arm', 'forearm')),
    pants=((), ('pelvis', 'thigh', 'shin')),
    boots=((), ('shin', 'foot')))


def build():
    """The six pieces of gear by slot, each a list of parts, and where each pixel of their textures lies.

    Both sides of the rider share their pixels, so that his gear is twice as sharp."""
    pieces, maps = {}, {}
    for slot, (more, _) in GEAR.items():
        mat = kit.material(slot, rough=gear.ROUGH[slot], gloss=0.6 * (1 - gear.ROUGH[slot]), texture='rider')
        glass = kit.material('lens', rough=0.12, gloss=0.9, metal=0.5, glow=0.35, texture='rider')
        parts = [clay.mould(slot, *CLOTH[slot], mat)] if slot in CLOTH else []
        parts += [make(glass if make is lens else mat) for make in more]
        fields = [CLOTH[slot][0] if o.name == slot else None for o in parts]
        for o, field in zip(parts, fields):
            halve(o)
            shade(o, field)
        clay.unwrap(*parts)
        maps[slot] = clay.chart(parts, fields, gear.REGIONS[slot][2])
        for o, field in zip(parts, fields):
            settle(o, gear.REGIONS[slot])
            m = o.modifiers.new('both', 'MIRROR')
            m.use_axis, m.use_mirror_merge, m.merge_threshold = (False, True, False), True, 0.0005
            kit.apply(o)
            shade(o, field)
        pieces[slot] = parts
    return pieces, maps


def halve(o):
    """Keep the left side."""
    b = bmesh.new()
    b.from_mesh(o.data)
    bmesh.ops.bisect_plane(b, geom=[*b.verts, *b.edges, *b.faces], plane_co=(0, 0, 0), plane_no=(0, -1, 0), clear_outer=True, dist=1e-5)
    b.to_mesh(o.data)
    b.free()


def shade(o, field):
    if field:
        clay.smooth(o, field)
    else:
        kit.polish(o)


def settle(o, region):
    """Move the texture coordinates to a square of the whole rider's texture."""
    x, y, size = np.array(region) / gear.SIZE
    data = o.data.uv_layers['UV'].data
    uv = kit.values(data, 'uv', 2) * size + [x, 1 - y - size]
    data.foreach_set('uv', uv.astype(np.float32).ravel())


# ---------------------------------------------------------------- a woman

SLIM = dict(spine=(0.86, 0.80, 0.86), chest=(0.93, 0.88, 0.93), pelvis=(1.0, 1.05, 1.0), upper_arm=0.80, forearm=0.84, hand=0.93,
            thigh=0.94, shin=0.90, foot=0.96, head=0.96)   # how thick she is about each bone, compared with him


def slim(o):
    """Turn his gear into hers: the same triangles and textures about the same bones."""
    p = np.array([v.co for v in o.data.vertices])
    moved, total = np.zeros_like(p), np.zeros((len(p), 1))
    ends = {name: (head, tail) for name, head, tail, _ in bones()}
    weight = np.zeros((len(p), len(o.vertex_groups)))
    for v in o.data.vertices:
        for g in v.groups:
            weight[v.index, g.group] = g.weight
    for group, w in zip(o.vertex_groups, weight.T[..., None]):
        head, tail = ends[group.name]
        axis = lerp(head, tail, along(p, head, tail)[:, None])
        moved += w * (axis + (p - axis) * SLIM[group.name.split('.')[0]])
        total += w
    o.data.vertices.foreach_set('co', (moved / total).ravel())
    o.data.update()


# ---------------------------------------------------------------- bones

def rig(parts):
    """An armature in the rest pose that moves the parts."""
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
        part.parent = o
        part.modifiers.new('rig', 'ARMATURE').object = o
    return o


def skin(o, allowed):
    """Tie every vertex to the bones near it."""
    near = [b for b in bones() if b[0].split('.')[0] in allowed]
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


def twin(o):
    other = o.copy()
    other.data = o.data.copy()
    bpy.context.scene.collection.objects.link(other)
    return other


def people(pieces):
    """Him and her, each as six objects. Only her hair shows."""
    him, her = [], []
    for slot, parts in pieces.items():
        for o in parts:
            skin(o, GEAR[slot][1])
        her.append(kit.merge(slot, [twin(o) for o in parts]))
        slim(her[-1])
        him.append(kit.merge(slot, [o for o in parts if o.name != 'hair']))
    for body in (him, her):
        kit.ambient(body, reach=0.30, rays=40, edge=0, vary=0)
    return him, her


def write(name, body):
    print('triangles', name, {o.name: kit.triangles(o) for o in body}, kit.triangles(*body))
    for o, slot in zip(body, GEAR):
        o.name = o.data.name = slot
    light.export(name, body + [rig(body)], name == 'Rider')
    for o in body:
        o.name = o.data.name = name   # frees the names of the slots for the next one


if __name__ == '__main__':
    kit.reset()
    pieces, maps = build()
    gear.keep(maps)
    kit.image('rider', gear.dressed(gear.RACER)[..., :3])
    for name, body in zip(('Rider', 'RiderWoman'), people(pieces)):
        half = [twin(o) for o in body]
        for o in half:
            d = o.modifiers.new('light', 'DECIMATE')
            d.ratio, d.use_collapse_triangulate, d.use_symmetry, d.symmetry_axis = 0.5, True, True, 'Y'
            kit.apply(o)
        write(name, body)
        write(name + 'Half', half)
