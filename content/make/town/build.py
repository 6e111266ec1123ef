"""One job inside Blender: blender -b --python town/build.py -- JOB. Jobs: ground, moving, parked, kerb, far, solids, or the name of a cell."""
import json
import math
import os
import sys
sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from town import ambient, bazaar, busy, civic, forecourts, glb, grounds, ground, houses, kerb, lane, life, maidan, nature, plan, review, shops, solids, streets, wexmoor, yards  # noqa: E402
from town.mesh import Shape  # noqa: E402
from town.parts import LISTS, OUT, PICTURE  # noqa: E402

CHUNK = 60.0        # one drawable covers about this much ground
CORNER = 2.5        # metres from the middle of a parked car, to both sides
BESIDE = 6          # metres between two of them
PLAIN_FROM = 80     # metres from which a drawable gives way to its plain twin "... middle"
SMALL_TO = 60       # small things are gone from there on
REACH = 14.0        # metres that a street lamp lights
CROWN = 2.7         # of an ordinary tree: so wide is its shade
PLAIN = PICTURE['plaster']


class Cell:
    def __init__(self):
        self.near, self.small, self.plain, self.far, self.points, self.solids, self.ramps, self.crowns = {}, {}, {}, Shape(), [], [], [], []
        self.things = {}        # what stands in many places: (kind, shape) -> where
        self.parked = []        # what cars push aside: number of its solid box, shape, where

    def shape(self, kind, x, z):
        key = (int(x // CHUNK), int(z // CHUNK))
        return getattr(self, kind).setdefault(key, Shape())

    def stand(self, kind, shape, x, z, yaw, size):
        self.things.setdefault((kind, id(shape)), (shape, []))[1].append((x, z, yaw, size))

    def settle(self):
        """Single things melt into the drawable below them; others stay apart, so that the file holds them once."""
        often = {}
        for (kind, _), (shape, places) in self.things.items():
            if len(places) > 1:
                ambient.bake([shape], 0)
            for x, z, yaw, size in places:
                chunk = self.shape(kind, x, z)
                if len(places) == 1:
                    chunk.add(shape, x, plan.LEVEL, z, yaw, size)
                else:
                    often.setdefault(id(chunk), []).append(glb.Node('Thing', shape, (round(x, 3), plan.LEVEL, round(z, 3)), yaw, size=size, joined=1))
        return often


class Town:
    """Collects everything by cell."""

    def __init__(self, only=None):
        self.cells, self.only, self.moving = {n: Cell() for n in plan.CELLS}, only, {}
        self.kerb = {}          # parked vehicles of the traffic, by cell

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
        c.points += [glb.Node('Lamp', None, tuple(round(v, 2) for v in at), reach=reach) for *at, reach in d.lamps]

    def __call__(self, x, z, yaw, near, far, small, solid, size=1.0, point=None):
        """Street furniture arrives here."""
        for car in (near, small):
            if isinstance(car, life.Kerb):
                self.kerb.setdefault(plan.cell_of(x, z), []).append((car, x, z, yaw))
        if not self.wanted(x, z):
            return
        c = self.cell(x, z)
        if solid and solid[2] in life.GIVES_WAY:
            c.parked.append((len(c.solids), small, x, z, yaw, size))
            small = None
        for kind, shape in (('near', near), ('small', small)):
            if shape and not isinstance(shape, life.Kerb):
                c.stand(kind, shape, x, z, yaw, size)
        if far:
            c.shape('plain', x, z).add(far, x, plan.LEVEL, z, yaw, size)
            c.far.add(far, x, plan.LEVEL, z, yaw, size)
        if solid:
            h, top, name = solid
            across, along = h if isinstance(h, tuple) else (h, h)
            if abs(yaw % 180 - 90) < 45:
                across, along = along, across
            c.solids.append([name, [round(v, 2) for v in (x - across, plan.LEVEL, z - along, x + across, plan.LEVEL + top, z + along)]])
            if name == 'tree trunk':
                c.crowns.append(nature.leafage(near, x, z, size))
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
        for thing in p.things:      # each goes to its own cell
            self(*thing)
        if not self.wanted(x, z):
            return
        c = self.cell(x, z)
        if isinstance(p, busy.Yard):
            c.solids += p.solids
            return
        spread(p.near, c, 'near')
        spread(p.small, c, 'small')
        spread(p.far, c, 'plain')
        c.far.add(p.far)
        c.points.append(glb.Node(p.name, None, (round(x, 2), plan.LEVEL, round(z, 2)), children=[
            glb.Node(n.name, None, (n.at[0] - round(x, 2), n.at[1] - plan.LEVEL, n.at[2] - round(z, 2)), n.yaw, **({'reach': REACH} | n.extras if n.name.startswith('Lamp') else n.extras)) for n in p.points]))
        c.solids += p.solids
        c.ramps += p.ramps
        c.crowns += p.crowns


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
    for p in shops.all_shops() + grounds.all_grounds() + lane.all_corners() + forecourts.all_yards() + [bazaar.bazaar(), maidan.place(), wexmoor.house()]:
        town.place(p)
    streets.furnish(town)
    for yard in busy.all_yards() + yards.all_yards():       # last: numbers of solid boxes name parked two-wheelers
        town.place(yard)
    return town


def report(job, files, **more):
    json.dump(dict(files=files, **more), open(os.path.join(LISTS, job + '.json'), 'w'))


def keep(name, places):
    """A list for the scenes: what stands in which cell."""
    with open(os.path.join(os.path.dirname(os.path.abspath(__file__)), name + '.json'), 'w') as f:
        f.write('{\n' + ',\n'.join('%s: [\n%s\n]' % (json.dumps(c), ',\n'.join(map(json.dumps, l))) for c, l in sorted(places.items()) if l) + '\n}\n')


def write(name, nodes):
    path = os.path.join(OUT, name)
    counts = glb.save(path, nodes, PLAIN)
    return dict(file=name, bytes=os.path.getsize(path), triangles=sum(c['triangles'] for c in counts), meshes=counts)


def bounds(shapes):
    v = [p for s in shapes for part in s.parts.values() for p in part.p]
    return [round(f(p[i] for p in v), 2) for f in (min, max) for i in range(3)]


def build_cell(name):
    c = assemble(name).cells[name]
    often = c.settle()
    nodes = []
    for key in sorted(set(c.near) | set(c.small) | set(c.plain)):
        shapes = {k: getattr(c, k).get(key) for k in ('near', 'small', 'plain')}
        shapes = {k: s for k, s in shapes.items() if s and (s.triangles() or id(s) in often)}
        ambient.bake([s for k, s in shapes.items() if k != 'plain'])
        if 'plain' in shapes:
            ambient.bake([shapes['plain']])
        title = '%s %d %d' % (name, *key)
        for kind, end, distance in (('near', '', dict(hide_beyond=PLAIN_FROM)), ('small', ' small', dict(hide_beyond=SMALL_TO, vanishes=1)), ('plain', ' middle', dict(show_from=PLAIN_FROM))):
            if kind in shapes:
                nodes.append(glb.Node(title + end, shapes[kind], children=often.get(id(shapes[kind]), ()), **distance))
    root = [glb.Node('OUTDOOR - ' + name, None, children=nodes + c.points)]
    report(name, [write('town-%s.glb' % name, root)])


def build_far():
    nodes, boxes = [], {}
    for name, c in assemble().cells.items():
        ambient.bake([c.far])
        nodes.append(glb.Node('Far ' + name, c.far))
        boxes['Far ' + name] = bounds([c.far])
    report('far', [write('town-far.glb', nodes)], boxes=boxes)


def build_ground():
    feet = [b[:4] for b in plan.TOWN['buildings']] + [b[:4] for l in plan.LOTS.values() if l['id'] not in ('family', 'velora fuel', 'cracker stall') for b in l['buildings']]
    trunks = [b for c in assemble().cells.values() for name, b in c.solids if name == 'tree trunk']
    tiles, hills = ground.build(feet, [((b[0] + b[3]) / 2, (b[2] + b[5]) / 2, CROWN) for b in trunks if plan.beside_road(b[0], b[2])])
    nodes = [glb.Node(k, s) for k, s in sorted(tiles.items()) if s.triangles()]
    files = [write('ground.glb', nodes), write('hills.glb', [glb.Node('ground_hills grass', hills)]), write('mud.glb', [glb.Node('Uneven open muddy field', ground.mud())])]
    boxes = {k: bounds([s]) for k, s in tiles.items() if s.triangles()}
    report('ground', files, boxes=boxes)


def build_moving():
    """What moves is a file of its own with its own origin; moving.json says in which cell it stands, and where."""
    town, files, places = assemble('Neighbourhood'), [], {}
    for name, nodes in sorted(town.moving.items()):
        room = 'floor' in name
        shapes = {id(k.shape): k.shape for n in nodes for k in [n] + n.children if k.shape}
        ambient.bake(list(shapes.values()), 0.56 if room and name.endswith('0') else 4.16 if room else None)
        for n in nodes:
            if any(n.at):
                places.setdefault(plan.cell_of(n.at[0], n.at[2]), []).append(dict(name=n.name, file=name, part=n.name if len(nodes) > 1 else None, at=[round(v, 3) for v in n.at], yaw=n.yaw))
            n.at, n.yaw = (0, 0, 0), 0
        files.append(write('%s.glb' % name, nodes))
    keep('moving', places)
    report('moving', files)


def build_parked():
    """Two-wheelers in rows, since what falls over leaves only its own row; and each shape by itself. parked.json says which solid box is whose."""
    looks = {id(thing[0]): '%s %d' % (thing[1], k) for k, thing in enumerate(life.TWO)}
    ambient.bake([thing[0] for thing in life.TWO], 0)
    rows, places = {}, {}
    for name, c in assemble().cells.items():
        for solid, shape, x, z, yaw, size in c.parked:
            row, one = '%s %d %d' % (name, x // CHUNK, z // CHUNK), '%s %d' % (name, solid)
            rows.setdefault(row, []).append(glb.Node(one, shape, (round(x, 3), plan.LEVEL, round(z, 3)), yaw, size=size, joined=1))
            places.setdefault(name, []).append(dict(solid=solid, row=row, look=looks[id(shape)], yaw=round(yaw, 1)))
    keep('parked', places)
    report('parked', [write('town-parked.glb', [glb.Node(row, None, children=each, hide_beyond=SMALL_TO, vanishes=1) for row, each in sorted(rows.items())]),
                      write('parked.glb', [glb.Node(looks[id(thing[0])], thing[0]) for thing in life.TWO])])


def pairs(cars):
    """Those who stand side by side are one drawable."""
    out = []
    for car in cars:
        alone = next((some for some in out if len(some) == 1 and math.dist(some[0][1:3], car[1:3]) < BESIDE), None)
        alone.append(car) if alone else out.append([car])
    return out


def build_kerb():
    """Vehicles of the traffic, alone or two together, each sight once; kerb.json says where they stand."""
    looks = {id(thing[0]): '%s %d' % (thing[1], k) for k, thing in enumerate(life.BIG)}
    nodes, places = {}, {}
    for cell, cars in sorted(assemble().kerb.items()):
        for some in pairs(cars):
            _, x, z, yaw = some[0]
            s, c = math.sin(math.radians(yaw)), math.cos(math.radians(yaw))
            seen = [(car, (a - x) * c - (b - z) * s, (a - x) * s + (b - z) * c, turn - yaw) for car, a, b, turn in some]       # by the first
            right, ahead = (CORNER - min(one[i] for one in seen) for i in (1, 2))      # to a corner: around 0 the game cuts what is large
            stand = [(car, (round(a + right, 3), 0, round(b + ahead, 3)), round(turn, 1)) for car, a, b, turn in seen]
            look = ' and '.join(looks[id(car)] for car, *_ in stand) + ''.join(' %g %g %g' % (at[0], at[2], turn) for _, at, turn in stand[1:])
            nodes[look] = glb.Node(look, None, children=[
                glb.Node(look + end, None, children=[glb.Node('Car', getattr(car, level), at, turn, joined=1) for car, at, turn in stand], **distance)
                for level, end, distance in (('near', ' near', dict(hide_beyond=kerb.ACROSS)), ('far', ' near middle', dict(show_from=kerb.ACROSS)))])
            places.setdefault(cell, []).append(dict(look=look, at=[round(x - right * c - ahead * s, 3), plan.LEVEL, round(z - ahead * c + right * s, 3)], yaw=round(yaw, 1)))
    keep('kerb', places)
    report('kerb', [write('kerb.glb', list(nodes.values()))])


def build_solids():
    town = assemble()
    boxes = solids.flat()
    cells = {n: dict(boxes=c.solids, ramps=c.ramps, crowns=c.crowns) for n, c in town.cells.items()}
    data = dict(about='Boxes are [x0, y0, z0, x1, y1, z1]; crowns of trees only stop the camera. A ramp or plate ends at `at` (its upper edge, or the middle of a plate with `thick`), runs `length` along yaw and is `width` wide; '
                      'it rises by `rise` towards yaw. The nodes "ground_hills grass" of hills.glb and "Uneven open muddy field" of ground.glb are their own colliders. The plain box of every building may be used instead of the house walls.',
                ground=boxes, plates=solids.circuit(), ramps=solids.kerb_ramps(), cells=cells)
    text = json.dumps(data, separators=(',', ':')).replace('[["', '[\n["').replace('],["', '],\n["').replace('},{', '},\n{')      # a line each
    with open(os.path.join(os.path.dirname(os.path.abspath(__file__)), 'solids.json'), 'w') as f:
        f.write(text + '\n')
    report('solids', [], boxes=len(boxes) + sum(len(c['boxes']) for c in cells.values()))


def build_review():
    report('review', [write('review-%s.glb' % name, nodes) for name, nodes in review.grounds()])


if __name__ == '__main__':
    job = sys.argv[sys.argv.index('--') + 1]
    dict(ground=build_ground, far=build_far, moving=build_moving, parked=build_parked, kerb=build_kerb, solids=build_solids, review=build_review).get(job, lambda: build_cell(job))()
    print('DONE', job)
