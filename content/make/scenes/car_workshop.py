"""Where mechanics lay their hands on a vehicle: on its left, where the metal is flat."""
from math import asin, atan2, degrees

from car_skin import Skin

HAND, ARM = 0.1, 0.35    # metres, of what has to be flat, and how far around that is looked for
LOW = 0.65


def workshop(scene, path, name, drawn, place, yaw):
    """Both places look into the metal: one on the front wing, one on the door."""
    (side, up, ahead), (width, _, length) = drawn["hull"]["centre"], drawn["hull"]["size"]
    skin = Skin(name)
    for title, height, along in (("Workshop wing", min(max(up + 0.1, 0.8), 1.2), 0.27), ("Workshop door", LOW, -0.09)):
        at = side - width / 2, height, ahead + along * length
        if not any(normal[0] < -0.3 for _, _, normal, _ in skin.near(at, ARM)): continue
        _, middle, (x, y, z) = skin.flattest(at, (-1, 0, 0), HAND, ARM)
        scene.add(f"{path}/{title}", place(middle), yaw + degrees(atan2(-x, -z)), pitch=degrees(asin(y)))
