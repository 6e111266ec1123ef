"""Draws what particles, ropes, tyre marks and the light of headlamps wear, into content/particles and content/Lighting.

Most pictures are reliefs: red and green say which way a part leans to the right and upwards, blue how far it faces the
viewer, as in normal maps. The game lights them by the hour, so one smoke serves for noon, dusk and a lamp."""
import json
import os

import numpy as np
from PIL import Image
from scipy import ndimage

HERE = os.path.dirname(os.path.abspath(__file__))
OUT = os.path.join(HERE, "..", "..")
SIZE, FINE = 256, 4                                # pixels of a picture; it is drawn so many times finer


def plane(cells):
    """x and y of a cell from -1 to 1, y upwards."""
    n = SIZE * FINE // cells
    line = (np.arange(n) + 0.5) / n * 2 - 1
    return np.meshgrid(line, -line)


def clouds(shape, rough, rng, octaves=5):
    """Soft noise around 0, about -1 to 1; its largest hills are `rough` pixels wide."""
    total = np.zeros(shape)
    for octave in range(octaves):
        layer = ndimage.gaussian_filter(rng.standard_normal(shape), rough / 2 ** octave, mode="wrap")
        total += layer / layer.std() * 0.55 ** octave
    return total / np.abs(total).max()


def smooth(low, high, value):
    t = np.clip((value - low) / (high - low), 0, 1)
    return t * t * (3 - 2 * t)


def leaning(height, steep):
    """Which way a landscape faces."""
    n = height.shape[0]
    down, right = np.gradient(height * steep * n / 2)
    length = np.sqrt(right ** 2 + down ** 2 + 1)
    return -right / length, down / length, 1 / length


def finished(x, y, z, alpha):
    return np.dstack([x * 0.5 + 0.5, y * 0.5 + 0.5, z * 0.5 + 0.5, alpha])


def smoke(rng, cell):
    """Billows: many balls that hide each other, the outer ones thin."""
    x, y = plane(2)
    height = np.full(x.shape, -1.0)
    for _ in range(150):
        far, angle = 0.7 * rng.random() ** 0.6, rng.random() * 2 * np.pi
        radius = (0.34 - 0.3 * far) * (0.6 + 0.8 * rng.random())
        cx, cy, cz = far * np.cos(angle), far * np.sin(angle), 0.45 * (1 - far) * rng.random()
        square = radius ** 2 - (x - cx) ** 2 - (y - cy) ** 2
        height = np.maximum(height, np.where(square > 0, cz + np.sqrt(np.maximum(square, 0)), -1))
    body = ndimage.gaussian_filter((height > -1).astype(float), 52)
    height = ndimage.gaussian_filter(np.maximum(height, 0), 8)
    wisps = clouds(x.shape, 75, rng)
    height += 0.05 * wisps
    nx, ny, nz = leaning(height, 0.75)
    round_off = np.sqrt(np.maximum(1 - x * x - y * y, 0))
    nx, ny = 0.75 * nx + 0.45 * x, 0.75 * ny + 0.45 * y          # the whole puff is a ball besides
    length = np.sqrt(nx ** 2 + ny ** 2 + nz ** 2)
    alpha = smooth(0.2, 1.08, body + 0.4 * wisps) * smooth(0.3, 0.8, round_off) * 0.9    # many lie over each other: no edge may show
    return finished(nx / length, ny / length, nz / length, alpha)


def dust(rng, cell):
    """Thinner than smoke, torn by the wind, with grains in it."""
    x, y = plane(2)
    far = np.sqrt(x * x + y * y)
    wide, fine = clouds(x.shape, 70, rng), clouds(x.shape, 22, rng)
    thick = np.clip(1 - far * (1 + 0.35 * wide), 0, 1) ** 0.95
    height = thick * 0.5 + 0.12 * wide + 0.035 * fine
    nx, ny, nz = leaning(ndimage.gaussian_filter(height, 5), 0.6)
    alpha = smooth(0.03, 0.85, thick * (1 + 0.55 * wide + 0.3 * fine)) * smooth(1, 0.72, far)
    grains = ndimage.gaussian_filter((rng.random(x.shape) > 0.9993).astype(float), 2.2)
    alpha += grains / grains.max() * 0.5 * smooth(0.85, 0.3, far) * thick
    return finished(nx, ny, nz, np.clip(alpha * 0.8, 0, 1))


def spark(rng, cell):
    """A white-hot grain in its glow. Stretched, it becomes a streak with thin ends."""
    x, y = plane(1)
    far = np.sqrt(x * x + y * y)
    core, glow = np.exp(-(far / 0.13) ** 2), 0.42 * np.exp(-(far / 0.3) ** 1.5)
    alpha = np.clip(core + glow, 0, 1) * smooth(1, 0.6, far)
    hot = np.exp(-(far / 0.34) ** 2) * 2 - 1
    return finished(x * 0, x * 0, hot, alpha)


def star(rng, cell):
    """A burning grain far up in the sky: its colour is what one sees, around a small white heart."""
    x, y = plane(1)
    far = np.sqrt(x * x + y * y)
    alpha = 0.85 * np.exp(-(far / 0.19) ** 2) + 0.5 * np.exp(-(far / 0.36) ** 1.4)
    hot = np.exp(-(far / 0.15) ** 2) * 2 - 1
    return finished(x * 0, x * 0, hot, np.clip(alpha, 0, 1) * smooth(1, 0.6, far))


def bloom(rng, cell):
    """A whole burst far away: rays with hot ends, the longest ones towards the viewer's sides."""
    x, y = plane(1)
    far, turn = np.sqrt(x * x + y * y), np.arctan2(x, y)
    alpha = np.zeros(x.shape)
    for k in range(64):
        angle, long = (k + 0.7 * rng.random()) * 2 * np.pi / 64, 0.93 * np.sin(np.pi / 2 * rng.random() ** 0.45)
        off = np.abs((turn - angle + np.pi) % (2 * np.pi) - np.pi) * far
        ray = np.exp(-(off / 0.009) ** 2) * smooth(0, long, far) ** 1.5 * (far < long)
        head = np.exp(-(off ** 2 + (far - long) ** 2) / 0.015 ** 2)
        alpha = np.maximum(alpha, 0.75 * ray + head)
    return finished(x * 0, x * 0, np.full(x.shape, 0.4), np.clip(alpha, 0, 1) * smooth(1, 0.96, far))


def drop(rng, cell):
    """A round one, a long one, two that part, and one with its splashes."""
    x, y = plane(2)
    kinds = [[(0, 0, 0.62, 0.62)], [(0, -0.18, 0.42, 0.5), (0, 0.25, 0.24, 0.5), (0, 0.6, 0.1, 0.2)],
             [(-0.2, -0.25, 0.48, 0.44), (0.36, 0.42, 0.28, 0.28)],
             [(0, 0, 0.42, 0.4), (0.6, 0.2, 0.14, 0.14), (-0.5, 0.45, 0.17, 0.17), (-0.2, -0.68, 0.11, 0.12), (0.45, -0.5, 0.08, 0.08)]]
    square = np.zeros(x.shape)
    for cx, cy, wide, high in kinds[cell]:
        square += np.maximum(1.35 - ((x - cx) / wide) ** 2 - ((y - cy) / high) ** 2, 0) ** 2
    height = np.sqrt(np.maximum(np.sqrt(square) - 0.35, 0)) * 0.5
    inside = smooth(0.3, 0.42, np.sqrt(square))
    nx, ny, nz = leaning(ndimage.gaussian_filter(height, 4), 1.5)
    rim = smooth(1.05, 0.45, np.sqrt(square))                     # one sees through the middle of water
    return finished(nx, ny, nz, inside * (0.4 + 0.5 * rim))


def chip(rng, cell):
    """Splinters with a bevelled rim: they glint when they tumble."""
    x, y = plane(2)
    count = int(rng.integers(3, 6))
    angles = (np.arange(count) + 0.75 * rng.random(count)) * 2 * np.pi / count
    radii = 0.5 + 0.42 * rng.random(count)
    points = np.stack([np.cos(angles) * radii, np.sin(angles) * radii], 1)
    points = points[np.argsort(np.arctan2(points[:, 1], points[:, 0]))]
    depth, nx, ny = np.full(x.shape, 9.0), np.zeros(x.shape), np.zeros(x.shape)
    for a, b in zip(points, np.roll(points, -1, 0)):
        side = b - a
        out = np.array([side[1], -side[0]]) / np.hypot(*side)
        inwards = -((x - a[0]) * out[0] + (y - a[1]) * out[1])
        nearer = inwards < depth
        depth = np.where(nearer, inwards, depth)
        nx, ny = np.where(nearer, out[0], nx), np.where(nearer, out[1], ny)
    rim = smooth(0.2, 0.14, depth)
    lean = rng.uniform(-0.35, 0.35, 2)
    nx, ny = nx * rim * 0.8 + lean[0] * (1 - rim), ny * rim * 0.8 + lean[1] * (1 - rim)
    nz = np.sqrt(np.maximum(1 - nx ** 2 - ny ** 2, 0))
    return finished(nx, ny, nz, smooth(0, 0.03, depth) * (0.62 + 0.38 * rim))


def rope(rng, cell):
    """Twisted strands. It repeats along its length, which is up."""
    x, y = plane(1)
    strands = 3
    along = (y * 0.5 + 0.5) * 2 - x * 0.55                        # two turns on a picture
    phase = (along * strands / 1.5) % 1
    bulge = np.sqrt(np.maximum(1 - (phase * 2 - 1) ** 2, 0))
    fibres = clouds(x.shape, 9, rng, 2)
    height = 0.5 * np.sqrt(np.maximum(1 - (x * 0.97) ** 2, 0)) + 0.1 * bulge + 0.006 * fibres
    nx, ny, nz = leaning(ndimage.gaussian_filter(height, 2, mode=("wrap", "nearest")), 1)
    edge = smooth(0, 0.12, 1 - np.abs(x) + 0.04 * fibres)
    return finished(nx, ny, nz * (0.35 + 0.65 * bulge), edge)


def tyre(rng, cell):
    """What rubber leaves: grooves along the way, thin where the road was rough. It repeats upwards."""
    x, y = plane(1)
    grain = clouds(x.shape, 12, rng, 3)
    streaks = ndimage.gaussian_filter1d(clouds(x.shape, 10, rng, 3), 90, axis=0, mode="wrap")
    streaks /= np.abs(streaks).max()
    grooves = 1 - 0.6 * smooth(0.06, 0.03, np.abs(np.abs(x) - 0.3)) - 0.5 * smooth(0.05, 0.02, np.abs(x))
    alpha = grooves * smooth(1, 0.8, np.abs(x) + 0.06 * grain) * np.clip(0.8 + 0.35 * streaks + 0.35 * grain, 0, 1)
    white = np.ones(x.shape)
    return np.dstack([white, white, white, alpha])


def headlamps(rng, cell):
    """What two of them throw on a road: from the bumper, below, to 6 m ahead. Both beams widen and meet."""
    x, y = plane(1)
    far = y * 0.5 + 0.5
    wide = 0.27 + 0.6 * far
    beams = sum(np.exp(-((x - side) / wide) ** 2) for side in (-0.36, 0.36))
    along = smooth(0, 0.16, far) * (1 - smooth(0.2, 1, far)) ** 0.8
    edges = smooth(1, 0.62, np.abs(x))
    white = np.ones(x.shape)
    return np.dstack([white, white, white, np.clip(0.42 * beams * along * edges, 0, 1)])


def glare(rng, cell):
    """A lamp that one looks into: white-hot, and soft around it."""
    x, y = plane(1)
    far = np.sqrt(x * x + y * y)
    alpha = 0.7 * np.exp(-(far / 0.3) ** 2) + 0.42 * np.exp(-(far / 0.5) ** 1.6)
    hot = np.exp(-(far / 0.26) ** 2) * 2 - 1
    return finished(x * 0, x * 0, hot, np.clip(alpha, 0, 1) * smooth(1, 0.5, far))


def mud(rng, cell):
    """Wet clots with ragged rims."""
    x, y = plane(2)
    lumps = [(0, 0, 0.36), *((rng.uniform(-0.38, 0.38), rng.uniform(-0.45, 0.45), rng.uniform(0.16, 0.3)) for _ in range(6)),
             *((rng.uniform(-0.8, 0.8), rng.uniform(-0.8, 0.8), rng.uniform(0.04, 0.09)) for _ in range(5))]    # and what has come off
    square = sum(np.maximum(1 - ((x - cx) ** 2 + (y - cy) ** 2) / (1.5 * r) ** 2, 0) ** 2 for cx, cy, r in lumps)
    square = np.maximum(square - 0.28 + 0.1 * clouds(x.shape, 18, rng, 3), 0)
    height = 0.5 * np.sqrt(np.maximum(square, 0)) + 0.05 * clouds(x.shape, 24, rng, 3)
    nx, ny, nz = leaning(ndimage.gaussian_filter(height, 5), 0.9)
    return finished(nx, ny, nz, smooth(0, 0.1, square))


def footprint(rng, cell):
    """A sole pressed into wet earth, its toes up: the left one above, the right one below."""
    x, y = plane(2)
    x = -x if cell < 2 else x                                      # the picture is laid twice as long as wide
    inwards = 0.1 * np.cos(np.pi * (y + 0.1) / 1.1)                # its waist
    ball, heel = ((x + 0.05) / 0.62) ** 2 + ((y - 0.36) / 0.52) ** 2, ((x - 0.04) / 0.48) ** 2 + ((y + 0.6) / 0.33) ** 2
    waist = ((x - inwards) / 0.36) ** 2 + ((y + 0.2) / 0.5) ** 2
    sole = np.exp(-2.5 * ball) + np.exp(-2.5 * heel) + 0.75 * np.exp(-2.5 * waist)
    ragged = sole + 0.05 * clouds(x.shape, 16, rng, 3)
    pressed, banked = smooth(0.07, 0.2, ragged), smooth(0.02, 0.07, ragged)
    tread = smooth(0.35, 0.65, 0.5 + 0.5 * np.cos(y * 42 + 3 * np.abs(x))) * smooth(0.16, 0.3, ragged)
    height = 0.16 * banked - 0.3 * pressed + 0.05 * tread
    nx, ny, nz = leaning(ndimage.gaussian_filter(height, 4), 1.1)
    return finished(nx, ny, nz, np.clip(0.45 * banked + 0.45 * pressed - 0.12 * tread, 0, 1))


def net(rng, cell):
    """White cords, knotted where they cross: four meshes a row. It repeats to all sides."""
    x, y = plane(1)
    across = [np.abs((a * 2 + 0.5) % 1 - 0.5) for a in (x, y)]     # from the next cord, in meshes
    knots = np.hypot(*across) < 0.085
    near = np.minimum(*across) / 0.045
    twist = 0.5 + 0.5 * np.cos((x + y) * 2 * np.pi * 22)
    tone = np.where(knots, 0.9, (1 - 0.35 * near ** 2) * (0.86 + 0.14 * twist))
    return np.dstack([tone, tone, tone * 0.97, (near < 1) | knots])


def flame(rng, cell):
    """Of a lighter: blue where the gas comes out, then a yellow tongue whose rim is orange. In its own colours."""
    x, y = plane(1)
    up = y * 0.5 + 0.5
    wide = 0.92 * np.maximum(up, 1e-4) ** 0.55 * np.maximum(1 - up, 0) ** 0.85 + 1e-3
    out = np.abs(x) / wide
    body = smooth(1, 0.45, out) * smooth(1, 0.8, up)
    hot = smooth(0.95, 0.25, out) * smooth(0.95, 0.3, up)
    blue = smooth(0.26, 0.06, up)
    mix = lambda cold, warm, root: (cold + (warm - cold) * hot) * (1 - blue) + root * blue
    return np.dstack([mix(1, 1, 0.25), mix(0.42, 0.93, 0.45), mix(0.05, 0.62, 1), body * (1 - 0.45 * blue)])


def bulb(rng, cell):
    """A lamp of glass under its dark cap, and a stretch of the cable that holds it."""
    x, y = plane(2)
    if cell % 2: return finished(x, x * 0, np.sqrt(np.maximum(1 - x * x, 0)), np.ones(x.shape))
    square = np.maximum(1 - (x / 0.78) ** 2 - ((y + 0.16) / 0.82) ** 2, 0)
    cap = (np.abs(x) < 0.3) & (y > 0.5) & (y < 0.98)
    nx, ny, nz = x / 0.78, (y + 0.16) / 0.82, np.sqrt(square)
    return finished(np.where(cap, x, nx), np.where(cap, -0.9, ny), np.where(cap, -0.9, nz), np.clip(np.maximum(smooth(0, 0.04, square) * 0.92, cap), 0, 1))


PICTURES = dict(                                   # how many a row, and what the game is told of them
    dust=(dust, 2, dict(relief=True)),
    smoke=(smoke, 2, dict(relief=True)),
    spark=(spark, 1, dict(relief=True, adds=True, glow=1.7, heat=1)),
    drop=(drop, 2, dict(relief=True, heat=0.9)),
    chip=(chip, 2, dict(relief=True, heat=1)),
    rope=(rope, 1, dict(relief=True)),
    tyre=(tyre, 1, dict(ages=True, nearer=1)),
) | {
    "Lighting/HeadlightPool": (headlamps, 1, dict(adds=True, glow=1, nearer=2)),
    "Lighting/HeadlightLED": (glare, 1, dict(relief=True, adds=True, glow=1.4, heat=0.1)),
    "Offroad/MudDroplets": (mud, 2, dict(relief=True, heat=0.35)),
    "Offroad/MudFootprints": (footprint, 2, dict(relief=True, heat=0.2)),
    "star": (star, 1, dict(relief=True, glow=1.6, heat=0.35)),
    "bloom": (bloom, 1, dict(relief=True, glow=1.8)),
    "particles/net": (net, 1, {}),
    "particles/flame": (flame, 1, dict(glow=1.8)),
    "particles/bulb": (bulb, 2, dict(relief=True, heat=0.6)),
}


def main():
    for number, (name, (draw, cells, film)) in enumerate(PICTURES.items()):
        name = name if "/" in name else "particles/" + name
        os.makedirs(os.path.dirname(os.path.join(OUT, name)), exist_ok=True)
        rng = np.random.default_rng(number + 1)
        rows = [np.hstack([draw(rng, row * cells + column) for column in range(cells)]) for row in range(cells)]
        whole = np.vstack(rows)
        n = whole.shape[0] // FINE
        small = whole.reshape(n, FINE, n, FINE, 4).mean((1, 3))
        pixels = (np.clip(small, 0, 1) * 255 + 0.5).astype(np.uint8)
        pixels[..., :3] = (pixels[..., :3].astype(int) + 1) // 3 * 3    # nobody sees finer steps, and the file is half as large
        Image.fromarray(pixels, "RGBA").save(os.path.join(OUT, name + ".png"), optimize=True)
        with open(os.path.join(OUT, name + ".json"), "w") as f:
            json.dump(dict(picture=name, cells=cells, **film), f, indent=4)
            f.write("\n")


if __name__ == "__main__":
    main()
