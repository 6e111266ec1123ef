#pragma once

#include "engine/core/world.h"
#include "engine/maths/rotation.h"
#include "tools/talk_sheet/sheet.h"

#include <functional>

namespace Engine::Render {
class Camera;
}
namespace KelboGame::Family {
class FamilyActivityPoint;
class FamilyLife;
class FamilyNpc;
class FamilyPet;
}
namespace KelboGame::Streaming {
class WorldStreamController;
}

/// The house at one hour, in which Tavren walks up to one after the other and talks with him.
class Talks {
public:
    explicit Talks(float hour);

    struct Meeting {
        std::string who, where;
        Engine::Ref<KelboGame::Family::FamilyActivityPoint> point;    // none: in passing, at a place
        Engine::Vec3 at, from;                                        // where the other stands; where Tavren comes from
    };
    std::vector<Meeting> Meetings(const std::vector<std::string>& wanted) const;

    struct Seen {
        std::string said;    // what is wrong with the pictures, or why there are none
        std::vector<Shot> pictures;
    };
    Seen Play(const Meeting& meeting);

private:
    bool Until(double seconds, const std::function<bool()>& reached);
    std::string Bring(KelboGame::Family::FamilyNpc& member, const Meeting& meeting);
    void StandBefore(const Engine::Object& other, Engine::Vec3 from);
    Seen TalkWith(KelboGame::Family::FamilyNpc& member);
    Seen TalkWithPibo(const Meeting& meeting);
    void Take(Seen& seen, const char* what, const Engine::Object& speaker);
    std::string Judge(const Engine::Object& speaker);

    Engine::World world;
    KelboGame::Family::FamilyLife* life = nullptr;
    KelboGame::Family::FamilyPet* pet = nullptr;
    KelboGame::Streaming::WorldStreamController* streaming = nullptr;
    std::uint64_t whole = 0;    // pictures so far
    int inside = 0;             // frames of this talk in which the lens was in something
};
