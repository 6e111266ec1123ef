"""The laptop on Tavren's desk, as one sees it from the chair: its keys have letters and its lid hangs in hinges."""
from fittings import picture_quad
from plan import HOUSE

DESK = 4.74                                     # its top
WIDTH, SCREEN = .342, 790 / 1080                # of the picture; its height by its width
THICK, KEY, TALL = .018, .019, .0022            # of the lower half; from key to key; above it
BACK = .046                                     # from the middle of the deck to that of the keys
LEAN = -8                                       # degrees that the lid leans back

# From left to right, with the width of those that are wider than one.
ROWS = ["` 1 2 3 4 5 6 7 8 9 0 - = :2", ":1.5 Q W E R T Y U I O P [ ] :1.5", ":1.75 A S D F G H J K L ; ' :2.25",
        ":2.25 Z X C V B N M , . / :2.75", ":1.25 :1.25 :1.25 :6.25 :1.25 :1.25 :1.25 :1.25"]

# Strokes through points of a grid, x 0 to 2 and y 0 to 4.
LETTERS = {c: s for c, s in (pair.split("=") for pair in (
    "A=00 03 14 23 20|02 22;B=00 04 14 23 12 02|12 21 10 00;C=24 04 00 20;D=00 04 14 23 21 10 00;E=24 04 00 20|02 12;F=24 04 00|02 12;"
    "G=24 04 00 20 22 12;H=04 00|24 20|02 22;I=14 10;J=24 20 00 01;K=04 00|24 02 20;L=04 00 20;M=00 04 12 24 20;N=00 04 20 24;"
    "O=00 04 24 20 00;P=00 04 24 22 02;Q=20 00 04 24 20|11 20;R=00 04 24 22 02 20;S=24 04 02 22 20 00;T=04 24|14 10;U=04 00 20 24;"
    "V=04 10 24;W=04 00 12 20 24;X=00 24|04 20;Y=04 12 24|12 10;Z=04 24 00 20;1=03 14 10;2=04 24 22 02 00 20;3=04 24 20 00|02 22;"
    "4=04 02 22|24 20;5=24 04 02 22 20 00;6=24 04 00 20 22 02;7=04 24 10;8=00 04 24 20 00|02 22;9=22 02 04 24 20 00;0=00 04 24 20 00|00 24"
).split(";"))}


def stroke(pen, a, b, y, width=.0005):
    """A line on top of a key."""
    (ax, az), (bx, bz) = a, b
    length = ((bx - ax) ** 2 + (bz - az) ** 2) ** .5
    ux, uz = (bx - ax) / length * width / 2, (bz - az) / length * width / 2
    ax, az, bx, bz = ax - ux, az - uz, bx + ux, bz + uz
    pen.poly([(ax - uz, y, az + ux), (bx - uz, y, bz + ux), (bx + uz, y, bz - ux), (ax + uz, y, az - ux)], "ivory", "paint", (0, 1, 0))


def letter(pen, name, x, y, z):
    at = lambda point: (x + (int(point[0]) - 1) * .0016, z + (int(point[1]) - 2) * .0012)
    for line in LETTERS.get(name, "").split("|"):
        points = line.split()
        for a, b in zip(points, points[1:]): stroke(pen, at(a), at(b), y)


def keys(pen):
    """For whoever sits before them: x to his right, z away from him."""
    deck = THICK
    pen.box(-.15, .15, deck - .001, deck + .0004, BACK - .056, BACK + .062, "charcoal", r=0, skip="-y")
    for i in range(14):                         # the low row below the screen
        pen.box(-.142 + i * .0203, -.142 + i * .0203 + .0185, deck, deck + TALL, BACK + .05, BACK + .0585, "slate", "paint", r=0, skip="-y")
    for row, line in enumerate(ROWS):
        x, z = -.1425, BACK + .039 - row * KEY
        for key in line.split():
            wide = float(key[1:]) * KEY if key[0] == ":" else KEY
            pen.box(x + .001, x + wide - .001, deck, deck + TALL, z - .0085, z + .0085, "slate", "paint", r=0, skip="-y")
            letter(pen, key, x + wide / 2, deck + TALL + .0002, z)
            x += wide


def laptop(model):
    (sx, sy, sz), (kx, _, kz) = HOUSE["laptop"]["screen"], HOUSE["laptop"]["keyboard"]
    w, h = WIDTH, WIDTH * SCREEN
    pen = model.pen("Laptop", role="laptop")
    with pen.at(kx, DESK, kz, yaw=180):
        pen.box(-w / 2 - .012, w / 2 + .012, .002, THICK, -.125, .147, "steel", "metal", r=.005)
        pen.box(-.058, .058, THICK - .001, THICK + .0003, -.115, -.03, "steel", "gloss", r=0, skip="-y")
        for x in (-.16, .13): pen.box(x, x + .03, 0, .003, -.11, -.1, "charcoal", r=0)
    small = model.pen("Laptop keys", parent="Laptop", hide_beyond=6, vanishes=1)
    with small.at(kx, DESK, kz, yaw=180): keys(small)
    with pen.at(sx, sy, sz, tilt=LEAN):
        pen.box(-w / 2 - .012, w / 2 + .012, -h / 2 - .026, h / 2 + .014, -.009, -.003, "steel", "metal", r=.004)
        pen.box(-w / 2 - .010, w / 2 + .010, -h / 2 - .026, h / 2 + .012, -.004, -.001, "charcoal", "gloss", r=.001, skip="-z")
        pen.tube([(-w * .42, -h / 2 - .029, -.004), (w * .42, -h / 2 - .029, -.004)], .007, "charcoal", 8, "gloss")
        pen.box(-.002, .002, h / 2 + .004, h / 2 + .008, -.002, -.0005, "slate", "gloss", r=0, skip="-z")
    pen = model.pen("Laptop screen", role="laptop screen")
    with pen.at(sx, sy, sz, tilt=LEAN):
        picture_quad(pen, w, h, "screen", ("teal", "marigold"))
    pen = model.pen("Desk things")
    pen.lathe([(.032, 0), (.038, .09), (.032, .09), (.03, .01)], "saffron", 10, 10.0, DESK, .62, "gloss")


MODELS = {"fitting-laptop": (laptop, ["structure"])}
