"""For the villa next door."""
import json
from pathlib import Path

import numpy as np
from palette import blend

HOUSE = json.loads((Path(__file__).parents[1]/"world/world.json").read_text())["wexmoor"]["house"]
BEHIND = .46                # metres from the outside of a wall
LOW, HIGH = .12, 2.95       # above the floor
PLEAT, DEEP = .30, .055


def curtains(model):
    """Drawn all round a storey, as one sees them through its windows. Its origin is the house's, on that floor."""
    x0, z0, x1, z1 = HOUSE
    corners = np.array([(x0, z0), (x1, z0), (x1, z1), (x0, z1)], float) + np.array([(1, 1), (-1, 1), (-1, -1), (1, -1)]) * BEHIND
    pen = model.pen()
    for a, b in zip(corners, np.roll(corners, -1, 0)):
        way = (b - a) / np.linalg.norm(b - a)
        out = np.array([way[1], -way[0]])
        n = 2 * round(np.linalg.norm(b - a) / PLEAT)
        u = np.linspace(0, 1, n + 1)[:, None]
        deep = np.where(np.arange(n + 1) % 2, DEEP, -DEEP)[:, None]
        foot = a + (b - a) * u + out * deep
        top = a + (b - a) * u + out * deep * .6
        tone = np.array([blend("EADFC8", "B9A27C", .18 + .14 * (i % 2) + .05 * np.sin(i * 1.7)) for i in range(n + 1)])
        g = np.stack([np.c_[foot[:, 0], np.full(n + 1, LOW), foot[:, 1]], np.c_[top[:, 0], np.full(n + 1, HIGH), top[:, 1]]])
        facing = np.broadcast_to((out[0], 0, out[1]), (n + 1, 3))
        pen.grid(g, np.stack([tone, tone]), "paint", normals=np.stack([facing, facing]))


MODELS = {"villa-curtains": curtains}
