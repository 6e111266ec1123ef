#include "game/family/house/house_thing.h"

#include "engine/data/scene_file.h"
#include "engine/render/model.h"
#include "game/family/household/watched.h"

namespace KelboGame::House {

using namespace Engine;

COMPONENT(HouseThing)

HouseThing* HouseThing::Find(World& world, const std::string& thing)
{
    const auto all = world.All<HouseThing>();
    const auto found = std::ranges::find_if(all, [&](const auto* one) { return one->thing == thing && one->Lies(); });
    return found == all.end() ? nullptr : *found;
}

void HouseThing::Started() { model = object.Get<Render::Model>(); }

Object& HouseThing::Take()
{
    Object& taken = world.Copy(world.scenes.Template(thing), object.WorldPlace());
    copy = taken;
    Show(false);
    return taken;
}

void HouseThing::PutBack()
{
    Destroy(copy);
    Show(true);
}

void HouseThing::Frame()
{
    if (!taken || copy) return;
    const Box space{object.Position(), One * 0.15f};
    if (!Family::Watched(world, space)) Show(true);
}

void HouseThing::Show(bool lies)
{
    taken = !lies;
    if (model) model->hidden = taken;
}

}
