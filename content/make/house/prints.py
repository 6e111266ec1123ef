"""Woven, printed and carved patterns: drawn once into one picture, which `textiles` lays over cloth, rugs and panels.

Of what is alike to both sides only the part from the corner (above, left) to the middle is drawn.
White parts take the colour that the piece is drawn with.
"""
import math
import numpy as np
from PIL import Image, ImageDraw
from colours import srgb

SIZE, FINE, GAP = 1024, 4, 4
ALL = {}                     # name -> (width, height, what of both is drawn, how)
WHOLE, HALF, QUARTER = (1, 1), (.5, 1), (.5, .5)


def pattern(w, h, share=WHOLE):
    def take(function):
        ALL[function.__name__] = (w, h, share, function)
        return function
    return take


class Brush:
    """Draws in the pattern's own pixels, four times finer."""

    def __init__(self, w, h, ground="white"):
        self.w, self.h = w, h
        self.image = Image.new("RGB", (w * FINE, h * FINE), self.ink(ground))
        self.draw = ImageDraw.Draw(self.image)

    @staticmethod
    def ink(colour):
        if colour == "white":
            return 255, 255, 255
        return tuple(int(round(c * 255)) for c in srgb(colour))

    def shape(self, points, colour):
        self.draw.polygon([(float(x) * FINE, float(y) * FINE) for x, y in points], fill=self.ink(colour))

    def rect(self, x0, y0, x1, y1, colour):
        if x1 > x0 and y1 > y0:
            self.draw.rectangle([x0 * FINE, y0 * FINE, x1 * FINE - 1, y1 * FINE - 1], fill=self.ink(colour))

    def spot(self, x, y, r, colour):
        self.draw.ellipse([(x - r) * FINE, (y - r) * FINE, (x + r) * FINE, (y + r) * FINE], fill=self.ink(colour))

    def ring(self, x, y, r, width, colour):
        self.draw.ellipse([(x - r) * FINE, (y - r) * FINE, (x + r) * FINE, (y + r) * FINE], outline=self.ink(colour), width=max(int(width * FINE), 1))

    def line(self, points, width, colour):
        self.draw.line([(float(x) * FINE, float(y) * FINE) for x, y in points], fill=self.ink(colour), width=max(int(width * FINE), 1), joint="curve")

    def petals(self, x, y, r, n, colour, inner=.15, width=.5, turn=0.0):
        for k in range(n):
            a = turn + 2 * math.pi * k / n
            d, s = np.array([math.sin(a), math.cos(a)]), np.array([math.cos(a), -math.sin(a)])
            t = np.linspace(0, 1, 9)
            half = np.sin(np.pi * t ** .8) * width * r * math.pi / n
            along = np.array([x, y]) + np.outer(inner * r + t * r * (1 - inner), d)
            self.shape(np.r_[along + np.outer(half, s), (along - np.outer(half, s))[::-1]], colour)

    def flower(self, x, y, r, colour, heart="marigold", n=6, turn=0.0):
        self.petals(x, y, r, n, colour, .1, .85, turn)
        self.spot(x, y, r * .28, heart)

    def leaf(self, x, y, length, angle, colour, fat=.3):
        a = math.radians(angle)
        d, s = np.array([math.cos(a), math.sin(a)]), np.array([-math.sin(a), math.cos(a)])
        t = np.linspace(0, 1, 7)
        half = np.sin(np.pi * t) * fat * length / 2
        along = np.array([x, y]) + np.outer(t * length, d)
        self.shape(np.r_[along + np.outer(half, s), (along - np.outer(half, s))[::-1]], colour)

    def mango(self, x, y, r, colour, heart, turn=0.0, mirror=1):
        """The curled drop of block prints."""
        t = np.linspace(0, 2 * math.pi, 28)
        px = np.sin(t) * (1 + .25 * np.cos(t)) * .62 + .42 * np.clip(np.cos(t), 0, 1) ** 3
        py = -np.cos(t) * .95
        c, s = math.cos(turn), math.sin(turn)
        for k, col in ((1, colour), (.68, heart), (.34, colour)):
            q = np.c_[px * k * mirror, py * k + (1 - k) * .22] * r
            self.shape(np.c_[x + q[:, 0] * c - q[:, 1] * s, y + q[:, 0] * s + q[:, 1] * c], col)

    def bands(self, *widths):
        """Borders from the corner inwards: (width, colour) each; returns how deep they reach."""
        at = 0
        for width, colour in widths:
            self.rect(at, at, self.w, self.h, colour)
            at += width
        return at

    def along(self, at, step, place):
        """Calls place(x, y, turned) along the border at this depth, corner included."""
        place(at, at, None)
        for i in range(1, int(self.w / step) + 2):
            place(at + i * step, at, False)
        for i in range(1, int(self.h / step) + 2):
            place(at, at + i * step, True)

    def done(self, weave=.035):
        """Threads show a little."""
        a = np.asarray(self.image.resize((self.w, self.h), Image.LANCZOS), float)
        if weave:
            rng = np.random.default_rng(self.w * 7 + self.h)
            y, x = np.mgrid[0:self.h, 0:self.w]
            a = a * (1 - weave * ((x + y) % 2) - weave * rng.random((self.h, 1)))[..., None]
        return np.clip(a, 0, 255).astype(np.uint8)


# --- rugs ---
@pattern(320, 248, QUARTER)
def carpet(b):
    """The big one of the living room: a garden with a pond in the middle."""
    deep = b.bands((7, "teal"), (4, "cream"), (3, "maroon"), (34, "maroon"), (3, "marigold"), (7, "cream"), (3, "teal"))
    b.rect(deep, deep, b.w, b.h, "C9573C")

    def blossom(x, y, turned):
        b.flower(x, y, 12, "cream", "marigold", 8)
        b.petals(x, y, 7, 8, "rose", .2, .8)
        if turned is not None:
            for s in (-1, 1):
                u, v = (0, 21 * s) if turned else (21 * s, 0)
                b.leaf(x + u, y + v, 12, 45 if turned else 135, "84CBC5", .4)
                b.leaf(x + u, y + v, 12, 225 if turned else -45, "84CBC5", .4)
                b.spot(x + u, y + v, 2.6, "marigold")
    b.along(30, 42, blossom)
    for x, y in ((deep, deep),):                  # corners of the field
        a = np.linspace(0, math.pi / 2, 15)
        for r, c in ((74, "cream"), (70, "teal"), (46, "cream"), (43, "maroon")):
            r = r + 5 * np.cos(a * 12)
            b.shape(np.r_[[(x, y)], np.c_[x + r * np.cos(a), y + r * np.sin(a)]], c)
        b.flower(x + 17, y + 17, 14, "marigold", "cream", 8)
        for k in (.16, .5, .84):
            b.flower(x + 57 * math.cos(k * math.pi / 2), y + 57 * math.sin(k * math.pi / 2), 7, "cream", "rose")
    rng = np.random.default_rng(4)
    for i in range(9):
        for j in range(7):
            x, y = deep + 20 + i * 32 + 16 * (j % 2), deep + 18 + j * 27
            if math.hypot(x - deep, y - deep) > 88 and math.hypot((x - b.w) / 1.25, y - b.h) > 104:
                c = ("cream", "marigold", "84CBC5")[rng.integers(3)]
                b.flower(x, y, 6.5, c, "maroon", 5, rng.uniform(0, 2))
                b.leaf(x + 5, y + 5, 10, 40, "8A3A36", .4)
                b.leaf(x - 5, y + 5, 10, 140, "8A3A36", .4)
    a = np.linspace(0, 2 * math.pi, 97)
    for r, c in ((102, "cream"), (97, "teal"), (74, "marigold"), (70, "maroon"), (44, "cream"), (40, "teal")):
        wave = r + r * .06 * np.cos(a * 16)
        b.shape(np.c_[b.w + wave * 1.22 * np.cos(a), b.h + wave * np.sin(a)], c)
    for k in range(17):
        t = math.pi + k * math.pi / 16
        b.flower(b.w + 84 * 1.22 * math.cos(t), b.h + 84 * math.sin(t), 7, "cream", "rose", 6)
        b.leaf(b.w + 47 * 1.22 * math.cos(t), b.h + 47 * math.sin(t), 20, math.degrees(t), "rose" if k % 2 else "marigold", .45)
    b.petals(b.w, b.h, 36, 16, "cream", .3, .7)
    b.spot(b.w, b.h, 10, "marigold")


@pattern(104, 208, QUARTER)
def hall_runner(b):
    """Of the ground floor's long carpets."""
    for x, c in ((0, "maroon"), (7, "marigold"), (10, "cream"), (13, "teal"), (29, "cream"), (32, "maroon")):
        b.rect(x, 0, b.w, b.h, c)
    for i in range(9):
        y = i * 26
        b.shape([(21, y - 9), (27, y), (21, y + 9), (15, y)], "cream")
        b.spot(21, y, 2.4, "terracotta")
        b.spot(21, y + 13, 2, "marigold")
    for y, big in ((0, True), (208, False)):
        for r, c in ((62, "marigold"), (57, "terracotta"), (42, "cream"), (38, "teal"), (20, "marigold")):
            r = r if big else r * .78
            b.shape([(b.w, y - r * 1.35), (b.w - r, y), (b.w, y + r * 1.35), (b.w + r, y)], c)
        b.petals(b.w, y, 15 if big else 11, 8, "maroon", .2, .8)
    b.flower(54, 104, 11, "cream", "marigold", 8)
    b.leaf(54, 116, 16, 90, "84CBC5")
    b.leaf(54, 92, 16, -90, "84CBC5")


@pattern(168, 224, QUARTER)
def kilim(b):
    """Stepped stripes in warm wool, from the hills."""
    rows = ((14, "maroon"), (5, "cream"), (22, "forest"), (5, "marigold"), (34, "terracotta"), (5, "cream"), (22, "teal"), (5, "marigold"), (40, "maroon"), (5, "cream"), (28, "mustard"), (5, "maroon"), (40, "forest"))
    y = 0
    for n, (height, colour) in enumerate(rows):
        b.rect(0, y, b.w, y + height, colour)
        if height >= 22:
            step = height
            m, inner = y + height / 2, ("cream", "marigold", "rose", "84CBC5")[n // 2 % 4]
            for i in range(-1, int(b.w / step) + 2):
                x = b.w - i * step
                for k, c in ((.46, inner), (.28, colour), (.13, "cream")):
                    r = height * k
                    b.shape([(x, m - r), (x + r * .5, m - r * .5), (x + r, m), (x + r * .5, m + r * .5), (x, m + r), (x - r * .5, m + r * .5), (x - r, m), (x - r * .5, m - r * .5)], c)
        y += height
    b.rect(0, 0, 6, b.h, "maroon")
    b.rect(6, 0, 9, b.h, "cream")


def dhurrie(strong, deep, accent):
    """Flat woven cotton in two colours and a third for the eye."""
    def draw(b):
        inner = b.bands((6, strong), (4, "FFF3DA"), (23, deep), (4, "FFF3DA"), (8, strong), (3, accent))
        b.rect(inner, inner, b.w, b.h, "F4E9D6")
        b.along(21.5, 22, lambda x, y, t: (b.shape([(x, y - 8), (x + 8, y), (x, y + 8), (x - 8, y)], "FFF3DA"), b.spot(x, y, 2.5, accent)))
        for i in range(5):
            for j in range(7):
                x, y = b.w - i * 30, b.h - j * 36
                if x > inner + 12 and y > inner + 14:
                    for r, c in ((15, strong), (10, "F4E9D6"), (6, accent if (i + j) % 2 else deep)):
                        b.shape([(x, y - r), (x + r * .8, y), (x, y + r), (x - r * .8, y)], c)
                    b.shape([(x + 15, y + 14), (x + 18, y + 18), (x + 15, y + 22), (x + 12, y + 18)], deep)
    return draw


for _name, _colours in dict(blue=("4F86B8", "33508A", "E9A03A"), plum=("9A6FA0", "6E456F", "E2938A"), green=("5B8A64", "35603F", "D6A13C"), red=("C9573C", "8A3A36", "F2B04A")).items():
    ALL["dhurrie_" + _name] = (132, 172, QUARTER, dhurrie(*_colours))


@pattern(72, 72, QUARTER)
def rag(b):
    """Woven from what was left of old saris."""
    rng = np.random.default_rng(12)
    colours = ("rose", "teal", "marigold", "cream", "blue", "brick", "fresh", "plum", "saffron", "sky")
    y = 0
    while y < b.h:
        t = int(rng.integers(2, 6))
        x = 0
        while x < b.w:
            n = int(rng.integers(14, 40))
            b.rect(x, y, x + n, y + t, colours[rng.integers(len(colours))])
            x += n
        y += t


# --- covers and cushions ---
@pattern(200, 200, QUARTER)
def garden_cover(b):
    """Sprigs printed by hand on cotton; the ground takes the colour."""
    b.bands((8, "C05A50"), (4, "white"), (30, "FFF6E4"), (3, "C05A50"), (5, "white"), (3, "8FB08A"))
    b.rect(53, 53, b.w, b.h, "white")

    def mango(x, y, turned):
        b.mango(x, y, 11, "C05A50", "F2B04A", 0 if not turned else -math.pi / 2)
    b.along(27, 25, mango)
    for i in range(8):
        for j in range(8):
            x, y = 70 + i * 24 + 12 * (j % 2), 68 + j * 21
            b.line([(x, y + 8), (x, y - 1)], 1.2, "5F8F59")
            b.leaf(x, y + 7, 7, -25, "6FA069", .5)
            b.leaf(x, y + 7, 7, 205, "6FA069", .5)
            b.flower(x, y - 3, 5, "C8564E" if (i + j) % 2 else "E9953A", "FFF3C8", 5)


@pattern(200, 200, QUARTER)
def resist_cover(b):
    """Dark stars in a lattice, dyed in indigo and madder."""
    b.bands((10, "3A3F74"), (3, "F6E9D0"), (32, "9C3B34"), (3, "F6E9D0"), (8, "3A3F74"), (3, "F6E9D0"))
    b.rect(59, 59, b.w, b.h, "3A4E8A")

    def star(x, y, turned):
        b.spot(x, y, 12, "F6E9D0")
        b.petals(x, y, 11, 8, "3A3F74", .2, .8)
        b.spot(x, y, 3, "E9A03A")
    b.along(29, 27, star)
    for i in range(6):
        for j in range(6):
            x, y = b.w - i * 32, b.h - j * 32
            if x > 70 and y > 70:
                b.spot(x, y, 13, "F6E9D0")
                b.spot(x, y, 11.4, "9C3B34")
                b.petals(x, y, 10, 8, "F6E9D0", .25, .65)
                b.spot(x, y, 2.6, "E9A03A")
            if x > 86 and y > 86:
                b.shape([(x - 16, y - 22), (x - 10, y - 16), (x - 16, y - 10), (x - 22, y - 16)], "F6E9D0")
                b.spot(x - 16, y - 16, 2.4, "9C3B34")


@pattern(200, 200, QUARTER)
def patchwork(b):
    """Patches of many saris, held together by running stitches."""
    rng = np.random.default_rng(5)
    colours = ("rose", "84CBC5", "marigold", "cream", "5F8FBF", "C9573C", "B0C7A2", "mustard", "blush", "CBBBE0")
    for i in range(5):
        for j in range(5):
            x, y = i * 40, j * 40
            c = colours[(i * 3 + j * 7) % len(colours)]
            b.rect(x, y, x + 40, y + 40, c)
            dark, kind = "FFF9EC" if c not in ("cream", "blush") else "C05A50", rng.integers(5)
            if kind == 0:
                for k in range(5):
                    b.rect(x + k * 8, y, x + k * 8 + 2.5, y + 40, dark)
            elif kind == 1:
                for k in range(16):
                    b.spot(x + 5 + k % 4 * 10, y + 5 + k // 4 * 10, 2.2, dark)
            elif kind == 2:
                b.flower(x + 20, y + 20, 15, dark, c, 8)
            elif kind == 3:
                b.mango(x + 19, y + 21, 14, dark, c)
            else:
                b.shape([(x + 20, y + 3), (x + 37, y + 20), (x + 20, y + 37), (x + 3, y + 20)], dark)
                b.shape([(x + 20, y + 11), (x + 29, y + 20), (x + 20, y + 29), (x + 11, y + 20)], c)
    for k in range(1, 25):
        for i in range(0, 200, 7):
            b.rect(i, k * 8, i + 3.5, k * 8 + .8, "FFF9EC")
    b.rect(0, 0, 200, 7, "maroon")
    b.rect(0, 0, 7, 200, "maroon")


@pattern(48, 288, HALF)
def curtain(b):
    """Half a repeat across, the whole length down, heavier towards the hem; takes the colour."""
    for i in range(13):
        y = 14 + i * 19
        x = 0 if i % 2 else 48
        b.petals(x, y, 7, 8, "C4C4C4", .2, .8)
        b.spot(24, y + 9, 1.6, "D2D2D2")
    b.rect(0, 244, 48, 247, "9A9A9A")
    b.rect(0, 250, 48, 278, "B9B9B9")
    for x in (0, 48):
        b.petals(x, 264, 13, 8, "FFFFFF", .2, .8)
        b.spot(x, 264, 4, "9A9A9A")
    b.mango(24, 264, 9, "FFFFFF", "9A9A9A")
    b.rect(0, 281, 48, 284, "9A9A9A")


def vine(ground, leaf, flower, rim):
    """Half a length of painted border for walls."""
    def draw(b):
        b.rect(0, 0, b.w, b.h, rim)
        b.rect(0, 2.5, b.w, b.h - 2.5, "FFF3DA")
        b.rect(0, 4, b.w, b.h - 4, ground)
        t, m = np.linspace(0, 1, 50), b.h / 2
        b.line(np.c_[t * b.w, m + 6 * np.sin(t * 4 * math.pi)], 1.5, leaf)
        for k in range(12):
            u = (k + .5) / 12
            x, y, s = u * b.w, m + 6 * math.sin(u * 4 * math.pi), 1 if k % 2 else -1
            b.leaf(x, y, 9, 60 * s, leaf, .55)
        for k, u in enumerate((.125, .375, .625, .875)):
            b.flower(u * b.w, m + (-3 if k % 2 == 0 else 3), 7, flower, "marigold", 6)
        for x in (0, b.w):
            b.petals(x, m, 11, 10, "FFF3DA", .15, .8)
            b.petals(x, m, 8, 10, flower, .15, .8)
            b.spot(x, m, 2.6, "marigold")
    return draw


for _name, _colours in dict(hall=("8A3A36", "D58C5A", "E2938A", "C9573C"), sage=("4C7A55", "B0C7A2", "F2B04A", "3C6E47"), plum=("6E456F", "CBBBE0", "E2938A", "80507E"),
                            blue=("3A4E8A", "9CC6E2", "F2B04A", "4F92CC"), teal=("2E7F7B", "A5DACF", "F2B04A", "2E8F8B")).items():
    ALL["vine_" + _name] = (132, 32, HALF, vine(*_colours))


def edged(b, ground, piping):
    b.rect(0, 0, b.w, b.h, piping)
    b.rect(4, 4, b.w - 4, b.h - 4, ground)


@pattern(96, 96)
def sun_cushion(b):
    edged(b, "C9573C", "cream")
    b.petals(48, 48, 36, 16, "marigold", .35, .75)
    b.petals(48, 48, 25, 12, "cream", .3, .7)
    b.spot(48, 48, 12, "maroon")
    b.spot(48, 48, 6, "marigold")
    for x, y in ((13, 13), (83, 13), (13, 83), (83, 83)):
        b.flower(x, y, 7, "cream", "teal")


@pattern(96, 96)
def mirror_cushion(b):
    """Little round mirrors, stitched on in every colour."""
    edged(b, "teal", "marigold")
    for i in range(5):
        for j in range(5):
            x, y = 16 + i * 16, 16 + j * 16
            b.petals(x, y, 8, 8, ("rose", "marigold", "cream")[(i + j) % 3], .3, .8)
            b.spot(x, y, 3.4, "F4FBFF")


@pattern(96, 96)
def mango_cushion(b):
    edged(b, "FFF6E4", "maroon")
    for x, y, m in ((30, 33, 1), (66, 33, -1), (30, 68, 1), (66, 68, -1)):
        b.mango(x, y, 17, "maroon", "marigold", 0, m)
    b.flower(48, 50, 7, "teal", "marigold", 8)


@pattern(96, 96)
def elephant_cushion(b):
    """Oskira's grandmother stitched it; the ear is a patch."""
    edged(b, "F8DD86", "teal")
    b.rect(10, 74, 86, 78, "C9573C")
    for i in range(7):
        b.spot(14 + i * 11.3, 84, 2.5, "teal")
        b.spot(14 + i * 11.3, 13, 2.5, "C9573C")
    g = "7C86A6"
    b.draw.ellipse([26 * 4, 30 * 4, 70 * 4, 66 * 4], fill=b.ink(g))
    b.rect(30, 52, 39, 74, g)
    b.rect(56, 52, 65, 74, g)
    b.spot(70, 40, 13, g)
    b.line([(79, 42), (83, 54), (80, 65), (85, 67)], 6, g)
    b.line([(27, 44), (21, 56)], 2, g)
    b.spot(62, 42, 9, "E2938A")
    b.rect(38, 30, 54, 50, "C9573C")
    b.rect(38, 46, 54, 50, "marigold")
    b.flower(46, 38, 5, "cream")
    b.spot(74, 37, 1.6, "2C3654")


@pattern(96, 96)
def seams(b):
    """Stuffed cloth with piping round it; takes any colour."""
    b.rect(0, 0, 96, 96, "B4B4B4")
    b.rect(2, 2, 94, 94, "FFFFFF")
    b.rect(5, 5, 91, 91, "C4C4C4")
    b.rect(6.5, 6.5, 89.5, 89.5, "F1F1F1")


# --- panels ---
@pattern(96, 144)
def panel(b):
    """A door with a raised field, light from above; takes the colour of the wood."""
    b.rect(0, 0, b.w, b.h, "8A8A8A")
    b.rect(2, 2, b.w - 2, b.h - 2, "F0F0F0")
    x0, y0, x1, y1 = 14, 15, b.w - 14, b.h - 15
    b.rect(x0, y0, x1, y1, "FFFFFF")
    b.shape([(x0, y0), (x1, y0), (x1 - 5, y0 + 5), (x0 + 5, y0 + 5)], "7E7E7E")
    b.shape([(x0, y0), (x0 + 5, y0 + 5), (x0 + 5, y1 - 5), (x0, y1)], "9A9A9A")
    b.shape([(x1, y0), (x1 - 5, y0 + 5), (x1 - 5, y1 - 5), (x1, y1)], "D8D8D8")
    b.rect(x0 + 5, y0 + 5, x1 - 5, y1 - 5, "E6E6E6")
    b.rect(x0 + 11, y0 + 11, x1 - 11, y1 - 11, "FFFFFF")
    b.rect(x0 + 12.5, y0 + 12.5, x1 - 11, y1 - 11, "EFEFEF")


@pattern(160, 80, HALF)
def carving(b):
    """Half of a carved board: a lotus in the middle, creepers to the sides."""
    b.rect(0, 0, b.w, b.h, "9A9A9A")
    b.rect(3, 3, b.w, b.h - 3, "FFFFFF")
    b.rect(8, 8, b.w, b.h - 8, "8C8C8C")
    t = np.linspace(0, 1, 40)
    for shift, c in ((1.5, "5E5E5E"), (0, "FFFFFF")):
        b.line(np.c_[12 + t * 112, 40 + shift + 17 * np.sin(t * 4 * math.pi)], 4, c)
        for k in range(8):
            u = (k + .5) / 8
            x, y = 12 + u * 112, 40 + 17 * math.sin(u * 4 * math.pi)
            s = 1 if k % 4 < 2 else -1
            b.leaf(x, y + shift, 17, 70 * -s, c, .55)
            b.leaf(x, y + shift, 14, 110 * s, c, .5)
        for k in (1, 3, 5, 7):
            x = 12 + k / 8 * 112
            b.petals(x, 40 - 17 * (1 if k % 4 == 3 else -1) * -.35 + shift, 10, 8, c, .2, .8)
    b.petals(b.w, 41.5, 35, 16, "5E5E5E", .3, .8)
    b.petals(b.w, 40, 34, 16, "FFFFFF", .3, .75)
    b.spot(b.w, 40, 13, "7A7A7A")
    b.petals(b.w, 40, 12, 8, "FFFFFF", .2, .8)


@pattern(96, 96)
def wickerwork(b):
    """Of seats and their backs; takes the colour."""
    b.rect(0, 0, 96, 96, "6E5A44")
    for i in range(9):
        for k in (0, 3.2):
            b.rect(i * 12 + k, 0, i * 12 + k + 2.2, 96, "F2EADB")
            b.rect(0, i * 12 + k, 96, i * 12 + k + 2.2, "FFFFFF")
    for i in range(-9, 18):
        b.line([(i * 12 - 4, -2), (i * 12 + 98, 100)], 1.8, "E8DFCC")
        b.line([(i * 12 + 98 - 4, -2), (i * 12 - 6, 100)], 1.8, "DDD2BC")


# --- what lies about ---
@pattern(120, 156)
def newspaper(b):
    b.rect(0, 0, b.w, b.h, "EFE9DA")
    b.rect(8, 7, 112, 19, "383A42")
    b.rect(26, 10, 94, 16, "EFE9DA")
    b.rect(8, 22, 112, 23, "636872")
    b.rect(8, 27, 112, 32, "4A4C55")
    b.rect(8, 35, 88, 40, "4A4C55")
    b.rect(8, 46, 66, 84, "B2DCE8")
    b.shape([(8, 84), (8, 70), (24, 58), (38, 72), (52, 60), (66, 74), (66, 84)], "5F8F6A")
    b.spot(52, 55, 5, "F7A823")
    rng = np.random.default_rng(2)
    for column, top in ((8, 90), (43, 90), (78, 46)):
        for k in range(int((150 - top) / 4)):
            b.rect(column, top + k * 4, column + 31 - (rng.random() < .25) * rng.uniform(6, 20), top + k * 4 + 1.7, "8D8B88")
    b.rect(78, 112, 112, 150, "C9573C")
    b.spot(95, 131, 12, "F8DD86")


@pattern(232, 232)
def rangoli(b):
    """Begun this morning: the dots are all there, the colour has come half round."""
    b.rect(0, 0, 232, 232, "F2E7D6")
    m = 116
    chalk, sketch = "FFFFFF", "C58A6C"
    fill = [("rose", 100, 16, .52, .55), ("marigold", 84, 16, .45, .62), ("teal", 64, 8, .3, .8), ("maroon", 44, 8, .2, .75)]
    whole = Brush(232, 232, "F2E7D6")
    whole.ring(m, m, 110, 2, sketch)
    whole.spot(m, m, 104, "8A3A36")
    for colour, r, n, inner, width in fill:
        whole.petals(m, m, r + 2, n, chalk, inner, width + .1)
        whole.petals(m, m, r, n, colour, inner, width)
    whole.spot(m, m, 14, chalk)
    whole.spot(m, m, 11, "F7A823")
    b.ring(m, m, 110, 1.8, sketch)
    b.ring(m, m, 104, 1.8, sketch)
    for colour, r, n, inner, width in fill:
        b.petals(m, m, r + 2, n, sketch, inner, width + .1)
        b.petals(m, m, r - 1, n, "F2E7D6", inner, width - .08)
    b.ring(m, m, 13, 2, sketch)
    half = Image.new("L", b.image.size, 0)
    ImageDraw.Draw(half).pieslice([-400, -400, 232 * 4 + 400, 232 * 4 + 400], 95, 325, fill=255)
    b.image.paste(whole.image, (0, 0), half)


@pattern(80, 80)
def spices(b):
    """The lid is off: seven bowls in a round tin."""
    b.rect(0, 0, 80, 80, "CBD0D4")
    b.spot(40, 40, 38, "9AA1A8")
    b.spot(40, 40, 36, "DDE2E5")
    for i, c in enumerate(("C4502E", "E9A51E", "7A4A2B", "B98A4A", "3F3A30", "A9B65A")):
        a = i * math.pi / 3
        x, y = 40 + 23 * math.cos(a), 40 + 23 * math.sin(a)
        b.spot(x, y, 11.2, "8B9299")
        b.spot(x, y, 9.8, c)
        b.spot(x - 2, y - 2, 4, tuple(np.minimum(srgb(c) * 1.18, 1)))
    b.spot(40, 40, 11.2, "8B9299")
    b.spot(40, 40, 9.8, "F4EFE2")


@pattern(144, 96)
def papad(b):
    """Thin rounds drying on an old cotton sari."""
    b.rect(0, 0, 144, 96, "F7F0E2")
    b.rect(0, 0, 144, 8, "C05A50")
    b.rect(0, 10, 144, 12, "E9A03A")
    b.rect(0, 88, 144, 96, "C05A50")
    b.rect(0, 84, 144, 86, "E9A03A")
    rng = np.random.default_rng(3)
    for i in range(6):
        for j in range(3):
            x, y = 15 + i * 23 + rng.uniform(-1.5, 1.5), 25 + j * 23 + rng.uniform(-1.5, 1.5)
            b.spot(x + 1, y + 1, 10.4, "D8CDB6")
            b.spot(x, y, 10, ("F0CF8E", "EBC57F", "F4D89C")[rng.integers(3)])
            for _ in range(9):
                a, r = rng.uniform(0, 6.3), rng.uniform(0, 8)
                b.spot(x + r * math.cos(a), y + r * math.sin(a), .8, "9A6A38")


@pattern(64, 88)
def notebook(b):
    """School things with a label; takes the colour."""
    b.rect(0, 0, 64, 88, "FFFFFF")
    b.rect(0, 0, 7, 88, "9A9A9A")
    b.rect(16, 16, 56, 44, "FFFDF6")
    b.rect(19, 22, 53, 24, "5E6B8A")
    b.rect(19, 30, 53, 31, "A0A0A0")
    b.rect(19, 37, 46, 38, "A0A0A0")


@pattern(192, 132)
def road_map(b):
    """The district, as one gets it from the bus stand."""
    b.rect(0, 0, b.w, b.h, "F3EBD2")
    b.shape([(0, 0), (70, 0), (52, 22), (60, 44), (30, 62), (0, 58)], "C4DDB5")
    b.shape([(192, 132), (118, 132), (128, 104), (160, 92), (192, 96)], "C4DDB5")
    b.shape([(96, 0), (150, 0), (142, 18), (110, 22)], "E7D3A8")
    b.line([(0, 92), (34, 84), (60, 96), (92, 84), (120, 92), (150, 70), (192, 62)], 5, "9CCBE0")
    for points in (((0, 34), (50, 50), (92, 44), (140, 54), (192, 30)), ((60, 0), (64, 50), (84, 92), (80, 132)), ((140, 0), (136, 54), (112, 100), (118, 132)), ((0, 118), (84, 92), (192, 110))):
        b.line(points, 3.4, "C98F3C")
        b.line(points, 2, "F8DD86")
    for x, y, r in ((64, 49, 5), (92, 44, 3), (138, 53, 5), (84, 92, 4), (116, 98, 3), (40, 47, 3), (160, 44, 3)):
        b.spot(x, y, r, "B4563C")
        b.rect(x + r + 2, y - 3, x + r + 18, y - 1, "6E6A62")
    b.rect(8, 112, 50, 124, "FFFDF6")
    b.rect(12, 116, 46, 118, "6E6A62")
    b.ring(172, 116, 9, 1.5, "B4563C")
    b.leaf(172, 116, 9, -90, "B4563C", .5)


def places():
    """Where each pattern lies, tallest first in rows."""
    out, x, y, row = {}, GAP, GAP, 0
    for name, (w, h, *_) in sorted(ALL.items(), key=lambda i: (-i[1][1], i[0])):
        if x + w + GAP > SIZE:
            x, y, row = GAP, y + row + 2 * GAP, 0
        out[name] = (x, y, w, h)
        x, row = x + w + 2 * GAP, max(row, h)
        if y + h + GAP > SIZE:
            raise ValueError("no room for the pattern " + name)
    return out


PLACES = places()


def write(path):
    sheet = np.full((SIZE, SIZE, 3), 200, np.uint8)
    for name, (w, h, _, function) in ALL.items():
        x, y, _, _ = PLACES[name]
        b = Brush(w, h)
        function(b)
        tile = b.done(0 if name in ("panel", "carving", "spices", "newspaper", "notebook") else .035)
        sheet[y - GAP:y + h + GAP, x - GAP:x + w + GAP] = np.pad(tile, ((GAP, GAP), (GAP, GAP), (0, 0)), "edge")
    Image.fromarray(sheet).quantize(256, dither=Image.NONE).save(path, optimize=True)


def uv(name, u, v):
    """From shares of the pattern (0, 0 above left) to the picture."""
    x, y, w, h = PLACES[name]
    return np.stack([(x + .5 + np.asarray(u, float) * (w - 1)) / SIZE, (y + .5 + np.asarray(v, float) * (h - 1)) / SIZE], -1)
