#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/town/services/fuel_refill_cinematic.h"
#include "game/vehicles/bodywork/vehicle_fuel_port.h"
#include "game/vehicles/city_vehicle.h"

/// From where one watches: first the attendant who comes to the car, then his hands.
namespace KelboGame::Town {

using namespace Engine;
using Physics::Collider;
using Physics::Space;

namespace {

constexpr int Sequences = 4;
constexpr float Cut = 2.12f, Lasts = 12;                           // seconds
constexpr float Nearer = 0.06f;                                    // of the way to what one looks at, in one shot
constexpr float Upright = 8;                                       // degrees more on a screen that is higher than wide
constexpr Vec2 Shares{0.85f, 0.76f};                               // of the picture
constexpr float Angles[] = {0, 25, -25, 45, -45}, Lens = 0.13f;    // degrees; metres that stay free
constexpr float Higher = 0.15f;                                 // on the other side, so that no two shots are the same
constexpr float Aslant = 0.42f;                                 // of the flank that still shows what is in it
constexpr float EyeHeight = 1.55f, Head = 1.8f, Back = 0.4f;    // metres; of the attendant, who bends over his work

struct Framing {
    float fieldOfView, nearest, ahead[2], above[2];    // by pairs of sequences
};
constexpr Framing Framings[] = {{50, 4.4f, {0.65f, 0.65f}, {0.48f, 0.3f}}, {42, 2.3f, {0.45f, 0.7f}, {0.18f, 0.3f}}};

void Include(Box& box, Vec3 point) { box = Joined(box, {point, {}}); }

}

int FuelRefillCinematic::ShotIndex() const { return run && run->elapsed >= Cut; }

/// Never the same as for the last car.
void FuelRefillCinematic::ChooseShots()
{
    sequence = sequence < 0 ? Dice.Below(Sequences) : (sequence + 1 + Dice.Below(Sequences - 1)) % Sequences;
    run->aspect = run->view.Aspect();
    for (int shot : {0, 1}) run->shots[shot] = Framed(shot);
}

bool FuelRefillCinematic::Sees(Vec3 from, Vec3 to) const
{
    const auto hides = [this](const Collider& other) {
        return !other.object.IsUnder(run->car->object) && !other.object.IsUnder(*cast.worker) &&
               !other.object.Above<Character::ThirdPersonMotor>();
    };
    return !Space::Of(world).Ray(from, Normal(to - from), Distance(from, to), {Physics::AllLayers, false, hides});
}

BorrowedView::Shot FuelRefillCinematic::Framed(int shot) const
{
    const Framing& kind = Framings[shot];
    const Vec3 port = run->port, standing = run->route.back();
    Box subject{standing + Up * 1.15f, {0.3f, 0.675f, 0.3f}};
    if (shot == 0) {
        subject = run->car->Hull()->Bounds();
        Include(subject, RoutePoint(run->entry) + Up * Head);
        Include(subject, standing + Up * Head);
    }
    Include(subject, port + Up * 0.23f);
    Include(subject, port - Up * 0.2f);

    const float fieldOfView = kind.fieldOfView + (run->aspect < 1 ? Upright : 0);
    const Vec3 out = Normal(Flat(run->filler->Outward())), along = run->car->object.Rotation() * Forward;
    const float side = sequence % 2 == 1 ? 1.f : -1.f;
    BorrowedView::Shot best;
    float most = -INFINITY;
    for (const bool other : {false, true}) {    // side of the car, if the first one hides his hands
        const float ahead = kind.ahead[sequence / 2] * (other ? -side : side);
        const float above = kind.above[sequence / 2] + (other ? Higher : 0);
        for (const float angle : Angles) {
            const Vec3 towards = Turn(angle, Up) * Normal(out + along * ahead + Up * above);
            const float fits = DistanceToFit(subject, subject.centre, towards, fieldOfView, run->aspect, Shares);
            const Vec3 wish = subject.centre + towards * (std::max(kind.nearest, fits) + 0.15f);
            const BorrowedView::Shot view = BeforeWalls(world, subject.centre, wish, fieldOfView);
            const bool stuck = !Space::Of(world).Free(Physics::Volume::Ball(view.from, Lens), {Physics::AllLayers});
            const float score = 5.f * (Sees(view.from, port) && (shot == 0 || ShowsHands(view.from))) +
                                3.f * Sees(view.from, standing + Up * EyeHeight) - 0.012f * std::fabs(angle) -
                                20.f * stuck - Distance(view.from, wish) - 1.f * other;
            if (score > most) most = score, best = view;
        }
    }
    return best;
}

/// Not from behind the attendant, and not along the flank.
bool FuelRefillCinematic::ShowsHands(Vec3 from) const
{
    const Vec3 way = Normal(Flat(from - run->port));
    return Length(OnPlane(Flat(run->route.back() - run->port), way)) > Back &&
           Dot(way, Normal(Flat(run->filler->Outward()))) > Aslant;
}

void FuelRefillCinematic::ShowShot()
{
    if (std::fabs(run->view.Aspect() - run->aspect) > 0.01f) {    // the phone was turned
        run->aspect = run->view.Aspect();
        for (int shot : {0, 1}) run->shots[shot] = Framed(shot);
    }
    BorrowedView::Shot shot = run->shots[ShotIndex()];
    const float t = run->elapsed, share = ShotIndex() ? (t - Cut) / (Lasts - Cut) : t / Cut;
    shot.from = Lerp(shot.from, shot.at, Nearer * Smooth(share));
    run->view.Show(shot);
}

}
