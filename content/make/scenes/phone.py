"""The phone: the thing, how Tavren's hand closes round it, and what is on it."""
from scene import To

GRIP = [(-7, -36, 50, 22, 39), (-9, 2, 0, 58, 42), (-5, 0, 0, 87, 53), (11, 0, 0, 90, 54), (26, 0, 0, 80, 48)]    # thumb to little finger, from the palm to the tip


def build(scenes):
    phone = scenes.house.model("Tavren/Model/Phone", "props/phone")
    scenes.house.on("Tavren/Model", "PhonePerformance", phone=To(phone),
                    grip=dict(position=(-0.02, -0.031, 0.087), rotation=dict(zip("xyzw", (0.6676, -0.2862, 0.2438, 0.6427)))),
                    fingers=[dict(palm=(x, y, z), middle=middle, tip=tip) for x, y, z, middle, tip in GRIP])
    scenes.house.add("Devices")
    scenes.house.on("Devices", "DigitalLife", player=To("Tavren", "ThirdPersonMotor"), phone=To("Tavren/Model", "PhonePerformance"),
                    art=To("Household", "DeviceArt"), laptop=To("Laptop", "LaptopStation"))
