"""The gear bag: a model that opens, a texture for each rarity, and the pictures of the closed bag.

`blender -b --python bag.py` writes models/Bags/GearBag.glb, textures/Bags, textures/Icons/bag-* and textures/Things/bag *.
The lid turns about x at its own origin: 0 is closed, -105 degrees is open. Textures are painted from the front:
a shape's place in the drawing is its place on the bag, in centimetres."""
import io
import math
import os
import subprocess
import sys

import bpy
import numpy as np
from PIL import Image

sys.path += [os.path.dirname(os.path.abspath(__file__)), os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', 'world')]
import kit
import light
import still
from kit import box, join, lathe, tube

HALF, DEEP, SEAM, TOP = 0.34, 0.20, 0.255, 0.41   # metres
BODY = ((0, 0.86), (0.012, 0.93), (0.04, 0.985), (0.10, 1.01), (0.18, 1.01), (SEAM, 0.985))          # height, width
LID = ((SEAM, 1.0), (0.285, 1.0), (0.325, 0.96), (0.365, 0.86), (0.39, 0.72), (0.405, 0.50), (TOP, 0.22))
SHEET = (72, 48)                     # centimetres that a texture covers, the bag's foot 2 above its edge
BANDS = (-0.19, 0.19)

# Cloth, its shade, its light, straps, handle, and what is sewn on.
LOOKS = dict(
    scrappy=('#B07A4C', '#8A5A38', '#C9986A', '#8C6A54', '#6E4A34', '''
        <path d="M37.500 22h12v11h-12z" fill="#6F8C86"/><path d="M37.500 22h12v11h-12z" fill="none" stroke="#FFF3DC" stroke-width=".7" stroke-dasharray="1.5 1.2"/>
        <path d="M3 30l8-2 2 8-8 2z" fill="#C4573C"/><path d="M3 30l8-2 2 8-8 2z" fill="none" stroke="#FFF3DC" stroke-width=".7" stroke-dasharray="1.5 1.2"/>
        <path d="M27 33l6 6M33 33l-6 6" stroke="#5A3A2A" stroke-width="1.2"/><path d="M56 9l5 1-1 5-5-1z" fill="#6F8C86"/>'''),
    common=('#9C8B7E', '#7A6559', '#B9AA9C', '#FFF3DC', '#5F4C44', '''
        <path d="M29.500 31h13v8h-13z" fill="#FFF3DC"/><path d="M31.500 34h9M31.500 36.500h6" stroke="#7A6559" stroke-width="1"/>'''),
    rare=('#3F86E8', '#2766C8', '#7DB0F7', '#FFF8EC', '#1F4C96', '''
        <path d="M28 32l8 5 8-5v4l-8 5-8-5z" fill="#FFF8EC"/>'''),
    epic=('#A846C6', '#8E2FA8', '#CB82E0', '#FFF8EC', '#5F1F74', '''
        <path d="M36 30.500l2.100 4.300 4.700.7-3.400 3.300.8 4.700-4.200-2.200-4.200 2.200.8-4.700-3.400-3.300 4.700-.7z" fill="#FFC92B"/>'''),
    ultra=('#F0532D', '#C92F1E', '#FF8A5C', '#FFC92B', '#2B1730', '''
        <path d="M0 41h72v5H0z" fill="#2B1730"/><path d="M0 39h72v2H0z" fill="#FFC92B"/>
        <path d="M28 38v-8l4 3 4-5 4 5 4-3v8z" fill="#FFC92B"/>'''))


def texture(rarity, size=(512, 341)):
    """The drawing of one rarity; its lower right corner holds the colours of handle and lining."""
    cloth, shade, shine, strap, handle, sewn = LOOKS[rarity]
    seam = SHEET[1] - 2 - SEAM * 100
    bands = ''.join(f'<path d="M{36 + x * 100 - 3.8} 0h7.600v48h-7.600z" fill="{strap}"/>'
                    f'<path d="M{36 + x * 100 - 2.9} 0v48M{36 + x * 100 + 2.9} 0v48" stroke="{shade}" stroke-width=".5" stroke-dasharray="1.6 1.1"/>' for x in BANDS)
    svg = f'''<svg xmlns="http://www.w3.org/2000/svg" width="{size[0]}" height="{size[1]}" viewBox="0 0 {SHEET[0]} {SHEET[1]}">
<linearGradient id="g" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{shine}"/><stop offset=".30" stop-color="{shine}"/>
<stop offset=".42" stop-color="{cloth}"/><stop offset=".72" stop-color="{cloth}"/><stop offset="1" stop-color="{shade}"/></linearGradient>
<rect width="72" height="48" fill="url(#g)"/><path d="M0 {seam - 1.3}h72v2.600H0z" fill="{shade}"/>
<path d="M0 {seam - 2.6}h72M0 {seam + 2.6}h72" stroke="{shine}" stroke-width=".6" stroke-dasharray="1.8 1.2"/>
{sewn}{bands}<path d="M64 44h4v4h-4z" fill="{shade}"/><path d="M68 44h4v4h-4z" fill="{handle}"/></svg>'''
    png = subprocess.run(['rsvg-convert'], input=svg.encode(), capture_output=True, check=True).stdout
    return Image.open(io.BytesIO(png)).convert('RGB')


def ring(height, scale, grow=0.0, n=36):
    """The bag from above: a rounded rectangle."""
    turn = np.linspace(0, 2 * math.pi, n, endpoint=False)
    c, s = np.cos(turn), np.sin(turn)
    x, y = np.sign(c) * abs(c) ** 0.52, np.sign(s) * abs(s) ** 0.62
    return np.stack([x * (HALF * scale + grow), y * (DEEP * (0.35 + 0.65 * scale) + grow), np.full(n, height)], 1)


def strap(name, profile, x, mat, closed):
    """A flat band that hugs the bag from front to back."""
    front = []
    for height, scale in profile:
        r = ring(height, scale, 0.004, 180)
        near = r[(r[:, 1] < 0) & (abs(r[:, 0]) <= abs(x) + 0.02)]
        if len(near) and abs(r[:, 0]).max() > abs(x) + 0.02:
            front.append((near[:, 1].min(), height))
    back = [(-y, z) for y, z in front]
    path = front + back[::-1] if closed == 'over' else front[::-1] + back
    return kit.shell(name, [[(x + side, y, z) for y, z in path] for side in (-0.034, 0.034)], mat, 16, 2, 0.010, 0.003)


def lay(o, corner=None):
    """Texture coordinates from the front, or all in one colour of the corner."""
    uv = o.data.uv_layers['UV'].data
    for loop in o.data.loops:
        x, _, z = o.data.vertices[loop.vertex_index].co
        uv[loop.index].uv = corner or ((x * 100 + SHEET[0] / 2) / SHEET[0], (z * 100 + 2) / SHEET[1])
    return o


LINING, HANDLE = (66 / 72, 2 / 48), (70 / 72, 2 / 48)


def build():
    """The bag with its open top, the lid and the light inside."""
    cloth = kit.material('bag', rough=0.75, gloss=0.18, texture='bag')
    brass = kit.material('brass', '#FFC02A', rough=0.3, gloss=0.5, metal=0.25)
    dark = kit.material('keyhole', '#5A3410', rough=0.6, gloss=0.2)

    body = [lay(kit.loft('body', [ring(*r) for r in BODY] + [ring(SEAM, 0.93)], cloth, caps=False)),
            lay(kit.loft('lining', [ring(SEAM, 0.93), ring(0.12, 0.90)], cloth, caps=False), LINING),
            lay(kit.mesh('foot', ring(*BODY[0]), [range(35, -1, -1)], cloth), LINING)]
    body += [lay(strap('strap', BODY, x, cloth, 'under')) for x in BANDS]
    for side in (-1, 1):
        loop = [(side * (HALF + 0.005), -0.07, 0.20), (side * (HALF + 0.055), -0.06, 0.185), (side * (HALF + 0.065), 0, 0.175),
                (side * (HALF + 0.055), 0.06, 0.185), (side * (HALF + 0.005), 0.07, 0.20)]
        body.append(lay(tube('side', loop, 0.014, cloth, 8, 3), HANDLE))

    lid = [lay(kit.loft('lid', [ring(SEAM, 0.94)] + [ring(*r) for r in LID], cloth, caps=False)),
           lay(kit.mesh('crown', ring(*LID[-1]), [range(36)], cloth)),
           lay(kit.mesh('ceiling', ring(0.35, 0.6), [range(35, -1, -1)], cloth), LINING),
           lay(kit.loft('ceiling', [ring(0.35, 0.6), ring(0.32, 0.86), ring(SEAM, 0.94)], cloth, caps=False), LINING)]
    lid += [lay(strap('strap', LID[:-2], x, cloth, 'over')) for x in BANDS]
    arch = [(-0.15, 0, 0.37), (-0.145, 0, 0.44), (-0.085, 0, 0.515), (0, 0, 0.535), (0.085, 0, 0.515), (0.145, 0, 0.44), (0.15, 0, 0.37)]
    lid.append(lay(tube('handle', arch, 0.019, cloth, 10, 3), HANDLE))
    lid.append(box('buckle', (0, -DEEP - 0.012, SEAM + 0.005), (0.095, 0.03, 0.11), brass, 0.010, 2))
    hole = lathe('hole', [(0.001, 0.004), (0.017, 0.004), (0.017, -0.004), (0.001, -0.004)], dark, 14, (0, -DEEP - 0.028, SEAM), closed=True)
    lid.append(hole)

    shine = kit.material('shine', '#FFE08A', rough=1, gloss=0, glow=1.2)
    glow = kit.mesh('light', ring(SEAM - 0.035, 0.925), [range(36)], shine)
    parts = [join('body', body), join('lid', lid, (0, DEEP * 0.93, SEAM)), glow]
    for o in parts:
        kit.ambient([o], reach=0.12, rays=40, edge=0.08, vary=0.02)
    return parts


def wear(rarity):
    """Put the texture of a rarity on the bag."""
    old = bpy.data.images.get('bag')
    if old:
        bpy.data.images.remove(old)
    kit.image('bag', np.asarray(texture(rarity), np.float32) / 255)


def turn_lid(bag, degrees):
    """Open or close it, and stand where it looks best."""
    bag[1].rotation_euler[0] = math.radians(-degrees)
    bpy.context.view_layer.update()
    still.frame(bag, *((12, 22) if degrees else (18, 14)))


if __name__ == '__main__':
    kit.reset()
    bag = build()
    print('triangles', kit.triangles(*bag))
    for rarity in LOOKS:
        still.put(texture(rarity), 'Bags/GearBag_' + rarity)
        wear(rarity)
        turn_lid(bag, 0)
        still.cutout('Icons/bag-' + rarity)
        still.cutout('Things/bag ' + rarity, 320)
    wear('rare')
    turn_lid(bag, 105)
    still.cutout('Store/free_bag', 160)
    turn_lid(bag, 0)
    wear('common')
    os.makedirs(os.path.join(light.ASSETS, 'models', 'Bags'), exist_ok=True)
    light.export('Bags/GearBag', bag)
