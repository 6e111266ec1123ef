"""Scenes as lists of objects, and the components that the game's source already has."""
import json, os, re
from functools import cache
from math import cos, radians, sin
from pathlib import Path

ROOT = Path(__file__).resolve().parents[3]


def read(file):
    """A list that other scripts of content/make have written."""
    path = ROOT/"content/make"/file
    if not path.exists() and file.startswith("../models/"):
        raise SystemExit(f"{file[3:]} is missing: draw it, then run content/make/build {path.parent.name} {path.stem}")
    return json.loads(path.read_text())


@cache
def built(folder): return os.listdir(ROOT/"content/models"/folder)


class To:
    """A reference: To("Tavren"), or To("Tavren", "Walker") where only that component fits."""
    def __init__(self, path, component=None):
        self.path, self.component = path, component


class All:
    """References to every object with these facts: All(member=True), All("FamilyNpc") to those components."""
    def __init__(self, component=None, **facts):
        self.component, self.facts = component, facts


class Source:
    """Which components scenes may list, and their fields: read from COMPONENT(...) and FIELDS(...) in the source."""
    def __init__(self, root=ROOT):
        texts = [p.read_text() for folder in ("engine", "game") for p in sorted((root/folder).rglob("*"))
                 if p.suffix in (".h", ".cpp")]
        self.fields = self.of("\n".join(texts))

    @staticmethod
    def of(text):
        text = re.sub(r"//[^\n]*", "", text)
        lists = re.findall(r"\bFIELDS\(\s*(\w+)\s*,?([^)]*)\)", text)
        fields = {}
        for name, names in lists: fields.setdefault(name, set()).update(re.findall(r"\w+", names))    # records may be called like a component
        return {name: fields.get(name, set()) for name in re.findall(r"^\s*COMPONENT\((\w+)\)", text, re.M)}


class Scenes(dict):
    """Every scene by its path below scenes/. Whoever asks for one first begins it, so no file waits for another."""
    def __init__(self, source):
        super().__init__()
        self.source, self.by = source, ""
        self.plan = read("world/world.json")
        self.files = {}    # what else belongs into the build: path -> text of a JSON file, or bytes

    def __missing__(self, path):
        scene = self[path] = Scene(self.source)
        scene.by = self.by
        return scene

    @property
    def house(self): return self["HouseRefinementV9"]

    def take(self, feature, build):
        self.by = feature
        for scene in self.values(): scene.by = feature
        build(self)

    def texts(self):
        for scene in self.values(): scene.settle()
        return {f"scenes/{path}": scene.text() for path, scene in self.items()} | self.files


class Scene:
    def __init__(self, source):
        self.source, self.objects, self.lines, self.held = source, {}, [], set()
        self.by = ""    # whose file adds to it

    def add(self, path, at=None, yaw=0, pitch=0, roll=0, active=True, **facts):
        """Place and yaw are the world's; without a place it stands as its parent does. By facts others find it."""
        number, name = 2, path
        while path in self.objects:
            if (other := self.objects[path]["by"]) != self.by: raise SystemExit(f'"{path}" stands in {other}.py and in {self.by}.py')
            path, number = f"{name}#{number}", number + 1
        self.objects[path] = dict(facts, path=path, at=at, yaw=yaw, pitch=pitch, roll=roll, active=active, by=self.by,
                                  number=len(self.objects), components=[])
        return path

    def on(self, whom, type, /, **fields):
        """A component, on a path, on several, or on All(...), whichever file adds them. Fields are named as in FIELDS."""
        self.lines.append((self.by, whom, type, fields))

    def model(self, path, file, at=None, yaw=0, pitch=0, roll=0, active=True, part=None, **fields):
        """An object that shows a file of content/models, once that is built."""
        path = self.add(path, at, yaw, pitch, roll, active, file=file, part=part)
        folder, _, name = file.rpartition("/")
        if name + ".glb" not in built(folder): self.held.add("models/" + file)
        else: self.on(path, "Model", model="models/" + file, part=part, **fields)
        return path

    def having(self, *names, **facts):
        return [o for o in self.objects.values() if all(o.get(n) is not None for n in names) and all(o.get(k) == v for k, v in facts.items())]

    def settle(self):
        """All files have added their part. From here on nothing depends on which of them came first."""
        self.objects = {o["path"]: o for o in sorted(self.objects.values(), key=lambda o: self.rank(o["path"]))}
        for by, whom, type, fields in sorted(self.lines, key=lambda line: line[0]): self.put(by, whom, type, fields)
        self.lines = []

    def rank(self, path):
        """Children follow their parent. Nobody's objects change places when another file adds some."""
        if not path: return ()
        if path not in self.objects: raise SystemExit(f'"{path}" is missing: something stands below it')
        o = self.objects[path]
        return *self.rank(path.rpartition("/")[0]), (o["by"], o["number"])

    def put(self, by, whom, type, fields):
        """What the source doesn't know yet is held back until the scenes are written again."""
        if type not in self.source.fields:
            self.held.add(type)
            return
        missing = set(fields) - self.source.fields[type]
        self.held |= {f"{type}.{field}" for field in missing}
        known = {k: v for k, v in fields.items() if k not in missing}
        paths = [o["path"] for o in self.having(**whom.facts)] if isinstance(whom, All) else [whom] if isinstance(whom, str) else whom
        for path in paths:
            if path not in self.objects: raise SystemExit(f'{by}.py puts {type} on "{path}", which the scene doesn\'t have')
            self.objects[path]["components"].append((type, known))

    def value(self, value, o):
        """JSON of a field; None is left out."""
        if callable(value): value = value(o)
        if isinstance(value, str): return value.format_map(o) if "{" in value else value
        if isinstance(value, To):
            there = self.objects.get(value.path.format_map(o))
            if not there: raise SystemExit(f'{o["path"]} refers to "{value.path}", which the scene doesn\'t have')
            if self.fits(there, value.component): return there["path"]
            self.held.add(f'{value.component} on "{value.path}"')
            return None
        if isinstance(value, All):
            if value.component and value.component not in self.source.fields: self.held.add(value.component)
            return [there["path"] for there in self.having(**value.facts) if self.fits(there, value.component)]
        if isinstance(value, tuple) and len(value) == 3: return dict(zip("xyz", map(number, value)))
        if isinstance(value, (list, tuple)): return [v for v in (self.value(v, o) for v in value) if v is not None]
        if isinstance(value, dict): return {k: self.value(v, o) for k, v in value.items()}
        return number(value) if isinstance(value, float) else value

    @staticmethod
    def fits(o, component): return not component or any(type == component for type, _ in o["components"])

    def place(self, path):
        """Where it stands in the world, and its yaw."""
        o = self.objects.get(path)
        if not o: return (0, 0, 0), 0
        return (o["at"], o["yaw"]) if o["at"] is not None else self.place(path.rpartition("/")[0])

    def local(self, o):
        """Parents only ever turn about y."""
        (at, yaw), (origin, turn) = self.place(o["path"]), self.place(o["path"].rpartition("/")[0])
        x, y, z = (a - b for a, b in zip(at, origin))
        s, c = sin(radians(turn)), cos(radians(turn))
        return (x * c - z * s, y, x * s + z * c), (yaw - turn + 180) % 360 - 180

    def text(self):
        """One line for each object."""
        self.settle()
        lines = []
        for o in self.objects.values():
            line = {"path": o["path"]}
            if o.get("layer"): line["layer"] = o["layer"]
            if not o["active"]: line["active"] = False
            at, yaw = self.local(o)
            if any(map(number, at)): line["position"] = self.value(at, o)
            if number(yaw) or o["pitch"] or o["roll"]: line["angles"] = self.value((o["pitch"], yaw, o["roll"]), o)
            if o.get("scale"): line["scale"] = self.value((float(o["scale"]),) * 3, o)
            components = []
            for type, fields in o["components"]:
                values = {k: v for k, v in ((k, self.value(f, o)) for k, f in fields.items()) if v is not None}
                components.append({"type": type, **({"fields": values} if values else {})})
            if components: line["components"] = components
            lines.append(json.dumps(line, ensure_ascii=False))
        return '{"objects": [\n' + ",\n".join(lines) + "\n]}\n"


def number(value):
    """Short, and never -0 or 3.9999999."""
    value = round(float(value), 4) + 0.0
    return int(value) if value == int(value) else value
