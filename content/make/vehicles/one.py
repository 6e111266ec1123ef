"""Builds one vehicle inside Blender: three models and the game's facts."""
import importlib
import json
import os
import sys
import numpy as np

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, os.path.dirname(HERE))
from vehicles import gather, glb, mesh, occlusion  # noqa: E402
from vehicles.assemble import CarMaker  # noqa: E402

FAR_LIMIT = 3000
STREET = 0.6
FROM = dict(near=0, middle=8, far=30)  # metres from the camera


def models(design):
    """Near, middle and far model. Cars are cut from a skin, small vehicles are built once for each."""
    if hasattr(design, 'BODY') and not hasattr(design, 'build'):
        maker = getattr(design, 'MAKER', CarMaker)
        car = maker(design)
        near, far = car.build(), car.distant()
        with mesh.Detail(STREET):
            middle = maker(design, getattr(design, 'STREET_CELL', 0.16)).build()
        return near, middle, far
    near = design.build()
    gather.still(near)
    with mesh.Detail(0.75):  # two-wheelers are cheap enough to keep their small parts
        middle = design.build()
    for level in (0.45, 0.38, 0.32, 0.26, 0.20, 0.15):
        with mesh.Detail(level):
            far = design.build()
        if far.triangles() < FAR_LIMIT:
            break
    far.name += '.far'
    return near, middle, far


def hull(model):
    """Box round the body without wheels and mirrors: a start for the collider."""
    out = ('wheel', 'mirror', 'trim', 'spare wheel', 'underbody', 'steering wheel', 'work lamp')
    pts = [
        n.mesh.v for n in model.nodes.values() if n.mesh is not None and len(n.mesh.v) and n.role not in out and not n.facts.get('local')
    ]
    low, high = (f([f(p, axis=0) for p in pts], axis=0) for f in (np.min, np.max))
    half = model.facts['size']['width'] / 2             # mirrors belong to the doors but not to the hull
    low[0], high[0] = max(low[0], -half), min(high[0], half)
    return {'centre': (low + high) / 2, 'size': high - low}


def main(name, out):
    design = importlib.import_module(f'vehicles.designs.{name}')
    near, middle, far = models(design)
    occlusion.bake(near)
    for model in (middle, far):
        occlusion.bake(model, count=16)
    middle, far = gather.street(middle), gather.distance(far)
    report = {}
    for key, model in (('near', near), ('middle', middle), ('far', far)):
        path = os.path.join(out, model.name + '.glb')
        glb.write(model, path)
        report[key] = {
            'file': os.path.basename(path),
            'from': FROM[key],
            'triangles': model.triangles(),
            'draws': model.draws(),
            'bytes': os.path.getsize(path),
        }
    glb.facts(near, os.path.join(out, near.name + '.json'), {'files': report, 'hull': hull(near)})
    print('BUILT', json.dumps({'id': near.name, **{k: (v['triangles'], v['draws'], v['bytes']) for k, v in report.items()}}))


if __name__ == '__main__':
    args = sys.argv[sys.argv.index('--') + 1 :]
    main(*args)
