"""Every firecracker in a cell of one sheet, as the shop shows them: standing on the paving, all equally large."""
import json
from math import atan, cos, degrees, radians, sin

from fireworks import COLUMNS, PICTURES, products
from scene import ROOT, read
from sets import around

MIDDLE, GROUND = (212.0, 147.5), 0.05    # before the showroom
DOWN, FAR, TURNED, FILLS = 38, 40.0, 28, 0.84    # degrees; metres; degrees; share of a cell, which is a metre wide
ROWS = -(-len(list(products())) // COLUMNS)
STRINGS = {"50": 2, "100": 3, "150": 4}    # short ones beside each other stand for a long chain


def sheet(new):
    s = new(9.0)
    eye = (MIDDLE[0], GROUND + FAR * sin(radians(DOWN)), MIDDLE[1] - FAR * cos(radians(DOWN)))
    for number, (_, template) in enumerate(products()):
        across, up = number % COLUMNS - (COLUMNS - 1) / 2, (ROWS - 1) / 2 - number // COLUMNS
        thing(s, template.lower().replace("_", "-"), lambda lift: spot(eye, across, up - lift))
    s.camera(eye, (MIDDLE[0], GROUND, MIDDLE[1]), 2 * degrees(atan(ROWS / 2 / FAR)))


def spot(eye, across, up):
    """Where the line of sight through a point of the sheet meets the ground."""
    c, t = cos(radians(DOWN)), sin(radians(DOWN))
    way = (across, up * c - FAR * t, up * t + FAR * c)
    reach = (GROUND - eye[1]) / way[1]
    return eye[0] + way[0] * reach, GROUND, eye[2] + way[2] * reach


def thing(s, name, at):
    size, _, rest = name.partition("-")
    strings = STRINGS.get(size, 1) if name.endswith("chain") else 1
    if strings > 1: name = "24-" + rest
    drawn = read(f"../models/props/{name}.json")
    (x0, _, z0), (x1, high, z1) = drawn["low"], drawn["high"]
    yaw = 50 if name.endswith("chain") else TURNED
    c, t = abs(cos(radians(yaw))), abs(sin(radians(yaw)))
    wide, deep = (x1 - x0) * c * strings + (z1 - z0) * t, (x1 - x0) * t * strings + (z1 - z0) * c
    tall = high * cos(radians(DOWN)) + deep * sin(radians(DOWN))
    scale = FILLS / max(wide, tall)
    base = at(scale * high * cos(radians(DOWN)) / 2)
    for i in range(strings):
        off = (strings - 1) / 2 - i
        s.scene.add(f"{name} {len(s.scene.objects)}", around(base, yaw, scale * (off * (x1 - x0) - (x0 + x1) / 2), 0, -scale * (z0 + z1) / 2), yaw, scale=scale)
        s.put(list(s.scene.objects)[-1], "Model", model="models/props/" + name)


def remember():
    """Whom the sheet shows: those that come later must not change places in it."""
    ids = [id for id, _ in products()]
    rows = (json.dumps(ids[i:i + COLUMNS])[1:-1] for i in range(0, len(ids), COLUMNS))
    (ROOT/"content/make/views/stock.json").write_text("[" + ",\n".join(rows) + "]\n")


SETS = {PICTURES: sheet}
SIZES = {PICTURES.partition("/")[0]: f"{COLUMNS * 128}x{ROWS * 128}"}
