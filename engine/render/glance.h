#pragma once

#include "engine/render/body.h"

#include <optional>
#include <unordered_set>

namespace Engine::Render {

class Camera;

/// What one camera sees: who shows in its picture, and how finely.
class Glance {
public:
    explicit Glance(const Workshop& shop) : shop(shop) {}

    /// A coarse model that takes over from a finer one so far away.
    struct StandIn {
        const Model* fine;
        float beyond;
        bool house;    // then nobody looks into it
    };
    void Look(const Camera& from, std::span<const StandIn> standIns, float pixels);    // as high is its picture

    bool Shows(const Body& body) const;    // any of it
    bool Shows(const Body& body, const Body::Draw& draw, int level) const;
    int LevelOf(const Body& body) const;             // of people
    float Fineness(const Body::Draw& draw) const;    // the distance at which it would show as much in a usual picture
    Vec3 Eye() const { return eye; }

private:
    bool IsDue(const Body::Draw& draw) const;
    bool Sees(int room, const Box& box, bool walls = false) const;
    bool SeesAny(std::span<const int> of, const Box& box) const;
    bool SeesPart(const Body& body, const Body::Draw& draw) const;
    bool IsBehindHouse(const Box& box) const;

    const Workshop& shop;
    Sight sight;
    std::uint32_t sightOf = 0;    // those rooms
    Vec3 eye;
    View whole{{}, 60, 1, 0.1f, 1};
    std::uint32_t layers = 0;
    float slope = 1, fineness = 1;           // the tangent of half its angle
    bool outdoors = true, closed = false;    // closed: nobody looks into the house
    bool around = false;                     // and not on its terrace

    struct RoomSight {
        std::size_t first, walls, end;    // of its views; from `walls` on only those show
    };
    std::vector<View> views;
    std::vector<RoomSight> sights;                   // into each room, out of doors first
    std::unordered_set<const Drawable*> replaced;    // by those that stand in
};

}
