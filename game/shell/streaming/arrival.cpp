#include "game/shell/streaming/arrival.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/ui/canvas.h"
#include "game/base/loading.h"
#include "game/base/preparing.h"
#include "game/ui/layers.h"

namespace KelboGame::Streaming {

using namespace Engine;

COMPONENT(Arrival)

namespace {

constexpr double LeastSeconds = 0.3;    // in which all have noticed where he is
constexpr float LightenSeconds = 0.35f;
constexpr std::uint64_t WholePictures = 2;

}

Arrival::Wait::Wait(World& world)
    : stands(Loading, true),
      quick(world.scenes, Scenes::Haste::Quick),
      hurries(Render::Picture::Of(world).hurries, true),
      since(world.clock.Unscaled()),
      pictures(Render::Picture::Of(world).Last().near)
{}

void Arrival::LateFrame()
{
    if (Leapt() && !Loading) Cover();
    if (waits) {
        const double waited = Clock().Unscaled() - waits->since;
        if (waited < LeastSeconds || (waited < longestWaitSeconds && !Stands())) return;
        Log::Development("[Arrival] Seen after " + Text::Decimal(waited, 2) + " s");
        waits.reset();
    } else if (dark && dark->object.IsActive()) {
        const float left = dark->colour->a - Clock().UnscaledDelta() / LightenSeconds;
        dark->colour = Colour{0, 0, 0, std::max(left, 0.f)};
        dark->object.SetActive(left > 0);
    }
}

bool Arrival::Leapt()
{
    if (!player) return false;
    const auto* camera = Render::Camera::Main(world);
    const Vec3 now = player->Position(), sees = camera ? camera->object.Position() : now;
    const Vec3 before = std::exchange(feet, now).value_or(now), saw = std::exchange(eye, sees).value_or(now);
    return Distance(now, before) > leap && Distance(now, saw) > leap;
}

void Arrival::Cover()
{
    if (!dark) {
        auto& canvas = world.Create("Arrival", &object).Add<Ui::Canvas>();
        canvas.order = Layer::Arrival;
        dark = canvas.box.New("Dark").Fill().Add<Ui::Picture>();
    }
    dark->colour = Colour{0, 0, 0, 1};
    dark->object.SetActive(true);
    waits.emplace(world);
}

bool Arrival::Stands() const
{
    const auto ready = [](const Preparing* one) {
        return one->VisibleReady() || !dynamic_cast<const Component&>(*one).Live();
    };
    const auto& picture = Render::Picture::Of(world);
    return std::ranges::all_of(world.All<Preparing>(), ready) &&
           (!picture.IsOpen() || !picture.draws || picture.Last().near >= waits->pictures + WholePictures);
}

void Arrival::Disabled()
{
    waits.reset();
    if (dark) dark->object.SetActive(false);
}

}
