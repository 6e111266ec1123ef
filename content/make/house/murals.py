"""Painted on the walls themselves: friezes that run round a room, and large shapes behind beds and sofas. Whoever paints a
shape turns the pen so that +z looks away from the wall; heights count from the floor."""
import numpy as np
import plan
from plan import HOUSE
from textiles import lay, on_sheet, proportion, share, upright

OFF, FLUSH = .0035, .0025                         # before the plaster; so near that even fine lines throw no shade on it


def ends(w):
    """Of a wall, as far as the outer faces of those that it meets."""
    out = [w["a"], w["b"]]
    for o in plan.walls(w["floor"]):
        if o["axis"] != w["axis"] and o["a"] - .25 < w["at"] < o["b"] + .25:
            for i, k in ((0, -1), (1, 1)):
                if abs(o["at"] - (w["a"], w["b"])[i]) < o["t"] / 2 + .02:
                    out[i] = k * max(k * out[i], k * o["at"] + o["t"] / 2)
    return out


def stretches(floor, room, low, high, beside=.09, corners=False):
    """The free parts of a room's walls between two heights: x, z, yaw of the middle, and the length. Out of doors they also
    go round corners."""
    boxes = next(r["boxes"] for r in HOUSE["rooms"] if r["floor"] == floor and r["id"] == room)
    for w in plan.walls(floor):
        first, last = ends(w) if corners else (w["a"], w["b"])
        for side in (-1, 1):
            face = w["at"] + side * w["t"] / 2
            across, along = (0, 1) if w["axis"] == "x" else (1, 0)
            for b in boxes:
                if abs(b[across + (0 if side > 0 else 2)] - face) > .03:
                    continue
                cuts = sorted((o[0] - beside, o[1] + beside) for o in w["openings"] if o[3] < high and o[4] > low)
                at, end = max(first, b[along]) + .002, min(last, b[along + 2]) - .002
                for c, d in [*cuts, (end, end)]:
                    if min(c, end) - at > .03:
                        m = (at + min(c, end)) / 2
                        yaw = (90 if side > 0 else 270) if w["axis"] == "x" else (0 if side > 0 else 180)
                        yield (*((face, m) if w["axis"] == "x" else (m, face)), yaw, min(c, end) - at)
                    at = max(at, d)


def lengths(pen, name, length, y, high, z=OFF):
    """One after the other, each a little stretched so that they end with the wall."""
    n = max(round(length / (proportion(name) * high)), 1)
    for i in range(n):
        upright(pen, -length / 2 + length * i / n, -length / 2 + length * (i + 1) / n, y, y + high, z, name)


def frieze(pen, floor, room, name, y=.94, high=.125, corners=False, off=OFF):
    least = proportion(name) * high * .6 if share(name)[0] == 1 else 0      # a vine may be squeezed, an elephant not
    for x, z, yaw, length in stretches(floor, room, y, y + high, corners=corners):
        with pen.at(x, 0, z, yaw=yaw):
            if length >= least:
                lengths(pen, name, length, y, high, off)
            elif corners:
                part = (0, length / (proportion(name) * high))
                lay(pen, [[(length * (.5 - u), v, off) for u in (0, 1)] for v in (y + high, y)], name, part, (0, 1), (0, 0, 1))


def painted_tiles(pen, floor, room, y=1.36, size=.153):
    """One row of them, whole ones only."""
    for x, z, yaw, length in stretches(floor, room, y, y + size):
        n = int(length / size)
        with pen.at(x, 0, z, yaw=yaw):
            for i in range(n):
                u = (i + .5 - n / 2) * size
                upright(pen, u - size * .48, u + size * .48, y, y + size * .96, OFF, ("mango_cushion", "mirror_cushion")[i % 2])


def arch(pen, x, z, yaw, w, h, colours, foot=.995, lobes=7):
    """Cusped like the gates of a palace, one within the other."""
    t = np.linspace(0, np.pi, 8 * lobes + 1)
    with pen.at(x, 0, z, yaw=yaw):
        for i, c in enumerate(colours):
            a, top = w / 2 - .075 * i, h - .085 * i
            rise = a * 1.02
            cusp = 1 - .075 * (1 - np.abs(np.sin(t * lobes)) ** .7)
            p = np.c_[a * np.cos(t) * cusp, top - rise + rise * np.sin(t) ** .92 * cusp]
            pen.poly([(a, foot, OFF + .0006 * i), *((u, v, OFF + .0006 * i) for u, v in p), (-a, foot, OFF + .0006 * i)], c, normal=(0, 0, 1))


def sunrise(pen, x, z, yaw, y, r, colours, rays=0, ray="marigold"):
    """Half rings above the height y, the outermost first."""
    t = np.linspace(0, np.pi, 33)
    with pen.at(x, 0, z, yaw=yaw):
        for i in range(rays):
            a = np.pi * (i + .5) / rays
            d, s = np.array([np.cos(a), np.sin(a)]), np.array([-np.sin(a), np.cos(a)])
            q = [d * r * 1.07 - s * .03, d * r * (1.3, 1.2)[i % 2], d * r * 1.07 + s * .03]
            pen.poly([(u, y + v, OFF) for u, v in q], ray, normal=(0, 0, 1))
        for i, c in enumerate(colours):
            k = r * (1 - i / len(colours))
            pen.poly([(k * np.cos(a), y + k * np.sin(a), OFF + .0006 * i) for a in t], c, normal=(0, 0, 1))


def fan(pen, x, z, yaw, y, r, name, n=16):
    """The upper half of a round pattern, rising above the height y."""
    a = np.pi * np.arange(n + 1) / n
    c, s = np.r_[np.cos(a), 0], np.r_[np.sin(a), 0]
    sheet, uv = on_sheet(name, .5 - .5 * c, .5 - .5 * s)
    with pen.at(x, 0, z, yaw=yaw):
        pen.add(np.c_[r * c, y + r * s, np.full(n + 2, OFF)], np.tile([0, 0, 1], (n + 2, 1)), [(i, i + 1, n + 1) for i in range(n)], "white", sheet, uv)


def clouds(pen, x, z, yaw, spots, colour="white"):
    """Each spot: along the wall, height, size."""
    t = np.linspace(0, 2 * np.pi, 15)[:-1]
    with pen.at(x, 0, z, yaw=yaw):
        for u, v, s in spots:
            for k, (a, b, r) in enumerate(((-.62, 0, .42), (0, .16, .58), (.6, .02, .46), (0, -.12, .5))):
                pen.poly([(u + s * (a + r * np.cos(q)), v + s * (b + r * np.sin(q) * .8), OFF + .003 + .0004 * k) for q in t], colour, normal=(0, 0, 1))


def dancers(pen, x, z, yaw, y, length, colour="ivory", step=.34):
    """White on earth, as in the villages: hand in hand between two rows of teeth."""
    corners, tris = [], []

    def shape(points):
        first = len(corners)
        (a, b), (c, d), (e, f) = points[:3]
        corners.extend(points if (c - a) * (f - b) > (e - a) * (d - b) else points[::-1])
        tris.extend((first, first + i, first + i + 1) for i in range(1, len(points) - 1))

    def stroke(*points, wide=.014):
        for (a, b), (c, d) in zip(points, points[1:]):
            s, t = np.array([b - d, c - a]) / np.hypot(c - a, d - b) * wide / 2
            shape([(a - s, b - t), (c - s, d - t), (c + s, d + t), (a + s, b + t)])

    n = int((length - .3) / step)
    for i in range(n):
        u, up, s = (i + .5 - n / 2) * step, .04 * (i % 2), 1 - 2 * (i % 2)
        shape([(u - .085, .44 + up), (u + .085, .44 + up), (u, .28 + up)])
        shape([(u, .30 + up), (u - .065, .17 + up), (u + .065, .17 + up)])
        shape([(u + .034 * np.cos(a), .5 + up + .034 * np.sin(a)) for a in np.pi / 3 * np.arange(6)])
        for k in (-1, 1):
            stroke((u + .05 * k, .17 + up), (u + .07 * k + .03 * s, .09 + up / 2), (u + .05 * k, .01), (u + .05 * k + .04 * s, .01))
        if i + 1 < n:
            stroke((u + .085, .44 + up), (u + step / 2, .36), (u + step - .085, .48 - up))
    teeth = int(length / .12)
    w = length / teeth / 2
    for u in (np.arange(teeth) + .5 - teeth / 2) * w * 2:
        shape([(u - w, -.12), (u + w, -.12), (u, -.04)])
        shape([(u + w, .74), (u - w, .74), (u, .66)])
    with pen.at(x, 0, z, yaw=yaw):
        pen.add(np.c_[np.array(corners) + [0, y], np.full(len(corners), FLUSH)], np.tile([0, 0, 1], (len(corners), 1)), tris, colour)


def inlay(pen, x0, z0, x1, z1, name, y=.004, wide=.2):
    """The same friezes laid into a floor, round a field."""
    for x, z, yaw, length in (((x0 + x1) / 2, z0, 0, x1 - x0), ((x0 + x1) / 2, z1, 180, x1 - x0), (x0, (z0 + z1) / 2, 90, z1 - z0), (x1, (z0 + z1) / 2, 270, z1 - z0)):
        with pen.at(x, y, z, yaw=yaw), pen.at(tilt=-90):
            lengths(pen, name, length, -wide, wide, 0)
