"""What the mirrors of the house show: their rooms, taken from the glass."""
from math import atan, cos, degrees, radians, sin

from reflections import MIRRORS

STANDS = 0.8    # metres, how near somebody comes who looks into one
GLASS = 0.08    # metres before the wall


def reflection(mirror):
    def build(new):
        s = new(10.5)
        s.town("Neighbourhood", "Front")
        s.home()
        (x, y, z), t = mirror["at"], radians(mirror["yaw"])
        out = lambda d: (x + d * sin(t), y, z + d * cos(t))
        s.camera(out(GLASS), out(3), degrees(2 * atan(mirror["h"] / 200 / STANDS)))
    return build


FOLDER = "make/pictures/mirrored/"
SETS = {FOLDER + name: reflection(m) for name, m in MIRRORS.items()}
SIZES = {FOLDER + name: f"{round(m['w'] * 5)}x{round(m['h'] * 5)}" for name, m in MIRRORS.items()}
