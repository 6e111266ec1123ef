"""Which changes make a model old: python3 test_sources.py"""
import importlib
import json
import os
import tempfile
import unittest

import places
import sources

SCRIPTS = {
    "things/cups.py": '''"""Cups."""
import shapes
from plan import WORLD


def cup(model):
    """Holds tea."""
    shapes.ring(model)


def bowl(model):
    shapes.disc(model, WORLD["house"])


MODELS = {"cup": cup, "bowl": bowl}
''',
    "shapes.py": '''SIZES = [1, 2]
WIDE = 3


def ring(model): return SIZES


class Disc:
    def draw(self): return WIDE


def disc(model, house): return Disc().draw()
''',
    "plan.py": "WORLD = 0\n",
    "plan.json": json.dumps(dict(house=1, town=1))}
# what somebody does: file, old text, new text, and which models are old then
CHANGES = {
    "explains": ("things/cups.py", '"""Holds tea."""', '"""Holds chai."""    # hot', set()),
    "adds a helper": ("shapes.py", "def ring", "def square(model): return 4\n\n\ndef ring", set()),
    "adds a model": ("things/cups.py", '"cup": cup,', '"cup": cup, "mug": lambda model: 0,', set()),
    "changes a model": ("things/cups.py", "ring(model)", "ring(model, 2)", {"cup"}),
    "changes a method's constant": ("shapes.py", "WIDE = 3", "WIDE = 4", {"bowl"}),
    "changes a list when it is imported": ("shapes.py", "WIDE = 3", "WIDE = 3\nSIZES.append(3)", {"cup", "bowl"}),
    "lists another function": ("things/cups.py", '"cup": cup', '"cup": bowl', {"cup"}),
    "moves the house": ("plan.json", '"house": 1', '"house": 2', {"bowl"}),
    "moves the town": ("plan.json", '"town": 1', '"town": 2', set())}


class Marks(unittest.TestCase):
    def marks(self, files):
        with tempfile.TemporaryDirectory() as folder:
            for name, text in files.items():
                path = os.path.join(folder, name)
                os.makedirs(os.path.dirname(path), exist_ok=True)
                with open(path, "w") as f:
                    f.write(text)
            places.MAKE, places.PLAN = folder, os.path.join(folder, "plan.json")
            fresh = importlib.reload(sources)
            return {name: fresh.Sources("things").mark(("things/cups.py", fresh.MODELS + name)) for name in ("cup", "bowl")}

    def test_changes(self):
        before = self.marks(SCRIPTS)
        for deed, (file, old, new, models) in CHANGES.items():
            with self.subTest(deed):
                self.assertIn(old, SCRIPTS[file])
                after = self.marks(SCRIPTS | {file: SCRIPTS[file].replace(old, new)})
                self.assertEqual({name for name in before if before[name] != after[name]}, models)


if __name__ == "__main__":
    unittest.main()
