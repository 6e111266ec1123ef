#pragma once

#include "engine/core/component.h"
#include "engine/ui/picture.h"

#include <unordered_map>

namespace KelboGame {

/// Font, icons and wallpaper of the scene's screens. Round things need no sprites, since a Picture has a radius.
class DeviceArt final : public Engine::Component {
public:
    // set in the scene
    std::string font;                       // such as "fonts/default"; empty: the screens' own
    std::string wallpaper = "wallpaper";    // of phone and laptop

    std::shared_ptr<Engine::Ui::Font> Font() const;
    Engine::TextureRef Wallpaper();                       // none if there is none; kept while somebody shows it
    Engine::Ui::SpriteRef Icon(const std::string& id);    // none if there is none; each is looked for once

    /// For screens that do without a DeviceArt.
    static Engine::Ui::SpriteRef Packaged(const std::string& id);

private:
    std::unordered_map<std::string, Engine::Ui::SpriteRef> lookup;
    std::weak_ptr<const Engine::Texture> shown;

public:
    FIELDS(DeviceArt, font, wallpaper)
};

}
