"""Tells from which of our lines something is made: those of its own function and all that they lead to, by name. So another
model in the same file, or a new helper beside the old ones, changes nothing for it."""
import ast
import hashlib
import importlib
import json
import os
from functools import cache

import places

MODELS = "MODELS"       # the dictionary in which a script lists what it makes; a model needs only its own entry
ALL = "*"


class Script:
    """A file in pieces: what each name at its outermost level stands for, and under "" what runs when it is imported."""

    def __init__(self, path):
        with open(os.path.join(places.MAKE, path)) as f:
            tree = ast.parse(f.read())
        self.imports, self.models, self.pieces = {}, [], {"": []}
        for node in ast.walk(tree):
            self.imports.update(imported(node))
            if isinstance(node, (ast.Module, ast.ClassDef, ast.FunctionDef)) and ast.get_docstring(node) is not None:
                node.body[0] = ast.Pass()                              # words change no model
        self.at_once = [alias for node in tree.body for alias in imported(node)]
        for node in tree.body:
            for name in defined(node):
                self.pieces.setdefault(name, []).append(node)
            if isinstance(node, ast.FunctionDef):
                self.pieces[""] += node.decorator_list                 # it registers itself
            elif not defined(node) and not imported(node) and not started(node):
                self.pieces[""].append(node)
        listed = self.pieces.get(MODELS, [None])[0]
        if listed and isinstance(listed.value, ast.Dict):
            del self.pieces[MODELS]
            self.models = [key.value for key in listed.value.keys]
            self.pieces.update({MODELS + key: [value] for key, value in zip(self.models, listed.value.values)})


def imported(node):
    """alias -> (level, module, member)"""
    if isinstance(node, ast.ImportFrom):
        return {a.asname or a.name: (node.level, node.module or "", a.name) for a in node.names}
    return {a.asname or a.name: (0, a.name, None) for a in node.names} if isinstance(node, ast.Import) else {}


def defined(node):
    if isinstance(node, (ast.ClassDef, ast.FunctionDef)):
        return [node.name]
    names = [n for t in node.targets for n in getattr(t, "elts", [t])] if isinstance(node, ast.Assign) else []
    return [n.id for n in names] if all(isinstance(n, ast.Name) for n in names) else []


def started(node):
    return isinstance(node, ast.If) and "__main__" in ast.unparse(node.test)


script = cache(Script)


def makers(folder):
    """Script -> the models that it lists, for all scripts of a folder."""
    paths = (f"{folder}/{f}" for f in sorted(os.listdir(os.path.join(places.MAKE, folder))) if f.endswith(".py"))
    return {path: script(path).models for path in paths if script(path).models}


def listed(folder):
    """All that the scripts of a folder list in MODELS; who adds a script touches no other."""
    return {name: entry for path in makers(folder) for name, entry in importlib.import_module(os.path.basename(path)[:-3]).MODELS.items()}


@cache
def text(path, name):
    """Comments and line breaks change no model."""
    return "\n".join(map(ast.unparse, script(path).pieces[name]))


@cache
def plan(part):
    with open(places.PLAN) as f:
        return json.dumps(json.load(f)[part])


@cache
def used(path, name):
    """What a piece mentions: names, members of what it imports, other models, and parts of the plan, which all call WORLD."""
    file, found, inner = script(path), set(), set()
    for n in (n for node in file.pieces[name] for n in ast.walk(node)):
        if isinstance(n, ast.Attribute) and getattr(n.value, "id", None) in file.imports:
            inner.add(n.value)
            found.add((n.value.id, n.attr))
        elif isinstance(n, ast.Name) and n not in inner and (n.id in file.pieces or n.id in file.imports):
            found.add((n.id, None))
        elif isinstance(n, ast.Constant) and name.startswith(MODELS) and n.value in file.models:
            found.add((MODELS + n.value, None))
        elif isinstance(n, ast.Subscript) and "WORLD" in (getattr(n.value, "id", None), getattr(n.value, "attr", None)):
            found.add((None, ast.literal_eval(n.slice)))
    return found


class Sources:
    """What one kind of model can be made of. `folders`: where Python looks for what its scripts import."""

    def __init__(self, *folders):
        self.folders = (*folders, ".")
        self.stands_for, self.leads_to = cache(self.stands_for), cache(self.leads_to)

    def file(self, module, near):
        for folder in [near] if near else self.folders:
            path = os.path.normpath(os.path.join(folder, *module.split(".")))
            for end in (".py", "/__init__.py"):
                if os.path.exists(os.path.join(places.MAKE, path + end)) and path != "sources":     # that one draws nothing
                    return path + end
        return None

    def stands_for(self, path, alias):
        """(script, piece) of an imported name, or None when it isn't ours."""
        level, module, member = script(path).imports[alias]
        near = os.path.normpath(os.path.join(path, *[".."] * level)) if level else None
        whole = self.file(".".join(filter(None, (module, member))), near)
        found = whole or self.file(module, near)
        return found and (found, ALL if whole else member)

    def leads_to(self, path, name):
        """The pieces that this one needs."""
        file = script(path)
        if name == ALL:
            return {(path, piece) for piece in file.pieces if not piece.startswith(MODELS)}
        if name not in file.pieces:
            return {self.stands_for(path, name)} if name in file.imports else set()
        found = {(path, "")}
        if name == "":
            found |= {(where[0], "") for where in (self.stands_for(path, alias) for alias in file.at_once) if where}
        for known, member in used(path, name):
            if known is None:
                found.add((places.PLAN, member))
            elif known in file.pieces:
                found.add((path, known))
            else:
                where = self.stands_for(path, known)
                found.add((where[0], member) if where and member and where[1] == ALL else where)
        return found - {None}

    def pieces(self, *roots):
        found, todo = set(), list(roots)
        while todo:
            piece = todo.pop()
            if piece and piece not in found:
                found.add(piece)
                if piece[0] != places.PLAN:
                    todo += self.leads_to(*piece)
        return found

    def mark(self, *roots):
        h = hashlib.sha1()
        for path, name in sorted(self.pieces(*roots)):
            if path == places.PLAN:
                h.update(plan(name).encode())
            elif name in script(path).pieces:
                h.update(f"{path} {name}\n{text(path, name)}\n".encode())
        return h.hexdigest()
