#pragma once

#include "engine/animation/clip.h"
#include "engine/core/world.h"

namespace KelboGame::Family::Actions {

/// The deeds and the things that the family and the player share: "FamilyActions/FamilyActionLibrary".
/// Things are names of templates; an empty one is a thing that the game doesn't have.
struct FamilyActionLibrary {
    struct Entry {
        std::string id, clip;
        FIELDS(Entry, id, clip)
    };

    Engine::Asset<Engine::Animation::Clips> motions;
    std::vector<Entry> clips;    // of an id that comes twice the first one counts
    std::string glassOfWater, emptyGlass, coffeeMug, spoon, phone, diningSet, remote, book, keys, dogBowl, wateringCan,
        cloth, pot, ladle;
    std::vector<std::string> plates;    // by the number of the dish

    static const FamilyActionLibrary* Get();    // none when it is missing
    const Engine::Animation::Clip* Clip(std::string_view id) const;
    static const Engine::Animation::Clip* Find(std::string_view id);

    /// A thing of its own in the world; none without a template.
    static Engine::Object* Spawn(Engine::World& world, const std::string& thing, const Engine::Place& place);

    // Hands close round the same cylinder whoever holds the cup.
    static constexpr float CupGripHeight = 0.046f;    // metres above its base
    static constexpr float CupRadius(bool mug) { return mug ? 0.041f : 0.034f; }
    static constexpr float CupLength(bool mug) { return mug ? 0.094f : 0.11f; }
    static Engine::Quat CupRotation(Engine::Quat upright, bool mug);    // a mug's handle looks away from the palm

    FIELDS(FamilyActionLibrary, motions, clips, glassOfWater, emptyGlass, coffeeMug, spoon, phone, diningSet, remote,
           book, keys, dogBowl, wateringCan, cloth, pot, ladle, plates)
};

}
