#include "game/festival/ignition/carried_firework.h"

#include "engine/data/scene_file.h"
#include "game/town/services/handle.h"

namespace KelboGame::Festival {

using namespace Engine;
using namespace Animation;

COMPONENT(CarriedFirework)

namespace {

constexpr float WideFrom = 0.25f, LongFrom = 0.4f;       // metres
constexpr float GripShare = 0.8f, HighestGrip = 0.3f;    // of its height; metres
constexpr Vec3 Palm{0, -0.04f, 0.09f};                   // where the fingers close, in a hand
constexpr float WristAbove = 0.08f;                      // metres, when the hand points down

// Shares of the time: it leaves the place where it was held, stands, is let go.
constexpr float Lowers = 0.12f, Stands = 0.67f, LetsGo = 0.8f;
constexpr float LastBit = 0.43f;    // from here on a hanging thing finds its spot
constexpr float Rolled = 0.14f;     // metres, of what unrolls
constexpr float HeldHigh = 1.02f, HeldAhead = 0.24f, LongestLean = 0.3f;    // metres

}

bool CarriedFirework::Load::Wide() const { return size.x > WideFrom; }
bool CarriedFirework::Load::Long() const { return !Wide() && size.z > LongFrom; }
float CarriedFirework::Load::Grip() const { return std::min(GripShare * size.y, HighestGrip); }
float CarriedFirework::Load::Share(float from, float to) const
{
    return Smooth((seconds / Seconds - from) / (to - from));
}

void CarriedFirework::Take(Object& thing, Vec3 spot, Vec3 size)
{
    load = Load{thing, thing.Position(), thing.LocalScale(), spot, size};
}

void CarriedFirework::LetGo()
{
    if (load && load->thing) {
        load->thing->SetPosition(load->there);
        load->thing->SetLocalScale(load->scale);
    }
    load.reset();
}

void CarriedFirework::Frame()
{
    if (load) load->seconds += Clock().Delta();
}

void CarriedFirework::Pose(int)
{
    if (!load || !load->thing) return;
    Figure& figure = *object.Get<Figure>();
    const float weight = load->Share(0, Lowers) * (1 - load->Share(Stands, LetsGo));
    if (weight <= 0) return;
    if (load->Wide()) HoldWithBoth(weight);
    else {
        const float reach = weight * load->Share(Lowers, LastBit);
        figure.goals.hand[RightSide].position = load->spot + Up * (load->Grip() + WristAbove);
        figure.goals.hand[RightSide].positionWeight = reach;
    }
    figure.goals.look = {.point = load->spot, .overall = 0.5f * weight, .head = 0.7f};
    Town::LeanToReach(figure, LongestLean * weight);
}

/// First before his belly, then down in an arc, so that it doesn't meet his knee.
Vec3 CarriedFirework::Between() const
{
    const Vec3 held = object.ToWorld().Point({0, HeldHigh - load->size.y / 2, HeldAhead + load->size.z / 2});
    Vec3 foot = Lerp(held, load->spot, load->Share(Lowers / 2, Stands - Lowers));
    foot.y = Lerp(held.y, load->spot.y, load->Share(Lowers, Stands));
    return foot;
}

void CarriedFirework::HoldWithBoth(float weight)
{
    Figure& figure = *object.Get<Figure>();
    const Quat body = object.Rotation();
    const Vec3 middle = Between() + Up * (load->size.y / 2);
    for (const Side side : {LeftSide, RightSide}) {
        const Vec3 out = body * (side == RightSide ? Right : -Right);
        const Town::Surface flank{{middle + out * (load->size.x / 2), Look(body * Vec3{0, -0.35f, 1}, out)}};
        figure.goals.hand[side] = flank.Wrist(figure, side, weight);
    }
}

void CarriedFirework::LateFrame()
{
    if (!load || !load->thing) return;
    const Vec3 off = load->there - load->spot;
    if (load->Wide()) return load->thing->SetPosition(Between() + off);
    const Vec3 palm = object.Get<Figure>()->Bone(Role::RightHand)->ToWorld().Point(Palm);
    const float unrolled = load->Long() ? load->Share(LastBit, LetsGo) : 1;
    const Vec3 hangs = palm - Up * load->Grip();
    load->thing->SetPosition(Lerp(hangs, load->there, load->Share(LastBit, Stands)));
    load->thing->SetLocalScale(load->scale * Vec3{1, 1, Lerp(Rolled / std::max(load->size.z, Rolled), 1, unrolled)});
}

}
