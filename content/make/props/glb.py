"""Writes models as .glb. Here, and only here, game coordinates meet the file's.

The game is left-handed (x right, y up, z ahead), the file right-handed: z of points, normals and
places is negated, triangles are reversed. A loader does the same again.
"""
import numpy as np
import gltf
from gltf import CORNERS, FLIP
from palette import SURFACES


def weld(p, n, c, uv, tris):
    """Join vertices that agree in everything."""
    key = np.c_[np.floor(p / 2e-5 + .377), np.floor(n * 80 + .377), np.floor(c * 600 + .377), np.floor(uv * 2000 + .377)].astype(np.int64)
    _, first, back = np.unique(key, axis=0, return_index=True, return_inverse=True)
    order = np.argsort(first)                     # keep drawing order: neighbours stay neighbours
    rank = np.empty_like(order)
    rank[order] = np.arange(len(order))
    first, tris = first[order], rank[back.reshape(-1)][tris]
    good = (tris[:, 0] != tris[:, 1]) & (tris[:, 1] != tris[:, 2]) & (tris[:, 0] != tris[:, 2])
    return p[first], n[first], c[first], uv[first], tris[good]


def material(name, textures):
    m = SURFACES[name]
    out = dict(name=name, pbrMetallicRoughness=dict(baseColorFactor=[*m.get("tint", (1, 1, 1)), m.get("alpha", 1)], metallicFactor=m.get("metal", 0), roughnessFactor=m["rough"]))
    if "texture" in m:
        out["pbrMetallicRoughness"]["baseColorTexture"] = dict(index=textures.index(m["texture"]))
    if "alpha" in m:
        out["alphaMode"] = "BLEND"
    if m.get("two_sided"):
        out["doubleSided"] = True
    if "glow" in m:
        out["emissiveFactor"] = [m["glow"] * 0.5] * 3
        out["extras"] = dict(glow=m["glow"])
    return out


def write(path, nodes, meshes):
    """nodes: name -> (parent, place); meshes: node -> surface -> (P, N, C, UV, F). Returns figures."""
    buf, used, out_nodes, out_meshes, order = gltf.Buffer(), [], [], [], list(nodes)
    triangles = 0
    for name, (parent, at) in nodes.items():
        node = dict(name=name)
        if any(at):
            node["translation"] = [at[0], at[1], -at[2]]
        prims = []
        for surface, (p, n, c, uv, f) in sorted(meshes.get(name, {}).items()):
            if surface not in used:
                used.append(surface)
            attributes = dict(POSITION=buf.put(gltf.steps(p * FLIP, 32768), "VEC3", CORNERS, bounds=True),
                              NORMAL=buf.put(gltf.normals(n * FLIP), "VEC3", CORNERS, True),
                              COLOR_0=buf.put(gltf.colours(c[:, :4]), "VEC4", CORNERS, True))
            if surface == "screen" or "texture" in SURFACES[surface]:
                attributes["TEXCOORD_0"] = buf.put(gltf.steps(uv, 4096), "VEC2", CORNERS)
            prims.append(dict(attributes=attributes, indices=buf.triangles(f[:, ::-1], len(p)), material=used.index(surface)))
            triangles += len(f)
        if prims:
            node["mesh"] = len(out_meshes)
            out_meshes.append(dict(name=name, primitives=prims))
        out_nodes.append(node)
    for i, name in enumerate(order):
        if nodes[name][0]:
            out_nodes[order.index(nodes[name][0])].setdefault("children", []).append(i)
    textures = sorted({SURFACES[m]["texture"] for m in used if "texture" in SURFACES[m]})
    more = {}
    if textures:          # shared by all files, so they lie beside them
        more = dict(images=[dict(uri="textures/%s.png" % t, name=t) for t in textures],
                    samplers=[dict(magFilter=9729, minFilter=9987, wrapS=10497, wrapT=10497)],
                    textures=[dict(source=i, sampler=0) for i in range(len(textures))])
    size = gltf.save(path, buf, out_nodes, meshes=out_meshes, materials=[material(m, textures) for m in used], **more)
    return dict(triangles=triangles, draws=sum(len(m["primitives"]) for m in out_meshes), bytes=size)
