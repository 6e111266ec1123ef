#include "game/character/player_face_shadows.h"

#include "engine/data/scene_file.h"
#include "engine/render/skin.h"
#include "game/character/third_person_motor.h"

namespace KelboGame::Character {

using Engine::Render::Material;
using Engine::Render::MaterialRef;

COMPONENT(PlayerFaceShadows)

namespace {

constexpr const char* Centre = "_KelboFaceCenter";
constexpr float AboveHead = 0.1f, Radius = 0.3f;    // metres: the ball around the face, from the joint of the head

}

void PlayerFaceShadows::Initialize()
{
    shader = Engine::Load<Engine::Render::Shader>("CharacterFace/FaceLit");
    const auto* motor = object.Get<ThirdPersonMotor>();
    if (motor && motor->animator && motor->animator->IsPerson())
        head = motor->animator->Bone(Engine::Animation::Role::Head);
    Apply();
}

void PlayerFaceShadows::Apply()
{
    if (!shader || !head) return;
    Clear();
    for (auto* skin : object.AllBelow<Engine::Render::Skin>(true)) {
        const std::span<const MaterialRef> source = skin->Materials();
        Copy copy{skin, {source.begin(), source.end()}, {}};
        for (const MaterialRef& material : source) {
            copy.materials.push_back(std::make_shared<Material>(*material));
            copy.materials.back()->shader = shader;
        }
        skin->SetMaterials(copy.materials);
        copies.push_back(std::move(copy));
    }
    LateFrame();
}

void PlayerFaceShadows::LateFrame()
{
    if (!head) return;
    for (const Copy& copy : copies)
        if (copy.drawable) copy.drawable->values.Set(Centre, {head->Position() + Engine::Up * AboveHead, Radius});
}

/// Whoever has dressed the body anew meanwhile keeps his materials.
void PlayerFaceShadows::Clear()
{
    for (const Copy& copy : copies) {
        if (!copy.drawable || copy.materials.empty()) continue;
        const auto shown = copy.drawable->Materials();
        if (!shown.empty() && shown.front() == copy.materials.front()) copy.drawable->SetMaterials(copy.source);
    }
    copies.clear();
}

}
