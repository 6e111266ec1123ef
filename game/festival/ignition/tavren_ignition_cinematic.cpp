#include "game/festival/ignition/tavren_ignition_cinematic.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"

namespace KelboGame::Festival {

using namespace Engine;

COMPONENT(TavrenIgnitionCinematic)

namespace {

constexpr const char *Stands = "Idle", *Lights = "CapturedIgnition";
constexpr float Shortest = 1.8f, Longest = 2;                   // seconds
constexpr float Begins = 0.12f, Leaves = 0.2f, Ends = 0.18f;    // seconds: fades, and how long before the end
constexpr float Ignites = 0.94f;                                // share of the run

}

void TavrenIgnitionCinematic::Created() { figure = object.Get<Animation::Figure>(); }

bool TavrenIgnitionCinematic::SettledStanceReady() const
{
    return PreparationActive && !Busy() && figure && figure->Live() && !figure->Fading() &&
           figure->Now().state == Stands;
}

bool TavrenIgnitionCinematic::Begin(Vec3 fuse, int variant, std::function<void()> ignited,
                                    std::function<void(bool)> finished)
{
    const bool finite = std::isfinite(fuse.x) && std::isfinite(fuse.y) && std::isfinite(fuse.z);
    if (!Live() || !SettledStanceReady() || !figure->IsPerson() || !figure->Has(Lights) || !finite) return false;
    run = Run{.fuse = fuse,
              .variant = (variant % 3 + 3) % 3,
              .length = std::isfinite(Duration) ? Hold(Duration, Shortest, Longest) : Longest,
              .ignited = std::move(ignited),
              .finished = std::move(finished)};
    figure->Fade(Lights, Begins);
    return true;
}

void TavrenIgnitionCinematic::Frame()
{
    if (!run) return;
    if (!figure || !figure->Live()) return Finish();
    run->elapsed += Clock().UnscaledDelta();
    if (run->elapsed >= run->length - Leaves && !std::exchange(run->leaves, true)) figure->Fade(Stands, Ends);
    if (run->elapsed >= run->length * Ignites && !std::exchange(run->lit, true))
        if (const auto ignited = std::exchange(run->ignited, {})) Log::Guarded("who lights a firework", ignited);
    if (run && run->elapsed >= run->length) Finish();
}

void TavrenIgnitionCinematic::Paused(bool on)
{
    if (on) Finish();
}

void TavrenIgnitionCinematic::Finish()
{
    if (!run) return;
    const bool lit = run->lit;
    const auto finished = std::move(run->finished);
    if (figure && figure->Live() && !run->leaves) figure->Fade(Stands, Ends);
    run.reset();
    if (finished) Log::Guarded("who lights a firework", [&] { finished(lit); });
}

}
