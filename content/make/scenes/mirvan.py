"""What the brother's hands and eyes find at his desk, the way he walks up and down, and his headphones."""
from scene import All, To


def build(scenes):
    house, plan = scenes.house, scenes.plan["house"]
    desk, floor = plan["mirvan"], plan["floors"]["first"]["y"]
    house.add("Gaming place")
    for name in ("seat", "keyboard", "mouse", "screen"):
        x, y, z, yaw = (*desk[name], 0)[:4]
        house.add("Gaming place/" + name.capitalize(), (x, y, z), yaw)
    for x, z in desk["route"]: house.add("Gaming place/Way", (x, floor, z), way=True)
    house.model("Gaming place/Headphones", "props/headphones-desk", (3.32, floor + 0.74, 17.72), 200, active=False)
    house.model("Member mirvan/Model/Headphones", "props/headphones")
    house.on("Member mirvan/Model", "MirvanHeadphones", wornHeadphones=To("{path}/Headphones"), deskHeadphones=To("Gaming place/Headphones"))
    house.on("Member mirvan/Model", "MirvanRoomRoutine", headphones=To("{path}", "MirvanHeadphones"), route=All(way=True),
             **{part: To("Gaming place/" + part.capitalize()) for part in ("seat", "keyboard", "mouse", "screen")})
