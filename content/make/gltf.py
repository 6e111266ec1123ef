"""The one writer of model files. Game axes are left-handed (x right, y up, z ahead), the file's right-handed: whoever
fills a file multiplies points and normals by FLIP and turns triangles round; a loader does the same again."""
import json
import os
import struct
import numpy as np

FLIP = np.array([1, 1, -1.0])
CODES = {"float32": 5126, "uint32": 5125, "uint16": 5123, "uint8": 5121, "int8": 5120}
CORNERS, INDICES = 34962, 34963


def steps(values, size):
    """Rounded to a grid of 1/size: files stay the same on every machine and pack to two thirds."""
    return (np.round(np.asarray(values, float) * size) / size).astype("float32")


def colours(linear):
    """Linear light in 16 bits, on the 256 steps that the game keeps: its corners hold square roots in bytes."""
    return np.round((np.round(np.sqrt(np.clip(linear, 0, 1)) * 255) / 255) ** 2 * 65535).astype("uint16")


def normals(n):
    """Bytes are enough for a direction; the fourth only fills up."""
    return np.c_[np.round(np.clip(n, -1, 1) * 127), np.zeros(len(n))].astype("int8")


class Buffer:
    def __init__(self):
        self.data, self.views, self.accessors = bytearray(), [], []

    def view(self, data, target=None, stride=None):
        self.data += b"\0" * (-len(self.data) % 4)
        self.views.append(dict(buffer=0, byteOffset=len(self.data), byteLength=len(data)))
        if target:
            self.views[-1]["target"] = target
        if stride:
            self.views[-1]["byteStride"] = stride
        self.data += data
        return len(self.views) - 1

    def put(self, array, kind, target=None, share=False, bounds=False):
        """`share` marks whole numbers that stand for 0 to 1 (or -1 to 1)."""
        array = np.ascontiguousarray(array)
        stride = 4 if array.dtype.itemsize == 1 and target == CORNERS else None
        a = dict(bufferView=self.view(array.tobytes(), target, stride), componentType=CODES[str(array.dtype)],
                 count=array.size if kind == "SCALAR" else len(array), type=kind)
        if share:
            a["normalized"] = True
        if bounds:
            a["min"], a["max"] = array.min(0).tolist(), array.max(0).tolist()
        self.accessors.append(a)
        return len(self.accessors) - 1

    def triangles(self, tris, corners):
        return self.put(np.asarray(tris).reshape(-1).astype("uint16" if corners < 65536 else "uint32"), "SCALAR", INDICES)


def save(path, buffer, nodes, **more):
    """Writes the file and returns its size. `more` holds meshes, materials, skins, images and textures."""
    roots = set(range(len(nodes))) - {c for n in nodes for c in n.get("children", [])}
    buffer.data += b"\0" * (-len(buffer.data) % 4)
    doc = dict(asset=dict(version="2.0"), scene=0, scenes=[dict(nodes=sorted(roots))], nodes=nodes, **{k: v for k, v in more.items() if v},
               accessors=buffer.accessors, bufferViews=buffer.views, buffers=[dict(byteLength=len(buffer.data))])
    used = ["KHR_mesh_quantization"] if any(a["componentType"] == 5120 for a in buffer.accessors) else []
    if used:
        doc["extensionsRequired"] = list(used)
    if any("extensions" in m for m in doc.get("materials", [])):
        used.append("KHR_materials_clearcoat")
    if used:
        doc["extensionsUsed"] = used
    text = json.dumps(doc, separators=(",", ":"), ensure_ascii=False).encode()
    text += b" " * (-len(text) % 4)
    size = 28 + len(text) + len(buffer.data)
    os.makedirs(os.path.dirname(path), exist_ok=True)
    with open(path + ".part", "wb") as f:
        f.write(struct.pack("<4sII", b"glTF", 2, size) + struct.pack("<I4s", len(text), b"JSON") + text)
        f.write(struct.pack("<I4s", len(buffer.data), b"BIN\0") + buffer.data)
    os.replace(path + ".part", path)
    return size
