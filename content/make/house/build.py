"""Builds everything that has changed:  blender -b --python build.py [-- name ...]"""
import hashlib
import importlib
import json
import os
import sys
import time
import numpy as np

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.dirname(HERE)]
import charts       # noqa: E402
import glb          # noqa: E402
import places       # noqa: E402
import occlusion    # noqa: E402
import shapes       # noqa: E402
import textures     # noqa: E402

OUT = os.path.join(places.MODELS, "house")
# file -> (module, function, what else shades it[, how it is drawn])
MODELS = {
    "structure": ("structure", "build", []),
    "structure-middle": ("middle", "build", [], dict(plain=True)),
    "structure-far": ("far", "build", []),
    "curtains-middle": ("middle", "curtains", ["structure"], dict(plain=True)),
    "yard": ("yard", "build", ["structure"]),
    "yard-middle": ("yard", "build", ["structure"], dict(twins=True)),
    "front-plot": ("yard", "front_plot", []),
    "front-plot-middle": ("yard", "front_plot", [], dict(twins=True)),
    "furnish-basement": ("rooms", "basement", ["structure"]),
    "furnish-ground": ("rooms", "ground", ["structure"]),
    "furnish-first": ("rooms", "first", ["structure"]),
    "furnish-top": ("rooms", "top", ["structure"]),
}


def gather(model):
    """node -> material -> welded arrays."""
    out = {}
    for (node, mat), chunks in model.chunks.items():
        n, tris = 0, []
        for c in chunks:
            tris.append(c[4] + n)
            n += len(c[0])
        arrays = [np.concatenate([c[i] for c in chunks]) for i in range(4)]
        out.setdefault(node, {})[mat] = glb.weld(*arrays, np.concatenate(tris))
    return out


def fingerprint(nodes, *meshes):
    h = hashlib.sha1(repr(sorted(nodes.items())).encode())
    for by_node in meshes:
        for node, by in sorted(by_node.items()):
            for mat, arrays in sorted(by.items()):
                h.update(("%s %s" % (node, mat)).encode())
                for a in arrays:
                    h.update(glb.steps(a, 1e-3).tobytes())
    for name in ("glb.py", "charts.py", "occlusion.py", "palette.py", "../gltf.py", "../colours.py"):
        with open(os.path.join(HERE, name), "rb") as f:
            h.update(f.read())
    return h.hexdigest()


def occluders(*meshes):
    """Door frames cover the walls' edges and would smear shade over them, so they don't count."""
    return [(a[0], a[4], a[2]) for by_node in meshes for node, by in by_node.items() if " doors" not in node
            for mat, a in by.items() if mat not in ("glass", "leaves", "drape")]


def main(only):
    start = time.time()
    os.makedirs(os.path.join(OUT, "textures"), exist_ok=True)
    textures.write(os.path.join(OUT, "textures"))
    stamps_path = os.path.join(places.scratch("house"), "stamps.json")
    stamps = json.load(open(stamps_path)) if os.path.exists(stamps_path) else {}
    made = {}

    def make(name, module, function, _=(), how={}):
        if name not in made:
            model = shapes.Model(name, **how)
            getattr(importlib.import_module(module), function)(model)
            if name.startswith("furnish"):
                model.part_small_things(.27, 18)      # a third of it indoors
            drawn = {node for node, _ in model.chunks}
            model.nodes = {n: v for n, v in model.nodes.items() if n in drawn or v["role"]}
            if name in charts.SIZES:
                next(iter(model.nodes.values()))["extra"]["light"] = charts.lay(model)
            made[name] = (model, gather(model))
        return made[name]

    jobs = dict(MODELS)
    fittings = importlib.import_module("fittings")
    jobs.update({"fitting-" + n: ("fittings", f, ["structure"]) for n, f in fittings.ALL.items()})
    for name, (module, function, near, *how) in jobs.items():
        if only and not any(o in name for o in only):
            continue
        model, meshes = make(name, module, function, near, *how)
        around = [make(n, *jobs[n])[1] for n in near]
        mark = fingerprint(model.nodes, meshes, *around)
        path = os.path.join(OUT, name + ".glb")
        if stamps.get(name, {}).get("mark") == mark and os.path.exists(path):
            continue
        t = time.time()
        baked = {node: dict(by) for node, by in meshes.items()}
        if name not in charts.SIZES:                  # the others get theirs from the light that is baked for them
            occlusion.bake(baked, occluders(meshes, *around))
        local(model, baked)
        figures = glb.write(path, model.nodes, baked)
        stamps[name] = dict(mark=mark)
        json.dump(stamps, open(stamps_path, "w"), indent=1)
        print("%-28s %7d triangles %5d kB %3d draws %5.1f s" % (name, figures["triangles"], figures["bytes"] // 1024, figures["draws"], time.time() - t), flush=True)
    importlib.import_module("touch").write(os.path.join(HERE, "collision.json"))
    print("done in %.1f s" % (time.time() - start))


def local(model, meshes):
    """Nodes with a place are drawn where they stand; their points move into the node's own frame."""
    for node, by in meshes.items():
        n, chain = node, []
        while n:
            chain.append(model.nodes[n])
            n = model.nodes[n]["parent"]
        m = np.eye(4)
        for v in reversed(chain):
            a = np.radians(v["yaw"])
            t = np.array([[np.cos(a), 0, np.sin(a), v["at"][0]], [0, 1, 0, v["at"][1]], [-np.sin(a), 0, np.cos(a), v["at"][2]], [0, 0, 0, 1]])
            m = m @ t @ np.diag([*v["scale"], 1])
        if np.allclose(m, np.eye(4)):
            continue
        inv = np.linalg.inv(m)
        for mat, (p, nor, c, uv, f) in by.items():
            turned = nor @ m[:3, :3]
            by[mat] = (p @ inv[:3, :3].T + inv[:3, 3], turned / np.linalg.norm(turned, axis=1, keepdims=True), c, uv, f)


if __name__ == "__main__":
    main(sys.argv[sys.argv.index("--") + 1:] if "--" in sys.argv else [])
    sys.stdout.flush()
    os._exit(0)          # Blender's own farewell stumbles over the worker processes
