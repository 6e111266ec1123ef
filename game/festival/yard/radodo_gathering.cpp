#include "game/festival/yard/radodo_gathering.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/celebration.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/pet/family_pet.h"
#include "game/festival/fireworks/purchased_firework_handle.h"

namespace KelboGame::Festival {

using namespace Engine;
using Family::Celebration;
using Family::FamilyActivityPoint;
using Family::FamilyNpc;

COMPONENT(RadodoGathering)

namespace {

constexpr const char* TooFar = "Come closer to home to celebrate with your family.";
constexpr const char* Unavailable = "They are unavailable right now.";
constexpr const char* NoRoute = "No clear route right now. Try an open spot in the front yard.";

constexpr Vec3 Yard{5, 0.1f, -7}, Lawn{4, 0, -29};
constexpr Box FrontPlot{{2, 0, -36}, {24, 2, 12}};
constexpr float HouseSide = -23.5f;                              // z, where the lawn ends
constexpr const char* const Gates[] = {"gate", "front plot"};    // that the walkable ground can open

constexpr float HomeWithin = 42, FireworksWithin = 44;    // metres from the yard; the stall across the lane is nearer
constexpr float Ring = 2.8f, BeyondWatchers = 0.95f;      // metres round the player; beyond a firework's own
constexpr float CentreMoves = 1, PlayerStrays = 4, OffTheRing = 0.8f;
// Seconds without a firework: until the first one, after one, and for somebody who has gone inside.
constexpr double PatienceAtFirst = 150, Patience = 40, PatienceForNobody = 20;
constexpr double CentrePause = 0.55;    // seconds
constexpr int Candidates = 32, InARing = 16;
constexpr float RingGap = 1.25f, GoldenAngle = 137.5f;
constexpr float Room = 1.45f, Margin = 0.12f;    // metres between places; round a firework
constexpr float BodyLow = 0.42f, BodyHigh = 1.45f, BodyRadius = 0.28f;

}

void RadodoGathering::Configure(Family::FamilyLife& household, const Object& house, std::vector<Box> interiors,
                                std::shared_ptr<const PurchasedFireworkWorld::UnitList> units)
{
    family = household;
    pet = world.First<Family::FamilyPet>();
    fireworks = std::move(units);
    guests.assign(household.actors.size(), {});
    outdoors.Configure(&house, std::move(interiors));
    voices.emplace(*this, household);
    if (!centre) centre = world.Create("Family celebration centre", &object);
}

bool RadodoGathering::OnFrontPlot(Vec3 point) { return FrontPlot.Contains(point); }

bool RadodoGathering::NearHome() const
{
    if (!family || !family->player) return false;
    const Vec3 player = family->player->object.Position();
    return GroundDistance(player, Yard) <= HomeWithin || OnFrontPlot(player);
}

FamilyNpc* RadodoGathering::Member(int index) const
{
    FamilyNpc* const member =
        family && index >= 0 && index < Count() ? family->actors[std::size_t(index)].Get() : nullptr;
    return member && member->Live() && member->profile ? member : nullptr;
}

bool RadodoGathering::Invited(int index) const
{
    const FamilyNpc* const member = Member(index);
    return member && guests[std::size_t(index)].place && member->Celebrating();
}

void RadodoGathering::React(const std::string& product, Vec3 position)
{
    if (audience > 0) voices->React(product, position);
}

std::string RadodoGathering::Toggle(int index)
{
    FamilyNpc* const member = Member(index);
    if (Invited(index)) {
        Remove(index);
        return member->profile->displayName + " is returning to their routine.";
    }
    if (!NearHome()) return TooFar;
    if (!member) return Unavailable;
    Remove(index);    // what an earlier visit has left
    OpenGate(true);
    if (audience == 0) {
        ChooseCentre(true);
        voices->GreetSoon();
        lastFirework = Clock().Now();
        sawFirework = false;
    }
    const auto spot = TryViewingPlace(index);
    if (!spot) return NoRoute;

    const std::string& id = member->profile->actorId;
    Object& at = world.Create("Watch fireworks - " + id, &object);
    at.SetPosition(*spot);
    auto& place = at.Add<FamilyActivityPoint>();
    place.approach = at;
    place.look = centre;
    place.activity = Family::FamilyActivity::Leisure;
    place.pointId = "radodo-watch-" + id;
    place.exclusiveActorId = id;
    place.label = "Watching fireworks";
    if (!Celebration::Join(*member, place)) {
        Destroy(at);
        return NoRoute;
    }
    guests[std::size_t(index)].place = place;
    audience++;
    return member->profile->displayName + " is joining you outside.";
}

void RadodoGathering::Remove(int index)
{
    const Ref<FamilyActivityPoint> place = std::exchange(guests.at(std::size_t(index)).place, nullptr);
    if (!place) return;
    if (FamilyNpc* const member = Member(index)) {
        member->firework.Stop();
        if (member->Celebrating()) member->ReturnHome();
    }
    Destroy(place->object);
    audience--;
}

void RadodoGathering::Clear()
{
    for (int i = 0; i < Count(); i++) {
        if (FamilyNpc* const member = Member(i)) member->firework.Stop();
        Remove(i);
    }
    hadFireworks = false;
    lighting = 0;
    if (voices) voices->Forget();
}

void RadodoGathering::Dispose()
{
    Clear();
    OpenGate(false);
}

void RadodoGathering::OpenGate(bool on)
{
    for (const char* region : Gates) Navigation::Map::Of(world).SetOpen(region, on);
}

/// What burns, the latest of it; else what was set down last.
const RadodoGathering::Unit* RadodoGathering::CentreOfAttention() const
{
    const Unit* chosen = nullptr;
    for (const auto& unit : *fireworks) {
        if (!unit->Live() || (!OnFrontPlot(unit->Position) && GroundDistance(unit->Position, Yard) > FireworksWithin))
            continue;
        if (!chosen || !chosen->Handle->IsIgnited() || unit->Handle->IsIgnited()) chosen = unit.get();
    }
    return chosen;
}

void RadodoGathering::ChooseCentre(bool first)
{
    const Unit* const unit = CentreOfAttention();
    const Vec3 player = family->player->object.Position(), before = centre->Position();
    const bool onPlot = OnFrontPlot(player);
    Vec3 target = onPlot ? player : Lawn;
    if (unit) {
        target = unit->Position;
        if (!first && centreUnit == unit->Id && GroundDistance(target, before) <= CentreMoves) return;
    } else if (!first && (std::exchange(centreUnit, 0) || !onPlot || GroundDistance(player, before) <= PlayerStrays))
        return;
    centre->SetPosition(target);
    centreUnit = unit ? unit->Id : 0;
    ringRadius = unit ? unit->WatchRadius + BeyondWatchers : Ring;
    nextGuest = 0;
}

std::optional<Vec3> RadodoGathering::TryViewingPlace(int index) const
{
    FamilyNpc& member = *Member(index);
    const Vec3 middle = centre->Position();
    const bool onPlot = OnFrontPlot(middle);
    const auto& map = Navigation::Map::Of(world);
    for (int i = 0; i < Candidates; i++) {
        const float angle = (float(index) * GoldenAngle + float(i % InARing) * 360 / InARing) / DegreesPerRadian;
        const float radius = ringRadius + float(i / InARing) * RingGap;
        const Vec3 wish = middle + Vec3{std::cos(angle), 0, std::sin(angle)} * radius;
        if (onPlot && wish.z > HouseSide) continue;
        const auto spot = map.Nearest(wish, 0.65f, Navigation::Household);
        if (spot && HeightBetween(*spot, middle) <= 0.55f && outdoors.Outdoors(*spot) && Spaced(index, *spot, Room) &&
            Free(*spot, member) && ClearSpot(*spot, member.Clearance() + Margin) && member.legs.Reachable(*spot, true))
            return spot;
    }
    return std::nullopt;
}

bool RadodoGathering::Spaced(int index, Vec3 spot, float room) const
{
    for (int i = 0; i < Count(); i++)
        if (const auto& place = guests[std::size_t(i)].place;
            i != index && place && GroundDistance(place->object.Position(), spot) < room)
            return false;
    return true;
}

bool RadodoGathering::Free(Vec3 spot, const FamilyNpc& member) const
{
    const auto others = [&](const Physics::Collider& c) { return !c.object.IsUnder(member.object); };
    return Physics::Space::Of(world).Free(
        Physics::Volume::Capsule(spot + Up * BodyLow, spot + Up * BodyHigh, BodyRadius),
        {Physics::VisibleLayers, false, others});
}

void RadodoGathering::Tick()
{
    if (!family) return;
    const double now = Clock().Now();
    if (audience > 0 && now >= nextCentreCheck) {
        nextCentreCheck = now + CentrePause;
        ChooseCentre(false);
    }
    if (audience > 0) KeepPlaces();
    UpdateSpectators();
    if (audience == 0) return voices->Forget();

    const bool chooses = Character::Moment::Of(world).Is(Character::Busy::Shop);    // the next one, perhaps
    if (chooses || !fireworks->empty()) lastFirework = now;
    sawFirework |= std::ranges::any_of(*fireworks, [](const auto& unit) { return unit->Lit(); });
    const bool home = NearHome(), over = Over();
    voices->Tick(home && !lighting);
    for (int i = 0; i < Count(); i++) {
        const bool comes = Invited(i) || (Member(i) && Member(i)->IsAt(Family::Occasion::Task));    // back after that
        if (guests[std::size_t(i)].place && (!home || over || !comes)) Remove(i);
    }
}

/// Nobody waits for the next firework all night, least of all for somebody who has gone inside.
bool RadodoGathering::Over() const
{
    const bool waits = outdoors.Outdoors(family->player->object.Position());
    return Clock().Now() > lastFirework + (!waits ? PatienceForNobody : sawFirework ? Patience : PatienceAtFirst);
}

/// One of them at a time looks for another place when the ring has moved on.
void RadodoGathering::KeepPlaces()
{
    while (nextGuest < Count() && !Invited(nextGuest)) nextGuest++;
    if (nextGuest >= Count()) return;
    const int index = nextGuest++;
    FamilyNpc& member = *Member(index);
    Object& place = guests[std::size_t(index)].place->object;
    const float off = std::fabs(GroundDistance(place.Position(), centre->Position()) - ringRadius);
    if (off <= OffTheRing && ClearSpot(place.Position(), member.Clearance() + Margin)) return;
    if (const auto spot = TryViewingPlace(index)) {
        place.SetPosition(*spot);
        member.On<Celebration>()->PlaceMoved();
    }
}

}
