"""Carpets, covers, cloth on walls, carved and painted panels: whatever carries a pattern, be it one of `prints` or one of
the larger ones that hang on the sheets of `pictures`."""
import numpy as np
import prints
from pictures.layout import HANGING, part

assert not HANGING.keys() & prints.ALL.keys(), "two patterns of one name"


def share(name):
    """What of a pattern's width and height is drawn; the rest is the same turned round."""
    return HANGING[name]["share"] if name in HANGING else prints.ALL[name][2]


def proportion(name):
    """How much wider than high the whole pattern is."""
    w, h = (HANGING[name]["w"], HANGING[name]["h"]) if name in HANGING else (size / s for size, s in zip(prints.ALL[name], share(name)))
    return w / h


def on_sheet(name, u, v):
    """The sheet of a pattern, and where on it points lie that are so far from its left and its upper edge. At 1 are the
    others; beyond them it goes on, turned round."""
    u, v = (1 - np.abs(np.asarray(t, float) % 2 - 1) if s == 1 else 1 - np.abs(2 * np.asarray(t, float) % 2 - 1) for t, s in zip((u, v), share(name)))
    if name in prints.ALL:
        return "prints", prints.uv(name, u, v)
    sheet, (u0, v0, u1, v1) = part(name)
    return sheet, np.stack([u0 + (u1 - u0) * u, v0 + (v1 - v0) * v], -1)


def lay(pen, grid, name, us=None, vs=None, up=(0, 1, 0), colour="white"):
    """A pattern over rows of points. us and vs say how far along each column and row lies, evenly if left out; `up` is the
    side that one sees."""
    g = np.asarray(grid, float)
    rows, cols = g.shape[:2]
    sheet, uv = on_sheet(name, *np.meshgrid(np.linspace(0, 1, cols) if us is None else us, np.linspace(0, 1, rows) if vs is None else vs))
    facing = np.cross(np.gradient(g, axis=1), np.gradient(g, axis=0)).sum((0, 1))
    pen.sheet(g, colour, sheet, facing @ np.asarray(up, float) < 0, uv.reshape(-1, 2))


def middles(name):
    """Where a pattern turns round it needs points: shares of its width, and of its height."""
    return tuple((0, .5, 1) if s < 1 else (0, 1) for s in share(name))


def upright(pen, x0, x1, y0, y1, z, name, colour="white", flip=False):
    """On the plane z, looking to +z: one who stands before it has +x on the left."""
    us, vs = middles(name)
    a, b = (x0, x1) if flip else (x1, x0)
    lay(pen, [[(a + (b - a) * u, y1 + (y0 - y1) * v, z) for u in us] for v in vs], name, us, vs, (0, 0, 1), colour)


def lying(pen, x, y, z, w, d, name, colour="white", yaw=0):
    """On top of something, for a reader who looks to +z."""
    us, vs = middles(name)
    with pen.at(x, y, z, yaw=yaw):
        lay(pen, [[(w * (u - .5), 0, d * (.5 - v)) for u in us] for v in vs], name, us, vs, colour=colour)


def round_part(pen, x, y, z, r, name, n=16, reach=1.0):
    """The round part of a pattern, lying flat."""
    a = 2 * np.pi * np.arange(n) / n
    c, s = np.r_[np.cos(a), 0], np.r_[np.sin(a), 0]
    sheet, uv = on_sheet(name, .5 + .5 * reach * c, .5 - .5 * reach * s)
    pen.add(np.c_[x + r * c, np.full(n + 1, y), z + r * s], np.tile([0, 1, 0], (n + 1, 1)), [((i + 1) % n, i, n) for i in range(n)], "white", sheet, uv)


def carpet(pen, x, z, name, yaw=0, n=1, size=None, fringe=True, bound=None):
    """As large as it was woven, or w and d metres; its rim slopes down to the floor. n of them in a row make a runner, whose
    ends are bound in a colour where they cut through the pattern."""
    w, d = size or (HANGING[name]["w"] / 100, HANGING[name]["h"] / 100 * n)
    thick, rim, low = .011, .008, .002
    with pen.at(x, 0, z, yaw=yaw):
        us, vs = middles(name)[0], np.linspace(0, n, int(2 * n) + 1) if share(name)[1] < 1 else (0, 1)
        xs = [(-w / 2 - rim, low, 0), *((w * (u - .5), thick, u) for u in us), (w / 2 + rim, low, 1)]
        zs = [(d / 2 + rim, low, 0), *((d * (.5 - v / n), thick, v) for v in vs), (-d / 2 - rim, low, n)]
        lay(pen, [[(u, min(a, b), v) for u, a, _ in xs] for v, b, _ in zs], name, [u[2] for u in xs], [v[2] for v in zs])
        for s in (-1, 1) if bound else ():
            pen.box(-w / 2, w / 2, 0, thick + .002, s * d / 2 - .03, s * d / 2 + .03, bound, "cloth", r=.004, skip="-y")
        if fringe:
            fringes(pen, w, d + .06 * bool(bound))


def fringes(pen, w, d):
    """At the short ends."""
    along = w <= d
    u = np.arange(-min(w, d) / 2 + .01, min(w, d) / 2 - .01, .034)
    for s in (-1, 1):
        e = s * max(w, d) / 2
        p = np.stack([np.c_[u, np.full(len(u), e)], np.c_[u + .024, np.full(len(u), e)], np.c_[u + .012, np.full(len(u), e + s * .055)]], 1).reshape(-1, 2)
        p = np.c_[p[:, 0], np.full(len(p), .006), p[:, 1]] if along else np.c_[p[:, 1], np.full(len(p), .006), p[:, 0]]
        t = np.arange(len(p)).reshape(-1, 3)
        if np.cross(p[1] - p[0], p[2] - p[0])[1] < 0:
            t = t[:, ::-1]
        pen.add(p, np.tile([0, 1, 0], (len(p), 1)), t, "ivory", "cloth")


def round_carpet(pen, x, z, name):
    round_part(pen, x, .011, z, HANGING[name]["w"] / 200, name, 32)


def cover(pen, w, top, z0, z1, name, fall=.29):
    """Over a bed of the width w: hangs down on both sides and, from z1 on, at the foot."""
    x = np.array([-w / 2 - .035, -w / 2 - .03, -w / 2 - .018, -w / 2 + .03, 0, w / 2 - .03, w / 2 + .018, w / 2 + .03, w / 2 + .035])
    y = top + np.array([-fall, -fall * .5, -.045, .006, .012, .006, -.045, -fall * .5, -fall])
    run = np.r_[0, np.cumsum(np.hypot(np.diff(x), np.diff(y)))]
    us, on_top = run / run[-1], (z1 - z0) / (z1 - z0 + fall)
    vs = on_top * np.linspace(0, 1, 13)
    vs[np.abs(vs - .5).argmin()] = .5             # where many patterns turn round
    grid = []
    for i, v in enumerate(vs):
        wave = .010 * np.sin(i * 2.4) * np.clip((top - .04 - y) / fall, 0, 1) * np.sign(x)
        grid.append(np.c_[x + wave, y, np.full(len(x), z0 + (z1 + .018 - z0) * v / on_top)])
    lay(pen, grid, name, us, vs)
    y = top + np.array([.006, -.04, -fall * .5, -fall])
    z = z1 + np.array([.010, .022, .03, .034])
    foot = [[(u, v, q + .008 * np.sin(9 * u) * (top - v) / fall) for u in x[2:7]] for v, q in zip(y, z)]
    lay(pen, foot, name, us[2:7], on_top + (1 - on_top) * np.array([0, .15, .5, 1]), (0, 0, 1))


def on_wall(pen, x, z, yaw, y, w, h, name, colour="white"):
    """Cloth under a brass rod."""
    with pen.at(x, 0, z, yaw=yaw):
        pen.tube([(-w / 2 - .05, y + h / 2, .03), (w / 2 + .05, y + h / 2, .03)], .011, "brass", 5, "metal")
        for s in (-1, 1):
            pen.bud(.02, "brass", s * (w / 2 + .055), y + h / 2, .03, 1)
        upright(pen, -w / 2, w / 2, y - h / 2, y + h / 2, .012, name, colour)


def on_line(pen, name, x0, x1, top, bottom, z, waves=2.0, depth=.03):
    """Hung out to dry: seen from both sides."""
    us, vs = np.linspace(0, 1, 9), np.array([0, .25, .5, .75, 1])
    for side in (-1, 1):
        g = [[(x0 + u * (x1 - x0), top + (bottom - top) * v, z + side * .002 + depth * (.4 + .6 * v) * np.sin((2 * u - 1) * np.pi * waves)) for u in us] for v in vs]
        lay(pen, g, name, us, vs, (0, 0, side))
