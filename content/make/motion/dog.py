"""Makes the dog: content/motions/pibo.glb with his clips, and pibo_far.glb."""
import io
import os
import numpy as np
from PIL import Image
from scipy.ndimage import gaussian_filter
import dog_clips
from cut import OUT
from dog_face import collar, face, joined
from dog_rig import NAMES, PARENT, REST
from dog_shape import body, skin
from skinned import File

PLAIN, WET = dict(name="coat", rough=0.9), dict(name="wet", rough=0.22)
TUFT, THICK = 0.16, 0.88          # metres after which the hairs repeat; how light they are on the whole


def hairs():
    """Short hairs that run along the body, in a picture that has no edges."""
    rng = np.random.default_rng(4)
    fine, broad = (gaussian_filter(rng.normal(size=(256, 256)), s, mode="wrap") for s in ((0.75, 3.6), (2.4, 9)))
    wave = (np.arange(256)[:, None] + np.round(5 * np.sin(np.arange(256) * 2 * np.pi / 128)).astype(int)) % 256, np.arange(256)[None]
    light = (THICK + 0.048 * fine / fine.std() + 0.022 * broad / broad.std())[wave]
    grey = np.round(255 * np.clip(light, 0.4, 1) ** (1 / 2.2)).astype("uint8")
    out = io.BytesIO()
    Image.fromarray(grey).convert("RGB").save(out, "PNG", optimize=True)
    return out.getvalue()


def spread(p):
    """The hairs lie on his sides, and run round him without a seam."""
    x = np.abs(p[:, 0])
    return np.c_[p[:, 2] + 0.6 * x, p[:, 1] + 0.8 * x] / TUFT


def main():
    raw = skin()
    near, far = File(NAMES, PARENT, REST), File(NAMES, PARENT, REST)
    coat = list(body(raw, 7000))
    coat[2] = coat[2] / np.maximum(THICK, coat[2].max(1, keepdims=True))
    near.mesh("Pibo", [(dict(name="fur", rough=0.9, picture=hairs(), spread=spread), *coat), (PLAIN, *collar()), (WET, *joined(face()))])
    far.mesh("Pibo", [(PLAIN, *joined([body(raw, 1010), collar(10), *face(False)]))])
    for cut in dog_clips.CLIPS:
        near.clip(cut())
    sizes = near.save(os.path.join(OUT, "pibo.glb")), far.save(os.path.join(OUT, "pibo_far.glb"))
    print(f"the dog: {len(near.clips)} clips, {sizes[0] / 1000:.0f} and {sizes[1] / 1000:.0f} kB")
