"""Builds the files of the family: run blender people/build.py NAME ..."""
import os
import sys
import time

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.dirname(HERE)]
import places       # noqa: E402
import boutique     # noqa: E402
import cast         # noqa: E402
import levels       # noqa: E402
from piece import lay   # noqa: E402

OUT = os.path.join(places.MODELS, "people")


def ready(person):
    person.pieces += person.head.pieces
    person.head.pieces = []
    person.scalp()
    lay(person.pieces)
    person.shade()
    person.wear()
    return person


def path(name):
    return os.path.join(OUT, name + ".glb")


LOOSE = "headphones", "glasses"


def relative(name, draw):
    """One file for near by, at two levels and with what can be taken off as meshes of their own, and one for far."""
    p = ready(draw())
    meshes = {}
    for level, pieces in enumerate((p.pieces, levels.coarser(p, p.pieces, levels.MIDDLE, [*p.head.offsets, "Seated"]))):
        pieces = [q for q in pieces if q.key != "brow"]
        meshes["Body_LOD%d" % level] = [q for q in pieces if q.key not in LOOSE]
        for key in LOOSE:
            if off := [q for q in pieces if q.key == key]:
                meshes["%s_LOD%d" % (key.capitalize(), level)] = off
    yield name, p.write(path(name), meshes, p.picture)
    far = levels.coarser(p, p.pieces, levels.FARTHER, ["Seated"])
    yield name + "_far", p.write(path(name + "_far"), {"Body": far})


OUTFITS = ("himalayan-tee", "boxer", "market-jacket", *boutique.OUTFITS)    # "boxer" is the bare body with its glasses


def player(name, draw):
    """The bare body and each outfit at four levels; an outfit's file also has the body cut to it."""
    for outfit in OUTFITS:
        p = ready(draw(outfit))
        shapes = list(p.head.offsets)
        meshes = {}
        for i, plan in enumerate((None, levels.MIDDLE, levels.FAR, levels.LAST)):
            pieces = levels.coarser(p, p.pieces, plan, shapes if i == 1 else []) if plan else p.pieces
            pieces = [q for q in pieces if q.key != "brow"]
            worn = [q for q in pieces if outfit != "boxer" and q.surface == "cloth" and q.key != "bracelet"]
            meshes["Body_LOD%d" % i] = [q for q in pieces if not any(q is w for w in worn)]
            if worn:
                meshes["Garment_LOD%d" % i] = worn
        if outfit == "boxer":
            meshes["Glasses"] = cast.glasses(p)
        name = "tavren_" + outfit
        yield name, p.write(path(name), meshes, p.picture)
        if outfit == "himalayan-tee":
            far = levels.coarser(p, p.pieces, levels.FARTHER)
            yield "tavren_far", p.write(path("tavren_far"), {"Body": far})
        if outfit == "boxer":
            for worn in boutique.EYEWEAR:
                yield "tavren_" + worn, p.write(path("tavren_" + worn), {"Eyewear": boutique.eyewear(p, worn)})


def make(name, draw):
    start = time.time()
    os.makedirs(OUT, exist_ok=True)
    for file, made in (player if name == "tavren" else relative)(name, draw):
        print("%-24s %6d triangles %4d kB %d draws" % (file, made["triangles"], made["bytes"] // 1024, made["draws"]), flush=True)
    print("  %.0f s" % (time.time() - start), flush=True)


if __name__ == "__main__":
    from sources import listed
    models = listed("people")
    for name in sys.argv[sys.argv.index("--") + 1:]:
        make(name, models[name])
