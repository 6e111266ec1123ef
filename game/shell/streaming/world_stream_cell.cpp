#include "game/shell/streaming/world_stream_cell.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "game/base/mobile_preferences.h"
#include "game/shell/streaming/hide_bands.h"

namespace KelboGame::Streaming {

using namespace Engine;
using Render::Model;

COMPONENT(WorldStreamCell)

namespace {

constexpr double QualityPause = 0.5;    // seconds

}

void WorldStreamCell::Started()
{
    if (!Render::Camera::Main(world)) return SetEnabled(false);
    group.changed = [this](std::size_t surface, int band) { Changed(surface, band); };
    Start(Begin());
}

Sequence WorldStreamCell::Begin()
{
    if (!hasBakedCulling) {    // how large models are stands in their files, which workers read
        const auto read = [this] {
            bool all = true;
            for (const Model* model : object.AllBelow<Model>()) all &= model->IsRead();
            return all;
        };
        co_await Until(read);
    }
    Track(hasBakedCulling ? std::exchange(bakedSurfaces, {}) : CollectSurfaces());
}

std::vector<WorldStreamCell::Surface> WorldStreamCell::CollectSurfaces() const
{
    std::vector<Surface> surfaces;
    for (const auto& root : object.InScene().Roots())
        for (Model* model : root->AllBelow<Model>()) {
            if (std::find(occlusionBlockers.begin(), occlusionBlockers.end(), Ref(*model)) != occlusionBlockers.end())
                continue;
            const Box box = model->Bounds();
            const float radius = Length(box.half);
            if (radius >= LeastRadius && radius <= MostRadius)
                surfaces.push_back({*model, box.centre, radius, HideBand(*model, radius)});
        }
    return surfaces;
}

void WorldStreamCell::Track(const std::vector<Surface>& surfaces)
{
    std::vector<Vec3> places;
    for (const Surface& surface : surfaces) {
        kept.push_back({surface.renderer, surface.renderer && surface.renderer->hidden, surface.hideBand});
        places.push_back(surface.center);
    }
    group.Publish(std::move(places));
    ApplyQuality();
}

void WorldStreamCell::Changed(std::size_t surface, int band)
{
    const Kept& which = kept[surface];
    if (which.renderer) which.renderer->hidden = which.original || band >= which.hideBand;
}

void WorldStreamCell::LateFrame()
{
    if (kept.empty()) return;
    if (const double now = Clock().Unscaled(); now >= nextCheck) nextCheck = now + QualityPause, ApplyQuality();
    if (const std::vector<Vec3> eyes = Render::Camera::Eyes(world); !eyes.empty()) group.Measure(eyes);
}

void WorldStreamCell::ApplyQuality()
{
    const int tier = MobilePreferences::EffectiveGraphics();
    if (std::exchange(quality, tier) == tier) return;
    group.SetDistances(HideDistances(tier));
}

int WorldStreamCell::HiddenCount() const
{
    return int(std::count_if(kept.begin(), kept.end(), [](const Kept& which) {
        return which.renderer && which.renderer->hidden && !which.original;
    }));
}

void WorldStreamCell::Destroyed()
{
    for (const Kept& which : kept)
        if (which.renderer) which.renderer->hidden = which.original;
}

}
