"""One job inside Blender: blender -b --python town/build.py -- JOB. Jobs: ground, moving, far, solids, or the name of a cell."""
import json
import math
import os
import sys
sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from town import ambient, civic, glb, grounds, ground, houses, plan, shops, solids, street, streets, wexmoor  # noqa: E402
from town.mesh import Shape  # noqa: E402
from town.parts import LISTS, OUT, PICTURE  # noqa: E402

CHUNK = 60.0        # one drawable covers about this much ground
PLAIN_FROM = 90     # metres from which a drawable gives way to its plain twin "... middle"
REACH = 12.0        # metres that a street lamp lights
PLAIN = PICTURE['plaster']


class Cell:
    def __init__(self):
        self.near, self.small, self.plain, self.far, self.points, self.solids, self.ramps = {}, {}, {}, Shape(), [], [], []

    def shape(self, kind, x, z):
        key = (int(x // CHUNK), int(z // CHUNK))
        return getattr(self, kind).setdefault(key, Shape())


class Town:
    """Collects everything by cell."""

    def __init__(self, only=None):
        self.cells, self.only, self.moving = {n: Cell() for n in plan.CELLS}, only, {}

    def cell(self, x, z):
        return self.cells[plan.cell_of(x, z)]

    def wanted(self, x, z):
        return self.only is None or plan.cell_of(x, z) == self.only

    def dress(self, d, x, z):
        c = self.cell(x, z)
        c.shape('near', x, z).add(d.near)
        c.shape('small', x, z).add(d.small)
        c.shape('plain', x, z).add(d.far)
        c.far.add(d.far)
        c.solids += d.solids

    def __call__(self, x, z, yaw, near, far, small, solid, size=1.0, point=None):
        """Street furniture arrives here."""
        if not self.wanted(x, z):
            return
        c = self.cell(x, z)
        if near:
            c.shape('near', x, z).add(near, x, plan.LEVEL, z, yaw, size)
        if small:
            c.shape('small', x, z).add(small, x, plan.LEVEL, z, yaw, size)
        if far:
            c.shape('plain', x, z).add(far, x, plan.LEVEL, z, yaw, size)
            c.far.add(far, x, plan.LEVEL, z, yaw, size)
        if solid:
            h, top, name = solid
            c.solids.append([name, [round(v, 2) for v in (x - h, plan.LEVEL, z - h, x + h, plan.LEVEL + top, z + h)]])
        if point == 'Lamp':
            s, q = math.sin(math.radians(yaw)), math.cos(math.radians(yaw))
            c.points.append(glb.Node('Lamp', None, (round(x + 1.38 * s, 2), 5.4, round(z + 1.38 * q, 2)), reach=REACH))

    def solid(self, name, box):
        if self.wanted(box[0], box[2]):
            self.cell(box[0], box[2]).solids.append([name, [round(v, 2) for v in box]])

    def place(self, p):
        """Named places keep to one drawable each, unless they are wide."""
        x, z = centre(p)
        self.moving.update(p.moving)
        if not self.wanted(x, z):
            return
        c = self.cell(x, z)
        spread(p.near, c, 'near')
        spread(p.small, c, 'small')
        spread(p.far, c, 'plain')
        c.far.add(p.far)
        c.points.append(glb.Node(p.name, None, (round(x, 2), plan.LEVEL, round(z, 2)), children=[
            glb.Node(n.name, None, (n.at[0] - round(x, 2), n.at[1] - plan.LEVEL, n.at[2] - round(z, 2)), n.yaw, **(dict(reach=REACH) if n.name.startswith('Lamp') else {}), **n.extras) for n in p.points]))
        c.solids += p.solids
        c.ramps += p.ramps


def centre(p):
    for key in (p.name.lower(),):
        if key in plan.LOTS:
            b = plan.LOTS[key]['box']
            return (b[0] + b[2]) / 2, (b[1] + b[3]) / 2
    v = [q for part in p.near.parts.values() for q in part.p]
    return (min(q[0] for q in v) + max(q[0] for q in v)) / 2, (min(q[2] for q in v) + max(q[2] for q in v)) / 2


def spread(shape, cell, kind):
    """Cuts a wide shape along the chunk grid, triangle by triangle."""
    for material, part in shape.parts.items():
        moved = {}
        for t in part.f:
            x, z = part.p[t[0]][0], part.p[t[0]][2]
            q = cell.shape(kind, x, z).part(material)
            known = moved.setdefault(id(q), {})
            for i in t:
                if i not in known:
                    known[i] = len(q.p)
                    q.p.append(part.p[i])
                    q.n.append(part.n[i])
                    q.c.append(part.c[i])
                    q.t.append(part.t[i])
            q.f.append(tuple(known[i] for i in t))


def kind_of(road):
    return 'home' if road['name'] in plan.HOMES else 'shop'


def assemble(only=None):
    town = Town(only)
    for i, box in enumerate(plan.TOWN['buildings']):
        x, z = (box[0] + box[2]) / 2, (box[1] + box[3]) / 2
        if town.wanted(x, z):
            beside = plan.fronts(box)
            _, yaw, road = beside[0]
            second = next((f[1] for f in beside[1:] if f[0] < 14), None)
            town.dress(civic.building(i) if civic.takes(i) else houses.dress(box, yaw, kind_of(road), i + 1, second), x, z)
    for p in shops.all_shops() + grounds.all_grounds() + [wexmoor.house()]:
        town.place(p)
    streets.furnish(town)
    return town


def report(job, files, **more):
    json.dump(dict(files=files, **more), open(os.path.join(LISTS, job + '.json'), 'w'))


def write(name, nodes):
    path = os.path.join(OUT, name)
    counts = glb.save(path, nodes, PLAIN, '../' if '/' in name else '')
    return dict(file=name, bytes=os.path.getsize(path), triangles=sum(c['triangles'] for c in counts), meshes=counts)


def bounds(shapes):
    v = [p for s in shapes for part in s.parts.values() for p in part.p]
    return [round(f(p[i] for p in v), 2) for f in (min, max) for i in range(3)]


def build_cell(name):
    c = assemble(name).cells[name]
    nodes, boxes = [], {}
    for key in sorted(set(c.near) | set(c.small) | set(c.plain)):
        shapes = {k: getattr(c, k).get(key) for k in ('near', 'small', 'plain')}
        shapes = {k: s for k, s in shapes.items() if s and s.triangles()}
        ambient.bake([s for k, s in shapes.items() if k != 'plain'])
        if 'plain' in shapes:
            ambient.bake([shapes['plain']])
        title = '%s %d %d' % (name, *key)
        for kind, end, distance in (('near', '', dict(hide_beyond=PLAIN_FROM)), ('small', ' small', dict(hide_beyond=60)), ('plain', ' middle', dict(show_from=PLAIN_FROM))):
            if kind in shapes:
                nodes.append(glb.Node(title + end, shapes[kind], **distance))
                boxes[title + end] = bounds([shapes[kind]])
    root = [glb.Node('OUTDOOR - ' + name, None, children=nodes + c.points)]
    report(name, [write('town-%s.glb' % name, root)], boxes=boxes, cell=bounds([s for k in ('near', 'small') for s in getattr(c, k).values()]))


def build_far():
    nodes, boxes = [], {}
    for name, c in assemble().cells.items():
        ambient.bake([c.far])
        nodes.append(glb.Node('Far ' + name, c.far))
        boxes['Far ' + name] = bounds([c.far])
    report('far', [write('town-far.glb', nodes)], boxes=boxes)


def build_ground():
    feet = [b[:4] for b in plan.TOWN['buildings']] + [b[:4] for l in plan.LOTS.values() if l['id'] not in ('family', 'velora fuel', 'cracker stall') for b in l['buildings']]
    tiles, hills = ground.build(feet)
    nodes = [glb.Node(k, s) for k, s in sorted(tiles.items()) if s.triangles()]
    mud, at = ground.mud(), tuple(plan.WORLD['mud']['position'])
    nodes.append(glb.Node('Uneven open muddy field', mud, at))
    files = [write('ground.glb', nodes), write('hills.glb', [glb.Node('ground_hills grass', hills)])]
    boxes = {k: bounds([s]) for k, s in tiles.items() if s.triangles()}
    boxes['Uneven open muddy field'] = [v + at[i % 3] for i, v in enumerate(bounds([mud]))]
    report('ground', files, boxes=boxes)


def build_moving():
    town, files = assemble('Neighbourhood'), []
    body, head, neck = street.cow(0)
    town.moving['cow'] = [glb.Node('Cow', body, children=[glb.Node('Head', head, neck)])]
    body, head, neck = street.cow(1)
    town.moving['cow-brown'] = [glb.Node('Cow', body, children=[glb.Node('Head', head, neck)])]
    os.makedirs(os.path.join(OUT, 'moving'), exist_ok=True)
    places = {}
    for name, nodes in sorted(town.moving.items()):
        room = 'floor' in name
        shapes = {id(k.shape): k.shape for n in nodes for k in [n] + n.children if k.shape}
        ambient.bake(list(shapes.values()), 0.56 if room and name.endswith('0') else 4.16 if room else 0.0 if name in ('cow', 'cow-brown') else None)
        places[name] = [dict(node=n.name, at=[round(v, 3) for v in n.at], yaw=n.yaw, **n.extras) for n in nodes]
        for n in nodes:     # files keep their own origin; the list says where it goes
            n.at, n.yaw = (0, 0, 0) if len(nodes) == 1 else n.at, 0
        files.append(write('moving/%s.glb' % name, nodes))
    report('moving', files, places=places)


def build_solids():
    town = assemble()
    boxes = solids.flat()
    cells = {n: dict(boxes=c.solids, ramps=c.ramps) for n, c in town.cells.items()}
    data = dict(about='Boxes are [x0, y0, z0, x1, y1, z1]. A ramp or plate ends at `at` (its upper edge, or the middle of a plate with `thick`), runs `length` along yaw and is `width` wide; '
                      'it rises by `rise` towards yaw. The nodes "ground_hills grass" of hills.glb and "Uneven open muddy field" of ground.glb are their own colliders. The plain box of every building may be used instead of the house walls.',
                ground=boxes, plates=solids.circuit(), ramps=solids.kerb_ramps(), cells=cells)
    with open(os.path.join(os.path.dirname(os.path.abspath(__file__)), 'solids.json'), 'w') as f:
        json.dump(data, f, separators=(',', ':'))
    report('solids', [], boxes=len(boxes) + sum(len(c['boxes']) for c in cells.values()))


if __name__ == '__main__':
    job = sys.argv[sys.argv.index('--') + 1]
    dict(ground=build_ground, far=build_far, moving=build_moving, solids=build_solids).get(job, lambda: build_cell(job))()
    print('DONE', job)
