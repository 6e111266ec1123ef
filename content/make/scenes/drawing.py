"""Reads model files: what scenes have to know of a drawing."""
import json, struct

from scene import ROOT

KINDS = {5120: "b", 5121: "B", 5122: "h", 5123: "H", 5125: "I", 5126: "f"}
WIDTHS = dict(SCALAR=1, VEC2=2, VEC3=3, VEC4=4)


class Drawing:
    def __init__(self, file):
        self.data = (ROOT/f"content/models/{file}.glb").read_bytes()
        self.end = 20 + int.from_bytes(self.data[12:16], "little")
        self.listed = json.loads(self.data[20:self.end])

    def read(self, accessor):
        """A tuple for each entry."""
        a = self.listed["accessors"][accessor]
        view, kind = self.listed["bufferViews"][a["bufferView"]], f"<{WIDTHS[a['type']]}{KINDS[a['componentType']]}"
        start, step = self.end + 8 + view.get("byteOffset", 0) + a.get("byteOffset", 0), view.get("byteStride", struct.calcsize(kind))
        return [struct.unpack_from(kind, self.data, start + i * step) for i in range(a["count"])]

    def points(self, part):
        """Corners in the game's axes: model files mirror z."""
        return [(x, y, -z) for x, y, z in self.read(part["attributes"]["POSITION"])]

    def triangles(self, part):
        """Seen from the same side as in the file, so two corners change places."""
        corners = [i for i, in self.read(part["indices"])]
        return zip(corners[::3], corners[2::3], corners[1::3])
