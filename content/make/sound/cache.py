"""Remembers what each file was made from, so that only changed things are made again."""
import hashlib
import json
import os


def digest(*parts):
    h = hashlib.sha1()
    for part in parts:
        h.update(part if isinstance(part, bytes) else json.dumps(part, sort_keys=True, ensure_ascii=False).encode())
    return h.hexdigest()[:16]


def code_of(*folders_or_files):
    """Digest of Python sources: a sound is made again when its maker changes."""
    found = []
    for place in folders_or_files:
        if os.path.isdir(place):
            found += [os.path.join(place, n) for n in os.listdir(place) if n.endswith((".py", ".txt"))]
        else:
            found.append(place)
    return digest(*[open(f, "rb").read() for f in sorted(found)])


class Made:
    """Which files of a folder are finished: path -> digest of what they came from. The list lies in `work`."""

    def __init__(self, folder, work):
        self.folder = folder
        self.path = os.path.join(work, "made.json")
        try:
            self.known = json.load(open(self.path, encoding="utf-8"))
        except (OSError, ValueError):
            self.known = {}

    def fresh(self, name, key):
        return self.known.get(name) == key and os.path.exists(os.path.join(self.folder, name))

    def note(self, name, key):
        self.known[name] = key

    def keep_only(self, prefix, names):
        """Deletes files under a prefix that nothing asks for any more."""
        for name in [n for n in self.known if n.startswith(prefix) and n not in names]:
            del self.known[name]
            if os.path.exists(os.path.join(self.folder, name)):
                os.remove(os.path.join(self.folder, name))

    def write(self):
        os.makedirs(os.path.dirname(self.path), exist_ok=True)
        with open(self.path + ".part", "w", encoding="utf-8") as f:
            json.dump(self.known, f, indent=0, sort_keys=True, ensure_ascii=False)
        os.replace(self.path + ".part", self.path)
