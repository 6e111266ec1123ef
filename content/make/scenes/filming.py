"""The camera in Tavren's phone, and its stand."""
from scene import To


def build(scenes):
    scenes.house.on("Tavren/Model", "VlogCamera", performance=To("Tavren/Model", "PhonePerformance"), worldCamera=To("Main camera", "Camera"))

    stand = scenes["Props/tripod"]
    stand.model("tripod", "props/tripod")
    stand.on("tripod", "Collider", kind="Box", centre=(-0.025, 0.69, -0.109), size=(0.71, 1.38, 0.83))
    scenes.house.on("Devices", "TripodCameraExperiment", life=To("Devices", "DigitalLife"), tripodPrefab="Props/tripod")
