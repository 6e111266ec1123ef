#include "game/street/traffic/traffic_agent.h"

#include "engine/data/scene_file.h"
#include "engine/render/model.h"
#include "engine/render/reading.h"
#include "game/character/player_controls.h"
#include "game/street/traffic/traffic_appearance.h"
#include "game/street/traffic/traffic_occupant.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/interior_audio.h"
#include "game/vehicles/lights/vehicle_lights.h"
#include "game/vehicles/vehicle_cabin.h"

/// How it comes and goes, and what interrupts it.
namespace KelboGame::Street {

using namespace Engine;

COMPONENT(TrafficAgent)

namespace {

constexpr float Scrap = 0.18f;      // condition below which a car drives no more
constexpr float Felt = 2;           // m/s of a blow
constexpr float Level = 0.75f;      // upward part of a normal: ground
constexpr double StopsFor = 2.5;    // seconds after a collision
constexpr float BlockedTooLong = 28, OffRoadTooLong = 8, WreckStays = 12;    // seconds
constexpr float BetweenSenses = 0.021f;                                      // seconds from one to the next, at first

}

const TrafficAgent::Manner& TrafficAgent::Nature() const
{
    static constexpr Manner natures[] = {{0.72f, 2, 10, 1.25, 0.3f, 0.96, false},
                                         {1, 1.5f, 10, 1.25, 0.8f, 0.82, false},
                                         {1.22f, 1, 5, 0.7, 0.8f, 0.45, true}};
    return natures[std::size_t(temperament)];
}

void TrafficAgent::Initialize(CityTraffic& owner, int index, std::int32_t seed)
{
    traffic = owner;
    vehicle = object.Get<Vehicles::CityVehicle>(), body = object.Get<Physics::Body>();
    environment = world.First<Vehicles::InteriorAudio>();
    lamps = object.Get<Vehicles::VehicleLights>();
    if (lamps) lamps->UseTrafficSurfaceLights();
    chance = SeededRandom(seed), voiceIdentity = std::uint32_t(seed);
    temperament = index % 7 == 0   ? TrafficTemperament::Impatient
                  : index % 4 == 0 ? TrafficTemperament::Cautious
                                   : TrafficTemperament::Regular;
    pace = Nature().pace * (0.9f + 0.18f * float(chance.Share()));
    nextSense = float(index) * BetweenSenses;
    for (auto* model : object.AllBelow<Render::Model>(true)) looks.push_back(*model);
}

/// Passengers are the next ones in the list after the driver, so that nobody rides beside himself.
void TrafficAgent::InstallOccupants(const std::vector<std::string>& people, int variation)
{
    if (people.empty() || !occupants.empty()) return;
    SeededRandom draw(std::int32_t(std::uint32_t(variation) * 486187739u + 133u));
    const auto first = std::size_t(draw.Below(int(people.size())));
    auto* cabin = object.Below<Vehicles::VehicleCabin>(true);
    const auto* seating = object.Get<TrafficSeating>();
    const int passengers = seating->PassengerCount(variation, vehicle->TwoWheeled());
    for (int i = 0; i <= passengers; i++) {
        const std::string& who = people[(first + std::size_t(i)) % people.size()];
        Object& person = world.Copy(world.scenes.Template(who), &object);
        person.name = i == 0 ? "Driver" : "Passenger " + std::to_string(i);
        auto& occupant = *person.Get<TrafficOccupant>();
        occupant.cabin = cabin, occupant.driver = i == 0;
        occupant.seat = i == 0 ? cabin->driverSeat : seating->passengers[std::size_t(i - 1)];
        occupant.look = variation + i, occupant.seenTo = seating->seenTo;
        occupant.posePhase = float(variation) * 1.71f + float(i) * 2.31f;
        occupants.push_back(occupant);
    }
    if (!vehicle->TwoWheeled() || !seating->helmets) return;
    for (const auto& one : occupants)
        if (draw.Share() < (one->driver ? 0.7 : 0.5)) one->WearHelmet();
}

bool TrafficAgent::IsRead() { return read = read || Render::AreRead(object); }

void TrafficAgent::Begin(int lane, float from)
{
    laneIndex = lane, progress = from;
    exitLane = traffic->ChooseExit(lane, chance);
    joining = wrecked = false, wayOver = true, heldJunction = -1, nextCurve = 0;
    vehicle->condition = 1;
    if (auto* damage = object.Get<Vehicles::VehicleDamage>()) damage->Repair();
    const double now = Clock().Now();
    clearance = 60, obstacleSpeed = 0, blocker = {}, parked = {}, passed.reset();
    blockedSeconds = offRoadSeconds = pushes = shoulderOffset = 0;
    playerBlockedSince = -1, shoulderUntil = collisionUntil = reverseUntil = 0;
    pendingSpeechUntil = cutInUntil = 0, nextDriverVoice = std::max(nextDriverVoice, now + 1);
    nextHorn = now + 3, nextShoulder = now + 8, nextReposition = now + 6, waitSince = INFINITY;
    body->SetVelocity({}), body->SetSpin({});
    Brake(false);
    vehicle->SetTrafficInput({});
    PickSignal();
}

bool TrafficAgent::CrossingJunction() const { return joining || (heldJunction >= 0 && heldJunction == Lane().start); }

bool TrafficAgent::Stranded() const
{
    if (held) return false;
    return blockedSeconds > BlockedTooLong || offRoadSeconds > OffRoadTooLong ||
           (wrecked && Clock().Now() > wreckedAt + WreckStays);
}

bool TrafficAgent::Seated() const
{
    return std::ranges::all_of(occupants, [](const auto& one) { return !one->IsEnabled() || one->Ready(); });
}

void TrafficAgent::SeenFrom(float metres)
{
    if (auto* appearance = object.Get<TrafficAppearance>()) appearance->SeenFrom(metres);
    for (const auto& one : occupants) one->SeenFrom(metres, coasts);
}

float TrafficAgent::Speed() const { return coasts ? rolls : vehicle->SpeedKph() / 3.6f; }

bool TrafficAgent::Shows() const
{
    return std::ranges::any_of(looks, [](const auto& model) { return model && model->Seen(); });
}

void TrafficAgent::Coast(bool on)
{
    if (on == coasts || held || (on && (wrecked || Clock().Now() < std::max(collisionUntil, reverseUntil)))) return;
    rolls = Speed(), rolledAt = Clock().Now();
    coasts = on;
    body->SetKinematic(on);
    vehicle->SetTrafficInput({});
    if (!on) body->SetVelocity(Ahead() * rolls);
}

void TrafficAgent::Brake(bool on)
{
    if (on && !brake) brake.emplace(*vehicle, "traffic");
    else if (!on) brake.reset();
}

/// A horn heard from indoors is muffled.
void TrafficAgent::Frame()
{
    if (!horn || !environment || !horn->Playing()) return;
    horn->volume = environment->ExteriorGain();
    environment->Filter(*horn);
}

void TrafficAgent::RefreshCinematicHold()
{
    const auto zone = [this](Vec3 at) { return traffic->InWorkZone(at); };
    const bool inside = zone(object.Position()) || AnyFallen(zone);
    if (inside == held) return;
    held = inside;
    if (held) {
        heldKinematic = body->Kinematic(), heldRecovery = vehicle->recoveryHeld;
        if (horn) horn->Stop();
    }
    for (const auto& one : occupants) one->HoldFall(held);
    if (!body->Kinematic()) body->SetVelocity({}), body->SetSpin({});
    Brake(held || wrecked);
    body->SetKinematic(held || heldKinematic);
    vehicle->recoveryHeld = held || heldRecovery;
    if (held) return;
    body->Wake();
    blockedSeconds = 0, nextSense = 0;
}

void TrafficAgent::Wreck()
{
    wrecked = true, wreckedAt = Clock().Now();
    vehicle->SetTrafficInput({});
    Brake(true);
    Signal(Vehicles::VehicleSignal::Hazard);
}

void TrafficAgent::Touched(const Physics::Contact& contact)
{
    if (held || wrecked || contact.other.object.IsUnder(object) || Length(contact.velocity) < Felt) return;
    float hardest = 0;
    Vec3 away;
    for (const auto& at : contact.points) {
        const float blow = std::fabs(Dot(at.normal, contact.velocity));
        if (std::fabs(at.normal.y) <= Level && blow > hardest) hardest = blow, away = at.normal;
    }
    if (hardest < Felt) return;
    const auto* other = contact.other.object.Above<Vehicles::CityVehicle>();
    if (other && other->driver) QueueDriverSpeech(StreetVoiceEvent::Collision);
    collisions++;
    shoulderUntil = 0, collisionUntil = Clock().Now() + StopsFor;
    if (vehicle->TwoWheeled()) KnockOff(away, hardest);
    else if (vehicle->condition < Scrap) Wreck();    // and it keeps its junction: it stands there
}

void TrafficAgent::Disabled()
{
    if (!traffic) return;
    LetGoOfJunction();
    if (std::exchange(held, false)) body->SetKinematic(heldKinematic), vehicle->recoveryHeld = heldRecovery;
    Coast(false);
    if (horn) horn->Stop();
    Brake(false);
}

}
