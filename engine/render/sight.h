#pragma once

#include "engine/render/passages.h"

#include <array>

namespace Engine::Render {

/// What one camera may see of a building: for each room the parts of the picture in which it can show.
class Sight {
public:
    explicit Sight(const Passages& passages) : passages(&passages), parts(passages.rooms->rooms.size() + 1) {}

    static constexpr Area Everything{{-1, -1}, {1, 1}};    // of the picture, from its lower left corner
    struct Eye {
        Place place;
        float fieldOfView, aspect;
    };
    void Look(const Eye& eye, int from, std::span<const Area> through);    // from a room or out of doors
    bool LooksInto(int opening) const;    // near enough to see more than what hangs there

    std::span<const Area> Of(int room) const { return parts[std::size_t(room + 1)].seen; }    // none: out of sight
    std::span<const Area> WallsOf(int room) const
    {
        return parts[std::size_t(room + 1)].walls;
    }    // nothing else shows

private:
    class Areas {    // a few; what is more is drawn together
    public:
        bool Add(const Area& area);    // false when it is there already
        void Clear() { count = 0; }
        operator std::span<const Area>() const { return {all.data(), count}; }

    private:
        std::array<Area, 5> all;
        std::size_t count = 0;
    };
    struct Part {
        Areas seen, walls;
    };
    void Enter(int room, const Area& part, int steps);
    Vec2 InPicture(Vec3 ahead) const;
    Area InPicture(const Passages::Way& way, Vec3 rim) const;

    const Passages* passages;
    std::vector<Part> parts;    // out of doors first
    Vec3 eye;
    Quat back;
    float up = 1, side = 1;
    bool outdoors = true;
};

}
