"""Writes a model as binary glTF with a JSON of game facts beside it.

The game counts x right, y up, z forward, left-handed; glTF is right-handed. `to_file` is the one
place where this is settled: z changes its sign and every triangle its turning sense. A loader
undoes it the same way: negate z of positions, normals and translations, swap two corners a triangle.
"""
import json
import struct
import zlib
import numpy as np
import gltf
from gltf import CORNERS, FLIP
from .palette import MATERIALS, linear


# Lamp covers and panes share one see-through material: a vertex says how clear it is.
CLEAR = {'glass': 1.0, 'clear': 0.3}

# These never change colour or glow, so they share one material and one draw: a tiny picture
# holds how metallic and how rough each is, and the first texture coordinate picks the texel.
FIXED = ('enamel', 'trim', 'gloss', 'metal')


def finish_picture():
    """PNG with one texel a fixed material: green is roughness, blue is metallic."""
    row = b''.join(bytes((255, round(MATERIALS[m]['roughness'] * 255), round(MATERIALS[m]['metallic'] * 255))) for m in FIXED)
    chunk = lambda kind, data: struct.pack('>I', len(data)) + kind + data + struct.pack('>I', zlib.crc32(kind + data))
    return (
        b'\x89PNG\r\n\x1a\n'
        + chunk(b'IHDR', struct.pack('>IIBBBBB', len(FIXED), 1, 8, 2, 0, 0, 0))
        + chunk(b'IDAT', zlib.compress(b'\0' + row))
        + chunk(b'IEND', b'')
    )


def slot(name):
    return 'solid' if name in FIXED else 'glass' if name in CLEAR else name


def unit(n):
    length = np.linalg.norm(n, axis=1)[:, None]
    return np.where(length > 1e-6, n / np.maximum(length, 1e-6), [0, 1, 0])


def to_file(points):
    return gltf.steps(np.asarray(points, float) * FLIP, 8192)


def material(name, paint):
    if name == 'solid':
        return {'name': name, 'pbrMetallicRoughness': {'metallicRoughnessTexture': {'index': 0}}}
    m = MATERIALS[name]
    rgb = linear(paint) if name == 'paint' else np.ones(3)
    out = {
        'name': name,
        'pbrMetallicRoughness': {
            'baseColorFactor': [round(float(c), 5) for c in rgb] + [m.get('alpha', 1.0)],
            'metallicFactor': m['metallic'],
            'roughnessFactor': m['roughness'],
        },
    }
    if 'alpha' in m:
        out['alphaMode'] = 'BLEND'
    if m.get('coat'):
        out['extensions'] = {'KHR_materials_clearcoat': {'clearcoatFactor': m['coat'], 'clearcoatRoughnessFactor': 0.08}}
    return out


def primitive(buf, mesh, pick, origin, index):
    used, inv = np.unique(mesh.tri[pick], return_inverse=True)
    tri = inv.reshape(-1, 3)[:, ::-1]
    alpha = np.ones(len(used))
    alpha[inv.ravel()] = np.repeat([CLEAR.get(m, 1.0) for m in mesh.mat[pick]], 3)
    colour = np.c_[np.clip(mesh.c[used], 0, 1), alpha]
    fixed = [FIXED.index(m) if m in FIXED else -1 for m in mesh.mat[pick]]
    extra = {}
    if max(fixed) >= 0:
        texel = np.zeros(len(used))
        texel[inv] = np.repeat(fixed, 3)
        uv = np.c_[(texel + 0.5) / len(FIXED), np.full(len(used), 0.5)]
        extra['TEXCOORD_0'] = buf.put(np.round(uv * 65535).astype(np.uint16), 'VEC2', CORNERS, True)
    return {
        'attributes': {
            'POSITION': buf.put(to_file(mesh.v[used] - origin), 'VEC3', CORNERS, bounds=True),
            'NORMAL': buf.put(gltf.normals(unit(mesh.n[used]) * FLIP), 'VEC3', CORNERS, True),
            'COLOR_0': buf.put(gltf.colours(colour), 'VEC4', CORNERS, True),
            **extra,
        },
        'indices': buf.triangles(tri, len(used)),
        'material': index,
    }


MOVES = ('wheel', 'steering wheel', 'needle', 'cranks', 'swing arm', 'side stand', 'lean', 'rear bow', 'removable top', 'engine bay')


def still(model, order):
    """One node for all that never moves by itself, so that the game draws it at once."""
    kids = [order[n.name] for n in model.nodes.values() if not n.parent and n.role not in MOVES and not n.facts.get('handlebar')]
    return {'name': 'still', 'children': kids}


def write(model, path):
    buf, meshes, shared, nodes = gltf.Buffer(), [], {}, []
    names = sorted({slot(m) for n in model.nodes.values() if n.mesh is not None for m in n.mesh.mat})
    order = {name: i for i, name in enumerate(model.nodes)}
    for n in model.nodes.values():
        parent = model.nodes[n.parent].at if n.parent else np.zeros(3)
        out = {'name': n.name, 'translation': to_file(n.at - parent).tolist()}
        if n.flip:
            out['rotation'] = [0, 1, 0, 0]
        if n.mesh is not None and len(n.mesh.tri):
            if id(n.mesh) not in shared:
                origin = np.zeros(3) if n.facts.get('local') else n.at
                slots = np.array([slot(m) for m in n.mesh.mat])
                prims = [primitive(buf, n.mesh, slots == m, origin, names.index(m)) for m in names if (slots == m).any()]
                shared[id(n.mesh)] = len(meshes)
                meshes.append({'name': n.name, 'primitives': prims})
            out['mesh'] = shared[id(n.mesh)]
        kids = [order[k.name] for k in model.nodes.values() if k.parent == n.name]
        if kids:
            out['children'] = kids
        nodes.append(out)
    nodes.append(still(model, order))
    more = {}
    if 'solid' in names:
        more = {
            'images': [{'mimeType': 'image/png', 'bufferView': buf.view(finish_picture())}],
            'samplers': [{'magFilter': 9728, 'minFilter': 9728, 'wrapS': 33071, 'wrapT': 33071}],
            'textures': [{'source': 0, 'sampler': 0}],
        }
    gltf.save(path, buf, nodes, meshes=meshes, materials=[material(m, model.paint) for m in names], **more)


def tidy(value):
    if isinstance(value, dict):
        return {k: tidy(v) for k, v in value.items()}
    if isinstance(value, (list, tuple, np.ndarray)):
        return [tidy(v) for v in value]
    if isinstance(value, (float, np.floating)):
        return round(float(value), 4)
    return value.item() if isinstance(value, np.generic) else value


SHINES = {'head lamp': (0, 0, 1), 'daytime lamp': (0, 0, 1), 'front indicator': (0, 0, 1), 'beacon': (0, 1, 0), 'work lamp': (0, 0, -1)}


def lens(mesh, way):
    """Point on the glass of a lamp, where its halo hangs and a dent is felt."""
    corner = mesh.v[mesh.tri]
    face = np.cross(corner[:, 1] - corner[:, 0], corner[:, 2] - corner[:, 0]) / 2
    area = np.maximum(face @ np.asarray(way, float), 0) + 1e-6 * np.linalg.norm(face, axis=1)
    middle = corner.mean(1)
    away = np.linalg.norm(middle - area @ middle / area.sum(), axis=1)
    share = area * np.exp(-(((away - away[area > area.max() * 0.1].min()) / 0.012) ** 2))  # a ring has no middle
    return share @ middle / share.sum()


def facts(model, path, extra=None):
    """Game facts in game axes, so that nobody has to convert them."""
    roles = {}
    for n in model.nodes.values():
        if n.role:
            entry = {'node': n.name, 'at': n.at}
            entry.update({k: v for k, v in n.facts.items() if k != 'local'})
            if n.mesh is not None and len(n.mesh.tri) and n.role.endswith((' lamp', 'indicator', 'beacon')):
                entry['contact'] = lens(n.mesh, SHINES.get(n.role, (0, 0, -1)))
            roles.setdefault(n.role, []).append(entry)
    doc = {
        'id': model.name,
        'axes': 'x right, y up, z forward, metres; the .glb holds -z',
        'paint': model.paint,
        'triangles': model.triangles(),
        **model.facts,
        **(extra or {}),
        'nodes': roles,
    }
    with open(path, 'w') as f:
        json.dump(tidy(doc), f, indent=1)
