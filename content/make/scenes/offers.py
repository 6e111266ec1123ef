#!/usr/bin/python3
"""What the town's shops sell, from prices.json. Run, it tells what each offer, each vehicle and each firecracker lacks, one thing
after the other."""
import json, re, sys
from pathlib import Path

MAKE = Path(__file__).resolve().parents[1]
CONTENT = MAKE.parent
PRICES = json.loads((MAKE/"prices.json").read_text())    # by shop
SOLD = {offer for shop in PRICES.values() for offer in shop}


def there(file): return (CONTENT/file).exists()


def picture(offer):
    if not there(f"shops/{offer}.jpg"): return f"the shop has no picture of it: tools/virtual-display content/make/views/take shops/{offer}"


def vehicle(name):
    drawings = (MAKE/"vehicles/designs").glob("*.py")
    drawing = next((file.stem for file in drawings if re.search(rf"^ID\b.*= ['\"]{name}['\"]", file.read_text(), re.M)), None)
    record = there(f"vehicles/{name}.json") and json.loads((CONTENT/f"vehicles/{name}.json").read_text())
    if not drawing: return f"nobody has drawn it: vehicles/designs needs a file with ID = '{name}'"
    if not there(f"models/vehicles/{name}.glb"): return f"it has no model: content/make/build vehicles {drawing}"
    if not record: return f"nothing tells how it drives: content/vehicles/{name}.json; begin with a copy of a similar one's"
    if record["vehicleId"] != name: return f"content/vehicles/{name}.json is that of {record['vehicleId']}"
    sounds = [record["ignition"], *(layer["clip"] for layer in record["engineLayers"])]
    silent = [sound for sound in sounds if not there(sound + ".ogg")]
    if silent: return f"there is no {silent[0]}: effects/engines.py needs an engine for it, then effects/make makes its sounds"
    if name in SOLD and not all(there(f"models/vehicles/{name}.{shown}.glb") for shown in ("exhibit", "far.exhibit")): return f"the showroom has no model of it: content/make/build vehicles {drawing}"
    return unknown(name, json.loads((CONTENT/f"models/vehicles/{name}.json").read_text())["kind"]) or picture(name) if name in SOLD else None


def unknown(name, kind):
    from review import CARS
    rides = json.loads((CONTENT/"CodeVehicles/ShopRides.json").read_text())["rides"]
    if not there(f"CodeVehicles/{name}.json") or f"CodeVehicles/{name}" not in [ride["resource"] for ride in rides]:
        return f"the phone can't call it: CodeVehicles/{name}.json, and a row in ShopRides.json beside it"
    if kind not in ("motorcycle", "quad") and name not in CARS: return "the test track doesn't know it: CARS in scenes/review.py"


def clothing(name):
    from wardrobe import EYEWEAR, OUTFITS
    if not there(f"models/people/tavren_{name}.glb"): return "it has no model: draw it in people/boutique.py, then content/make/build people tavren"
    if name not in OUTFITS | EYEWEAR: return "it doesn't hang in the wardrobe: scenes/wardrobe.py lists OUTFITS and EYEWEAR"
    seen = [f"tavren_{name}", f"whole_{name}"][:2 if name in OUTFITS else 1]    # the wardrobe shows clothes from head to foot
    if not all(there(f"FamilyPortraits166/{picture}.png") for picture in seen):
        return f"nobody has seen him in it: tools/virtual-display content/make/people/portraits {' '.join(seen)}"
    return picture(name)


LACKS = {"Cars": vehicle, "Bikes": vehicle, "Clothing": clothing, "Plot": picture}


def faults():
    shops = {point["title"]: point["kind"] for point in json.loads((MAKE/"world/world.json").read_text())["town"]["points"]}
    for shop, offers in PRICES.items():
        if shops.get(shop) not in LACKS: yield f"{shop}: the town has no such shop"
        else: yield from (f"{shop}, {offer}: {lacks}" for offer in offers if (lacks := LACKS[shops[shop]](offer)))
    others = sorted(file.stem for file in (CONTENT/"vehicles").glob("*.json") if file.stem not in SOLD)
    yield from (f"{name}: {lacks}" for name in others if (lacks := vehicle(name)))
    from fireworks import PICTURES, SEEN, products
    yield from (f"{id}: its booth has no picture of it: tools/virtual-display content/make/views/take {PICTURES}" for id, _ in products() if id not in SEEN)


if __name__ == "__main__":
    found = list(faults())
    print("\n".join(found) or "offers have all they need")
    sys.exit(bool(found))
