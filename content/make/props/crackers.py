"""Firecrackers, each as it lies on the lawn and in a hand. `fuse` in a model's facts is where the flame must touch,
`tubes` are the mouths that fire."""
import numpy as np
import wrappers
from palette import SURFACES
from shapes import circle, unit

SURFACES["wrapper"] = dict(rough=.62, texture="crackers", metres=1)
GREEN, WOOD, CLAY, KRAFT = "4E7A34", "C79A62", "B4603A", "B98A52"


class Paper:
    """Draws in printed paper: `print` names a wrapper, `colour` tints it."""

    def __init__(self, model, child=None, at=(0, 0, 0)):
        wrappers.write()
        self.pen = model.pen(child, at)

    def add(self, points, normals, tris, name, uv, colour="FFFFFF"):
        left, top, right, bottom = wrappers.cell(name)
        uv = np.asarray(uv, float)
        self.pen.add(points, normals, tris, colour, "wrapper", np.c_[left + uv[:, 0] * (right - left), bottom + uv[:, 1] * (top - bottom)])

    def skirt(self, rings, name="plain", colour="FFFFFF", n=12, start=-np.pi / 2, part=(0, 0, 1, 1), flat=False):
        """Paper round rings of (radius, height), from below; `part` of the print: left, low, right, high. Flat: with edges."""
        rings = np.asarray(rings, float)
        run = np.r_[0, np.cumsum(np.linalg.norm(np.diff(rings, axis=0), axis=1))]
        way = circle(n, start)[::-1]                                   # so that one can read it
        way = np.r_[way, way[:1]]
        middle = unit(way[:-1] + way[1:])
        for (r0, y0), (r1, y1), v0, v1 in zip(rings, rings[1:], run / run[-1], run[1:] / run[-1]):
            slope = (r0 - r1) / max(abs(y1 - y0), 1e-6)
            for i in range(n):
                two = way[[i, i + 1]]
                out = np.repeat(middle[i:i + 1], 2, 0) if flat else two
                p = np.r_[np.c_[two[:, 0] * r0, [y0] * 2, two[:, 1] * r0], np.c_[two[:, 0] * r1, [y1] * 2, two[:, 1] * r1]]
                nor = unit(np.c_[out[:, 0], [slope] * 2, out[:, 1]])
                u = part[0] + np.array([i, i + 1]) / n * (part[2] - part[0])
                v = part[1] + np.array([v0, v1]) * (part[3] - part[1])
                self.add(p, np.r_[nor, nor], [(0, 1, 3), (0, 3, 2)], name, [(u[0], v[0]), (u[1], v[0]), (u[0], v[1]), (u[1], v[1])], colour)

    def lid(self, r, y, name="plain", colour="FFFFFF", n=12, start=-np.pi / 2, middle=(.5, .5), reach=(.2, .4), up=1):
        """A disc; `middle` and `reach` say which round part of the print lies on it."""
        way = circle(n, start)
        p = np.r_[np.c_[way[:, 0] * r, [y] * n, way[:, 1] * r], [(0, y, 0)]]
        uv = np.r_[way * reach + middle, [middle]]
        k = np.arange(n)
        self.add(p, [(0, up, 0)] * (n + 1), np.c_[k, (k + 1) % n, k * 0 + n], name, uv, colour)

    def face(self, corners, name="plain", part=(0, 0, 1, 1), colour="FFFFFF"):
        """A flat piece, seen from where its corners run from the lower left to the right and round."""
        p = np.asarray(corners, float)
        u0, v0, u1, v1 = part
        n = unit(np.cross(p[3] - p[0], p[1] - p[0]))
        self.add(p, [n] * 4, [(0, 1, 2), (0, 2, 3)], name, [(u0, v0), (u1, v0), (u1, v1), (u0, v1)], colour)

    def box(self, w, h, d, name, y=0.0, top="plain", top_part=(.1, .1, .9, .9), colour="FFFFFF"):
        """The print lies on its long sides; the short ones have what fits of it."""
        x, z = w / 2, d / 2
        short = min(d / w, 1) / 2
        ring = [(-x, -z), (x, -z), (x, z), (-x, z)]
        for i, part in enumerate([(0, 0, 1, 1), (.25 - short / 2, 0, .25 + short / 2, 1)] * 2):
            (ax, az), (bx, bz) = ring[i], ring[(i + 1) % 4]
            self.face([(ax, y, az), (bx, y, bz), (bx, y + h, bz), (ax, y + h, az)], name, part, colour)
        self.face([(-x, y + h, -z), (x, y + h, -z), (x, y + h, z), (-x, y + h, z)], top, top_part)

    def rod(self, a, b, r, colour, n=5, name="plain"):
        """A straight stick, without ends."""
        a, b = np.asarray(a, float), np.asarray(b, float)
        along = unit(b - a)
        side = unit(np.cross(along, (.31, .2, .93)))
        ring = circle(n)
        out = ring[:, :1] * side + ring[:, 1:] * np.cross(along, side)
        k = np.arange(n)
        self.add(np.r_[a + out * r, b + out * r], np.r_[out, out], np.r_[np.c_[k, (k + 1) % n, (k + 1) % n + n], np.c_[k, (k + 1) % n + n, k + n]],
                 name, [(.5, .5)] * (2 * n), colour)


def fuse(model, paper, at, lean=(.35, 1, -.25), long=.045, r=.0022):
    """Green thread that stands out of the cracker, bent a little; its tip is what one lights."""
    at = np.asarray(at, float)
    way = unit(np.array(lean, float))
    knee = at + unit(way + (0, .8, 0)) * long * .5
    tip = knee + way * long * .5
    paper.rod(at, knee, r, GREEN, 4)
    paper.rod(knee, tip, r * .9, "7C9A4A", 4)
    model.facts["fuse"] = tip.round(4).tolist()


def anar(name, r, h):
    """A cone of clay in printed paper."""
    def draw(model):
        p = Paper(model)
        p.skirt([(r * .94, 0), (r, .012)], colour=CLAY, n=14)
        p.skirt([(r, .012), (r * .34, h * .9)], name, n=14)
        p.skirt([(r * .34, h * .9), (r * .2, h)], colour="E8B33A", n=14)
        p.lid(r * .2, h, colour="5A4632", n=7)
        fuse(model, p, (0, h, 0))
    return draw


def chakri(r, which):
    """A tube rolled up into a wheel, lying on its pin."""
    def draw(model):
        p = Paper(model)
        low, high, middle = .008, .024, (.25 + which * .5, .5)
        p.skirt([(r * .96, low), (r, low + .003), (r, high - .003), (r * .96, high)], colour=["C8205E", "2E7A36"][which], n=20)
        p.lid(r * .96, high, "discs", n=20, middle=middle, reach=(.235, .47))
        p.lid(r * .96, low, colour="6E4A30", n=10, up=-1)
        p.skirt([(r * .2, 0), (r * .2, high + .006)], colour="E9C23A", n=8)
        p.lid(r * .2, high + .006, colour="B8181A", n=8)
        for a in np.arange(4 + 2 * which) * 2 * np.pi / (4 + 2 * which):                # wings that catch the push
            s, c = np.sin(a), np.cos(a)
            p.face([(s * r, low, c * r), (s * r * 1.16 + c * .016, low, c * r * 1.16 - s * .016), (s * r * 1.16 + c * .016, high, c * r * 1.16 - s * .016), (s * r, high, c * r)],
                   colour="F4C531")
        fuse(model, p, (r * .98, .016, 0), (.8, .5, -.5), .05)
    return draw


def rocket(name, r, h, stick, fins=0):
    """In a bottle, from which it starts. What flies is a part of its own, whose origin lies at its lower end."""
    def draw(model):
        bottle = Paper(model, "Bottle")
        bottle.skirt([(.034, 0), (.036, .01), (.036, .11), (.013, .155), (.013, .2), (.016, .202), (.016, .212)], colour="2F6A46", n=10)
        p = Paper(model, "Rocket")
        p.rod((0, .03, 0), (0, .03 + stick, 0), .0035, WOOD, 4)
        top = .03 + stick
        x = r + .0035
        with p.pen.at(x):
            low = top - h * .92
            p.skirt([(r, low), (r, low + h)], name, n=12)
            p.lid(r, low, colour="3B2A1E", n=6, up=-1)
            p.skirt([(r * 1.12, low + h), (r * .5, low + h + r * 2.2), (0, low + h + r * 3.4)], colour={"rocket-1": "F2B632", "rocket-2": "FFF2D0", "rocket-3": "D8261C", "rocket-4": "6A2C9A", "rocket-5": "F2B632"}[name], n=12)
            for a in np.arange(fins) * 2 * np.pi / max(fins, 1) + .5:
                s, c = np.sin(a), np.cos(a)
                corners = [(s * r, low, c * r), (s * r * 2.3, low - .02, c * r * 2.3), (s * r * 2.3, low + .03, c * r * 2.3), (s * r, low + .075, c * r)]
                p.face(corners, colour="E8B33A")
                p.face(corners[::-1], colour="E8B33A")
            fuse(model, p, (0, low, 0), (.7, -.5, -.6), .05)
        model.facts["fuse"][0] = round(model.facts["fuse"][0] + x, 4)
        model.facts["tail"] = [round(x, 4), round(low, 4), 0]
    return draw


def mortar(name, r, h, count=1):
    """Tubes on a foot."""
    def draw(model):
        p = Paper(model)
        spots = [(0, 0)] if count == 1 else [(np.sin(a) * r * 1.15, np.cos(a) * r * 1.15) for a in np.arange(count) * 2 * np.pi / count + np.pi]
        foot = r * (1.7 if count == 1 else 2.6)
        p.skirt([(foot, 0), (foot, .016), (foot * .8, .024)], colour="3A2C52" if count > 1 else "7E1418", n=12)
        p.lid(foot * .8, .024, colour="3A2C52" if count > 1 else "7E1418", n=12)
        for x, z in spots:
            with p.pen.at(x, 0, z):
                p.skirt([(r, .02), (r, h)], name, n=12)
                p.skirt([(r, h), (r * .78, h)], colour="F2E2C0", n=12)
                p.lid(r * .78, h - .004, colour="2A2018", n=10)
        fuse(model, p, (spots[0][0], h * .16 + .02, spots[0][1] - r), (.3, .6, -1), .05)
        model.facts["tubes"] = [[round(x, 4), round(h, 4), round(z, 4)] for x, z in spots]
    return draw


def battery(name, across, along, pitch, h):
    """A box of tubes under thin paper, one fuse for all."""
    def draw(model):
        p = Paper(model)
        w, d = across * pitch + .02, along * pitch + .02
        p.box(w, h, d, name)
        x, z = across * pitch / 2, along * pitch / 2
        for i in range(0, across, 4):
            for j in range(0, along, 2):
                n, m = min(4, across - i), min(2, along - j)
                a, b, low, high = -x + i * pitch, -x + (i + n) * pitch, -z + j * pitch, -z + (j + m) * pitch
                p.face([(a, h + .002, low), (b, h + .002, low), (b, h + .002, high), (a, h + .002, high)], "mouths", (0, 0, n / 4, m / 2))
        fuse(model, p, (w / 2 - .03, h * .3, -d / 2), (.2, .5, -1), .055)
        model.facts["tubes"] = [[round(-x + (i + .5) * pitch, 4), h, round(-z + (j + .5) * pitch, 4)] for j in range(along) for i in range(across)]
    return draw


def peacock(name, w, h):
    """A long box with five mouths, before a tail that stands up behind them."""
    def draw(model):
        p = Paper(model)
        d, r = .2, .032
        p.box(w, h, d, name)
        mouths = []
        for i in range(5):
            lean, x = (i - 2) * 13.5, (i - 2) * w * .19
            with p.pen.at(x, h - .004, -.02, roll=-lean):
                p.skirt([(r, 0), (r, .075)], name, n=10, part=(0, .3, 1, .7))
                p.skirt([(r, .075), (r * .76, .075)], colour="F2E2C0", n=10)
                p.lid(r * .76, .072, colour="2A2018", n=8)
            a = np.radians(lean)
            mouths.append([round(x + np.sin(a) * .075, 4), round(h + np.cos(a) * .075, 4), -.02])
        a = np.linspace(-np.pi / 2, np.pi / 2, 13)
        reach = w * .46
        for side in (-1, 1):
            points = np.r_[np.c_[np.sin(a) * reach, h + np.cos(a) * reach, a * 0 + d / 2 - .012 + side * .002], [(0, h, d / 2 - .012 + side * .002)]]
            k = np.arange(12)
            p.add(points, [(0, 0, side)] * 14, np.c_[k, k + 1, k * 0 + 13], "tail", np.r_[np.c_[np.sin(a) * .49 + .5, np.cos(a) * .98 + .01], [(.5, .01)]])
        fuse(model, p, (w / 2 - .04, h * .35, -d / 2), (.2, .5, -1), .055)
        model.facts["tubes"] = mouths
    return draw


def bomb(form, name, r, h):
    """What only bangs."""
    def draw(model):
        p, tip = Paper(model), (0, h, 0)
        if form == "ball":
            a = np.radians(np.linspace(-80, 80, 7))
            p.skirt([(r * np.cos(t), h / 2 + h / 2 * np.sin(t) / np.sin(a[-1])) for t in a], name, n=10)
            p.lid(r * np.cos(a[-1]), h, colour="3F6B2C", n=10)
        elif form == "cube":
            p.box(r * 2, h, r * 2, name, top=name, top_part=(.3, .2, .7, .9))
        elif form == "sticks":
            for t in np.arange(3) * 2 * np.pi / 3:
                with p.pen.at(np.sin(t) * r * 1.1, 0, np.cos(t) * r * 1.1):
                    p.skirt([(r, 0), (r, h)], name, n=8)
                    p.lid(r, h, colour="E9CFA2", n=8)
            p.skirt([(r * 2.2, h * .42), (r * 2.2, h * .58)], colour="F2B632", n=12)
        elif form == "cone":
            p.skirt([(r, 0), (r * .9, h * .3), (r * .25, h)], name, n=12)
            p.lid(r * .25, h, colour="7E1418", n=6)
        elif form == "barrel":
            p.skirt([(r * .8, 0), (r, h * .3), (r, h * .7), (r * .8, h)], name, n=12)
            p.lid(r * .8, h, colour="E9CFA2", n=10)
        else:                                     # a tube with so many sides
            p.skirt([(r, 0), (r, h)], name, n=form, flat=form < 8)
            p.lid(r, h, colour="E9CFA2", n=form)
        fuse(model, p, tip, long=.03 + r * .5)
    return draw


def chain(name, shots, long):
    """Crackers in pairs along a plaited fuse, in eight parts that go one after the other. It begins at its origin."""
    def draw(model):
        rng = np.random.default_rng(shots)
        pairs = shots // 2
        for part in range(8):
            first, last = part * pairs // 8, (part + 1) * pairs // 8
            p = Paper(model, "Part %d" % (part + 1))
            for i in range(first, last):
                z, colour = (i + .5) / pairs * long, .25 * rng.integers(4)
                for side in (-1, 1):
                    turn = side * rng.uniform(52, 68)
                    with p.pen.at(side * .006, .009 + .003 * (i % 2), z, yaw=turn, tilt=90):
                        p.skirt([(.0085, 0), (.0085, .05)], name, n=5, part=(colour, 0, colour + .25, 1))
                        p.lid(.0085, .05, colour="E9CFA2", n=5)
            p.rod((0, .02, first / pairs * long), (0, .02, last / pairs * long), .003, "C9C2B2", 3)
            if part == 0:
                fuse(model, p, (0, .016, 0), (0, .35, -1), .05, .0028)
    return draw


def bee(model):
    """Striped, with two wings of foil."""
    p = Paper(model)
    with p.pen.at(0, .016, -.035, tilt=90):
        p.skirt([(.008, 0), (.015, .012), (.015, .058), (.006, .07)], "bee", n=10)
        p.lid(.008, 0, colour="2A2018", n=8, up=-1)
    for side in (-1, 1):
        for flip in (0, 1):
            wing = [(side * .01, .026, -.012), (side * .062, .034, -.024), (side * .066, .034, .006), (side * .01, .026, .014)]
            p.face(wing[::-1] if (side > 0) == bool(flip) else wing, colour="DCEBF2")
    fuse(model, p, (0, .016, -.035), (.2, .5, -1), .035)


MODELS = {
    "fountain-1": anar("anar-1", .05, .13), "fountain-2": anar("anar-2", .06, .17), "fountain-3": anar("anar-3", .075, .21),
    "spinner-1": chakri(.065, 0), "spinner-2": chakri(.085, 1),
    "rocket-1": rocket("rocket-1", .02, .11, .27), "rocket-2": rocket("rocket-2", .022, .125, .28), "rocket-3": rocket("rocket-3", .025, .14, .3, 3),
    "rocket-4": rocket("rocket-4", .028, .16, .32, 3), "rocket-5": rocket("rocket-5", .034, .19, .35, 4),
    "skyshot-1": mortar("sky-1", .03, .22), "skyshot-2": mortar("sky-2", .034, .25), "skyshot-3": mortar("sky-3", .03, .24, 3),
    "skyshot-4": mortar("sky-4", .04, .3), "skyshot-5": mortar("sky-5", .036, .28, 5),
    "skycake-10": battery("cake-10", 5, 2, .05, .16), "skycake-25": battery("cake-25", 5, 5, .05, .2), "skycake-50": battery("cake-50", 10, 5, .048, .24),
    "peacock-sweep": peacock("peacock-sweep", .56, .2), "peacock-parallel": peacock("peacock-parallel", .62, .22), "peacock-mix": peacock("peacock-mix", .7, .25),
    "bomb-1": bomb(10, "bomb-red", .013, .07), "bomb-2": bomb("ball", "twine", .024, .05), "bomb-3": bomb(6, "bomb-blue", .022, .07),
    "bomb-4": bomb("cube", "bomb-red", .024, .045), "bomb-5": bomb("sticks", "bomb-green", .013, .085), "bomb-6": bomb("barrel", "twine", .028, .07),
    "bomb-7": bomb("cone", "bomb-gold", .036, .09), "bomb-8": bomb(12, "bomb-pink", .03, .06), "bomb-9": bomb("cube", "bomb-blue", .034, .05),
    "bomb-10": bomb("cube", "twine", .032, .064), "bomb-11": bomb(12, "bomb-green", .024, .12), "bomb-12": bomb(3, "bomb-pink", .04, .08),
    "bomb-13": bomb("barrel", "bomb-gold", .038, .1), "bomb-14": bomb("ball", "twine", .05, .1),
    "bee-cracker": bee,
    "24-shots-chain": chain("chain-red", 24, .42), "24-rapid-chain": chain("chain-mixed", 24, .42),
    "50-shots-chain": chain("chain-red", 50, .7), "50-rapid-chain": chain("chain-mixed", 50, .7),
    "100-shots-chain": chain("chain-red", 100, 1.15), "100-rapid-chain": chain("chain-mixed", 100, 1.15),
    "150-shots-chain": chain("chain-red", 150, 1.6), "150-rapid-chain": chain("chain-mixed", 150, 1.6),
}
