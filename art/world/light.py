"""The game's light: its shader as Cycles nodes, the sky, the last pass on the screen, and the export of models.

Nothing here needs a path tracer. `surface`, `fogged` and `grade` are the fragment shaders, line for line."""
import math
import os
import sys

import bmesh
import bpy
import numpy as np
from mathutils import Vector

import kit
from kit import lerp, rgb, smoothstep

HERE = os.path.dirname(os.path.abspath(__file__))
ASSETS = os.path.join(HERE, '..', '..', 'assets')
PICTURES = os.path.join(HERE, '..', '..', 'build', 'art')


class Graph:
    """Writes shader nodes as nested calls."""

    def __init__(self, tree):
        self.tree = tree
        tree.nodes.clear()

    def node(self, kind, *inputs, out=0, **properties):
        n = self.tree.nodes.new(kind)
        for key, value in properties.items():
            setattr(n, key, value)
        for socket, value in zip(n.inputs, inputs):
            self.put(socket, value)
        return n.outputs[out] if n.outputs else None

    def put(self, socket, value):
        if value is None:
            return
        if isinstance(value, bpy.types.NodeSocket):
            self.tree.links.new(value, socket)
        elif socket.type == 'RGBA':
            socket.default_value = (*np.broadcast_to(value, 3), 1)
        elif socket.type == 'VECTOR':
            socket.default_value = tuple(np.broadcast_to(value, 3))
        else:
            socket.default_value = float(value)

    def math(self, operation, a, b=None, clamp=False):
        return self.node('ShaderNodeMath', a, b, operation=operation, use_clamp=clamp)

    def mix(self, t, a, b, blend='MIX'):
        return self.node('ShaderNodeMixRGB', t, a, b, blend_type=blend)

    def times(self, a, b):
        return self.mix(1, a, b, 'MULTIPLY')

    def plus(self, a, b):
        return self.mix(1, a, b, 'ADD')

    def ramp(self, t, stops):
        n = self.tree.nodes.new('ShaderNodeValToRGB')
        ends = n.color_ramp.elements
        while len(ends) < len(stops):
            ends.new(0.5)
        for e, (at, colour) in zip(ends, stops):
            e.position = at
        for e, (at, colour) in zip(n.color_ramp.elements, stops):
            e.color = (*np.broadcast_to(colour, 3), 1)
        self.put(n.inputs[0], t)
        return n.outputs[0]

    def glow(self, colour):
        return self.node('ShaderNodeEmission', colour, 1)

    def add(self, a, b):
        return self.node('ShaderNodeAddShader', a, b)


class Light:
    """One sun, a soft sky, and fog in layers. All colours are hex codes.

    sun, angle  colour and strength of the sun; it stands at (azimuth, height) in degrees
    sky, earth  soft light from above and from below
    zenith, horizon  colours of the visible sky
    fog         list of (distance in m, share of fog, colour)
    """

    def __init__(self, sun='#FFE2B0', strength=1.5, azimuth=-50, height=38, softness=1.5,
                 sky='#CFC4EA', earth='#D9986E', fill=0.62, zenith='#3E9CCB', middle='#A5D3DC', horizon='#FFE4BC',
                 fog=((0, 0, '#FFE4BC'), (1000, 0, '#FFE4BC')), glow=0.35):
        self.__dict__.update(locals())
        a, h = math.radians(azimuth), math.radians(height)
        self.direction = Vector((math.cos(a) * math.cos(h), math.sin(a) * math.cos(h), math.sin(h)))


def dress(light):
    for m in bpy.data.materials:
        if 'colour' in m:
            m.use_nodes = True
            m.cycles.sample_as_light = False
            surface(Graph(m.node_tree), m, light)


def surface(g, m, light):
    """albedo x (sky light x ambient + sun x shadow) + mirrored sky + highlight, then fog."""
    vertex = g.node('ShaderNodeVertexColor', layer_name='Color')
    open_sky = vertex.node.outputs['Alpha']
    colour = rgb(m['colour'])
    if m.get('texture'):
        picture = g.node('ShaderNodeTexImage', image=bpy.data.images[m['texture']])
        colour = g.times(picture, colour)
    albedo = g.times(colour, vertex)
    if m.get('grain'):
        albedo = g.times(albedo, grain(g, m))
    geometry = g.node('ShaderNodeNewGeometry', out=1)
    up = g.node('ShaderNodeSeparateXYZ', geometry, out=2)
    up = g.math('MULTIPLY_ADD', up, 0.5)
    up.node.inputs[2].default_value = 0.5
    # shade is never grey: red closes last
    shade = g.node('ShaderNodeCombineXYZ', g.math('POWER', open_sky, 0.85), g.math('POWER', open_sky, 1.05),
                   g.math('POWER', open_sky, 1.1))
    soft = g.times(g.mix(up, rgb(light.earth) * light.fill, rgb(light.sky) * light.fill), shade)
    metal, gloss = m['metal'], m['gloss']
    out = g.glow(g.times(g.times(albedo, soft), 1 - 0.75 * metal))
    out = g.add(out, g.node('ShaderNodeBsdfDiffuse', g.times(albedo, 1 - 0.75 * metal)))
    if gloss or metal:
        mirror = g.node('ShaderNodeTexCoord', out=6)
        height = g.math('MULTIPLY_ADD', g.node('ShaderNodeSeparateXYZ', mirror, out=2), 0.5)
        height.node.inputs[2].default_value = 0.5
        blur = 0.03 + 0.25 * m['rough']
        earth = rgb(light.earth) * 0.35
        sky = g.ramp(height, [(0.5 - blur, earth), (0.5 + blur * 0.6, rgb(light.horizon)), (0.58 + blur, rgb(light.middle)), (0.95, rgb(light.zenith))])
        facing = g.node('ShaderNodeLayerWeight', 0.5, out=1)
        fresnel = g.math('MULTIPLY', g.math('POWER', facing, 3), gloss)
        fresnel = g.math('ADD', fresnel, 0.04 * gloss)
        tint = g.mix(metal, fresnel, g.times(albedo, 0.9))
        out = g.add(out, g.glow(g.times(g.times(sky, tint), shade)))
        strength = lerp(0.04 + 0.22 * gloss, 0.6, metal)
        out = g.add(out, g.node('ShaderNodeBsdfGlossy', g.times(g.mix(metal, 1, albedo), strength), max(m['rough'], 0.12)))
    if m.get('glow'):
        out = g.add(out, g.glow(g.times(albedo, m['glow'])))
    out = fogged(g, out, light, m.get('haze', 1.0))
    g.node('ShaderNodeOutputMaterial', out)


def grain(g, m):
    """A tiling grey texture laid from three sides, so that no ground ever looks like paper."""
    image = bpy.data.images.get('grain') or grain_image()
    place = g.node('ShaderNodeTexCoord', out=3)
    scale = m.get('grain_size', 1.0)
    size = g.node('ShaderNodeVectorMath', place, (1 / scale,) * 3, operation='MULTIPLY')
    n = g.node('ShaderNodeTexImage', size, image=image, projection='BOX', projection_blend=0.4)
    return g.mix(m['grain'], 1, g.times(n, 2))


def grain_image(size=512):
    """Periodic noise from a sum of filtered layers: large soft spots, sand and single stones."""
    r = np.random.RandomState(5)
    fx, fy = np.meshgrid(np.fft.fftfreq(size) * size, np.fft.fftfreq(size) * size)
    f = np.hypot(fx, fy)

    def noise(centre, width):
        band = np.exp(-((np.log2(f + 1e-3) - math.log2(centre)) / width) ** 2)
        n = np.fft.ifft2(np.fft.fft2(r.randn(size, size)) * band).real
        return n / n.std()
    stones = smoothstep(1.3, 2.2, noise(40, 0.5))
    v = 0.5 + 0.045 * noise(5, 0.8) + 0.045 * noise(28, 0.8) + 0.035 * noise(110, 0.7) + 0.10 * stones
    return kit.image('grain', np.repeat(np.clip(v, 0, 1)[..., None], 3, 2), data=True)


def fogged(g, shader, light, haze=1.0):
    """Fog by distance from a small table. `haze` thins it for clouds."""
    distance = g.node('ShaderNodeCameraData', out=2)
    far = light.fog[-1][0]
    t = g.math('DIVIDE', distance, far, clamp=True)
    t = g.math('POWER', t, 0.5)
    place = [(d / far) ** 0.5 for d, _, _ in light.fog]
    share = g.ramp(t, [(p, f[1]) for p, f in zip(place, light.fog)])
    tone = g.ramp(t, [(p, rgb(f[2])) for p, f in zip(place, light.fog)])
    return g.node('ShaderNodeMixShader', g.math('MULTIPLY', share, haze), shader, g.glow(tone))


def heaven(light):
    """The visible sky: a gradient and a wide glow about the sun. It lights nothing by itself."""
    world = bpy.context.scene.world = bpy.data.worlds.new('sky')
    world.use_nodes = True
    g = Graph(world.node_tree)
    way = g.node('ShaderNodeTexCoord', out=0)
    height = g.node('ShaderNodeSeparateXYZ', way, out=2)
    t = g.math('POWER', g.math('MAXIMUM', height, 0), 0.6)
    colour = g.ramp(t, [(0.04, rgb(light.horizon)), (0.26, rgb(light.middle)), (0.60, rgb(light.zenith))])
    towards = g.node('ShaderNodeVectorMath', way, tuple(light.direction), operation='DOT_PRODUCT', out=1)
    halo = g.math('POWER', g.math('MAXIMUM', towards, 0), 6)
    colour = g.plus(colour, g.times(g.math('MULTIPLY', halo, light.glow), rgb(light.sun)))
    seen = g.node('ShaderNodeLightPath')
    g.node('ShaderNodeOutputWorld', g.node('ShaderNodeBackground', colour, seen))
    for ray in ('diffuse', 'glossy', 'transmission', 'scatter'):
        setattr(world.cycles_visibility, ray, False)


# ---------------------------------------------------------------- pictures

def camera(place, target, fov=40):
    """`fov` is the vertical angle, as in the game."""
    data = bpy.data.cameras.new('camera')
    o = bpy.data.objects.new('camera', data)
    bpy.context.scene.collection.objects.link(o)
    o.location = place
    o.rotation_euler = (Vector(target) - Vector(place)).to_track_quat('-Z', 'Y').to_euler()
    data.sensor_fit, data.angle, data.clip_end = 'VERTICAL', math.radians(fov), 20000
    bpy.context.scene.camera = o
    return o


def shoot(light, size, samples, clear=False):
    """The picture as red, green, blue and alpha in linear light; `clear` leaves out the sky."""
    s = bpy.context.scene
    s.render.engine = 'CYCLES'
    s.cycles.samples, s.cycles.use_denoising, s.cycles.use_adaptive_sampling = samples, False, False
    for limit in ('max_bounces', 'diffuse_bounces', 'glossy_bounces', 'transmission_bounces'):
        setattr(s.cycles, limit, 0)
    s.cycles.sample_clamp_direct = 4
    s.render.resolution_x, s.render.resolution_y, s.render.resolution_percentage = *size, 100
    s.render.film_transparent = clear
    dress(light)
    heaven(light)
    data = bpy.data.lights.new('sun', 'SUN')
    data.energy, data.color, data.angle = math.pi * light.strength, rgb(light.sun), math.radians(light.softness)
    sun = bpy.data.objects.new('sun', data)
    s.collection.objects.link(sun)
    sun.rotation_euler = light.direction.to_track_quat('Z', 'Y').to_euler()
    s.view_settings.view_transform = 'Raw'
    s.render.image_settings.file_format, s.render.image_settings.color_depth = 'OPEN_EXR', '32'
    s.render.image_settings.color_mode = 'RGBA'
    s.render.filepath = os.path.join(bpy.app.tempdir, 'shot.exr')
    bpy.ops.render.render(write_still=True)
    bpy.data.objects.remove(sun)
    i = bpy.data.images.load(s.render.filepath, check_existing=False)
    i.colorspace_settings.name = 'Non-Color'
    pixels = np.empty(size[0] * size[1] * 4, np.float32)
    i.pixels.foreach_get(pixels)
    bpy.data.images.remove(i)
    return pixels.reshape(size[1], size[0], 4)[::-1]


def render(name, light, size=(1280, 720), samples=64, exposure=1.0, bloom=0.12, vignette=0.12, saturation=1.08):
    """Light the scene as the game does and write build/art/NAME.png."""
    picture = grade(shoot(light, size, samples)[..., :3], exposure, bloom, vignette, saturation)
    os.makedirs(PICTURES, exist_ok=True)
    save(os.path.join(PICTURES, name + '.png'), picture)


def grade(c, exposure, bloom, vignette, saturation):
    """The last pass on the screen: a little bloom, a soft shoulder, stronger colour, darker corners."""
    h, w, _ = c.shape
    c = c * exposure
    if bloom:
        bright = np.maximum(c - 0.75, 0)
        c = c + bloom * np.stack([kit.blur(bright[..., k], 0.02 * h) for k in range(3)], 2)
    grey = (c * [0.30, 0.59, 0.11]).sum(2, keepdims=True)
    c = np.maximum(grey + (c - grey) * saturation, 0)
    knee = 0.72
    c = np.where(c < knee, c, knee + (1 - knee) * (1 - np.exp(-(c - knee) / (1 - knee))))
    y, x = np.mgrid[-1:1:h * 1j, -1:1:w * 1j]
    c = c * (1 - vignette * smoothstep(0.5, 2.0, x * x + y * y))[..., None]
    return np.where(c <= 0.0031308, c * 12.92, 1.055 * np.maximum(c, 1e-6) ** (1 / 2.4) - 0.055)


def save(path, picture, limit=890000):
    """Write a PNG; coarser steps of brightness keep it below `limit` bytes."""
    from PIL import Image
    for step in (1, 2, 3, 4):
        levels = np.round(np.clip(picture, 0, 1) * 255 / step) * step
        Image.fromarray(np.minimum(levels, 255).astype(np.uint8)).save(path, optimize=True)
        if os.path.getsize(path) < limit:
            break


def wanted():
    """Whether the script was asked for its picture: `blender -b --python bike.py -- --picture`."""
    return '--picture' in sys.argv


# ---------------------------------------------------------------- models for the game

def export(name, objects, textured=True):
    """Write the model NAME: one node for each moving part; vertex colours hold tint and, in alpha, ambient. Without its
    texture it is loaded sooner, for those who paint it themselves."""
    for m in bpy.data.materials:
        if 'colour' in m:
            m.use_nodes = True
            g = Graph(m.node_tree)
            colour = rgb(m['colour'])
            if m.get('texture'):
                colour = g.node('ShaderNodeTexImage', image=bpy.data.images[m['texture']])
            surface = g.node('ShaderNodeBsdfPrincipled', colour)
            surface.node.inputs['Roughness'].default_value = m['rough']
            surface.node.inputs['Metallic'].default_value = m['metal']
            g.node('ShaderNodeOutputMaterial', surface)
    for o in bpy.context.scene.objects:
        o.select_set(o in objects)
    for data in {o.data for o in objects if o.type == 'MESH'}:
        lighten(data)
    bpy.ops.export_scene.gltf(filepath=os.path.join(ASSETS, 'models', name + '.glb'), use_selection=True, export_format='GLB',
                              export_image_format='JPEG' if textured else 'NONE', export_colors=True,
                              export_extras=True, export_animations=False)


def lighten(data):
    """Bring a mesh into a form that the exporter writes right, with as few vertices as can be.

    It takes colours from vertices alone, so corners of different colours must not share one."""
    if not any(m.get('texture') for m in data.materials):
        while data.uv_layers:
            data.uv_layers.remove(data.uv_layers[0])
    data.calc_normals_split()
    normals = kit.values(data.loops, 'normal', 3)
    b = bmesh.new()
    b.from_mesh(data)
    layer = b.loops.layers.float_color['Color']

    def differs(edge):
        if len(edge.link_faces) != 2:
            return False
        one, two = ({c.vert: c[layer] for c in f.loops} for f in edge.link_faces)
        return any((one[v] - two[v]).length > 0.02 for v in edge.verts)
    bmesh.ops.split_edges(b, edges=[e for e in b.edges if differs(e)])
    b.to_mesh(data)
    b.free()
    data.use_auto_smooth = True
    data.normals_split_custom_set(normals)

    vertices = np.ones((len(data.vertices), 4), np.float32)
    vertices[kit.values(data.loops, 'vertex_index', kind=int)] = kit.values(data.color_attributes['Color'].data, 'color', 4)
    data.color_attributes.remove(data.color_attributes['Color'])
    data.color_attributes.new('Color', 'FLOAT_COLOR', 'POINT').data.foreach_set('color', vertices.ravel())
    data.color_attributes.render_color_index = 0
