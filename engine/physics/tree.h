#pragma once

#include "engine/physics/passage.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <vector>

namespace Engine::Physics {

struct Solid;

/// Finds solids by their bounds. The library's own tree puts a newcomer where the nearest ones are; a town that comes a few
/// objects a frame makes it so crooked that each question takes hundreds of steps. This one keeps its boxes small.
class Tree {
public:
    int Add(const btDbvtVolume& bounds, Solid& solid);    // its leaf
    void Move(int leaf, const btDbvtVolume& to);
    void Take(int leaf);
    const btDbvtVolume& Of(int leaf) const { return At(leaf).bounds; }

    /// Calls visit(solid) for all whose bounds lie on the way until it returns true.
    template<class F> bool Walk(const Passage& passage, F&& visit) const
    {
        return root != None && Walk(At(root), passage, visit);
    }

private:
    static constexpr int None = -1;
    struct alignas(64) Node {
        btDbvtVolume bounds;
        int above = None, below[2]{None, None};
        Solid* solid = nullptr;    // of a leaf
    };
    Node& At(int node) { return nodes[std::size_t(node)]; }
    const Node& At(int node) const { return nodes[std::size_t(node)]; }

    template<class F> bool Walk(const Node& node, const Passage& passage, F& visit) const
    {
        if (!passage.Meets(node.bounds.Mins(), node.bounds.Maxs())) return false;
        if (node.solid) return visit(*node.solid);
        return Walk(At(node.below[0]), passage, visit) || Walk(At(node.below[1]), passage, visit);
    }

    int Make();
    void Put(int leaf);
    void Remove(int leaf);
    int Beside(const btDbvtVolume& bounds) const;
    void Replace(int node, int by);
    void Tidy(int from);
    void Turn(int node);

    std::vector<Node> nodes;
    std::vector<int> vacant;
    int root = None;
};

}
