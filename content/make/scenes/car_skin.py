"""The painted skin of a vehicle's drawing: what lies flush in it is fitted here."""
from math import sqrt

from drawing import Drawing


def less(a, b): return a[0] - b[0], a[1] - b[1], a[2] - b[2]
def dot(a, b): return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
def cross(a, b): return a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]
def along(a, way, far): return tuple(x + y * far for x, y in zip(a, way))


def unit(v):
    length = sqrt(dot(v, v)) or 1
    return v[0] / length, v[1] / length, v[2] / length


class Skin:
    """The painted triangles of one node, in the game's axes. Corners have the numbers that the game gives them."""
    def __init__(self, name, node="body"):
        drawing, self.points, self.triangles, self.paint = Drawing("vehicles/" + name), [], [], None
        mesh = next(n["mesh"] for n in drawing.listed["nodes"] if n.get("name") == node)
        for part in drawing.listed["meshes"][mesh]["primitives"]:
            first, material = len(self.points), drawing.listed["materials"][part["material"]]
            self.points += drawing.points(part)
            if material["name"] != "paint": continue
            self.paint = material["pbrMetallicRoughness"]["baseColorFactor"]
            self.triangles += [tuple(first + i for i in triangle) for triangle in drawing.triangles(part)]

    def near(self, at, far):
        """Triangles with their middle, facing and area."""
        for corners in self.triangles:
            a, b, c = (self.points[i] for i in corners)
            middle = tuple(sum(x) / 3 for x in zip(a, b, c))
            if (off := less(middle, at)) and dot(off, off) > far * far: continue
            normal = cross(less(b, a), less(c, a))
            if area := sqrt(dot(normal, normal)) / 2: yield corners, middle, unit(normal), area

    def flattest(self, at, outward, radius, reach):
        """The middle of a triangle, around which a lid of that radius lies best, and where it faces."""
        facing = [t for t in self.near(at, reach + radius) if dot(t[2], outward) > 0.3]
        best = None
        for corners, middle, _, _ in facing:
            if (off := less(middle, at)) and dot(off, off) > reach * reach: continue
            around = [t for t in facing if (o := less(t[1], middle)) and dot(o, o) < radius * radius]
            normal = unit(tuple(sum(t[2][i] * t[3] for t in around) for i in range(3)))
            rises = max(abs(dot(less(t[1], middle), normal)) for t in around)
            whole = sum(t[3] for t in around) > 0.9 * 3.14 * radius * radius    # no edge, no door nearby
            rank = (not whole, rises + 0.05 * sqrt(dot(off, off)))
            if best is None or rank < best[0]: best = rank, corners, middle, normal
        return best[1:]

    def height(self, at, normal, triangles):
        """How far the skin lies ahead of a point; none where there is no skin."""
        highest = None
        for corners, *_ in triangles:
            a, b, c = (less(self.points[i], at) for i in corners)
            face = cross(less(b, a), less(c, a))
            if (slope := dot(face, normal)) <= 0: continue
            far = dot(face, a) / slope
            q = tuple(x * far for x in normal)
            inside = all(dot(cross(less(v, u), less(q, u)), normal) > -0.001 * slope for u, v in ((a, b), (b, c), (c, a)))
            if inside and abs(far) < 0.06 and (highest is None or far > highest): highest = far
        return highest
