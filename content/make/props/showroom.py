"""What stands in the showrooms of the town."""
import numpy as np
from palette import blend

RISE = .1    # metres above the floor


def platform(radius, rim, tiles, metal="C9974A"):
    """A turning one, laid like a floor of marble, so that one sees it turn."""
    def build(model):
        pen = model.pen()
        pen.lathe([(radius, .004), (radius, .03), (radius - .03, .034, "FFF1CF"), (radius - .03, .052), (radius, .056, rim), (radius, RISE - .012), (radius - .012, RISE), (radius - .07, RISE)], "2A2B31", "gloss", 72)
        pen.lathe([(radius - .07, RISE), (radius - .07, RISE + .0015), (radius - .1, RISE + .0015), (radius - .1, RISE)], metal, "polish", 72)
        rings = [(radius - .1, radius * .86, 48), (radius * .86, radius * .8, 48), (radius * .8, radius * .5, 24), (radius * .5, radius * .2, 24), (radius * .2, 0, 24)]
        for k, (outer, inner, n) in enumerate(rings):
            for i in range(n):
                a = 2 * np.pi * np.array([i, i + 1]) / n
                corners = [(r * np.sin(q), RISE, r * np.cos(q)) for r, q in ((outer, a[0]), (outer, a[1]), (inner, a[1]), (inner, a[0]))]
                tone = blend(tiles[(i + k) % 2], tiles[2], (.1, .85, .25, .35, .6)[k] if (i // 2 + k) % 2 else (.0, .95, .4, .2, .6)[k])
                pen.add(corners, [(0, 1, 0)] * 4, [(0, 1, 2), (0, 2, 3)] if inner else [(0, 1, 2)], tone, "gloss")
    return build


def chair(wood, cloth):
    """On castors, so that one rises without noise. The seat lies 0.47 m high."""
    def build(model):
        pen = model.pen()
        for i in range(5):
            a = 2 * np.pi * i / 5
            foot = (.27 * np.sin(a), .045, .27 * np.cos(a))
            pen.tube([(0, .1, 0), (.5 * foot[0], .085, .5 * foot[2]), (foot[0], .062, foot[2])], .016, "C9974A", "polish", 6)
            pen.ball(.026, "2A2B31", "gloss", foot[0], .027, foot[2], 8)
        pen.lathe([(.045, .07), (.045, .12), (.026, .13), (.026, .38), (.12, .4), (.12, .41), (0, .41)], "C9974A", "polish", 14)
        pen.slab(.47, .03, .45, wood, "satin", .08, y=.4)
        pen.slab(.45, .06, .43, cloth, "weave", .1, .028, y=.425)
        for s in (-1, 1):
            pen.tube([(s * .15, .42, -.16), (s * .16, .6, -.245), (s * .15, .86, -.27)], .014, "C9974A", "polish", 6)
        with pen.at(0, .6, -.262, tilt=-84):
            pen.slab(.42, .025, .34, wood, "satin", .09, z=-.15)
            pen.slab(.38, .05, .3, cloth, "weave", .1, .024, y=.02, z=-.15)
    return build


def tablet(model):
    """On its little stand; the price list is open."""
    pen = model.pen()
    with pen.at(0, .045, 0, tilt=-24):
        pen.slab(.25, .008, .17, "2A2B31", "gloss", .012)
        pen.slab(.234, .0012, .154, "EAF1F4", "screen", .006, y=.0076)
        for i, c in enumerate(("C0392B", "2E8F8B", "F3B53A")):
            pen.slab(.06, .0008, .036, c, "screen", .004, x=-.078 + .078 * i, y=.0088, z=.04)
            pen.slab(.06, .0008, .008, "8AA0AA", "screen", .002, x=-.078 + .078 * i, y=.0088, z=.008)
    pen.slab(.1, .02, .07, "8A5A34", "satin", .01, z=.02)
    model.facts.update(grip=[0, .05, 0])


LETTERS = {"S": [(0, 4, 3, 5), (0, 2, 1, 5), (0, 2, 3, 3), (2, 0, 3, 3), (0, 0, 3, 1)], "O": [(0, 0, 1, 5), (2, 0, 3, 5), (0, 0, 3, 1), (0, 4, 3, 5)],
           "L": [(0, 0, 1, 5), (0, 0, 3, 1)], "D": [(0, 0, 1, 5), (0, 0, 2.4, 1), (0, 4, 2.4, 5), (2, .6, 3, 4.4)]}


def sold_board(model):
    """Nailed over the plot's own sign, a little askew."""
    pen, step = model.pen(), .09
    with pen.at(tilt=90):                                     # everything lies flat until here
        pen.slab(2.1, .04, .78, "F4E6C4", "satin", .03)
        pen.slab(2.0, .012, .68, "C0392B", "satin", .02, y=.036)
        for i, letter in enumerate("SOLD"):
            for x0, y0, x1, y1 in LETTERS[letter]:
                x, z = .675 - .36 * i - (x0 + x1) / 2 * step, (2.5 - (y0 + y1) / 2) * step
                pen.slab((x1 - x0) * step, .012, (y1 - y0) * step, "FFF6E4", "satin", .004, x=x, y=.046, z=z, k=1)
        for x in (-.97, .97):
            for z in (-.3, .3):
                pen.ball(.014, "C9974A", "polish", x, .046, z, 6)


MODELS = {"platform-cars": platform(2.55, "22324E", ("E9E4DA", "CFC5B4", "B9AE9C")),
       "platform-bikes": platform(1.5, "C9551F", ("5A5C64", "45474E", "8A7A66")),
       "showroom-chair": chair("8A5A34", "2E4A63"), "showroom-tablet": tablet,
       "sold-board": sold_board}
