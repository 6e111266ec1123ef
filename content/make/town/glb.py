"""Writes shapes to .glb. The ONE place where handedness changes.

The game is left-handed (x east, y up, z north), the file is right-handed. Written are
    place and normal (x, y, -z), triangle (a, c, b), turn about y negated.
Doing the very same once more brings a file back into the game's space."""
import math
import numpy as np
import gltf
from gltf import CORNERS, FLIP
from . import look


class Node:
    """Something with a name and an origin of its own; extras go into the file and the list beside it."""

    def __init__(self, name, shape=None, at=(0, 0, 0), yaw=0.0, children=(), size=1.0, **extras):
        self.name, self.shape, self.at, self.yaw, self.children, self.size, self.extras = name, shape, at, yaw, list(children), size, extras


def plain_uv(p, n, region):
    """Where nothing is painted, walls take a soft cloud from the plaster picture, folded so that it never ends."""
    u = np.abs(np.mod((p[:, 0] + 0.37 * p[:, 1]) / 17, 2) - 1)
    v = np.abs(np.mod((p[:, 2] + 0.83 * p[:, 1]) / 17, 2) - 1)
    a, b, c, d = region
    return np.round(np.c_[a + (c - a) * u, b + (d - b) * v] * 2048) / 2048      # whole pixels of the sheet pack well


def arrays(part, material, region):
    p = np.array(part.p, np.float32).reshape(-1, 3)
    n = np.array(part.n, np.float32).reshape(-1, 3)
    c = np.array(part.c, np.float32).reshape(-1, 3)
    f = np.array(part.f, np.int64).reshape(-1, 3)
    scale = look.MATERIALS[material].get('metres')
    if scale:
        t = np.c_[p[:, 0], p[:, 2]] / scale
    else:
        bare = np.array([i is None for i in part.t])
        t = np.array([(0, 0) if i is None else i for i in part.t], np.float32).reshape(-1, 2)
        if bare.any():
            t[bare] = plain_uv(p[bare], n[bare], region)
    return p, n, c, t, f


def merge_equal(p, n, c, t, f):
    """Corners that agree in everything become one vertex; unused ones go."""
    c = (np.round(np.sqrt(np.clip(c, 0, 1)) * 63) / 63) ** 2        # fewer different numbers pack better; nobody sees it
    key = np.c_[np.round(p * 2000), np.round(n * 100), np.round(c * 255), np.round(t * 4096)].astype(np.int64)[f.ravel()]
    key = np.ascontiguousarray(key).view(np.dtype((np.void, key.dtype.itemsize * key.shape[1]))).ravel()
    _, first, back = np.unique(key, return_index=True, return_inverse=True)
    turn = np.argsort(first)        # in the order of their use
    rank = np.empty(len(turn), int)
    rank[turn] = np.arange(len(turn))
    pick = f.ravel()[first[turn]]
    return p[pick], n[pick], c[pick], t[pick], rank[back].reshape(-1, 3)


def save(path, nodes, region):
    buf, meshes, out_nodes, materials, images, textures = gltf.Buffer(), [], [], [], [], []
    slots, counts, written = {}, [], {}

    def slot(name):
        if name in slots:
            return slots[name]
        m = look.MATERIALS[name]
        pbr = dict(baseColorFactor=list(m.get('colour', (1, 1, 1, 1))), metallicFactor=m.get('metal', 0.0), roughnessFactor=m.get('rough', 0.9))
        if m.get('picture'):
            if m['picture'] not in [i['uri'] for i in images]:
                images.append(dict(uri=m['picture']))
                textures.append(dict(source=len(images) - 1, sampler=0))
            pbr['baseColorTexture'] = dict(index=[i['uri'] for i in images].index(m['picture']))
        materials.append(dict(name=name, pbrMetallicRoughness=pbr))
        if m.get('both'):
            materials[-1]['doubleSided'] = True
        if m.get('colour', (1,) * 4)[3] < 1:
            materials[-1]['alphaMode'] = 'BLEND'
        slots[name] = len(materials) - 1
        return slots[name]

    def mesh(node):
        """Its triangles and draws."""
        prims, tris = [], 0
        for material, part in sorted(node.shape.parts.items()):
            if not part.f:
                continue
            p, n, c, t, f = merge_equal(*arrays(part, material, region))
            tris += len(f)
            at = dict(POSITION=buf.put(gltf.steps(p * FLIP, node.shape.grid), 'VEC3', CORNERS, bounds=True), NORMAL=buf.put(gltf.normals(n * FLIP), 'VEC3', CORNERS, True))
            rgba = np.c_[np.round(np.clip(c, 0, 1) * 255), np.full(len(c), 255)]
            at['COLOR_0'] = buf.put(rgba.astype(np.uint8), 'VEC4', CORNERS, True)
            if look.MATERIALS[material].get('picture'):
                sheet = t.min() >= 0 and t.max() <= 1       # places on the picture sheet fit into 16 bits
                at['TEXCOORD_0'] = buf.put(np.round(t * 65535).astype(np.uint16) if sheet else gltf.steps(t, 1024), 'VEC2', CORNERS, bool(sheet))
            prims.append(dict(attributes=at, indices=buf.triangles(f[:, [0, 2, 1]], len(p)), material=slot(material)))
        meshes.append(dict(name=node.name, primitives=prims))
        return tris, len(prims)

    def write(node):
        entry = dict(name=node.name)
        x, y, z = node.at
        if any(node.at):
            entry['translation'] = [x, y, -z]
        if node.yaw:
            h = math.radians(-node.yaw) / 2
            entry['rotation'] = [0, math.sin(h), 0, math.cos(h)]
        if node.extras:
            entry['extras'] = node.extras
        if node.size != 1:
            entry['scale'] = [round(node.size, 3)] * 3
        if node.shape and node.shape.triangles():
            if id(node.shape) not in written:       # things that stand in many places are written once
                written[id(node.shape)] = (len(meshes), *mesh(node))
            entry['mesh'], tris, draws = written[id(node.shape)]
            counts.append(dict(name=node.name, triangles=tris, draws=draws))
        index = len(out_nodes)
        out_nodes.append(entry)
        kids = [write(k) for k in node.children]
        if kids:
            entry['children'] = kids
        return index

    for n in nodes:
        write(n)
    samplers = [dict(magFilter=9729, minFilter=9987, wrapS=10497, wrapT=10497)] if images else []
    gltf.save(path, buf, out_nodes, meshes=meshes, materials=materials, images=images, textures=textures, samplers=samplers)
    return counts
