"""The neighbour's villa: its gate, its rooms, and the card that offers to call him."""
from scene import To

CELL, GROUND_FLOOR = "OUTDOOR - Neighbourhood", 0.55


def build(scenes):
    cell = scenes["Town/Neighbourhood"]
    place = scenes.plan["wexmoor"]
    house = cell.add(CELL + "/Wexmoor", tuple(place["position"]), place["yaw"])
    x, y, z = place["position"]
    curtains = [cell.model(f"{house}/Curtains {i}", "props/villa-curtains", (x, GROUND_FLOOR + i * place["storey"], z), place["yaw"], castsShadow=False) for i in (0, 1)]
    cell.on(house, "WexmoorHouse", curtains=[To(c) for c in curtains], gate=To(CELL + "/Wexmoor gate"), gateTravelDistance=place["gate_travel"], furnishedFloors=[To(f"{CELL}/Wexmoor floor {i}") for i in (0, 1)])
    # The lane runs past 13 m from his door: who only drives by is not asked.
    cell.on(house, "WexmoorVisit", portrait="FamilyPortraits166/wexmoor", entrance=tuple(place["entrance"]), showDistance=12)
