"""The family's photographs as they were printed. views/album.py takes them."""
import os

import numpy as np
from PIL import Image, ImageOps

from hanging import HANGING

FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), "photographs")
OLD = ("young_couple", "old_father", "old_mother")


def develop(name):
    """The oldest are brown, pale at the edges, and have been touched often."""
    im = Image.open(os.path.join(FOLDER, name + ".jpg")).convert("RGB")
    if name not in OLD:
        return im
    grey = np.asarray(ImageOps.autocontrast(im.convert("L"), 1), float) / 255
    y, x = np.mgrid[-1:1:grey.shape[0] * 1j, -1:1:grey.shape[1] * 1j]
    pale = np.clip((x ** 2 + y ** 2 - .75) * .9, 0, .75)
    tone = (1 - pale) * (.12 + .80 * grey) + pale * .92
    brown = np.stack([tone * 1.02 + .02, tone * .88 + .02, tone * .64 + .03], -1)
    return Image.fromarray(np.clip(brown * 255, 0, 255).astype(np.uint8))


for name, w, h in (("everybody", 60, 40), ("wedding", 30, 40), ("young_couple", 27.5, 35), ("best_friends", 36, 27), ("on_the_roof", 36, 27), ("grandson", 25, 30), ("parents", 25, 30),
                   ("new_jeep", 36, 27), ("champion", 24, 32), ("good_boy", 24, 24), ("old_father", 28, 35), ("old_mother", 28, 35)):
    HANGING[name] = dict(sheet="photographs", w=w, h=h, mount=0, fine=1.0, share=(1, 1), develop=develop)
