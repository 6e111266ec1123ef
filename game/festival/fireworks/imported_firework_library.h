#pragma once

#include "engine/data/asset.h"
#include "engine/maths/vector.h"
#include "engine/ui/picture.h"

namespace Engine {
class Object;
class World;
}

namespace KelboGame::Festival {

/// What each cracker of the catalogue is as a thing: Load<ImportedFireworkLibrary>("Festival/FireworkLibrary").
class ImportedFireworkLibrary {
public:
    struct Item {
        std::string productId;
        std::string effectResource;    // "Fireworks/Fountain_1", among the scenes: what stands there and burns
        int thumbnail = -1;            // which picture of the sheet, row by row from its upper left; -1: none

        // Metres. Offsets are those from the ground point, as the player stands who sets it down.
        float worldScale = 1;
        Engine::Vec3 footprint{0.5f, 0.5f, 0.5f};    // wide, high, deep
        float fuseHeight = 0.25f;                    // above the ground
        Engine::Vec3 fuseOffset, effectOffset;

        /// The template for PurchasedFireworkHandle::Prepare; none when there is no such scene.
        const Engine::Object* LoadEffect(Engine::World& world) const;

        FIELDS(Item, productId, effectResource, thumbnail, worldScale, footprint, fuseHeight, fuseOffset, effectOffset)
    };
    std::vector<Item> items;
    std::string pictures;    // the sheet of thumbnails, a JPEG
    int columns = 1, rows = 1;

    const Item* Find(std::string_view id) const;    // none when there is no such item

    FIELDS(ImportedFireworkLibrary, items, pictures, columns, rows)
};

/// The shop's pictures of the crackers. Their sheet is read when somebody first wants to see one, and goes with this.
class FireworkThumbnails {
public:
    Engine::Ui::SpriteRef Of(const ImportedFireworkLibrary& library, std::string_view productId);    // none: no picture

private:
    Engine::TextureRef sheet;
    bool read = false;
};

}
