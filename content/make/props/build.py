"""Builds the named things: run blender props/build.py NAME ..."""
import json
import os
import sys
import numpy as np

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.dirname(HERE)]
import glb            # noqa: E402
import places         # noqa: E402
import shade          # noqa: E402
import shapes         # noqa: E402
import textures       # noqa: E402

OUT = os.path.join(places.MODELS, "props")


def gather(model):
    out = {}
    for (node, surface), chunks in model.chunks.items():
        start = np.cumsum([0] + [len(c[0]) for c in chunks])
        arrays = [np.concatenate([c[i] for c in chunks]) for i in range(4)]
        out.setdefault(node, {})[surface] = glb.weld(*arrays, np.concatenate([c[4] + s for c, s in zip(chunks, start)]))
    return out


def make(name, draw):
    """Its model, and beside it where one grips it, what it consists of and how large it is."""
    if not textures.bright:
        textures.write(os.path.join(OUT, "textures"))
    model = shapes.Model(name)
    draw(model)
    meshes = gather(model)
    points = np.concatenate([a[0] for by in meshes.values() for a in by.values()])
    low, high = points.min(0), points.max(0)
    shade.bake(meshes, float(np.clip(np.linalg.norm(high - low) * .3, .02, .12)), model.facts.pop("top", 1))
    for node, by in meshes.items():
        for surface, a in by.items():
            by[surface] = (a[0] - model.nodes[node][1], *a[1:])
    figures = glb.write(os.path.join(OUT, name + ".glb"), model.nodes, meshes)
    facts = dict(low=low.round(4).tolist(), high=high.round(4).tolist(), grip=model.facts.pop("grip", [0, 0, 0]),
                 children=[n for n in model.nodes if n != name], **model.facts, **figures)
    with open(os.path.join(OUT, name + ".json"), "w") as f:
        f.write(json.dumps(facts) + "\n")
    print("%-26s %5d triangles %2d draws %6.1f kB  %s" % (name, figures["triangles"], figures["draws"], figures["bytes"] / 1000, (high - low).round(3)))


if __name__ == "__main__":
    from sources import listed
    models = listed("props")
    for name in sys.argv[sys.argv.index("--") + 1:]:
        make(name, models[name])
