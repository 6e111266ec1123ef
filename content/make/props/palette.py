"""The few surfaces that things in hands wear."""
from colours import COLOURS, blend, linear, srgb  # noqa: F401

# Colour lies in the vertices, so a surface is only how it shines, and perhaps a small grey detail; metres: how much one repeat covers.
SURFACES = dict(
    paint=dict(rough=0.85),
    satin=dict(rough=0.55),
    gloss=dict(rough=0.3),
    glaze=dict(rough=0.14),                                  # wet, fired or polished
    rice=dict(rough=0.5, texture="rice", metres=0.055),
    bread=dict(rough=0.75, texture="bread", metres=0.15),
    clay=dict(rough=0.85, texture="grain", metres=0.05),
    leather=dict(rough=0.5, texture="grain", metres=0.045),
    weave=dict(rough=0.95, texture="weave", metres=0.022, two_sided=True),
    metal=dict(rough=0.26, metal=0.85),
    polish=dict(rough=0.3, metal=0.6),                       # metal that is turned about, so no room is painted into it
    glass=dict(rough=0.06, alpha=0.24, two_sided=True),
    water=dict(rough=0.04, alpha=0.42, two_sided=True),
    visor=dict(rough=0.08, alpha=0.34, two_sided=True),
    net=dict(rough=0.7, two_sided=True),
    screen=dict(rough=0.12, glow=0.9, tint=(0.012, 0.016, 0.028)),
)
UNSHADED = ("glass", "water", "visor", "screen")
