#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/render/camera.h"
#include "game/character/filming.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_festival_settings.h"
#include "game/family/household/family_life.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/street/traffic/traffic_occupant.h"
#include "game/street/voices/street_crowd_voice.h"
#include "game/town/city_commerce.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/motorcycle_exhaust_pop.h"
#include "game/vehicles/vehicle_lift.h"

/// Who says something by himself, and when.
namespace KelboGame::Street {

using namespace Engine;
using Character::Busy;

namespace {

constexpr Busy Elsewhere = Busy::Loading | Busy::Stopped | Busy::Laptop | Busy::Shop | Busy::Map | Busy::Repair |
                           Busy::Recovery | Busy::Activity | Busy::Talk | Busy::PetTalk;

// seconds
constexpr double BetweenScans = 0.35, AfterRecordingBegins = 0.5, BetweenVarnoks = 18, BetweenMarvels = 9,
                 AfterReaction = 9;
constexpr double PopSinksIn = 0.18, PopForgotten = 2.5;    // since the exhaust cracked

// metres
constexpr float WalkersReach = 8, DriversReach = 12, RecordedReach = 9;
constexpr float MouthHeight = 1.35f, Storey = 2;
constexpr float Marvels = 12, MarvelsHeight = 2.5f, FlightHeight = 4.5f;
constexpr float VarnokPasses = 6;    // km/h

constexpr float Margin = 0.08f;    // of the phone's picture: who is greeted stands inside
constexpr float FestivalShare = 0.35f;
constexpr std::size_t PedestriansAsked = 8, DriversAsked = 12;

}

void StreetCrowdVoice::TickAmbientDialogue()
{
    const double now = Clock().Now();
    if (!ambientDialogueEnabled || now < nextScan) return;
    nextScan = now + BetweenScans;
    const bool recording = camera && camera->Recording();
    if (std::exchange(wasRecording, recording) != recording) {
        greeted.clear();
        if (recording) nextAmbientLine = std::min(nextAmbientLine, now + AfterRecordingBegins);
    }
    if (!city || !MaySpeak() || speaker.head || now < nextVoice || !PlayerListens(recording)) return;
    const Render::Camera* view = recording && camera->Lens() ? camera->Lens() : Render::Camera::Main(world);
    if (!view || TryVehicleReaction(view->object.Position()) || now < nextAmbientLine) return;

    const bool festival = Family::FamilyFestivalSettings::RadodoActive() && Dice.Between(0, 1) < FestivalShare;
    const Scan scan{recording  ? StreetVoiceEvent::Vlog
                    : festival ? StreetVoiceEvent::Festival
                               : StreetVoiceEvent::Everyday,
                    view, recording};
    if (driversFirst) AskDrivers(scan) || AskPedestrians(scan);
    else AskPedestrians(scan) || AskDrivers(scan);
}

bool StreetCrowdVoice::PlayerListens(bool recording) const
{
    if (Character::Moment::Of(world).Is(recording ? Elsewhere : Elsewhere | Busy::Phone)) return false;
    return !household ||
           (household->Ready() && household->Subtitle().empty() && !household->Inside(player->Position()));
}

bool StreetCrowdVoice::Suits(const Object& who, Vec3 mouth, float range, const Scan& scan) const
{
    const auto waits = quiet.find(who.Id());
    if (waits != quiet.end() && Clock().Now() < waits->second) return false;
    if (scan.recording && greeted.contains(who.Id())) return false;
    if (Distance(mouth, player->Position()) > (scan.recording ? RecordedReach : range)) return false;
    if (HeightBetween(who.Position(), player->Position()) > Storey) return false;
    if (scan.recording) {
        const Vec3 at = scan.view->ToView(mouth);
        const auto within = [](float share) { return share > Margin && share < 1 - Margin; };
        if (at.z <= 0 || !within(at.x) || !within(at.y)) return false;
    }
    return AudibleFrom(scan.view->object.Position(), mouth, who);
}

void StreetCrowdVoice::HasSpoken(const Object& who, bool recording)
{
    const double now = Clock().Now();
    if (recording) greeted.insert(who.Id());
    quiet[who.Id()] = now + Dice.FromTo(60, 94);
    nextAmbientLine = now + Dice.FromTo(11, 19);
}

bool StreetCrowdVoice::AskPedestrians(const Scan& scan)
{
    const std::vector<StreetPedestrian*>& people = city->Out();
    for (std::size_t i = 0; i < std::min(people.size(), PedestriansAsked); i++) {
        nextPedestrian = (nextPedestrian + 1) % people.size();
        StreetPedestrian* one = people[nextPedestrian];
        if (one->Fallen()) continue;
        if (!Suits(one->object, one->WorldPosition() + Up * MouthHeight, WalkersReach, scan)) continue;
        if (!TrySpeak(*one, scan.kind)) continue;
        HasSpoken(one->object, scan.recording);
        return driversFirst = true;
    }
    return false;
}

bool StreetCrowdVoice::AskDrivers(const Scan& scan)
{
    if (!traffic) return false;
    const auto& agents = traffic->Agents();
    for (std::size_t i = 0; i < std::min(agents.size(), DriversAsked); i++) {
        nextDriver = (nextDriver + 1) % agents.size();
        TrafficAgent* one = agents[nextDriver].Get();
        if (!one || !one->Live() || one->CinematicHeld() || one->Wrecked()) continue;
        const TrafficOccupant* person = one->Driver();
        if (!person || !person->Ready() || person->Fallen()) continue;
        if (!Suits(one->object, person->VoiceHead()->Position(), DriversReach, scan)) continue;
        if (!TrySpeak(*one, scan.kind)) continue;
        HasSpoken(one->object, scan.recording);
        driversFirst = false;
        return true;
    }
    return false;
}

std::optional<StreetCrowdVoice::Marvel> StreetCrowdVoice::WhatToMarvelAt(const Vehicles::CityVehicle& vehicle) const
{
    const Vec3 at = vehicle.object.Position();
    if (const auto* exhaust = vehicle.object.Get<Vehicles::MotorcycleExhaustPop>()) {
        const double since = Clock().Now() - exhaust->LastPopTime();
        if (since >= PopSinksIn && since <= PopForgotten && exhaust->LastPopTime() != reactedPop)
            return Marvel{StreetVoiceEvent::ExhaustPop, exhaust->LastPopPosition(), MarvelsHeight, BetweenMarvels};
    }
    const auto* lift = vehicle.object.Get<Vehicles::VehicleLift>();
    if (lift && lift->Boosting() && vehicle.GroundedWheels() < 2)
        return Marvel{StreetVoiceEvent::FlyingRoadster, at, FlightHeight, BetweenMarvels};
    if (commerce->Own().IsVarnok(vehicle) && vehicle.SpeedKph() >= VarnokPasses)
        return Marvel{StreetVoiceEvent::Varnok, at, MarvelsHeight, BetweenVarnoks};
    return {};
}

/// The nearest who sees the player's vehicle says what he thinks of it.
bool StreetCrowdVoice::TryVehicleReaction(Vec3 eye)
{
    const double now = Clock().Now();
    const Vehicles::CityVehicle* vehicle = commerce ? commerce->DrivingVehicle() : nullptr;
    if (!vehicle || vehicle->recoveryHeld || now < nextVehicleReaction) return false;
    const std::optional<Marvel> marvel = WhatToMarvelAt(*vehicle);
    if (!marvel) return false;

    StreetPedestrian* nearest = nullptr;
    float distance = Marvels;
    for (StreetPedestrian* one : city->Out()) {
        if (one->Busy()) continue;
        const Vec3 at = one->WorldPosition();
        if (HeightBetween(at, marvel->centre) > marvel->height || Distance(at, marvel->centre) >= distance) continue;
        if (!MayBeHeard(bank->Reaction(ProfileOf(*one), marvel->kind))) continue;
        if (!AudibleFrom(eye, at + Up * MouthHeight, one->object)) continue;
        nearest = one, distance = Distance(at, marvel->centre);
    }
    if (!nearest || !TrySpeak(*nearest, marvel->kind)) return false;
    if (marvel->kind == StreetVoiceEvent::ExhaustPop)
        reactedPop = vehicle->object.Get<Vehicles::MotorcycleExhaustPop>()->LastPopTime();
    nextVehicleReaction = now + marvel->pause;
    nextAmbientLine = std::max(nextAmbientLine, now + AfterReaction);
    return true;
}

}
