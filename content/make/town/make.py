"""Builds the town: python3 town/make.py [job ...]. Without names, what the game ships so far."""
import concurrent.futures
import os
import subprocess
import sys
import time

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, os.path.dirname(HERE))
import places  # noqa: E402
from town import atlas  # noqa: E402

SHIPPED = ['Neighbourhood', 'Front', 'West', 'Centre', 'Market', 'North', 'South', 'East', 'ground', 'far', 'moving', 'parked', 'kerb', 'solids', 'review']    # jobs of build.py


def run(job):
    t = time.time()
    p = subprocess.run([os.path.join(places.MAKE, 'run'), 'blender', os.path.join(HERE, 'build.py'), job], capture_output=True, text=True)
    if p.returncode or 'DONE ' + job not in p.stdout:
        raise SystemExit('%s failed:\n%s' % (job, (p.stdout + p.stderr)[-3000:]))
    return '%s built in %.0f s' % (job, time.time() - t)


if __name__ == '__main__':
    atlas.build(os.path.join(places.MODELS, 'town'))
    with concurrent.futures.ThreadPoolExecutor(3) as pool:
        for line in pool.map(run, sys.argv[1:] or SHIPPED):
            print(line, flush=True)
