"""Builds one vehicle, three models and the game's facts: run blender vehicles/one.py DESIGN"""
import importlib
import os
import sys
import numpy as np

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path.insert(0, os.path.dirname(HERE))
import places  # noqa: E402
from scenes import offers  # noqa: E402
from vehicles import gather, glb, mesh, occlusion, wheels  # noqa: E402
from vehicles.assemble import CarMaker  # noqa: E402

FAR_LIMIT = 2850
STREET = 0.6
FROM = dict(near=0, middle=8, far=30)  # metres from the camera
LIFT = dict(near=0.0015, middle=0.005, far=0.015)  # of lit lamps over dark ones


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


def exhibit(design):
    """For the showroom: small parts as on the near model, panels as across the street, no engine."""
    with mesh.Detail(0.8):
        model = design.build() if hasattr(design, 'build') else getattr(design, 'MAKER', CarMaker)(design, getattr(design, 'STREET_CELL', 0.12)).build()
    if hasattr(design, 'WHEELS'):
        shape = design.WHEELS['shape']
        rim = wheels.road_wheel(design.BODY['wheel'], **shape, steps=15 if 'blocks' in shape else 28).shaded()
        for node in model.nodes.values():
            node.mesh = rim if node.role == 'wheel' else node.mesh
    model = gather.whole(model)
    occlusion.bake(model)
    return model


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


def main(name):
    out = os.path.join(places.MODELS, 'vehicles')
    os.makedirs(out, exist_ok=True)
    design = importlib.import_module(f'vehicles.designs.{name}')
    near, middle, far = models(design)
    occlusion.bake(near)
    for model in (middle, far):
        occlusion.bake(model, count=16)
    middle, far = gather.street(middle), gather.distance(far)
    shown = {'exhibit': exhibit(design), 'exhibit far': gather.whole(far)} if design.ID in offers.SOLD else {}
    report = {}
    for key, model in (('near', near), ('middle', middle), ('far', far)):
        gather.bulbs(model, LIFT[key])
        path = os.path.join(out, model.name + '.glb')
        glb.write(model, path)
        report[key] = {
            'file': os.path.basename(path),
            'from': FROM[key],
            'triangles': model.triangles(),
            'draws': model.draws(),
            'bytes': os.path.getsize(path),
        }
    for key, model in shown.items():
        glb.write(model, os.path.join(out, model.name + '.glb'))
        report[key] = {'file': model.name + '.glb', 'triangles': model.triangles(), 'draws': model.draws()}
    glb.facts(near, os.path.join(out, near.name + '.json'), {'files': report, 'hull': hull(near)})
    print(near.name, *(f"{k} {v['triangles']} triangles {v['draws']} draws" for k, v in report.items()), sep='  ', flush=True)


if __name__ == '__main__':
    from vehicles import check  # not above: all vehicles would count as old whenever it changes

    main(sys.argv[-1])
    sys.exit(not check.check(importlib.import_module(f'vehicles.designs.{sys.argv[-1]}').ID))
