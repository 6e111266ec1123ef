"""The camera in Tavren's phone."""
from scene import To


def build(scenes):
    scenes.house.on("Tavren/Model", "VlogCamera", performance=To("Tavren/Model", "PhonePerformance"), worldCamera=To("Main camera", "Camera"))
