"""Builds the vehicles of the traffic, inside Blender: one model for the next 12 m, one for the rest of the street."""
import importlib
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.dirname(HERE)]
import finish  # noqa: E402
import places  # noqa: E402
from vehicles import bay, gather, glb, occlusion  # noqa: E402
from vehicles.assemble import CarMaker  # noqa: E402
from vehicles.glb import tidy  # noqa: E402
from vehicles.mesh import Detail  # noqa: E402
from vehicles.one import STREET, hull  # noqa: E402

VEHICLES = ['saloon', 'minivan', 'rickshaw', 'scooter', 'cycle']
DESIGNS = dict(saloon='sedan')
CELL = 0.16
FAR_MOST = 1700    # triangles
OUT = os.path.join(places.MODELS, 'traffic')
LIFT = 0.003        # metres, of lit lamps over dark ones
MOVES = ('wheel', 'cranks')
POINTS = ('driver seat', 'passenger seat', 'grip', 'peg', 'pedal')
# What blows crack, bend or tear off. Drawn with the rest as long as it is whole, it costs nothing.
BREAKS = ('glass', 'bonnet', 'tailgate', 'door', 'bumper', 'lamp cover', 'cabin', 'engine bay', 'smoke')


def models(design):
    if not hasattr(design, 'build'):
        with Detail(STREET):
            maker = CarMaker(design, CELL)
            near = maker.build()
            engine(near, **design.BAY)
        return near, maker.distant()
    with Detail(0.75):
        near = design.build()
    for level in (0.45, 0.38, 0.32, 0.26, 0.20, 0.15):
        with Detail(level):
            far = design.build()
        if far.triangles() < FAR_MOST:
            break
    return near, far


def engine(model, centre, height, **size):
    model.add('engine_bay', bay.petrol(centre, height=height, **size), centre, role='engine bay')
    model.add('engine_smoke', at=(centre[0], centre[1] + height, centre[2]), role='smoke')


def bars(model, node):
    """That carry it and turn with it."""
    above = model.nodes.get(node.parent)
    return above if above and above.facts.get('handlebar') else None


def lit(model, node):
    """The part of the file with the lit glass of a lamp: one for all that burn and turn together."""
    side = f'_{node.name[-1]}' if gather.LAMPS[node.role] == 'lamp_turn' else ''
    return gather.LAMPS[node.role] + side + ('_steered' if bars(model, node) else '')


def carrier(model, node):
    """What breaks off with a node that hangs on it."""
    above = model.nodes.get(node.parent)
    while above and above.role not in BREAKS:
        above = model.nodes.get(above.parent)
    return above


def parts(model, moves, breaks=False):
    """What moves by itself, lit lamps, and the rest as one, or as a tree of what breaks. Each has its pivot and its parent."""
    out = {'body': ([], (0, 0, 0), None)}
    pile = lambda name, at=(0, 0, 0), parent=None: out.setdefault(name, ([], at, parent))[0]
    for node in model.nodes.values():
        if node.mesh is None or not len(node.mesh.tri) or (node.role in gather.HIDDEN and not (breaks and node.role in BREAKS)):
            continue
        mesh, fork = gather.placed(node), bars(model, node)
        if node.role in gather.LAMPS:
            if breaks:
                pile(lit(model, node))
                pile(node.name, node.at, lit(model, node)).append(mesh)
            elif moves:
                pile(lit(model, node), fork.at if fork else (0, 0, 0)).append(mesh)
        elif moves and (node.role in MOVES or node.facts.get('handlebar')):
            pile(node.name, node.at).append(mesh)
        elif moves and fork:
            pile(fork.name, fork.at).append(mesh)
        elif breaks and node.role == 'engine bay':
            pile(node.name, node.at).append(mesh)
        elif breaks:
            part = node if node.role in BREAKS else carrier(model, node)
            above = part and carrier(model, part)
            pile(part.name, part.at, above.name if above else 'body').append(mesh) if part else pile('body').append(mesh)
        else:
            pile('body').append(mesh)
    return {name: (gather.join(meshes) if meshes else None, at, parent) for name, (meshes, at, parent) in out.items()}


def build(name):
    design = importlib.import_module('vehicles.designs.' + DESIGNS.get(name, name))
    near, far = models(design)
    breaks = not hasattr(design, 'build')
    facts = {'size': near.facts['size'], 'wheelbase': near.facts['wheelbase'], 'mass': near.facts['mass'], 'hull': hull(near)}
    for model in (near, far):
        occlusion.bake(model, count=16)
        gather.bulbs(model, LIFT)
    facts['near'] = finish.write(parts(near, True, breaks), f'{OUT}/{name}.glb')
    facts['far'] = finish.write(parts(far, False), f'{OUT}/{name}.far.glb')
    roles = {}
    for node in near.nodes.values():
        role = 'handlebar' if node.facts.get('handlebar') else node.role
        if role in (*MOVES, *POINTS, 'handlebar', 'steering wheel') or (breaks and role in BREAKS):
            more = {k: v for k, v in node.facts.items() if k in ('radius', 'axis', 'side', 'opening', 'laminated')}
            roles.setdefault(role, []).append({'node': node.name, 'at': node.at, **more})
        elif role in gather.LAMPS and len(node.mesh.tri):
            lens = {'lens': node.name, 'side': node.facts.get('side')} if breaks else {}
            roles.setdefault(role, []).append({'node': lit(near, node), 'contact': glb.lens(node.mesh, glb.SHINES.get(role, (0, 0, -1))), **lens})
    finish.save(f'{OUT}/{name}.json', tidy({**facts, 'nodes': roles}))
    print('BUILT', name, facts['near'], facts['far'], flush=True)


if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    finish.paints(f'{OUT}/paints.png')
    for vehicle in sys.argv[sys.argv.index('--') + 1 :] or VEHICLES:
        build(vehicle)
