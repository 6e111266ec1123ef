"""Badminton in the park: who plays there, with what, and the net between them."""
from scene import To

CELL, NET = "Town/Neighbourhood", "OUTDOOR - Neighbourhood/Badminton net"
PLAYERS = dict(near="champion", far="veteran")
WIDE, HIGH, THIN = 6.1, 0.78, 0.04                            # metres: the net


def build(scenes):
    for spot in scenes.plan["town"]["activities"]:
        if spot["kind"] == "Badminton": court(scenes, spot["title"])
    scenes["Badminton/Racket"].model("Racket", "props/racket")
    shuttle(scenes["Badminton/Shuttlecock"])
    for side, model in PLAYERS.items(): player(scenes["Badminton/Player " + side], model)


def court(scenes, path):
    scenes.house.on(path, "BadmintonCourt", point=To(path, "ActivityPoint"), playerPrefabs=["Badminton/Player " + side for side in PLAYERS],
                    racketPrefab="Badminton/Racket", shuttlePrefab="Badminton/Shuttlecock")
    cell = scenes[CELL]
    surface = cell.add(NET + "/Surface")
    cell.on(surface, "Collider", kind="Box", size=(THIN, HIGH, WIDE), centre=(0, HIGH / 2, 0))
    cell.on(surface, "SportsNetSurface", net=To(NET, "SportsNet"))


def shuttle(scene):
    scene.add("Shuttlecock")
    scene.on("Shuttlecock", "Body", mass=0.005, damping=0.0, kinematic=True)
    scene.on("Shuttlecock", "Collider", kind="Ball", radius=0.025, bounce=0.2)
    scene.on("Shuttlecock", "Sound", clip="sounds/sports/racket", volume=0.55, min=4.0, max=50.0)
    scene.model("Shuttlecock/Feathers", "props/shuttlecock")
    scene.on(scene.add("Shuttlecock/Trail"), "Line", endWidth=0.005, endColour=dict(r=1, g=1, b=1, a=0), hidden=True)


def player(scene, model):
    path = scene.add(model.capitalize())
    scene.on(path, "Figure", model="models/street/" + model, motions="motions/sports")
    scene.on(path, "Skin", model="models/street/" + model)
    scene.on(path, "Body", kinematic=True)
    scene.on(path, "Collider", kind="Capsule", radius=0.22, height=1.6, centre=(0, 0.85, 0))
    scene.on(path, "StreetLook")
    scene.on(path, "CharacterFaceControls", smile=25.0)
