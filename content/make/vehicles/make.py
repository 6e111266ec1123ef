"""Builds vehicles: python3 vehicles/make.py [id ...]. Without names, those that the game ships so far and that have changed."""
import glob
import hashlib
import json
import os
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, os.path.dirname(HERE))
import places  # noqa: E402

SHIPPED = ['atv', 'fortavan', 'k580', 'porvanta', 'ridgeback', 'trekker', 'velano', 'volt']    # files in designs/
OUT, STAMPS = os.path.join(places.MODELS, 'vehicles'), os.path.join(places.scratch('vehicles'), 'stamps.json')


def digest(name):
    """Changes when the drawing or any tool changes."""
    h = hashlib.sha256()
    for path in sorted(glob.glob(f'{HERE}/*.py')) + [f'{HERE}/designs/kit.py', f'{HERE}/designs/{name}.py', f'{places.MAKE}/gltf.py']:
        h.update(open(path, 'rb').read())
    return h.hexdigest()[:16]


def build(name):
    stamp = digest(name)  # taken first: a file may be edited while this runs
    run = subprocess.run(['blender', '-b', '--python-exit-code', '1', '--python', f'{HERE}/one.py', '--', name, OUT], capture_output=True, text=True)
    line = next((l for l in run.stdout.splitlines() if l.startswith('BUILT ')), None)
    if run.returncode or not line:
        print(f'{name} failed:\n' + (run.stdout + run.stderr)[-2500:])
        return None
    print(line[6:], flush=True)
    return stamp


def main():
    os.makedirs(OUT, exist_ok=True)
    done = json.load(open(STAMPS)) if os.path.exists(STAMPS) else {}
    todo = sys.argv[1:] or [n for n in SHIPPED if done.get(n) != digest(n)]
    with ThreadPoolExecutor(2) as pool:
        results = dict(zip(todo, pool.map(build, todo)))
    done.update({n: d for n, d in results.items() if d})
    json.dump(done, open(STAMPS, 'w'), indent=1)
    sys.exit(any(d is None for d in results.values()))


if __name__ == '__main__':
    main()
