"""Kelbo Lane before the family's house: who sells, prays, rests and parks there. The rest of the town dresses itself."""
from . import corners, grounds, life, nature, parts as P, street, wares
from .mesh import Shape
from .palette import C
from .place import Place
from .plan import LEVEL

# ground that the town's own furniture leaves alone: x from, z from, x to, z to
KEPT = [(-31.4, -14.4, -17.8, 0.5), (-31.4, -44.0, -22.1, -25.6), (38.4, -34.0, 42.4, -25.6), (52.4, -14.4, 65.3, 0.5)]
NORTH, SOUTH = -16.27, -23.73       # along the kerbs, where a parked scooter leaves the pavement free


def seat_round_tree(p, tree, x, z, yaw, radius, square, narrow):
    """The round platform is solid as three boxes: one of half the side `square`, two as long as it is wide."""
    ring, (near, far) = Shape(), tree
    corners.platform(ring, radius)
    p.near.add(ring, x, LEVEL, z)
    p.near.add(near, x, LEVEL + 0.42, z, yaw)
    p.far.add(far, x, LEVEL + 0.4, z, yaw)
    for a, b in ((square, square), (radius, narrow), (narrow, radius)):
        p.solid('tree platform', x - a, LEVEL, z - b, x + a, LEVEL + 0.5, z + b)
    p.solid('tree trunk', x - 0.45, LEVEL, z - 0.45, x + 0.45, 3.0, z + 0.45)


def tea_corner():
    p = Place('Tea corner')
    s = p.near
    seat_round_tree(p, nature.old_tree(4), -23.6, -7.6, 20, 1.75, 1.55, 0.8)
    s.add(corners.tea_stall(), -29.0, LEVEL, -10.6, 180)
    p.far.add(grounds.street_box(3.2, 2.4, 2.2, C['deepteal']), -29.0, LEVEL, -10.4)
    p.solid('tea stall wall', -30.45, LEVEL, -11.3, -27.55, 0.95, -10.7)
    p.solid('tea stall wall', -30.45, LEVEL, -9.3, -27.55, 2.6, -9.1)
    p.point('Lamp tea stall', -28.6, 2.3, -12.6, reach=7.5)
    bench, seat = corners.plank_bench(), (0.17, 0.85)
    for bx, bz, yaw in ((-26.5, -12.0, 90), (-25.7, -11.9, 90), (-29.4, -13.2, 0)):
        p.small.add(bench, bx, LEVEL, bz, yaw)
        a, b = seat if yaw == 90 else seat[::-1]
        p.solid('bench', bx - a, LEVEL, bz - b, bx + a, LEVEL + 0.47, bz + b)
    p.stand(life.SOLD[1], -21.3, -11.8, 200)
    p.stand((wares.cans(1), 'milk cans', (0.35, 0.35), 0.6), -26.8, -10.2, 30)
    p.stand(life.TWO[7], -19.4, -12.9, 82)
    p.stand(life.TWO[2], -19.2, -11.6, 94)
    p.small.add(wares.dog(0), -22.2, LEVEL, -10.2, 140)
    wall = corners.garden_wall(13.2, 1.85, C['butter'], C['maroon'], [(0.4, 5.6, 1), (7.0, 5.6, 0)])
    s.add(wall, -17.9, LEVEL, -1.2, 180)
    p.far.add(grounds.street_box(13.2, 1.9, 0.3, C['butter']), -24.5, LEVEL, -1.2)
    p.solid('yard wall', -31.1, LEVEL, -1.35, -17.9, 1.95, -1.05)
    p.small.add(corners.cat(0), -20.4, LEVEL + 1.95, -1.2, 200)
    grounds.lights(p.small, (-23.6, 3.4, -8.2), (-28.0, 2.6, -11.7), 1, 0.35)
    grounds.lights(p.small, (-23.6, 3.4, -8.2), (-18.2, 2.9, -13.9), 2, 0.4)
    s.rod((-18.2, LEVEL, -13.9), (-18.2, 3.0, -13.9), 0.04, C['sand'], 5)
    p.solid('awning pole', -18.26, LEVEL, -13.96, -18.14, 3.0, -13.84)
    corners.kite(p.small, -23.2, 6.55, -14.7, (C['red'], C['butter']))
    return p


def shrine_corner():
    p = Place('Lane shrine')
    s, x, z = p.near, -27.0, -32.2
    tree = nature.old_tree(9)
    corners.threads(tree[0], 0.5)
    seat_round_tree(p, tree, x, z, 70, 1.9, 1.6, 0.9)
    s.add(corners.shrine(), x, LEVEL, -28.8)
    p.far.add(grounds.street_box(1.3, 2.3, 1.1, C['white']), x, LEVEL, -28.8)
    p.solid('shrine wall', x - 0.75, LEVEL, -29.4, x + 0.75, 2.4, -28.05)
    p.point('Lamp shrine', x + 0.4, 2.0, -26.9, reach=5.5)
    P.rangoli(p.small, x, LEVEL + 0.012, -27.0, 0.62, 1)
    p.stand((wares.flowers(0), 'flower stand', (0.85, 0.5), 1.7), -24.6, -28.4, 0)
    for k, (a, b, yaw) in enumerate(((-22.75, -33.5, 90), (-22.75, -40.0, 90))):     # the terraces of the cricket ground
        p.small.add(street.bench(), a, LEVEL, b, yaw)
        p.solid('bench', a - 0.3, LEVEL, b - 0.9, a + 0.3, LEVEL + 0.5, b + 0.9)
    for k in range(3):              # bat and stumps wait for school to end
        p.small.rod((-22.9, LEVEL, -34.75 - k * 0.07), (-22.95, 0.78, -34.6 - k * 0.05), 0.02, C['sand'], 4)
    p.small.rod((-22.6, LEVEL, -34.7), (-22.9, 0.7, -34.5), 0.05, C['jute'], 4, end_radius=0.02)
    p.small.add(corners.lying_cow(0), -29.6, LEVEL, -36.6, 60)
    p.solid('cow', -30.4, LEVEL, -37.3, -28.8, 0.9, -35.9)
    wall = corners.garden_wall(9.0, 1.85, C['sky'], C['deepteal'], [(1.4, 6.2, 2)])
    s.add(wall, -31.2, LEVEL, -43.2, 0)
    p.far.add(grounds.street_box(9.0, 1.9, 0.3, C['sky']), -26.7, LEVEL, -43.2)
    p.solid('yard wall', -31.2, LEVEL, -43.35, -22.2, 1.95, -43.05)
    grounds.trees(p, [(-24.6, -46.6, nature.FLAME), (-29.4, -47.5, nature.ROUND)])
    return p


def press_corner():
    p = Place('Press corner')
    s, x, z = p.near, 60.6, -9.2
    near, far = nature.planted(nature.ROUND, 2)
    s.add(near, x, LEVEL, z, 10, 1.35)
    p.far.add(far, x, LEVEL, z, 10, 1.35)
    p.solid('tree trunk', x - 0.32, LEVEL, z - 0.32, x + 0.32, 3.0, z + 0.32)
    s.add(corners.press_table(), 57.2, LEVEL, -11.3, 180)
    p.solid('table', 56.2, LEVEL, -11.75, 58.2, LEVEL + 0.9, -10.85)
    p.far.add(grounds.street_box(2.4, 2.0, 1.6, C['marigold']), 57.2, LEVEL, -11.3)
    p.point('Lamp press', 57.6, 2.0, -12.6, reach=7.0)
    corners.shirts(p.small, (58.5, 1.95, -10.4), (60.4, 2.0, -9.4), 3)
    p.stand((street.hand_pump(), 'hand pump', (0.5, 0.6), 1.2), 63.6, -10.8, 180)
    p.stand((wares.rope_bed(0), 'rope bed', (0.45, 0.9), 0.5), 62.2, -6.2, 80)
    p.stand(life.TWO[6], 54.2, -11.5, 150)
    p.small.add(corners.lying_cow(1), 55.0, LEVEL, -7.0, 120)
    p.solid('cow', 54.1, LEVEL, -7.6, 55.9, 0.9, -6.4)
    wall = corners.garden_wall(12.6, 1.85, C['rose'], C['deepteal'], [(0.4, 5.6, 2), (6.8, 5.4, 0)])
    s.add(wall, 65.2, LEVEL, -1.4, 180)
    p.far.add(grounds.street_box(12.6, 1.9, 0.3, C['rose']), 58.9, LEVEL, -1.4)
    p.solid('yard wall', 52.6, LEVEL, -1.55, 65.2, 1.95, -1.25)
    corners.kite(p.small, 52.0, 6.6, -14.75, (C['green'], C['rose']))
    return p


def greens_corner():
    p = Place('Vegetable corner')
    p.near.add(street.cart(1), 40.3, LEVEL, -27.3)
    p.far.add(grounds.street_box(1.9, 1.2, 1.1, C['wood']), 40.3, LEVEL, -27.3)
    p.solid('cart', 39.3, LEVEL, -27.9, 41.3, 1.1, -26.7)
    p.stand(life.SOLD[7], 40.2, -29.4, 0)
    p.stand(life.SOLD[5], 41.7, -30.6, 60)
    grounds.trees(p, [(31.0, -42.5, nature.ROUND), (38.0, -41.6, nature.FLAME), (40.6, -34.2, nature.ROUND)])
    return p


def kerbside():
    """Two-wheelers along the kerbs, lids in the road, pots along the family's wall, trees round the fields behind the lawn."""
    p = Place('Kelbo Lane')
    for k, (x, side) in enumerate(((-78.5, NORTH), (-76.4, NORTH), (-60.2, SOUTH), (-50.5, NORTH), (-45.2, SOUTH), (-43.0, SOUTH), (-33.4, NORTH), (-26.9, NORTH), (-24.7, NORTH), (23.6, NORTH),
                                   (25.8, NORTH), (33.2, NORTH), (44.6, SOUTH), (46.8, SOUTH), (56.0, NORTH), (61.4, SOUTH), (68.8, NORTH), (76.0, SOUTH), (78.2, SOUTH), (86.0, NORTH), (97.4, SOUTH))):
        p.stand(life.TWO[(k * 4 + k // 5) % len(life.TWO)], x, side, 90 if side == NORTH else 270)
    for x, z in ((-66, -20.4), (-38.5, -18.9), (-11, -20.8), (21, -19.4), (49, -21.0), (74, -19.2)):
        P.disc(p.small, x, 0.012, z, 0.36, 'lid', 12)
    for k, x in enumerate((4.9, 5.6, 6.35, 7.1)):
        P.pot(p.small, x, LEVEL, -14.68, None, k, 1.0 + 0.12 * (k % 2))
    grounds.trees(p, [(-17.0, -56, nature.ROUND), (-19.5, -70, nature.PALM), (-16.8, -84, nature.ROUND), (-18.5, -97, nature.FLAME), (29.5, -55, nature.PALM), (31.0, -66, nature.ROUND),
                      (29.5, -80, nature.FLAME), (31.5, -94, nature.ROUND)], 1.15)
    return p


def all_corners():
    return [tea_corner(), shrine_corner(), press_corner(), greens_corner(), kerbside()]
