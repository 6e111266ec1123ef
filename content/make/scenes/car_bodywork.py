"""What opens and moves on a vehicle's body: its fuel filler."""
from math import hypot

from car_skin import Skin, along, cross, less, unit
from scene import To

GRID = 9    # heights of the skin below a flap, in each direction


def filler(scene, path, name, roles, kind):
    """A flap in the flattest metal near the place that the drawing gives it. On quads the cap alone, on the tank."""
    at, quad = roles["filler"][0]["at"], kind == "quad"
    size = 0.085 if quad else 0.15
    skin = Skin(name)
    outward = (0, 1, 0) if quad else (1 if at[0] > 0 else -1, 0, 0)
    corners, middle, normal = skin.flattest(at, outward, size * 0.72, 0.05 if quad else 0.2)
    up = unit(cross(normal, (0, 0, 1 if normal[0] < 0 else -1)))
    right = cross(up, normal)
    around = list(skin.near(middle, size * 1.5))
    steps = [(i / (GRID - 1) - 0.5) * size for i in range(GRID)]
    heights = {(x, y): skin.height(along(along(middle, right, x), up, y), normal, around) for y in steps for x in steps}
    known = [spot for spot, height in heights.items() if height is not None]
    nearest = lambda spot: heights[min(known, key=lambda other: hypot(other[0] - spot[0], other[1] - spot[1]))]    # beyond an edge
    a, b, c = (skin.points[i] for i in corners)
    red, green, blue, _ = skin.paint
    scene.on(path, "VehicleFuelPort", fitted=True, localPosition=middle, localOutward=normal, doorSize=dict(x=size, y=size),
             roundDoor=quad or kind == "convertible", doorShape=list(map(nearest, heights)),
             paintColor={part: value ** (1 / 2.2) for part, value in zip("rgb", (red, green, blue))},
             bodySurface=To("{path}/Body", "Model"), mountTriangle=list(corners), mountWeights=(1 / 3, 1 / 3, 1 / 3),
             mountNormal=unit(cross(less(b, a), less(c, a))))


def bodywork(scene, path, name, drawn):
    if drawn["kind"] != "motorcycle": filler(scene, path, name, drawn["nodes"], drawn["kind"])
