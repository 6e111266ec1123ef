"""Nobody walks or drives on the water of the park's pond: its shore ends where the stones lie."""
from solids import UNSEEN, disc

MIDDLE, STONES = (-2, 0.05, 58), 9.2    # metres to their outer side; town/ground.py and town/grounds.py draw it there
HEIGHT = 3.0                            # metres: more than one jumps from a car's roof


def build(scenes):
    cell = scenes["Town/Neighbourhood"]
    scenes.files["solids/pond"] = disc(STONES, HEIGHT)
    path = cell.add("OUTDOOR - Neighbourhood/Pond", MIDDLE, layer=UNSEEN)
    cell.on(path, "Collider", kind="Hull", mesh="solids/pond")
