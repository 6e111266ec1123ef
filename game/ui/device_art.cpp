#include "game/ui/device_art.h"

#include "engine/core/job.h"
#include "engine/data/scene_file.h"
#include "game/ui/wallpaper.h"

#include <unordered_map>

namespace KelboGame {

COMPONENT(DeviceArt)

using namespace Engine::Ui;

namespace {

std::unordered_map<std::string, Engine::Job<Engine::TextureRef>> coming;    // by path

}

std::shared_ptr<Engine::Ui::Font> DeviceArt::Font() const
{
    return font.empty() ? nullptr : Engine::Ui::Font::Packaged(font);
}

Engine::TextureRef DeviceArt::Wallpaper()
{
    Engine::TextureRef picture = shown.lock();
    if (picture || wallpaper.empty()) return picture;
    try {
        const auto ahead = coming.extract(wallpaper);
        picture = ahead ? ahead.mapped().Wait() : Engine::ReadPhoto(wallpaper);
    } catch (const Engine::BadData& e) {
        Engine::Log::ErrorOnce(e.what());
    }
    shown = picture;
    return picture;
}

bool PrepareWallpaper(const std::string& path)
{
    auto& job = coming[path];
    if (job.Empty()) job = Engine::Background([path] { return Engine::ReadPhoto(path); });
    return job.Done();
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
