"""Who plays badminton in the park."""
import garments as g
import hair
from cast import BLACK, finish, under_collar
from extras import cap
from garments import collar, neckline, on_back, on_front, shirt, shirt_folds, shoes, trousers
from townsfolk import someone

SHUTTLE = [(-.5, .5), (-.17, .42), (.17, .42), (.5, .5), (.16, -.28), (.10, -.46), (-.10, -.46), (-.16, -.28)]


def wristband(P, side, colour):
    a, c = (P.body.at(side + bone) for bone in ("LowerArm", "Hand"))
    g.seam(P, P.body.whole, a + (c - a) * 0.84, c - a, colour, width=0.042, lift=0.004, bones=side + "LowerArm", n=18, within=0.06).lift = None


def champion():
    """Has won the park's cup twice, and mentions it once a day."""
    P = someone(dict(height=1.665, head=1.225, shoulders=0.92, girth=0.94, hips=0.99, waist=0.93, bust=0.015, neck=0.84, arms=0.93, hand=0.92),
                dict(eye_w=21.2, eye_up=12.0, eye_low=8.8, eye_tilt=2.0, iris=13.0, brow_thick=7.4, brow_arch=3.0, brow_y=25.0, nose_size=0.95, nose_w=1.04, jaw=0.93, chin=0.88, mouth_w=26.5, lip_up=5.2, lip_low=7.2, cheek=1.3, width=0.98, mouth_curve=5.2, smile=0.82, brow_tilt=1.8),
                dict(iris="4c2c17", skin="a8724c", hair=BLACK, lips="a9564c", blush=1.3),
                {"e8562f": (), "24304f": (), "fbf8f0": (), "f2b53a": ()})
    s = P.body.s
    neck = neckline(P.body, 0.080, 0.078, 0.014, 1.4)
    j = trousers(P, "24304f", ease=0.008, folds=[g.rings(0.07, 0.16, 2.0, 0.002)], zones=g.ribbon(P, "leg", 0.012, "f2b53a", "24304f"), triangles=1300)
    t = shirt(P, "e8562f", over=[j], hem=0.915, ease=0.011, hang=0.45, sleeve_to=0.52, wide=0.010, folds=shirt_folds(s, 0.003), neck=neck, triangles=1900,
              zones=[*g.ribbon(P, "arm", 0.016, "fbf8f0", "e8562f"), ((neck, 0.012), "fbf8f0")])
    on_back(P, t.field, [(x * 0.11, 1.23 + y * 0.15) for x, y in SHUTTLE], "fbf8f0", lift=0.0036, grain=0.022)
    wristband(P, "Right", "fbf8f0")
    shoes(P, "fbf8f0", sole="f2b53a", laces="e8562f")
    finish(P)
    cap(P, "fbf8f0", "e8562f", high=9.0)
    h = hair.combed(P.head, BLACK, gather=(0, 74, -98), thick=9)
    hair.tail(h, h.goal + h.away * 5, h.away + (0, -0.1, 0), 165, 21, band="e8562f", strands=7, seed=4)
    return P


def veteran():
    """Plays before work, after work, and in his sleep."""
    P = someone(dict(height=1.745, head=1.225, girth=0.99, shoulders=1.04, waist=1.04, belly=0.014, arms=1.02, legs=0.93, hips=0.97),
                dict(age=0.42, brow_thick=10.4, brow_arch=3.2, brow_y=25.0, jaw=1.06, chin=1.04, nose_size=1.12, nose_w=1.14, nose_bridge=0.8, cheek=1.3, eye_w=20.0, eye_up=10.8, eye_low=8.4, iris=12.2, width=1.0, long=1.02, mouth_w=27, mouth_curve=5.4, smile=0.86, ear=1.16, brow_tilt=1.6),
                dict(iris="4a2c18", skin="94603f", hair=BLACK, shadow=0.14, blush=1.1),
                {"2f8f8a": (), "fbf8f0": (), "2b3342": (), "f2b53a": ()})
    s = P.body.s
    j = trousers(P, "2b3342", ease=0.008, wide=(0.002, 0.006), folds=[g.rings(0.06, 0.18, 2.0, 0.003, 2)], zones=g.ribbon(P, "leg", 0.014, "fbf8f0", "2b3342"), triangles=1500)
    t = shirt(P, "2f8f8a", over=[j], hem=0.885, ease=0.014, hang=0.6, sleeve_to=0.68, wide=0.016, folds=shirt_folds(s, 0.004, 1), neck=under_collar(P.body), triangles=2000,
              zones=[(lambda p: 0.028 - g.arm_end(P.body, 0.68)(p), "f2b53a")])
    collar(P, t.field, "fbf8f0")
    on_back(P, t.field, [(x * 0.13, 1.22 + y * 0.17) for x, y in SHUTTLE], "fbf8f0", lift=0.0036, grain=0.022)
    on_front(P, t.field, [(0.085 + x * 0.040, 1.27 + y * 0.050) for x, y in SHUTTLE], "fbf8f0", lift=0.0025, grain=0.02)
    wristband(P, "Right", "f2b53a")
    shoes(P, "fbf8f0", sole="2b3342", laces="2f8f8a")
    finish(P)
    hair.short(P.head, BLACK, line=hair.MATURE, top=12, sides=5, quiff=5, part=1, parted=28, count=14, groove=1.6, grey="6e6862")
    P.head.moustache("1f1611", ((0, 12.0, 4.2), (10, 11.4, 5.6), (20, 9.0, 5.2), (29, 6.0, 3.0)), 0.05)
    return P


MODELS = {"champion": (champion, 1), "veteran": (veteran, 1)}
