#pragma once

#include "engine/core/ref.h"
#include "engine/maths/vector.h"
#include "game/devices/creator/vlog_content_profile.h"

#include <set>
#include <vector>

namespace Engine {
class Object;
}
namespace Engine::Render {
class Camera;
}
namespace KelboGame::Family {
class FamilyNpc;
}

namespace KelboGame::Devices {

/// Watches what a video shows while it is recorded.
class VlogContentSampler {
public:
    VlogContentSampler(const Engine::Object& player, const Engine::Render::Camera& lens);

    void Sample(const Engine::Object& player, const Engine::Render::Camera& lens, float seconds);    // twice a second
    VlogContentProfile Finish() const;

private:
    static bool Shows(const Engine::Render::Camera& lens, const Family::FamilyNpc& member);

    std::vector<Engine::Ref<Family::FamilyNpc>> family;
    std::set<const Family::FamilyNpc*> seen;
    std::set<std::pair<int, int>> places;    // squares of the ground
    std::set<int> directions;                // sectors of the horizon
    Engine::Vec3 stood, looked;
    float travel = 0, shake = 0, next = 0;
    int samples = 0, withPeople = 0;
};

}
