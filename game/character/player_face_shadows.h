#pragma once

#include "engine/render/drawable.h"

namespace KelboGame::Character {

/// Gives the player's body copies of its materials that keep hard shadows out of the face. Whoever changes the clothes
/// calls Apply again.
class PlayerFaceShadows final : public Engine::Component {
public:
    void Initialize();
    void Apply();
    void Clear();

    void Started() override { Initialize(); }
    void LateFrame() override;
    void Destroyed() override { Clear(); }

private:
    struct Copy {
        Engine::Ref<Engine::Render::Drawable> drawable;
        std::vector<Engine::Render::MaterialRef> source, materials;
    };

    std::vector<Copy> copies;
    Engine::Asset<Engine::Render::Shader> shader;
    Engine::Ref<Engine::Object> head;

public:
    FIELDS(PlayerFaceShadows)
};

}
