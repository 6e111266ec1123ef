#include "game/family/screen/comic_portrait.h"

#include "engine/data/asset.h"
#include "game/family/screen/comic_motion.h"

namespace KelboGame::Family {

using Engine::Texture;
using Engine::TextureRef;
using Engine::Vec2;

namespace {

constexpr const char* Folders[] = {"FamilyPortraits166/", "FamilyPortraits165/"};

TextureRef Read(const std::string& file)
{
    const std::string text = Engine::Files::Read(file).value_or("");
    return std::make_shared<const Texture>(Texture::Decode(text));
}

}

TextureRef FamilyPortraits::Of(const std::string& id)
{
    const auto [found, isNew] = read.try_emplace(id);
    if (isNew)
        for (const std::string folder : Folders)
            if (const std::string file = Engine::Assets::Find(folder + id, ".png"); !file.empty()) {
                found->second = Engine::Background([file] { return Read(file); });
                break;
            }
    if (found->second.Empty() || !found->second.Done()) return nullptr;
    try {
        return found->second.Wait();
    } catch (const std::exception& e) {
        Engine::Log::Error("portrait " + id + ": " + e.what());
        found->second = {};
        return nullptr;
    }
}

TextureRef FamilyPortraits::OfPlayer()
{
    const auto* worn = player ? player->Outfit(player->OutfitId()) : nullptr;
    return Of(worn && !worn->picture.empty() ? worn->picture : "tavren");
}

void ComicPortrait::Build(Engine::Ui::Box& parent, std::string_view name)
{
    frame = parent.New(name).Pin({0, 0}, {}, {230, 340});
    frame->Add<Engine::Ui::Clip>();
    fade = frame->Add<Engine::Ui::Fade>();
    fade->blocks = false;
    picture = frame->New("Half-body portrait").Pin({0.5f, 0}, {}, {230, 340}).Add<Engine::Ui::TextureView>();
    picture->touchable = false;
}

void ComicPortrait::Resize(Vec2 to)
{
    size = to;
    frame->extra = to;
    const TextureRef& shown = picture->texture();
    if (!shown) return;
    const Vec2 own{float(shown->Width()), float(shown->Height())};
    picture->box.extra = own * std::min(to.x / own.x, to.y / own.y);
}

void ComicPortrait::Show(const TextureRef& portrait)
{
    if (picture->texture() == portrait) return;
    picture->texture = portrait;
    Resize(size);
}

void ComicPortrait::Stand(float x, float rises, float pops)
{
    frame->position = Vec2{x, (rises - 1) * size.y};
    SetScale(picture->box, pops);
}

}
