/*
 * Turns a product id into its library item, and that into a scene template or a cell of one shared
 * picture sheet; what is missing gives null.
 */
#include "game/festival/fireworks/imported_firework_library.h"

#include "engine/core/log.h"
#include "engine/core/world.h"

#include <algorithm>

namespace KelboGame::Festival {

using namespace Engine;

const Object* ImportedFireworkLibrary::Item::LoadEffect(World& world) const
{
    return world.scenes.CanOpen(effectResource) ? &world.scenes.Template(effectResource) : nullptr;
}

const ImportedFireworkLibrary::Item* ImportedFireworkLibrary::Find(std::string_view id) const
{
    const auto found = std::ranges::find(items, id, &Item::productId);
    return found == items.end() ? nullptr : &*found;
}

Ui::SpriteRef FireworkThumbnails::Of(const ImportedFireworkLibrary& library, std::string_view productId)
{
    const ImportedFireworkLibrary::Item* item = library.Find(productId);
    if (!item || item->thumbnail < 0 || library.pictures.empty()) return nullptr;
    // The mark is set before the reading, so a sheet that could not be read is not tried again on
    // later calls.
    if (!std::exchange(read, true)) Log::Guarded(library.pictures, [&] { sheet = ReadPhoto(library.pictures, true); });
    if (!sheet) return nullptr;
    const Vec2 cell{1 / float(library.columns), 1 / float(library.rows)};
    // Thumbnails count from the top, the frame from the bottom: with 4 columns and 2 rows,
    // thumbnail 5 lies in column 1 of row 1, so low is (0.25, 0).
    const Vec2 low{float(item->thumbnail % library.columns) * cell.x,
                   1 - float(item->thumbnail / library.columns + 1) * cell.y};
    return std::make_shared<const Ui::Sprite>(
        Ui::Sprite{.texture = sheet,
                   .frame = {low, low + cell},
                   .size = {cell.x * float(sheet->Width()), cell.y * float(sheet->Height())}});
}

}
