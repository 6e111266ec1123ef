#!/usr/bin/python3
"""Remembers from which sources the models were built, in a small file for each below stamps/: branches that each add a model
meet without a conflict. Where both changed the same one, its file keeps a line of each, and it counts as old.

Run: stamps.py tells what is built from older sources; stamps.py KIND[/NAME] ... takes models as they are."""
import gc
import hashlib
import os
import sys

sys.dont_write_bytecode = True
import places                                           # noqa: E402
from sources import ALL, MODELS, Sources, makers        # noqa: E402

gc.disable()                # it would go through the trees of all scripts again and again, and nothing here becomes free
STAMPS = os.path.join(places.MAKE, "stamps")
# Scripts of these list their models one by one. Sources: the folders in which Python looks for what they import.
SINGLE = dict(house=Sources("house", "pictures"), people=Sources("people"), props=Sources("props", "motion", "people"), street=Sources("street", "people"))
# These are built as a whole, from all that these scripts lead to ...
WHOLE = dict(
    pictures=(Sources("pictures"), "pictures/make", *("pictures/%s.py" % name for name in ("childhood", "folk", "photographs", "posters", "reflections", "woven"))),
    particles=(Sources(), "particles/make.py"),
    halls=(Sources("house", "halls", "pictures"), "halls/build.py", "halls/placards.py"),
    motion=(Sources("motion", "people"), "motion/cut.py", "motion/dog.py"),
    kerb=(Sources(), "town/kerb.py"),
    town=(Sources(), "town/build.py", "town/atlas.py"),
    traffic=(Sources("traffic"), "traffic/build.py", *("vehicles/designs/%s.py" % name for name in ("sedan", "minivan", "rickshaw", "scooter", "cycle"))))
# ... or from files, the town from both.
FILES = dict(
    town=["town/kerb.npz"],
    light=["../models/house/%s.glb" % name for name in ("structure", "yard", "furnish-basement", "furnish-ground", "furnish-first", "furnish-top")],
    map=["colours.py", "pictures/ink.py", "town/ground.py", "town/fields.py", "town/solids.json", "world/map_picture.py", "world/world.json"])
KINDS = (*SINGLE, *(WHOLE | FILES), "vehicles")


def names(kind):
    """A kind's models, "" for one that is built as a whole. Of the vehicles, those that were built before."""
    if kind == "vehicles":
        return sorted(os.listdir(os.path.join(STAMPS, kind)))
    return [name for models in makers(kind).values() for name in models] if kind in SINGLE else [""]


def mark(kind, name):
    marks = []
    if kind in WHOLE:
        sources, *scripts = WHOLE[kind]
        marks.append(sources.mark(*((path, ALL) for path in scripts)))
    if kind in FILES:
        h = hashlib.sha1()
        for file in FILES[kind]:
            with open(os.path.join(places.MAKE, file), "rb") as f:
                h.update(f.read())
        marks.append(h.hexdigest())
    if marks:
        return " ".join(marks)
    if kind == "vehicles":
        return Sources().mark(("vehicles/one.py", "main"), (f"vehicles/designs/{name}.py", ALL))
    script = next(path for path, models in makers(kind).items() if name in models)
    return SINGLE[kind].mark((f"{kind}/build.py", "make"), (script, MODELS + name))


def file(kind, name):
    return os.path.join(STAMPS, kind, name) if name else os.path.join(STAMPS, kind)


def old(kind, name):
    if not os.path.exists(file(kind, name)):
        return True
    with open(file(kind, name)) as f:
        return f.read() != mark(kind, name) + "\n"


def keep(kind, name, built=None):
    os.makedirs(os.path.dirname(file(kind, name)), exist_ok=True)
    with open(file(kind, name), "w") as f:
        f.write((built or mark(kind, name)) + "\n")


def main(words):
    for word in words:
        kind, _, name = word.partition("/")
        for one in [name] if name else names(kind):
            keep(kind, one)
    late = {kind: [name for name in names(kind) if old(kind, name)] for kind in KINDS}
    for kind, some in late.items():
        if some:
            print("built from older sources: run content/make/build", kind, *some)
    if not any(late.values()):
        print("models are up to date")
    return any(late.values())


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
