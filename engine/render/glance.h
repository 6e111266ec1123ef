#pragma once

#include "engine/render/body.h"
#include "engine/render/sight.h"

#include <optional>

namespace Engine::Render {

class Camera;

/// Bodies that stand close together in the same rooms and don't change: when the box around them is out of sight, so is
/// each of them.
struct Group {
    struct Place {
        std::vector<int> rooms;    // none: a building has cut them
        bool casts = false;        // anew in every picture
        int size = 0, x = 0, z = 0;
        bool operator==(const Place&) const = default;
    };
    Place place;
    Box box;
    float largest = 0;    // half of its diagonal
    std::vector<Body*> members;
    std::uint64_t judged = 0;    // at that look
    bool shows = false;          // then
};

/// Bodies that one object carries along out of sight, such as all of a car: they are where it is.
struct Party {
    Ref<Object> carrier;
    Vec3 at;            // where it was a moment ago
    float reach = 0;    // metres from there that they fill, however it turns
    Box box;
    std::vector<int> rooms;
    struct Member {
        Body* body;
        const Object* object;
        Vec3 place;    // on the object above it
        bool made, skin;
    };
    std::vector<Member> members;
};

/// What one camera sees: who shows in its picture, and how finely.
class Glance {
public:
    explicit Glance(const Workshop& shop) : shop(shop) {}

    /// A coarse model that takes over from a finer one so far away.
    struct StandIn {
        Body* fine;
        float beyond;
        const Building* of;    // which it shows from outside: then nobody looks into it
    };
    bool Look(const Camera& from, std::span<const StandIn> standIns, float pixels);    // so high; false: as last time
    void Crowd(std::span<const Body* const> people);    // then: which few of them are drawn as finely as can be

    bool MayShow(const Group& group) const;
    bool MayShow(const Party& party) const;
    bool Shows(const Body& body) const;    // any of it
    bool Shows(const Body& body, const Body::Draw& draw, int level) const;
    int LevelOf(const Body& body) const;    // of people
    static float Share(const Box& box, Vec3 eye)
    {
        return Length(box.half) / std::max(Distance(box.centre, eye), 0.1f);
    }
    float least = 0;                         // what shows smaller is left out
    float Fineness(const Box& box) const;    // the distance at which it would show as much in a usual picture
    Vec3 Eye() const { return eye; }

private:
    struct Range {
        std::size_t first = 0, walls = 0, end = 0;    // of the views; from `walls` on only those show
    };
    struct Inside {
        BuildingRef building;
        Sight sight;
        bool closed = false;    // nobody looks into it
        bool around = true;     // the eye is out of doors, and not on its roof
        float terrace;          // how high its floor lies; without one, higher than anybody
        std::vector<Range> rooms;
    };
    /// What decides about everything that doesn't move.
    struct Outlook {
        Place eye;
        float fieldOfView = 0, aspect = 1, closest = 0, farthest = 0, fineness = 0, detail = 0;
        std::uint32_t layers = 0;
        std::vector<const Building*> closed;
        bool operator==(const Outlook&) const = default;
    };
    bool TakeBuildings();    // true: others than last time
    void LookInto(const Camera& from);
    void FindSolids();
    Range Open(const Camera& from, std::span<const Area> seen, std::span<const Area> walls);

    bool IsDue(const Body::Draw& draw) const;
    float ShareOf(const Body& body) const;       // of the picture's height
    int SuitingLevel(const Body& body) const;    // for so large a person
    bool Sees(const Range& range, const Box& box, bool walls = false) const;
    bool SeesAny(std::span<const int> of, const Box& box) const;
    bool SeesPart(const Body& body, const Body::Draw& draw) const;
    bool IsHidden(const Box& box) const;

    const Workshop& shop;
    Outlook outlook;
    Vec3 eye;
    View whole{{}, 60, 1, 0.1f, 1};
    Box around;    // all that it shows: what is long may lie on the inner side of each of its planes, and yet outside
    std::uint32_t layers = 0;
    float slope = 1, fineness = 1;    // the tangent of half its angle

    std::vector<Inside> insides;     // of all buildings
    const Inside* here = nullptr;    // none: out of doors
    std::vector<View> views;         // through doors and windows
    Range outdoors;
    std::vector<Box> solids;                  // that hide what is out of doors behind them
    std::vector<const Body*> fine, finest;    // people: in this picture; while they are being chosen
};

}
