#include "engine/maths/random.h"
#include "game/vehicles/tyres/vehicle_tyre_effects.h"

/// What one sees of tyres: puffs behind them, and marks.
namespace KelboGame::Vehicles {

using namespace Engine;

namespace {

constexpr Colour Dust{0.78f, 0.64f, 0.46f}, Smoke{0.95f, 0.96f, 0.97f};    // in full light
constexpr float ThickDust = 1.3f, ThickSmoke = 2.1f;                       // their picture is full of holes
constexpr float DustASecond = 34, SmokeASecond = 38;                       // particles, at most
constexpr float MostAtOnce = 3;

constexpr std::uint8_t Rubber = 2;    // nearly black
constexpr float Blackest = 0.68f;

// metres
constexpr float Lift = 0.012f;                 // above the ground
constexpr float Shortest = 0.16f, Jump = 5;    // of a piece; between two that belong together
constexpr float PictureLength = 0.8f;
constexpr float HalfScuff = 0.12f;

constexpr float SameWay = 0.85f;                     // of two normals
constexpr float Rolls = 0.3f, Spins = 3;             // m/s
constexpr float Visible = 0.055f, Scuffs = 0.15f;    // of the stress, and of a mark

}

const VehicleTyreEffects::Puffs VehicleTyreEffects::OfCars{0.7f, 1.45f, 0.75f, 0.85f, 0.6f, 0.3f, 0.55f};
const VehicleTyreEffects::Puffs VehicleTyreEffects::OfBikes{0.5f, 1.1f, 0.55f, 0.8f, 0.5f, 0.25f, 0.45f};

void VehicleTyreEffects::Emit(Contact& contact, const Touch& touch, float dust, const Puffs& puffs)
{
    const float smoke = TyreResponse::SmokeOf(contact.stress), rate = DustASecond * dust + SmokeASecond * smoke;
    contact.emission = rate <= 0 ? 0 : std::min(contact.emission + rate * touch.seconds, MostAtOnce);
    const int due = int(contact.emission);
    contact.emission -= float(due);
    const Vec3 way = Length(touch.velocity) > Rolls ? Normal(touch.velocity) : touch.ahead;    // they stay behind
    for (int i = std::min(due, particles ? Room() : 0); i > 0; i--) {
        Particles::Particle puff;
        puff.velocity = touch.normal * (Dice.Between(0.3f, 0.55f) * (1 + 0.8f * dust)) -
                        way * (0.35f + 0.065f * Length(touch.velocity)) + Dice.InBall() * 0.2f;
        const bool dry = dust > 0;
        const float size = dry ? Dice.Between(puffs.least, puffs.most) * (0.75f + puffs.growth * dust)
                               : Dice.Between(0.7f, 1.65f) * (0.55f + 0.45f * smoke);
        puff.size = One * size;
        puff.position =
            touch.point + touch.normal * (0.06f + 0.35f * size) + Dice.InBall() * 0.025f;    // or the ground cuts it
        puff.life = dry ? puffs.lasts + puffs.lastsLonger * dust : 0.7f + 1.4f * smoke;
        puff.colour = dry ? Dust : Smoke;
        puff.colour.a = dry ? puffs.alpha + puffs.thicker * dust : 0.16f + 0.44f * smoke;
        puff.colour.a = Hold01((dry ? ThickDust : ThickSmoke) * puff.colour.a);
        puff.turn.z = Dice.Between(0, 360);
        particles->Emit(puff);
    }
}

/// Where it rolls it draws a ribbon, and where it spins on the spot a short scuff now and then.
void VehicleTyreEffects::Mark(Contact& contact, const Touch& touch, float mark, float wheelSpeed, double betweenScuffs)
{
    if (Length(touch.velocity) > Rolls && contact.stress > Visible)
        return Trace(contact, touch, touch.point, contact.stress);
    contact.joined = false;
    if (std::fabs(wheelSpeed) <= Spins || mark <= Scuffs || Clock().Now() < contact.nextScuff) return;
    const Vec3 half = Normal(OnPlane(touch.ahead, touch.normal)) * HalfScuff;
    Trace(contact, touch, touch.point - half, 0);
    Trace(contact, touch, touch.point + half, 0.65f * mark);
    contact.joined = false;
    contact.nextScuff = Clock().Now() + betweenScuffs;
}

void VehicleTyreEffects::Trace(Contact& contact, const Touch& touch, Vec3 at, float intensity)
{
    at += touch.normal * Lift;
    const Vec3 way = at - contact.point;
    const float length = Length(way);
    const bool goesOn = contact.joined && contact.collider.Get() == &touch.ground && length <= Jump &&
                        Dot(contact.normal, touch.normal) >= SameWay;
    if (goesOn && length < Shortest) return;
    if (!goesOn) {
        contact.joined = true, contact.collider = touch.ground, contact.normal = touch.normal;
        contact.point = contact.left = contact.right = at, contact.distance = 0;
        return;
    }
    const Vec3 side = Cross(touch.normal, way / length) * (touch.width / 2);
    if (contact.distance <= 0) contact.left = contact.point - side, contact.right = contact.point + side;
    TyreMarks::Piece piece;
    piece.corners = {contact.left, contact.right, at - side, at + side};
    piece.along = {contact.distance / PictureLength, (contact.distance + length) / PictureLength};
    piece.colour = {Rubber, Rubber, Rubber, std::uint8_t(255 * Blackest * Hold01(intensity))};
    piece.lasts = markLifetime;
    marks.Add(piece);
    contact.point = at, contact.left = piece.corners[2], contact.right = piece.corners[3];
    contact.normal = touch.normal, contact.distance += length;
}

}
