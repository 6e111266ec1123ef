"""What stands on the pictures of the menus: a scene for each, on the town's own ground."""
from math import atan2, cos, degrees, hypot, radians, sin

from scene import To

CELLS = ["Neighbourhood", "Front", "Market", "East", "North", "West", "South", "Centre"]


class Set:
    def __init__(self, scene, hour):
        self.scene = scene
        for file in ["ground", "hills"]: self.model("Town " + file, "town/" + file, (0, 0, 0))
        scene.add("Light")
        self.put("Light", "Daylight", hours="settings/hours", hour=float(hour))

    def put(self, path, type, **fields): self.scene.put([self.scene.objects[path]], type, fields)

    def town(self, *cells):
        """Those near the camera; the rest is far."""
        for cell in CELLS:
            if cell in cells: self.model("Town " + cell, "town/town-" + cell, (0, 0, 0))
            else: self.model("Town " + cell, "town/town-far", (0, 0, 0), part="Far " + cell)

    def model(self, name, file, at, yaw=0, part=None):
        path = self.scene.add(name, at, yaw)
        self.put(path, "Model", model="models/" + file, part=part)
        return path

    def person(self, look, at, yaw, state="Idle", share=0.3, smile=70, motions="person", **holds):
        path = self.scene.add("Person " + look, at, yaw)
        self.put(path, "Figure", model="models/people/" + look, motions="motions/stills")
        self.put(path, "Skin", model="models/people/" + look)
        self.put(path, "CharacterFaceControls", smile=float(smile), browRaise=15.0, automaticBlink=False, automaticGlances=False,
                 maxDistance=100.0)
        self.put(path, "Held", state=state, share=float(share), **{k: To(v) for k, v in holds.items()})
        return path

    def mark(self, name, at, yaw=0, pitch=0): return self.scene.add(name, at, yaw, pitch)

    def camera(self, eye, at, upright=40):
        dx, dy, dz = (b - a for a, b in zip(eye, at))
        path = self.scene.add("Camera", eye, degrees(atan2(dx, dz)), -degrees(atan2(dy, hypot(dx, dz))))
        self.put(path, "Camera", fieldOfView=float(upright))

    def comment(self, who, text, colour, x, y, width):
        path = self.scene.add("Comment")
        self.put(path, "Comment", **{"from": who}, text=text, colour=dict(zip("rgb", colour)), x=x, y=y, width=width)


def around(at, yaw, right, up, ahead):
    """A point as somebody at that place sees it."""
    s, c = sin(radians(yaw)), cos(radians(yaw))
    return at[0] + right * c + ahead * s, at[1] + up, at[2] - right * s + ahead * c


def codewren(new):
    """Tavren has dialled a code, and there the car is."""
    s = new(17.2)
    s.town("Neighbourhood", "Front")
    s.model("Roadster", "vehicles/tavren-porvanta", (11.6, 0, -20.4), 222)
    at, yaw = (9.35, 0, -23.7), 188
    s.mark("Hand", around(at, yaw, 0.27, 1.28, 0.34), yaw, -72)
    s.model("Phone", "props/phone", around(at, yaw, 0.27, 1.385, 0.435), yaw)
    s.person("tavren_himalayan-tee", at, yaw, "Idle", 0.2, 90, rightHand="Hand", sees="Camera")
    s.camera((9.0, 1.45, -26.1), (10.0, 1.3, -23.7), 42)


def more_cars(new):
    """A row of them before the showroom."""
    s = new(9.2)
    s.town("East", "Market", "North")
    for i, (car, ahead) in enumerate([("velora-volt", 0), ("tavren-k580", 1.2), ("tavren-porvanta", 2.6), ("tavren-fortavan", 3.4)]):
        s.model(car, "vehicles/" + car, (209.6 + 2.7 * i, 0.05, 142.2 + ahead), 205)
    s.camera((208.2, 1.35, 134.6), (212.6, 1.5, 143.4), 42)


def baraati(new):
    """The exhaust cracks at dusk."""
    s = new(18.6)
    s.town("Neighbourhood", "Front")
    at, yaw = (16, 0, -21), 62
    s.model("Baraati", "vehicles/baraati", at, yaw)
    put = lambda name, *place: s.mark(name, around(at, yaw, *place), yaw)
    s.person("tavren_market-jacket", at, yaw, "Sit", 0.5, hips=put("Saddle", 0, 0.9, -0.2),
             leftHand=put("Left grip", -0.34, 1.07, 0.2), rightHand=put("Right grip", 0.34, 1.07, 0.2),
             leftFoot=put("Left peg", -0.2, 0.45, -0.06), rightFoot=put("Right peg", 0.2, 0.45, -0.06))
    s.put(put("Exhaust", 0.19, 0.33, -0.78), "Sparks", towards=tuple(a - b for a, b in zip(around(at, yaw, 0.35, 0.25, -1.1), at)),
          size=300)
    s.camera(around(at, yaw, 2.7, 0.75, -2.5), around(at, yaw, -0.25, 0.8, 0.25), 42)


def showrooms(new):
    """He can't decide."""
    s = new(16.5)
    s.town("East", "Market", "North")
    s.model("Car", "vehicles/tavren-velano", (213.2, 0.05, 144.6), 222)
    s.model("Bike", "vehicles/baraati", (208.7, 0.05, 142.4), 150)
    s.person("tavren_himalayan-tee", (210.5, 0.05, 142.2), 192, "yes", 0.3)
    s.camera((208.5, 1.5, 136.2), (211.6, 1.85, 143.4), 42)


def comments(new):
    """His phone films him, and people write."""
    s = new(16.8)
    s.town("Neighbourhood", "Front")
    for file in ["structure", "yard", "front-plot"]: s.model("House " + file, "house/" + file, (0, 0, 0))
    at, yaw = (8.6, 0.05, -17.4), 190
    s.person("tavren_himalayan-tee", at, yaw, "dance", 0.06, 95, sees="Phone")
    place = around(at, yaw, -0.9, 0, 1.5)
    s.model("Tripod", "props/tripod", place, yaw + 180)
    s.model("Phone", "props/phone", (place[0], 1.4, place[2]), yaw + 150)
    s.camera(around(at, yaw, 0.4, 1.35, 4.1), around(at, yaw, -0.75, 1.25, 0), 40)
    s.comment("Dadi", "Beta, kitna accha!", (0.05, 0.47, 0.45), 40, 60, 310)
    s.comment("Oskira", "Again! Again!", (0.84, 0.32, 0.26), 60, 640, 270)
    s.comment("Chacha", "Mera scooter kahan hai?", (0.55, 0.3, 0.6), 110, 750, 360)


SETS = {"ReleaseNotes/codewren-v12": codewren, "ReleaseNotes/more-cars-v12": more_cars,
        "ReleaseNotes/baraati-patakha-v12": baraati, "ReleaseNotes/showrooms-v12": showrooms,
        "ReleaseNotes/viewer-comments-v12": comments}
SIZES = {"ReleaseNotes": "1242x920"}
