"""Models that are their own colliders."""
import json

from drawing import Drawing
from scene import number


def surface(file):
    """The triangles of a model whose nodes stand at its origin, as colliders take them."""
    drawing, points, corners = Drawing(file), {}, []
    for part in (p for m in drawing.listed["meshes"] for p in m["primitives"]):
        at = [points.setdefault(tuple(map(number, p)), len(points)) for p in drawing.points(part)]
        for triangle in drawing.triangles(part):
            a, b, c = (at[i] for i in triangle)
            if len({a, b, c}) == 3: corners += a, b, c
    return json.dumps(dict(points=[dict(zip("xyz", p)) for p in points], corners=corners)) + "\n"
