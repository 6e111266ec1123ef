"""The people of the street: a template of each, their ways, and the stalls where they buy."""
import strollers
from scene import To, read

# In this order: 1, 2 and 5 also sell at the market. With the voice that suits each.
PEOPLE = dict(collegian="street-woman", grocer="street-old-woman", farmer="street-old-man", schoolgirl="street-woman", teacher="street-man", hawker="street-man")
ELDERS = ("farmer",)
SMILES = dict(collegian=30, grocer=20, farmer=25, schoolgirl=40, teacher=10, hawker=45)


def person(scenes, name):
    path, scene = name.capitalize(), scenes["Street/" + name]
    scene.add(path, active=False)
    scene.on(path, "Agent", areas=8)
    scene.on(path, "Collider", kind="Capsule", radius=0.26, height=1.6, centre=(0, 0.85, 0), trigger=True)
    scene.on(path, "StreetPedestrian", voice=PEOPLE[name], feminineVoice="woman" in PEOPLE[name], child=name == "schoolgirl" or None)
    body = scene.add(path + "/Model")
    scene.on(body, "Figure", model="models/street/" + name, motions="motions/" + ("street-elder" if name in ELDERS else "street"))
    scene.on(body, "Skin", model="models/street/" + name)
    scene.on(body, "StreetLook")
    scene.on(body, "StreetPedestrianPose")
    scene.on(body, "CharacterFaceControls", smile=SMILES[name])
    scene.on(body, "CharacterGroundContact")
    scene.on(body, "Footsteps")
    scene.on(body, "TrafficRiderFall")


def build(scenes):
    house, town = scenes.house, scenes.plan["town"]
    for name in PEOPLE: person(scenes, name)
    house.add("Street people")
    house.on("Street people", "CityPedestrians", player=To("Tavren"), templates=["Street/" + name for name in PEOPLE], routes=strollers.routes(town))
    stalls = []
    for counter in strollers.counters(town) + strollers.barrows(town, read("town/solids.json")["cells"]):
        path = house.add("Street people/Stall", counter.pop("prop"), counter.pop("yaw", 0))
        if counter.pop("covered", False): counter["cover"] = To(house.model(path + "/Cover", "town/barrow-cover"))
        if "vendor" in counter: stalls.append(dict(counter, prop=To(path)))
    house.on("Street people", "StreetMarketLife", stalls=stalls)
