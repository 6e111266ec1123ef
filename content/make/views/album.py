"""The family's own photographs, which hang in the house: taken in this world, with these people."""
from math import radians, sin, cos

from sets import around


def row(s, people, x, z, step, yaw=180, y=0.05, bend=0.0):
    """Side by side as the camera sees them, the outer ones a little ahead; each a look, a state, a share of it, a smile."""
    for i, (look, state, share, smile) in enumerate(people):
        u = (i - (len(people) - 1) / 2) * step
        c, t = cos(radians(yaw)), sin(radians(yaw))
        ahead = bend * u * u
        s.person(look, (x - u * c + ahead * t, y, z + u * t + ahead * c), yaw + 9 * u, state, share, smile, sees="Camera")


def front(new, hour=15.6):
    s = new(hour)
    s.town("Neighbourhood", "Front")
    s.home()
    return s


def everybody(new):
    """All ten, Tavren and the dog before their house."""
    s = front(new, 10.5)
    row(s, [("papa", "Idle", .5, 70), ("neka", "Idle style 2", .3, 90), ("dovil", "Idle", .2, 80), ("dorwenna", "Idle style 1", .4, 90),
            ("chachi", "Idle", .1, 85), ("chacha", "Idle", .7, 95)], 7.1, -.95, .56, y=.5)
    row(s, [("mirvan", "Idle style 1", .2, 75), ("dada", "Elder idle", .3, 80), ("dadi", "Elder idle", .6, 95), ("oskira", "Idle", .4, 95),
            ("tavren_himalayan-tee", "Idle", .3, 95)], 7.1, -3.0, .66, bend=.04)
    s.dog((7.5, .05, -3.75), 186, "Alert", .4)
    s.camera((7.1, 1.75, -8.2), (7.1, 1.18, -2.4), 31)


def wedding(new):
    s = front(new, 16.6)
    s.person("groom", (6.82, .5, -.85), 172, "Idle", .2, 85, sees="Camera")
    s.person("bride", (7.42, .5, -.92), 192, "Idle style 1", .3, 90, sees="Camera")
    s.camera((7.1, 1.75, -3.6), (7.12, 1.66, -.85), 31)


def young_couple(new):
    """Fifty years ago, under the trees of the park."""
    s = new(9.6)
    s.town("Neighbourhood", "Centre")
    s.person("young_dada", (-30.3, .06, 64.9), 176, "Idle", .2, 35, sees="Camera")
    s.person("young_dadi", (-29.72, .06, 64.8), 190, "Idle style 1", .3, 55, sees="Camera")
    s.camera((-30.0, 1.45, 61.9), (-30.0, 1.3, 64.8), 28)


def best_friends(new):
    """Mirvan with Pibo."""
    s = front(new, 16.2)
    s.person("mirvan", (5.9, .05, -6.6), 196, "crouch", .5, 90, sees="Camera")
    s.dog((5.35, .05, -7.0), 176, "Alert", .3)
    s.camera((5.5, .75, -9.2), (5.62, .62, -6.6), 32)


def on_the_roof(new):
    """Tavren's arm holds the phone, Mirvan and Oskira push in."""
    s = front(new, 17.4)
    s.person("tavren_market-jacket", (6.6, 7.5, 3.4), 186, "Idle", .3, 95, sees="Camera")
    s.person("oskira", (7.12, 7.5, 3.15), 196, "dance", .1, 95, sees="Camera")
    s.person("mirvan", (6.05, 7.5, 3.65), 168, "yes", .3, 80, sees="Camera")
    s.camera((6.66, 9.3, 1.75), (6.6, 8.78, 3.4), 42)


def grandson(new):
    """Dadi and Tavren."""
    s = front(new, 10.2)
    s.person("dadi", (8.1, .05, -6.0), 172, "Elder idle", .4, 95, sees="Camera")
    s.person("tavren_himalayan-tee", (8.6, .05, -5.8), 194, "Idle", .2, 95, sees="Camera")
    s.camera((8.3, 1.5, -8.0), (8.36, 1.42, -5.9), 27)


def parents(new):
    s = front(new, 16.8)
    s.person("papa", (2.55, .05, -5.4), 178, "Idle", .3, 70, sees="Camera")
    s.person("neka", (3.1, .05, -5.5), 192, "Idle style 2", .2, 90, sees="Camera")
    s.camera((2.8, 1.5, -7.7), (2.82, 1.32, -5.4), 30)


def new_jeep(new):
    """Chacha, Chachi and what he polishes on Sundays."""
    s = front(new, 9.6)
    s.model("Jeep", "vehicles/family-trekker", (5.4, 0, -18.6), 112)
    s.person("chacha", (3.9, 0, -20.3), 184, "Idle", .3, 95, sees="Camera")
    s.person("chachi", (4.6, 0, -20.4), 196, "Idle style 1", .2, 85, sees="Camera")
    s.camera((4.3, 1.45, -25.2), (4.75, 1.0, -19.8), 32)


def champion(new):
    """Oskira after her first match."""
    s = new(9.2)
    s.town("Neighbourhood", "Front", "Centre", "West")
    at, yaw = (-30.0, .06, 79.0), 190
    s.mark("Hand", around(at, yaw, .2, 1.5, .22), yaw, -60)
    s.model("Racket", "props/racket", around(at, yaw, .2, 1.76, .32), yaw, pitch=70)
    s.person("oskira", at, yaw, "Idle", .3, 95, rightHand="Hand", sees="Camera")
    s.camera((-30.1, 1.2, 76.6), (-30.05, 1.14, 79.0), 34)


def good_boy(new):
    s = front(new, 16.0)
    s.dog((5.4, .05, -7.0), 184, "Alert", .3)
    s.camera((4.9, .75, -9.3), (5.36, .52, -7.0), 27)


def old_father(new): return old(new, "ancestor")


def old_mother(new): return old(new, "ancestress")


def old(new, who):
    s = new(9.6)
    s.town("Neighbourhood", "Centre")
    s.person(who, (-30, .06, 64.9), 180, "Elder idle", .2, 12, sees="Camera")
    s.camera((-30, 1.5, 63.0), (-30, 1.44, 64.9), 26)


ALBUM = dict(everybody=(everybody, "900x600"), wedding=(wedding, "480x640"), young_couple=(young_couple, "440x560"), best_friends=(best_friends, "560x420"),
             on_the_roof=(on_the_roof, "560x420"), grandson=(grandson, "400x480"), parents=(parents, "400x480"), new_jeep=(new_jeep, "560x420"),
             champion=(champion, "360x480"), good_boy=(good_boy, "360x360"), old_father=(old_father, "400x500"), old_mother=(old_mother, "400x500"))
FOLDER = "make/pictures/photographs/"
SETS = {FOLDER + name: build for name, (build, _) in ALBUM.items()}
SIZES = {FOLDER + name: size for name, (_, size) in ALBUM.items()}
