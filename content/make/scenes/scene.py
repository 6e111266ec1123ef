"""A scene as a list of objects, and the components that the game's source already has."""
import json, re
from math import cos, radians, sin
from pathlib import Path

ROOT = Path(__file__).resolve().parents[3]


class To:
    """A reference: To("Tavren"), or To("Tavren", "Walker") where only that component fits."""
    def __init__(self, path, component=None):
        self.path, self.component = path, component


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
        fields = {name: set(re.findall(r"\w+", names)) for name, names in lists}
        return {name: fields.get(name, set()) for name in re.findall(r"^\s*COMPONENT\((\w+)\)", text, re.M)}


class Scene:
    def __init__(self, source):
        self.source, self.objects, self.held = source, {}, set()

    def add(self, path, at=(0, 0, 0), yaw=0, pitch=0, roll=0, active=True, **facts):
        """Place and yaw are the world's. Facts serve the lines of components: {id} in a text, or o["id"]."""
        number, name = 2, path
        while path in self.objects:
            path, number = f"{name}#{number}", number + 1
        parent = path.rpartition("/")[0]
        assert not parent or parent in self.objects, f"{path}: its parent must be added before it"
        self.objects[path] = dict(facts, path=path, at=at, yaw=yaw, pitch=pitch, roll=roll, active=active, components=[])
        return path

    def having(self, **facts):
        return [o for o in self.objects.values() if all(o.get(k) == v for k, v in facts.items())]

    def put(self, objects, type, fields):
        """What the source doesn't know yet is held back until the scenes are written again."""
        for o in objects:
            if type not in self.source.fields:
                self.held.add(type)
                continue
            missing = set(fields) - self.source.fields[type]
            self.held |= {f"{type}.{field}" for field in missing}
            o["components"].append((type, {k: v for k, v in fields.items() if k not in missing}))

    def value(self, value, o):
        """JSON of a field; None is left out."""
        if callable(value): value = value(o)
        if isinstance(value, str): return value.format_map(o) if "{" in value else value
        if isinstance(value, To):
            there = self.objects.get(value.path.format_map(o))
            if not there: raise SystemExit(f'{o["path"]} refers to "{value.path}", which no scene has')
            fits = not value.component or any(type == value.component for type, _ in there["components"])
            return there["path"] if fits else None
        if isinstance(value, tuple) and len(value) == 3: return dict(zip("xyz", map(number, value)))
        if isinstance(value, (list, tuple)): return [v for v in (self.value(v, o) for v in value) if v is not None]
        if isinstance(value, dict): return {k: self.value(v, o) for k, v in value.items()}
        return number(value) if isinstance(value, float) else value

    def local(self, o):
        """Parents only ever turn about y."""
        parent = self.objects.get(o["path"].rpartition("/")[0], dict(at=(0, 0, 0), yaw=0))
        x, y, z = (a - b for a, b in zip(o["at"], parent["at"]))
        s, c = sin(radians(parent["yaw"])), cos(radians(parent["yaw"]))
        return (x * c - z * s, y, x * s + z * c), (o["yaw"] - parent["yaw"] + 180) % 360 - 180

    def text(self):
        """One line for each object, so that a diff shows what moved."""
        lines = []
        for o in self.objects.values():
            line = {"path": o["path"]}
            if o.get("layer"): line["layer"] = o["layer"]
            if not o["active"]: line["active"] = False
            at, yaw = self.local(o)
            if any(map(number, at)): line["position"] = self.value(at, o)
            if number(yaw) or o["pitch"] or o["roll"]: line["angles"] = self.value((o["pitch"], yaw, o["roll"]), o)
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
