"""The printed paper of firecrackers: one sheet for all of them, in colours that shout, as on every festival stall."""
import os
from functools import cache

import numpy as np
import places
from PIL import Image, ImageDraw, ImageFont

SIZE, WIDE, HIGH, FINE = 1024, 256, 128, 2        # pixels: the sheet, a wrapper; it is drawn so many times finer
FONTS = os.path.join(places.ROOT, "content", "fonts")
RED, MAROON, PINK, ORANGE, YELLOW, GREEN, FOREST, BLUE, NAVY, VIOLET, AQUA, WHITE, BLACK, GOLD = (
    "#D8261C", "#7E1418", "#E83E8C", "#F47A1F", "#FFD22E", "#3FA535", "#14583A", "#1E6FD0", "#1B2A6B", "#6A2C9A", "#12A5A0", "#FFF8E6", "#1C1714", "#F2B632")
# name: ground, rays on it, borders, letters, what they say, and what blooms between them
PRINTS = {
    "anar-1": (ORANGE, YELLOW, RED, MAROON, "अनार", "flame"), "anar-2": (VIOLET, PINK, GOLD, WHITE, "अनार", "lotus"), "anar-3": (FOREST, GREEN, GOLD, YELLOW, "महा अनार", "lotus"),
    "rocket-1": (RED, ORANGE, YELLOW, WHITE, "रॉकेट", "star"), "rocket-2": (BLUE, AQUA, WHITE, YELLOW, "रॉकेट", "star"), "rocket-3": (GREEN, YELLOW, RED, MAROON, "रॉकेट", "star"),
    "rocket-4": (PINK, WHITE, VIOLET, VIOLET, "रॉकेट", "star"), "rocket-5": (NAVY, VIOLET, GOLD, GOLD, "रॉकेट", "star"),
    "sky-1": (NAVY, BLUE, GOLD, YELLOW, "आकाश", "burst"), "sky-2": (MAROON, RED, GOLD, WHITE, "आकाश", "burst"), "sky-3": (FOREST, AQUA, YELLOW, WHITE, "आकाश", "burst"),
    "sky-4": (VIOLET, NAVY, PINK, YELLOW, "आकाश", "burst"), "sky-5": (BLACK, MAROON, GOLD, GOLD, "आकाश", "burst"),
    "cake-10": (RED, ORANGE, GOLD, YELLOW, "10 शॉट", "burst"), "cake-25": (BLUE, VIOLET, GOLD, YELLOW, "25 शॉट", "burst"), "cake-50": (NAVY, PINK, GOLD, WHITE, "50 शॉट", "burst"),
    "peacock-sweep": (NAVY, BLUE, GOLD, YELLOW, "मोर 300", "feather"), "peacock-parallel": (FOREST, AQUA, GOLD, YELLOW, "मोर 300", "feather"), "peacock-mix": (VIOLET, BLUE, GOLD, WHITE, "मोर 400", "feather"),
    "bomb-red": (RED, YELLOW, GOLD, MAROON, "धमाका", "flame"), "bomb-green": (FOREST, YELLOW, RED, WHITE, "धमाका", "star"), "bomb-blue": (BLUE, WHITE, RED, NAVY, "धमाका", "burst"),
    "bomb-gold": (GOLD, YELLOW, MAROON, RED, "महाराजा", "lotus"), "bomb-pink": (PINK, YELLOW, GREEN, FOREST, "रानी", "lotus"),
}
OTHERS = ["twine", "bee", "chain-red", "chain-mixed", "discs", "mouths", "plain", "tail"]
NAMES = [*PRINTS, *OTHERS]


def cell(name):
    """Its corners on the sheet: left, top, right, bottom; a little inside, or the neighbours would show."""
    i = NAMES.index(name)
    x, y, inside = i % 4 * WIDE, i // 4 * HIGH, 2
    return (x + inside) / SIZE, (y + inside) / SIZE, (x + WIDE - inside) / SIZE, (y + HIGH - inside) / SIZE


def wheel(x, y, r, count, inner, start=0.0):
    """A star, or rays when it has many points."""
    a = np.arange(count * 2) * np.pi / count + start
    far = np.where(np.arange(count * 2) % 2, inner, 1) * r
    return [(x + np.sin(t) * q, y - np.cos(t) * q) for t, q in zip(a, far)]


def petal(x, y, long, wide, turn):
    t = np.linspace(0, 1, 9)
    side = np.sin(np.pi * t ** .8) * wide
    u, v = np.r_[side, -side[::-1]], np.r_[t, t[::-1]] * long
    s, c = np.sin(turn), np.cos(turn)
    return [(x + a * c + b * s, y + a * s - b * c) for a, b in zip(u, v)]


def motif(pen, kind, x, y, r, ink, light):
    if kind == "star":
        pen.polygon(wheel(x, y, r, 5, .42), fill=light)
        pen.polygon(wheel(x, y, r * .55, 5, .42), fill=ink)
    elif kind == "burst":
        pen.polygon(wheel(x, y, r, 14, .34), fill=light)
        for a in np.arange(14) * np.pi / 7:
            pen.ellipse([x + np.sin(a) * r * 1.12 - 3, y - np.cos(a) * r * 1.12 - 3, x + np.sin(a) * r * 1.12 + 3, y - np.cos(a) * r * 1.12 + 3], fill=light)
        pen.ellipse([x - r * .22, y - r * .22, x + r * .22, y + r * .22], fill=ink)
    elif kind == "flame":
        for wide, long, colour in ((.62, 1.9, light), (.4, 1.3, ink), (.2, .75, light)):
            for turn in (-.5, .5, 0):
                pen.polygon(petal(x, y + r * .95, r * long * (1 if turn == 0 else .72), r * wide, turn), fill=colour)
    elif kind == "lotus":
        for k, turn in enumerate((-1.25, 1.25, -.8, .8, -.38, .38, 0)):
            pen.polygon(petal(x, y + r * .7, r * 1.55, r * .34, turn), fill=light if k % 4 < 2 else ink, outline=ink)
    else:                                         # the eye of a peacock's feather
        pen.polygon(petal(x, y + r * 1.25, r * 2.5, r * .95, 0), fill=GREEN)
        for size, colour, low in ((.68, GOLD, .02), (.5, AQUA, .06), (.33, NAVY, .1)):
            pen.ellipse([x - r * size, y - r * (size - low) - r * .15, x + r * size, y + r * (size + low) - r * .15], fill=colour)


def printed(ground, rays, border, ink, text, kind):
    """Twice round, so that one reads it from every side."""
    w, h = WIDE * FINE, HIGH * FINE
    img = Image.new("RGB", (w, h), ground)
    pen = ImageDraw.Draw(img)
    for middle in (w // 4, 3 * w // 4):
        fan = Image.new("L", (w // 2, h), 0)
        ImageDraw.Draw(fan).polygon(wheel(w // 4, h // 2, w, 16, .04), fill=255)
        img.paste(Image.new("RGB", fan.size, rays), (middle - w // 4, 0), fan)
    edge = h // 9
    for y in (0, h - edge):
        pen.rectangle([0, y, w, y + edge], fill=border)
        for x in range(0, w, edge * 2):
            pen.polygon([(x, y + edge if y == 0 else y), (x + edge, y + edge * .2 if y == 0 else y + edge * .8), (x + edge * 2, y + edge if y == 0 else y)], fill=ground)
    for middle in (0, w // 2, w):
        motif(pen, kind, middle, h // 2, h * .2, ink, border)
    size = 92
    font = ImageFont.truetype(os.path.join(FONTS, "NotoSansDevanagari-Bold.ttf"), size)
    while font.getlength(text) > w * .34:
        size -= 4
        font = ImageFont.truetype(os.path.join(FONTS, "NotoSansDevanagari-Bold.ttf"), size)
    for middle in (w // 4, 3 * w // 4):
        pen.text((middle, h // 2), text, font=font, fill=ink, anchor="mm", stroke_width=7, stroke_fill=WHITE if ink not in (WHITE, YELLOW, GOLD) else MAROON)
    return img


def other(name):
    w, h = WIDE * FINE, HIGH * FINE
    img = Image.new("RGB", (w, h), WHITE)
    pen = ImageDraw.Draw(img)
    if name == "twine":                           # wound crosswise in green jute
        pen.rectangle([0, 0, w, h], fill="#3F6B2C")
        rng = np.random.default_rng(3)
        for k in range(-24, 60):
            x, tone = k * 14, rng.choice(["#5C8F3C", "#6FA54A", "#4F7F35"])
            pen.line([(x, 0), (x + 150, h)], fill="#2A4A1E", width=13)
            pen.line([(x, 0), (x + 150, h)], fill=tone, width=8)
        for k in range(-24, 60, 2):
            x = k * 14
            pen.line([(x + 150, 0), (x, h)], fill="#2A4A1E", width=12)
            pen.line([(x + 150, 0), (x, h)], fill="#7DB457", width=7)
    elif name == "bee":
        for k in range(8):
            pen.rectangle([0, k * h // 8, w, (k + 1) * h // 8], fill=YELLOW if k % 2 else BLACK)
    elif name.startswith("chain"):                # four papers side by side: one for each cracker
        for k, colour in enumerate([RED, "#C41F18", "#E33A22", "#B8181A"] if name == "chain-red" else [GREEN, YELLOW, PINK, BLUE]):
            x = k * w // 4
            pen.rectangle([x, 0, x + w // 4, h], fill=colour)
            pen.rectangle([x, h // 10, x + w // 4, h // 4], fill=GOLD)
            motif(pen, "star", x + w // 8, h * 5 // 8, h * .16, MAROON, GOLD)
    elif name == "discs":                         # two wheels of a rolled tube
        for k, (light, dark, heart) in enumerate([(PINK, MAROON, YELLOW), (GREEN, FOREST, RED)]):
            x, y = w // 4 + k * w // 2, h // 2
            pen.rectangle([k * w // 2, 0, (k + 1) * w // 2, h], fill=dark)
            a = np.linspace(0, 2 * np.pi * 6, 400)
            r = h * (.16 + .33 * a / a[-1])
            pen.line([(x + np.sin(t) * q, y - np.cos(t) * q) for t, q in zip(a, r)], fill=light, width=int(h * .036))
            pen.ellipse([x - h * .15, y - h * .15, x + h * .15, y + h * .15], fill=heart)
            pen.polygon(wheel(x, y, h * .13, 8, .4), fill=dark)
    elif name == "mouths":                        # tubes under thin paper; one for each quarter of its width, two high
        pen.rectangle([0, 0, w, h], fill="#B98A52")
        for i in range(4):
            for j in range(2):
                x, y, r = (i + .5) * w / 4, (j + .5) * h / 2, h * .21
                pen.ellipse([x - r, y - r, x + r, y + r], fill="#E9CFA2", outline="#7A5227", width=6)
                pen.ellipse([x - r * .72, y - r * .72, x + r * .72, y + r * .72], fill="#3A281A")
    elif name == "tail":                          # half a wheel of feathers
        pen.rectangle([0, 0, w, h], fill=NAVY)
        for far, size, count in ((.9, .13, 13), (.66, .11, 10), (.44, .09, 7)):
            for t in np.linspace(-np.pi / 2 + .1, np.pi / 2 - .1, count):
                x, y = w / 2 + np.sin(t) * far * h, h - np.cos(t) * far * h
                pen.line([(w / 2, h), (x, y)], fill=GREEN, width=5)
                for r, colour in ((size, GREEN), (size * .72, GOLD), (size * .5, AQUA), (size * .3, NAVY)):
                    pen.ellipse([x - r * h, y - r * h, x + r * h, y + r * h], fill=colour)
        pen.pieslice([w / 2 - h * .26, h * .74, w / 2 + h * .26, h * 1.26], 180, 360, fill=BLUE)
    return img


@cache
def write():
    """Beside the other pictures that models share."""
    sheet = Image.new("RGB", (SIZE, SIZE), WHITE)
    for i, name in enumerate(NAMES):
        img = printed(*PRINTS[name]) if name in PRINTS else other(name)
        sheet.paste(img.resize((WIDE, HIGH), Image.LANCZOS), (i % 4 * WIDE, i // 4 * HIGH))
    folder = os.path.join(places.MODELS, "props", "textures")
    os.makedirs(folder, exist_ok=True)
    sheet.quantize(192, dither=Image.Dither.NONE).convert("RGB").save(os.path.join(folder, "crackers.png"), optimize=True)
