"""What a face shows from near, drawn on its picture: lids, lips, lines of age, stubble, brows. In the millimetres of head.py."""
import numpy as np
from scipy.interpolate import PchipInterpolator
from field import unit
from head import bump, step
from piece import linear, mix


def near(q, points, width):
    """1 on a smooth line through front coordinates, fading to both sides and to its ends."""
    pts = np.asarray(points, float)
    c = PchipInterpolator(np.linspace(0, 1, len(pts)), pts)(np.linspace(0, 1, 25))
    d = np.linalg.norm(q[:, None] - c[None], axis=2)
    i = d.argmin(1)
    return np.exp(-(d[np.arange(len(q)), i] / width) ** 2) * np.sin(np.pi * (i / 24 * 0.92 + 0.04)) ** 0.6


def creased(c, q, ahead, points, width, depth):
    """A fold of the skin: darker in its valley, lighter on the side below it."""
    line = np.asarray(points, float)
    part = (np.abs(q - line.mean(0)) < np.ptp(line, axis=0) / 2 + 4 * width + 3).all(1) & ahead
    low, high = near(q[part], line, width), near(q[part], line - (0.2, 1.6 * width), 1.2 * width)
    c[part] = c[part] * (1 - depth * low[:, None] * (0.8, 1.1, 1.15) + 0.30 * depth * high[:, None])


def look(head, p):
    """Colours of the skin at many places."""
    k, pt, fc = head.face.k, head.paint, head.face
    base, c = linear(pt["skin"]), head.colour(p)
    x, y = np.abs(p[:, 0]), p[:, 1]
    q, ahead = np.c_[x, y], p[:, 2] > 25
    rng = np.random.default_rng(5)
    # lids
    ex, ew, kohl, age = k["eye_x"], k["eye_w"], pt["kohl"], k["age"]
    up, low, crease = fc.lid(x, 1)
    t = (x - ex) / ew
    on = step((1.12 + 0.10 * kohl - np.abs(t)) / 0.16) * ahead
    c = mix(c, base * (0.60, 0.40, 0.36), on * (0.42 + 0.2 * kohl) * step((crease - y) / 2.5) * step((y - up + 4) / 4))
    c = mix(c, base * (0.42, 0.26, 0.22), on * 0.55 * np.exp(-((y - crease) / 0.9) ** 2))
    ink = linear("1a0e0a")
    c = mix(c, ink, on * (0.62 + 0.36 * kohl) * np.exp(-(np.maximum(y - up, 0) / (0.9 + 0.7 * kohl + 0.5 * step(t))) ** 2) * step((y - up + 4) / 3))
    c = mix(c, base * (0.46, 0.26, 0.22), on * (0.40 + 0.4 * kohl) * np.exp(-(np.maximum(low - y, 0) / 0.8) ** 2) * step((low - y + 3) / 3))
    # lips
    line, (top, deep) = fc.line(x), fc.lip(x)
    mw = k["mouth_w"]
    lips = linear(pt["lips"]) if pt["lips"] else base * (0.92, 0.58, 0.54)
    here = ahead * step((mw + 0.6 - x) / 1.6)
    above, below = (y - line) / (top + 0.5), (line - y) / (deep + 0.5)
    soft = 0.16 if pt["lips"] else 0.34
    a = here * np.where(above > 0, step((1 - above) / soft), step((1 - below) / soft)) * (0.92 if pt["lips"] else 0.78)
    tone = np.where(above > 0, 0.80 + 0.10 * above, 0.92 + 0.42 * np.exp(-((below - 0.42) / 0.26) ** 2) * np.exp(-(x / (0.55 * mw)) ** 2))
    c = mix(c, lips * tone[:, None], a)
    c = mix(c, lips * 0.22, here * 0.85 * np.exp(-((y - line) / 0.75) ** 2))
    c = mix(c, base * (0.50, 0.32, 0.28), 0.5 * ahead * bump(np.c_[x, y], (mw + 1.2, k["mouth_y"] + k["mouth_curve"]), (2.2, 1.8), 1.0))
    # the nose: its wings and the holes below them
    ny, ns, nw = k["nose_y"], k["nose_size"], k["nose_w"]
    wing = 15.2 * nw * ns
    c = mix(c, base * (0.45, 0.27, 0.23), ahead * 0.55 * near(q, [(wing - 2.5, ny + 8 * ns), (wing + 0.6, ny + 3), (wing - 1.5, ny - 3.0 * ns)], 1.1))
    c = mix(c, base * (0.20, 0.10, 0.09), ahead * 0.8 * bump(q, (5.8 * nw * ns, ny - 2.8 * ns), (3.0 * ns, 1.25 * ns), 1.0))
    # lines of age
    my = k["mouth_y"]
    if age > 0.1:
        creased(c, q, ahead, [(16.5 * nw, ny + 4), (25, ny - 5), (mw + 8, my + 10), (mw + 9, my)], 1.3 + 0.7 * age, 0.42 * age)
        creased(c, q, ahead, [(ex - 13, k["eye_y"] - k["eye_low"] - 3.5), (ex, k["eye_y"] - k["eye_low"] - 7), (ex + 13, k["eye_y"] - k["eye_low"] - 4)], 1.2 + 0.5 * age, 0.34 * age)
        for i, (r, s) in enumerate(((7, 11), (1.5, 2.5), (-4, -7.5))):
            creased(c, q, ahead, [(ex + ew + 3, k["eye_y"] + r), (ex + ew + 8, k["eye_y"] + (r + s) / 2 + 0.6), (ex + ew + 13, k["eye_y"] + s)], 0.9, 0.40 * age)
        for i in range(int(round(3.4 * age))):
            h = k["eye_y"] + k["brow_y"] + 15 + 9.5 * i
            creased(c, q, ahead, [(-6, h + 0.5), (10, h), (24 + 3 * i, h + 2.2), (40, h - 1.5)], 1.0 + 0.3 * age, 0.30 * age)
        creased(c, q, ahead, [(7, k["eye_y"] + 12), (5.5, k["eye_y"] + 20), (6.5, k["eye_y"] + 27)], 1.0, 0.30 * age)
        if age > 0.6:
            creased(c, q, ahead, [(mw + 3, my - 2), (mw + 5, my - 10), (mw + 3, my - 20)], 1.6, 0.26 * age)
            for s in rng.uniform((30, 40), (72, 150), (9, 2)):
                c = mix(c, base * (0.60, 0.44, 0.36), ahead * bump(q, s, rng.uniform(1.0, 2.2, 2), 0.35))
    # stubble, and the life of any skin
    if pt["shadow"]:
        c = c * (1 - 0.9 * (pt["shadow"] * head.beard_area(p) * rng.uniform(0, 1, len(p)) ** 2))[:, None]
    if hasattr(head, "hairline"):                            # hair begins softly
        inside = head.hairline(p)
        c = mix(c, head.hair_colour * 0.8 + base * 0.12, 0.85 * step((inside + 3.5) / 7))
    return c * (1 + 0.022 * rng.normal(size=len(p)))[:, None]


def strokes(head, rng):
    """Hairs as lists of (points on the skin, width) with their colour and how strong they are."""
    k, pt, fc = head.face.k, head.paint, head.face
    hair, base = linear(pt["brow"] or pt["hair"]), linear(pt["skin"])
    ground = lambda xy: fc.front(xy, field=fc.joined)
    n = int(70 + 9 * k["brow_thick"])
    t, v = rng.uniform(0, 1, n) ** 0.9, rng.uniform(-0.5, 0.5, n)
    x, y, h = brow_line(k, t)
    lean = np.radians(56 - 46 * np.clip(t * 1.7, 0, 1) - 26 * np.clip(t - 0.65, 0, 1) * 2 + rng.normal(size=n) * 7 - 34 * np.clip(v, 0, 1))
    long_ = (4.2 + 0.42 * k["brow_thick"]) * (1 - 0.35 * t) * rng.uniform(0.8, 1.15, n)
    s = np.linspace(0, 1, 4)
    bend = lean[:, None] - 0.5 * s
    start = np.c_[x, y + v * h * 0.80 - (0.18 + 0.30 * (1 - t) ** 3) * h]
    pts = start[:, None] + np.stack([np.cos(bend), np.sin(bend)], -1) * (long_[:, None] * s)[..., None]
    at = ground(pts.reshape(-1, 2)).reshape(n, 4, 3)
    brow = [(q, 1.05) for q in at]
    soft = []                                               # a shade below them, so that skin doesn't shine through
    u = np.linspace(0.05, 0.93, 24)
    bx, by, bh = brow_line(k, u)
    for i in range(23):
        soft.append((ground(np.c_[bx[i:i + 2], by[i:i + 2]]), 0.62 * bh[i]))
    out = [(soft, mix(hair, base, 0.45), 0.62), (brow, mix(hair, base, 0.10), 0.95)]
    if hasattr(head, "hairline"):                            # the finest hair, before the hairline
        n = 420
        a = rng.uniform(0, 1.3, n) ** 0.9
        w = np.c_[np.sin(a), 0 * a, np.cos(a)]
        y = np.interp(a * 78, head.hairline.line[:, 0], head.hairline.line[:, 1]) + 3
        r = np.full(n, 60.0)
        for _ in range(40):
            r -= np.clip(fc.joined(np.c_[0 * a, y, 0 * a - 2] + w * r[:, None]), -6, 6) * 0.85
        q = np.c_[0 * a, y, 0 * a - 2] + w * r[:, None]
        down = unit(np.c_[0.5 * w[:, 0] + rng.normal(size=n) * 0.35, -np.ones(n), 0 * a])
        long_ = 3 + 7 * rng.uniform(0, 1, n) ** 2.5
        out.append(([(q[i] + np.outer(np.linspace(0, long_[i], 4), down[i]), 0.75) for i in range(n)], mix(head.hair_colour, base, np.array(0.12)), 0.6))
    return out


def brow_line(k, t):
    """Middle and thickness of a brow, from the nose outwards."""
    x = k["eye_x"] - k["eye_w"] * 0.94 + t * 2.0 * k["eye_w"] * k["brow_len"]
    y = k["eye_y"] + k["brow_y"] - 3 + k["brow_arch"] * np.sin(np.pi * np.minimum(t * 0.80 + 0.02, 1)) ** 1.2 - 2.6 * np.clip(t - 0.70, 0, 1) * 2.4 + k["brow_tilt"] * (t - 0.4)
    h = k["brow_thick"] * (np.clip(0.30 + 4.5 * t, 0, 1) ** 0.8 * (0.80 + 0.20 * np.clip(t / 0.4, 0, 1)) * (1 - t ** 2.8) ** 0.8 + 0.08)
    return x, y, h


HAND = 0.84                                      # how light its picture is between nails and folds
SPAN, BROAD = 0.215, (-0.062, 0.088)             # what a hand's area holds, in the adult's metres: from the wrist on, and ahead


def hand_spot(body, p):
    """Where a place on the back of a hand lies in its area, 0 to 1."""
    wrist, way = body.at("RightHand"), unit(body.at("RightMiddle1") - body.at("RightHand"))
    q = (np.c_[np.abs(p[:, 0]), p[:, 1:]] - wrist) / (body.s * body.hand)
    return np.c_[q @ way / SPAN, (q[:, 2] - BROAD[0]) / (BROAD[1] - BROAD[0])]


def hand(body, age, wide, high):
    """The back of a hand, as shares of the skin's colour: nails, folds over the joints, tendons."""
    x, y = np.meshgrid((np.arange(wide) + 0.5) / wide * SPAN, (np.arange(high) + 0.5) / high * (BROAD[1] - BROAD[0]) + BROAD[0])
    q = np.stack([x, y], -1)
    c = np.full((high, wide, 3), HAND)
    flat = lambda name: hand_spot(body, body.at("Right" + name)[None])[0] * (SPAN, BROAD[1] - BROAD[0]) + (0, BROAD[0])
    for name, size in (("Thumb", 1.2), ("Index", 1.0), ("Middle", 1.03), ("Ring", 0.98), ("Little", 0.85)):
        joint = [flat(name + k) for k in ("1", "2", "3", "Tip")]
        along = unit(joint[3] - joint[2])
        side = np.array((-along[1], along[0]))

        def off(at):
            return (q - at) @ along * 1000 / size, (q - at) @ side * 1000 / size
        if name != "Thumb":                                   # tendons and knuckles
            t = np.clip((q - (0.01, 0)) @ unit(joint[0] - (0.01, 0)) / np.linalg.norm(joint[0] - (0.01, 0)), 0, 1)
            far = np.linalg.norm(q - (0.01, 0) - t[..., None] * (joint[0] - (0.01, 0)), axis=-1) * 1000
            c *= (1 + (0.05 + 0.06 * age) * (np.exp(-(far / 3) ** 2) - 0.8 * np.exp(-((far - 6) / 3) ** 2)) * step(t * 2))[..., None]
            a, b = off(joint[0])
            c *= 1 - 0.16 * np.exp(-(a / 7) ** 2 - (b / 7) ** 2)[..., None] * (0.1, 0.8, 0.9)
        for at, wide_ in ((joint[1], 2.3), (joint[2], 1.6)):
            a, b = off(at)
            for shift in (-wide_, 0, wide_):
                c *= 1 - (0.15 + 0.10 * age) * np.exp(-((a - shift - 0.04 * b * b * np.sign(shift)) / 0.75) ** 2 - (b / 4.6) ** 4)[..., None] * (0.7, 1, 1.05)
        a, b = off(joint[3] - along * 0.0065 * size)
        nail = np.abs(a / 5.6) ** 3 + np.abs(b / 4.4) ** 3
        c = mix(c, np.array((1.0, 0.93, 0.90)), step((1.12 - nail) / 0.35) * 0.9)
        c = mix(c, np.array((1.0, 1.0, 0.98)), step((1.1 - nail) / 0.3) * step((a - 3.6) / 1.0) * 0.8)
        c *= 1 - 0.30 * np.exp(-((nail - 1.25) / 0.28) ** 2)[..., None] * (0.6, 1, 1)
    return np.clip(c, 0, 1)

