#pragma once

#include "engine/ui/picture.h"

#include <map>

namespace KelboGame::Town {

/// The photographs of what is on sale. Each is read when somebody first wants to see it.
class OfferPictures {
public:
    Engine::Ui::SpriteRef Of(const std::string& picture);    // none if there is none, which is logged
    void Forget() { read.clear(); }

private:
    std::map<std::string, Engine::Ui::SpriteRef> read;
};

}
