"""Builds the vehicles of the traffic, inside Blender: one model for the next 12 m, one for the rest of the street."""
import importlib
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = [HERE, os.path.dirname(HERE)]
import finish  # noqa: E402
import places  # noqa: E402
from vehicles import gather, glb, occlusion  # noqa: E402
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


def models(design):
    if not hasattr(design, 'build'):
        with Detail(STREET):
            maker = CarMaker(design, CELL)
            near = maker.build()
        return near, maker.distant()
    with Detail(0.75):
        near = design.build()
    for level in (0.45, 0.38, 0.32, 0.26, 0.20, 0.15):
        with Detail(level):
            far = design.build()
        if far.triangles() < FAR_MOST:
            break
    return near, far


def bars(model, node):
    """That carry it and turn with it."""
    above = model.nodes.get(node.parent)
    return above if above and above.facts.get('handlebar') else None


def lit(model, node):
    """The part of the file with the lit glass of a lamp: one for all that burn and turn together."""
    side = f'_{node.name[-1]}' if gather.LAMPS[node.role] == 'lamp_turn' else ''
    return gather.LAMPS[node.role] + side + ('_steered' if bars(model, node) else '')


def parts(model, moves):
    """What moves by itself, round its pivot, lit lamps, and the rest as one."""
    out, rest = {}, []
    for node in model.nodes.values():
        if node.mesh is None or not len(node.mesh.tri) or node.role in gather.HIDDEN:
            continue
        if node.role in gather.LAMPS:
            if moves:
                fork = bars(model, node)
                out.setdefault(lit(model, node), []).append(gather.placed(node).moved(-fork.at if fork else (0, 0, 0)))
        elif moves and (node.role in MOVES or node.facts.get('handlebar')):
            out[node.name] = [gather.placed(node).moved(-node.at)]
        elif moves and (fork := bars(model, node)):
            out.setdefault(fork.name, []).append(gather.placed(node).moved(-fork.at))
        else:
            rest.append(gather.placed(node))
    return {name: gather.join(meshes) for name, meshes in dict(body=rest, **out).items()}


def build(name):
    design = importlib.import_module('vehicles.designs.' + DESIGNS.get(name, name))
    near, far = models(design)
    facts = {'size': near.facts['size'], 'wheelbase': near.facts['wheelbase'], 'mass': near.facts['mass'], 'hull': hull(near)}
    for model in (near, far):
        occlusion.bake(model, count=16)
        gather.bulbs(model, LIFT)
    facts['near'] = finish.write(parts(near, True), f'{OUT}/{name}.glb')
    facts['far'] = finish.write(parts(far, False), f'{OUT}/{name}.far.glb')
    roles = {}
    for node in near.nodes.values():
        role = 'handlebar' if node.facts.get('handlebar') else node.role
        if role in (*MOVES, *POINTS, 'handlebar', 'steering wheel'):
            more = {k: v for k, v in node.facts.items() if k in ('radius', 'axis', 'side')}
            roles.setdefault(role, []).append({'node': node.name, 'at': node.at, **more})
        elif role in gather.LAMPS and len(node.mesh.tri):
            roles.setdefault(role, []).append({'node': lit(near, node), 'contact': glb.lens(node.mesh, glb.SHINES.get(role, (0, 0, -1)))})
    finish.save(f'{OUT}/{name}.json', tidy({**facts, 'nodes': roles}))
    print('BUILT', name, facts['near'], facts['far'], flush=True)


if __name__ == '__main__':
    os.makedirs(OUT, exist_ok=True)
    finish.paints(f'{OUT}/paints.png')
    for vehicle in sys.argv[sys.argv.index('--') + 1 :] or VEHICLES:
        build(vehicle)
