"""The pieces that the game puts together along any track: each is an object of its own, its origin on the ground.

All lie on level ground here; the game bends them with the land. Tiles repeat along x without a seam."""
import math

import bpy
import numpy as np
from mathutils import Matrix

import kit
import land
import light
from kit import lerp, smoothstep
from land import at, noise, rough

TRACK, BANK, FLOOR = 30.0, 60.0, 240.0      # metres that a tile covers


def around(x, length, size, y=0.0, tall=None):
    """Points for `noise` that come back to their start after `length` metres; a bump is `size` metres wide."""
    turn, radius = 2 * math.pi * np.asarray(x) / length, length / size / (2 * math.pi)
    return at(radius * np.cos(turn), radius * np.sin(turn), np.asarray(y) / (tall or size))


def tile(name, x, y, relief, colours, mat, step=0.1):
    """A sheet that lies at relief(x, y), with normals that know nothing of its edges."""
    dx = (relief(x + step, y) - relief(x - step, y)) / (2 * step)
    dy = (relief(x, y + step) - relief(x, y - step)) / (2 * step)
    o = land.sheet(name, np.stack([x, y, relief(x, y)], -1), colours, mat, 180)
    point(o, -dx, -dy, 1)
    return o


def point(o, x, y, z):
    """Normals for the vertices of a sheet."""
    n = np.stack(np.broadcast_arrays(x, y, z), -1).reshape(-1, 3)
    o.data.normals_split_custom_set_from_vertices(n / np.linalg.norm(n, axis=1)[:, None])


def track(soil, mat, cut, front=-2.0, back=2.3, deep=9.0):
    """The strip that carries the race: a rutted top that is nearly flat under the wheels, a thick lip, the cut earth below.

    soil(x, y, rut, lip) gives the colours of the top."""
    def ruts(x, y):
        total = 0
        for k, middle in enumerate((-1.15, -0.62, -0.12, 0.30, 0.95)):
            way = middle + 0.28 * noise(around(x, TRACK, 6), k) + 0.05 * noise(around(x, TRACK, 1.5), k)
            deep = smoothstep(-0.45, 0.25, noise(around(x, TRACK, 5), 20 + k))
            total = total + deep * np.exp(-((y - way) / 0.10) ** 2)
        return np.minimum(total, 1)

    def relief(x, y):
        bumps = 0.06 * rough(around(x, TRACK, 1.3, y), 3) + 0.012 * noise(around(x, TRACK, 0.3, y), 9)
        return bumps - 0.045 * ruts(x, y) + 0.10 * smoothstep(1.4, 2.0, abs(y)) * (1 + noise(around(x, TRACK, 1.3, y), 4))
    x = np.arange(0, TRACK + 0.1, 0.2)
    top = np.r_[back + 0.6, np.linspace(back, front + 0.15, 26), front + 0.04, front - 0.03, front - 0.06, front - 0.07, front - 0.05, front]
    drop = np.r_[np.zeros(27), 0.015, 0.06, 0.16, 0.28, 0.40, 0.48]
    x, y = np.meshgrid(x, top, indexing='ij')
    crumbs = 0.05 * rough(around(x, TRACK, 0.45), 3, 17)
    high = relief(x, y)
    z = lerp(0.12 * high, high, smoothstep(1.75, 2.2, abs(y))) - drop * (1 + 3 * crumbs)
    z[:, 0] -= 0.8
    lip = np.broadcast_to(smoothstep(0.0, 0.06, drop), x.shape)
    surface = land.sheet('Track', np.stack([x, y + crumbs * (drop > 0), z], -1), soil(x, y, ruts(x, y), lip), mat, 180)
    land.lay(surface, 0 * x, 0 * x)
    slope_x = (relief(x + 0.1, y) - relief(x - 0.1, y)) / 0.2
    slope_y = (relief(x, y + 0.04) - relief(x, y - 0.04)) / 0.08 + np.r_[np.zeros(27), 0.4, 1.2, 4, 9, 9, 9]     # the lip falls away
    point(surface, -slope_x, -slope_y, 1)

    below = np.r_[0, 0.12, np.geomspace(0.35, deep, 8)]
    xx, dd = np.meshgrid(x[:, 0], below, indexing='ij')
    bulge = 0.16 * rough(around(xx, TRACK, 2, dd, 1.1), 3, 21) * smoothstep(0.0, 0.6, dd)
    shade = lerp(1, 0.26, smoothstep(0.6, 4.2, dd))[..., None] * np.ones(3)
    zz = z[:, -1:] - dd
    wall = land.sheet('cut', np.stack([xx, y[:, -1:] + 0.05 + bulge, zz], -1), shade, cut, 180)
    land.lay(wall, xx / land.EARTH[0], (zz - land.EARTH[2]) / land.EARTH[1])
    return kit.merge('Track', [surface, wall])


def bank(colours, mat, near=2.0, far=17.0):
    """The ground right behind the track, where the props stand."""
    def relief(x, y):
        return (-0.10 - 0.15 * smoothstep(2.0, 3.0, y) + 0.30 * rough(around(x, BANK, 4.5, y, 3.5), 4, 31) * smoothstep(2.0, 4.0, y)
                - 1.5 * smoothstep(6, 15, y) - 2 * smoothstep(15, 17, y))       # its end dives below the floor
    x, y = np.meshgrid(np.linspace(0, BANK, 121), np.r_[np.linspace(far, 7, 14)[:-1], np.linspace(7, near, 14)], indexing='ij')
    return tile('Bank', x, y, relief, colours(x, y), mat)


def floor(relief, colours, mat, water, level, near=14.0, seam=140.0, far=900.0):
    """The land behind, from the bank to the horizon, and the water that fills what lies below `level`: a near tile and a coarser far one."""
    def dive(x, y):
        return relief(x, y) - 2 * smoothstep(16, 14, y)     # the bank lies over its beginning
    x, y = np.meshgrid(np.linspace(0, FLOOR, 97), np.r_[np.geomspace(seam, 16, 30), 15, near], indexing='ij')
    land_ = tile('Floor', x, y, dive, colours(x, y), mat, 0.5)
    land.lay(land_, 0 * x, 0 * x)
    far_x, far_y = np.meshgrid(np.linspace(0, FLOOR, 33), np.geomspace(far, seam, 25), indexing='ij')
    far_land = tile('Far floor', far_x, far_y, relief, colours(far_x, far_y), mat, 0.5)
    land.lay(far_land, 0 * far_x, 0 * far_x)
    # Where they meet, the near one has no more corners than the far one.
    for vertex in land_.data.vertices:
        if vertex.co.y > seam - 0.01:
            vertex.co.z = np.interp(vertex.co.x, far_x[:, -1], relief(far_x[:, -1], far_y[:, -1]))
    x, y = np.meshgrid(np.linspace(0, FLOOR, 31), np.linspace(130, 18, 15), indexing='ij')
    lake = land.sheet('water', np.stack([x, y, level + 0 * x], -1), np.ones((*x.shape, 3)), water, 180)
    point(lake, 0 * x, 0, 1)
    return [shade_tile(kit.merge('Floor', [land_, lake]), FLOOR, 6.0), shade_tile(far_land, FLOOR, 6.0)]


def coast(mat, sea, sand, level=-3.0, seam=140.0, far=900.0):
    """A beach in place of the floor, and the sea up to the horizon: a near tile and a coarser far one."""
    def relief(x, y):
        shore = 23 + 4 * noise(around(x, FLOOR, 26), 5) + 1.5 * noise(around(x, FLOOR, 7), 6)
        return -2.2 - 2 * smoothstep(16, 14, y) - 0.8 * smoothstep(-7, 0, y - shore) - 5 * smoothstep(0, 14, y - shore) + 0.12 * rough(around(x, FLOOR, 6, y), 3, 8)

    def water(name, columns, rows):
        x, y = np.meshgrid(np.linspace(0, FLOOR, columns), rows, indexing='ij')
        deep = level - relief(x, y)
        foam = smoothstep(0.5, 0.1, deep + 0.25 * rough(around(x, FLOOR, 3, y, 1.5), 3, 2)) + 0.8 * smoothstep(0.16, 0.05, abs(deep - 1.5 + 0.5 * noise(around(x, FLOOR, 9), 3)))
        crest = smoothstep(0.35, 0.6, noise(around(x, FLOOR, 10, y ** 0.6, 0.35), 12)) * smoothstep(30, 45, y)
        o = land.sheet(name, np.stack([x, y, level + 0 * x], -1), kit.mixed('#5F8F8A', (smoothstep(1.5, 5, deep), '#3F7276'), (0.45 * crest, '#A9C6C0'), (foam, '#F2F6EE')), sea, 180)
        point(o, 0 * x, 0.05 * noise(around(x, FLOOR, 8, y, 2), 9), 1)
        return o
    x, y = np.meshgrid(np.linspace(0, FLOOR, 161), np.r_[44, 38, np.linspace(34, 14, 18)], indexing='ij')
    beach = tile('Coast', x, y, relief, sand(x, y), mat, 0.5)
    land.lay(beach, 0 * x, 0 * x)
    near = kit.merge('Coast', [beach, water('sea', 121, np.r_[np.geomspace(seam, 46, 8), np.linspace(44, 15, 32)])])
    return [shade_tile(o, FLOOR, 3.0) for o in (near, water('Far coast', 61, np.geomspace(far, seam, 13)))]


def ridge(name, y, length, height, colour, mat, deep, n=130, m=10):
    """Hills on the horizon that repeat: height(x) at their crest, y metres away, falling towards the camera over `deep` metres."""
    x, t = np.meshgrid(np.linspace(0, length, n), np.linspace(1, 0, m), indexing='ij')
    size = length / 40

    def lie(x, t):
        return height(x) * np.sin(np.clip(t, 0, 1) * math.pi / 2) ** 1.2 + 0.22 * size * rough(around(x, length, size, t * 6, 1), 4, 11) * np.sin(np.clip(t, 0, 1) * math.pi) ** 0.5
    z = lie(x, t)
    o = land.sheet(name, np.stack([x, y + (t - 1) * deep, z - 8], -1), colour(x, z, t), mat, 180)
    point(o, -(lie(x + 1, t) - lie(x - 1, t)) / 2, -(lie(x, t + 0.02) - lie(x, t - 0.02)) / (0.04 * deep), 1)
    return o


def group(things):
    """Some props as one: (prop, x, y) each."""
    for o, x, y in things:
        o.data.transform(Matrix.Translation((x, y, 0)))
    return kit.merge('group', [o for o, _, _ in things])


def coat(o, mat):
    """Paint the colours of an object's materials onto its vertices, so that all props can share one material."""
    data = o.data
    own = np.array([kit.rgb(m['colour']) for m in data.materials])
    faces = kit.values(data.polygons, 'material_index', kind=int)
    corners = np.repeat(faces, [p.loop_total for p in data.polygons])
    layer = data.color_attributes['Color'].data
    rgba = kit.values(layer, 'color', 4)
    rgba[:, :3] *= own[corners]
    layer.foreach_set('color', rgba.ravel())
    data.materials.clear()
    data.materials.append(mat)
    data.uv_layers['UV'].data.foreach_set('uv', np.zeros(len(data.loops) * 2, np.float32))
    data.polygons.foreach_set('material_index', np.zeros(len(faces), int))


def finish(o, reach=1.0, rays=48, edge=0.12, vary=0.0, mat=None, ground=True):
    """Soft shade for a piece that stands alone."""
    others = []
    if ground:
        others = [kit.mesh('ground', [(-99, -99, 0), (99, -99, 0), (99, 99, 0), (-99, 99, 0)], [(0, 1, 2, 3)], kit.material('none'))]
    kit.ambient([o], reach, rays, others, edge, vary)
    for other in others:
        bpy.data.objects.remove(other)
    if mat:
        coat(o, mat)
    return o


def soften(o, rounds=8, least=0.7):
    """Blur and lighten the shade of a rock, which else shows every fold of its mesh."""
    data = o.data
    a, b = kit.values(data.edges, 'vertices', 2, int).T
    corner = kit.values(data.loops, 'vertex_index', kind=int)
    layer = data.color_attributes['Color'].data
    rgba = kit.values(layer, 'color', 4)
    count = np.bincount(corner, minlength=len(data.vertices))
    shade = np.bincount(corner, rgba[:, 3], len(data.vertices)) / np.maximum(count, 1)
    near = np.bincount(a, minlength=len(shade)) + np.bincount(b, minlength=len(shade))
    for _ in range(rounds):
        shade = (shade + np.bincount(a, shade[b], len(shade)) + np.bincount(b, shade[a], len(shade))) / (1 + near)
    rgba[:, 3] = lerp(least, 1, shade[corner])
    layer.foreach_set('color', rgba.ravel())
    return o


def shade_tile(o, length, reach):
    """Soft shade for a tile, which has itself for neighbours."""
    twins = []
    for side in (-1, 1):
        twin = bpy.data.objects.new('neighbour', o.data)
        bpy.context.scene.collection.objects.link(twin)
        twin.location.x = side * length
        twins.append(twin)
    kit.ambient([o], reach, 24, twins, 0, 0)
    for twin in twins:
        bpy.data.objects.remove(twin)
    return o


def named(name, o):
    o.name = o.data.name = name
    return o


def clouds(seeds):
    return [named(f'Cloud {k + 1}', finish(land.cloud(seed), 0.5, 24, 0, ground=False)) for k, seed in enumerate(seeds)]


def stones(mat, colours):
    """A boulder and a pebble in each colour."""
    made = []
    for k, colour in enumerate(colours):
        made.append(named(f'Stone {k + 1}', finish(land.stone('boulder', 1, mat, colour, k, 110))))
        made.append(named(f'Pebble {k + 1}', finish(land.stone('pebble', 1, mat, colour, k, 28))))
    return made


def export(name, pieces):
    """Write assets/models/Level/NAME.glb; tells how many triangles each piece has."""
    for o in pieces:
        print(f'{o.name:16}{kit.triangles(o):7}')
    light.export('Level/' + name, pieces)
