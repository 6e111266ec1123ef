#include "game/family/household/family_life.h"

#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/navigation/navigation.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr int MostLaunches = 1'000'000;
constexpr double WelcomeLasts = 55, SavePause = 45;       // seconds
constexpr double FirstChat = 25, FirstInvitation = 60;    // seconds
constexpr float WelcomeReach = 6, OffTheFloor = 0.35f;
constexpr const char* BedroomVisitor = "dorwenna";

}

int FamilyLife::SelectArrival(const std::vector<HouseArrivalSpot>& spots, int launch, int nextBedroomLaunch,
                              const std::string& previous, int randomStart)
{
    const bool elsewhere = launch > 1 && launch < nextBedroomLaunch;
    const int count = int(spots.size()), start = count ? std::abs(randomStart % count) : 0;
    for (int i = 0; i < count; i++) {
        const int index = (start + i) % count;
        const HouseArrivalSpot& spot = spots[std::size_t(index)];
        if (elsewhere ? !spot.bedroom && spot.id != previous : spot.bedroom) return index;
    }
    return -1;
}

void FamilyLife::PrepareHouseArrival()
{
    launches = loaded ? std::clamp(loaded->launches, 0, MostLaunches) + 1 : 1;
    if (loaded)
        nextBedroomLaunch = loaded->nextBedroomLaunch, lastStart = loaded->lastStart, lastVisitor = loaded->lastVisitor;
    const int random = Dice.Below(std::max(int(arrivalSpots.size()), 1));
    const int index = SelectArrival(arrivalSpots, launches, nextBedroomLaunch, lastStart, random);
    if (index < 0) return;
    const HouseArrivalSpot& spot = arrivalSpots[std::size_t(index)];
    auto& map = Navigation::Map::Of(world);
    const auto floor = map.Nearest(spot.position, OffTheFloor, Navigation::Ways);
    if (!floor || HeightBetween(*floor, spot.position) > 0.2f) return;

    player->object.SetPlace({*floor, Turn(spot.yaw, Up)});
    if (auto* controls = player->object.Get<Character::PlayerControls>()) controls->ResetInput();
    if (player->orbit) player->orbit->SetHeading(spot.yaw, 8);
    arrival = spot;
    lastStart = spot.id;
    if (!spot.bedroom) return;

    nextBedroomLaunch = launches + Dice.FromTo(3, 4);
    for (const auto& actor : actors) {
        if (!actor || !actor->profile || actor->profile->actorId != BedroomVisitor) continue;
        const auto door = map.Nearest(spot.visitorStart, OffTheFloor, Navigation::Ways);
        if (!door) return;
        actor->object.SetPosition(*door);
        welcomeActor = actor;
        return;
    }
}

bool FamilyLife::HouseArrivalPending() const { return arrival && (!arrivalStarted || Clock().Now() < welcomeDeadline); }

bool FamilyLife::WaitsForArrival(const FamilyNpc& member) const
{
    return arrival && !arrivalStarted && welcomeActor.Get() == &member;
}

void FamilyLife::BeginHouseArrival()
{
    arrivalStarted = true;
    for (const auto& actor : actors)
        if (actor) actor->BeginNight();
    nextSave = Clock().Now() + SavePause;
    nextChat = Clock().Now() + FirstChat;
    nextInvitation = Clock().Now() + FirstInvitation;
    if (!arrival) return;
    welcomeDeadline = Clock().Now() + WelcomeLasts;
    if (!MayApproachNaturally(welcomeActor.Get())) welcomeActor = ChooseWelcomer();
    if (!welcomeActor || !welcomeActor->ApproachWelcome(arrival->visitorPosition)) FinishHouseArrival(nullptr);
    if (persist) SaveInBackground();
}

FamilyNpc* FamilyLife::ChooseWelcomer() const
{
    FamilyNpc* best = nullptr;
    float least = INFINITY;
    for (const auto& actor : actors) {
        if (!actor || actor->IsPrivate() || actor->SeatWeight() > 0.01f || !MayApproachNaturally(actor.Get())) continue;
        if (!actor->legs.Reachable(arrival->visitorPosition)) continue;
        const float again = actor->profile->actorId == lastVisitor ? 12.f : 0.f;
        const float score =
            Distance(actor->object.Position(), player->object.Position()) + float(Dice.FromTo(0, 4)) + again;
        if (score < least) least = score, best = actor.Get();
    }
    return best;
}

void FamilyLife::TickHouseArrival()
{
    if (!arrival) return;
    const bool comes = welcomeActor && welcomeActor->Welcoming() && Clock().Now() <= welcomeDeadline;
    if (comes && Distance(player->object.Position(), arrival->position) <= WelcomeReach) return;
    if (welcomeActor) welcomeActor->CancelWelcome();
    FinishHouseArrival(nullptr);
}

void FamilyLife::FinishHouseArrival(FamilyNpc* visitor)
{
    if (visitor) lastVisitor = visitor->profile->actorId;
    arrival.reset();
    welcomeActor = nullptr;
    welcomeDeadline = 0;
    if (visitor && persist) SaveInBackground();
}

}
