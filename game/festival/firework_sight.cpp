#include "game/festival/firework_sight.h"

#include "engine/maths/ground.h"

namespace KelboGame::Festival {

using namespace Engine;
using Character::OrbitCamera;

namespace {

constexpr float Level = 8, Steepest = 36, Step = 2;    // degrees down
constexpr float BelowMiddle = 6;                       // degrees that a fire may burn below the middle of the picture
constexpr float FartherOnLawn = 1.5f, FartherBelowSky = 2;    // metres

constexpr float Bursts = 45;        // metres above the ground
constexpr float BelowBursts = 8;    // degrees that the middle of the picture is
constexpr float Wider = 14;         // degrees

}

FireworkSight::Sight FireworkSight::OnTheLawn(const OrbitCamera& orbit, Vec3 fire, float yaw)
{
    Sight sight{.yaw = yaw, .pitch = Level, .farther = FartherOnLawn};
    for (; sight.pitch < Steepest; sight.pitch += Step) {
        const Place eye = orbit.PlaceFor(sight);
        const Vec3 way = fire - eye.position;
        if (std::atan2(-way.y, Length(Flat(way))) * DegreesPerRadian - sight.pitch < BelowMiddle) break;
    }
    return sight;
}

FireworkSight::Sight FireworkSight::InTheSky() const
{
    const Vec3 way = *rose - orbit->target->Position();
    const float up = std::atan2(Bursts, Length(Flat(way)) + orbit->distance + FartherBelowSky) * DegreesPerRadian;
    return {Heading(way), BelowBursts - up, FartherBelowSky, Wider};
}

void FireworkSight::Lit(OrbitCamera* by, Vec3 fire)
{
    orbit = by;
    burning = true;
    if (orbit && orbit->target && !orbit->Shows() && !orbit->Moving() && !orbit->HasPlayersView())
        orbit->Show(OnTheLawn(*orbit, fire, Heading(fire - orbit->target->Position())));
}

void FireworkSight::Rises(OrbitCamera* by, Vec3 from, double until)
{
    orbit = by;
    rose = from;
    darkAt = until;
}

/// Who steps back looks up once he stands.
void FireworkSight::Frame(bool burns, double now)
{
    const bool dark = now > darkAt, over = (std::exchange(burning, burns) && !burns) || dark;
    if (dark) darkAt = INFINITY;
    if (!orbit || !orbit->target) return;
    if (!burns || orbit->HasPlayersView()) rose.reset();
    if (over && orbit->Shows()) orbit->Show({.yaw = orbit->Yaw(), .pitch = Level});
    if (!rose || orbit->Moving()) return;
    orbit->Show(InTheSky());
    rose.reset();
}

}
