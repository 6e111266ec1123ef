"""What the brother's hands find at his desk, and his headphones."""
from scene import To


def build(scenes):
    house, plan = scenes.house, scenes.plan["house"]
    desk, floor = plan["mirvan"], plan["floors"]["first"]["y"]
    house.add("Gaming place")
    for name in ("seat", "keyboard", "mouse"):
        x, y, z, yaw = (*desk[name], 0)[:4]
        house.add("Gaming place/" + name.capitalize(), (x, y, z), yaw)
    house.model("Gaming place/Headphones", "props/headphones-desk", (3.32, floor + 0.74, 17.72), 200, active=False)
    house.model("Member mirvan/Model/Headphones", "props/headphones")
    house.on("Member mirvan/Model", "MirvanHeadphones", wornHeadphones=To("{path}/Headphones"), deskHeadphones=To("Gaming place/Headphones"))
    house.on("Member mirvan/Model", "MirvanRoomRoutine", headphones=To("{path}", "MirvanHeadphones"), seatHeight=desk["seat"][1] - floor,
             **{part: To("Gaming place/" + part.capitalize()) for part in ("seat", "keyboard", "mouse")})
