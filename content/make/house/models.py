"""What the house is built of: file -> (how it is drawn, what else shades it[, for which kind of look])."""
import far
import middle
import rooms
import structure
import yard

MODELS = {
    "structure": (structure.build, []),
    "structure-middle": (middle.build, [], dict(plain=True)),
    "structure-far": (far.build, []),
    "curtains-middle": (middle.curtains, ["structure"], dict(plain=True)),
    "yard": (yard.build, ["structure"]),
    "yard-middle": (yard.build, ["structure"], dict(twins=True)),
    "front-plot": (yard.front_plot, []),
    "front-plot-middle": (yard.front_plot, [], dict(twins=True)),
    "furnish-basement": (rooms.basement, ["structure"]),
    "furnish-ground": (rooms.ground, ["structure"]),
    "furnish-first": (rooms.first, ["structure"]),
    "furnish-top": (rooms.top, ["structure"]),
}
