"""The traffic's cars as they stand at the kerb, where nothing moves; only from near one sees what is inside. They are drawn into
kerb.npz, from which the town takes them: it is only built anew when they look different."""
import os
import sys
import numpy as np
sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
from town.mesh import Shape  # noqa: E402

KEPT = os.path.join(os.path.dirname(os.path.abspath(__file__)), 'kerb.npz')
FINISHES = dict(paint='enamel', enamel='enamel', gloss='gloss', lamp='gloss', metal='metal', glass='car panes', clear='lamp glass')      # the rest is as dull as walls
CLEAR = ('glass', 'clear')
ACROSS = 8          # metres from which a simpler car will do
DIRECTIONS = 40
WIDE = 0.02         # square metres: so large a triangle may show in a gap, as above a tyre, though none of its rays finds it


def draw():
    """Inside Blender. Each is there twice, for this side of the street and for the other."""
    from vehicles import occlusion
    from vehicles.assemble import CarMaker
    from vehicles.designs import minivan, rickshaw, sedan
    from vehicles.mesh import Detail
    kept = {}
    for name, design in (('saloon', sedan), ('minivan', minivan), ('rickshaw', rickshaw)):
        if hasattr(design, 'build'):
            with Detail(0.75):
                near = design.build()
            with Detail(0.26):
                far = design.build()
        else:
            with Detail(0.6):
                maker = CarMaker(design, 0.16)
                near, far = maker.build(), maker.distant()
        for model, end in ((near, ''), (far, ' far')):
            occlusion.bake(model, count=16)
            kept.update({f'{name}{end} {part}': values for part, values in whole(model, not end).items()})
    np.savez(KEPT, **kept)


def whole(model, clear):
    """In one piece. Where its panes aren't clear, they hide what is behind them."""
    from vehicles import gather
    from vehicles.mesh import join
    from vehicles.palette import linear
    mesh = join([gather.dull(gather.placed(n)) for n in model.nodes.values() if n.mesh is not None and len(n.mesh.tri) and n.role not in gather.HIDDEN])
    panes = np.isin(mesh.mat, CLEAR)
    if not clear:
        mesh.c[np.unique(mesh.tri[panes])], mesh.mat[panes] = linear('#1b252b'), 'gloss'
    seen = outer(mesh)
    used, corners = np.unique(mesh.tri[seen], return_inverse=True)
    return {part: getattr(mesh, part)[used].astype('f4') for part in 'vnc'} | dict(tri=corners.reshape(-1, 3), mat=mesh.mat[seen].astype(str))


def outer(mesh):
    """The triangles that a passer-by can see."""
    from mathutils import Vector
    from mathutils.bvhtree import BVHTree
    from vehicles import occlusion
    tree, corner = BVHTree.FromPolygons(mesh.v.tolist(), mesh.tri[~np.isin(mesh.mat, CLEAR)].tolist()), mesh.v[mesh.tri]
    out = np.cross(corner[:, 1] - corner[:, 0], corner[:, 2] - corner[:, 0])
    size = np.linalg.norm(out, axis=1)
    out /= np.maximum(size, 1e-12)[:, None]
    fan = occlusion.rays(DIRECTIONS)[:, [0, 2, 1]]
    spots = np.array([[1, 1, 1], [4, 1, 1], [1, 4, 1], [1, 1, 4]], float)
    spots /= spots.sum(1)[:, None]

    def seen(i):
        ways = [Vector(d) for d in fan if d @ out[i] > 0.05]
        return any(tree.ray_cast(Vector(s + out[i] * 0.002), d)[0] is None for s in spots @ corner[i] for d in ways)
    return np.array([size[i] / 2 > WIDE or seen(i) for i in range(len(mesh.tri))])


def shape(name, paint):
    kept, out = np.load(KEPT), Shape()
    out.grid = 8192     # or the gaps round its doors would fray
    v, n, c, tri, of = (kept[f'{name} {part}'] for part in ('v', 'n', 'c', 'tri', 'mat'))
    for finish in np.unique(of):
        used, corners = np.unique(tri[of == finish], return_inverse=True)
        colours = c[used] * paint if finish == 'paint' else c[used]
        out.mesh(*([tuple(map(float, q)) for q in some] for some in (v[used], n[used], colours)), [tuple(map(int, t)) for t in corners.reshape(-1, 3)], FINISHES.get(str(finish), 'town'))
    return out


if __name__ == '__main__':
    draw()
