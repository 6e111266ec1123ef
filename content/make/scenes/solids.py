"""Shapes that bodies meet."""
import json
from math import atan2, cos, degrees, hypot, pi, radians, sin

# layers: nobody sees the first, only feet meet the second, only the camera the third, and all but the camera the fourth
UNSEEN, TREADS, LEAVES, POSTS = 2, 6, 7, 8


def box(scene, path, b, trigger=None, **facts):
    """From corner to corner: [x0, y0, z0, x1, y1, z1]."""
    path = scene.add(path, [(low + high) / 2 for low, high in zip(b, b[3:])], **facts)
    scene.on(path, "Collider", kind="Box", size=tuple(high - low for low, high in zip(b, b[3:])), trigger=trigger)
    return path


def slope(scene, path, head, yaw, width, rise, run, thickness):
    """A slab below the line that comes up to `head` along yaw."""
    tilt, turn = atan2(rise, run), radians(yaw)
    back, down = run / 2 - sin(tilt) * thickness / 2, rise / 2 + cos(tilt) * thickness / 2
    path = scene.add(path, (head[0] - sin(turn) * back, head[1] - down, head[2] - cos(turn) * back), yaw, -degrees(tilt))
    scene.on(path, "Collider", kind="Box", size=(width, thickness, hypot(rise, run)))


def ramps(scene, group, listed):
    for r in listed: slope(scene, f"{group}/{r['name']}", r["at"], r["yaw"], r["width"], r["rise"], r["length"], 0.2)


def disc(radius, height, corners=32):
    """The text of a hull's file."""
    rim = [[round(radius * along(2 * pi * i / corners), 4) for along in (sin, cos)] for i in range(corners)]
    edges = [(i, (i + 1) % corners) for i in range(corners)]
    sides = [c for a, b in edges for c in (a, b, a + corners, b, b + corners, a + corners)]
    top = [corners + c for a, b in edges[1:-1] for c in (0, a, b)]
    return json.dumps(dict(points=[dict(x=x, y=y, z=z) for y in (0, height) for x, z in rim], corners=sides + top)) + "\n"
