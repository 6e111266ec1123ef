"""The neighbour's villa: its gate, its rooms, and the card that offers to call him."""
from scene import To

CELL = "OUTDOOR - Neighbourhood"


def build(scenes):
    cell = scenes["Town/Neighbourhood"]
    place = scenes.plan["wexmoor"]
    house = cell.add(CELL + "/Wexmoor House", tuple(place["position"]), place["yaw"])
    cell.on(house, "WexmoorHouse", gate=To(CELL + "/Wexmoor gate"), gateTravelDistance=place["gate_travel"], furnishedFloors=[To(f"{CELL}/Wexmoor floor {i}") for i in (0, 1)])
    # The lane runs past 13 m from his door: who only drives by is not asked.
    cell.on(house, "WexmoorVisit", portrait="FamilyPortraits166/wexmoor", entrance=tuple(place["entrance"]), showDistance=12)
