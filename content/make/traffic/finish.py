"""One material for a whole vehicle, so that it is one draw. Each corner picks its roughness and metal on a strip of texels.
The same place on the picture of paints is white, or the paint that the game moves there."""
import io
import json
import numpy as np
from PIL import Image

import gltf
from gltf import CORNERS
from vehicles.glb import CLEAR, to_file, unit
from vehicles.palette import MATERIALS

PAINTS = [  # display colours
    (0.035, 0.043, 0.055), (0.035, 0.14, 0.31), (0.64, 0.035, 0.055), (0.70, 0.73, 0.76),
    (0.82, 0.84, 0.85), (0.16, 0.20, 0.23), (0.045, 0.25, 0.19), (0.42, 0.25, 0.087),
]
FINISHES = ['enamel', 'trim', 'gloss', 'metal', 'paint']
LAMPS_TO = 18    # metres
TEXELS, FIRST = 10, 2    # of the strip for each paint; where the finishes begin
WIDE, HIGH = 16, 32      # pixels for each paint; the middle half of the height shows it


def paints(path):
    picture = np.full((HIGH, WIDE * len(PAINTS), 3), 255, np.uint8)
    for i, colour in enumerate(PAINTS):
        picture[HIGH // 4 : -HIGH // 4, i * WIDE : (i + 1) * WIDE] = np.round(np.array(colour) * 255)
    Image.fromarray(picture).save(path, optimize=True)


def strip():
    texels = np.full((1, TEXELS * len(PAINTS), 3), 255, np.uint8)
    for i, finish in enumerate(FINISHES, FIRST):
        texels[0, i, 1:] = [round(MATERIALS[finish][k] * 255) for k in ('roughness', 'metallic')]
    file = io.BytesIO()
    Image.fromarray(texels).save(file, 'png')
    return file.getvalue()


def place(finish):
    """On both pictures."""
    texel = FIRST + (FINISHES.index(finish) if finish in FINISHES else FINISHES.index('gloss'))
    return (texel + 0.5) / (TEXELS * len(PAINTS)), 0.5 if finish == 'paint' else 0.06


def slot(finish):
    return 'glass' if finish in CLEAR else 'solid'


def material(name):
    if name == 'glass':
        m = MATERIALS['glass']
        return {'name': name, 'alphaMode': 'BLEND', 'pbrMetallicRoughness': {
            'baseColorFactor': [1, 1, 1, m['alpha']], 'metallicFactor': m['metallic'], 'roughnessFactor': m['roughness']}}
    return {'name': name, 'pbrMetallicRoughness': {'baseColorTexture': {'index': 0}, 'metallicRoughnessTexture': {'index': 1}}}


def primitive(buffer, mesh, pick, index):
    """Corners that two finishes share become two."""
    finishes = sorted(set(mesh.mat[pick]))
    of = np.repeat([finishes.index(m) for m in mesh.mat[pick]], 3)
    used, tri = np.unique(np.c_[mesh.tri[pick].ravel(), of], axis=0, return_inverse=True)
    corners, of = used[:, 0], used[:, 1]
    alpha = np.array([CLEAR.get(f, 1.0) for f in finishes])[of]
    uv = np.array([place(f) for f in finishes])[of]
    return {
        'attributes': {
            'POSITION': buffer.put(to_file(mesh.v[corners]), 'VEC3', CORNERS, bounds=True),
            'NORMAL': buffer.put(gltf.normals(unit(mesh.n[corners]) * gltf.FLIP), 'VEC3', CORNERS, True),
            'COLOR_0': buffer.put(gltf.colours(np.c_[np.clip(mesh.c[corners], 0, 1), alpha]), 'VEC4', CORNERS, True),
            'TEXCOORD_0': buffer.put(np.round(uv * 65535).astype(np.uint16), 'VEC2', CORNERS, True),
        },
        'indices': buffer.triangles(tri.reshape(-1, 3)[:, ::-1], len(used)),
        'material': index,
    }


def far_off(name):
    """From there on a lamp's glare is all that one sees of it."""
    return {'extras': {'hide_beyond': LAMPS_TO, 'vanishes': 1}} if name.startswith('lamp_') else {}


def write(parts, path):
    """`parts` are meshes by name, each with its pivot and its parent. Returns triangles and draws of what shows, without lamps."""
    buffer, meshes, nodes, triangles, draws = gltf.Buffer(), [], [], 0, 0
    names, order = ['solid', 'glass'], list(parts)
    for name, (mesh, at, parent) in parts.items():
        node = {'name': name, **(far_off(name) if not parent else {'extras': {'joined': 1}} if name.startswith('lamp_') and parent != 'body' else {})}
        if parent:
            node['translation'] = to_file(np.subtract(at, parts[parent][1])).tolist()
        if children := [order.index(other) for other, (*_, above) in parts.items() if above == name]:
            node['children'] = children
        nodes.append(node)
        if mesh is None:
            continue
        mesh = mesh.moved(-np.asarray(at, float))
        slots = np.array([slot(m) for m in mesh.mat])
        node['mesh'] = len(meshes)
        meshes.append({'name': name, 'primitives': [primitive(buffer, mesh, slots == s, i) for i, s in enumerate(names) if (slots == s).any()]})
        if not name.startswith('lamp_') and name != 'engine_bay':
            triangles, draws = triangles + len(mesh.tri), draws + (0 if parent else 1 + int('glass' in slots))
    gltf.save(
        path, buffer, nodes, meshes=meshes, materials=[material(n) for n in names],
        images=[{'uri': 'paints.png'}, {'mimeType': 'image/png', 'bufferView': buffer.view(strip())}],
        textures=[{'source': 0}, {'source': 1}],
    )
    return {'triangles': triangles, 'draws': draws}


def save(path, facts):
    with open(path, 'w') as f:
        json.dump(facts, f, indent=1)
