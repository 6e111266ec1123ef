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


class Described(Exception):
    """What a member of the family is made from."""


def as_(member, measures={}, face={}, paint={}):
    """The member's own build, face and colours, with changes."""
    def catch(*description): raise Described(*description)
    person, cast.Person = cast.Person, catch
    try:
        member()
    except Described as d:
        return [{**own, **change} for own, change in zip(d.args, (measures, face, paint))]
    finally:
        cast.Person = person


YOUNG = dict(age=0.0, droop=0.0, jowl=0.0)


def in_sari(who, cloth, border, thread="f2c14e", flowers="fbf6ea", blouse="8a2033", dark=BLACK):
    P = Person(*who)
    top = shirt(P, blouse, hem=1.09, ease=0.0105, loose=0.016, hang=0.0, sleeve_to=0.66, wide=0.002, neck=neckline(P.body, 0.092, 0.075, 0.05), triangles=1300)
    k = sari(P, top, cloth, border, thread, end=border)
    g.sprinkle(P, k.net, thread, rows=(2, -1, 1), cols=(0, None, 4), bones="skirt")
    g.sprinkle(P, k.pallu[:, 2:-2], thread, rows=(2, -4, 2), cols=(0, None, 3))
    necklace(P, top)
    shoes(P, "7c4a30", sole="5b3220", slip=True, low=True, height=0.06, thick=0.010)
    for side in ("Left", "Right"):
        ring_on(P, side, 0.95, ["e0b04a", "a3202f", "a3202f", "e0b04a"], count=4, surface="eyes", gap=0.006)
    finish(P)
    hair.bun(hair.combed(P.head, dark, parting="b3202c"), r=26, flowers=flowers)
    P.head.bindi("9c1f2e", 3.0)
    P.head.earrings("e0b04a", 4.5, 0.6)
    return P


def in_kurta(who, cloth, vest=None, trim="e0b04a"):
    P = Person(*who)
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
    return in_sari(as_(cast.dadi, dict(stoop=0.0, girth=0.94, waist=0.96), YOUNG, dict(hair=BLACK, brow=BLACK, kohl=0.8, lips="b5524a")), "d9dfe4", "5b2033")


def young_dada():
    P = in_kurta(as_(cast.dada, dict(stoop=0.0, belly=0.0, waist=0.98), dict(YOUNG, ear=1.1), dict(hair=BLACK, brow=BLACK)), "f4efe2", "4a4f58", "e9e2d2")
    hair.short(P.head, BLACK, top=17, sides=5, quiff=9)
    P.head.moustache("241710", ((0, 8.5, 4.0), (11, 8.5, 5.6), (24, 4.6, 5.0), (36, 7.0, 3.2), (44, 14.5, 1.5)), 0.2)
    return P


def bride(): return in_sari(as_(cast.dorwenna, paint=dict(kohl=0.9, lips="b0303a")), "c2202e", "e0a63a", "f7d78a", blouse="9c1626")


def groom():
    P = in_kurta(as_(cast.dovil), "f6ead0", trim="c9973a")
    hair.short(P.head, BROWN, top=22, sides=6, quiff=12, part=-1)
    P.head.beard(BROWN, 7.0)
    P.head.moustache(BROWN, ((0, 8.5, 3.8), (10, 8.5, 5.2), (21, 4.5, 5.0), (30, -3.0, 4.2)))
    return P


def ancestor():
    """Dada's father had the same nose."""
    P = in_kurta(as_(cast.dada, dict(girth=1.06, stoop=0.0), dict(age=0.7, jaw=1.08, smile=0.1), dict(hair="8c857c", brow="6a635b")), "efe6d2", "3b3a3d", "efe6d2")
    hair.short(P.head, "8c857c", line=hair.MATURE, top=12, sides=7, quiff=4)
    P.head.moustache("77706a", ((0, 9.5, 5.0), (11, 9.5, 7.2), (24, 5.6, 7.0), (37, 9.0, 5.0), (48, 19.5, 2.0)), 0.2)
    return P


def ancestress():
    return in_sari(as_(cast.dadi, dict(stoop=0.0), dict(age=0.6, smile=0.2, jaw=1.02), dict(hair="6f6861")), "c7b49a", "4d2a2a", "8a7458", None, "5c3a34", "6f6861")


if __name__ == "__main__":
    os.makedirs(OUT, exist_ok=True)
    asked = sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else []
    for make in (young_dadi, young_dada, bride, groom, ancestor, ancestress):
        if not asked or make.__name__ in asked:
            p = build.ready(make())
            pieces = [q for q in p.pieces if q.key != "brow"]      # the picture has them
            p.write(os.path.join(OUT, make.__name__ + ".glb"), {"Body_LOD0": pieces}, p.picture)
            print(make.__name__, flush=True)
