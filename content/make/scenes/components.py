"""The components of each scene, one line each: on which objects, the type, its fields as in the class's FIELDS list."""
import pastimes
from household import ALCOVE, BAKED
from scene import To

STAYS = dict(Desk=(95, 150), Leisure=(70, 130), Study=(80, 140), Garden=(50, 90), Rest=(25, 50), Privacy=(10, 18))    # seconds
ACTIVITIES = ["Desk", "Walk", "Leisure", "Study", "Garden", "Rest", "Meal", "Drink", "Privacy"]


def colour(hex):
    return {part: int(hex[i:i + 2], 16) / 255 for i, part in zip((0, 2, 4), "rgb")}


def lightmap(o):
    name = o["file"].removeprefix("house/")
    return BAKED.index(name) if name in BAKED else None


def cell(scene):
    """Of a scene that comes and goes with the player."""
    scene.put(scene.having(solid=True), "Collider", dict(kind=0, size=lambda o: o["size"]))
    scene.put(scene.having(looks=True), "Model", dict(model="models/{file}", part=lambda o: o.get("part"), lightmap=lightmap))
    scene.put(scene.having(cell=True), "WorldStreamCell", {})
    scene.put([o for o in scene.having(cell=True) if not o["path"].startswith("OUTDOOR")], "HouseShadowGeometry",
              dict(casters=[To(o["path"], "Model") for o in scene.having(looks=True)]))


def household(scene, world, cells):
    house = world["house"]
    on = lambda objects, type, **fields: scene.put(objects, type, fields)
    named = lambda *paths: [scene.objects[p] for p in paths]
    solids, models, points = (scene.having(**{kind: True}) for kind in ("solid", "looks", "point"))
    persons, members, figures = (scene.having(**{kind: True}) for kind in ("person", "member", "figure"))
    actors = [To(m["path"], "FamilyNpc") for m in members]

    # the house
    on(solids, "Collider", kind=0, size=lambda o: o["size"])
    on(scene.having(solid="mesh"), "Collider", kind=4, mesh="models/{surface}")
    on(scene.having(tread=True) + scene.having(leaf=True), "Collider", kind=0, size=lambda o: o["size"], trigger=True)
    on(named("Household ground"), "Ground", mesh="navigation/house", size=lambda o: o["size"])
    on(scene.having(zone="blocked"), "Marker", kind=1, size=lambda o: o["size"])
    on(scene.having(zone="floor"), "Marker", size=lambda o: o["size"])
    on(scene.having(zone="region"), "Marker", region="{region}", open=False, size=lambda o: o["size"])
    on(named("Pavements"), "Ground", mesh="navigation/pavements", size=lambda o: o["size"], cell=0.25)
    on([o for o in scene.objects.values() if "street" in o], "Marker", kind=lambda o: int(o["street"] in ("Town", "Carriageway")), areas=8,
       size=lambda o: o["size"])
    on(models, "Model", model="models/{file}", part=lambda o: o.get("part"), curtains=lambda o: o.get("curtains"),
       insteadOf=lambda o: o.get("instead") and To(o["instead"], "Model"), beyond=lambda o: o.get("start"))
    on(named("House"), "Interior", rooms="models/house/rooms")
    on(named("House"), "HouseShadowGeometry", surfaces=[
        dict(renderer=To("House/structure", "Model"), a=(x0, y, z0), b=(x0, y, z1), c=(x1, y, z1), d=(x1, y, z0))
        for (_, y), (x0, z0, x1, z1) in ((slab["y"], slab["box"]) for slab in house["slabs"][1:])])
    on(named("Day and night"), "Daylight", hours="settings/hours", switches="settings/switches", hour=16.5)
    if BAKED:
        files = ["models/house/light/" + name for name in BAKED]
        on(named("Day and night"), "MobileBakedLighting", colors=files, directions=[f + "-from" for f in files],
           bindings=[dict(renderer=To(o["path"], "Model"), map=lightmap(o)) for o in models if lightmap(o) is not None],
           probes="models/house/light/probes")
    on(named("Day and night"), "DayNightCycle", family=To("Household", "FamilyLife"), daylight=To("{path}", "Daylight"))
    on(scene.having(ambience=True), "Sound", clip="sounds/{clip}", loop=True, atOnce=True, volume=lambda o: o["volume"],
       min=lambda o: o["near"], max=lambda o: o["far"], falloff=1)

    # what comes and goes with the player
    on(named("Streaming"), "WorldStreamController", player=To("Tavren"), view=To("Main camera", "Camera"), cells=cells)
    on(named("Streaming"), "HouseGpuQualityBudget", singleLowCascade=True, lowSoftShadows=True, simpleMatteLighting=True,
       simpleFoliageLighting=True)
    on(named("Streaming"), "HouseSunShadowBudget", sun=To("Day and night", "Daylight"))
    on(named("Streaming"), "WorldEdgeRecovery", player=To("Tavren", "ThirdPersonMotor"),
       roadsideReturns=[To(o["path"]) for o in scene.having(roadside=True)])
    on([o for o in models if o.get("standsFor")], "CellStandIn", cell="{standsFor}")

    # people
    on(persons, "Walker", centre=lambda o: (0, o["height"] / 2, 0), radius=lambda o: o["radius"], height=lambda o: o["height"],
       slopeLimit=50, skin=0.03)
    on(persons, "PlayerControls")
    on(persons, "ThirdPersonMotor", animator=To("{path}/Model", "Figure"),
       orbit=lambda o: To("Main camera", "OrbitCamera") if o["path"] == "Tavren" else None)
    on(members, "CharacterVehicleContact", family=True)
    on(figures, "Figure", model="models/people/{look}", 
       motions=lambda o: "motions/" + ("elder" if o["look"] in ("dadi", "dada") else "person"))
    on(figures, "Skin", model="models/people/{look}", part=lambda o: "Body" if o["look"] == "mirvan" else None)
    on(figures, "CharacterGroundContact")
    on(persons, "CharacterFaceControls")
    on(persons, "StandingIdleVariation", initialPhase=lambda o: persons.index(o) * 0.37 % 1)
    on(figures, "FamilyMouthRig")
    on(named("Tavren"), "PlayerFaceShadows")
    on(named("Touch controls"), "TouchLayer", input=To("Tavren", "PlayerControls"))
    on(named("Settings"), "MobileGameSettings", player=To("Tavren", "PlayerControls"), previewMobile=True)
    on(named("Main camera"), "Camera")
    on(named("Main camera"), "Listener")
    on(named("Main camera"), "OrbitCamera", target=To("Tavren"), input=To("Tavren", "PlayerControls"),
       avatarHideDistance=0.62, avatarRevealDistance=0.78)    # stairs and corridors are narrow

    # the household
    on(points, "FamilyActivityPoint", pointId="{id}", label="{label}", exclusiveActorId=lambda o: o.get("member"),
       activity=lambda o: ACTIVITIES.index(o["activity"]), adultsOnly=lambda o: o.get("adultsOnly"),
       approach=To("{path}/Approach"), seat=lambda o: To("{path}/Seat") if "seat" in o else None, look=To("{path}/Look"),
       seated=lambda o: "seat" in o or None, reclined=lambda o: o.get("lie"), seatStandDistance=lambda o: o.get("stand"),
       duration=lambda o: dict(zip("xy", STAYS[o["activity"]])) if "seat" in o or o["activity"] == "Privacy" else None,
       exit=lambda o: To("{path}/Approach") if o.get("stand") == 0.18 else None,
       householdZone=lambda o: o.get("zone"), availableHours=lambda o: o.get("hours") and dict(zip("xy", o["hours"])),
       contactColliders=lambda o: [To(s["path"], "Collider") for s in solids if o["id"] in s["contact"]] or None,
       motion=lambda o: pastimes.AT.get(o["id"]), handsOn=lambda o: pastimes.AT.get(o["id"]) in pastimes.HANDS_ON or None,
       things=lambda o: [dict(object=To(t["path"]), bone=t["bone"] or None) for t in scene.having(thing=o["id"])] or None)
    on(members, "FamilyNpc", life=To("Household", "FamilyLife"), profile="family/{id}",
       home=To("Point {home}", "FamilyActivityPoint"), nightRestPoint=To("Point bed-{id}", "FamilyActivityPoint"),
       desk=lambda o: To("{path}/Model", "MirvanRoomRoutine") if o["id"] == "mirvan" else None)
    on(members, "FamilyArmSpacing")
    on(named("Member mirvan/Model"), "MirvanHeadphones", wornHeadphones=To("{path}/Headphones"),
       deskHeadphones=To("Gaming place/Headphones"))
    on(named("Member mirvan/Model"), "MirvanRoomRoutine", headphones=To("{path}", "MirvanHeadphones"),
       route=[To(w["path"]) for w in scene.having(way=True)],
       **{part: To("Gaming place/" + part.capitalize()) for part in ("seat", "keyboard", "mouse", "screen")})
    on(named("Dining table"), "FamilyDiningTable",
       seats=[dict(sit=To(o["path"]), **{p: To(f'{o["path"]}/{p.capitalize()}') for p in ("approach", "place", "serve", "plate")},
                   familySeat=To(f'Point dining-{o["chair"]}', "FamilyActivityPoint"))
              for o in scene.objects.values() if "chair" in o])
    on(named("Household"), "DeviceArt")
    on(named("Household"), "FamilyInteractionUI", life=To("Household", "FamilyLife"), art=To("Household", "DeviceArt"))
    on(named("Household"), "ConversationStage", life=To("Household", "FamilyLife"), orbit=To("Main camera", "OrbitCamera"))
    on(named("Family voice"), "Sound", min=2.5, max=16)
    on(named("Family voice"), "FamilyDialogueVoice", source=To("Family voice", "Sound"))
    on(named("Household"), "FamilyLife", player=To("Tavren", "PlayerControls"), actors=actors,
       voice=To("Family voice", "FamilyDialogueVoice"),
       points=[To(p["path"], "FamilyActivityPoint") for p in points],
       arrivalSpots=[{k: tuple(v) if isinstance(v, list) else v for k, v in a.items()} for a in house["arrivals"]])

    # the dog
    on(named("Pibo/Model"), "Figure", model="motions/pibo", motions="motions/dog")
    on(named("Pibo/Model"), "Skin", model="motions/pibo")
    on(named("Pibo/Model"), "PetBody")
    on(named("Pibo"), "Agent", turnSpeed=200)
    on(named("Pibo"), "Sound")
    on(named("Pibo"), "FamilyPet", family=To("Household", "FamilyLife"), animator=To("Pibo/Model", "Figure"), voice=To("Pibo", "Sound"),
       whines=["sounds/dog/whine-1", "sounds/dog/whine-2"], barks=["sounds/dog/bark-1", "sounds/dog/bark-2"],
       homePoints=[To(o["path"]) for o in scene.having(haunt=True)])

    # the fittings
    player = To("Tavren", "ThirdPersonMotor")
    door = lambda barrier, *leaves: dict(panels=[To("House lift/" + leaf) for leaf in leaves], travel=[-0.55, 0.55],
                                         barrier=To("House lift/" + barrier, "Collider"))
    on(named("House lift"), "HouseLiftV7", cabin=To("House lift/Cabin"), rider=To("Tavren", "Walker"),
       cabinDoor=door("Cabin/Barrier", "Cabin/Door west", "Cabin/Door east"),
       landingDoors=[door(f"Barrier {i}", f"Landing door {i} west", f"Landing door {i} east") for i in range(4)])
    on(named("Hall curtains"), "HouseCurtainMotor", leftPanel=To("{path}/Left"), rightPanel=To("{path}/Right"), player=player)
    on(named("Television lift"), "HouseTvLift", television=To("{path}/Television"), hingedLid=To("{path}/Hinge/Lid"), player=player)
    on(named("Ceiling fan"), "HouseCeilingFan", rotor=To("{path}/Rotor"))
    on(named("Gaming screens"), "HouseMediaScreen", screens=[To("{path}/Gaming screen " + n, "Model") for n in ("main", "side")],
       desk=To("Point mirvan-desk", "FamilyActivityPoint"))
    on(named("Studio sunroof"), "StudioSunroofControl", leftShade=To("{path}/Left"), rightShade=To("{path}/Right"), player=player)

    # the player's phone, and how his hand closes round it: thumb to little finger, from the palm to the tip
    grip = [(-7, -36, 50, 22, 39), (-9, 2, 0, 58, 42), (-5, 0, 0, 87, 53), (11, 0, 0, 90, 54), (26, 0, 0, 80, 48)]
    on(named("Tavren/Model"), "PhonePerformance", phone=To("Tavren/Model/Phone"),
       grip=dict(position=(-0.02, -0.031, 0.087), rotation=dict(zip("xyzw", (0.6676, -0.2862, 0.2438, 0.6427)))),
       fingers=[dict(palm=(x, y, z), middle=middle, tip=tip) for x, y, z, middle, tip in grip])

    # the player's clothes
    people = "models/people/tavren_"
    on(named("Tavren/Model"), "ModularCharacter", outfitId="himalayan-tee", wearGlasses=False,
       outfits=[dict(id="boxer", displayName="Teal shorts", category="Essentials", picture="tavren_boxer", model=people + "boxer",
                     swatch=colour("2f7f8a")),
                dict(id="himalayan-tee", displayName="Himalayan tee", category="Everyday", picture="tavren",
                     model=people + "himalayan-tee", swatch=colour("f2a11e")),
                dict(id="market-jacket", displayName="Market jacket", category="From the market", picture="tavren_market-jacket",
                     model=people + "market-jacket", swatch=colour("2c4a7c"))],
       eyewear=[dict(id="default", picture="tavren_glasses", model=people + "boxer", part="Glasses", swatch=colour("2b2622")),
                dict(id="amber-aviator", displayName="Amber aviators", picture="tavren_amber-aviator",
                     model=people + "amber-aviator", swatch=colour("c8741c"))])
    on(named(ALCOVE), "HouseWardrobe", motor=player, leaves=[To(f"{ALCOVE}/Wardrobe leaf {i}") for i in range(6)])
