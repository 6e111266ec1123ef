"""What stands on the pictures of the menus: a scene for each, on the town's own ground."""
from math import atan2, cos, degrees, hypot, radians, sin

from scene import To

CELLS = ["Neighbourhood", "Front", "Market", "East", "North", "West", "South", "Centre"]


# Wide phones show neither the lowest sixth of a picture of the loading screen nor its uppermost edge.
class Set:
    def __init__(self, scene, hour):
        self.scene = scene
        for file in ["ground", "hills"]: self.model("Town " + file, "town/" + file, (0, 0, 0))
        scene.add("Light")
        self.put("Light", "Daylight", hours="settings/hours", hour=float(hour))

    def put(self, path, type, **fields): self.scene.on(path, type, **fields)

    def town(self, *cells):
        """Those near the camera; the rest is far."""
        for cell in CELLS:
            if cell in cells: self.model("Town " + cell, "town/town-" + cell, (0, 0, 0))
            else: self.model("Town " + cell, "town/town-far", (0, 0, 0), part="Far " + cell)

    def model(self, name, file, at, yaw=0, part=None, pitch=0):
        path = self.scene.add(name, at, yaw, pitch)
        self.put(path, "Model", model="models/" + file, part=part)
        return path

    def person(self, look, at, yaw, state="Idle", share=0.3, smile=70, motions="person", rate=0.0, **holds):
        path = self.scene.add("Person " + look, at, yaw)
        self.put(path, "Figure", model="models/people/" + look, motions="motions/stills")
        self.put(path, "Skin", model="models/people/" + look)
        self.put(path, "CharacterFaceControls", smile=float(smile), browRaise=15.0, automaticBlink=False, automaticGlances=False,
                 maxDistance=100.0)
        self.put(path, "Held", state=state, share=float(share), rate=rate, **{k: To(v) for k, v in holds.items()})
        return path

    def home(self):
        """The family's house; its lamps burn in the evening."""
        for file in ["structure", "furnish-ground", "furnish-first", "furnish-top", "yard", "front-plot"]:
            self.model("House " + file, "house/" + file, (0, 0, 0))
        self.scene.add("House")
        self.put("House", "Interior", rooms="models/house/rooms", probes="models/house/light/probes")

    def dog(self, at, yaw, state="Idle", share=0.3, rate=0.0):
        path = self.scene.add("Pibo", at, yaw)
        self.put(path, "Figure", model="motions/pibo", motions="motions/dog")
        self.put(path, "Skin", model="motions/pibo")
        self.put(path, "Held", state=state, share=float(share), rate=rate)

    def travels(self, path, along=(0, 0, 0), turn=0):
        """In a film: metres and degrees a second."""
        self.put(path, "Travels", along=along, turn=float(turn))

    def mark(self, name, at, yaw=0, pitch=0): return self.scene.add(name, at, yaw, pitch)

    def camera(self, eye, at, upright=40):
        dx, dy, dz = (b - a for a, b in zip(eye, at))
        path = self.scene.add("Camera", eye, degrees(atan2(dx, dz)), -degrees(atan2(dy, hypot(dx, dz))))
        self.put(path, "Camera", fieldOfView=float(upright))
        return path

    def comment(self, who, text, colour, x, y, width):
        path = self.scene.add("Comment")
        self.put(path, "Comment", **{"from": who}, text=text, colour=dict(zip("rgb", colour)), x=x, y=y, width=width)


def around(at, yaw, right, up, ahead):
    """A point as somebody at that place sees it."""
    s, c = sin(radians(yaw)), cos(radians(yaw))
    return at[0] + right * c + ahead * s, at[1] + up, at[2] - right * s + ahead * c


def home(new):
    """Ready for the road: Tavren, the dog, and what stands at the gate."""
    s = new(16.3)
    s.town("Neighbourhood", "Front")
    s.home()
    s.model("Jeep", "vehicles/family-ridgeback", (10.9, 0, -17.6), 214)
    s.model("Baraati", "vehicles/baraati", (3.4, 0, -17.2), 150)
    s.person("tavren_himalayan-tee", (8.0, 0, -19.4), 190, "Idle", 0.2, 90, sees="Camera")
    s.dog((6.7, 0, -20.2), 188)
    s.camera((6.3, 1.2, -25.0), (7.1, 1.35, -17), 46)


def badminton(new):
    s = new(9.5)
    s.town("Neighbourhood", "Front", "Centre", "West")
    at, yaw = (-34.6, 0.42, 78.6), 80
    s.mark("Swing", around(at, yaw, 0.3, 1.88, 0.3), yaw, -70)
    s.model("Racket", "props/racket", around(at, yaw, 0.3, 2.24, 0.36), yaw, pitch=75)
    s.person("tavren_himalayan-tee", at, yaw, "Jump", 0.45, 70, rightHand="Swing")
    s.model("Shuttlecock", "props/shuttlecock", (-32.4, 3.1, 79.6), 80)
    s.person("neka", (-25.2, 0.06, 81.2), 260, "interact", 0.5, 80)
    s.camera((-38.4, 1.35, 76.4), (-30, 1.45, 80.6), 44)


def circuit(new):
    s = new(18.2)
    s.town("Neighbourhood", "Front", "South", "West")
    s.model("Red", "vehicles/tavren-velano", (-102.6, 0.05, -164.2), 90)
    s.model("Blue", "vehicles/tavren-porvanta", (-99.4, 0.05, -168.4), 78)
    s.person("tavren_market-jacket", (-94.6, 0.05, -167.0), 96, "Idle", 0.2, 80, sees="Camera")
    s.camera((-87.4, 1.2, -168.8), (-99, 2.4, -166.2), 46)


def basketball(new):
    s = new(15.5)
    s.town("West")
    at, yaw = (-350.2, 0.5, 163.6), 8
    for side, x in (("left", -0.13), ("right", 0.13)): s.mark(side, around(at, yaw, x, 1.95, 0.32), yaw, -80)
    s.model("Ball", "props/basketball", around(at, yaw, 0, 2.2, 0.38), yaw)
    s.person("tavren_himalayan-tee", at, yaw, "Jump", 0.5, 70, leftHand="left", rightHand="right")
    s.person("mirvan", (-351.3, 0.06, 165.0), 170, "dance", 0.06, 60)
    s.camera((-345.6, 1.3, 160.4), (-350.4, 1.6, 165.0), 44)


def day_at_home(new):
    """Everybody looks at what Oskira can do."""
    s = new(10.5)
    s.town("Neighbourhood", "Front")
    s.home()
    s.person("oskira", (10.2, 0.5, 5.0), 215, "dance", 0.06, 95)
    s.person("dadi", (12.2, 0.5, 6.3), 235, "Idle", 0.3, 90, sees="Person oskira")
    s.person("papa", (9.3, 0.5, 6.6), 160, "yes", 0.3, 80)
    s.person("neka", (11.6, 0.5, 4.2), 270, "interact", 0.4, 80)
    s.dog((9.2, 0.5, 4.2), 60, "PetHighFive", 0.4)
    s.camera((8.75, 1.85, 1.75), (10.5, 0.95, 5.6), 50)


def recording(new):
    s = new(11)
    s.town("Neighbourhood", "Front")
    s.home()
    at, yaw = (10.2, 4.0, 4.6), 200
    s.person("tavren_himalayan-tee", at, yaw, "interact", 0.4, 90, sees="Phone")
    s.person("oskira", (11.3, 4.0, 5.1), 215, "dance", 0.1, 95, sees="Phone")
    s.model("Tripod", "props/tripod", (10.45, 4.0, 3.1), 20)
    s.model("Phone", "props/phone", (10.45, 5.4, 3.1), 20)
    s.camera((8.95, 5.5, 1.9), (10.7, 4.75, 5.0), 50)


def codewren(new):
    """Tavren has dialled a code, and there the car is."""
    s = new(17.2)
    s.town("Neighbourhood", "Front")
    s.model("Roadster", "vehicles/rocket-roadster", (11.9, 0, -20.2), 222)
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


def wallpaper(new):
    """Lamps are lit at home. White words have to be read on the sky, and icons stand before it."""
    s = new(19.45)
    s.town("Neighbourhood", "Front")
    s.home()
    s.camera((8.5, 9, -104), (8.5, 37, 0), 52)


SETS = {"LoadingViews/01-home": home, "LoadingViews/02-badminton": badminton, "LoadingViews/03-circuit": circuit,
        "LoadingViews/04-basketball": basketball, "LoadingViews/05-stunts": day_at_home, "LoadingViews/06-room": recording,
        "wallpaper": wallpaper, "ReleaseNotes/codewren-v12": codewren, "ReleaseNotes/more-cars-v12": more_cars,
        "ReleaseNotes/baraati-patakha-v12": baraati, "ReleaseNotes/showrooms-v12": showrooms,
        "ReleaseNotes/viewer-comments-v12": comments}
SIZES = {"LoadingViews": "1600x900", "ReleaseNotes": "1242x920", "wallpaper": "1600x1170"}
