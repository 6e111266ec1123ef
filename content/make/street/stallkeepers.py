"""Who sells firecrackers at the festival's stalls."""
import numpy as np
import garments as g
import hair
from cast import finish, under_collar
from extras import pagri, sandals
from garments import buttons, collar, ring_on, shirt, shirt_folds, trousers
from sheet import blossoms, stripes
from townsfolk import BLACK, WORKING, someone


def cracker_seller():
    """Knows every fuse by its first name, and still jumps at the loud ones."""
    P = someone(dict(height=1.715, head=1.225, girth=1.05, shoulders=1.02, waist=1.10, belly=0.026, neck=0.96, arms=0.98),
                dict(age=0.35, eye_w=20.6, eye_up=11.4, eye_low=8.8, eye_tilt=0.8, iris=12.6, brow_thick=10.4, brow_arch=3.8, brow_y=25.4, jaw=1.10, chin=1.02, jowl=0.55, nose_size=1.16, nose_w=1.18, cheek=1.9, width=1.03, long=0.98, mouth_w=28.5, mouth_curve=5.8, lip_up=4.8, lip_low=6.8, smile=0.94, ear=1.16, brow_tilt=1.4),
                dict(iris="4a2c18", skin="99663f", hair=BLACK, shadow=0.12, blush=1.15),
                {"f6ead0": ("dfe8ea", "f3dcc0"), "8c1f3a": ("1f5a52", "3a2a6a"), "f2a32b": ("e0563a", "2f8f8a"), "f3efe6": (), "6b4028": (), "e8c05a": ()},
                [dict(skin="b9805a", hair="3a2c26"), dict(skin="7d5034")],
                {"8c1f3a": [(blossoms(0.040, 0.0065), "f2c65a", "f0d890", "f4b8c8")], "f2a32b": [(stripes(0.030, 0.006), "b3202c", "fbe3b0", "f6e6c0")]})
    s = P.body.s
    j = trousers(P, "f3efe6", ease=0.015, to=0.07, wide=(0.016, 0.010), folds=[g.rings(0.07, 0.26, 3.0, 0.003)], triangles=1200)
    # left out below the waistcoat, beside the arm that leans on the counter: there it would come through
    strap = lambda p: -np.min([0.0175 * s - np.abs(p[:, 0] + 0.1025 * s), 0.10 * s - np.abs(p[:, 1] - 1.35 * s), p[:, 2]], 0)
    k = shirt(P, "f6ead0", hem=0.58, ease=0.013, hang=0.5, flare=0.055, sleeve_to=1.62, long=True, wide=0.012, over=[j], cuts=[g.slit(P.body, 0.82), strap], triangles=2200, folds=shirt_folds(s, 0.0035), neck=under_collar(P.body))
    collar(P, k.field, "f6ead0", band=True, gap=7)
    v = g.vest(P, "8c1f3a", k, hem=0.93, triangles=1400)
    buttons(P, v.field, (1.24, 1.16, 1.08, 1.00), "e8c05a", r=0.0055)
    sandals(P, "6b4028", cross=True)
    ring_on(P, "Right", 0.95, ["b3202c", "e8c05a"], count=2, gap=0.005, r=0.0022)
    finish(P, toes=420)
    hair.short(P.head, BLACK, line=hair.MATURE, top=8, sides=5, quiff=0, loose=0)
    pagri(P, "f2a32b")
    P.head.moustache("241812", ((0, 11.0, 4.6), (11, 10.6, 6.6), (24, 7.0, 6.2), (35, 9.0, 3.6), (42, 15.0, 1.4)), 0.15)
    return P


MODELS = {"cracker-seller": (cracker_seller, WORKING)}
