#pragma once

#include "engine/render/camera.h"
#include "game/character/modular_character.h"
#include "game/character/veil.h"

namespace KelboGame::Town {

class CityPoint;
struct CityOffer;

/// Shows what a shop sells, with the player's own camera: a vehicle on its platform, a plot from above, or the player
/// himself in new clothes. Everything is as before once it closes.
class CityShopPreview {
public:
    CityShopPreview(Engine::Render::Camera& camera, Engine::Object& player, Character::ModularCharacter* character);

    void Open(const CityPoint& shop);    // whoever opens it has taken the camera from the player
    void Select(const CityOffer& offer);
    void Rotate(float degrees);              // more of it, within limits
    void Leave(const Engine::Area& part);    // of the picture, 0 to 1: what the shop's screen doesn't cover
    void Tick(float seconds);                // unscaled
    void Close();

private:
    void TryOn(const CityOffer& offer);
    void ShowPlot();
    void ShowExhibit(const CityOffer& offer);
    void Frame(Engine::Vec3 on, Engine::Vec3 from, float upright, const Engine::Box& whole);    // from: the way to the
                                                                                                // camera; degrees
    void Reframe();
    Engine::Vec2 HeightsOfThing() const;    // its lower and upper edge in the picture, while the camera aims there

    Engine::Ref<Engine::Render::Camera> camera;
    Engine::Ref<Engine::Object> player;
    Engine::Ref<Character::ModularCharacter> character;
    Character::Veil body, company;    // his; of who comes along, and would stand before the thing

    Engine::Ref<const CityPoint> shop;
    struct Before {
        Engine::Place view;
        float fieldOfView = 0;
        Engine::Quat player;
        std::string outfit, eyewear;
    };
    std::optional<Before> before;    // while it is open

    Engine::Vec3 focus, offset;    // what is looked at; from there to the camera, before it turns
    Engine::Box thing;             // all that one wants to see
    Engine::Area free{{0.37f, 0.38f}, {0.96f, 0.83f}};
    Engine::Vec3 position, aim;    // where the camera goes, and what it looks at then: beside the thing
    float fieldOfView = 60, turn = 0, aspect = 1;
    bool framing = false;    // on the way
};

}
