"""What the cracker sellers have in their hands, and the switch of the house's festive lamps."""
import numpy as np
from palette import blend
from shapes import curve

BRASS, TEAK, MAROON = "D9A441", "7A4A2A", "8C1F3A"


def duster(model):
    """Feathers of a peacock on a turned handle, which goes up; they reach down."""
    pen = model.pen()
    pen.lathe([(0, .13), (.009, .127), (.0135, .115), (.0105, .10), (.0125, .085), (.0115, .03), (.0145, -.012), (.011, -.03)], TEAK, "gloss", 14)
    pen.lathe([(.0125, -.018), (.0155, -.022), (.0155, -.045), (.0125, -.049)], BRASS, "polish", 14)
    for ring, (count, spread, length) in enumerate(((7, .028, .30), (11, .062, .27), (13, .098, .22))):
        for k in range(count):
            a = 2 * np.pi * (k + .5 * ring) / count
            out = np.array([np.cos(a), 0, np.sin(a)])
            path = curve([out * .006 + (0, -.04, 0), out * spread * .35 + (0, -.04 - length * .45, 0), out * spread + (0, -.04 - length, 0)], 3)
            way = np.cross(out, (0, 1, 0))
            side = (path[:, None] + way * np.array([[-1], [1]]) * np.array([.003, .006, .010, .016, .021, .022, .010])[:, None, None])
            tone = np.array([blend("3E6B3A", "1F7F72", t) for t in np.linspace(0, 1, 7)])
            pen.grid(side, np.repeat(tone[:, None], 2, 1), "weave")
            eye = path[-2] + out * .0012
            for r, colour, lift in ((.0125, BRASS, .0006), (.0085, "1E8FA8", .0012), (.0045, "1B2A6B", .0018)):
                b = np.linspace(0, 2 * np.pi, 9)[:-1]
                rim = eye + out * lift + r * (np.outer(np.cos(b), way) + np.outer(np.sin(b) * 1.25, (0, 1, 0)))
                pen.fan(np.r_[rim, [rim.mean(0)]], out, colour, "weave")
    model.facts.update(grip=[0, .04, 0])


def switch(model):
    """A weatherproof box with a lever and a small sun on its lid. It looks to -z, its back is at z = 0."""
    pen = model.pen()
    with pen.at(0, 0, 0, tilt=-90):
        pen.slab(.105, .034, .15, "F3E6CC", "satin", .014, .006)
        pen.slab(.085, .006, .085, MAROON, "satin", .010, .002, y=.034, z=-.018)
    a = np.linspace(0, 2 * np.pi, 17)[:-1]
    rays = np.where(np.arange(16) % 2, .026, .016)
    rim = np.c_[rays * np.cos(a), .018 + rays * np.sin(a), np.full(16, -.0408)]
    pen.fan(np.r_[rim, [(0, .018, -.0408)]], (0, 0, -1), BRASS, "satin")
    with pen.at(0, -.046, -.034, tilt=-62):
        pen.lathe([(.010, 0), (.010, .004), (.0055, .006), (.0065, .030), (.0085, .036), (0, .040)], BRASS, "polish", 12)
    for x in (-.02, .02):
        pen.tube(curve([(x, .070, -.016), (x * 1.2, .13, -.010), (x * .6, .36, -.008)], 4), .0055, "2E4A3A", "satin", 8)


MODELS = {"feather-duster": duster, "festival-switch": switch}
