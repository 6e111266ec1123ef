#include "game/town/offer_pictures.h"

namespace KelboGame::Town {

using namespace Engine;

Ui::SpriteRef OfferPictures::Of(const std::string& picture)
{
    if (picture.empty()) return nullptr;
    const auto [found, isNew] = read.try_emplace(picture);
    if (isNew)
        Log::Guarded(picture, [&] {
            const TextureRef photo = ReadPhoto(picture);
            const Vec2 size{float(photo->Width()), float(photo->Height())};
            found->second = std::make_shared<const Ui::Sprite>(Ui::Sprite{.texture = photo, .size = size});
        });
    return found->second;
}

}
