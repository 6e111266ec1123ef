"""A sheet of paper to draw on, in centimetres from its upper left corner: smooth outlines, fillings of fine lines, borders."""
from contextlib import contextmanager
from functools import lru_cache
from math import atan2, ceil, cos, hypot, pi, sin

import cairo
import numpy as np
from PIL import Image, ImageDraw, ImageFont

from colours import srgb

FONTS = "/usr/share/fonts/truetype/"
SERIF, SANS = FONTS + "noto/NotoSerifDisplay-Bold.ttf", FONTS + "noto/NotoSans-Bold.ttf"
HINDI = FONTS + "noto/NotoSerifDevanagari-Bold.ttf"


def ring(x, y, r, n=24, ry=None, turn=0.0):
    return [(x + r * cos(2 * pi * i / n + turn), y + (ry or r) * sin(2 * pi * i / n + turn)) for i in range(n)]


class Ink:
    def __init__(self, w, h, size, share=(1, 1)):
        """`size`: pixels of the finished picture, which is drawn twice as fine. What is woven alike to all sides is only drawn
        up to its middle: `share` of its width and height."""
        self.w, self.h, self.size = w, h, size
        self.surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, 2 * size[0], 2 * size[1])
        self.c = cairo.Context(self.surface)
        self.c.scale(2 * size[0] / (w * share[0]), 2 * size[1] / (h * share[1]))
        self.c.set_line_cap(cairo.LINE_CAP_ROUND), self.c.set_line_join(cairo.LINE_JOIN_ROUND)
        self.dice = np.random.default_rng(round(w * 31 + h * 7))

    # --- where ---
    @contextmanager
    def at(self, x=0, y=0, turn=0, size=1.0, flip=False):
        """Turned clockwise by degrees; `size` may be one number or two."""
        self.c.save()
        self.c.translate(x, y), self.c.rotate(turn * pi / 180)
        sx, sy = size if isinstance(size, tuple) else (size, size)
        self.c.scale(-sx if flip else sx, sy)
        yield self
        self.c.restore()

    @contextmanager
    def inside(self, points, smooth=True):
        self.c.save()
        self.trace(points, True, smooth)
        self.c.clip()
        yield self
        self.c.restore()

    # --- lines ---
    def colour(self, colour, alpha=1.0): self.c.set_source_rgba(*srgb(colour), alpha)

    def trace(self, points, closed=False, smooth=True):
        p = np.asarray(points, float)
        n = len(p)
        self.c.new_path(), self.c.move_to(*p[0])
        for i in range(n if closed else n - 1):
            a, b = p[i], p[(i + 1) % n]
            if smooth:
                before = p[i - 1] if closed or i else a
                after = p[(i + 2) % n] if closed or i + 2 < n else b
                self.c.curve_to(*(a + (b - before) / 6), *(b - (after - a) / 6), *b)
            else:
                self.c.line_to(*b)
        if closed: self.c.close_path()

    def shape(self, points, fill=None, line=None, width=.15, smooth=True, alpha=1.0):
        self.trace(points, True, smooth)
        if fill is not None: self.colour(fill, alpha), self.c.fill_preserve()
        if line is not None: self.colour(line), self.c.set_line_width(width), self.c.stroke_preserve()
        self.c.new_path()

    def line(self, points, colour, width=.15, smooth=True, alpha=1.0):
        self.trace(points, False, smooth)
        self.colour(colour, alpha), self.c.set_line_width(width), self.c.stroke()

    def dot(self, x, y, r, colour, alpha=1.0):
        self.c.new_path(), self.c.arc(x, y, r, 0, 2 * pi), self.colour(colour, alpha), self.c.fill()

    def circle(self, x, y, r, fill=None, line=None, width=.15):
        self.c.new_path(), self.c.arc(x, y, r, 0, 2 * pi)
        if fill is not None: self.colour(fill), self.c.fill_preserve()
        if line is not None: self.colour(line), self.c.set_line_width(width), self.c.stroke_preserve()
        self.c.new_path()

    def box(self, x, y, w, h, fill=None, line=None, width=.15): self.shape([(x, y), (x + w, y), (x + w, y + h), (x, y + h)], fill, line, width, False)

    def fade(self, x, y, w, h, *colours):
        """From above to below."""
        g = cairo.LinearGradient(0, y, 0, y + h)
        for i, c in enumerate(colours): g.add_color_stop_rgb(i / (len(colours) - 1), *srgb(c))
        self.c.new_path(), self.c.rectangle(x, y, w, h), self.c.set_source(g), self.c.fill()

    def words(self, text, x, y, size, colour, font=SANS, turn=0, align=.5, width=None):
        """`size`: the height of the letters' body in centimetres, y: their middle; width squeezes or stretches."""
        mask, (w, h) = lettering(text, font)
        k = size / 100
        with self.at(x, y, turn, (width / w if width else k, k)):
            self.colour(colour), self.c.mask_surface(mask, -w * align, -h / 2)

    # --- fillings ---
    def hatch(self, points, colour, gap=.3, width=.07, turn=45, smooth=True):
        p = np.asarray(points)
        m, r = (p.min(0) + p.max(0)) / 2, hypot(*np.ptp(p, axis=0)) / 2
        with self.inside(points, smooth), self.at(*m, turn):
            self.c.new_path()
            for i in range(-int(r / gap) - 1, int(r / gap) + 2): self.c.move_to(-r, i * gap), self.c.line_to(r, i * gap)
            self.colour(colour), self.c.set_line_width(width), self.c.stroke()

    def seeds(self, points, colour, gap=.5, r=.08, smooth=True, turn=0, long=1.0):
        """Dots or dashes in staggered rows."""
        p = np.asarray(points)
        m, far = (p.min(0) + p.max(0)) / 2, hypot(*np.ptp(p, axis=0)) / 2
        n = int(far / gap) + 1
        with self.inside(points, smooth), self.at(*m, turn):
            for j in range(-n, n + 1):
                for i in range(-n, n + 1):
                    x = (i + .5 * (j % 2)) * gap * max(long, 1)
                    if long > 1.0: self.line([(x - r * long, j * gap), (x + r * long, j * gap)], colour, r * 1.2, False)
                    else: self.dot(x, j * gap, r, colour)

    def scales(self, points, colour, gap=.8, width=.08, turn=0, fills=None, smooth=True):
        p = np.asarray(points)
        m, far = (p.min(0) + p.max(0)) / 2, hypot(*np.ptp(p, axis=0)) / 2
        n = int(far / gap) + 2
        with self.inside(points, smooth), self.at(*m, turn):
            for i in range(n, -n - 1, -1):
                for j in range(-n, n + 1):
                    self.circle(i * gap * .62, (j + .5 * (i % 2)) * gap, gap * .52, fills and fills[(i + j) % len(fills)], colour, width)

    # --- along lines and edges ---
    def steps(self, points, gap, closed=False):
        """x, y, turn at even distances along a line."""
        p = np.asarray(list(points) + ([points[0]] if closed else []), float)
        d = np.r_[0, np.cumsum(np.hypot(*np.diff(p, axis=0).T))]
        n = max(round(d[-1] / gap), 1)
        for t in (np.arange(n) + .5) * d[-1] / n:
            i = min(np.searchsorted(d, t, "right") - 1, len(p) - 2)
            a, b = p[i], p[i + 1]
            yield (*(a + (b - a) * (t - d[i]) / max(d[i + 1] - d[i], 1e-9)), atan2(b[1] - a[1], b[0] - a[0]) * 180 / pi)

    def border(self, width, draw, gap, ground=None, line=None, edge=0.0, thick=.12):
        """A band along the edges; draw(i) fills a place of `gap` by `width`, its foot towards the edge."""
        w, h, m = self.w - 2 * edge, self.h - 2 * edge, width / 2
        if ground is not None:
            for x, y, a, b in ((edge, edge, w, width), (edge, edge + h - width, w, width), (edge, edge, width, h), (edge + w - width, edge, width, h)): self.box(x, y, a, b, ground)
        for x0, y0, turn, long in ((edge, edge + m, 180, w), (edge + w - m, edge, 270, h), (edge + w, edge + h - m, 0, w), (edge + m, edge + h, 90, h)):
            inner = long - 2 * width
            n = max(round(inner / gap), 1)
            for i in range(n):
                t = width + inner * (i + .5) / n
                x, y = {180: (x0 + t, y0), 270: (x0, y0 + t), 0: (x0 - t, y0), 90: (x0, y0 - t)}[turn]
                with self.at(x, y, turn, (inner / n / gap, 1)): draw(i)
        for x in (edge + m, edge + w - m):
            for y in (edge + m, edge + h - m):
                with self.at(x, y): draw(-1)
        if line is not None:
            for e in (edge, edge + width): self.box(e, e, self.w - 2 * e, self.h - 2 * e, None, line, thick)

    # --- finished ---
    def picture(self, grain=.03):
        """As an image, on paper that one can feel."""
        a = np.ndarray((2 * self.size[1], 2 * self.size[0], 4), np.uint8, self.surface.get_data())[..., 2::-1]
        im = np.asarray(Image.fromarray(np.ascontiguousarray(a)).resize(self.size, Image.LANCZOS), float)
        rng = np.random.default_rng(5)
        rough = rng.normal(size=im.shape[:2])
        rough = rough + np.roll(rough, 1, 0) + np.roll(rough, 1, 1) + np.roll(rough, (1, 1), (0, 1))
        return Image.fromarray(np.clip(im * (1 + grain * rough[..., None] / 4), 0, 255).astype(np.uint8))


@lru_cache(None)
def lettering(text, font):
    """A mask of a hundred pixels height, and its size."""
    f = ImageFont.truetype(font, 72)
    w = ceil(f.getlength(text)) + 8
    im = Image.new("L", (w, 100))
    ImageDraw.Draw(im).text((4, 50), text, 255, f, "lm")
    stride = cairo.ImageSurface.format_stride_for_width(cairo.FORMAT_A8, w)
    data = np.zeros((100, stride), np.uint8)
    data[:, :w] = np.asarray(im)
    return cairo.ImageSurface.create_for_data(data, cairo.FORMAT_A8, w, 100, stride), (w, 100)
