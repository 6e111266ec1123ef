#pragma once

#include "game/character/moment.h"
#include "game/town/shopkeeper_greeting.h"

namespace Engine::Render {
class Camera;
}

namespace KelboGame::Town {

/// Who serves the player at a stall, and the camera that shows him the goods.
class ShopPreviewRig final : public Engine::Component {
public:
    void Configure(Engine::Render::Camera& camera, ShopkeeperGreeting* keeper);
    void ConfigurePlayer(Engine::Object& player);    // whom the shopkeeper serves from now on
    void SetPresentationLocked(bool on);             // takes the view from the player, or gives it back

    Engine::Render::Camera* ReviewCamera() const { return reviewCamera.Get(); }
    ShopkeeperGreeting* Shopkeeper() const { return shopkeeper.Get(); }

    void Disabled() override { SetPresentationLocked(false); }

private:
    Engine::Ref<Engine::Render::Camera> reviewCamera;
    Engine::Ref<ShopkeeperGreeting> shopkeeper;
    Engine::Ref<Character::PlayerControls> controls;
    std::optional<Character::TakenOver> lock;
};

}
