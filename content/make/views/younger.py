"""People as photographs on the walls show them, years ago or on a great day: blender -b --python younger.py
They are built into build/models, where only the pictures' tool finds them."""
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
MAKE = os.path.dirname(HERE)
sys.path[:0] = [os.path.join(MAKE, "people"), MAKE]
import build        # noqa: E402
import cast         # noqa: E402
import garments as g  # noqa: E402
import hair         # noqa: E402
from cast import BLACK, BROWN, Person, finish, necklace, sari, under_collar  # noqa: E402
from garments import buttons, collar, neckline, ring_on, shirt, shirt_folds, shoes, trousers  # noqa: E402

OUT = os.path.join(os.path.dirname(os.path.dirname(MAKE)), "build", "models", "people")


def in_sari(measures, face, paint, cloth, border, bun=26, flowers="fbf6ea", gold="f6c95a", blouse="8a2033"):
    P = Person(measures, face, paint)
    top = shirt(P, blouse, hem=1.09, ease=0.0075, hang=0.0, sleeve_to=0.66, wide=0.002, neck=neckline(P.body, 0.092, 0.075, 0.05), triangles=1300)
    k = sari(P, top, cloth, border, end=border)
    if gold:
        g.sprinkle(P, k.net, gold, rows=(2, -1, 1), cols=(0, None, 4), bones="skirt")
        g.sprinkle(P, k.pallu[:, 2:-2], gold, rows=(2, -4, 2), cols=(0, None, 3))
    necklace(P, top)
    shoes(P, "7c4a30", sole="5b3220", slip=True, low=True, height=0.06, thick=0.010)
    for side in ("Left", "Right"):
        ring_on(P, side, 0.95, ["e0b04a", "a3202f", "a3202f", "e0b04a"], count=4, surface="eyes", gap=0.006)
    finish(P)
    h = hair.combed(P.head, BLACK, parting="b3202c")
    hair.bun(h, r=bun, flowers=flowers)
    P.head.bindi("9c1f2e", 3.0)
    P.head.earrings("e0b04a", 4.5, 0.6)
    return P


def in_kurta(measures, face, paint, cloth, vest=None, trim="e0b04a"):
    P = Person(measures, face, paint)
    j = trousers(P, "f1e9da", ease=0.012, to=0.06, wide=(0.012, 0.008), folds=[g.rings(0.07, 0.24, 2.5, 0.003)])
    k = shirt(P, cloth, hem=0.56, ease=0.013, hang=0.5, flare=0.05, sleeve_to=1.90, long=True, wide=0.008, over=[j], cuts=[g.slit(P.body, 0.80)], triangles=3000,
              folds=shirt_folds(P.body.s, 0.003), neck=under_collar(P.body), zones=[(lambda p: 0.030 - g.arm_end(P.body, 1.90)(p), trim)])
    collar(P, k.field, trim, band=True, gap=9)
    over = g.vest(P, vest, k, hem=0.93) if vest else k
    buttons(P, over.field, (1.38, 1.31, 1.24, 1.16, 1.08, 1.00)[2 * bool(vest):], "e0b04a")
    shoes(P, "7c2a2a", sole="3d2417", slip=True, low=True, height=0.07, thick=0.012)
    finish(P)
    return P


def young_dadi():
    return in_sari(dict(height=1.575, head=1.210, shoulders=0.90, girth=0.94, hips=1.0, waist=0.96, bust=0.016, neck=0.84, arms=0.90, hand=0.9),
                   dict(eye_w=19.6, eye_up=11.0, eye_low=8.4, iris=11.4, brow_thick=5.2, brow_y=25.5, jaw=0.94, cheek=1.3, lip_up=4.6, lip_low=6.0, nose_size=0.88, mouth_w=24, mouth_curve=4.4, smile=0.5, long=0.95, chin=0.90),
                   dict(skin="cf9a76", hair=BLACK, kohl=0.8, lips="b5524a", blush=1.2), "d9dfe4", "5b2033")


def young_dada():
    P = in_kurta(dict(height=1.715, head=1.220, girth=0.92, shoulders=0.99, neck=0.94),
                 dict(eye_w=19.2, eye_up=10.4, eye_low=8.2, iris=11.0, brow_thick=9.0, brow_arch=2.4, brow_y=25.5, jaw=0.98, nose_size=1.02, nose_w=1.08, lip_up=3.8, lip_low=5.2, width=0.98, cheek=1.0, ear=1.08, smile=0.42),
                 dict(skin="b37d58", hair=BLACK, shadow=0.06), "f4efe2", "4a4f58", "e9e2d2")
    hair.short(P.head, BLACK, top=17, sides=5, quiff=9)
    P.head.moustache("241710", ((0, 8.5, 4.0), (11, 8.5, 5.6), (24, 4.6, 5.0), (36, 7.0, 3.2), (44, 14.5, 1.5)), 0.2)
    return P


def bride():
    """Dorwenna, on her day."""
    return in_sari(dict(height=1.646, head=1.236, shoulders=0.89, girth=0.93, hips=1.03, waist=0.92, bust=0.016, neck=0.82, arms=0.88, hand=0.90),
                   dict(eye_w=20.8, eye_up=12.4, eye_low=9.0, eye_tilt=2.2, iris=12.2, brow_thick=5.4, brow_arch=4.6, brow_y=26.5, brow_lift=1.8, nose_size=0.82, nose_tip=98.0, jaw=0.90, chin=0.86, mouth_w=22.5, lip_up=5.2, lip_low=6.6, lip_out=1.05, cheek=1.05, width=0.98, mouth_curve=4.0, smile=0.40),
                   dict(skin="dca882", hair=BLACK, kohl=0.9, lips="b0303a", blush=1.3), "c2202e", "e0a63a", blouse="9c1626")


def groom():
    P = in_kurta(dict(height=1.786, head=1.257, girth=1.01, shoulders=1.0),
                 dict(brow_thick=9.5, brow_arch=2.6, brow_y=26.0, jaw=1.04, eye_up=11.0, eye_low=8.8, iris=11.5, nose_size=1.0, nose_bridge=0.6, cheek=1.2, smile=0.45),
                 dict(skin="d19d78", hair=BROWN, blush=1.15), "f6ead0", trim="c9973a")
    hair.short(P.head, BROWN, top=22, sides=6, quiff=12, part=-1)
    P.head.beard(BROWN, 7.0)
    P.head.moustache(BROWN, ((0, 8.5, 3.8), (10, 8.5, 5.2), (21, 4.5, 5.0), (30, -3.0, 4.2)))
    return P


def ancestor():
    """Dada's father."""
    P = in_kurta(dict(height=1.70, head=1.22, girth=1.06, shoulders=1.02, belly=0.02),
                 dict(age=0.7, brow_thick=11.0, brow_arch=2.0, brow_y=26.0, jaw=1.10, nose_size=1.10, nose_w=1.15, eye_w=18.8, eye_up=9.6, eye_low=7.6, droop=0.2, width=1.02, cheek=1.1, mouth_w=26, smile=0.1),
                 dict(skin="a9734f", hair="8c857c", brow="6a635b"), "efe6d2", "3b3a3d", "efe6d2")
    hair.short(P.head, "8c857c", line=hair.MATURE, top=12, sides=7, quiff=4)
    P.head.moustache("77706a", ((0, 9.5, 5.0), (11, 9.5, 7.2), (24, 5.6, 7.0), (37, 9.0, 5.0), (48, 19.5, 2.0)), 0.2)
    P.head.wrinkles(0.6, 2)
    return P


def ancestress():
    P = in_sari(dict(height=1.55, head=1.20, shoulders=0.90, girth=1.02, hips=1.04, bust=0.016, neck=0.84, arms=0.92, hand=0.9),
                dict(age=0.6, eye_w=18.8, eye_up=10.0, eye_low=8.0, iris=11.0, brow_thick=5.6, brow_y=25.0, jaw=1.0, cheek=1.5, nose_size=0.94, mouth_w=24, mouth_curve=3.4, lip_up=4.2, lip_low=5.2, width=1.02, long=0.96, smile=0.2),
                dict(skin="c08a64", hair="6f6861", blush=1.0), "c7b49a", "4d2a2a", flowers=None, gold=None, blouse="5c3a34")
    P.head.wrinkles(0.6)
    return P


if __name__ == "__main__":
    os.makedirs(OUT, exist_ok=True)
    asked = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []
    for make in (young_dadi, young_dada, bride, groom, ancestor, ancestress):
        if not asked or make.__name__ in asked:
            p = build.ready(make())
            p.write(os.path.join(OUT, make.__name__ + ".glb"), {"Body_LOD0": p.pieces})
            print(make.__name__, flush=True)
