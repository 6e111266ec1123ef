"""What lights fireworks from an arm's length."""
import numpy as np
from shapes import curve

SHELL, GRIP, STEEL, BLACK, BUTTON = "1D5B78", "17303D", "C4CBD0", "23262A", "D8432F"


def lighter(model):
    """z is the nozzle's way. The right hand closes round the grip, which leans back from the origin, thumb on the button."""
    pen = model.pen()
    oval = [(np.sin(a) * .0092, np.cos(a) * .0122) for a in np.linspace(0, 2 * np.pi, 18, endpoint=False)]
    way = curve([(0, -.050, -.036), (0, -.030, -.024), (0, 0, 0), (0, .028, .018), (0, .0455, .040), (0, .0515, .066), (0, .053, .088)], 5)
    wide = curve([(.80, .86, 0), (1.08, 1.06, 0), (1.0, .98, 0), (1.0, 1.0, 0), (1.04, 1.02, 0), (.86, .80, 0), (.60, .52, 0)], 5)[:, :2]
    pen.sweep(way, oval, SHELL, "gloss", (0, 0, 1), size=wide)
    for k in range(5):                                     # ribs under the fingers
        at = np.array([0, -.027, -.0215]) + np.array([0, .048, .035]) * k / 4
        pen.sweep([at - (0, .0013, .0009), at + (0, .0013, .0009)], [(x * 1.09, y * 1.07) for x, y in oval], GRIP, "satin", (0, 0, 1))
    pen.tube([(0, .0530, .083), (0, .0531, .094)], .0081, BLACK, "satin", 14)
    pen.tube([(0, .0531, .092), (0, .0535, .196)], .0041, STEEL, "polish", 14)
    pen.tube([(0, .0535, .190), (0, .0535, .193), (0, .0535, .2075), (0, .0535, .210)], [.0044, .0054, .0054, .0046], BLACK, "satin", 14)
    with pen.at(0, .0470, .0235, tilt=-34):
        pen.slab(.0092, .0062, .0170, BUTTON, "satin", .0035, .0015, k=3)
    pen.tube(curve([(0, .0330, .0400), (0, .0235, .0370), (0, .0165, .0290)], 4), [.0040] * 5 + [.0032] * 4, BLACK, "satin", 8)
    model.facts.update(grip=[0, 0, 0], nozzle=[0, .0535, .210], button=[0, .0520, .0205])


MODELS = {"lighter": lighter}
