#include "engine/physics/tree.h"

#include <utility>

namespace Engine::Physics {

namespace {

btDbvtVolume Joined(const btDbvtVolume& a, const btDbvtVolume& b)
{
    btDbvtVolume both;
    Merge(a, b, both);
    return both;
}

/// Half of its surface: as likely does a ray meet it.
float Size(const btDbvtVolume& bounds)
{
    const V3 side = bounds.Lengths();
    return side.x() * side.y() + side.y() * side.z() + side.z() * side.x();
}

}

int Tree::Make()
{
    if (vacant.empty()) return nodes.emplace_back(), int(nodes.size()) - 1;
    const int node = vacant.back();
    vacant.pop_back();
    At(node) = {};
    return node;
}

int Tree::Add(const btDbvtVolume& bounds, Solid& solid)
{
    const int leaf = Make();
    At(leaf).bounds = bounds, At(leaf).solid = &solid;
    Put(leaf);
    return leaf;
}

void Tree::Move(int leaf, const btDbvtVolume& to)
{
    const int above = At(leaf).above;
    At(leaf).bounds = to;
    if (above == None || At(above).bounds.Contain(to)) return;
    Remove(leaf);
    Put(leaf);
}

void Tree::Take(int leaf)
{
    Remove(leaf);
    vacant.push_back(leaf);
}

/// In the place of `node`, below whatever it lies.
void Tree::Replace(int node, int by)
{
    const int above = At(node).above;
    At(by).above = above;
    if (above == None) root = by;
    else At(above).below[At(above).below[1] == node] = by;
}

void Tree::Put(int leaf)
{
    if (root == None) return void(root = leaf);
    const int beside = Beside(At(leaf).bounds), both = Make();
    Replace(beside, both);
    At(both).below[0] = beside, At(both).below[1] = leaf;
    At(beside).above = At(leaf).above = both;
    Tidy(both);
}

void Tree::Remove(int leaf)
{
    const int above = std::exchange(At(leaf).above, None);
    if (above == None) return void(root = None);
    const int other = At(above).below[At(above).below[0] == leaf];
    Replace(above, other);
    vacant.push_back(above);
    Tidy(At(other).above);
}

/// Down to where a newcomer makes boxes grow least.
int Tree::Beside(const btDbvtVolume& bounds) const
{
    int at = root;
    while (!At(at).solid) {
        const float whole = Size(Joined(At(at).bounds, bounds)), grows = whole - Size(At(at).bounds);
        const auto costs = [&](int below) {
            const float with = Size(Joined(At(below).bounds, bounds));
            return grows + (At(below).solid ? with : with - Size(At(below).bounds));
        };
        const float first = costs(At(at).below[0]), second = costs(At(at).below[1]);
        if (whole < std::min(first, second)) break;
        at = At(at).below[second < first];
    }
    return at;
}

void Tree::Tidy(int from)
{
    for (int node = from; node != None; node = At(node).above) {
        Turn(node);
        At(node).bounds = Joined(At(At(node).below[0]).bounds, At(At(node).below[1]).bounds);
    }
}

/// Lets one of those below change places with one that lies below the other, when that makes the other's box smaller.
void Tree::Turn(int node)
{
    float most = 0;
    int down = 0, up = 0;
    for (int side = 0; side < 2; side++) {
        const Node& goes = At(At(node).below[side]);
        const Node& stays = At(At(node).below[1 - side]);
        for (int i = 0; !stays.solid && i < 2; i++) {
            const float saves = Size(stays.bounds) - Size(Joined(goes.bounds, At(stays.below[1 - i]).bounds));
            if (saves > most) most = saves, down = At(node).below[side], up = stays.below[i];
        }
    }
    if (most <= 0) return;
    const int into = At(up).above;
    At(node).below[At(node).below[1] == down] = up, At(up).above = node;
    At(into).below[At(into).below[1] == up] = down, At(down).above = into;
    At(into).bounds = Joined(At(At(into).below[0]).bounds, At(At(into).below[1]).bounds);
}

}
