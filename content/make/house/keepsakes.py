"""What only this family has: things that were inherited, bargained for, or are just being used.

Front to +z, back to the wall at -z, where a piece has one.
"""
import numpy as np
import seats
import storage as st
import textiles
from decor import reflect
from ornament import disc
from palette import blend


def swing(p, top, w=1.3, wood="teak"):
    """A carved seat on brass chains, hung from the ceiling at height `top`."""
    d = .26
    p.box(-w / 2, w / 2, .4, .45, -d, d, wood, "wood", r=.014)
    textiles.upright(p, -w / 2 + .02, w / 2 - .02, .402, .448, d + .001, "carving", wood)
    for s in (-1, 1):
        for z in (-d + .04, d - .04):
            x = s * (w / 2 - .05)
            p.tube([(x, .43, z), (x, 1.3, z * .55), (x, top, z * .3)], .009, "brass", 4, "metal")
            for t in (.2, .55, .9):
                p.bud(.024, "brass", x, .43 + .87 * t, z * (1 - .45 * t), 1.5)
        p.soft(s * (w / 2 - .19) - .075, s * (w / 2 - .19) + .075, .5, .65, -.22, .22, "C9573C", power=2.6, n=2)
    p.soft(-w / 2 + .05, w / 2 - .05, .44, .51, -d + .02, d - .02, "marigold", power=8, n=2, print_="seams")
    seats.cushion(p, .12, .5, -.1, .34, "sun_cushion", tilt=-22, yaw=-8)


def tea_table(p, reader=True):
    """Brass tray on folding legs: the paper, his glasses, tea that is still hot."""
    for k in range(3):
        a = k * 2.09 + .4
        p.tube([(.17 * np.cos(a), 0, .17 * np.sin(a)), (-.13 * np.cos(a), .46, -.13 * np.sin(a))], .012, "walnut", 4, "wood")
    p.lathe([(.2, .46), (.225, .485), (.21, .475), (0, .47)], "brass", 14, mat="metal")
    textiles.lying(p, -.03, .488, .03, .2, .26, "newspaper", yaw=22)
    p.lathe([(.027, 0), (.033, .075), (.028, .06), (0, .06)], "B5703A", 8, .13, .475, -.05, "gloss")
    if reader:
        for s in (-1, 1):
            a = np.linspace(0, 2 * np.pi, 8)[:-1]
            p.tube(np.c_[-.02 + s * .035 + .028 * np.cos(a), np.full(7, .496), -.06 + .024 * np.sin(a)], .003, "ebony", 3, "gloss", closed=True)


def steel_almirah(p, w, d, h, colour="8FA89B"):
    """Painted sheet steel with a mirror, a wedding present; the key is always lost."""
    p.box(-w / 2, w / 2, .1, h, -d / 2, d / 2 - .01, colour, "gloss", r=.02, skip="-z -y")
    p.box(-w / 2, w / 2, h - .1, h + .02, -d / 2, d / 2 + .006, blend(colour, "charcoal", .15), "gloss", r=.015, skip="-z")
    for s in (-1, 1):
        for z in (-d / 2 + .06, d / 2 - .06):
            p.rod(.02, .11, "charcoal", s * (w / 2 - .06), 0, z, 5, cap=False)
        a, b = (.006, w / 2 - .015) if s > 0 else (-w / 2 + .015, -.006)
        p.box(a, b, .13, h - .13, d / 2 - .012, d / 2 + .006, colour, "gloss", r=.01, skip="-z")
    p.box(.05, w / 2 - .06, .75, h - .25, d / 2 + .004, d / 2 + .012, "steel", "metal", r=.006, skip="-z")
    p.box(.065, w / 2 - .075, .765, h - .265, d / 2 + .011, d / 2 + .0135, blend("glass", "sky", .35), "gloss", r=0, skip="-z")
    p.box(-.1, -.03, .96, 1.12, d / 2 + .004, d / 2 + .012, "steel", "metal", r=.004, skip="-z")
    p.tube([(-.065, 1.08, d / 2 + .01), (-.065, 1.08, d / 2 + .04), (-.065, .98, d / 2 + .04)], .009, "steel", 4, "metal")


def sewing_machine(p, cloth="sky"):
    """With a treadle of cast iron; a school skirt lies under the needle."""
    iron = "2E3A3E"
    for s in (-1, 1):
        p.tube([(s * .36, 0, -.17), (s * .3, .36, 0), (s * .36, .72, -.17)], .014, iron, 4, "metal")
        p.tube([(s * .36, 0, .17), (s * .3, .36, 0), (s * .36, .72, .17)], .014, iron, 4, "metal")
        p.tube([(s * .36, .02, -.19), (s * .36, .02, .19)], .013, iron, 4, "metal")
    p.box(-.2, .2, .09, .11, -.12, .14, iron, "metal", r=.006)
    a = np.linspace(0, 2 * np.pi, 15)[:-1]
    p.tube(np.c_[np.full(14, .27), .32 + .14 * np.sin(a), .14 * np.cos(a)], .011, iron, 4, "metal", closed=True)
    for k in range(3):
        b = k * np.pi / 3
        p.tube([(.27, .32 + .13 * np.sin(b), .13 * np.cos(b)), (.27, .32 - .13 * np.sin(b), -.13 * np.cos(b))], .006, iron, 3, "metal")
    p.box(-.45, .45, .72, .755, -.21, .21, "teak", "wood", r=.01)
    for s in (-1, 1):
        p.box(s * .33 - .1, s * .33 + .1, .61, .72, .15, .2, "teak", "wood", r=.006, skip="+y")
        p.bud(.014, "brass", s * .33, .665, .21)
    black = "ink"
    p.box(-.2, .2, .755, .785, -.07, .07, black, "gloss", r=.01, skip="-y")
    p.soft(.1, .19, .78, .98, -.05, .05, black, "gloss", power=5, n=2)
    p.soft(-.2, .17, .95, 1.04, -.04, .04, black, "gloss", power=5, n=2)
    p.soft(-.2, -.12, .84, 1.03, -.045, .045, black, "gloss", power=5, n=2)
    p.box(-.1, .08, .98, 1.005, .035, .042, "gold", "gloss", r=0, skip="-z")
    p.rod(.004, .08, "steel", -.16, .775, 0, 4, "metal")
    with p.at(.2, .95, 0, roll=90):
        p.lathe([(.055, 0), (.06, .012), (.055, .025), (0, .025)], "steel", 10, mat="metal")
    p.lathe([(.016, 0), (.016, .04), (0, .04)], "rose", 6, .05, 1.04, 0, "cloth")
    g = np.array([[(x, y, z + .015 * np.sin(x * 30)) for x in np.linspace(-.38, -.02, 5)] for y, z in ((.79, -.1), (.79, .1), (.775, .218), (.6, .236), (.48, .23))])
    p.sheet(g, cloth, "drape", True)


def open_dresser(p, w, d, h, wood="teak", front="mint"):
    """Kitchen cupboard: doors below, above them the steel of two generations."""
    low = .84
    p.box(-w / 2, w / 2, .08, low, -d / 2, d / 2 - .02, wood, "wood", r=.01, skip="-z -y")
    p.box(-w / 2 - .02, w / 2 + .02, low, low + .035, -d / 2, d / 2 + .02, wood, "wood", r=.01, skip="-z")
    doors = max(round(w / .5), 2)
    for i in range(doors):
        a, b = -w / 2 + .02 + (w - .04) * i / doors, -w / 2 + .02 + (w - .04) * (i + 1) / doors
        textiles.upright(p, a + .006, b - .006, .11, low - .02, d / 2 - .015, "panel", front)
        p.bud(.016, "brass", b - .035 if i % 2 == 0 else a + .035, .52, d / 2)
    back = -d / 2 + .01
    p.poly([(-w / 2, low, back), (w / 2, low, back), (w / 2, h, back), (-w / 2, h, back)], blend(front, "white", .35), normal=(0, 0, 1))
    for x in (-w / 2, w / 2 - .03):
        p.box(x, x + .03, low, h, -d / 2, d / 2 - .1, wood, "wood", r=.006, skip="-z -y")
    p.box(-w / 2 - .02, w / 2 + .02, h - .03, h + .03, -d / 2, d / 2 - .07, wood, "wood", r=.01, skip="-z")
    textiles.upright(p, -w / 2, w / 2, h - .11, h - .03, d / 2 - .1, "carving", wood)
    rows = (low + .035, 1.27, 1.67)
    for y in rows[1:]:
        p.box(-w / 2 + .03, w / 2 - .03, y - .025, y, -d / 2, d / 2 - .1, wood, "wood", r=0, skip="-z -x +x")
    tins = ("steel", "steel", "brass", "steel", "copper", "steel", "brass")
    for j, y in enumerate(rows):
        x, i = -w / 2 + .15, j * 2
        while x < w / 2 - .1:
            r = (.1, .08, .115, .07)[(i + j) % 4]
            tall = (.25, .2, .16, .28)[(i * 3 + j) % 4]
            z = -.03
            if j == 2 and i % 3 == 2:             # plates stand behind a bowl
                with p.at(x, y + .11, -d / 2 + .05, tilt=78):
                    p.lathe([(.1, 0), (.115, .014), (.095, .004), (0, .004)], "steel", 10, mat="metal")
                p.lathe([(.035, 0), (.06, .045), (.034, .01), (0, .01)], "brass", 8, x, y, .03, "metal")
                r = .11
            elif j == 1 and i % 4 == 1:           # pickles and pulses in glass
                col = ("C4702A", "E9A51E", "8E9A3A", "A23B2C")[i // 4 % 4]
                p.lathe([(r * .9, 0), (r * .9, tall * .75), (r * .6, tall * .85)], col, 8, x, y, z, "gloss")
                p.lathe([(r * .66, tall * .83), (r * .66, tall), (0, tall)], "maroon", 8, x, y, z, "cloth")
            else:
                c = tins[(i + j * 2) % 7]
                p.lathe([(r, 0), (r, tall * .78), (r * 1.05, tall * .8), (r * 1.0, tall * .93), (0, tall * .97)], c, 8, x, y, z, "metal")
                p.bud(.013, "steel", x, y + tall, z)
            x, i = x + r + (.1, .08, .115, .07)[(i + 1 + j) % 4] + .035, i + 1


def gas_cylinder(p, x, z):
    p.lathe([(.12, 0), (.12, .03), (.14, .05), (.15, .1), (.15, .42), (.12, .52), (.05, .55)], "brick", 12, x, 0, z, "gloss")
    p.lathe([(.075, .55), (.08, .64)], "brick", 8, x, 0, z, "gloss")
    p.lathe([(.02, .54), (.02, .62), (0, .62)], "brass", 6, x, 0, z, "metal")


def mixer(p, x, y, z, colour="white"):
    """Grinder with its steel jar; the noise of every morning."""
    with p.at(x, y, z):
        p.lathe([(.1, 0), (.1, .05), (.075, .13), (.07, .15), (0, .15)], colour, 10, mat="gloss")
        p.box(-.03, .03, .03, .08, .085, .1, "maroon", "gloss", r=.004, skip="-z")
        p.lathe([(.05, .15), (.075, .3), (.078, .31)], "steel", 10, mat="metal")
        p.lathe([(.08, .31), (.07, .33), (.02, .35), (0, .35)], "charcoal", 10, mat="gloss")
        p.tube([(-.06, .2, 0), (-.12, .21, 0), (-.125, .28, 0), (-.075, .3, 0)], .01, "charcoal", 4)


def spice_tin(p, x, y, z, r=.11):
    """Lid beside it, spoon inside."""
    p.lathe([(r, 0), (r, .05), (r * .96, .05), (r * .96, .035)], "steel", 14, x, y, z, "metal")
    textiles.round_part(p, x, y + .036, z, r * .95, "spices", 12, .94)
    p.tube([(x - .02, y + .05, z), (x + .1, y + .085, z + .05)], .005, "steel", 3, "metal")


def rolling(p, x, y, z):
    """Board, pin and the first flat breads."""
    p.lathe([(.1, 0), (.1, .012), (.135, .02), (.135, .035), (0, .035)], "oak", 12, x, y, z, "wood")
    p.lathe([(.1, .036), (.095, .041), (0, .041)], "F0D9A8", 12, x, y, z)
    p.tube([(x - .2, y + .056, z + .05), (x - .13, y + .056, z + .03), (x + .13, y + .056, z - .05), (x + .2, y + .056, z - .07)], [.009, .018, .018, .009], "teak", 6, "wood")


def pickle_jar(p, x, y, z, h=.26, colour="D98A2B", cloth="C05A50"):
    """Mango in oil; a cloth tied over it, so that the sun may help."""
    r = h * .32
    p.lathe([(r * .85, 0), (r, h * .1), (r, h * .66), (r * .6, h * .8)], colour, 9, x, y, z, "gloss")
    p.lathe([(r * .74, h * .74), (r * .64, h * .8), (r * .6, h * .92), (0, h * .95)], cloth, 9, x, y, z, "cloth")


def oil_lamp(p, x, z, h=.85):
    """Tall brass lamp with five flames."""
    p.lathe([(.13, 0), (.11, .03), (.03, .07), (.018, .12), (.03, .2), (.016, .26), (.016, h * .6), (.032, h * .66), (.016, h * .72), (.018, h - .08), (.06, h - .05), (.1, h), (.09, h), (0, h - .03)],
            "brass", 10, x, 0, z, "metal")
    p.lathe([(.018, h - .03), (.014, h + .06), (.03, h + .09), (0, h + .15)], "brass", 7, x, 0, z, "metal")
    for k in range(5):
        a = k * 2 * np.pi / 5
        p.lathe([(.008, 0), (.012, .018), (0, .05)], "marigold", 4, x + .085 * np.cos(a), h, z + .085 * np.sin(a), "glow")


def suitcase(p, w=.62, h=.42, d=.2, colour="5B7F95", strap="maroon"):
    """Lies on its back; corners of leather."""
    p.box(-w / 2, w / 2, 0, d, -h / 2, h / 2, colour, "gloss", r=.03, skip="-y")
    for s in (-1, 1):
        p.box(s * w * .27 - .02, s * w * .27 + .02, -.001, d + .004, -h / 2 - .004, h / 2 + .004, strap, r=.01, skip="-y")
        p.box(s * w * .27 - .026, s * w * .27 + .026, d * .5, d * .75, h / 2 + .002, h / 2 + .012, "brass", "metal", r=0, skip="-z")
    p.tube([(-.07, d * .5, h / 2), (-.06, d * .5, h / 2 + .04), (.06, d * .5, h / 2 + .04), (.07, d * .5, h / 2)], .011, strap, 4)


def dressing_table(p, w=1.0, d=.4, wood="teak", seen=None):
    """A mirror with wings of carved wood, bangles on their stand, a comb and oil."""
    h = .72
    st.table(p, w, d, h, wood, leg=.04)
    for s in (-1, 1):
        textiles.upright(p, s * .25 - .22, s * .25 + .22, h - .13, h - .04, d / 2 - .06, "panel", wood)
        p.bud(.014, "brass", s * .25, h - .085, d / 2 - .05)
    a = np.linspace(0, np.pi, 9)
    arch = np.r_[[(.27, h + .02)], np.c_[.27 * np.cos(a), h + .55 + .2 * np.sin(a)], [(-.27, h + .02)]]
    p.prism(arch, -d / 2 + .01, -d / 2 + .04, wood, "wood")
    inner = np.r_[[(.22, h + .07)], np.c_[.22 * np.cos(a), h + .55 + .15 * np.sin(a)], [(-.22, h + .07)]]
    if seen:
        reflect(p, inner, -d / 2 + .042, seen)
    else:
        p.poly(np.c_[inner, np.full(len(inner), -d / 2 + .042)], blend("glass", "sky", .35), "gloss", (0, 0, 1))
    p.rod(.035, .012, wood, -w * .32, h, 0, 8, "wood")
    p.tube([(-w * .32, h, 0), (-w * .32, h + .15, 0)], .007, wood, 4, "wood")
    p.tube([(-w * .32 - .09, h + .15, 0), (-w * .32 + .09, h + .15, 0)], .014, wood, 5, "wood")
    b = np.linspace(0, 2 * np.pi, 9)[:-1]
    for k, c in enumerate(("C9573C", "gold", "teal", "gold", "rose", "fresh")):
        p.tube(np.c_[np.full(8, -w * .32 - .07 + k * .028), h + .125 + .036 * np.sin(b), .036 * np.cos(b)], .006, c, 3, "gloss", closed=True)
    p.lathe([(.024, 0), (.026, .08), (.01, .1), (.01, .12), (0, .12)], "forest", 7, w * .33, h, -.05, "gloss")
    p.lathe([(.03, 0), (.034, .03), (0, .035)], "brick", 8, w * .24, h, .05, "gloss")
    p.lathe([(.026, 0), (.02, .05), (0, .055)], "brass", 7, w * .4, h, .06, "metal")
    p.box(-.09, .05, h, h + .012, .06, .09, "ebony", "gloss", r=.003)


def harmonium(p, x, y, z, yaw=0):
    """Dada plays when the lights go out."""
    with p.at(x, y, z, yaw=yaw):
        p.box(-.3, .3, 0, .16, -.13, .13, "maroon", "wood", r=.012, skip="-y")
        p.box(-.3, .3, .16, .26, -.13, .02, "walnut", "wood", r=.01, skip="-y")
        textiles.upright(p, -.28, .28, .17, .25, .021, "carving", "brass")
        p.box(-.26, .26, .16, .172, .03, .12, "ivory", "gloss", r=0, skip="-y")
        for i in range(12):
            if i % 7 not in (2, 6):
                p.box(-.235 + i * .04, -.215 + i * .04, .172, .182, .03, .085, "ink", "gloss", r=0, skip="-y -z")
        for k in range(4):
            p.bud(.012, "ivory", -.2 + k * .13, .13, .135)


def tabla(p, x, z):
    """The pair of drums that goes with it, on cloth rings."""
    for dx, r, h, col, mat in ((0, .11, .26, "teak", "wood"), (.3, .14, .25, "steel", "metal")):
        p.lathe([(.13, 0), (.15, .03), (.12, .055), (.08, .04)], "C9573C" if dx else "teal", 10, x + dx, 0, z, "cloth")
        prof = [(r * .75, .04), (r * 1.05, .12), (r, h)] if dx else [(r * 1.15, .04), (r * 1.1, .12), (r * .9, h)]
        p.lathe(prof + [(0, h)], col, 12, x + dx, 0, z, mat)
        disc(p, x + dx, h + .003, z, r * .88, "ivory", 12)
        disc(p, x + dx, h + .006, z, r * .42, "ink", 10)


def planets(p, x, top, z):
    """Her science project, painted with papa's help, turns when somebody opens a door."""
    for a in (0, 90):
        with p.at(x, top - .5, z, yaw=20 + a):
            p.tube([(-.62, 0, 0), (.62, 0, 0)], .008, "oak", 4, "wood")
    p.tube([(x, top, z), (x, top - .95, z)], .003, "ivory", 3)
    p.ball(.13, "marigold", x, top - 1.0, z, 12)
    for i, (r, c) in enumerate(((.04, "C9573C"), (.055, "saffron"), (.06, "blue"), (.05, "brick"), (.095, "wheat"), (.08, "F0D08A"), (.065, "aqua"), (.06, "indigo"))):
        a, reach, drop = np.radians(20 + 90 * i), .3 + .3 * (i > 3), .25 + .13 * (i * 3 % 4)
        u, v = x + reach * np.cos(a), z - reach * np.sin(a)
        p.tube([(u, top - .5, v), (u, top - .5 - drop, v)], .002, "ivory", 3)
        p.ball(r, c, u, top - .5 - drop - r, v, 8)
        if i == 5:
            with p.at(u, top - .5 - drop - r, v, tilt=20):
                p.lathe([(r * 1.35, -.003), (r * 1.9, 0), (r * 1.35, .003)], "C9573C", 12)


def notebooks(p, x, y, z, colours, yaw=0):
    """Exercise books, the uppermost open to be marked or just closed."""
    for i, c in enumerate(colours):
        with p.at(x, y + i * .012, z, yaw=yaw + 7 * (i * 5 % 3 - 1)):
            p.box(-.085, .085, 0, .011, -.115, .115, "ivory", r=0, skip="-y +y")
            textiles.lying(p, 0, .0115, 0, .17, .23, "notebook", c)


def cricket(p, x, z, yaw):
    """Pads, stumps and the helmet, ready for Sunday."""
    with p.at(x, 0, z, yaw=yaw):
        for s in (-1, 1):
            with p.at(s * .12, 0, .1, tilt=-10):
                for k in (-1, 0, 1):
                    p.soft(k * .045 - .028, k * .045 + .028, .02, .62, -.03, .03, "white", power=5, n=1)
                p.soft(-.085, .085, .36, .5, -.02, .05, "sky", power=4, n=2)
        for k in range(3):
            p.tube([(.33 + k * .035, 0, .12), (.36 + k * .04, .71, .02)], .015, "oak", 5, "wood")
        p.ball(.036, "brick", -.3, .036, .2, 7, "gloss")


def scooter(p, colour="84CBC5"):
    """Grandfather's first, along x: one day it will run again. A tin holds its screws."""
    dark = "charcoal"
    for x in (-.6, .62):
        with p.at(x, .23, 0, tilt=90):
            p.lathe([(.13, -.045), (.2, -.055), (.23, -.03), (.23, .03), (.2, .055), (.13, .045)], dark, 14)
            p.lathe([(0, .05), (.13, .045)][::-1], "steel", 10, mat="metal")
            p.lathe([(.13, -.045), (0, -.05)], "steel", 10, mat="metal")
    p.soft(-.92, -.22, .26, .74, -.2, .2, colour, "gloss", power=3.2, n=4)
    p.box(-.35, .42, .2, .25, -.17, .17, colour, "gloss", r=.02)
    with p.at(.44, .2, 0, roll=14):
        p.box(-.02, .02, 0, .78, -.2, .2, colour, "gloss", r=.018)
        p.tube([(.035, -.1, 0), (.03, .9, 0)], .024, "steel", 6, "metal")
    p.soft(.42, .84, .36, .52, -.085, .085, colour, "gloss", power=2.6, n=3)
    with p.at(.66, 1.08, 0):
        p.soft(-.11, .11, -.1, .1, -.1, .1, colour, "gloss", power=2.6, n=2)
        with p.at(.1, 0, 0, yaw=90, tilt=90):
            p.lathe([(.062, 0), (.055, .02), (0, .025)], "lemon", 10, mat="gloss")
        for s in (-1, 1):
            p.tube([(0, .03, s * .05), (-.05, .06, s * .24), (-.09, .05, s * .36)], [.012, .012, .02], "steel", 5, "metal")
    p.soft(-.72, -.2, .73, .83, -.13, .13, "maroon", power=4, n=2, print_="seams")
    p.tube([(-.3, .2, .18), (-.25, .0, .3)], .01, "steel", 4, "metal")
    p.lathe([(.055, 0), (.055, .11), (.05, .11), (0, .07)], "F8DD86", 9, -.1, 0, .52, "gloss")
    with p.at(.25, 0, .5, yaw=30):
        p.box(-.16, .16, 0, .012, -.11, .11, "wheat", "cloth", r=0, skip="-y")
        for k in range(3):
            p.tube([(-.1 + k * .08, .02, -.07), (-.08 + k * .08, .02, .07)], .007, "steel", 4, "metal")


def helmets(p, x, z, yaw, y, colours=("marigold", "teal", "C9573C")):
    """On a board, small, middle, large."""
    with p.at(x, 0, z, yaw=yaw):
        p.box(-.62, .62, y - .025, y, 0, .26, "oak", "wood", r=.006, skip="-z")
        for s in (-1, 1):
            p.box(s * .45 - .012, s * .45 + .012, y - .13, y - .025, 0, .2, "oak", "wood", r=0, skip="-z +y")
        for i, c in enumerate(colours):
            r = .105 + .012 * i
            with p.at(-.4 + .4 * i, y, .13, yaw=14 * (i - 1)):
                p.lathe([(r * .86, 0), (r * 1.03, r * .45), (r * .98, r * .95), (r * .6, r * 1.42), (0, r * 1.58)], c, 12, mat="gloss")
                p.soft(-r * .72, r * .72, r * .35, r * .85, r * .4, r * 1.06, "navy", "gloss", power=4, n=2)


def toran(p, x0, x1, y, z, colours=("C9573C", "marigold", "teal", "rose", "F8DD86")):
    """Stitched pennants above a doorway, against evil and for guests; hangs a little off the wall."""
    n = max(int((x1 - x0) / .13), 3)
    step = (x1 - x0) / n
    p.box(x0 - .02, x1 + .02, y, y + .09, z, z + .012, "maroon", "cloth", r=0, skip="-z")
    for i in range(n * 2):
        c = x0 + (i + .5) * step / 2
        p.poly([(c - .014, y + .045, z + .0135), (c, y + .065, z + .0135), (c + .014, y + .045, z + .0135), (c, y + .025, z + .0135)], "F8DD86", normal=(0, 0, 1))
    for i in range(n):
        a = x0 + i * step
        col = colours[i % len(colours)]
        q = [(a + .006, y, z + .008), (a + step - .006, y, z + .008), (a + step - .006, y - .11, z + .008), (a + step / 2, y - .18, z + .008), (a + .006, y - .11, z + .008)]
        p.poly(q, col, "drape", (0, 0, 1))
        m = a + step / 2
        p.poly([(m - .022, y - .07, z + .01), (m, y - .038, z + .01), (m + .022, y - .07, z + .01), (m, y - .102, z + .01)], "FFFDF6", normal=(0, 0, 1))
        p.bud(.011, "gold", m, y - .19, z + .008)


def map_board(p, w=1.3, h=.9):
    """Where his vans go: pins, a thread from town to town."""
    p.box(-w / 2, w / 2, 0, h, 0, .02, "teak", "wood", r=.006, skip="-z")
    textiles.upright(p, -w / 2 + .03, w / 2 - .03, .03, h - .03, .0215, "road_map")
    pins = [(-.32, .62), (-.1, .46), (.14, .66), (.36, .5), (.2, .24), (-.22, .2)]
    p.tube([(u * w, v * h, .035) for u, v in pins], .0035, "C9573C", 3)
    for i, (u, v) in enumerate(pins):
        p.bud(.016, ("C9573C", "marigold", "teal")[i % 3], u * w, v * h, .035)


def unfinished_rangoli(p, x, z, r=.44):
    """Begun beside the prayer room's door; the bowls of colour still stand there."""
    textiles.round_part(p, x, .006, z, r, "rangoli", 24, .97)
    for k, col in enumerate(("teal", "maroon", "marigold", "rose")):
        a = -.5 + .42 * k
        u, v = x + (r + .09) * np.cos(a), z - (r + .09) * np.sin(a)
        p.lathe([(.03, 0), (.045, .03), (.038, .022), (0, .03)], "brass", 7, u, 0, v, "metal")
        p.lathe([(.036, .024), (0, .036)], col, 7, u, 0, v)


def papads(p):
    """They dry where the back door lets the sun in."""
    st.table(p, .72, 1.2, .36, "oak", leg=.045, apron=False)
    with p.at(0, .361, 0, yaw=90):
        textiles.lay(p, [[(x, y, z) for x in (-.62, -.6, .6, .62)] for y, z in ((-.16, .372), (.004, .366), (.004, -.366), (-.16, -.372))], "papad", (0, .01, .99, 1), (0, .1, .9, 1))


def tiffin(p, x, y, z, colour="steel"):
    """Three boxes on top of each other, one for each break."""
    prof = []
    for k in range(3):
        prof += [(.057, k * .062), (.064, k * .062 + .03)]
    p.lathe(prof + [(.057, .186), (.035, .2), (0, .2)], colour, 8, x, y, z, "metal")
    p.tube([(x - .07, y + .02, z), (x - .07, y + .21, z), (x, y + .25, z), (x + .07, y + .21, z), (x + .07, y + .02, z)], .006, "steel", 3, "metal")


def pillar(p, x, z, h, wood="teak"):
    """From grandfather's village house, on a foot of stone; the new house was built round it."""
    p.lathe([(.17, 0), (.17, .16), (.14, .2)], "stone", 12, x, 0, z)
    p.lathe([(.125, .2), (.135, .3), (.1, .38), (.125, .46), (.125, .98), (.095, 1.06), (.118, 1.16), (.1, h - .62), (.125, h - .52), (.09, h - .44), (.15, h - .3), (.15, h - .22)], wood, 12, x, 0, z, "wood")
    for y, r in ((.42, .131), (1.11, .113), (h - .57, .122)):
        p.lathe([(r, y - .02), (r + .008, y), (r, y + .02)], "marigold", 12, x, 0, z, "gloss")
    p.box(x - .19, x + .19, h - .22, h - .12, z - .19, z + .19, wood, "wood", r=.02)
    p.box(x - .42, x + .42, h - .12, h, z - .12, z + .12, wood, "wood", r=.02, skip="+y")


def urli(p, x, y, z, r=.17):
    """Brass bowl of water; petals swim on it."""
    p.lathe([(r * .5, 0), (r, .05), (r * 1.12, .085), (r * .96, .075)], "brass", 12, x, y, z, "metal")
    disc(p, x, y + .072, z, r * .97, blend("teal", "aqua", .3), 12, "gloss")
    for k in range(7):
        a, q = k * 2.4, r * (.25 + .09 * k)
        p.bud(.026, ("marigold", "rose", "saffron")[k % 3], x + q * np.cos(a), y + .078, z + q * np.sin(a), .5)


def diwan(p, w, d, cover="resist_cover", colour="white"):
    """Low bed against a wall for who reads, naps or waits; bolsters at both ends."""
    for s in (-1, 1):
        for z in (-d / 2 + .05, d / 2 - .05):
            p.lathe([(.025, 0), (.036, .06), (.024, .1), (.034, .2)], "teak", 6, s * (w / 2 - .06), 0, z, "wood")
    p.box(-w / 2, w / 2, .18, .27, -d / 2, d / 2, "teak", "wood", r=.014)
    textiles.upright(p, -w / 2 + .02, w / 2 - .02, .185, .265, d / 2 + .001, "carving", "teak")
    p.soft(-w / 2 + .015, w / 2 - .015, .26, .39, -d / 2 + .01, d / 2 - .01, "ivory", power=9, n=2)
    textiles.lay(p, [[(x, y, z) for x in (-w / 2 + .2, 0, w / 2 - .2)] for y, z in ((.397, -d / 2 + .02), (.399, 0), (.397, d / 2 - .03), (.3, d / 2 + .006))], cover, vs=(0, .5, .9, 1), colour=colour)
    for s in (-1, 1):
        p.soft(s * (w / 2 - .12) - .09, s * (w / 2 - .12) + .09, .39, .56, -d / 2 + .05, d / 2 - .06, "maroon", power=3, n=2, print_="seams")
    for k, c in enumerate(("mirror_cushion", "sun_cushion", "mango_cushion")):
        seats.cushion(p, (k - 1) * w * .24, .39, -d / 2 + .15, .36, c, tilt=-18, yaw=(k - 1) * -6)


def toothbrushes(p, x, z, yaw, y):
    """One mug for each of the ten, and nobody ever takes the wrong one."""
    colours = ("white", "teak", "blue", "forest", "navy", "saffron", "teal", "lemon", "aqua", "rose")
    with p.at(x, 0, z, yaw=yaw):
        p.box(-.46, .46, y - .02, y, 0, .11, "teak", "wood", r=.006, skip="-z")
        for s in (-1, 1):
            p.box(s * .34 - .01, s * .34 + .01, y - .09, y - .02, 0, .08, "brass", "metal", r=0, skip="-z +y")
        for i, c in enumerate(colours):
            u = -.405 + i * .09
            p.lathe([(.026, 0), (.031, .075), (.024, .02), (0, .02)], c, 7, u, y, .055, "gloss")
            p.tube([(u, y + .02, .055), (u + .016 * (-1) ** i, y + .15, .05)], .0045, colours[(i + 3) % 10], 3, "gloss")
            p.box(u + .016 * (-1) ** i - .006, u + .016 * (-1) ** i + .006, y + .14, y + .168, .045, .06, "white", r=0, skip="-y")


def geyser(p, x, z, yaw, y):
    """Hot water for the quick ones."""
    with p.at(x, y, z, yaw=yaw):
        p.soft(-.3, .3, -.17, .17, .02, .34, "white", "gloss", power=4.5, n=3)
        p.box(-.06, .06, -.03, .03, .33, .345, "sky", "gloss", r=.004, skip="-z")
        p.bud(.012, "brick", .1, 0, .34)
        for s in (-1, 1):
            p.tube([(s * .14, -.16, .17), (s * .14, -.32, .17), (s * .14, -.36, .02)], .011, "steel", 4, "metal")


def luggage(p):
    """Aunt's case, half unpacked: she says three days and stays for the festival."""
    for s in (-1, 1):
        for z in (-.2, .2):
            p.tube([(s * .3, 0, z), (-s * .26, .4, z)], .013, "oak", 4, "wood")
    for s in (-1, 1):
        p.box(s * .2 - .02, s * .2 + .02, .4, .405, -.22, .22, "maroon", "cloth", r=0)
    p.box(-.34, .34, .405, .55, -.22, .22, "5B7F95", "gloss", r=.02, skip="+y")
    p.box(-.32, .32, .5, .505, -.2, .2, "wheat", "cloth", r=0, skip="-y")
    with p.at(0, .55, -.22, tilt=-4):                  # the wall is near
        p.box(-.34, .34, 0, .44, -.08, 0, "5B7F95", "gloss", r=.02)
        textiles.upright(p, -.31, .31, .03, .41, .002, "garden_cover", "white")
    for k, (u, c) in enumerate(((-.2, "rose"), (.0, "teal"), (.2, "marigold"))):
        p.soft(u - .09, u + .09, .49, .59 + .02 * (k % 2), -.16, .16, c, power=6, n=2)
        p.box(u - .092, u + .092, .54, .552, -.163, .163, "gold", "cloth", r=0)


def clothes_rod(p, x0, x1, y, z, colours):
    """Ironed, on hangers."""
    p.tube([(x0, y, z), (x1, y, z)], .012, "steel", 5, "metal")
    for i, c in enumerate(colours):
        u = x0 + (x1 - x0) * (i + .5) / len(colours)
        p.tube([(u, y + .02, z), (u, y - .03, z)], .004, "steel", 3, "metal")
        half = [(.0, -.04), (.19, -.1), (.34, -.42), (.25, -.46), (.17, -.25), (.2, -.78)]
        q = [(u, y + v, z + k) for k, v in half] + [(u, y + v, z - k) for k, v in half[:0:-1]]
        p.poly([(a + .012, b, e) for a, b, e in q], c, "drape", (1, 0, 0))
        p.poly([(u + .02, y + v, z + k) for k, v in ((-.05, -.05), (.05, -.05), (.012, -.3), (-.012, -.3))], "gold", "drape", (1, 0, 0))


def open_sack(p, x, z, r, h, what):
    """Rolled down, so that one sees what is in it."""
    p.lathe([(r * .85, 0), (r, h * .25), (r * .97, h * .8), (r * 1.1, h * .88), (r * 1.06, h), (r * .9, h * .97)], "wheat", 10, x, 0, z, "cloth")
    p.lathe([(r * .94, h * .9), (r * .5, h * 1.0), (0, h * 1.04)], what, 10, x, 0, z)


def pull_elephant(p, x, y, z, yaw=0, s=1.0):
    """Sawn, sanded and half painted, for whoever comes next into this family."""
    with p.at(x, y, z, yaw=yaw, scale=s):
        body = [(-.2, .07), (-.2, .24), (-.14, .31), (.06, .31), (.14, .34), (.22, .3), (.25, .2), (.27, .09), (.31, .09), (.3, .05), (.25, .05), (.21, .15), (.14, .16), (.13, .07), (.04, .07), (.03, .15), (-.09, .15), (-.1, .07)]
        cuts = [[0, 1, 2, 15, 16, 17], [2, 3, 14, 15], [3, 4, 12, 13, 14], [4, 5, 6, 11, 12], [6, 7, 8, 9, 10, 11]]
        for i, part in enumerate(cuts):
            p.prism([body[k] for k in part], -.035, .035, ("7C86A6", "7C86A6", "E9CB9C", "E9CB9C", "E9CB9C")[i], "gloss" if i < 2 else "wood")
        for s_ in (-1, 1):
            p.prism([(.05, .2), (.13, .18), (.13, .3), (.07, .31)], s_ * .036, s_ * .05, "rose")
            for u in (-.15, .09):
                with p.at(u, .045, s_ * .045, tilt=90):
                    p.lathe([(.045, -.01), (.045, .01), (0, .01)] if s_ > 0 else [(0, -.01), (.045, -.01), (.045, .01)], "C9573C", 8, mat="gloss")


def shavings(p, x, y, z, n=7):
    for i in range(n):
        a = i * 2.4
        p.tube([(x + .05 * i * np.cos(a), y + .006, z + .04 * i * np.sin(a)), (x + .05 * i * np.cos(a) + .025, y + .024, z + .04 * i * np.sin(a) + .01),
                (x + .05 * i * np.cos(a) + .045, y + .008, z + .04 * i * np.sin(a) + .03)], .005, "E9CB9C", 3)


def toy_van(p, x, y, z, yaw=0, colour="teal"):
    """A model of the firm's first van."""
    with p.at(x, y, z, yaw=yaw):
        p.box(-.15, .13, .03, .09, -.06, .06, colour, "gloss", r=.01, skip="-y")
        p.box(-.15, .08, .09, .15, -.058, .058, "ivory", "gloss", r=.014, skip="-y")
        p.box(-.14, .082, .1, .135, -.0595, .0595, "navy", "gloss", r=0)
        for u in (-.09, .08):
            for s in (-1, 1):
                with p.at(u, .03, s * .055, tilt=90):
                    p.lathe([(.03, -.012), (.03, .012), (0, .012)] if s > 0 else [(0, -.012), (.03, -.012), (.03, .012)], "charcoal", 6)


def marquee(p, w, h, y, colour="lemon"):
    """Bulbs round the screen, as at the old picture house."""
    n, m = int(w / .3), int(h / .3)
    spots = [(-w / 2 + w * i / n, y + s * h / 2) for i in range(n + 1) for s in (-1, 1)] + [(s * w / 2, y - h / 2 + h * j / m) for j in range(1, m) for s in (-1, 1)]
    for u, v in spots:
        p.box(u - .018, u + .018, v - .018, v + .018, 0, .03, colour, "glow", r=0, skip="-z")


def snack_bowls(p, x, y, z):
    """Puffed rice for the second half."""
    for k, (c, what) in enumerate((("teal", "FFF3D0"), ("C9573C", "F8DD86"))):
        p.lathe([(.05, 0), (.105, .07), (.095, .062), (0, .06)], c, 10, x + .24 * k, y, z, "gloss")
        p.lathe([(.09, .06), (.05, .095), (0, .105)], what, 8, x + .24 * k, y, z)
