#include "game/challenges/city_activities.h"

#include "engine/data/dates.h"
#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/physics/space.h"
#include "game/base/advertisements.h"
#include "game/challenges/balls/sports_ball_flight.h"
#include "game/challenges/balls/sports_feedback.h"
#include "game/challenges/bonus_receipt.h"
#include "game/challenges/kinds.h"
#include "game/challenges/race/race.h"
#include "game/character/third_person_motor.h"
#include "game/town/city_commerce.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Challenges {

using namespace Engine;
using Character::Moment;
using Character::TakenOver;
using Vehicles::CityVehicle;

COMPONENT(CityActivities)

namespace {

constexpr double BetweenScans = 0.18, QuietAfterwards = 4;    // seconds, unscaled
constexpr float StartReach = 1;                               // metres beyond the place where it is offered
constexpr float StartKph = 8, Driveable = 0.12f;              // at most; condition at least
constexpr const char *BringCar = "Bring a stopped, driveable vehicle.", *GridTaken = "Another car is on the grid.";

}

CityActivities::Session::Session(ActivityPoint& at, Object& made, Character::ThirdPersonMotor& player, CityVehicle* car,
                                 Ui::Box& court)
    : spot(at),
      receipt(Id::New()),
      root(made),
      round{.spot = at,
            .root = made,
            .player = player,
            .car = car,
            .feedback = made.Add<SportsFeedback>(),
            .court = court}
{
    if (!at.Driven()) ground.emplace(at), stance.emplace(player);
}

void CityActivities::Started()
{
    commerce = object.Get<Town::CityCommerce>();
    if (!commerce || !commerce->player) return SetEnabled(false);
    controls = commerce->player->object.Get<Character::PlayerControls>();
    Moment::Of(world).Ask(*this, Character::Busy::Activity, [this] { return Busy(); });
    view.Build(object, {.start = [this] { StartNearby(); },
                        .cancel = [this] { Cancel(); },
                        .doubleReward = [this] { DoubleReward(); },
                        .proceed = [this] { CloseResult(); },
                        .hit =
                            [this] {
                                if (session) session->rules->Shoot();
                            },
                        .aim =
                            [this](float aim) {
                                if (session) session->round.aim = aim;
                            }});
}

void CityActivities::Frame()
{
    view.Animate();
    if (Moment::Of(world).Is(Character::Busy::Advertisement)) {
        if (!session) view.Invite(nullptr);
        quietUntil = Clock().Unscaled() + QuietAfterwards;    // the phone tells how it ended
        return;
    }
    session ? Play() : Offer();
}

void CityActivities::Play()
{
    auto& input = world.Use<Input>();
    const bool there = commerce && commerce->Live() && session->spot && session->spot->Live();
    if (!there || input.Take(Key::Escape) || input.Take(Key::PadEast)) return Cancel();
    if (Clock().scale <= 0) return;
    Round& round = session->round;
    const float seconds = Clock().Delta();
    if (!round.result) {
        round.elapsed += seconds;
        session->rules->Tick(seconds);
        if (round.abandoned) return Cancel();
        if (round.result) Finish();
    }
    session->rules->After(seconds);
    view.Refresh(round, {.canHit = session->rules->CanShoot(),
                         .canDouble = CanDoubleReward(),
                         .doubled = Doubled(),
                         .unpaid = round.result && !session->paid});
}

/// Whoever may be asked to play now.
bool CityActivities::Available() const
{
    constexpr auto Elsewhere = Character::Busy::Loading | Character::Busy::Talk | Character::Busy::PetTalk |
                               Character::AnyErrand | Character::AnyDevice;
    return commerce && commerce->Live() && commerce->Wallet() && !Moment::Of(world).Is(Elsewhere);
}

Vec3 CityActivities::UserPosition() const
{
    const CityVehicle* car = commerce->DrivingVehicle();
    return car ? car->object.Position() : commerce->player->object.Position();
}

bool CityActivities::CarOnly(const ActivityPoint& spot) const
{
    const CityVehicle* car = commerce->DrivingVehicle();
    return spot.kind == ActivityKind::Circuit && car && car->TwoWheeled();
}

ActivityPoint* CityActivities::Nearest() const
{
    if (!Available() || !controls->readDevices || Clock().Unscaled() < quietUntil) return nullptr;
    ActivityPoint* nearest = nullptr;
    float best = INFINITY;
    for (const Ref<ActivityPoint>& point : points) {
        if (!point || !point->Live() || CarOnly(*point)) continue;
        const float distance = Distance(UserPosition(), point->object.Position());
        if (distance < point->radius && distance < best) best = distance, nearest = point.Get();
    }
    return nearest;
}

void CityActivities::Offer()
{
    if (Clock().Unscaled() >= nextScan) {
        nextScan = Clock().Unscaled() + BetweenScans;
        nearby = Nearest();
        view.Invite(nearby.Get());
    }
    if (nearby && controls->readDevices && world.Use<Input>().Take(Key::Enter)) StartNearby();
}

bool CityActivities::CanBegin(const ActivityPoint* spot)
{
    if (session || !Available() || !spot || !spot->start || CarOnly(*spot) ||
        Distance(UserPosition(), spot->object.Position()) > spot->radius + StartReach)
        return false;
    const CityVehicle* car = commerce->DrivingVehicle();
    if (spot->Driven() &&
        (!car || car->ServiceBrake() || car->SpeedKph() > StartKph || car->FuelEmpty() || car->condition < Driveable))
        return view.Notice(BringCar), false;
    switch (spot->kind) {
    case ActivityKind::Circuit:
        if (spot->route.size() < 4 || spot->opponentPrefab.empty()) return false;
        return Race::GridFree(*spot, *car) || (view.Notice(GridTaken), false);
    case ActivityKind::StuntRun: return !spot->coins.empty() && !spot->coinPrefab.empty();
    case ActivityKind::Badminton: return bool(spot->badminton);
    default: return spot->finish && !spot->ballPrefab.empty();
    }
}

Vec3 CityActivities::ShotVelocity(Vec3 from, Vec3 target, float duration) const
{
    return SportsBallFlight::Velocity(from, target, duration, Physics::Space::Of(world).gravity);
}

void CityActivities::StartNearby()
{
    static constexpr const char* names[] = {"circuit", "penalties", "stuntrun", "badminton", "basketball"};
    if (!CanBegin(nearby.Get())) return;
    const auto start = [director = Ref(*this), spot = nearby] {
        if (director && spot) director->TryBegin(*spot);
    };
    Ads::Earn(world, {.text = "Enter " + nearby->title,
                      .placement = std::string("mission_entry_") + names[std::size_t(nearby->kind)],
                      .grant = [] { return true; },
                      .completed = start,
                      .unavailable = start});
}

bool CityActivities::TryBegin(ActivityPoint& spot)
{
    if (!CanBegin(&spot)) return false;
    CityVehicle* car = commerce->DrivingVehicle();
    if (car && !spot.Driven()) {
        if (!commerce->TryExitVehicle()) return false;
        car = nullptr;
    }
    controls->ResetInput();
    session.emplace(spot, world.Create("Activity session - " + spot.title, &object), *commerce->player, car,
                    view.Court());
    try {
        session->rules = Begin(session->round);
    } catch (const std::exception& e) {
        Log::Error(e.what(), &spot.object);
        return Cancel(), false;
    }
    view.Refresh(session->round, {});
    return true;
}

void CityActivities::Finish()
{
    session->round.phase = "Result";
    session->round.message = session->round.result->title;
    session->player.emplace(*controls, TakenOver::Input);
    if (session->round.car) {
        session->brake.emplace(*session->round.car, "the challenge is over");
        commerce->Save();
    }
    CommitReward();
}

void CityActivities::CommitReward()
{
    if (session->paid) return;
    const Town::BankAnswer answer =
        commerce->Wallet()->RewardActivity(session->receipt, session->spot->title, Earned());
    session->paid = answer.done;
    if (!answer) session->round.message = answer.message;
}

std::int32_t CityActivities::Earned() const
{
    return session && session->round.result ? session->round.result->coins : 0;
}

void CityActivities::CloseResult()
{
    if (!session || !session->round.result) return;
    CommitReward();
    if (session->paid) Cancel();
}

bool CityActivities::CanDoubleReward() const
{
    const auto* ads = world.First<Ads::Advertisements>();
    return ads && ads->Supported() && session && session->paid && Earned() > 0 && !Doubled();
}

bool CityActivities::Doubled() const
{
    if (!session || !session->round.result) return false;
    const std::vector<std::string>& paid = commerce->Wallet()->data.activityReceipts;
    return std::ranges::find(paid, BonusReceipt(session->receipt)) != paid.end();
}

/// Also when no advertisement can be shown: the bank pays each receipt once.
void CityActivities::DoubleReward()
{
    if (!CanDoubleReward()) return;
    const auto pay = [town = commerce, receipt = BonusReceipt(session->receipt), coins = Earned()] {
        return town && town->Wallet()->RewardActivity(receipt, "Challenge ad bonus", coins).done;
    };
    world.First<Ads::Advertisements>()->Watch({.text = "+" + std::to_string(Earned()) + " coins (2x total)",
                                               .placement = "mission_bonus",
                                               .grant = pay,
                                               .unavailable = [pay] { pay(); }});
}

void CityActivities::Cancel()
{
    if (!session) return;
    const bool drove = bool(session->round.car);
    session.reset();
    if (drove && commerce) commerce->Save();
    nearby = {};
    quietUntil = Clock().Unscaled() + QuietAfterwards;
    view.Hide();
}

void CityActivities::Disabled() { Cancel(); }

/// An advertisement pauses the game, too.
void CityActivities::Paused(bool on)
{
    if (on && !Moment::Of(world).Is(Character::Busy::Advertisement)) Cancel();
}

}
