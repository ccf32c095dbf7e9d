"""The pictures of particles, several of a kind side by side. `blender -b --python particles.py` writes them.

They are lit from the upper right and nearly white, so that the game gives them their colour."""
import math
import os
import sys

import numpy as np
from PIL import Image

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import land
import light
from kit import blur, smoothstep

SUN = np.array([0.52, 0.62, 0.59])


def square(size):
    """Places from -1 to 1, with y up."""
    y, x = np.mgrid[1:-1:size * 1j, -1:1:size * 1j]
    return x, y


def warm(shade, alpha):
    """Shades are warm, never grey."""
    shade = np.clip(shade, 0, 1)
    return np.stack([shade, shade ** 1.12, shade ** 1.25, np.clip(alpha, 0, 1)], -1).astype(np.float32)


def puff(size, seed):
    """A heap of soft balls; alpha holds its shape. Stays readable on a phone."""
    r = np.random.RandomState(seed)
    x, y = square(size)
    height, normal = np.full(x.shape, -1.0), np.zeros((*x.shape, 2))
    for k in range(20):
        a, far = r.uniform(0, 6.28), 0.52 * math.sqrt(r.rand())
        radius = r.uniform(0.20, 0.42) * (1.1 - far)
        dx, dy = x - far * math.cos(a), y - far * 0.9 * math.sin(a)
        top = radius ** 2 - dx ** 2 - dy ** 2 + 0.02 * land.noise(land.at(x * 9, y * 9), k)
        up = np.sqrt(np.maximum(top, 0)) + 0.10 * r.rand() - 0.35 * far
        over = (top > 0) & (up > height)
        height[over] = up[over]
        normal[over] = np.stack([dx, dy], -1)[over] / radius
    inside = (height > -0.9).astype(float)
    lit = blur((normal @ [0.50, 0.62]) * inside, size * 0.014) / np.maximum(blur(inside, size * 0.014), 0.05)
    return warm(0.80 + 0.24 * lit + 0.05 * y, smoothstep(0.25, 0.95, blur(inside, size * 0.028)))


def clod(size, seed):
    """A lump of dirt with a few flat faces and soft edges."""
    r = np.random.RandomState(seed)
    x, y = square(size)
    faces = [(a + r.uniform(-0.3, 0.3), r.uniform(0.15, 0.75)) for a in np.linspace(0, 6.28, 8)[:-1]] + [(0, 1.0)]
    normals = np.array([(math.cos(a) * math.sqrt(1 - up * up), math.sin(a) * math.sqrt(1 - up * up), up) for a, up in faces])
    reach = r.uniform(0.46, 0.60, len(faces))
    squash = r.uniform(1.1, 1.5)
    height = np.stack([(d - n[0] * x - n[1] * y * squash) / n[2] for n, d in zip(normals, reach)])
    share = np.exp(-9 * (height - height.min(0)))
    normal = np.einsum('fyx,fk->yxk', share / share.sum(0), normals)
    shade = 0.42 + 0.58 * np.clip(normal @ SUN, 0, 1) + 0.05 * land.noise(land.at(x * 6, y * 6), seed)
    return warm(shade, smoothstep(0, 0.16, height.min(0)))


def spark(size):
    """A bright core in a soft glow."""
    x, y = square(size)
    far = np.sqrt(x ** 2 + y ** 2)
    alpha = smoothstep(0.30, 0.12, far) + 0.45 * np.clip(1 - far, 0, 1) ** 2.2
    return warm(np.ones_like(far), alpha)


def confetti(size, kind):
    """A piece of paper that bends: a strip, a square, a disc, a curl."""
    x, y = square(size)
    soft = 3.0 / size
    if kind == 2:
        edge = 0.62 - np.sqrt(x ** 2 + (y * 1.25) ** 2)
    elif kind == 3:
        edge = np.minimum(0.17 - np.abs(y - 0.28 * np.sin(x * 4.4)), 0.86 - np.abs(x))
    else:
        wide, tall = ((0.36, 0.80), (0.62, 0.56))[kind]
        edge = np.minimum(wide - np.abs(x + 0.10 * np.cos(y * 2.2)), tall - np.abs(y + 0.08 * np.sin(x * 2.6)))
    bend = np.sin(y * 2.6 + x * 0.8 + kind) if kind != 3 else np.cos(x * 4.4)
    return warm(0.86 + 0.14 * bend, smoothstep(-soft, soft, edge))


def streak(width, height):
    """What trails are made of: even along its way, with soft edges."""
    across = np.abs(np.linspace(-1, 1, height))[:, None] * np.ones(width)
    return warm(np.ones_like(across), smoothstep(1, 0.25, across))


def drop(size):
    """A thin line for rain, paler towards its upper end."""
    x, y = square(size)
    return warm(np.ones_like(x), smoothstep(0.05, 0.015, np.abs(x)) * smoothstep(1, -0.6, y) * smoothstep(-1, -0.9, y))


def shaft(size):
    """A beam of light from the upper right, which widens and fades on its way down."""
    x, y = square(size)
    across = np.abs(x - 0.42 * y) / (0.30 - 0.10 * y)
    alpha = smoothstep(1, 0.1, across) * smoothstep(-1, 0.1, y) * smoothstep(1, 0.6, y)
    return warm(np.ones_like(x), alpha * (0.8 + 0.2 * np.cos(across * 9 * np.sign(x - 0.42 * y))))


def save(name, *pictures):
    pixels = np.concatenate(pictures, 1)
    path = os.path.join(light.ASSETS, 'textures', 'Particles', name + '.png')
    os.makedirs(os.path.dirname(path), exist_ok=True)
    Image.fromarray(np.round(np.clip(pixels, 0, 1) * 255).astype(np.uint8)).save(path, optimize=True)


save('Dust', *(puff(192, seed) for seed in (3, 8, 11, 14)))
save('Clods', *(clod(48, seed) for seed in range(4)))
save('Spark', spark(64))
save('Confetti', *(confetti(64, kind) for kind in range(4)))
save('Streak', streak(8, 64))
save('Drop', drop(64))
save('Shaft', shaft(128))
