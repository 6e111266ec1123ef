"""What the family does in the wide rooms: games, washing, a plank that is becoming a shelf.

Each function draws into a room's `Corner` and says what of it is solid.
"""
import numpy as np
import bath
import lived
import seats
import storage as st
from ornament import disc
from palette import blend
from textiles import round_carpet


def solid(c, extra, name, box, h):
    extra.append((c.floor, "%s %s" % (c.room, name), list(box), h))


def floor_cushion(p, x, z, colour, yaw=0, size=.27):
    with p.at(x, 0, z, yaw=yaw):
        p.soft(-size, size, 0, .14, -size, size, colour, power=5, n=3)
        p.box(-size * .55, size * .55, .128, .145, -size * .55, size * .55, blend(colour, "ivory", .5), "cloth", r=.006)


def carrom(p, c, extra, x, z):
    """The board that nobody leaves before the queen has fallen."""
    round_carpet(p, x, z, "rosette")
    with p.at(x, 0, z, yaw=12):
        st.table(p, .8, .8, .34, "walnut", leg=.05)
        p.box(-.37, .37, .34, .352, -.37, .37, "wheat", "wood", r=0, skip="-y")
        for a, b, e, f in ((-.4, .4, -.4, -.36), (-.4, .4, .36, .4), (-.4, -.36, -.36, .36), (.36, .4, -.36, .36)):
            p.box(a, b, .34, .385, e, f, "ebony", "wood", r=.006, skip="-y")
        disc(p, 0, .356, 0, .1, "maroon", 16)
        disc(p, 0, .360, 0, .085, "wheat", 16)
        for sx in (-1, 1):
            for sz in (-1, 1):
                disc(p, sx * .32, .356, sz * .32, .03, "ebony", 10)
        for i in range(9):
            a, r = i * 2.4, .04 + .028 * i
            p.rod(.016, .01, ("ivory", "ebony", "rose")[i % 3 if i % 6 else 2], r * np.cos(a), .36, r * np.sin(a), 8, "gloss")
    for k, col in enumerate(("teal", "marigold", "rose", "aqua")):
        a = np.radians(12 + 90 * k)
        floor_cushion(p, x + .74 * np.sin(a), z + .74 * np.cos(a), col, 12 + 90 * k)
    solid(c, extra, "carrom board", (x - .45, z - .45, x + .45, z + .45), .38)


def table_tennis(p, c, extra, x, z):
    with p.at(x, 0, z):
        p.box(-1.37, 1.37, .73, .76, -.76, .76, "forest", "gloss", r=.006)
        for a, b, e, f in ((-1.37, 1.37, -.76, -.74), (-1.37, 1.37, .74, .76), (-1.37, -1.35, -.74, .74), (1.35, 1.37, -.74, .74), (-1.35, 1.35, -.005, .005)):
            p.box(a, b, .76, .765, e, f, "white", r=0, skip="-y")
        p.box(-.004, .004, .765, .91, -.86, .86, "ivory", "cloth", r=0)
        for s in (-1, 1):
            p.box(-.02, .02, .7, .92, s * .87 - .015, s * .87 + .015, "charcoal", "metal", r=.004)
            for e in (-1, 1):
                p.tube([(s * 1.1, 0, e * .6), (s * 1.0, .73, e * .6)], .022, "steel", 6, "metal")
            with p.at(s * .95, .772, .3 * s, yaw=40 * s):
                p.lathe([(.078, 0), (.078, .012), (0, .012)], ("brick", "blue")[s > 0], 14, mat="gloss")
                p.box(-.014, .014, 0, .016, .07, .17, "oak", "wood", r=.004)
        p.ball(.02, "white", -.5, .785, -.2, 6, "gloss")
    solid(c, extra, "table tennis", (x - 1.37, z - .76, x + 1.37, z + .76), .9)


def ironing(p, c, extra, x, z):
    """A shirt on the board, the rest of the week folded beside it."""
    with p.at(x, 0, z, yaw=90):
        p.soft(-.65, .65, .84, .89, -.18, .18, "sky", power=5, n=4)
        for s in (-1, 1):
            p.tube([(-s * .42, .01, -.16), (s * .38, .84, -.02)], .013, "steel", 5, "metal")
            p.tube([(-s * .42, .01, .16), (s * .38, .84, .02)], .013, "steel", 5, "metal")
            p.tube([(s * .42, .013, -.2), (s * .42, .013, .2)], .013, "steel", 5, "metal")
        p.soft(-.42, .16, .885, .91, -.16, .2, "marigold", power=7, n=2)
        p.soft(.3, .52, .89, .97, -.055, .055, "teal", power=3, n=3)
        p.tube([(.34, .95, 0), (.36, 1.02, 0), (.47, 1.02, 0), (.49, .95, 0)], .012, "charcoal", 5)
    solid(c, extra, "ironing board", (x - .2, z - .65, x + .2, z + .65), .9)


def linen(p, c, extra, x, z, yaw, w=1.0, colours=("rose", "ivory", "teal")):
    """A chest against the wall with towels on it, and the basket for what comes next."""
    d = .38
    with p.at(x, 0, z, yaw=yaw):
        with p.at(0, 0, d / 2 + .01):
            st.cabinet(p, w, d, .82, "teak", "ivory", 2, 0)
        lived.clothes(p, -w * .24, .82, .2, colours)
        lived.clothes(p, w * .2, .82, .2, colours[1:] + colours[:1], 4)
        p.lathe([(.15, 0), (.2, .42), (.21, .44), (.18, .42), (.15, .25), (0, .25)], "wheat", 12, w / 2 + .3, 0, .24, "cloth")
        p.soft(w / 2 + .15, w / 2 + .44, .36, .5, .1, .38, colours[0], power=2.6)
    a = w / 2
    along = (x, z - a, x + d, z + a + .5) if yaw == 90 else (x - a - .5, z - d, x + a, z) if yaw == 180 else (x - a, z, x + a + .5, z + d)
    if yaw == 90:                                  # the basket stands where the pen's right hand points
        along = (x, z - a - .5, x + d, z + a)
    solid(c, extra, "linen chest", along, .82)


def drying_rack(p, c, extra, x, z):
    with p.at(x, 0, z):
        for s in (-1, 1):
            for e in (-1, 1):
                p.tube([(s * .7, .01, e * .3), (s * .7, 1.0, -e * .22)], .012, "steel", 5, "metal")
        for i in range(5):
            u = -.22 + i * .11
            p.tube([(-.7, 1.0, u), (.7, 1.0, u)], .006, "steel", 4, "metal")
        for i, (u, w, col) in enumerate(((-.45, .4, "saffron"), (.02, .36, "white"), (.44, .3, "blue"))):
            bath.towel(p, u, 1.01, -.22 + .22 * i, col, .55 - .06 * i, w)
    solid(c, extra, "drying rack", (x - .72, z - .32, x + .72, z + .32), 1.0)


def half_made_shelf(p, c, extra, x, z):
    """Two trestles, planks with a coat of teal on one of them, and the tin it came from."""
    with p.at(x, 0, z, yaw=0):
        for s in (-.6, .6):
            p.box(s - .04, s + .04, .68, .74, -.34, .34, "oak", "wood", r=.006)
            for e in (-1, 1):
                for k in (-1, 1):
                    p.tube([(s + k * .14, 0, e * .32), (s, .7, e * .26)], .022, "oak", 5, "wood")
        for i, col in enumerate(("teal", "wheat", "wheat")):
            p.box(-.95 + .06 * i, .95 - .04 * i, .74, .768, -.3 + .21 * i, -.11 + .21 * i, col, "wood" if i else "gloss", r=.004)
        p.lathe([(.08, 0), (.08, .17), (.074, .17), (.07, .13), (0, .13)], "steel", 12, .3, .768, .2, "metal")
        disc(p, .3, .905, .2, .072, "teal", 12, "gloss")
        p.box(-.2, .02, .77, .785, .16, .18, "oak", "wood", r=.004)
        p.box(.02, .1, .768, .79, .145, .195, "teal", "cloth", r=.006)
        p.box(-.7, -.35, 0, .2, -.15, .12, "brick", "gloss", r=.02, skip="-y")
    solid(c, extra, "trestles", (x - .95, z - .36, x + .95, z + .36), .77)


def breakfast_table(p, c, extra, x, z):
    """For two who cut films until the milk is warm."""
    p.lathe([(.22, 0), (.2, .03), (.035, .06), (.035, .7), (.1, .72), (.46, .72), (.46, .75), (0, .75)], "oak", 18, x, 0, z, "wood")
    for s, col in ((-1, "teal"), (1, "saffron")):
        with p.at(x + s * .74, 0, z, yaw=90 * s):
            seats.stool(p, .42, .42, .48, "oak", col)
        solid(c, extra, "stool", (x + s * .74 - .2, z - .2, x + s * .74 + .2, z + .2), .48)
    lived.tray(p, x, .75, z + .02, ("teal", "saffron"), 70)
    solid(c, extra, "round table", (x - .4, z - .4, x + .4, z + .4), .75)


def tea_on_the_roof(p, c, extra, x, z):
    with p.at(x, 0, z):
        st.table(p, .62, .9, .32, "teak", "oak", leg=.05)
        lived.tray(p, 0, .32, .12, ("rose", "teal"), 80)
        st.vase(p, .1, .32, -.28, "aqua", "marigold", .7)
    for dz, col in ((-.62, "saffron"), (0, "teal"), (.62, "rose")):
        floor_cushion(p, x - .72, z + dz, col, 8 * dz)
    solid(c, extra, "low table", (x - .31, z - .45, x + .31, z + .45), .35)


def drums(p, c, extra, x, z):
    """They come out for Radodo."""
    for i, (dx, s, col) in enumerate(((0, 1.0, "brick"), (.62, .8, "saffron"))):
        r = .24 * s
        p.lathe([(r * .8, 0), (r, .18 * s), (r * 1.02, .3 * s), (r, .42 * s), (r * .8, .6 * s), (0, .6 * s)], col, 16, x + dx, 0, z, "gloss")
        disc(p, x + dx, .604 * s, z, r * .76, "ivory", 16)
        disc(p, x + dx, .608 * s, z, r * .3, "ebony", 12)
        for k in range(8):
            a = k * np.pi / 4
            p.tube([(x + dx + r * .82 * np.cos(a), .02, z + r * .82 * np.sin(a)), (x + dx + r * 1.05 * np.cos(a + .4), .3 * s, z + r * 1.05 * np.sin(a + .4)),
                    (x + dx + r * .82 * np.cos(a), .59 * s, z + r * .82 * np.sin(a))], .007, "wheat", 3, "cloth")
    solid(c, extra, "drums", (x - .26, z - .26, x + .84, z + .26), .6)
