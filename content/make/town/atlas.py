"""Paints the town's one picture sheet: panes, doors, shutters, shop insides, signs, hoardings, far facades, leaves.

Everything is drawn at twice its size and made smaller, so that edges are soft. All names are invented."""
import json
import math
import os
import numpy as np
from PIL import Image, ImageDraw, ImageFont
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
    ('Plot for Sale', 'प्लॉट बिकाऊ है', 'F7F1E4', '2E7A4B', 1), ('Kelbo Park', 'केलबो पार्क', '2E6B45', 'FFF4C9', 2),
    ('Sarvilo Press', 'सरविलो प्रेस वाला', '3B6EA5', 'FFF4C9', 0), ('Kelbo Dairy', 'केलबो दूध डेयरी', 'F4F8FA', '2F6F9F', 1),
    ('Morina Store', 'मोरीना जनरल स्टोर', 'D94F3A', 'FFF2CC', 0), ('Nukkad Chai', 'नुक्कड़ की चाय', '2E7A4B', 'FFE08A', 0)]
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
    """Two for every colour of frame: drawn curtains behind a grille, and an open one with somebody's plants in it."""
    f, lived = rgb(['FBF7EC', '8D5C3D', '2C6E72', '35526E', '8E3A37'][k % 5]), k >= 5
    b = Brush(112, 160, shade(f, 0.8))
    b.box(3, 3, 109, 157, f, 3)
    b.fade(11, 11, 101, 149, (150, 190, 208), (70, 98, 108))
    b.dot(30, 24, 26, 9, (206, 222, 226))       # the sky lies on the upper panes
    b.dot(74, 34, 30, 8, (190, 212, 220))
    cloth = rgb(['F2A93B', 'E58BB0', 'F3EBD8', 'E2574C', '8FC1A9', 'F6D55C', '7CB0C9', 'E9A07A', 'F3EBD8', 'C9B7DB'][k])
    if lived:
        b.fade(20, 62, 92, 149, (126, 98, 70), (84, 62, 48))        # a room with a shelf
        b.box(28, 84, 84, 88, (186, 140, 92))
        for i, c in enumerate(('E2574C', 'F6D55C', '4A90A4', 'F3EBD8', '6FB36A', 'B5713F')):
            b.box(30 + i * 9, 84 - 8 - i * 5 % 9, 37 + i * 9, 84, rgb(c), 1)
    for side in (0, 1):
        for i in range(3 if lived else 5):
            wide = 7
            x = 11 + i * wide if side == 0 else 101 - wide - i * wide
            b.box(x, 11, x + wide, 149 - (i * 4 if lived else 0), shade(cloth, 0.84 if i % 2 else 1))
    b.box(11, 11, 101, 20, shade(cloth, 0.92))
    for x in (3, 101):
        b.box(x, 3, x + 8, 157, f, 2)
    b.box(53, 11, 59, 149, f)
    b.box(11, 54, 101, 59, f)
    if lived:
        for x, c in ((26, 'E2574C'), (46, 'F2A93B'), (70, 'E58BB0'), (88, 'F3EBD8')):
            b.box(x - 8, 136, x + 8, 150, (178, 96, 62), 2)
            for q in range(7):
                b.dot(x + 8 * math.cos(q * 2.4), 128 + 8 * math.sin(q * 1.7), 5, 5, (86, 128, 62) if q % 2 else (112, 152, 72))
            for q in range(3):
                b.dot(x - 6 + q * 6, 122 + q % 2 * 6, 3, 3, rgb(c))
    else:
        for x in range(20, 101, 9):
            b.line([(x, 59), (x, 149)], shade(f, 0.42), 1.4)
        for y in (80, 102, 124):
            b.line([(11, y), (101, y)], shade(f, 0.42), 1.4)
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
    """Four storeys over a ground floor, white, so that the far model's colour tints it. Bottom row: shops or a home."""
    b = Brush(208, 320, (250, 247, 240))
    r = np.random.default_rng(5 + k)
    frame, dark = [(226, 220, 206), (236, 232, 222), (150, 120, 96), (226, 220, 206)][k], (116, 108, 102)

    def pane(x, y, w, h):
        b.box(x - 5, y - 6, x + w + 5, y - 3, (214, 208, 196))          # its sunshade, and the shade of that
        b.fade(x - 3, y - 3, x + w + 3, y + 5, (150, 142, 134), (222, 216, 206))
        b.box(x, y, x + w, y + h, frame, 1)
        b.fade(x + 3, y + 3, x + w - 3, y + h - 3, (66, 84, 92), (112, 130, 132))
        c = rgb(GOODS[r.integers(10)])
        b.box(x + 3, y + 3, x + 8, y + h - 3, shade(c, 0.9))
        b.box(x + w - 8, y + 3, x + w - 3, y + h - 3, shade(c, 0.8))
        b.box(x + w / 2 - 1, y, x + w / 2 + 1, y + h, frame)
    for floor in range(5):
        y = 320 - 64 * (floor + 1)
        b.fade(0, y, 208, y + 64, (252, 249, 242), (236, 232, 224))
        b.box(0, y, 208, y + 3, (216, 210, 198))
        b.fade(0, y + 3, 208, y + 7, (176, 168, 160), (246, 242, 234))
        if floor == 0 and k < 2:
            for i in range(3):
                c = rgb(GOODS[r.integers(10)])
                b.box(8 + i * 66, y + 20, 68 + i * 66, 320, shade(c, 0.42), 2)
                b.box(14 + i * 66, y + 30, 62 + i * 66, y + 48, (214, 168, 112), 2)
                for q in range(6):
                    b.box(16 + i * 66 + q * 8, y + 34, 21 + i * 66 + q * 8, y + 42, rgb(GOODS[r.integers(10)]))
                b.box(6 + i * 66, y + 7, 70 + i * 66, y + 19, c, 2)
                b.box(16 + i * 66, y + 11, 60 + i * 66, y + 15, (250, 246, 232))
            continue
        if floor == 0:
            pane(14, y + 20, 36, 26)
            b.box(84, y + 18, 108, 320, (126, 88, 62), 1)
            b.box(70, y + 8, 122, y + 12, (210, 204, 192))
            b.box(76, 312, 116, 320, (206, 198, 184))
            pane(140, y + 20, 36, 26)
            continue
        deck = floor % 2 == 1
        for i in range(4):
            x = 12 + i * 50
            if deck and i in (1, 2):
                b.box(x + 4, y + 14, x + 28, y + 60, (134, 98, 72) if i == 1 else frame, 1)
                if i == 2:
                    b.fade(x + 7, y + 17, x + 25, y + 60, (66, 84, 92), (112, 130, 132))
            else:
                pane(x, y + 17, 34, 30)
        if deck:
            b.box(52, y + 42, 160, y + 60, (232, 227, 216))
            for q in range(18):
                b.box(55 + q * 6, y + 45, 57 + q * 6, y + 59, dark)
            b.box(50, y + 40, 162, y + 43, (206, 198, 186))
            b.box(50, y + 59, 162, y + 63, (196, 188, 176))
            c = rgb(GOODS[r.integers(10)])
            b.box(66, y + 42, 78, y + 56, c)
            b.box(80, y + 42, 96, y + 54, shade(rgb(GOODS[r.integers(10)]), 1.1))
    return b.done()


def leaves(k):
    """Leaf over leaf, each above its own shade, the upper ones lighter, in soft masses."""
    r = np.random.default_rng(11 + k)
    b = Brush(224, 224, (120, 122, 112))
    mass = cloud(224, 224, (5, 11), 70 + k, 0.84, 1.0)
    for i in range(1000):
        x, y, a, v = r.uniform(-6, 230), r.uniform(-6, 230), r.uniform(0, 2 * math.pi), 165 + 110 * (i / 1000) ** 0.8 * r.uniform(0.8, 1)
        v *= mass[int(y) % 224, int(x) % 224]
        l, w = (9, 3.6) if k == 0 else (12, 2.8)
        c, s = math.cos(a), math.sin(a)
        for side, shine, down in ((1, 0.5, 1.6), (-1, 0.5, 1.6), (1, 1, 0), (-1, 0.8, 0)):
            tip, tail, mid = (x + l * c, y + l * s + down), (x - l * c, y - l * s + down), (x - l * 0.2 * c, y - l * 0.2 * s + down)
            b.d.polygon([(px * BIG, py * BIG) for px, py in (tip, (mid[0] - side * w * s, mid[1] + side * w * c), tail)], shade((v, v, v * 0.94), shine))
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
    elif name == 'tin':
        for i in range(8):
            b.fade(i * 12, 0, i * 12 + 12, 96, (236, 234, 228), (214, 208, 200))
            b.box(i * 12, 0, i * 12 + 4, 96, (168, 164, 160))
        for x, y, q in ((20, 84, 9), (66, 90, 13), (84, 12, 7)):
            b.dot(x, y, q, q * 0.6, (196, 140, 104))
    elif name == 'bark':
        for i in range(60):
            x, y, v = (i * 37) % 96, (i * 53) % 96, 150 + (i * 29) % 70
            for turn in (0, 96):
                b.line([(x, y - turn), (x + i % 5 - 2, y + 26 - turn)], (v, v - 4, v - 10), 3)
    elif name == 'louvre':
        for j in range(12):
            b.fade(0, j * 8, 96, j * 8 + 8, (255, 255, 250), (160, 154, 146))
    return b.done()


def rangoli(k):
    """Coloured powder before a door: rings of petals, cut out as a circle."""
    b = Brush(128, 128, (182, 92, 66))
    rings = [(60, 12, 'F3EBD8'), (50, 12, 'F2A93B'), (40, 8, 'E58BB0'), (28, 8, 'F6D55C'), (16, 6, 'F3EBD8')] if k else [(60, 16, 'F6D55C'), (48, 16, 'E2574C'), (36, 8, 'F3EBD8'), (24, 8, '4A90A4'), (14, 6, 'F2A93B')]
    for i, (r, n, c) in enumerate(rings):
        for j in range(n):
            a = 2 * math.pi * (j + i % 2 / 2) / n
            t = 2 * math.pi / n * 0.46
            b.d.polygon([((64 + q * math.cos(w)) * BIG, (64 + q * math.sin(w)) * BIG) for q, w in ((r, a), (r * 0.8, a + t), (r * 0.55, a), (r * 0.8, a - t))], rgb(c))
            b.dot(64 + r * 0.93 * math.cos(a + t), 64 + r * 0.93 * math.sin(a + t), 2, 2, (250, 246, 232))
    b.dot(64, 64, 8, 8, rgb('E2574C'))
    b.dot(64, 64, 4, 4, rgb('F6D55C'))
    return b.done()


def dancer(b, x, y, h, colour, lean):
    """A figure of two triangles, as people paint them on mud walls."""
    w = h * 0.2
    b.d.polygon([((x - w) * BIG, (y - h * 0.72) * BIG), ((x + w) * BIG, (y - h * 0.72) * BIG), (x * BIG, (y - h * 0.46) * BIG)], colour)
    b.d.polygon([((x - w) * BIG, (y - h * 0.24) * BIG), ((x + w) * BIG, (y - h * 0.24) * BIG), (x * BIG, (y - h * 0.5) * BIG)], colour)
    b.dot(x + lean, y - h * 0.85, h * 0.075, h * 0.075, colour)
    for k in (-1, 1):
        b.line([(x + k * w * 0.6, y - h * 0.24), (x + k * w * 1.1, y - h * 0.1), (x + k * w * 0.7, y)], colour, 1.6)
        b.line([(x + k * w, y - h * 0.72), (x + k * w * 2, y - h * (0.62 + 0.18 * (lean > 0))), (x + k * w * 2.6, y - h * 0.85)], colour, 1.6)


def mural(k):
    """What schoolchildren painted on the walls of the lane."""
    if k == 0:
        b, white = Brush(512, 112, (168, 82, 54)), (247, 238, 220)
        for y in (6, 102):
            for i in range(43):
                b.d.polygon([((i * 12) * BIG, y * BIG), ((i * 12 + 6) * BIG, (y + (6 if y < 50 else -6)) * BIG), ((i * 12 + 12) * BIG, y * BIG)], white)
        for i in range(15):
            dancer(b, 26 + i * 22, 92 - 12 * abs(math.sin(i * 0.5)), 50, white, 2 * (-1) ** i)
        b.line([(392, 96), (392, 56)], white, 4)
        for i in range(11):         # a tree full of birds
            a = -math.pi * i / 10
            x, y = 392 + 44 * math.cos(a), 54 + 34 * math.sin(a)
            b.line([(392, 58), (x, y)], white, 1.5)
            for q in (0.5, 0.72, 0.95):
                b.dot(392 + 44 * q * math.cos(a), 56 + 34 * q * math.sin(a) + 3, 3, 2, white)
        b.dot(470, 36, 15, 15, white)
        for i in range(12):
            a = i * math.pi / 6
            b.line([(470 + 19 * math.cos(a), 36 + 19 * math.sin(a)), (470 + 25 * math.cos(a), 36 + 25 * math.sin(a))], white, 2)
        dancer(b, 452, 96, 34, white, 1)
        dancer(b, 482, 96, 34, white, -1)
    else:
        back, ink, words, more = [('F3D27A', '8E2F2F', 'स्वच्छ केलबो, सुंदर केलबो', 'हमारी गली, हमारा घर'), ('8FC7CF', '24506B', 'पेड़ लगाओ, छाँव पाओ', 'केलबो बाल विद्यालय')][k - 1]
        b = Brush(512, 112, rgb(back))
        b.fade(0, 0, 512, 112, shade(rgb(back), 1.06), shade(rgb(back), 0.92))
        for i in range(8):          # hills and flowers below the words
            b.dot(i * 74, 124, 52, 34, (112, 158, 86) if i % 2 else (138, 176, 96))
        b.text(256, 34, words, 'NotoSansDevanagari-Bold.ttf', 38, rgb(ink), 400)
        b.text(256, 70, more, 'NotoSansDevanagari-Bold.ttf', 21, shade(rgb(ink), 1.25), 300)
        for x in list(range(14, 512, 36)):
            c = rgb(GOODS[(x // 36 * 3) % 7])
            b.line([(x, 112), (x, 94)], (70, 112, 60), 2)
            for q in range(5):
                b.dot(x + 5 * math.cos(q * 1.257), 92 + 5 * math.sin(q * 1.257), 3.6, 3.6, c)
            b.dot(x, 92, 2.6, 2.6, (250, 226, 120))
        for x in (40, 472):
            b.dot(x, 32, 17, 17, (248, 178, 62))
            b.dot(x, 32, 12, 12, (252, 214, 110))
    worn = cloud(512, 112, (5, 11, 29), 60 + k, 0.86, 1.04)
    im = np.asarray(b.done(), float) * worn[..., None] + 6
    return Image.fromarray(np.clip(im, 0, 255).astype(np.uint8))


def notice(k):
    """Handbills on poles and gates."""
    back, ink, lines = [('FFF3B0', 'A3242F', ('क्रिकेट', 'मैच', 'रविवार 4 बजे')), ('F7F7EF', '27496D', ('ट्यूशन', 'गणित', 'कक्षा 6 - 10')),
                        ('F9C6D0', '6B1E2E', ('मेला', 'झूले', 'चाट')), ('CFE6C4', '2E5A36', ('खोई है', 'बिल्ली', 'नाम: मोती'))][k]
    b = Brush(72, 96, rgb(back))
    b.box(3, 3, 69, 93, None, 1, rgb(ink), 2)
    b.text(36, 20, lines[0], 'NotoSansDevanagari-Bold.ttf', 17, rgb(ink), 58)
    b.box(10, 32, 62, 62, shade(rgb(ink), 1.5), 3)
    b.text(36, 47, lines[1], 'NotoSansDevanagari-Bold.ttf', 19, rgb(back), 48)
    b.text(36, 77, lines[2], 'NotoSansDevanagari-Bold.ttf', 11, rgb(ink), 58)
    return b.done()


def lid():
    """Iron cover of a manhole, cut out as a circle."""
    b = Brush(96, 96, (92, 88, 84))
    b.dot(48, 48, 47, 47, (112, 106, 100))
    b.dot(48, 48, 42, 42, (72, 70, 70))
    for i in range(-4, 5):
        for j in range(-4, 5):
            if math.hypot(i, j) < 4.3 and abs(j) > 0.5:
                b.box(48 + i * 9 - 3, 48 + j * 9 - 3, 48 + i * 9 + 3, 48 + j * 9 + 3, (104, 99, 95), 1)
    b.text(48, 48, 'केलबो जल', 'NotoSansDevanagari-Bold.ttf', 13, (138, 130, 122), 74)
    return b.done()


def entries():
    yield 'plaster', grey(cloud(320, 320, (3, 7, 15, 40), 3, 228, 255))
    for k in range(2):
        yield 'leaves%d' % k, leaves(k)
    for name, count, paint in (('far', 4, far_front), ('door', 6, door), ('shop', 8, shop), ('shutter', 4, shutter), ('board', 6, hoarding),
                               ('window', 10, window), ('sign', len(SIGNS), sign), ('rangoli', 2, rangoli), ('mural', 3, mural), ('notice', 4, notice)):
        for k in range(count):
            yield '%s%d' % (name, k), paint(k)
    yield 'lid', lid()
    for name in ('stripes', 'jali', 'brick', 'wood', 'tiles', 'checks', 'louvre', 'tin', 'bark'):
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

