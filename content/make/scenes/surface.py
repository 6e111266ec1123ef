"""Models that are their own colliders."""
import json, struct

from scene import ROOT, number

KINDS = {5121: "B", 5123: "H", 5125: "I"}


def surface(file):
    """The triangles of a model whose nodes stand at its origin, as colliders take them. Model files mirror z."""
    data = (ROOT/f"content/models/{file}.glb").read_bytes()
    end = 20 + int.from_bytes(data[12:16], "little")
    listed = json.loads(data[20:end])

    def read(accessor, kind, width):
        a = listed["accessors"][accessor]
        view = listed["bufferViews"][a["bufferView"]]
        start, step = end + 8 + view.get("byteOffset", 0) + a.get("byteOffset", 0), struct.calcsize(kind) * width
        return [struct.unpack_from(f"<{width}{kind}", data, start + i * view.get("byteStride", step)) for i in range(a["count"])]

    points, corners = {}, []
    for part in (p for m in listed["meshes"] for p in m["primitives"]):
        at = [points.setdefault((number(x), number(y), number(-z)), len(points)) for x, y, z in read(part["attributes"]["POSITION"], "f", 3)]
        order = [at[i] for i, in read(part["indices"], KINDS[listed["accessors"][part["indices"]]["componentType"]], 1)]
        for a, b, c in zip(*[iter(order)] * 3):
            if len({a, b, c}) == 3: corners += a, c, b
    return json.dumps(dict(points=[dict(zip("xyz", p)) for p in points], corners=corners)) + "\n"
