"""The camera drone."""
import numpy as np
from gadgets import BLACK, GREY, lens
from palette import blend
from shapes import curve


def rotor(pen, way):
    """Two blades, thick near the hub, that push air down while it turns that way round."""
    iron = lambda p: blend("9AA2AA", "646B74", np.clip(np.hypot(p[:, 0], p[:, 2]) / .11, 0, 1))
    for half in (0, 180):
        with pen.at(yaw=half):
            for start, end, rows, colour in ((.012, .108, 5, iron), (.108, .128, 2, "F7A823")):
                long = np.linspace(start, end, rows)
                wide = np.interp(long, [.012, .035, .07, .12, .128], [.010, .021, .018, .012, .006])[:, None]
                pitch = np.radians(np.interp(long, [.012, .04, .128], [24, 19, 8]))[:, None] * way
                edge = np.linspace(-.5, .5, 3)
                middle = np.stack([np.repeat(long[:, None], 3, 1), np.sin(pitch) * wide * edge, np.cos(pitch) * wide * edge], 2)
                thick = (.0011 * np.sqrt(1 - (2 * edge) ** 2) * np.ones((rows, 1)))[..., None] * [0, 1, 0]
                for side in (1, -1): pen.grid(middle + thick * side, colour, "satin", normals=np.broadcast_to([0., side, 0], middle.shape))
    pen.lathe([(0, -.004), (.0095, -.004), (.0105, -.001), (.0098, .004), (0, .0065)], BLACK, "satin", 8)


def drone(model):
    """Flies to +z and looks there. Its rotors turn, so each is a part of its own."""
    pen = model.pen("Hull")
    shell = lambda p: blend("2A2D35", "454A55", np.clip(.5 + p[:, 1] / .06, 0, 1))
    with pen.at(0, -.027, -.004):
        pen.plate(.118, .246, .050, [(-1, 0), (.026, 0), (.038, .004), (.047, .014), (.050, .026), (.047, .036, shell), (.038, .045), (.024, .051), (-1, .053)], BLACK, "satin", 6)
    with pen.at(0, .0255, -.030):
        pen.plate(.062, .112, .016, [(-1, 0), (.016, 0), (.016, .003), (.0145, .0045), (-1, .0048)], "F7A823", "satin", 4)
        for z in (-.018, -.006, .006, .018): pen.slab(.0045, .0012, .0045, "FFF3D2", "glaze", .0016, .0004, z=z, y=.0045, k=2)
    for x in (-1, 1):
        for z in (-1, 1):
            hub = np.array([x * .2, .004, z * .2])
            pen.tube(curve([(x * .040, -.004, z * .078), (x * .105, .006, z * .128), hub], 2), np.linspace(.0125, .0082, 5), GREY, "satin", 8)
            with pen.at(*hub):
                pen.lathe([(0, -.012), (.010, -.012), (.0165, -.008), (.0185, 0), (.0185, .017), (.0175, .020, "F7A823"), (.0155, .023), (.0150, .030), (.012, .034), (.0042, .035), (.0042, .041), (0, .041)], BLACK, "satin", 10)
            with pen.at(x * .2, -.0095, z * .2): pen.ball(.0058, "FF5B4A" if z < 0 else "7DF08A", "glaze", n=6)
        pen.tube(curve([(x * .040, -.020, .078), (x * .070, -.058, .108), (x * .075, -.066, .060), (x * .075, -.066, -.070), (x * .070, -.058, -.112), (x * .040, -.020, -.080)], 2), .0052, GREY, "satin", 6)
    with pen.at(0, -.052, .122):
        pen.slab(.012, .030, .016, GREY, "satin", .004, .002, y=.012, z=-.010, k=3)
        pen.slab(.050, .046, .044, BLACK, "satin", .014, .010, y=-.023, k=4)
        with pen.at(yaw=180): lens(pen, 0, 0, -.0222, .0165)
    for i, (x, z) in enumerate(((-1, -1), (-1, 1), (1, -1), (1, 1))):
        at = x * .2, .045, z * .2
        with model.pen(f"Rotor {i}", at).at(*at) as blades: rotor(blades, -1 if i % 2 else 1)
    model.facts.update(grip=[0, -.066, 0], front="+z")


MODELS = {"drone": drone}
