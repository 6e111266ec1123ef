"""Beds and wardrobes of the rooms upstairs, each made for somebody. Origin in the middle on the floor, front to +z."""
import numpy as np
import lived
from palette import blend
from seats import cushion
from textiles import cover, upright


def pillow(pen, x, y, z, w, d, colour, tilt, trim=None, thick=.13):
    """Soft in the middle, thin at its seam."""
    u = np.array([-1, -.72, 0, .72, 1])
    bulge = np.outer((1 - u ** 4) ** .6, (1 - u ** 4) ** .6)
    with pen.at(x, y, z, tilt=tilt):
        for s in (1, -1):
            g = np.array([[(i * w / 2 * (1 - .05 * (1 - j * j)), s * thick / 2 * bulge[n, m], j * d / 2 * (1 - .05 * (1 - i * i))) for m, i in enumerate(u)] for n, j in enumerate(u)])
            pen.sheet(g, colour, "cloth", flip=s > 0)
        if trim:
            pen.tube([(i * w / 2 * .97, 0, j * d / 2 * .97) for i, j in ((-1, -1), (0, -.96), (1, -1), (.96, 0), (1, 1), (0, .96), (-1, 1), (-.96, 0))], .007, trim, 4, closed=True)


def bed(pen, w, d, h, spread, wood="teak", head="slats", colour="teal", accents=("marigold", "ivory"), sheet="white"):
    """Headboard at -z; the sleeper lies on the mattress at height h, the head on a pillow."""
    for x in (-w / 2 + .06, w / 2 - .06):
        pen.lathe([(.022, 0), (.034, .05), (.026, .1), (.04, .14)], wood, 8, x, 0, d / 2 - .08, "wood")
        pen.box(x - .03, x + .03, 0, .16, -d / 2 + .04, -d / 2 + .1, wood, "wood", r=.006, skip="-y +y")
        pen.box(x - .045, x + .045, .13, h - .19, -d / 2 + .06, d / 2 - .01, wood, "wood", r=.012)
    pen.box(-w / 2 + .1, w / 2 - .1, .13, h - .19, d / 2 - .06, d / 2 - .01, wood, "wood", r=.012, skip="-x +x")
    HEADS[head](pen, w, -d / 2, h, wood, colour)
    pen.box(-w / 2 + .01, w / 2 - .01, h - .21, h, -d / 2 + .07, d / 2 - .01, sheet, "cloth", r=.045, skip="-y")
    z0 = -d / 2 + .66
    cover(pen, w - .02, h, z0 + .1, d / 2 - .01, spread)
    pen.soft(-w / 2 - .02, w / 2 + .02, h - .05, h + .045, z0 - .05, z0 + .17, sheet, power=7)              # turned down
    pen.box(-w / 2 - .024, w / 2 + .024, h - .04, h + .049, z0 + .12, z0 + .14, accents[0], "cloth", r=.008, skip="-y")
    n = 2 if w > 1.4 else 1
    for i in range(n):
        x = (i - (n - 1) / 2) * w * .48
        pillow(pen, x, h + .06, -d / 2 + .34, .66, .42, sheet, -10, accents[0])
        pillow(pen, x, h + .2, -d / 2 + .15, .46, .42, accents[i % 2], -66, thick=.12)


def head_slats(pen, w, z, h, wood, colour):
    for x in (-w / 2 + .035, w / 2 - .035):
        pen.box(x - .035, x + .035, .1, 1.08, z, z + .055, wood, "wood", r=.012)
        pen.ball(.042, wood, x, 1.11, z + .028, 8, "wood")
    pen.box(-w / 2 + .06, w / 2 - .06, .98, 1.05, z + .008, z + .046, wood, "wood", r=.01)
    pen.box(-w / 2 + .06, w / 2 - .06, h + .02, h + .08, z + .008, z + .046, wood, "wood", r=.01)
    n = int(w / .13)
    for i in range(n):
        x = -w / 2 + .07 + (w - .14) * (i + .5) / n
        pen.box(x - .022, x + .022, h + .08, .98, z + .016, z + .038, wood, "wood", r=.006, skip="-y +y")


def head_cane(pen, w, z, h, wood, colour):
    """Two woven fields in a frame."""
    for y0, y1 in ((1.0, 1.07), (h - .08, h - .02)):
        pen.box(-w / 2, w / 2, y0, y1, z, z + .05, wood, "wood", r=.016)
    for x in (-w / 2 + .035, 0, w / 2 - .035):
        pen.box(x - .035, x + .035, .1 if x else h - .02, 1.0, z + .002, z + .048, wood, "wood", r=.012)
    for s in (-1, 1):
        upright(pen, s * w / 4 - w / 4 + .06, s * w / 4 + w / 4 - .06, h - .02, 1.0, z + .03, "cane")


def head_arch(pen, w, z, h, wood, colour):
    """Upholstered, its upper edge a wave of three arches."""
    t = np.linspace(-1, 1, 31)
    top = 1.04 + .17 * np.sqrt(np.clip(1 - (t / .56) ** 2, 0, 1)) + .09 * np.sqrt(np.clip(1 - ((np.abs(t) - .74) / .24) ** 2, 0, 1))
    outline = [(-w / 2, .2), *zip(t * w / 2, top), (w / 2, .2)]
    pen.prism(outline, z, z + .05, wood, "wood")
    inner = [(-w / 2 + .04, h), *((x * .955, y - .045) for x, y in outline[1:-1]), (w / 2 - .04, h)]
    pen.prism(inner, z + .04, z + .085, colour, "cloth")
    for i in range(1, 8):
        x = -w / 2 + w * i / 8
        pen.box(x - .004, x + .004, h, np.interp(x, t * w / 2, top) - .08, z + .083, z + .0875, blend(colour, "ebony", .3), "cloth", r=0, skip="-z -y")


def head_carved(pen, w, z, h, wood, colour):
    """Cut through like the screens of old houses, between turned posts."""
    for x in (-w / 2 + .04, w / 2 - .04):
        pen.lathe([(.038, .1), (.04, .5), (.028, .55), (.045, .62), (.028, .7), (.04, .78), (.04, 1.02), (.022, 1.06), (.05, 1.12), (.045, 1.17), (.012, 1.22), (0, 1.25)], wood, 9, x, 0, z + .045, "wood")
    pen.box(-w / 2 + .07, w / 2 - .07, h - .04, h + .04, z + .02, z + .07, wood, "wood", r=.01)
    t = np.linspace(-1, 1, 15)
    crest = [(-w / 2 + .07, .96), *((x * (w / 2 - .07), 1.04 + .1 * (1 - x * x) + .018 * np.abs(np.sin(4 * np.pi * x))) for x in t), (w / 2 - .07, .96)]
    pen.prism(crest, z + .02, z + .07, wood, "wood")
    n = 3
    for i in range(n):
        a, b = -w / 2 + .08 + (w - .16) * i / n, -w / 2 + .08 + (w - .16) * (i + 1) / n
        upright(pen, a + .012, b - .012, h + .04, .96, z + .05, "carved")
        if i:
            pen.box(a - .014, a + .014, h + .04, .96, z + .024, z + .064, wood, "wood", r=.006, skip="-y +y")


def head_house(pen, w, z, h, wood, colour):
    """A row of painted houses."""
    n = 4
    for i in range(n):
        a, b = -w / 2 + w * i / n, -w / 2 + w * (i + 1) / n
        c, top = ("rose", "aqua", "lemon", "lilac")[i], (.92, 1.02, .88, .98)[i]
        pen.prism([(a + .004, .12), (b - .004, .12), (b - .004, top), ((a + b) / 2, top + .15), (a + .004, top)], z, z + .045, "ivory" if wood == "white" else wood)
        pen.poly([(a - .004, top - .01, z + .048), (b + .004, top - .01, z + .048), ((a + b) / 2, top + .16, z + .048)], c, normal=(0, 0, 1))
        for s in (-1, 1):
            pen.box((a + b) / 2 + s * .055 - .03, (a + b) / 2 + s * .055 + .03, top - .17, top - .07, z + .045, z + .05, c, r=0, skip="-z")


def head_padded(pen, w, z, h, wood, colour):
    """Upright rolls, with a line of light behind them."""
    pen.box(-w / 2, w / 2, .1, 1.06, z, z + .03, wood, "wood", r=.008)
    n = int(w / .15)
    for i in range(n):
        a, b = -w / 2 + .015 + (w - .03) * i / n, -w / 2 + .015 + (w - .03) * (i + 1) / n
        pen.box(a + .003, b - .003, h - .02, 1.05, z + .02, z + .085, colour, "cloth", r=.03, skip="-z -y")
    pen.box(-w / 2 + .01, w / 2 - .01, 1.065, 1.078, z + .004, z + .02, "aqua", "glow", r=0)


HEADS = dict(slats=head_slats, cane=head_cane, arch=head_arch, carved=head_carved, house=head_house, padded=head_padded)


def wardrobe(pen, w, d, h, wood="teak", panel="cane", doors=4, handle="brass", things=("case", "basket", "boxes"), frame=None, shade="ivory"):
    """Framed doors with a picture of their own, feet, a cornice, and on top what nobody needs until winter."""
    frame = frame or wood
    for x in (-w / 2 + .05, w / 2 - .05):
        pen.box(x - .035, x + .035, 0, .09, d / 2 - .12, d / 2 - .04, frame, "wood", r=.01, skip="-y +y")
    pen.box(-w / 2 + .01, w / 2 - .01, .08, h - .04, -d / 2, d / 2 - .03, wood, "wood", r=.01, skip="-z")
    pen.box(-w / 2, w / 2, .07, .13, -d / 2, d / 2 - .012, frame, "wood", r=.01, skip="-z")
    for k, (y0, y1) in enumerate(((h - .075, h - .045), (h - .045, h - .015), (h - .015, h))):
        pen.box(-w / 2 - .012 * k, w / 2 + .012 * k, y0, y1, -d / 2, d / 2 - .02 + .014 * k, frame, "wood", r=.007, skip="-z")
    b = .052
    for i in range(doors):
        x0, x1 = -w / 2 + .015 + (w - .03) * i / doors + .003, -w / 2 + .015 + (w - .03) * (i + 1) / doors - .003
        y0, y1, z = .14, h - .085, d / 2 - .03
        for a, c, e, f, cut in ((x0, x0 + b, y0, y1, "-z"), (x1 - b, x1, y0, y1, "-z"), (x0 + b, x1 - b, y0, y0 + b, "-z -x +x"), (x0 + b, x1 - b, y1 - b, y1, "-z -x +x"), (x0 + b, x1 - b, .78, .78 + b, "-z -x +x")):
            pen.box(a, c, e, f, z, z + .024, frame, "wood", r=.006, skip=cut)
        for low, high in ((y0 + b, .78), (.78 + b, y1 - b)):
            if panel in ("cane", "carved", "blossom") and (panel != "blossom" or low > .5):
                n = max(round((high - low) / (.62 if panel != "blossom" else 9)), 1)
                for j in range(n):
                    upright(pen, x0 + b, x1 - b, low + (high - low) * j / n, low + (high - low) * (j + 1) / n, z + .008, panel, flip=i % 2)
            else:
                pen.box(x0 + b + .012, x1 - b - .012, low + .012, high - .012, z, z + .014, shade, r=.01, skip="-z")
        x = x1 - .026 if i % 2 == 0 else x0 + .026
        pen.box(x - .011, x + .011, .98, 1.16, z + .023, z + .027, handle, "metal", r=.003, skip="-z")
        pen.tube([(x, 1.01, z + .027), (x, 1.02, z + .05), (x, 1.12, z + .05), (x, 1.13, z + .027)], .006, handle, 5, "metal")
    u = -w / 2 + .34
    for i, thing in enumerate(things):
        on_top(pen, u + (w - .68) * i / max(len(things) - 1, 1), h, -.02, thing, i)


def on_top(pen, x, y, z, thing, i=0):
    if thing == "case":                           # leather, with a label of every journey
        pen.box(x - .29, x + .29, y, y + .2, z - .19, z + .19, ("maroon", "forest", "teak")[i % 3], "gloss", r=.03, skip="-y")
        for s in (-1, 1):
            pen.box(x + s * .17 - .02, x + s * .17 + .02, y, y + .203, z - .193, z + .195, "wheat", r=.012, skip="-y")
        pen.tube([(x - .06, y + .13, z + .19), (x - .05, y + .15, z + .215), (x + .05, y + .15, z + .215), (x + .06, y + .13, z + .19)], .008, "wheat", 5)
    elif thing == "basket":
        pen.lathe([(.15, 0), (.19, .1), (.19, .19), (.175, .2), (.165, .1), (0, .08)], "wheat", 12, x, y, z, "cloth")
        for s in (-1, 0, 1):
            pen.soft(x + s * .1 - .07, x + s * .1 + .07, y + .13, y + .24, z - .08, z + .09, ("rose", "teal", "marigold")[s], power=3, n=2)
    elif thing == "boxes":
        for k, (w, c) in enumerate(((.21, "ivory"), (.17, "sage"))):
            pen.box(x - w, x + w, y + .14 * k, y + .14 * (k + 1), z - .15 + .02 * k, z + .15 - .02 * k, c, r=.008, skip="-y")
            pen.box(x - w - .004, x + w + .004, y + .14 * k + .1, y + .14 * (k + 1) + .002, z - .154 + .02 * k, z + .154 - .02 * k, blend(c, "teak", .35), r=.006, skip="-y")
    elif thing == "quilts":
        lived.clothes(pen, x - .16, y, z, ("maroon", "marigold", "teal"))
        lived.clothes(pen, x + .17, y, z, ("rose", "ivory"), 4)
    elif thing == "ball":
        cushion(pen, x - .1, y, z, .3, "aqua", 12, 20)
        pen.ball(.12, "saffron", x + .22, y + .12, z, 10, "gloss")


def settee(pen, w, d, h, seats=2, wood="teak", colour="teal", accents=("marigold", "ivory"), seat=.45):
    """A light wooden frame with woven sides, loose cushions, and a bolster at each arm."""
    z0, z1, x = -d / 2 + .04, d / 2 - .05, w / 2 - .03
    for s in (-1, 1):
        for a, top in ((z1, seat + .19), (z0 + .05, h)):
            pen.lathe([(.013, 0), (.021, seat * .5), (.023, seat)], wood, 7, s * x, 0, a, "wood")
            pen.box(s * x - .02, s * x + .02, seat - .02, top, a - .02, a + .02, wood, "wood", r=.008, skip="-y")
        pen.box(s * x - .034, s * x + .034, seat + .17, seat + .205, z0 + .02, z1 + .05, wood, "wood", r=.014)
        pen.box(s * x - .017, s * x + .017, seat - .17, seat - .12, z0 + .05, z1, wood, "wood", r=.006)
        with pen.at(s * x, 0, (z0 + z1) / 2 + .02, yaw=90 * s):
            upright(pen, -(z1 - z0) / 2 + .05, (z1 - z0) / 2 - .05, seat - .12, seat + .17, .006, "cane")
        with pen.at(s * x, 0, (z0 + z1) / 2 + .02, yaw=-90 * s):
            upright(pen, -(z1 - z0) / 2 + .05, (z1 - z0) / 2 - .05, seat - .12, seat + .17, .006, "cane")
    for z in (z0 + .05, z1):
        pen.box(-x, x, seat - .19, seat - .12, z - .018, z + .018, wood, "wood", r=.008, skip="-x +x")
    pen.box(-x, x, seat - .14, seat - .12, z0 + .05, z1, wood, "wood", r=0, skip="-x +x")
    pen.box(-x, x, h - .05, h, z0 + .03, z0 + .07, wood, "wood", r=.014, skip="-x +x")
    with pen.at(0, 0, z0 + .045, yaw=180):
        for i in range(seats):
            a = -x + .02 + (2 * x - .04) * i / seats
            upright(pen, a + .01, a + (2 * x - .04) / seats - .01, seat - .1, h - .05, .005, "cane")
    inner = 2 * x - .05
    dark = blend(colour, "ebony", .25)
    for i in range(seats):
        a, b = -inner / 2 + inner * i / seats + .004, -inner / 2 + inner * (i + 1) / seats - .004
        pen.box(a, b, seat - .125, seat + .012, z0 + .16, z1 + .035, colour, "cloth", r=.045)
        pen.box(a + .012, b - .012, seat - .062, seat - .052, z1 + .026, z1 + .038, dark, "cloth", r=0, skip="-z")      # piping
        with pen.at(0, seat + .005, z0 + .17, tilt=-12):
            pen.box(a + .006, b - .006, 0, h - seat + .035, -.055, .075, blend(colour, "white", .06), "cloth", r=.05)
    for s, c in zip((-1, 1), accents):
        pillow(pen, s * (inner / 2 - .24), seat + .2, z0 + .30, .42, .40, c, -62)
        if w > 1.2:
            with pen.at(s * (inner / 2 - .075), seat + .075, (z0 + z1) / 2 + .1, tilt=90):
                pen.lathe([(0, -.25), (.05, -.245), (.068, -.22), (.072, 0), (.068, .22), (.05, .245), (0, .25)], c, 10, mat="cloth")


def easy_chair(pen, w, d, h, colour="rose", accent="lemon", wood="teak"):
    settee(pen, w, d, h, 1, wood, colour, (accent,))
