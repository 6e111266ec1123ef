"""Builds the town: python3 town/make.py [job ...]. Without names, what the game ships so far and has changed."""
import concurrent.futures
import hashlib
import os
import subprocess
import sys
import time

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, os.path.dirname(HERE))
import places  # noqa: E402
from town import atlas  # noqa: E402

SHIPPED = ['Neighbourhood', 'Front', 'West', 'Centre', 'Market', 'North', 'South', 'East', 'ground', 'far', 'moving', 'solids']    # jobs of build.py
LISTS = places.scratch('town')


def stamp():
    files = sorted(os.path.join(HERE, f) for f in os.listdir(HERE) if f.endswith('.py'))
    h = hashlib.sha1()
    for f in files + [places.PLAN, os.path.join(places.MAKE, 'gltf.py')]:
        h.update(open(f, 'rb').read())
    return h.hexdigest()


def run(job):
    t = time.time()
    p = subprocess.run(['blender', '-b', '--factory-startup', '--python-exit-code', '1', '--python', os.path.join(HERE, 'build.py'), '--', job], capture_output=True, text=True)
    if p.returncode or 'DONE ' + job not in p.stdout:
        raise SystemExit('%s failed:\n%s' % (job, (p.stdout + p.stderr)[-3000:]))
    return '%s built in %.0f s' % (job, time.time() - t)


if __name__ == '__main__':
    mark, now = os.path.join(LISTS, 'stamp'), stamp()
    jobs = sys.argv[1:]
    if not jobs and os.path.exists(mark) and open(mark).read() == now:
        raise SystemExit(0)
    atlas.build(os.path.join(places.MODELS, 'town'))
    with concurrent.futures.ThreadPoolExecutor(2) as pool:
        for line in pool.map(run, jobs or SHIPPED):
            print(line, flush=True)
    if not jobs:
        open(mark, 'w').write(now)
