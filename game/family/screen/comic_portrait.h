#pragma once

#include "engine/core/job.h"
#include "engine/ui/groups.h"
#include "engine/ui/picture.h"
#include "game/character/modular_character.h"

#include <map>

namespace KelboGame::Family {

/// The packaged half-body pictures of people. Each is read once, beside the game.
class FamilyPortraits {
public:
    Engine::TextureRef Of(const std::string& id);    // none if there is none, or not yet
    Engine::TextureRef OfPlayer();                   // as he is dressed

    Engine::Ref<Character::ModularCharacter> player;

private:
    std::map<std::string, Engine::Job<Engine::TextureRef>, std::less<>> read;
};

/// Half a person, who rises from below the edge of the screen and sinks there again.
class ComicPortrait {
public:
    void Build(Engine::Ui::Box& parent, std::string_view name);
    void Resize(Engine::Vec2 size);
    void Show(const Engine::TextureRef& portrait);    // none: nobody is seen

    void Stand(float x, float rises, float pops);    // rises: 0 below the edge, 1 all there; pops: its scale

    Engine::Ref<Engine::Ui::Box> frame;    // cuts the picture
    Engine::Ref<Engine::Ui::Fade> fade;

private:
    Engine::Ref<Engine::Ui::TextureView> picture;
    Engine::Vec2 size;
};

}
