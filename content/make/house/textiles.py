"""Carpets and covers: cloth that carries a picture of its own."""
import numpy as np
from pictures.layout import HANGING, part


def patterned(pen, name, grid, a, b, up=(0, 1, 0)):
    """Lays a picture over rows of points. a and b say for each column and row how far it is from the picture's middle, from
    -1 (left, above) to 1; `up` is the side that one sees. A picture that is drawn up to its middle goes back from there."""
    sheet, (u0, v0, u1, v1) = part(name)
    g, share = np.asarray(grid, float), HANGING[name]["share"]
    a, b = ((1 - np.abs(t) if s < 1 else (np.asarray(t) + 1) / 2) for t, s in zip((a, b), share))
    u, v = np.meshgrid(u0 + (u1 - u0) * a, v0 + (v1 - v0) * b)
    n = np.cross(np.gradient(g, axis=1), np.gradient(g, axis=0))
    n /= np.maximum(np.linalg.norm(n, axis=2, keepdims=True), 1e-9)
    i = np.arange(g.shape[0] * g.shape[1]).reshape(g.shape[:2])
    q = np.stack([i[:-1, :-1], i[:-1, 1:], i[1:, 1:], i[1:, :-1]], -1).reshape(-1, 4)
    tris = np.r_[q[:, [0, 1, 2]], q[:, [0, 2, 3]]]
    if (n @ np.asarray(up, float)).mean() < 0:
        n, tris = -n, tris[:, ::-1]
    pen.add(g.reshape(-1, 3), n.reshape(-1, 3), tris, np.ones((i.size, 3)), sheet, np.c_[u.ravel(), v.ravel()], 0)


def flat(pen, name, x0, x1, y0, y1, z, flip=False):
    """Upright on the plane z, looking to +z: the panel of a door."""
    a = np.array([-1, 0, 1.]) if HANGING[name]["share"][0] < 1 else np.array([-1, 1.])
    b = np.array([-1, 0, 1.]) if HANGING[name]["share"][1] < 1 else np.array([-1, 1.])
    s = 1 if flip else -1                         # one who looks at it has +x on the left
    grid = [[((x0 + x1) / 2 + s * i * (x1 - x0) / 2, (y0 + y1) / 2 - j * (y1 - y0) / 2, z) for i in a] for j in b]
    patterned(pen, name, grid, a, b, (0, 0, 1))


def carpet(pen, x, z, name, yaw=0, n=1, size=1.0, edge="ivory", thick=.011, fringe=True):
    """As large as it was woven; n of them in a row make a runner."""
    w, h = HANGING[name]["w"] / 100 * size, HANGING[name]["h"] / 100 * size
    with pen.at(x, 0, z, yaw=yaw):
        for k in range(n):
            m = (k - (n - 1) / 2) * h
            a = np.array([-1, 0, 1.])
            patterned(pen, name, [[(i * w / 2, thick, m - j * h / 2) for i in a] for j in a], a, a)
        h *= n
        pen.box(-w / 2, w / 2, 0, thick, -h / 2, h / 2, edge, "cloth", r=0, skip="-y +y")
        if not fringe:
            return
        along = w <= h                            # at the short ends
        u = np.arange(-(w if along else h) / 2 + .01, (w if along else h) / 2 - .01, .034)
        for s in (-1, 1):
            e = s * (h if along else w) / 2
            p = np.stack([np.c_[u, np.full(len(u), e)], np.c_[u + .024, np.full(len(u), e)], np.c_[u + .012, np.full(len(u), e + s * .055)]], 1).reshape(-1, 2)
            p = np.c_[p[:, 0], np.full(len(p), .006), p[:, 1]] if along else np.c_[p[:, 1], np.full(len(p), .006), p[:, 0]]
            t = np.arange(len(p)).reshape(-1, 3)
            if np.cross(p[1] - p[0], p[2] - p[0])[1] < 0:
                t = t[:, ::-1]
            pen.add(p, np.tile([0, 1, 0], (len(p), 1)), t, edge, "cloth")


def round_carpet(pen, x, z, name, yaw=0, size=1.0, thick=.011):
    r = HANGING[name]["w"] / 200 * size
    t = np.linspace(0, 2 * np.pi, 33)[:-1]
    sheet, (u0, v0, u1, v1) = part(name)
    ring = np.c_[np.sin(t), np.cos(t)]
    with pen.at(x, 0, z, yaw=yaw):
        p = np.r_[np.c_[ring[:, 0] * r, np.full(32, thick), ring[:, 1] * r], [[0, thick, 0]]]
        uv = np.c_[u1 - (u1 - u0) * np.abs(p[:, 0]) / r, v1 - (v1 - v0) * np.abs(p[:, 2]) / r]
        i = np.arange(32)
        pen.add(p, np.tile([0, 1, 0], (33, 1)), np.c_[i, (i + 1) % 32, np.full(32, 32)], np.ones((33, 3)), sheet, uv, 0)


def cover(pen, w, top, z0, z1, name, drop=.3):
    """Over a bed of the width w: hangs down on both sides and, from z1 on, at the foot."""
    wide, long = HANGING[name]["w"] / 100, HANGING[name]["h"] / 100
    fall = min((wide - w) / 2, drop)
    x = np.array([-w / 2 - .035, -w / 2 - .03, -w / 2 - .018, -w / 2 + .03, 0, w / 2 - .03, w / 2 + .018, w / 2 + .03, w / 2 + .035])
    y = top + np.array([-fall, -fall * .5, -.045, .006, .012, .006, -.045, -fall * .5, -fall])
    a = np.array([-1, -1 + fall / wide, -w / wide, -w / wide + .05, 0, w / wide - .05, w / wide, 1 - fall / wide, 1])
    n = 12
    b = np.linspace(0, 1, n + 1)
    grid = np.zeros((n + 1, len(x), 3))
    for i, t in enumerate(b):
        wave = .010 * np.sin(i * 2.4) * np.clip((top - .04 - y) / fall, 0, 1) * np.sign(x)
        grid[i] = np.c_[x + wave, y, np.full(len(x), z0 + (z1 + .018 - z0) * t)]
    share = 1 - 2 * fall / long                   # of the picture's height lies on top
    patterned(pen, name, grid, a, -1 + (share + 1) * b)
    y = top + np.array([.006, -.04, -fall * .5, -fall])
    z = z1 + np.array([.010, .022, .03, .034])
    foot = [[(u, v, q + .008 * np.sin(9 * u) * (top - v) / fall) for u in x[2:7]] for v, q in zip(y, z)]
    patterned(pen, name, foot, a[2:7], share + (1 - share) * np.array([0, .15, .5, 1]), (0, 0, 1))


def hung(pen, name, x0, x1, top, bottom, z, waves=2.0, depth=.03):
    """Over a line to dry: seen from both sides."""
    a, b = np.linspace(-1, 1, 9), np.array([-1, -.3, .4, 1])
    for side in (-1, 1):
        g = [[((x0 + x1) / 2 + u * (x1 - x0) / 2, top + (bottom - top) * (v + 1) / 2, z + side * .002 + depth * (.4 + .6 * (v + 1) / 2) * np.sin(u * np.pi * waves)) for u in a] for v in b]
        patterned(pen, name, g, a, b, (0, 0, side))
