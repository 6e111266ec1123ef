"""The crane on the tow truck, piece by piece, and the truck's ramps. What the game stretches is a metre long and plain; its
ends are pieces of their own. Each piece begins at its own origin and goes ahead from there."""
import numpy as np

YELLOW, COAL, STEEL, DARK, RED = "E8960F", "24282B", "B4BCC2", "4A5054", "C23A2B"
APART = 4       # metres between pieces in the file, so that none shades another


def piece(model, name, up=0):
    at = (APART * len(model.nodes), 0, 0)
    pen = model.pen(name, at)
    pen.m = np.eye(4)
    pen.m[:3, 3] = at[0], up, 0
    return pen


def section(w, h, r):
    """A tube's outline with flat sides and round edges."""
    out = []
    for x, y, a in ((1, 1, 0), (1, -1, 90), (-1, -1, 180), (-1, 1, 270)):
        turn = np.radians([a, a + 45, a + 90])
        middle = np.array([x * (w / 2 - r), y * (h / 2 - r)])
        edge = middle + r * np.c_[np.sin(turn), np.cos(turn)]
        way = [np.array([np.sin(np.radians(b)), np.cos(np.radians(b))]) for b in (a - 90, a + 180)]
        out += [edge[0] + way[0] * .02, *edge, edge[2] + way[1] * .02]
    return np.array(out)


def tube(pen, outline, z0, z1, colour, surface):
    """With flat ends."""
    pen.sweep([(0, 0, z0), (0, 0, z1)], outline, colour, surface, ends=False)
    for z, way in ((z0, -1), (z1, 1)):
        pen.fan(np.r_[np.c_[outline, np.full(len(outline), z)], [(0, 0, z)]], (0, 0, way), colour, surface)


def shaft(pen, w, h, colour, surface="gloss", r=.025):
    tube(pen, section(w, h, r), 0, 1, colour, surface)


def pipe(pen, r, colour, surface, z0=0, z1=1, n=20):
    with pen.at(0, 0, z0, tilt=90):
        pen.lathe([(0, 0), (r * .94, 0), (r, r * .06 if z1 - z0 < 1 else 0), (r, z1 - z0), (0, z1 - z0)], colour, surface, n)


def across(pen, r, half, colour, surface="metal", y=0, z=0, n=18):
    """A pin from left to right."""
    with pen.at(-half, y, z, roll=90):
        pen.lathe([(0, 0), (r * .85, 0), (r, r * .15), (r, 2 * half - r * .15), (r * .85, 2 * half), (0, 2 * half)], colour, surface, n)


def bolts(pen, places, r=.014):
    """Six-sided heads that look outwards along x, to the side on which they sit."""
    for x, y, z in places:
        with pen.at(x, y, z, roll=90 if x > 0 else -90):
            pen.lathe([(r * 1.5, -.002), (r * 1.5, .004), (r, .004), (r, .014), (r * .8, .017), (0, .017)], STEEL, "metal", 6)


def quad(pen, corners, out, colour, surface="satin"):
    a, b, c, d = np.asarray(corners, float)
    order = (0, 1, 2, 0, 2, 3) if np.dot(np.cross(b - a, c - a), out) > 0 else (0, 2, 1, 0, 3, 2)
    pen.mesh([a, b, c, d], np.reshape(order, (2, 3)), colour, surface, flat=True)


def stripes(pen, w, h, z0, z1, wide=.07):
    """Slanting black bands on both flanks, as on all that moves near people."""
    for side in (-1, 1):
        x, z = side * (w / 2 + .003), z0
        while z + wide + h * .6 <= z1 + .001:
            quad(pen, [(x, -h / 2 + .02, z), (x, -h / 2 + .02, z + wide), (x, h / 2 - .02, z + wide + h * .6), (x, h / 2 - .02, z + h * .6)], (side, 0, 0), COAL)
            z += 2 * wide


def frame(pen, w, h, z0, z1, colour=YELLOW):
    """A collar round a tube, bolted together."""
    tube(pen, section(w, h, .03), z0, z1, colour, "gloss")
    bolts(pen, [(s * w / 2, y, z) for s in (-1, 1) for y in (-h * .3, h * .3) for z in np.linspace(z0 + .05, z1 - .05, 2)])


def crane(model):
    # the foot: a bracket on the truck's side, and a ring at the height of its deck on which the rest turns
    pen = piece(model, "Pedestal")
    pen.slab(.56, .08, .60, COAL, "satin", y=-.66)
    pen.slab(.80, .16, .16, COAL, "satin", x=.30, y=-.60)
    with pen.at(0, -.58, 0):
        pen.lathe([(0, 0), (.24, 0), (.21, .05), (.20, .30), (.30, .38), (.30, .39), (0, .39)], YELLOW, "gloss", 28)
    with pen.at(0, -.19, 0):
        pen.lathe([(0, 0), (.30, 0), (.32, .02), (.32, .10), (.30, .12), (0, .12)], STEEL, "metal", 32)
        for k in range(12):
            with pen.at(.27 * np.sin(k * np.pi / 6), .12, .27 * np.cos(k * np.pi / 6)):
                pen.lathe([(.018, 0), (.018, .012), (.014, .016), (0, .016)], DARK, "metal", 6)
    pen = piece(model, "Turret")
    pen.slab(.52, .05, .52, YELLOW, "gloss", y=-.06, corner=.05)
    for s in (-1, 1):
        for x in (.235, .275):                             # two plates that hold the pin
            cheek = [(-.24, -.03), (.24, -.03), (.12, .06), (.07, .10), (-.07, .10), (-.12, .06)]
            quad(pen, [(s * x, y, z) for z, y in (cheek[0], cheek[1], cheek[2], cheek[5])], (s if x > .25 else -s, 0, 0), YELLOW, "gloss")
            quad(pen, [(s * x, y, z) for z, y in (cheek[5], cheek[2], cheek[3], cheek[4])], (s if x > .25 else -s, 0, 0), YELLOW, "gloss")
        for (z0, y0), (z1, y1) in zip(cheek[1:], cheek[2:] + cheek[:1]):
            quad(pen, [(s * .235, y0, z0), (s * .275, y0, z0), (s * .275, y1, z1), (s * .235, y1, z1)], (0, z0 - z1, y1 - y0), YELLOW, "gloss")
        bolts(pen, [(s * .277, .0, z) for z in (-.14, .14)])
    across(pen, .06, .31, STEEL)
    for s in (-1, 1):                                      # the arm below which the ram begins
        pen.slab(.025, .42, .16, YELLOW, "gloss", x=s * .10, y=-.42, z=.44, corner=.01)
        pen.slab(.05, .05, .34, YELLOW, "gloss", x=s * .10, y=-.06, z=.36)
    across(pen, .04, .13, DARK, y=-.36, z=.44)

    high = .24                                             # the boom lies over the line from its pin to the cable
    pen = piece(model, "Boom", high)
    shaft(pen, .38, .46, YELLOW)
    pen = piece(model, "Boom start", high)
    frame(pen, .40, .48, -.12, .16)
    for s in (-1, 1):
        pen.slab(.05, .32, .20, YELLOW, "gloss", x=s * .16, y=-.32, corner=.02)
    pen = piece(model, "Boom end", high)
    frame(pen, .44, .52, -.22, .04)
    stripes(pen, .38, .46, -1.12, -.22)
    pen = piece(model, "Extension", high)
    shaft(pen, .26, .30, DARK, "satin", .02)
    pen = piece(model, "Extension end", high)              # two plates with the wheel over which the cable runs
    for s in (-1, 1):
        pen.slab(.03, .56, .44, YELLOW, "gloss", x=s * .145, y=-.42, z=-.06, corner=.012)
    frame(pen, .30, .34, -.42, -.24)
    with pen.at(-.05, -high, 0, roll=90):
        pen.lathe([(0, 0), (.15, 0), (.16, .012), (.125, .05), (.16, .088), (.15, .10), (0, .10)], STEEL, "metal", 28)
    across(pen, .03, .18, DARK, y=-high)

    pen = piece(model, "Barrel")
    pipe(pen, .095, YELLOW, "gloss")
    pen = piece(model, "Barrel start")
    across(pen, .055, .11, DARK)
    pipe(pen, .075, DARK, "satin", 0, .10)
    pen = piece(model, "Barrel end")
    pipe(pen, .108, DARK, "satin", -.12, .02)
    for s in (-1, 1):                                      # where the oil comes in
        pen.tube([(s * .06, .10, -.06), (s * .06, .16, -.10), (s * .06, .13, -.45), (s * .06, .10, -.60)], .014, COAL, "satin", 8)
    pen = piece(model, "Rod")
    pipe(pen, .043, STEEL, "metal")
    pen = piece(model, "Rod end")
    across(pen, .07, .09, DARK)

    pen = piece(model, "Outrigger")
    shaft(pen, .20, .24, YELLOW)
    pen = piece(model, "Outrigger end")
    frame(pen, .26, .30, -.13, .13, COAL)
    stripes(pen, .20, .24, -.62, -.13, .05)
    pen = piece(model, "Leg")
    pipe(pen, .06, STEEL, "metal")
    pen = piece(model, "Leg start")
    pipe(pen, .085, DARK, "satin", -.18, .16)
    pen = piece(model, "Pad")
    pen.lathe([(0, 0), (.29, 0), (.30, .012), (.30, .04), (.28, .055), (.12, .065), (.10, .12), (.07, .135), (0, .135)], COAL, "satin", 28)
    for k in range(6):
        with pen.at(yaw=60 * k):
            pen.slab(.02, .05, .15, COAL, "satin", y=.05, z=.19)

    pen = piece(model, "Bar")                              # of the spreader
    shaft(pen, .14, .14, YELLOW, r=.018)
    for name, way in (("Bar start", -1), ("Bar end", 1)):
        pen = piece(model, name)
        pen.slab(.16, .16, .05, COAL, "satin", y=-.08, z=way * .02)
        for s in (-1, 1):
            pen.slab(.02, .16, .10, STEEL, "metal", x=s * .05, y=-.18, z=0)
        across(pen, .022, .085, STEEL, y=-.13)
    pen = piece(model, "Block")                            # from which the spreader hangs
    for s in (-1, 1):
        pen.slab(.03, .34, .26, YELLOW, "gloss", x=s * .07, y=-.14, corner=.012)
    with pen.at(-.045, .06, 0, roll=90):
        pen.lathe([(0, 0), (.10, 0), (.105, .01), (.085, .045), (.105, .08), (.10, .09), (0, .09)], STEEL, "metal", 24)
    across(pen, .024, .10, DARK, y=.06)
    hook(pen, -.16, 1.15)

    pen = piece(model, "Hook")                             # of the winch
    hook(pen, 0, 1)


def hook(pen, y, size):
    """It hangs from its eye; the point looks ahead and up."""
    with pen.at(0, y, 0, scale=size):
        pen.tube(np.c_[np.zeros(14), .032 * np.cos(np.linspace(0, 2 * np.pi, 14, endpoint=False)), .032 * np.sin(np.linspace(0, 2 * np.pi, 14, endpoint=False))], .012, STEEL, "metal", 10, closed=True, up=(1, 0, 0))
        turn = np.radians(np.linspace(110, -150, 18))
        path = np.c_[np.zeros(18), -.125 - .062 * np.sin(np.linspace(-1.4, 3.6, 18)), -.058 * np.cos(np.linspace(-1.4, 3.6, 18))]
        path = np.r_[[(0, -.03, 0)], path]
        pen.tube(path, np.r_[[.013], np.interp(np.linspace(0, 1, 18), [0, .5, 1], [.015, .021, .008])], RED, "gloss", 10, up=(1, 0, 0))


def ramp(model):
    """A folding rail: it hangs by its front end and lies with the rear one on the road."""
    pen = model.pen()
    wide, high, long = .58, .075, 3.65
    for s in (-1, 1):
        pen.sweep([(s * (wide / 2 - .025), 0, -long / 2), (s * (wide / 2 - .025), 0, long / 2)], section(.05, high, .012), DARK, "satin")
    pen.slab(wide - .08, .022, long - .02, STEEL, "metal", y=-.012)
    for z in np.arange(-long / 2 + .09, long / 2 - .04, .14):
        pen.slab(wide - .10, .018, .035, DARK, "metal", y=.008, z=z)
    pen.slab(wide, .02, .16, "E8960F", "gloss", y=high / 2 - .012, z=-long / 2 + .08)
    across(pen, .03, wide / 2 + .03, STEEL, z=long / 2 - .03)


MODELS = {"recovery-crane": crane, "tow-ramp": ramp}
