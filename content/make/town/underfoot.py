"""Paints what lies underfoot: worn lanes with sand along their kerbs, pavements with covered drains, lawns, earth."""
import os
import numpy as np
from PIL import Image, ImageDraw
from scipy.ndimage import gaussian_filter

WIDE, HIGH = 2048, 1024         # the strip picture: 16 m of street, running on without a seam
LONG = 16.0
ROAD, PAINTED, PLAIN, PAVEMENT = (0, 672), (676, 700), (704, 728), (732, 1024)      # rows; a pavement's first one lies at the kerb
YARD = 10.0                     # metres of the square picture of concrete
BIG = 2


def soft(r, h, w, size, wrap=('wrap', 'wrap')):
    """Soft blotches about as large as `size` pixels, 0 in the middle and 1 apart."""
    a = gaussian_filter(r.normal(size=(h, w)), size, mode=wrap)
    return a / a.std()


def blend(a, b, share):
    return a + (np.array(b, float) - a) * np.clip(share, 0, 1)[..., None]


def row(band, share):
    """Where a share of a band lies on the picture, half a row off its borders."""
    return (band[0] + 0.5 + (band[1] - band[0] - 1) * share) / HIGH


class Sheet:
    """Draws in metres on a strip that closes along its length."""

    def __init__(self, picture, metres):
        h, w = picture.shape[:2]
        self.kx, self.ky, self.w = w / LONG * BIG, h / metres * BIG, w * BIG
        self.im = Image.fromarray(np.clip(picture, 0, 255).astype(np.uint8)).resize((w * BIG, h * BIG), Image.BICUBIC)
        self.d = ImageDraw.Draw(self.im)

    def _copies(self, points):
        for turn in (-1, 0, 1):
            yield [(x * self.kx + turn * self.w, y * self.ky) for x, y in points]

    def area(self, points, colour):
        for q in self._copies(points):
            self.d.polygon(q, tuple(int(c) for c in colour))

    def line(self, points, colour, metres):
        for q in self._copies(points):
            self.d.line(q, tuple(int(c) for c in colour), max(1, int(metres * self.ky)), joint='curve')

    def done(self):
        w, h = self.im.size
        return np.asarray(self.im.resize((w // BIG, h // BIG), Image.LANCZOS), float)


def ragged(r, x, y, w, h, step=0.25):
    """A rectangle cut by hand."""
    out = []
    for a, b in (((0, 0), (w, 0)), ((w, 0), (w, h)), ((w, h), (0, h)), ((0, h), (0, 0))):
        n = max(2, int(np.hypot(b[0] - a[0], b[1] - a[1]) / step))
        out += [(x + a[0] + (b[0] - a[0]) * i / n + r.normal(0, 0.02), y + a[1] + (b[1] - a[1]) * i / n + r.normal(0, 0.02)) for i in range(n)]
    return out


def crack(r, x, y, way, length):
    points = [(x, y)]
    for _ in range(int(length / 0.12)):
        way += r.normal(0, 0.35)
        x, y = x + 0.12 * np.cos(way), y + 0.12 * np.sin(way)
        points.append((x, y))
    return points


def litter(sheet, r, count, low, high):
    """Leaves, mostly neem yellow, lie where feet and wheels leave them."""
    for _ in range(count):
        x, y, a, l = r.uniform(0, LONG), r.uniform(low, high), r.uniform(0, np.pi), r.uniform(0.03, 0.06)
        c, s = np.cos(a) * l, np.sin(a) * l
        colour = [(196, 158, 74), (150, 128, 62), (170, 104, 58), (118, 128, 70)][r.integers(4)]
        sheet.area([(x - c, y - s), (x - s * 0.4, y + c * 0.4), (x + c, y + s), (x + s * 0.4, y - c * 0.4)], colour)


def road():
    """Carriageway from kerb to kerb, 6.8 m: bleached asphalt, mended often, with sand blown to its edges."""
    r, h, metres = np.random.default_rng(41), ROAD[1] - ROAD[0], 6.8
    y = (np.arange(h) + 0.5) / h * metres
    a = np.ones((h, WIDE, 3)) * (136, 131, 126)
    a += (soft(r, h, WIDE, 60)[..., None] * 4 + soft(r, h, WIDE, 14)[..., None] * 2.5)
    tracks = sum(np.exp(-((y - t) / 0.33) ** 2) for t in (0.95, 2.35, 4.45, 5.85))     # wheels polish these
    a -= tracks[:, None, None] * np.array((13, 13, 12))
    s = Sheet(a, metres)
    for x, z, w, d, tone in ((1.2, 0.3, 2.6, 1.5, 104), (6.4, 3.5, 1.5, 2.3, 112), (10.1, 0.0, 0.8, 6.8, 108), (12.9, 4.3, 1.9, 1.1, 152), (4.4, 5.2, 2.2, 1.2, 146)):
        shape = ragged(r, x, z, w, d)
        s.area(shape, (tone, tone - 3, tone - 5))
        s.line(shape + shape[:1], (tone - 13,) * 3, 0.03)
    for _ in range(15):
        s.line(crack(r, r.uniform(0, LONG), r.uniform(0.6, 6.2), r.uniform(0, 6.3), r.uniform(0.8, 3.2)), (92, 88, 86), 0.014)
    for x, z in ((3.5, 3.4), (8.8, 1.2), (14.6, 3.1)):        # sealed with tar
        s.line(crack(r, x, z, r.uniform(-0.3, 0.3), 3), (74, 72, 73), 0.05)
    litter(s, r, 90, 0.05, 0.7)
    litter(s, r, 90, metres - 0.7, metres - 0.05)
    litter(s, r, 26, 0.7, metres - 0.7)
    a = s.done()
    a += r.normal(0, 4.5, (h, WIDE, 1)) + soft(r, h, WIDE, 1.2)[..., None] * 3
    edge = np.minimum(y, metres - y)[:, None]
    reach = 0.42 + 0.16 * soft(r, h, WIDE, 70) + 0.05 * soft(r, h, WIDE, 9)
    sand = np.array((200, 172, 134)) + soft(r, h, WIDE, 3)[..., None] * 4
    a = blend(a, sand, 0.86 * np.clip((reach - edge) / 0.4 + 0.12, 0, 1) ** 1.3)
    a *= (1 - 0.22 * np.exp(-edge / 0.07))[..., None]            # the foot of the kerb
    middle = 0.10 * np.exp(-((y - 3.4) / 0.4) ** 2)[:, None] * np.clip(0.6 + soft(r, h, WIDE, 40), 0, 1.4)
    return blend(a, (196, 172, 140), middle)


def pavement():
    """Cement tiles, some of them replaced, and the slabs over the drain along the walls; 2 m from kerb to wall."""
    r, h, metres = np.random.default_rng(42), PAVEMENT[1] - PAVEMENT[0], 2.0
    s = Sheet(np.ones((h, WIDE, 3)) * (150, 134, 112), metres)
    tile, gap = 0.32, 0.012
    columns = int(LONG / tile)
    for j in range(5):
        for i in range(columns):
            x, y = i * tile, 0.02 + j * 0.294
            red = j in (0, 4) or i % 5 == j == 2
            base = np.array((184, 126, 98)) if red else np.array((216, 194, 158))
            if r.random() < 0.05:
                base = np.array((186, 180, 168))
            c = base * r.uniform(0.93, 1.05)
            s.area([(x + gap, y + gap), (x + tile - gap, y + gap), (x + tile - gap, y + 0.294 - gap), (x + gap, y + 0.294 - gap)], c)
            for k in (1, 2, 3):     # grooves against slipping
                s.line([(x + tile * k / 4, y + 0.02), (x + tile * k / 4, y + 0.27)], c * 0.93, 0.007)
    edge = 1.5
    x = 0.0
    s.area([(0, edge), (LONG, edge), (LONG, metres), (0, metres)], (92, 84, 76))
    for i in range(20):
        w = LONG / 20
        c = np.array((196, 188, 174)) * r.uniform(0.9, 1.05)
        lean = r.normal(0, 0.008, 4)
        s.area([(x + 0.018, edge + 0.03 + lean[0]), (x + w - 0.018, edge + 0.03 + lean[1]), (x + w - 0.018, metres - 0.03 + lean[2]), (x + 0.018, metres - 0.03 + lean[3])], c)
        for q in (0.3, 0.7):
            s.area([(x + w * q - 0.05, 1.72), (x + w * q + 0.05, 1.72), (x + w * q + 0.05, 1.755), (x + w * q - 0.05, 1.755)], (74, 68, 64))
        x += w
    for _ in range(9):
        s.line(crack(r, r.uniform(0, LONG), r.uniform(0.1, 1.4), r.uniform(0, 6.3), r.uniform(0.5, 1.6)), (128, 112, 96), 0.01)
    for _ in range(150):            # weeds in the joints
        x, y = int(r.integers(columns)) * tile, r.choice([0.02, 0.314, 1.49, 1.5, 1.98]) + r.normal(0, 0.01)
        for _ in range(3):
            s.line([(x, y), (x + r.normal(0, 0.04), y + r.normal(0, 0.035))], (118, 142, 74), 0.012)
    litter(s, r, 60, 0.0, 2.0)
    a = s.done()
    a += soft(r, h, WIDE, 50)[..., None] * 4 + soft(r, h, WIDE, 8)[..., None] * 3 + r.normal(0, 2.5, (h, WIDE, 1))
    y = ((np.arange(h) + 0.5) / h * metres)[:, None]
    dust = 0.35 * np.clip(0.2 + 0.5 * soft(r, h, WIDE, 34), 0, 1) + 0.3 * np.exp(-(metres - y) / 0.08)
    return blend(a, (206, 178, 138), dust)


def kerb(painted):
    """Stones of 0.8 m, limewashed black and white by turns where the town keeps them up."""
    r, h = np.random.default_rng(44), PAINTED[1] - PAINTED[0]
    a = np.ones((h, WIDE, 3))
    for i in range(20):
        x0, x1 = i * WIDE // 20, (i + 1) * WIDE // 20
        a[:, x0:x1] = ((238, 231, 214) if i % 2 else (62, 60, 62)) if painted else np.array((184, 174, 158)) * r.uniform(0.93, 1.06)
        a[:, x0:x0 + 2] *= 0.7
    a += soft(r, h, WIDE, 5)[..., None] * 5
    worn = np.clip(soft(r, h, WIDE, 2.5) * 0.5 - 0.55, 0, 0.7) + np.linspace(0.4, 0, h)[:, None] ** 1.5
    return blend(a, (176, 158, 132), worn)


def grass(size=1024):
    """Lawn that is walked on: blades, clover, dry tufts and a few flowers; its colour comes from the ground."""
    r = np.random.default_rng(43)
    base = 196 + soft(r, size, size, 22) * 7 + soft(r, size, size, 6) * 5
    thin = soft(r, size, size, 60)[..., None]       # here it is dry, there lush
    im = Image.fromarray(np.clip(base[..., None] * (1, 1, 0.92) + thin * (13, 7, 2), 0, 255).astype(np.uint8))
    d = ImageDraw.Draw(im)

    def everywhere(x, y, draw):
        for ox in (-size, 0, size):
            for oy in (-size, 0, size):
                if -20 < x + ox < size + 20 and -20 < y + oy < size + 20:
                    draw(x + ox, y + oy)
    for _ in range(30000):
        x, y, dx, dy = r.uniform(0, size), r.uniform(0, size), r.normal(0, 4), r.uniform(3, 10)
        dry = float(thin[int(y), int(x), 0])
        v = np.clip(r.uniform(140, 245) + 9 * dry, 0, 255)
        tone = (int(v * np.clip(0.95 + 0.05 * dry, 0.85, 1)), int(v), int(v * r.uniform(0.68, 0.92)))
        everywhere(x, y, lambda a, b: d.line([(a, b), (a + dx, b - dy)], tone))
    for k in range(46):             # clover and small flowers stand together
        cx, cy, pale = r.uniform(0, size), r.uniform(0, size), k % 3 == 0
        for _ in range(int(r.integers(8, 30))):
            x, y, q = cx + r.normal(0, 26), cy + r.normal(0, 26), r.uniform(1.2, 2.6)
            tone = ((255, 255, 236) if pale else (236, 255, 190)) if r.random() < 0.8 else (255, 232, 140)
            everywhere(x % size, y % size, lambda a, b: d.ellipse([a - q, b - q, a + q, b + q], tone))
    return im


class Tile:
    """Draws in metres on a square picture that closes on all sides."""

    def __init__(self, picture, metres):
        self.size, self.metres = picture.shape[0], metres
        self.k = self.size * BIG / metres
        self.im = Image.fromarray(np.clip(picture, 0, 255).astype(np.uint8)).resize((self.size * BIG,) * 2, Image.BICUBIC)
        self.d = ImageDraw.Draw(self.im)

    def _copies(self, points):
        low, high = np.min(points, 0), np.max(points, 0)
        for dx in (-self.metres, 0, self.metres):
            for dy in (-self.metres, 0, self.metres):
                if low[0] + dx < self.metres and high[0] + dx > 0 and low[1] + dy < self.metres and high[1] + dy > 0:
                    yield [((x + dx) * self.k, (y + dy) * self.k) for x, y in points]

    def area(self, points, colour):
        for q in self._copies(points):
            self.d.polygon(q, tuple(int(c) for c in colour))

    def line(self, points, colour, metres):
        for q in self._copies(points):
            self.d.line(q, tuple(int(c) for c in colour), max(1, int(metres * self.k)), joint='curve')

    def done(self):
        return np.asarray(self.im.resize((self.size,) * 2, Image.LANCZOS), float)


def yard(size=1024):
    """Concrete before workshops and pumps: slabs poured one by one, oil where engines stood, weeds in the joints."""
    r, n = np.random.default_rng(45), 4
    slab = YARD / n
    s = Tile(np.ones((size, size, 3)) * (176, 168, 156), YARD)
    for i in range(n):
        for j in range(n):
            tone = np.array((182, 174, 161)) * r.uniform(0.9, 1.06) if r.random() > 0.13 else np.array((150, 146, 142))
            x, y = i * slab, j * slab
            s.area([(x, y), (x + slab, y), (x + slab, y + slab), (x, y + slab)], tone)
            for k in range(14):     # the broom that smoothed it
                v = y + slab * (k + r.uniform(0.1, 0.9)) / 14
                s.line([(x, v), (x + slab, v + r.normal(0, 0.02))], tone * r.uniform(0.965, 1.02), 0.02)
    for x, y, w, d in ((1.1, 6.2, 1.7, 1.1), (7.3, 2.4, 1.2, 1.9)):
        patch = ragged(r, x, y, w, d)
        s.area(patch, (138, 135, 131))
        s.line(patch + patch[:1], (122, 118, 114), 0.03)
    for _ in range(16):
        s.line(crack(r, r.uniform(0, YARD), r.uniform(0, YARD), r.uniform(0, 6.3), r.uniform(0.6, 2.6)), (128, 120, 110), 0.013)
    for i in range(n):
        for a, b in (((i * slab, 0), (i * slab, YARD)), ((0, i * slab), (YARD, i * slab))):
            s.line([a, b], (112, 104, 94), 0.035)
    a = s.done()
    y, x = np.mgrid[0:size, 0:size] / size * YARD
    grain = soft(r, size, size, 7)

    def away(cx, cy):
        dx, dy = np.abs(x - cx), np.abs(y - cy)
        return np.hypot(np.minimum(dx, YARD - dx), np.minimum(dy, YARD - dy))
    for _ in range(15):             # oil, old and fresh
        cx, cy, q = r.uniform(0, YARD), r.uniform(0, YARD), r.uniform(0.12, 0.55)
        a = blend(a, (92, 86, 82), r.uniform(0.25, 0.6) * np.clip(1.25 - away(cx, cy) / q + 0.16 * grain, 0, 1) ** 0.8)
    for cy in (2.2, 3.7):           # everybody turns in here
        sway = cy + 0.35 * np.sin(x / YARD * 2 * np.pi + 0.6)
        a *= (1 - 0.09 * np.exp(-((y - sway) / 0.15) ** 2) * np.clip(0.7 + 0.4 * soft(r, size, size, 30), 0, 1))[..., None]
    sheet = Tile(a, YARD)
    for _ in range(240):            # weeds in the joints
        u, v = r.uniform(0, YARD), int(r.integers(n)) * slab
        px, py = (u, v) if r.random() < 0.5 else (v, u)
        if np.sin(px * 1.9) + np.sin(py * 2.3 + 1) < 0.1:
            continue
        for _ in range(4):
            sheet.line([(px, py), (px + r.normal(0, 0.035), py + r.normal(0, 0.035))], [(112, 138, 68), (140, 148, 80)][r.integers(2)], 0.011)
    for _ in range(70):
        px, py, w, l = r.uniform(0, YARD), r.uniform(0, YARD), r.uniform(0, np.pi), r.uniform(0.03, 0.06)
        c, d = np.cos(w) * l, np.sin(w) * l
        sheet.area([(px - c, py - d), (px - d * 0.4, py + c * 0.4), (px + c, py + d), (px + d * 0.4, py - c * 0.4)], [(196, 158, 74), (150, 128, 62), (170, 104, 58)][r.integers(3)])
    a = sheet.done()
    a += soft(r, size, size, 60)[..., None] * 4 + soft(r, size, size, 12)[..., None] * 2.5 + r.normal(0, 3.5, (size, size, 1))
    return blend(a, (200, 176, 142), 0.3 * np.clip(soft(r, size, size, 45) - 0.5, 0, 1))


def square(size=1024):
    """Bricks laid in a basket weave between bands of stone; a market's day lies on them: petals, straw, peel, paper."""
    r, bands = np.random.default_rng(46), 2
    s = Tile(np.ones((size, size, 3)) * (112, 92, 78), YARD)
    tones = [(186, 118, 92), (176, 106, 84), (198, 134, 104), (168, 112, 96), (204, 150, 116)]
    brick, gap = YARD / 40, 0.012
    for j in range(20):
        for i in range(20):             # pairs of bricks, each turned against its neighbours
            x, y = i * 2 * brick, j * 2 * brick
            worn = 0.93 + 0.09 * np.sin(x * 0.9 + 1) * np.cos(y * 1.2)
            for k in (0, 1):
                a, b, c, d = (x, y + k * brick, x + 2 * brick, y + (k + 1) * brick) if (i + j) % 2 else (x + k * brick, y, x + (k + 1) * brick, y + 2 * brick)
                tone = np.array(tones[r.integers(5)]) * r.uniform(0.9, 1.07) * worn
                s.area([(a + gap, b + gap), (c - gap, b + gap), (c - gap, d - gap), (a + gap, d - gap)], tone)
    for k in range(bands):              # stone bands, with a star where they cross
        at = (k + 0.5) * YARD / bands
        for across in (False, True):
            for i in range(16):
                a, b = i * YARD / 16 + gap, (i + 1) * YARD / 16 - gap
                q = [(a, at - 0.3), (b, at - 0.3), (b, at + 0.3), (a, at + 0.3)]
                s.area([(y, x) for x, y in q] if across else q, np.array((206, 190, 162)) * r.uniform(0.9, 1.05))
    for i in range(bands):
        for j in range(bands):
            x, y = (i + 0.5) * YARD / bands, (j + 0.5) * YARD / bands
            for q, tone in ((0.95, (150, 84, 70)), (0.8, (216, 200, 170)), (0.5, (72, 108, 108))):
                s.area([(x + q * (1 if k % 2 else 0.5) * np.cos(k * np.pi / 8), y + q * (1 if k % 2 else 0.5) * np.sin(k * np.pi / 8)) for k in range(16)], tone)
    for _ in range(420):                # what fell from stalls
        x, y, w = r.uniform(0, YARD), r.uniform(0, YARD), r.uniform(0, 6.3)
        kind = r.random()
        if kind < 0.45:                 # marigold and rose
            q = r.uniform(0.012, 0.028)
            s.area([(x + q * np.cos(w + t), y + q * np.sin(w + t)) for t in (0, 1.6, 3.1, 4.7)], [(238, 150, 40), (240, 176, 60), (202, 70, 76)][r.integers(3)])
        elif kind < 0.85:
            l = r.uniform(0.05, 0.16)
            s.line([(x, y), (x + l * np.cos(w), y + l * np.sin(w))], (206, 178, 112), 0.012)
        else:
            q = r.uniform(0.03, 0.06)
            s.area([(x + q * np.cos(w + t), y + q * 0.6 * np.sin(w + t)) for t in (0, 1.4, 3.0, 4.4)], [(224, 218, 204), (120, 146, 70), (150, 108, 60)][r.integers(3)])
    a = s.done()
    a += soft(r, size, size, 60)[..., None] * 5 + soft(r, size, size, 10)[..., None] * 3 + r.normal(0, 3.5, (size, size, 1))
    a = blend(a, (112, 92, 80), 0.34 * np.clip(soft(r, size, size, 26) - 0.9, 0, 1))        # wet once
    return blend(a, (206, 176, 138), 0.42 * np.clip(0.1 + 0.5 * soft(r, size, size, 40), 0, 1))


def build(folder):
    strip = np.zeros((HIGH, WIDE, 3))
    strip[ROAD[0]:ROAD[1]], strip[PAVEMENT[0]:PAVEMENT[1]] = road(), pavement()
    for rows, picture in ((PAINTED, kerb(True)), (PLAIN, kerb(False))):
        strip[rows[0]:rows[1]] = picture
    for rows in (ROAD, PAINTED, PLAIN):
        strip[rows[1]:rows[1] + 4] = strip[rows[1] - 1]
    Image.fromarray(np.clip(strip, 0, 255).astype(np.uint8)).save(os.path.join(folder, 'ground-street.jpg'), quality=88, subsampling=0)
    Image.fromarray(np.clip(yard(), 0, 255).astype(np.uint8)).save(os.path.join(folder, 'ground-yard.jpg'), quality=86)
    Image.fromarray(np.clip(square(), 0, 255).astype(np.uint8)).save(os.path.join(folder, 'ground-square.jpg'), quality=86)
    grass().save(os.path.join(folder, 'ground-grass.jpg'), quality=84)
