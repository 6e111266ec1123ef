"""The surfaces that every model of the house shares."""
from colours import COLOURS, blend, linear  # noqa: F401

# The colour itself lies in the vertices, so a material is only a surface: roughness, metal, detail texture.
# metres: how much of the world one repeat of the texture covers.
MATERIALS = dict(
    paint=dict(rough=0.85),
    gloss=dict(rough=0.32),
    metal=dict(rough=0.38, metal=0.75),
    plaster=dict(rough=0.92, texture="plaster", metres=2.4),
    tiles=dict(rough=0.45, texture="tiles", metres=2.4),
    glazed=dict(rough=0.28, texture="glazed", metres=1.2),
    cement=dict(rough=0.5, texture="cement", metres=0.8),
    octagon=dict(rough=0.4, texture="octagon", metres=0.9),
    planks=dict(rough=0.6, texture="planks", metres=1.6),
    wood=dict(rough=0.6, texture="wood", metres=0.7, grain=True),
    cloth=dict(rough=0.95, texture="cloth", metres=0.35),
    brick=dict(rough=0.9, texture="brick", metres=1.2),
    paving=dict(rough=0.85, texture="paving", metres=1.8),
    grass=dict(rough=0.95, texture="grass", metres=3.0),
    concrete=dict(rough=0.9, texture="plaster", metres=1.6),
    drape=dict(rough=0.95, texture="cloth", metres=0.35, two_sided=True),
    leaves=dict(rough=0.8, two_sided=True, shade=0.5),
    foliage=dict(rough=0.85, shade=0.5),          # crowns and bushes stay bright inside
    prints=dict(rough=0.9, texture="prints", two_sided=True),     # every pattern of prints.py, laid by hand
    glass=dict(rough=0.08, alpha=0.22, two_sided=True),
    glow=dict(rough=0.6, glow=1.6),
    lit=dict(rough=0.6, glow=0.35),               # large pale lamps: more would burn out
    screen=dict(rough=0.2, glow=0.9),
    below=dict(rough=0.6, texture="below.jpg", shade=0.4),       # what hangs on the walls, by its sheet
    above=dict(rough=0.6, texture="above.jpg", shade=0.4),
    mirrors=dict(rough=0.2, texture="mirrors.jpg", shade=0.4),
    photographs=dict(rough=0.45, texture="photographs.jpg", shade=0.4),
    woven=dict(rough=0.95, texture="woven.jpg", shade=0.7),
    media=dict(rough=0.2, glow=0.9, texture="game-sheet"),       # 8 x 8 frames, shown one by one
    film=dict(rough=0.2, glow=0.9, texture="film.jpg"),          # as views/film lays them
)
MATERIALS["window lights"] = dict(rough=0.2, glow=0.25)      # panes of the middle model; lit after dusk
UNSHADED = ("glow", "lit", "screen", "media", "film", "glass", "window lights")      # ambient shade would only dirty these
