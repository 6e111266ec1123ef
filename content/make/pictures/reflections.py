"""What is seen in the mirrors. views/mirrors.py takes it; here it is turned round and dulled by old glass."""
import os

from PIL import Image, ImageFilter, ImageOps

from hanging import HANGING

FOLDER = os.path.join(os.path.dirname(os.path.abspath(__file__)), "mirrored")
# The middle of the glass, where it looks to, its size in centimetres.
MIRRORS = dict(
    mirror_hall=dict(at=(4.6, 2.0, 7.18), yaw=180, w=53, h=73),
    mirror_gym=dict(at=(0, 5.3, 20.55), yaw=90, w=103, h=203),
    mirror_parents=dict(at=(11.4, 5.45, 24.25), yaw=180, w=43, h=83),
    mirror_vanity=dict(at=(12.1, 5.36, 18.9), yaw=180, w=72, h=72),
    mirror_bath=dict(at=(13.95, 5.52, 10.8), yaw=270, w=53, h=66),
    mirror_wardrobe=dict(at=(11.58, 5.2, 7.98), yaw=180, w=101, h=205),
    mirror_guest=dict(at=(3.75, 1.6, 13.97), yaw=0, w=44, h=63),
    mirror_uncle=dict(at=(11.75, 1.6, 18.84), yaw=180, w=44, h=63),
    mirror_rose=dict(at=(4.5, 2.02, 13.74), yaw=180, w=53, h=66))


def develop(name):
    seen = ImageOps.mirror(Image.open(os.path.join(FOLDER, name + ".jpg")).convert("RGB"))
    soft = ImageOps.autocontrast(seen, (0.5, 2)).filter(ImageFilter.GaussianBlur(seen.width / 260))
    return Image.blend(soft, Image.new("RGB", soft.size, "#cfdcdd"), .14)


for name, m in MIRRORS.items():
    HANGING[name] = dict(sheet="mirrors", w=m["w"], h=m["h"], mount=0, fine=1.0, share=(1, 1), develop=develop)
