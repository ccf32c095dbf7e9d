"""The fine texture of all ground and rock. `blender -b --python grain.py` writes it."""
import os
import sys

import numpy as np
from PIL import Image

sys.path.append(os.path.dirname(os.path.abspath(__file__)))
import light

image = light.grain_image()
pixels = np.empty(image.size[0] * image.size[1] * 4, np.float32)
image.pixels.foreach_get(pixels)
grey = np.round(pixels.reshape(*image.size, 4)[::-1, :, 0] * 255).astype(np.uint8)
Image.fromarray(grey).save(os.path.join(light.ASSETS, 'textures', 'Grain.png'), optimize=True)
