#pragma once

#include "game/character/moment.h"
#include "game/festival/firework_sight.h"

namespace Engine::Render {
class Camera;
}

namespace KelboGame::Festival {

/// How one watches him light a fuse. From behind his back would hide it, so the player's camera comes round to his side.
/// It ends behind him, where he and what burns don't hide each other.
class IgnitionShot {
public:
    /// `fire`: so many metres above the ground is what burns then. `variant`: 0 to 2, which of the ways to look at it comes
    /// first.
    IgnitionShot(Character::OrbitCamera& orbit, Character::PlayerControls& player, Engine::Vec3 fuse, float fire,
                 int variant);
    ~IgnitionShot();

    void Show(float share);    // of the scene, 0 to 1

private:
    struct View {
        float heading = 0, away = 0, high = 0;    // round what is seen: degrees, metres
        Engine::Vec3 looks;                       // at
    };
    View From(const Engine::Place& eye) const;
    Engine::Vec3 Eye(const View& view) const;
    Engine::Vec3 Chest() const;
    static View Between(const View& a, const View& b, float share);
    float Free(Engine::Vec3 to) const;    // 0 to 1: of the way there, until something is in it
    bool Sees(Engine::Vec3 from) const;
    bool Fits(const View& view) const;
    void ChooseSide(int variant);

    Character::TakenOver taken;
    Engine::Ref<Character::OrbitCamera> orbit;
    Engine::Ref<Engine::Render::Camera> camera;
    Engine::Ref<Engine::Object> player;

    Engine::Place place;    // of the camera, when it began
    float fieldOfView;
    Engine::Vec3 stood, middle;    // the player; of what is seen
    View first, side, last;
    FireworkSight::Sight afterwards;
    bool over = false;    // that shows
};

}
