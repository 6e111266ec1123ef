"""What Dunmerra Style sells besides the market jacket: clothes for the player, and sunglasses."""
import numpy as np
import garments as g
from field import unit
from garments import box, buttons, collar, neckline, on_front, shirt, shirt_folds, shoes


def kurta(P, jeans):
    """Silk for the festivals, over jeans like everybody's."""
    s, b = P.body.s, P.body
    k = shirt(P, "17727a", hem=0.60, ease=0.013, hang=0.5, flare=0.05, sleeve_to=1.90, long=True, wide=0.010, over=[jeans], cuts=[g.slit(b, 0.82)], triangles=3300,
              folds=shirt_folds(s, 0.003), neck=neckline(b, 0.074, 0.068, 0.004, top=1.486),
              zones=[(lambda p: 0.62 * s + 0.012 - p[:, 1], "e2ac3c"), (lambda p: 0.030 - g.arm_end(b, 1.90)(p), "e2ac3c")])
    collar(P, k.field, "e2ac3c", band=True, gap=9)
    on_front(P, k.field, box(-0.021, 1.13, 0.021, 1.425), "e2ac3c", lift=0.0022)
    on_front(P, k.field, box(-0.015, 1.14, 0.015, 1.42), "0f565e", lift=0.0034)
    buttons(P, k.field, (1.38, 1.32, 1.26, 1.20), "f6d98a", r=0.0055)
    g.motifs(P, g.around(k.plain), "e9bd58", np.arange(0.70, 1.06, 0.085), 0.094, 0.0105, "flower",
             skip=lambda p: (np.abs(p[:, 0]) > 0.168 * s) & (p[:, 1] > 1.00 * s) | (np.abs(p[:, 2]) < 0.035) & (p[:, 1] < 0.88 * s))
    shoes(P, "9a3b2a", sole="4a2418", slip=True, low=True, height=0.07, thick=0.012)


def block_print(P, jeans):
    """Cotton with leaves, each pressed on by hand."""
    s, b = P.body.s, P.body
    t = shirt(P, "f4ead2", over=[jeans], hem=0.885, ease=0.014, hang=0.75, sleeve_to=0.64, wide=0.016, triangles=3000, folds=shirt_folds(s, 0.004, 1),
              neck=neckline(b, 0.074, 0.058, 0.004, top=1.486), zones=[(lambda p: 0.905 * s - p[:, 1], "2f4f8f"), (lambda p: 0.014 - g.arm_end(b, 0.64)(p), "2f4f8f")])
    collar(P, t.field, "2f4f8f")
    on_front(P, t.field, box(-0.013, 0.92, 0.013, 1.42), "e9dcbc", lift=0.002)
    buttons(P, t.field, (1.37, 1.28, 1.19, 1.10, 1.01), "8a5a34", r=0.0055)
    g.motifs(P, g.around(t.plain), "2f4f8f", np.arange(0.955, 1.36, 0.062), 0.066, 0.0125, "leaf",
             skip=lambda p: (np.abs(p[:, 0]) > 0.160 * s) | (np.abs(p[:, 0]) < 0.024) & (p[:, 2] > 0))
    shoes(P, "d9a441", sole="efe8da", laces="f4efe4")


OUTFITS = {"festival-kurta": kurta, "block-print-shirt": block_print}

EYEWEAR = {"amber-aviator": dict(colour="d9b25a", r=(26.0, 23.0), square=2.2, thick=1.0, drop=3.6, lens="c8741c", bar=True),
           "round-gold": dict(colour="e0b04a", r=(22.5, 22.0), square=2.0, thick=1.1, lens="2f6b4f"),
           "midnight-square": dict(colour="15161c", r=(26.5, 20.5), square=3.4, thick=2.1, lens="23283a")}


def eyewear(P, name):
    P.head.pieces = []
    P.head.glasses(**EYEWEAR[name])
    out, P.head.pieces = P.head.pieces, []
    for lens in out:
        if lens.surface == "lens":                      # flat glass, but it mirrors like a bulging one: sky above, ground below
            middle = lens.p.mean(0)
            lens.n = unit(lens.n + (lens.p - middle) * (0.55 / np.abs(lens.p - middle).max()))
    return out
