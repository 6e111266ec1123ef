#pragma once

#include "engine/render/board.h"
#include "engine/render/model.h"
#include "game/character/moment.h"
#include "game/character/veil.h"

namespace Engine::Animation {
class Figure;
}
namespace Engine::Physics {
class Walker;
}
namespace Engine::Render {
class Camera;
}

namespace KelboGame::Character {

class LaptopHands;
class ThirdPersonMotor;

/// The desk with the laptop. Who sits there sees its screen from the chair; he gets up where he stood, and finds
/// everything as it was.
class LaptopStation final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> seat;                           // on the floor, below him
    Engine::Ref<Engine::Object> view;                           // of the screen
    Engine::Ref<Engine::Object> keyboardLeft, keyboardRight;    // where his wrists are
    Engine::Ref<Engine::Render::Model> screen;
    std::string seatedController = "motions/seated";
    float chairHeight = 0.46f;         // metres
    float interactionRadius = 1.8f;    // metres from the seat
    float seatedFieldOfView = 43, focusedFieldOfView = 34;

    bool Nearby(const Engine::Object& player) const;    // on the same floor
    bool Enter(ThirdPersonMotor& player);               // false: he isn't near, or sits there already
    void Exit();
    void SetFocused(bool on) { focused = on; }       // he leans towards the screen
    void ShowPicture(Engine::TextureRef picture);    // on its screen, for all in the room; none: its own
    /// Lays it exactly over the screen, however the laptop stands.
    void Cover(Engine::Render::Board& board, float metresBefore = 0.0012f) const;
    bool Occupied() const { return sitter.has_value(); }
    bool IsFocused() const { return focused; }

    static constexpr int Order = 110;    // after the camera that others see him with
    void LateFrame() override;
    void Disabled() override { Exit(); }

private:
    struct Sitter {    // as he was found
        Engine::Ref<ThirdPersonMotor> motor;
        Engine::Ref<Engine::Animation::Figure> figure;
        Engine::Ref<Engine::Physics::Walker> capsule;
        Engine::Ref<LaptopHands> hands;
        Engine::Ref<Engine::Render::Camera> eye;
        Engine::Place place, eyePlace;
        std::string controller;
        float fieldOfView;
        Engine::Vec3 head;    // its scale
        bool walks, solid;
    };
    void SitDown();
    void ShowView();

    std::optional<Sitter> sitter;
    std::optional<TakenOver> taken;
    Veil body;    // while the camera travels through it
    Engine::Ref<Engine::Render::Board> picture;
    bool focused = false;
    float blend = 0, focusBlend = 0;

public:
    FIELDS(LaptopStation, seat, view, keyboardLeft, keyboardRight, screen, seatedController, chairHeight,
           interactionRadius, seatedFieldOfView, focusedFieldOfView, Occupied, Focused)
};

}
