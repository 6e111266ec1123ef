"""Remembers from which sources the models were built: stamps.py KIND after a build; stamps.py --check complains."""
import hashlib
import os
import sys

KINDS = ("pictures", "particles", "house", "light", "halls", "motion", "props", "people", "street", "town", "map", "vehicles")
ALSO = dict(house=("pictures",), halls=("house", "pictures"), street=("people",))                  # what goes into them
MAKE = os.path.dirname(os.path.abspath(__file__))
FILE = os.path.join(MAKE, "stamps")
LIT = ("structure", "yard", "furnish-basement", "furnish-ground", "furnish-first", "furnish-top")


def sources(kind):
    if kind == "light":
        return together(["../models/house/%s.glb" % name for name in LIT])
    if kind == "map":
        return together(["colours.py", "pictures/ink.py", "town/ground.py", "town/fields.py", "town/solids.json", "world/map_picture.py", "world/world.json"])
    own = [os.path.join(folder, f) for folder in (kind, *ALSO.get(kind, ())) for f in sorted(os.listdir(os.path.join(MAKE, folder))) if f.endswith(".py")]
    if kind == "particles":
        return together(own)
    shared = ["colours.py", "gltf.py"] + ([] if kind in ("motion", "props", "people", "street", "vehicles") else ["world/world.json"])
    return together(own + shared)


def together(names):
    h = hashlib.sha1()
    for name in names:
        with open(os.path.join(MAKE, name), "rb") as f:
            h.update(f.read())
    return h.hexdigest()


def main(words):
    known = dict(line.split() for line in open(FILE)) if os.path.exists(FILE) else {}
    if words == ["--check"]:
        old = [k for k in KINDS if known.get(k) != sources(k)]
        print("models are built from older sources: run content/make/build " + " and ".join(old) if old else "models are up to date")
        return bool(old)
    known.update({k: sources(k) for k in words})
    with open(FILE, "w") as f:
        f.writelines("%s %s\n" % (k, known[k]) for k in KINDS if k in known)


if __name__ == "__main__":
    sys.exit(main(sys.argv[1:]))
