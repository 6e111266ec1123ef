#pragma once

#include "engine/core/component.h"
#include "engine/ui/picture.h"

#include <unordered_map>

namespace KelboGame::Devices {

/// The icons of the scene's screens. Round things need no sprites, since a Picture has a radius, and all texts have the
/// screens' own font.
class DeviceArt final : public Engine::Component {
public:
    Engine::Ui::SpriteRef Icon(const std::string& id);    // none if there is none; each is looked for once

    /// For screens that do without a DeviceArt.
    static Engine::Ui::SpriteRef Packaged(const std::string& id);

private:
    std::unordered_map<std::string, Engine::Ui::SpriteRef> lookup;

public:
    FIELDS(DeviceArt)
};

}
