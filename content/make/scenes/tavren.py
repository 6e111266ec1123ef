"""The player: his body, his eyes and ears, and the controls on a phone's screen."""
from people import person
from scene import To


def build(scenes):
    house = scenes.house
    first = next(a for a in scenes.plan["house"]["arrivals"] if a["id"] == "tavren-bedroom")
    person(house, "Tavren", "tavren_himalayan-tee", first["position"], first["yaw"], 0.28, 1.75, 0)
    house.on("Tavren", "PlayerFaceShadows")
    house.on("Tavren/Model", "VehicleOccupantPose")

    house.add("Main camera")
    house.on("Main camera", "Camera")
    house.on("Main camera", "Listener")
    house.on("Main camera", "OrbitCamera", target=To("Tavren"), input=To("Tavren", "PlayerControls"),
             avatarHideDistance=0.62, avatarRevealDistance=0.78)    # stairs and corridors are narrow
    house.add("Touch controls")
    house.on("Touch controls", "TouchLayer", input=To("Tavren", "PlayerControls"))
