"""Builds the named parts of the house: run blender house/build.py NAME ..."""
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

OUT = os.path.join(places.MODELS, "house")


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


def occluders(*meshes):
    """Door frames cover the walls' edges and would smear shade over them, so they don't count."""
    return [(a[0], a[4], a[2]) for by_node in meshes for node, by in by_node.items() if " doors" not in node
            for mat, a in by.items() if mat not in ("glass", "leaves", "drape")]


def draw(name, models, drawn):
    """(model, meshes), drawn only once: some are shaded by others."""
    if name not in drawn:
        function, _, *how = models[name]
        model = shapes.Model(name, **(how[0] if how else {}))
        function(model)
        if name.startswith("furnish"):
            model.part_small_things(.27, 18)      # a third of it indoors
        visible = {node for node, _ in model.chunks}
        model.nodes = {n: v for n, v in model.nodes.items() if n in visible or v["role"]}
        if name in charts.SIZES:
            next(iter(model.nodes.values()))["extra"]["light"] = charts.lay(model)
        drawn[name] = model, gather(model)
    return drawn[name]


def make(name, models, drawn):
    start = time.time()
    model, meshes = draw(name, models, drawn)
    baked = {node: dict(by) for node, by in meshes.items()}
    if name not in charts.SIZES:                  # the others get theirs from the light that is baked for them
        occlusion.bake(baked, occluders(meshes, *(draw(n, models, drawn)[1] for n in models[name][1])))
    local(model, baked)
    figures = glb.write(os.path.join(OUT, name + ".glb"), model.nodes, baked)
    print("%-28s %7d triangles %5d kB %3d draws %5.1f s" % (name, figures["triangles"], figures["bytes"] // 1024, figures["draws"], time.time() - start), flush=True)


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
    from sources import listed
    models, drawn = listed("house"), {}
    for name in sys.argv[sys.argv.index("--") + 1:]:
        if callable(models[name]):
            models[name]()
        else:
            make(name, models, drawn)
    sys.stdout.flush()
    os._exit(0)          # Blender's own farewell stumbles over the worker processes
