"""Writes models as .glb. Here, and only here, game coordinates meet the file's.

The game is left-handed (x east, y up, z north), the file format right-handed. `mirror` negates z
of positions and normals, turns yaw round and reverses the order of each triangle.
A loader does the same again: z = -z, quaternion (x, y, z, w) = (-x, -y, z, w), triangles reversed.
"""
import numpy as np
import gltf
from gltf import CORNERS, FLIP
from palette import MATERIALS


def mirror(points, normals, tris):
    return points * FLIP, normals * FLIP, tris[:, ::-1]


def rotation(yaw):
    """Quaternion of a turn about the upright axis, already mirrored."""
    a = np.radians(yaw) / 2
    return [0, float(-np.sin(a)), 0, float(np.cos(a))]


def steps(values, size):
    """Whole steps; the odd offset keeps round numbers away from the edge, where the last bit would decide."""
    return np.floor(values / size + 0.3771).astype(np.int64)


def weld(points, normals, colours, uvs, tris):
    """Join vertices that agree in everything."""
    key = np.c_[steps(points, 2e-4), steps(normals, 1 / 60), steps(colours, 1 / 255), steps(uvs[:, :2], 5e-4), steps(uvs[:, 2:], 6e-5)]
    _, first, back = np.unique(key, axis=0, return_index=True, return_inverse=True)
    tris = back.reshape(-1)[tris]
    good = (tris[:, 0] != tris[:, 1]) & (tris[:, 1] != tris[:, 2]) & (tris[:, 0] != tris[:, 2])
    return points[first], normals[first], colours[first], uvs[first], tris[good]


def material(name, textures):
    m = MATERIALS[name]
    pbr = dict(baseColorFactor=[1, 1, 1, m.get("alpha", 1)], metallicFactor=m.get("metal", 0), roughnessFactor=m["rough"])
    if "texture" in m:
        if m["texture"] not in textures:
            textures.append(m["texture"])
        pbr["baseColorTexture"] = dict(index=textures.index(m["texture"]))
    out = dict(name=name, pbrMetallicRoughness=pbr)
    if "alpha" in m:
        out["alphaMode"] = "BLEND"
    if m.get("two_sided"):
        out["doubleSided"] = True
    if "glow" in m:
        out["emissiveFactor"] = [min(m["glow"], 1.0) * 0.5] * 3
        out["extras"] = dict(glow=m["glow"])
    return out


def write(path, nodes, meshes):
    """nodes: name -> place; meshes: node -> material -> (P, N, C, UV, F). Returns figures for the summary."""
    buf, textures, materials = gltf.Buffer(), [], []
    order = list(nodes)
    out_nodes, out_meshes, figures = [], [], dict(triangles=0, vertices=0)
    for name in order:
        n = nodes[name]
        node = dict(name=name)
        if any(n["at"]):
            node["translation"] = [n["at"][0], n["at"][1], -n["at"][2]]
        if n["yaw"]:
            node["rotation"] = rotation(n["yaw"])
        if n["scale"] != (1, 1, 1):
            node["scale"] = list(n["scale"])
        if n["role"] or n["extra"]:
            node["extras"] = dict(role=n["role"], **n["extra"])
        prims = []
        for mat, (p, nor, c, uv, f) in sorted(meshes.get(name, {}).items()):
            if mat not in materials:
                materials.append(mat)
            p, nor, f = mirror(p, nor, f)
            c = np.c_[np.clip(c, 0, 1), np.ones(len(c))]
            attributes = dict(POSITION=buf.put(gltf.steps(p, 4096), "VEC3", CORNERS, bounds=True),
                              NORMAL=buf.put(gltf.normals(nor), "VEC3", CORNERS, True),
                              COLOR_0=buf.put(gltf.colours(c), "VEC4", CORNERS, True))
            if "texture" in MATERIALS[mat]:
                look = uv[:, :2] - np.floor(uv[:, :2].min(0)) if "metres" in MATERIALS[mat] else uv[:, :2]
                attributes["TEXCOORD_0"] = buf.put(gltf.steps(look, 4096), "VEC2", CORNERS)
            if uv.shape[1] > 2:                      # its place on the light map
                attributes["TEXCOORD_1"] = buf.put(gltf.steps(uv[:, 2:], 32768), "VEC2", CORNERS)
            prims.append(dict(attributes=attributes, indices=buf.triangles(f, len(p)), material=materials.index(mat)))
            figures["triangles"] += len(f)
            figures["vertices"] += len(p)
        if prims:
            node["mesh"] = len(out_meshes)
            out_meshes.append(dict(name=name, primitives=prims))
        out_nodes.append(node)
    for i, name in enumerate(order):
        parent = nodes[name]["parent"]
        if parent:
            out_nodes[order.index(parent)].setdefault("children", []).append(i)
    materials_out = [material(m, textures) for m in materials]
    more = {}
    if textures:          # shared by all files, so they lie beside them
        more = dict(images=[dict(uri="textures/" + (t if "." in t else t + ".png"), name=t) for t in textures],
                    samplers=[dict(magFilter=9729, minFilter=9987, wrapS=10497, wrapT=10497)],
                    textures=[dict(source=i, sampler=0) for i in range(len(textures))])
    size = gltf.save(path, buf, out_nodes, meshes=out_meshes, materials=materials_out, **more)
    figures.update(bytes=size, materials=materials, draws=sum(len(m["primitives"]) for m in out_meshes))
    return figures
