#include "game/town/shop_preview_rig.h"

#include "engine/render/camera.h"
#include "game/character/player_controls.h"

namespace KelboGame::Town {

void ShopPreviewRig::Configure(Engine::Render::Camera& camera, ShopkeeperGreeting* keeper)
{
    reviewCamera = camera;
    shopkeeper = keeper;
}

void ShopPreviewRig::ConfigurePlayer(Engine::Object& player)
{
    controls = player.Get<Character::PlayerControls>();
    if (shopkeeper) shopkeeper->SetVisitor(&ShopkeeperGreeting::FaceOf(player));
}

void ShopPreviewRig::SetPresentationLocked(bool on)
{
    if (!on) lock.reset();
    else if (!lock && controls) lock.emplace(*controls, Character::TakenOver::Camera);
}

}
