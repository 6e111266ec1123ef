"""Paints the town's one picture sheet: panes, doors, shutters, shop insides, signs, hoardings, far facades, leaves.

Everything is drawn at twice its size and made smaller, so that edges are soft. All names are invented."""
import json
import math
import os
import numpy as np
from PIL import Image, ImageDraw, ImageFilter, ImageFont
import places
from . import underfoot

SIZE, PAD, BIG = 2048, 6, 2
FONTS = '/usr/share/fonts/truetype/noto/'
SIGNS = [  # Latin, Devanagari, board colour, letters, font
    ('Melvara Sweets', 'मेलवारा मिठाई', 'B5382F', 'FFE9A8', 0), ('Zuvela Electricals', 'ज़ुवेला बिजली', '1F5C8C', 'FFFFFF', 1),
    ('Talvina Bangles', 'तलवीना चूड़ी घर', '8E2F6B', 'FFD98A', 2), ('Dorumi Textiles', 'दोरुमी कपड़ा', 'F2B53A', '7A1F1F', 3),
    ('Kelvani Kirana', 'केलवानी किराना', '2E7A4B', 'FFF4C9', 0), ('Brinota Books', 'ब्रिनोता पुस्तक', '27496D', 'FFE08A', 2),
    ('Pirova Paints', 'पिरोवा पेंट', 'F4EBD3', 'C4392F', 1), ('Wendaro Tailors', 'वेंदरो दर्ज़ी', '3C2F5C', 'F8D9B0', 3),
    ('Mirvak Medicos', 'मिरवाक दवा', 'F7F7EF', '1E7F4F', 1), ('Jalveri Jewels', 'जलवेरी गहने', '6B1E2E', 'F6CF6B', 2),
    ('Oskari Tea House', 'ओसकारी चाय', 'C9672B', 'FFF3D6', 0), ('Radumo Radios', 'रदुमो रेडियो', '2C6E72', 'FFF3D6', 1),
    ('Felvi Footwear', 'फेलवी जूते', 'E8C14A', '29323A', 3), ('Nurvana Saloon', 'नुरवाना नाई', '2F86A6', 'FFF8E0', 0),
    ('Tibrelo Cycles', 'तिब्रेलो साइकिल', 'D8552F', 'FFF2CC', 1), ('Hazuri Hardware', 'हज़ूरी औज़ार', '3F4A52', 'FFC94D', 1),
    ('Gulmaro Flowers', 'गुलमारो फूल', 'E98FA8', '5A1E3C', 2), ('Sovinta Bakery', 'सोविंता बेकरी', 'FBE3B5', '7B4A25', 3),
    ('Velora Motors', 'वेलोरा मोटर्स', '1C2F4A', 'FFFFFF', 1), ('Dureru Zudo Rezad', 'दुरेरु ज़ुदो रेज़ाद', '2B2D30', 'F39A2B', 1),
    ('Dunmerra Style', 'डनमेरा स्टाइल', '7B2D4E', 'FFE9D6', 2), ('Velora Fuel', 'वेलोरा फ्यूल', '1F7A6A', 'FFFFFF', 1),
    ('South Approach Fuel', 'दक्षिण फ्यूल', 'C4452F', 'FFFFFF', 1), ('Kelbo Garage', 'केलबो गैराज', 'F2B53A', '29323A', 1),
    ('Kelbo Car Wash', 'केलबो कार वॉश', '2F86A6', 'FFFFFF', 1), ('Radodo Crackers', 'रदोदो पटाखे', 'A3242F', 'FFD75A', 0),
    ('Tarvindo School', 'तारविंदो विद्यालय', 'F3D27A', '6B2A22', 3), ('Kelbo Station', 'केलबो स्टेशन', 'F2C230', '22262A', 1),
    ('Velora Circuit', 'वेलोरा सर्किट', 'F4F4F0', 'C4392F', 1), ('Wexmoor', 'वेक्समूर', '35526E', 'FBF7EC', 2),
    ('Plot for Sale', 'प्लॉट बिकाऊ है', 'F7F1E4', '2E7A4B', 1), ('Kelbo Park', 'केलबो पार्क', '2E6B45', 'FFF4C9', 2)]
BOARDS = [('FIZZU', 'ठंडा ठंडा', 'E8463A', 'FFE36B'), ('Ollivo Soap', 'ताज़ा हर सुबह', '3FA7A0', 'FFFFFF'), ('Tikkro Chips', 'करारा मज़ा', 'F6B92F', 'B02A2A'),
          ('Morvani Tea', 'घर जैसी चाय', '7E3B1F', 'FFE2AE'), ('Zenkio Mobile', 'जुड़े रहो', '3B3F8F', 'F5F2FF'), ('Velora Volt', 'बिजली से चलो', '173A4D', '8FF0C8')]
FACES = ['NotoSerif-BoldItalic.ttf', 'NotoSansDisplay-Bold.ttf', 'NotoSerifDisplay-BoldItalic.ttf', 'NotoSans-BoldItalic.ttf']
GOODS = ['E2574C', 'F2A93B', 'F6D55C', '6FB36A', '4A90A4', '7C6BB0', 'E58BB0', 'F3EBD8', 'B5713F', '2F6F9F']


def rgb(h):
    return tuple(int(h[i:i + 2], 16) for i in (0, 2, 4))


def shade(c, f):
    return tuple(int(max(0, min(255, v * f))) for v in c)


def cloud(w, h, cells, seed, low, high):
    """Soft blotches that tile."""
    r = np.random.default_rng(seed)
    out = np.zeros((h, w))
    for k, cell in enumerate(cells):
        g = r.random((cell, cell))
        y, x = np.arange(h) / h * cell, np.arange(w) / w * cell
        i, j = y.astype(int), x.astype(int)
        a, b = (y - i)[:, None], (x - j)[None]
        a, b = a * a * (3 - 2 * a), b * b * (3 - 2 * b)
        g00, g01 = g[i % cell][:, j % cell], g[i % cell][:, (j + 1) % cell]
        g10, g11 = g[(i + 1) % cell][:, j % cell], g[(i + 1) % cell][:, (j + 1) % cell]
        out += ((g00 * (1 - b) + g01 * b) * (1 - a) + (g10 * (1 - b) + g11 * b) * a) / 2 ** k
    out = (out - out.min()) / np.ptp(out)
    return low + (high - low) * out


def grey(a, warm=(1, 0.995, 0.985)):
    return Image.fromarray(np.clip(a[..., None] * np.array(warm), 0, 255).astype(np.uint8))


class Brush:
    """A picture drawn big, with helpers in final pixels."""

    def __init__(self, w, h, colour):
        self.w, self.h = w, h
        self.im = Image.new('RGB', (w * BIG, h * BIG), colour)
        self.d = ImageDraw.Draw(self.im)

    def box(self, x0, y0, x1, y1, colour, r=0, edge=None, width=1):
        self.d.rounded_rectangle([x0 * BIG, y0 * BIG, x1 * BIG - 1, y1 * BIG - 1], r * BIG, colour, edge, width * BIG)

    def line(self, pts, colour, width=1):
        self.d.line([(x * BIG, y * BIG) for x, y in pts], colour, int(width * BIG), joint='curve')

    def dot(self, x, y, rx, ry, colour):
        self.d.ellipse([(x - rx) * BIG, (y - ry) * BIG, (x + rx) * BIG, (y + ry) * BIG], colour)

    def fade(self, x0, y0, x1, y1, top, bottom):
        for y in range(int(y0 * BIG), int(y1 * BIG)):
            t = (y / BIG - y0) / (y1 - y0)
            self.d.line([(x0 * BIG, y), (x1 * BIG - 1, y)], tuple(int(a + (b - a) * t) for a, b in zip(top, bottom)))

    def text(self, x, y, words, face, height, colour, wide=None, shadow=None):
        size = int(height * BIG)
        font = ImageFont.truetype(FONTS + face, size)
        while wide and font.getlength(words) > wide * BIG and size > 8:
            size -= 1
            font = ImageFont.truetype(FONTS + face, size)
        if shadow:
            self.d.text(((x + height * 0.05) * BIG, (y + height * 0.06) * BIG), words, shadow, font, 'mm')
        self.d.text((x * BIG, y * BIG), words, colour, font, 'mm')

    def done(self):
        return self.im.resize((self.w, self.h), Image.LANCZOS)


def window(k):
    frames = ['FBF7EC', '8D5C3D', '2C6E72', '4E9A5B', '35526E', 'FBF7EC', '8E3A37', 'B98A5A', 'F4EFE0', '3F7FB8']
    f = rgb(frames[k % 10])
    b = Brush(112, 160, shade(f, 0.8))
    b.box(3, 3, 109, 157, f, 3)
    b.fade(11, 11, 101, 149, (64, 92, 108), (116, 150, 158))
    for x, t in ((20, 14), (44, 7)):
        b.d.polygon([(x * BIG, 149 * BIG), ((x + t) * BIG, 149 * BIG), ((x + t + 42) * BIG, 11 * BIG), ((x + 42) * BIG, 11 * BIG)], (128, 164, 172))
    if k % 3 != 1:
        c = rgb(GOODS[(k * 3 + 1) % 10])
        for side in (0, 1):
            for i in range(4):
                x = 11 + i * 6 if side == 0 else 101 - 6 - i * 6
                b.box(x, 11, x + 6, 149 - (i * 5), shade(c, 0.86 if i % 2 else 1))
    b.box(53, 11, 59, 149, f)
    b.box(11, 54, 101, 59, f)
    if k % 2 == 0:
        for x in range(20, 101, 9):
            b.line([(x, 59), (x, 149)], (52, 58, 62), 1.4)
        for y in (80, 102, 124):
            b.line([(11, y), (101, y)], (52, 58, 62), 1.4)
    b.line([(11, 12), (101, 12)], shade(f, 0.55), 2)
    return b.done()


def door(k):
    c = rgb(['8D5C3D', '2C6E72', '8E3A37', '35526E', '6E8F4E', 'A86A3A'][k])
    b = Brush(112, 224, shade(c, 0.6))
    for x in (6, 58):
        b.box(x, 6, x + 48, 224, c, 2)
        for y, h in ((16, 62), (88, 52), (150, 62)):
            b.box(x + 8, y, x + 40, y + h, shade(c, 0.74), 3)
            b.box(x + 11, y + 4, x + 40, y + h, shade(c, 1.12), 3)
    b.dot(50, 122, 3, 3, (236, 200, 110))
    b.dot(63, 122, 3, 3, (236, 200, 110))
    for i in range(9):      # a string of marigolds and leaves over the door
        x = 10 + i * 11.5
        b.dot(x, 10 + 6 * math.sin(i / 8 * math.pi), 5, 5, (244, 156, 44) if i % 2 else (92, 140, 60))
    return b.done()


def shutter(k):
    c = rgb(['8FA3AC', '5E8FA8', '7FA07A', 'B98A5A'][k])
    b = Brush(208, 192, c)
    for y in range(0, 192, 8):
        b.fade(0, y, 208, y + 8, shade(c, 1.14), shade(c, 0.74))
    b.text(104, 84, ['Melvara', 'Pirova', 'Fizzu', 'Ollivo'][k], FACES[k], 40, shade(c, 1.5), 170)
    b.box(0, 180, 208, 192, shade(c, 0.55))
    b.box(92, 182, 116, 188, (60, 60, 60))
    return b.done()


def shop(k):
    """A lit room behind the counter: shelves, hanging goods, jars."""
    r = np.random.default_rng(70 + k)
    wall = rgb(['F3D9A4', 'F7E3BE', 'E9D3B8', 'DDE6D2', 'F4D2B8', 'E2D6E8', 'F2E6C8', 'D5E3EA'][k])
    b = Brush(272, 208, wall)
    b.fade(0, 0, 272, 208, shade(wall, 0.97), shade(wall, 0.62))
    b.fade(0, 0, 16, 208, shade(wall, 0.55), shade(wall, 0.4))
    b.fade(256, 0, 272, 208, shade(wall, 0.55), shade(wall, 0.4))
    b.box(40, 3, 232, 7, (255, 250, 225), 2)
    rows = (38, 76, 114)
    for y in rows:
        x = 22
        while x < 246:
            w, h = r.integers(7, 20), r.integers(14, 29)
            c = rgb(GOODS[r.integers(10)])
            if k % 4 == 0:      # jars
                b.box(x, y - h, x + w, y, c, 4)
                b.box(x + 1, y - h - 3, x + w - 1, y - h + 2, (196, 70, 56), 1)
            elif k % 4 == 1:    # folded cloth
                for i in range(int(h / 5)):
                    b.box(x, y - i * 5 - 5, x + w + 4, y - i * 5, rgb(GOODS[r.integers(10)]), 2)
            elif k % 4 == 2:    # boxes
                b.box(x, y - h, x + w, y, c, 1)
                b.box(x + 2, y - h + 4, x + w - 2, y - h + 8, (250, 246, 232))
            else:               # hanging things
                b.line([(x + w / 2, y - 30), (x + w / 2, y - 16)], (90, 70, 50), 1)
                b.dot(x + w / 2, y - 10, w / 2, 9, c)
            x += w + r.integers(2, 7)
        b.box(18, y, 252, y + 4, (140, 92, 58))
    b.box(18, 148, 254, 208, (150, 98, 62), 3)
    b.box(18, 144, 254, 152, (214, 168, 112), 2)
    for i in range(5):
        b.box(26 + i * 45, 160, 63 + i * 45, 202, (128, 82, 52), 3)
    for i in range(6):
        b.dot(40 + i * 38, 140, 9, 6, rgb(GOODS[r.integers(10)]))
    return b.done()


def sign(k):
    latin, hindi, board, letters, face = SIGNS[k]
    a, c = rgb(board), rgb(letters)
    b = Brush(384, 80, a)
    b.fade(0, 0, 384, 80, shade(a, 1.08), shade(a, 0.88))
    b.box(4, 4, 380, 76, None, 6, c, 2)
    b.box(8, 8, 376, 72, None, 4, shade(a, 0.7), 1)
    dark = shade(a, 0.5) if sum(a) > 200 else (14, 14, 18)
    if face % 2 == 0:
        b.text(192, 27, latin, FACES[face], 34, c, 340, dark)
        b.text(192, 58, hindi, 'NotoSansDevanagari-Bold.ttf', 20, c, 300)
        for x in (26, 358):
            b.dot(x, 58, 5, 5, c)
    else:
        b.text(192, 52, latin, FACES[face], 31, c, 350, dark)
        b.text(192, 21, hindi, 'NotoSansDevanagari-Bold.ttf', 21, c, 320)
    return b.done()


def hoarding(k):
    name, words, back, ink = BOARDS[k]
    a, c = rgb(back), rgb(ink)
    b = Brush(304, 176, a)
    b.fade(0, 0, 304, 176, shade(a, 1.18), shade(a, 0.82))
    for i in range(14):
        t = i / 14 * 2 * math.pi
        b.d.polygon([(228 * BIG, 100 * BIG), ((228 + 300 * math.cos(t)) * BIG, (100 + 300 * math.sin(t)) * BIG),
                     ((228 + 300 * math.cos(t + .2)) * BIG, (100 + 300 * math.sin(t + .2)) * BIG)], shade(a, 1.08))
    b.dot(236, 110, 52, 52, shade(c, 0.96))
    if k in (0, 3):
        b.box(216, 70, 256, 150, shade(a, 0.7), 12)
        b.box(222, 84, 250, 120, c, 4)
        b.box(226, 54, 246, 74, shade(a, 0.55), 4)
    elif k in (1, 2):
        b.box(200, 78, 272, 142, shade(a, 0.8), 16)
        b.dot(236, 110, 22, 18, c)
    elif k == 4:
        b.box(214, 62, 258, 156, (30, 32, 44), 8)
        b.box(218, 70, 254, 146, (150, 190, 240), 3)
    else:
        b.box(192, 100, 282, 130, (240, 246, 244), 14)
        b.box(212, 82, 262, 108, (200, 226, 232), 10)
        b.dot(212, 132, 11, 11, (30, 34, 38))
        b.dot(262, 132, 11, 11, (30, 34, 38))
    b.text(96, 64, name, FACES[k % 4], 46, c, 172, shade(a, 0.45))
    b.text(96, 118, words, 'NotoSansDevanagari-Bold.ttf', 28, (255, 252, 240), 170)
    b.box(2, 2, 302, 174, None, 2, (250, 246, 236), 3)
    return b.done()


def far_front(k):
    """Four storeys over a ground floor, white, so that the far model's colour tints it. Bottom row: shops or a door."""
    b = Brush(208, 320, (250, 247, 240))
    r = np.random.default_rng(5 + k)
    for floor in range(5):
        y = 320 - 64 * (floor + 1)
        b.fade(0, y, 208, y + 64, (252, 249, 242), (234, 230, 222))
        b.box(0, y, 208, y + 3, (206, 200, 190))
        if floor == 0 and k < 2:
            for i in range(3):
                c = rgb(GOODS[r.integers(10)])
                b.box(8 + i * 66, y + 20, 68 + i * 66, 320, shade(c, 0.42), 2)
                b.box(6 + i * 66, y + 6, 70 + i * 66, y + 21, c, 2)
                b.box(14 + i * 66, y + 30, 62 + i * 66, y + 48, (214, 168, 112), 2)
        else:
            for i in range(4):
                x = 12 + i * 50
                tall = k % 2 == 1 and i in (1, 2)
                b.box(x, y + 14, x + 34, y + (58 if tall else 48), (226, 220, 206), 2)
                b.fade(x + 3, y + 17, x + 31, y + (58 if tall else 45), (70, 94, 106), (110, 142, 150))
                b.box(x - 4, y + 9, x + 38, y + 13, (186, 178, 166))
                b.box(x + 15, y + 17, x + 18, y + 45, (226, 220, 206))
    return b.done()


def leaves(k):
    r = np.random.default_rng(11 + k)
    b = Brush(224, 224, (176, 176, 168))
    for i in range(900):
        x, y, a, v = r.uniform(-6, 230), r.uniform(-6, 230), r.uniform(0, math.pi), int(150 + 105 * (i / 900) ** 0.7)
        l, w = (8, 3.4) if k == 0 else (13, 2.2)
        c, s = math.cos(a), math.sin(a)
        pts = [(x + l * c, y + l * s), (x - w * s, y + w * c), (x - l * c, y - l * s), (x + w * s, y - w * c)]
        b.d.polygon([(px * BIG, py * BIG) for px, py in pts], (v, v, int(v * 0.93)))
    return b.done()


def pattern(name):
    b = Brush(96, 96, (255, 253, 246))
    if name == 'stripes':
        for i in range(4):
            b.box(i * 24, 0, i * 24 + 12, 96, (214, 206, 196))
    elif name == 'jali':
        b.box(0, 0, 96, 96, (252, 247, 236))
        for i in range(4):
            for j in range(4):
                b.dot(12 + i * 24, 12 + j * 24, 7, 9, (92, 84, 78))
                b.dot(i * 24, j * 24, 4, 4, (120, 110, 100))
    elif name == 'brick':
        b.box(0, 0, 96, 96, (214, 204, 194))
        for j in range(8):
            for i in range(-1, 4):
                v = 226 + (i * 37 + j * 53) % 29
                b.box(i * 32 + (j % 2) * 16 + 1, j * 12 + 1, i * 32 + 31 + (j % 2) * 16, j * 12 + 11, (v, v - 6, v - 12), 1)
    elif name == 'wood':
        for i in range(6):
            b.fade(i * 16, 0, i * 16 + 15, 96, (250 - i % 3 * 12,) * 3, (226 - i % 2 * 10,) * 3)
            b.box(i * 16 + 15, 0, i * 16 + 16, 96, (150, 140, 130))
    elif name == 'tiles':
        for i in range(4):
            for j in range(4):
                v = 255 - (i * 3 + j * 5) % 4 * 5
                b.box(i * 24 + 1, j * 24 + 1, i * 24 + 23, j * 24 + 23, (v, v, v - 3), 1, (214, 208, 200))
    elif name == 'checks':
        for i in range(8):
            for j in range(8):
                if (i + j) % 2:
                    b.box(i * 12, j * 12, i * 12 + 12, j * 12 + 12, (36, 36, 40))
    elif name == 'louvre':
        for j in range(12):
            b.fade(0, j * 8, 96, j * 8 + 8, (255, 255, 250), (160, 154, 146))
    return b.done()


def entries():
    yield 'plaster', grey(cloud(320, 320, (3, 7, 15, 40), 3, 228, 255))
    for k in range(2):
        yield 'leaves%d' % k, leaves(k)
    for name, count, paint in (('far', 4, far_front), ('door', 6, door), ('shop', 8, shop), ('shutter', 4, shutter), ('board', 6, hoarding),
                               ('window', 10, window), ('sign', len(SIGNS), sign)):
        for k in range(count):
            yield '%s%d' % (name, k), paint(k)
    for name in ('stripes', 'jali', 'brick', 'wood', 'tiles', 'checks', 'louvre'):
        yield name, pattern(name)


def build(folder):
    sheet = np.full((SIZE, SIZE, 3), 235, np.uint8)
    os.makedirs(folder, exist_ok=True)
    found, x, y, row = {}, 0, 0, 0
    for name, im in sorted(entries(), key=lambda e: (-e[1].height, -e[1].width)):
        a = np.pad(np.asarray(im), ((PAD, PAD), (PAD, PAD), (0, 0)), 'edge')
        h, w = a.shape[:2]
        if x + w > SIZE:
            x, y, row = 0, y + row, 0
        if y + h > SIZE:
            raise SystemExit('the picture sheet is full at ' + name)
        sheet[y:y + h, x:x + w] = a
        in_ = 0.75    # stay off the border, so that smaller copies don't mix neighbours
        found[name] = [round(v / SIZE, 6) for v in (x + PAD + in_, y + PAD + in_, x + w - PAD - in_, y + h - PAD - in_)]
        x, row = x + w, max(row, h)
    Image.fromarray(sheet).save(os.path.join(folder, 'town-atlas.jpg'), quality=88, subsampling=0)
    json.dump(found, open(os.path.join(places.scratch('town'), 'atlas.json'), 'w'))
    ground(folder)
    print('picture sheet filled to', y + row, 'of', SIZE)


def ground(folder):
    r = np.random.default_rng(2)
    n = 256
    a = cloud(n, n, (7, 15, 40), 21, 230, 252) + r.normal(0, 5, (n, n))
    grey(a).save(os.path.join(folder, 'ground-asphalt.jpg'), quality=84)
    b = cloud(n, n, (3, 8), 22, 232, 254)
    for i in range(4):
        for j in range(4):
            k = 64
            s = b[j * k:(j + 1) * k, i * k:(i + 1) * k]
            s *= 0.95 + 0.05 * r.random()
            s[:2], s[:, :2] = s[:2] * 0.84, s[:, :2] * 0.84
    grey(b).save(os.path.join(folder, 'ground-paving.jpg'), quality=84)
    underfoot.build(folder)
    e = cloud(n, n, (4, 11, 34), 24, 214, 250) + r.normal(0, 4, (n, n))
    grey(e).save(os.path.join(folder, 'ground-earth.jpg'), quality=84)
    net = Image.new('RGBA', (64, 64), (250, 250, 245, 0))
    d = ImageDraw.Draw(net)
    for k in range(0, 64, 16):
        d.line([(k, 0), (k, 64)], (250, 250, 245, 255), 3)
        d.line([(0, k), (64, k)], (250, 250, 245, 255), 3)
    net.save(os.path.join(folder, 'town-net.png'))

