"""The town's challenges: where each is played."""
from scene import All, To

NEEDS = dict(Circuit=dict(opponentPrefab="tavren-velano", opponentKph=65),    # who drives well wins by some seconds
             Penalties=dict(ballPrefab="Sports/Football"), StuntRun=dict(coinPrefab="Challenges/Coin"), Basketball=dict(ballPrefab="Sports/Basketball"),
             Badminton=dict(badminton=To("{path}", "BadmintonCourt")))


def build(scenes):
    scenes["Challenges/Coin"].model("Coin", "props/coin")
    scenes.house.on("Town commerce", "CityActivities", points=All("ActivityPoint"))
    for spot in scenes.plan["town"]["activities"]: point(scenes.house, spot)


def point(house, spot):
    path = house.add(spot["title"], spot["position"])
    for name in ("start", "finish"):
        if name in spot: house.add(f"{path}/{name.capitalize()}", spot[name][:3], spot[name][3] if len(spot[name]) > 3 else 0)
    house.on(path, "ActivityPoint", kind=spot["kind"], title=spot["title"], radius=spot["radius"], start=To("{path}/Start"),
             finish=To("{path}/Finish") if "finish" in spot else None, route=[tuple(p) for p in spot.get("route", ())] or None,
             coins=[tuple(p) for p in spot.get("coins", ())] or None, **NEEDS.get(spot["kind"], {}))
