#pragma once

#include "engine/core/component.h"
#include "engine/maths/rotation.h"
#include "game/character/talker.h"

namespace Engine::Animation {
class Figure;
}

namespace KelboGame::Character {
class CharacterFaceControls;
}

namespace KelboGame::Family {

/// A head that turns to things without a jerk, as far as a neck allows; the eyes go the rest of the way.
class Gaze {
public:
    void Rest(Engine::Vec3 ahead) { target = ahead, weight = 0; }
    bool Resting() const { return weight <= 0; }

    /// In a figure's pose pass. wanted: how much it looks, 0 to 1; spine: how much of that the body does.
    void Pose(Engine::Animation::Figure& figure, const Engine::Object& body, const Engine::Object& head,
              Engine::Vec3 at, float wanted, float spine);
    void MoveEyes(Character::CharacterFaceControls& face) const;

private:
    Engine::Vec2 left;    // degrees that the head doesn't turn, to the right and down
    Engine::Vec3 target, velocity;
    float weight = 0;
};

/// Lets somebody look at another one who has his attention. Stands beside the figure.
class Attention final : public Engine::Component, public Character::Talker {
public:
    Engine::Ref<Engine::Object> body;    // that the head sits on
    Engine::Ref<Engine::Object> to;      // none: he looks ahead
    bool speaks = false;

    bool Talking() const override { return bool(to); }
    bool Speaking() const override { return speaks; }

    void Pose(int) override;

private:
    Gaze gaze;
    Engine::Vec3 last;
    Engine::Ref<Character::CharacterFaceControls> face;
};

}
