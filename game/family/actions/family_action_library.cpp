#include "game/family/actions/family_action_library.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

const FamilyActionLibrary* FamilyActionLibrary::Get()
{
    static Asset<FamilyActionLibrary> library;
    if (!library) library = Load<FamilyActionLibrary>("FamilyActions/FamilyActionLibrary");
    return library.Get();
}

const Animation::Clip* FamilyActionLibrary::Clip(std::string_view id) const
{
    const auto entry = std::ranges::find(clips, id, &Entry::id);
    return motions && entry != clips.end() ? motions->Find(entry->clip) : nullptr;
}

const Animation::Clip* FamilyActionLibrary::Find(std::string_view id)
{
    const FamilyActionLibrary* library = Get();
    return library ? library->Clip(id) : nullptr;
}

Object* FamilyActionLibrary::Spawn(World& world, const std::string& thing, const Place& place)
{
    return thing.empty() ? nullptr : &world.Copy(world.scenes.Template(thing), place);
}

Quat FamilyActionLibrary::CupRotation(Quat upright, bool mug) { return mug ? upright * Turn(180, Up) : upright; }

}
