"""Traces of the people who live here: photographs, switches, hooks, half-finished things.

As in `decor`, whoever hangs something on a wall turns the pen so that +z looks away from it.
"""
import numpy as np
from decor import art
from palette import blend
from plants import blade


def photo_wall(p, x, z, yaw, y, frame="walnut"):
    """Photographs of many years around a large one, 2.1 wide."""
    with p.at(x, 0, z, yaw=yaw):
        for u, v, w, h, name, f in ((0, 0, .66, .46, "everybody", frame), (-.53, .13, .29, .38, "wedding", "brass"), (-.55, -.2, .34, .26, "best_friends", frame), (.54, .19, .36, .28, "new_jeep", frame),
                                    (.5, -.14, .26, .32, "grandson", "brass"), (-.17, .41, .25, .31, "young_couple", "brass"), (.16, .38, .34, .26, "on_the_roof", frame), (.76, -.1, .2, .26, "champion", frame)):
            art(p, 1.32 * u, 0, 0, y + 1.32 * v, 1.32 * w, 1.32 * h, name, f)


def elders(p, x, z, yaw, y):
    """The grandparents' parents, with fresh marigolds round the frames."""
    with p.at(x, 0, z, yaw=yaw):
        for s, who in ((-1, "old_father"), (1, "old_mother")):
            art(p, s * .3, 0, 0, y, .42, .54, who, "brass")
            path = np.array([(s * .3 + u, y + v, .035) for u, v in ((-.17, .285), (-.225, .22), (-.24, 0), (-.235, -.2), (-.15, -.33), (0, -.38), (.15, -.33), (.235, -.2), (.24, 0), (.225, .22), (.17, .285))])
            p.tube(path, .017, "marigold", 5)
            for q in path:
                p.ball(.026, "saffron", *q, 5)


def switchboard(p, x, z, yaw, y=1.2):
    """Every door has one: four switches and the knob of the fan."""
    with p.at(x, 0, z, yaw=yaw):
        p.box(-.1, .1, y - .055, y + .055, 0, .014, "white", "gloss", r=.005, skip="-z")
        for i in range(4):
            u = -.075 + i * .03
            p.box(u - .011, u + .011, y - .03, y + .03, .013, .019 if i % 2 else .0165, "ivory", "gloss", r=0, skip="-z")
        with p.at(.065, y, .013, tilt=90):
            p.lathe([(.021, 0), (.019, .014), (0, .014)], "pebble", 8, mat="gloss")


def calendar(p, x, z, yaw, y, picture="sweets"):
    """The sweet shop's calendar: a picture, and the month below it."""
    with p.at(x, 0, z, yaw=yaw):
        art(p, 0, 0, 0, y + .12, .34, .24, picture, "pins")
        art(p, 0, 0, 0, y - .13, .34, .26, "month", "pins")
        p.box(-.17, .17, y + .235, y + .255, .001, .012, "slate", "metal", r=0, skip="-z")


def hooks(p, x, z, yaw, y, things, w=1.0, wood="teak"):
    """A board with hooks; things: "bag", "cap", "scarf", "coat", "umbrella" with a colour each."""
    with p.at(x, 0, z, yaw=yaw):
        p.box(-w / 2, w / 2, y - .05, y + .05, 0, .018, wood, "wood", r=.006, skip="-z")
        for i, (kind, col) in enumerate(things):
            u = -w / 2 + w * (i + .5) / len(things)
            p.tube([(u, y + .01, .018), (u, y - .005, .06), (u, y + .02, .075)], .007, "brass", 4, "metal")
            if kind == "bag":
                p.tube([(u - .09, y - .33, .05), (u - .05, y - .05, .05), (u, y + .005, .055), (u + .05, y - .05, .05), (u + .09, y - .33, .05)], .009, col, 4)
                p.soft(u - .14, u + .14, y - .66, y - .3, .015, .1, col, power=5, n=3)
                p.box(u - .06, u + .06, y - .53, y - .43, .09, .103, "ivory", "cloth", r=.004)
            elif kind == "cap":
                p.lathe([(.09, -.08), (.088, -.03), (.06, .01), (0, .02)], col, 10, u, y, .09, "cloth")
                p.box(u - .06, u + .06, y - .085, y - .075, .13, .24, col, "cloth", r=.004)
            elif kind == "scarf":
                for s in (-1, 1):
                    p.soft(u + s * .045 - .05, u + s * .045 + .05, y - .82 + .1 * s, y + .01, .02, .06, col, power=6, n=2)
                    p.box(u + s * .045 - .045, u + s * .045 + .045, y - .78 + .1 * s, y - .74 + .1 * s, .018, .064, "ivory", "cloth", r=0, skip="-z")
            elif kind == "coat":
                p.soft(u - .19, u + .19, y - .82, y - .02, .015, .13, col, power=4, n=4)
                for s in (-1, 1):
                    p.soft(u + s * .2 - .055, u + s * .2 + .055, y - .66, y - .06, .03, .12, blend(col, "ebony", .12), power=3, n=2)
            else:
                p.tube([(u, y, .06), (u, y - .62, .05)], .012, "ebony", 5, "wood")
                p.lathe([(.008, 0), (.035, .1), (.045, .42), (.02, .5), (0, .5)], col, 8, u, y - .6, .055, "cloth")


def board(p, x, z, yaw, y, w=1.0, h=.65, seed=3, frame="oak"):
    """A cork board full of notes: what comes next on the channel."""
    rng = np.random.default_rng(seed)
    with p.at(x, 0, z, yaw=yaw):
        p.box(-w / 2, w / 2, y - h / 2, y + h / 2, 0, .018, frame, "wood", r=.006, skip="-z")
        p.box(-w / 2 + .025, w / 2 - .025, y - h / 2 + .025, y + h / 2 - .025, .017, .0195, "wheat", "cloth", r=0, skip="-z")
        nx, ny = int((w - .08) / .17), int((h - .08) / .15)
        for i in range(nx):
            for j in range(ny):
                if rng.random() < .18:
                    continue
                u, v = -w / 2 + .07 + (i + .5) * (w - .14) / nx, y - h / 2 + .06 + (j + .5) * (h - .12) / ny
                a, s = rng.uniform(-.15, .15), rng.uniform(.045, .058)
                c, q = np.cos(a) * s, np.sin(a) * s
                k = .0205 + .0005 * (i + j) % .002
                p.poly([(u - c + q, v - c - q, k), (u + c + q, v - c + q, k), (u + c - q, v + c + q, k), (u - c - q, v + c - q, k)],
                       ("lemon", "rose", "aqua", "white", "peach")[rng.integers(5)], normal=(0, 0, 1))
                p.ball(.007, "brick", u, v + s * .75, .022, 4)


def yarn(p, x, z):
    """Dadi's basket: something orange is getting longer."""
    p.lathe([(.13, 0), (.18, .1), (.19, .17), (.17, .17), (.15, .05), (0, .04)], "wheat", 12, x, 0, z, "cloth")
    for i, (dx, dz, col) in enumerate(((-.06, .03, "saffron"), (.07, .04, "teal"), (0, -.07, "rose"))):
        p.ball(.07, col, x + dx, .17, z + dz, 8, "cloth")
    for s in (-1, 1):
        p.tube([(x - .05 + s * .03, .17, z + .02), (x - .12 + s * .12, .38, z - .04)], .005, "steel", 4, "metal")
    p.soft(x - .17, x - .02, .15, .2, z + .03, z + .17, "saffron", power=5, n=2)


def shawl(p, x, y, z, yaw, colour, band, w=.5, drop=.34):
    """Thrown over the back of a chair: hangs down on both sides."""
    with p.at(x, y, z, yaw=yaw):
        for s, fall in ((1, drop), (-1, drop * .8)):
            g = np.array([[(u, -fall * t, s * (.028 + .02 * np.sin(9 * u + 2 * t) * t)) for u in np.linspace(-w / 2, w / 2, 7)] for t in (0, .35, .8, 1)])
            p.sheet(g, colour, "drape")
        p.box(-w / 2, w / 2, -.006, .012, -.03, .03, colour, "cloth", r=.006)
        p.box(-w / 2, w / 2, -drop * .86, -drop * .78, .03, .052, band, "cloth", r=.004)


def plate_rack(p, x, z, yaw, y, w=1.15):
    """Steel on the kitchen wall: plates upright, bowls below, glasses on pegs."""
    with p.at(x, 0, z, yaw=yaw):
        for v in (0, .34):
            p.tube([(-w / 2, y + v, .17), (w / 2, y + v, .17)], .007, "steel", 4, "metal")
            p.box(-w / 2, w / 2, y + v - .02, y + v - .012, .005, .17, "steel", "metal", r=.003)
        for s in (-1, 1):
            p.box(s * w / 2 - .008, s * w / 2 + .008, y - .16, y + .6, .0, .03, "steel", "metal", r=.004)
        for i in range(6):
            u = -w / 2 + .11 + i * (w - .22) / 5
            with p.at(u, y + .47, .09, tilt=76, yaw=8 * (i % 2)):
                p.lathe([(.1, 0), (.125, .015), (.098, .004), (0, .004)], ("steel", "steel", "copper")[i % 3], 10, mat="metal")
        for i in range(5):
            u = -w / 2 + .13 + i * (w - .26) / 4
            for k in range(1 + i % 2):
                p.lathe([(.035, 0), (.064, .05), (.034, .008), (0, .008)], ("steel", "brass")[i % 3 == 1], 8, u, y - .01 + k * .032, .09, "metal")
        for i in range(4):
            u = -w / 2 + .18 + i * (w - .36) / 3
            with p.at(u, y - .07, .05, tilt=70):
                p.lathe([(.03, 0), (.036, .1), (.027, .01)], "steel", 7, mat="metal")


def water_pot(p, x, z):
    """A clay pot on its stand, with a steel cup on the lid."""
    for k in range(3):
        a = k * 2.09
        p.tube([(x + .17 * np.cos(a), 0, z + .17 * np.sin(a)), (x + .12 * np.cos(a), .38, z + .12 * np.sin(a))], .016, "teak", 5, "wood")
    p.lathe([(.13, .36), (.15, .37), (.15, .4), (.12, .4)], "teak", 10, x, 0, z, "wood")
    p.lathe([(.07, .38), (.17, .46), (.2, .58), (.17, .7), (.09, .76), (.08, .8), (.11, .83), (.09, .83)], "terracotta", 14, x, 0, z)
    p.lathe([(.11, .83), (.1, .85), (0, .86)], "steel", 12, x, 0, z, "metal")
    p.lathe([(.03, .86), (.037, .95), (.032, .95), (.028, .87)], "steel", 8, x, 0, z, "metal")


def purifier(p, x, z, yaw, y):
    with p.at(x, 0, z, yaw=yaw):
        p.box(-.15, .15, y, y + .45, 0, .2, "white", "gloss", r=.025, skip="-z")
        p.box(-.12, .12, y + .04, y + .2, .195, .205, "sky", "gloss", r=.008, skip="-z")
        p.box(-.13, .13, y + .33, y + .41, .195, .203, "navy", "gloss", r=.006, skip="-z")
        p.tube([(.05, y + .02, .2), (.05, y + .02, .24), (.05, y - .02, .25)], .01, "steel", 5, "metal")


def strings(p, x, top, z, kind):
    """Onions or garlic on a string."""
    p.tube([(x, top, z), (x, top - .5, z)], .004, "wheat", 3)
    for i in range(7):
        a, y = i * 2.4, top - .12 - i * .055
        p.ball(.033 if kind == "onion" else .024, "rose" if kind == "onion" else "ivory", x + .025 * np.cos(a), y, z + .025 * np.sin(a), 6, squash=1.1)


def trophies(p, x0, y, z, colours=("brass", "steel", "brass")):
    for i, col in enumerate(colours):
        s = (.9, .7, 1.0)[i % 3]
        x = x0 + i * .2
        p.box(x - .045, x + .045, y, y + .05, z - .045, z + .045, "ebony", r=.005, skip="-y")
        p.lathe([(.03, .05), (.012, .07), (.012, .12 * s), (.05 * s, .17 * s + .03), (.06 * s, .27 * s), (.05 * s, .27 * s), (0, .2 * s)], col, 10, x, y, z, "metal")


def hexagons(p, x, z, yaw, y, colours, r=.13):
    """Light panels on a wall, as gamers like them."""
    with p.at(x, 0, z, yaw=yaw):
        step, a = r * 1.82, np.radians(60 * np.arange(6) + 30)
        for i, (q, s, col) in enumerate(zip((0, 1, 2, .5, 1.5, 2.5, 3), (0, 0, 0, 1, 1, 1, 0), colours)):
            u, v = (q - 1.4) * step, y + s * step * .87
            p.prism(np.c_[u + r * np.cos(a), v + r * np.sin(a)], .0, .018, "white", "gloss")
            p.poly(np.c_[u + r * .88 * np.cos(a), v + r * .88 * np.sin(a), np.full(6, .0195)], col, "lit", (0, 0, 1))


def ring_light(p, x, z, yaw, h=1.5):
    """On its stand, with the clamp for a phone."""
    with p.at(x, 0, z, yaw=yaw):
        for k in range(3):
            a = k * 2.09 + .5
            p.tube([(.26 * np.cos(a), .01, .26 * np.sin(a)), (0, .42, 0)], .009, "charcoal", 4, "metal")
        p.tube([(0, .3, 0), (0, h - .2, 0)], .012, "charcoal", 5, "metal")
        a = np.linspace(0, 2 * np.pi, 21)[:-1]
        p.tube(np.c_[.2 * np.cos(a), h + .2 * np.sin(a), np.zeros(20)], .024, "white", 6, "lit", closed=True)
        p.box(-.035, .035, h - .07, h + .07, -.006, .006, "charcoal", "gloss", r=.004)


def plaque(p, x, z, yaw, y):
    """For the first hundred thousand viewers."""
    art(p, x, z, yaw, y, .27, .36, "plaque", "ebony")


def clothes(p, x, y, z, colours, yaw=0):
    """Folded, one on the other."""
    with p.at(x, y, z, yaw=yaw):
        for i, col in enumerate(colours):
            p.soft(-.15, .15, i * .045, i * .045 + .055, -.12, .12, col, power=7, n=2)


def bat(p, x, z, yaw, lean=12):
    """Leans in a corner until Sunday."""
    with p.at(x, 0, z, yaw=yaw, tilt=-lean):
        p.box(-.052, .052, 0, .55, -.018, .022, "sand", "wood", r=.014)
        p.rod(.016, .3, "brick", 0, .54, 0, 7, "cloth")


def tray(p, x, y, z, cups=("teal", "marigold"), yaw=0):
    """Two cups of tea and biscuits."""
    with p.at(x, y, z, yaw=yaw):
        p.box(-.2, .2, 0, .014, -.13, .13, "teak", "wood", r=.006, skip="-y")
        for i, col in enumerate(cups):
            p.lathe([(.028, 0), (.04, .06), (.034, .06), (.026, .01)], col, 10, -.11 + .1 * i, .014, .03 * (-1) ** i, "gloss")
            p.lathe([(.033, .05), (0, .051)], "teak", 8, -.11 + .1 * i, .014, .03 * (-1) ** i, "gloss")
        p.lathe([(.05, 0), (.07, .012), (0, .01)], "white", 10, .11, .014, 0, "gloss")
        for i in range(4):
            p.rod(.022, .008, "wheat", .1 + .03 * (i % 2), .025 + .005 * i, -.02 + .03 * (i // 2), 8)


def herbs(p, x, y, z, n=3, step=.16):
    for i in range(n):
        p.lathe([(.045, 0), (.06, .1), (0, .095)], ("ivory", "teal", "terracotta")[i % 3], 8, x + i * step, y, z, "gloss")
        for k in range(8):
            blade(p, (x + i * step, y + .09, z), k * 47 + i * 20, .12 + .03 * (k % 3), .035, 1.3, .8, "leaf", "fresh", 4)


def swing(p, x, z, yaw):
    """The family's swing: a broad seat on brass chains under a wooden frame."""
    with p.at(x, 0, z, yaw=yaw):
        for s in (-1, 1):
            for d in (-1, 1):
                p.tube([(s * .95, 0, d * .42), (s * .95, 2.0, 0)], .034, "teak", 6, "wood")
            p.tube([(s * .95, .5, -.31), (s * .95, .5, .31)], .02, "teak", 5, "wood")
            for d in (-.2, .2):
                p.tube([(s * .62, .47, d), (s * .62, 1.97, 0)], .009, "brass", 4, "metal")
        p.tube([(-1.05, 2.0, 0), (1.05, 2.0, 0)], .045, "teak", 7, "wood")
        p.box(-.68, .68, .43, .475, -.26, .26, "teak", "wood", r=.012)
        p.soft(-.64, .64, .47, .53, -.24, .24, "teal", power=8)
        p.soft(-.6, -.3, .5, .78, -.2, -.05, "marigold", power=2.8)
        p.soft(.3, .6, .5, .78, -.2, -.05, "rose", power=2.8)


def floor_lantern(p, x, z, colour="brass"):
    with p.at(x, 0, z):
        p.box(-.1, .1, 0, .025, -.1, .1, colour, "metal", r=.006)
        for u in (-1, 1):
            for v in (-1, 1):
                p.box(u * .085 - .008, u * .085 + .008, .02, .34, v * .085 - .008, v * .085 + .008, colour, "metal", r=0)
        p.lathe([(.14, .34), (.05, .42), (.02, .44), (.02, .47), (0, .47)], colour, 4, mat="metal")
        p.rod(.03, .15, "ivory", 0, .025, 0, 8, "lit")
        p.lathe([(.008, .18), (.013, .2), (0, .24)], "marigold", 6, mat="glow")


def radio(p, x, y, z, yaw=180):
    with p.at(x, y, z, yaw=yaw):
        p.box(-.17, .17, 0, .2, -.06, .06, "teak", "wood", r=.02, skip="-y")
        p.box(-.14, .04, .03, .17, .058, .064, "wheat", "cloth", r=.004)
        p.box(.06, .15, .1, .17, .058, .064, "ivory", "gloss", r=.004)
        for u in (.08, .13):
            with p.at(u, .06, .06, tilt=90):
                p.rod(.015, .012, "brass", n=8, mat="metal")
        p.tube([(.14, .2, 0), (.26, .5, -.02)], .003, "steel", 4, "metal")


def drone(p, x, y, z):
    with p.at(x, y, z, yaw=25):
        p.soft(-.06, .06, .02, .08, -.1, .1, "white", power=4, n=2)
        for u in (-1, 1):
            for v in (-1, 1):
                p.tube([(u * .04, .06, v * .06), (u * .16, .08, v * .15)], .009, "white", 4, "gloss")
                p.lathe([(.1, .092), (.1, .095), (0, .096)], "slate", 10, u * .16, 0, v * .15)
                p.rod(.012, .07, "charcoal", u * .16, .02, v * .15, 6)
