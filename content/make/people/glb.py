"""Writes people as .glb. Here, and only here, game axes meet the file's: z of points, normals and
joints is negated and triangles are turned round. Joints have no rest rotation."""
import numpy as np
import gltf
from gltf import CORNERS, FLIP

SURFACES = dict(skin=0.62, eyes=0.16, hair=0.5, cloth=0.92, lens=0.08)       # roughness
BOTH = ("hair", "cloth", "lens")                                   # seen from inside too: sleeves, collars, skirts
FINE = 32768                                                       # steps in a metre: faces are small
GLASS = 0.62                                                       # how much a lens covers


class Buffer(gltf.Buffer):
    def few(self, offsets):
        """A blend shape: only the vertices that move."""
        moves = np.flatnonzero(np.abs(offsets).max(1) > 4e-5)
        if not len(moves):
            moves = np.array([0])
        values = gltf.steps(offsets[moves], FINE)
        low, high = np.minimum(values.min(0), 0), np.maximum(values.max(0), 0)
        self.accessors.append(dict(componentType=5126, count=len(offsets), type="VEC3", min=low.tolist(), max=high.tolist(), sparse=dict(
            count=len(moves), indices=dict(bufferView=self.view(moves.astype("uint16").tobytes()), componentType=5123),
            values=dict(bufferView=self.view(values.tobytes())))))
        return len(self.accessors) - 1


def write(path, joints, parents, meshes, picture=None):
    """joints: name -> place in the game's axes, parents first. meshes: name -> surface -> part, where a part has
    p, n, c, f, bones, weights, shapes (name -> offsets) and with a picture (a .jpg's bytes) uv."""
    buf, names = Buffer(), list(joints)
    nodes, out = [], []
    for name in names:
        up = parents[name]
        at = (joints[name] - (joints[up] if up else 0)) * FLIP
        nodes.append(dict(name=name, translation=[round(float(v), 6) for v in at]))
    for i, name in enumerate(names):
        if parents[name]:
            nodes[names.index(parents[name])].setdefault("children", []).append(i)
    bind = np.zeros((len(names), 4, 4), "float32")
    bind[:] = np.eye(4)
    bind[:, 3, :3] = -np.array([joints[n] for n in names]) * FLIP
    bind_at = buf.put(bind.reshape(-1, 16), "MAT4")
    materials, figures = [], dict(triangles=0, vertices=0, draws=0)
    roots = [0]
    for name, parts in meshes.items():
        shapes = []
        for part in parts.values():
            shapes += [s for s in part["shapes"] if s not in shapes]
        prims = []
        for surface, part in parts.items():
            if surface not in materials:
                materials.append(surface)
            n = len(part["p"])
            a = dict(POSITION=buf.put(gltf.steps(part["p"] * FLIP, FINE), "VEC3", CORNERS, bounds=True),
                     NORMAL=buf.put(gltf.normals(part["n"] * FLIP), "VEC3", CORNERS, True),
                     COLOR_0=buf.put(gltf.colours(np.c_[part["c"], np.ones(n)]), "VEC4", CORNERS, True),
                     JOINTS_0=buf.put(part["bones"].astype("uint8"), "VEC4", CORNERS))
            w = np.floor(part["weights"] * 255 + 1e-6).astype(int)          # bytes that add up to a whole
            w[np.arange(n), part["weights"].argmax(1)] += 255 - w.sum(1)
            a["WEIGHTS_0"] = buf.put(w.astype("uint8"), "VEC4", CORNERS, True)
            if picture:
                a["TEXCOORD_0"] = buf.put(gltf.steps(part["uv"], 4096), "VEC2", CORNERS)
            prim = dict(attributes=a, indices=buf.triangles(part["f"][:, ::-1], n), material=materials.index(surface))
            if shapes:
                still = np.zeros((n, 3))
                prim["targets"] = [dict(POSITION=buf.few(part["shapes"].get(s, still) * FLIP)) for s in shapes]
            prims.append(prim)
            figures["triangles"] += len(part["f"])
            figures["vertices"] += n
            figures["draws"] += 1
        mesh = dict(name=name, primitives=prims)
        if shapes:
            mesh.update(extras=dict(targetNames=shapes), weights=[0] * len(shapes))
        roots.append(len(nodes))
        nodes.append(dict(name=name, mesh=len(out), skin=0))
        out.append(mesh)
    worn = dict(baseColorTexture=dict(index=0)) if picture else {}
    more = dict(images=[dict(mimeType="image/jpeg", bufferView=buf.view(picture))], textures=[dict(source=0)]) if picture else {}
    size = gltf.save(path, buf, nodes, meshes=out, skins=[dict(joints=list(range(len(names))), skeleton=0, inverseBindMatrices=bind_at)],
                     materials=[dict(name=m, pbrMetallicRoughness=dict(baseColorFactor=[1, 1, 1, GLASS if m == "lens" else 1], metallicFactor=0, roughnessFactor=SURFACES[m], **worn),
                                     **(dict(alphaMode="BLEND") if m == "lens" else {}), **(dict(doubleSided=True) if m in BOTH else {})) for m in materials], **more)
    figures["bytes"] = size
    return figures
