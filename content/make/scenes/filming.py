"""The camera in Tavren's phone, its stand and its drone."""
from scene import To
from solids import POSTS


def build(scenes):
    scenes.house.on("Tavren/Model", "VlogCamera", performance=To("Tavren/Model", "PhonePerformance"), worldCamera=To("Main camera", "Camera"))

    stand = scenes["Props/tripod"]
    stand.model("tripod", "props/tripod")
    stand.add("tripod/Solid", layer=POSTS)    # the view passes it
    stand.on("tripod/Solid", "Collider", kind="Box", centre=(-0.025, 0.69, -0.109), size=(0.71, 1.38, 0.83))
    scenes.house.on("Devices", "TripodCameraExperiment", life=To("Devices", "DigitalLife"), tripodPrefab="Props/tripod")

    drone = scenes["Props/drone"]
    drone.add("drone")
    drone.model("drone/Hull", "props/drone", part="Hull", castsShadow=False)
    for i, (x, z) in enumerate(((-1, -1), (-1, 1), (1, -1), (1, 1))):
        drone.model(f"drone/Rotor {i}", "props/drone", (x * 0.2, 0.045, z * 0.2), part=f"Rotor {i}", castsShadow=False)
    scenes.house.on("Devices", "DroneFlight", life=To("Devices", "DigitalLife"), model="Props/drone")
