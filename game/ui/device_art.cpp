#include "game/ui/device_art.h"

#include "engine/data/scene_file.h"

namespace KelboGame {

COMPONENT(DeviceArt)

using namespace Engine::Ui;

std::shared_ptr<Engine::Ui::Font> DeviceArt::Font() const
{
    return font.empty() ? nullptr : Engine::Ui::Font::Packaged(font);
}

Engine::TextureRef DeviceArt::Wallpaper()
{
    Engine::TextureRef picture = shown.lock();
    if (picture || wallpaper.empty()) return picture;
    try {
        picture = Engine::ReadPhoto(wallpaper);
    } catch (const Engine::BadData& e) {
        Engine::Log::ErrorOnce(e.what());
    }
    shown = picture;
    return picture;
}

SpriteRef DeviceArt::Packaged(const std::string& id)
{
    static const auto icons = std::make_shared<const Face>(Engine::Assets::folder + "/icons.ttf");
    static const auto signs = std::make_shared<const Face>(Engine::Assets::folder + "/signs.ttf");
    const SpriteRef icon = FindIcon(icons, id);
    return icon ? icon : FindIcon(signs, id);
}

SpriteRef DeviceArt::Icon(const std::string& id)
{
    const auto [known, isNew] = lookup.try_emplace(id);
    if (isNew) known->second = Packaged(id);
    return known->second;
}

}
