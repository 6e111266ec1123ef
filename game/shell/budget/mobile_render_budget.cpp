#include "game/shell/budget/mobile_render_budget.h"

#include "engine/data/scene_file.h"
#include "engine/physics/body.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/skeleton.h"
#include "game/shell/streaming/hide_bands.h"
#include "game/shell/streaming/world_stream_cell.h"

namespace KelboGame::Shell {

using namespace Engine;
using Render::Model;

COMPONENT(MobileRenderBudget)

namespace {

constexpr float LowGrass = 65, UsualGrass = 95;
constexpr std::string_view Outdoors[] = {"OUTDOOR -", "V7.1 STRUCTURE"};    // how roots begin that are looked through

}

void MobileRenderBudget::Initialize(const std::vector<Ref<Model>>& neverHidden)
{
    if (tracking || !Render::Camera::Main(world)) return;
    tracking = true;
    blockers = neverHidden;
    group.changed = [this](std::size_t surface, int band) { Changed(surface, band); };
    world.scenes.Opened.Add<&MobileRenderBudget::Gather>(*this);
    world.scenes.Closed.Add<&MobileRenderBudget::Drop>(*this);
    for (const auto& scene : world.scenes.All()) Collect(*scene);
    Publish();
    SetQuality(quality);
}

/// Cells that stream hide their small things themselves.
void MobileRenderBudget::Collect(const Scene& scene)
{
    const auto streams = [](const auto& root) { return root->template Below<Streaming::WorldStreamCell>(true); };
    if (std::ranges::any_of(scene.Roots(), streams)) return;
    for (const auto& root : scene.Roots()) {
        if (std::ranges::none_of(Outdoors, [&](std::string_view name) { return root->name.starts_with(name); }))
            continue;
        for (Model* model : root->AllBelow<Model>()) {
            const bool moves = model->object.Above<Physics::Body>() || model->object.Above<Render::Skeleton>();
            if (moves || std::ranges::find(blockers, Ref(*model)) != blockers.end()) continue;
            const Box box = model->Bounds();
            const float radius = Length(box.half);
            if (radius >= Streaming::LeastRadius && radius <= Streaming::MostRadius)
                surfaces.push_back({*model, model->hidden, Streaming::HideBand(*model, radius), box.centre});
        }
    }
}

void MobileRenderBudget::Gather(Scene& opened)
{
    const std::size_t before = surfaces.size();
    Collect(opened);
    if (surfaces.size() != before) Publish();
}

void MobileRenderBudget::Drop(Scene&)
{
    if (std::erase_if(surfaces, [](const Surface& s) { return !s.renderer; })) Publish();
}

/// From the next measure on each tells its band anew.
void MobileRenderBudget::Publish()
{
    std::vector<Vec3> places;
    for (const Surface& surface : surfaces) places.push_back(surface.centre);
    group.Publish(std::move(places));
}

void MobileRenderBudget::Changed(std::size_t surface, int band)
{
    const Surface& which = surfaces[surface];
    if (which.renderer) which.renderer->hidden = which.original || band >= which.band;
}

int MobileRenderBudget::HiddenCount() const
{
    return int(std::ranges::count_if(surfaces,
                                     [](const Surface& s) { return s.renderer && s.renderer->hidden && !s.original; }));
}

void MobileRenderBudget::SetQuality(int tier)
{
    quality = tier;
    Render::Values& globals = Render::Picture::Of(world).globals;
    if (!std::exchange(ownsGrass, true)) previousGrass = globals.Get(GrassDistance);
    globals.Set(GrassDistance, tier == 0 ? LowGrass : UsualGrass);
    group.SetDistances(Streaming::HideDistances(tier));
}

void MobileRenderBudget::LateFrame()
{
    const std::vector<Vec3> eyes = Render::Camera::Eyes(world);
    if (tracking && !eyes.empty()) group.Measure(eyes);
}

void MobileRenderBudget::Disabled()
{
    Render::Values& globals = Render::Picture::Of(world).globals;
    if (std::exchange(ownsGrass, false)) {
        if (previousGrass) globals.Set(GrassDistance, *previousGrass);
        else globals.Clear(GrassDistance);
    }
    world.scenes.Opened.Remove<&MobileRenderBudget::Gather>(*this);
    world.scenes.Closed.Remove<&MobileRenderBudget::Drop>(*this);
    for (const Surface& surface : surfaces)
        if (surface.renderer) surface.renderer->hidden = surface.original;
    surfaces.clear();
    tracking = false;
}

}
