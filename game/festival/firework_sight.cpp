/*
 * Turns the orbit camera to a lit firework and brings it back to level afterwards. Lit may turn it
 * at once, while Rises just stores the shell for Frame, which acts on it once the player stands
 * still. Frame then tries a FarSight and falls back to tilting the orbit camera upwards. Two
 * deadlines run on the clock passed to Frame: darkAt ends a burst, levelAt lowers a raised camera,
 * and INFINITY means that none is pending.
 */
#include "game/festival/firework_sight.h"

#include "engine/maths/ground.h"

namespace KelboGame::Festival {

using namespace Engine;
using Character::OrbitCamera;

namespace {

constexpr float Level = 8, Steepest = 36, Step = 2;    // degrees down
constexpr float BelowMiddle = 10;                      // degrees that a fire may burn below the middle of the picture
constexpr float FartherOnLawn = 3, FartherBelowSky = 2;    // metres

constexpr float Skywards = -20;     // degrees down
constexpr double Lingers = 3;       // seconds
constexpr float BelowBursts = 8;    // degrees that the middle of the picture is
constexpr float Wider = 14;         // degrees

}

// Each pitch moves the eye, so the angle to the fire is worked out anew at every step. If the fire
// stayed 25 degrees down, the loop would stop at 16, where it is 9 below the middle.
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

// Pitch counts downwards, so a burst seen 45 degrees up gives 8 - 45 = -37.
FireworkSight::Sight FireworkSight::InTheSky(const Shell& shell) const
{
    const Vec3 way = shell.from - orbit->target->Position();
    const float up = std::atan2(shell.high, Length(Flat(way)) + orbit->distance + FartherBelowSky) * DegreesPerRadian;
    return {Heading(way), BelowBursts - up, FartherBelowSky, Wider};
}

void FireworkSight::Lit(OrbitCamera* by, Vec3 fire)
{
    orbit = by;
    burning = true;
    if (orbit && orbit->target && !orbit->Shows() && !orbit->Moving() && !orbit->HasPlayersView())
        orbit->Show(OnTheLawn(*orbit, fire, Heading(fire - orbit->target->Position())));
}

void FireworkSight::Rises(OrbitCamera* by, const Shell& shell)
{
    orbit = by;
    rose = shell;
    darkAt = shell.until;
}

void FireworkSight::LookUp(bool busy)
{
    // The cross product lies flat and square to the fan, so the shells spread across the picture.
    // It is zero without a fan, and then Home alone sets the direction.
    const Vec3 ahead = Cross(Up, rose->fan);
    const bool fans = Length(ahead) > 0;
    Vec3 behind = Home - rose->from;
    if (fans) behind = Dot(ahead, behind) < 0 ? -ahead : ahead;
    const FarSight::Scenery scenery{rose->from, rose->high, rose->from + behind, fans};
    const auto from = busy ? std::nullopt : FarSight::Find(*orbit, scenery);
    if (from) far.emplace(*orbit, *from);
    else orbit->Show(InTheSky(*rose));
}

/// Who looked up by himself isn't left with a dark sky either.
void FireworkSight::LeaveSky(double now)
{
    if (orbit->Moving() || orbit->Pitch() >= Skywards) levelAt = INFINITY;
    else if (orbit->HasPlayersView() && levelAt < INFINITY) levelAt = now + Lingers;
    if (now < levelAt) return;
    levelAt = INFINITY;
    orbit->Show({.yaw = orbit->Yaw(), .pitch = Level});
}

/// Who steps back looks up once he stands.
void FireworkSight::Frame(bool burns, bool busy, double now)
{
    // The exchange stands first so that burning is updated even when the sky has just gone dark.
    const bool dark = now > darkAt, over = (std::exchange(burning, burns) && !burns) || dark;
    if (dark) darkAt = INFINITY;
    if (!orbit || !orbit->target) return far.reset();
    if (far) {
        if (!burns || dark || far->Left()) return far.reset(), rose.reset();
        if (!busy) return;
        // The shell is still stored here, so LookUp can turn the orbit camera to it below.
        far.reset();
    } else if (!burns || orbit->HasPlayersView()) rose.reset();
    if (over && orbit->Shows()) orbit->Show({.yaw = orbit->Yaw(), .pitch = Level});
    else if (over && orbit->Pitch() < Skywards) levelAt = now + Lingers;
    LeaveSky(now);
    if (!rose || orbit->Moving()) return;
    LookUp(busy);
    if (!far) rose.reset();
}

}
