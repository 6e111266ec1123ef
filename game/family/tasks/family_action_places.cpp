#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_dining_table.h"
#include "game/family/actions/family_house.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_action_tasks.h"
#include "game/spoken/family_brain_model.h"

/// Where one stands for a deed, the places that have names, and the ways there.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float Eyes = 1.55f;                                       // metres, of somebody without a head
constexpr float FromHisSide = 0.45f;                                // between where he looks and where it comes from
constexpr float OffMesh = 0.35f, Level = 0.4f, SameRoom = 1;        // metres, the last two of height
constexpr float AnyMesh = 2;                                        // metres
constexpr float Turns[] = {0, 35, -35, 70, -70, 120, -120, 180};    // degrees round him
constexpr float Rings[] = {0, 0.8f, 1.6f, 2.4f};                    // metres farther, when others stand there
constexpr float TurnsBeside[] = {0, 40, -40, 80, -80, 130, -130, 180}, Beside[] = {0.8f, 1.1f, 1.5f};
constexpr float LooksFrom = 2;                                      // metres: whether a place is still free
constexpr float Aside = 1.15f, Back = 0.3f;                         // metres
constexpr float Behind = 0.8f;                                      // metres
constexpr float LooksEvery = 0.3f, Kneels = 0.45f, Even = 0.05f;    // metres

/// Whether one can kneel there.
bool IsLevel(const Navigation::Map& map, Vec3 spot)
{
    for (float turn = 0; turn < 360; turn += 45) {
        const auto beside = map.Nearest(spot + Turn(turn, Up) * Forward * Kneels, OffMesh, Navigation::Ways);
        if (beside && HeightBetween(*beside, spot) > Even) return false;
    }
    return true;
}

Vec3 Towards(Vec3 from, Vec3 to, Vec3 otherwise)    // on the ground
{
    const Vec3 way = Flat(to - from);
    return Length(way) > 0.1f ? Normal(way) : otherwise;
}

/// The first such floor from there towards the member.
template<class Suits> std::optional<Vec3> OnTheWay(FamilyNpc& member, Vec3 from, Suits suits)
{
    const auto& map = Navigation::Map::Of(member.world);
    Navigation::Path path;
    map.FindPath(from, member.object.Position(), Navigation::Ways, path);
    for (std::size_t i = 1; i < path.corners.size(); i++) {
        const Vec3 corner = path.corners[i - 1], way = path.corners[i] - corner;
        for (float off = 0; off < Length(way); off += LooksEvery) {
            const auto spot = map.Nearest(corner + Normal(way) * off, OffMesh, Navigation::Ways);
            if (spot && suits(*spot)) return spot;
        }
    }
    return std::nullopt;
}

}

bool FamilyActionTasks::FirstTick(FamilyTask& t)
{
    return t.data.try_emplace("first:" + t.StepName() + ":" + std::to_string(t.StepIndex()), true).second;
}

float FamilyActionTasks::ClipLength(const std::string& id)
{
    const auto* clip = FamilyActionLibrary::Find(id);
    return clip ? clip->length : 2;
}

Object* FamilyActionTasks::Spawn(FamilyNpc& member, const std::string& thing, Vec3 at, Quat rotation)
{
    return FamilyActionLibrary::Spawn(member.world, thing, {at, rotation});
}

Vec3 FamilyActionTasks::Player(FamilyNpc& member) { return member.life->player->object.Position(); }

Vec3 FamilyActionTasks::PlayerHead(FamilyNpc& member)
{
    const Object* head = member.life->PlayerHead();
    return head ? head->Position() : Player(member) + Up * Eyes;
}

Vec3 FamilyActionTasks::OnMesh(FamilyNpc& member, Vec3 point, float radius)
{
    return Navigation::Map::Of(member.world).Nearest(point, radius, Navigation::Ways).value_or(point);
}

/// As near to that distance from the middle as there is room for one more.
Vec3 FamilyActionTasks::FreeSpot(FamilyNpc& member, Vec3 middle, Vec3 ahead, float distance)
{
    const auto& map = Navigation::Map::Of(member.world);
    const auto& queue = FamilyTaskQueue::Of(member);
    for (const float ring : Rings)
        for (const float turn : Turns) {
            const auto spot =
                map.Nearest(middle + Turn(turn, Up) * ahead * (distance + ring), OffMesh, Navigation::Ways);
            if (spot && HeightBetween(*spot, middle) < Level && map.Clear(middle, *spot, Navigation::Ways) &&
                queue.SpotFree(*spot))
                return *spot;
        }
    const auto free = [&](Vec3 spot) { return GroundDistance(spot, middle) >= distance && queue.SpotFree(spot); };
    if (const auto step = OnTheWay(member, middle, free)) return *step;    // on stairs
    return OnMesh(member, middle, AnyMesh);                                // in a small room: as near as he gets
}

Vec3 FamilyActionTasks::InFrontOfPlayer(FamilyNpc& member, float distance)
{
    const Object& player = member.life->player->object;
    const Vec3 him = player.Position();
    const Vec3 looks = Flat(player.Rotation() * Forward);
    Vec3 ahead = Length(looks) < 0.1f ? Forward : Normal(looks);
    if (GroundDistance(member.object.Position(), him) > 0.1f) {
        const Quat comes = Engine::Look(Towards(him, member.object.Position(), ahead));
        ahead = Slerp(Engine::Look(ahead), comes, FromHisSide) * Forward;
    }
    return *(FamilyTaskQueue::Of(member).claimed = FreeSpot(member, him, ahead, distance));
}

/// While he stands on stairs it is the last floor on the way to him.
Vec3 FamilyActionTasks::LevelSpot(FamilyNpc& member, float distance)
{
    const Vec3 before = InFrontOfPlayer(member, distance);
    const auto& map = Navigation::Map::Of(member.world);
    if (IsLevel(map, before)) return before;
    auto& queue = FamilyTaskQueue::Of(member);
    const auto level = [&](Vec3 spot) { return IsLevel(map, spot) && queue.SpotFree(spot); };
    return *(queue.claimed = OnTheWay(member, Player(member), level).value_or(before));
}

std::optional<Vec3> FamilyActionTasks::BesideHisChair()
{
    const FamilyDiningTable* table = FamilyHouse::Dining();
    if (!table || table->PlayerSeat() < 0) return std::nullopt;
    return table->seats[std::size_t(table->PlayerSeat())].serve->Position();
}

/// Right beside it one hands him things. Whoever finds that taken stands behind whoever does.
Vec3 FamilyActionTasks::NearChair(FamilyNpc& member, Vec3 beside)
{
    auto& queue = FamilyTaskQueue::Of(member);
    queue.claimed.reset();
    const Vec3 comes = Towards(beside, member.object.Position(), Forward);
    return *(queue.claimed = queue.SpotFree(beside) ? beside : FreeSpot(member, beside, comes, Behind));
}

Vec3 FamilyActionTasks::NearPerson(FamilyNpc& from, FamilyNpc& who)
{
    const Vec3 there = who.object.Position();
    const Vec3 way = Towards(there, from.object.Position(), who.object.Rotation() * Forward);
    const auto& map = Navigation::Map::Of(from.world);
    for (const float turn : TurnsBeside)
        for (const float distance : Beside) {
            const auto spot = map.Nearest(there + Turn(turn, Up) * way * distance, OffMesh, Navigation::Ways);
            if (spot && HeightBetween(*spot, there) < SameRoom && from.legs.Reachable(*spot, true) &&
                FamilyTaskQueue::Of(from).SpotFree(*spot))
                return *spot;
        }
    return OnMesh(from, there, AnyMesh);
}

// The first one counts of which the sentence has a word.
const std::array<FamilyActionTasks::Place, 7> FamilyActionTasks::Places{{
    {{"किचन", "रसोई", "kitchen"}, FamilyHouse::WorktopStand, "किचन", "kitchen"},
    {{"डाइनिंग", "खाने की टेबल", "dining"}, {12.18f, 0.54f, 3.55f}, "डाइनिंग टेबल", "dining table"},
    {{"हॉल", "सोफ़ा", "सोफा", "लिविंग", "ड्रॉइंग", "hall", "sofa"}, {9.6f, 0.5f, 5.6f}, "हॉल", "hall"},
    {{"गार्डन", "बगीचा", "बगीचे", "लॉन", "garden"}, FamilyHouse::Tour[3], "गार्डन", "garden"},
    {{"छत", "टैरेस", "terrace"}, {6.41f, 7.5f, 13.96f}, "छत", "chhat"},
    {{"बाहर", "गेट", "outside"}, FamilyHouse::Tour[1], "बाहर", "bahar"},
    {{"ऊपर", "उपर", "कमरे", "कमरा", "रूम", "upar", "room"}, {7.1f, 4, 6.9f}, "ऊपर", "upar"},
}};

int FamilyActionTasks::PlaceIn(const std::string& norm)
{
    for (std::size_t i = 0; i < Places.size(); i++)
        for (const std::string& word : Places[i].words)
            if (norm.find(FamilyBrainModel::Normalize(word)) != norm.npos) return int(i);
    return -1;
}

/// The chosen spot, unless somebody else stands there by the time he comes near.
FamilyActionTasks::Where FamilyActionTasks::WhileFree(Where choose)
{
    return [choose = std::move(choose), spot = std::optional<Vec3>()](FamilyNpc& m) mutable {
        auto& queue = FamilyTaskQueue::Of(m);
        if (!spot || (GroundDistance(m.object.Position(), *spot) < LooksFrom && !queue.SpotFree(*spot)))
            spot = queue.claimed = choose(m);
        return *spot;
    };
}

FamilyActionTasks::Task FamilyActionTasks::GoPlace(FamilyNpc& member, int place)
{
    const Place& to = Places[std::size_t(place)];
    const auto t = std::make_shared<FamilyTask>("go to " + to.ro);
    const auto there = [middle = OnMesh(member, to.at, 1.5f)](FamilyNpc& m) {
        return FreeSpot(m, middle, Towards(middle, m.object.Position(), Forward), 0);
    };
    Go(*t, "walk", WhileFree(there), false, 0.3f, 120);
    return LookAround(*t, 1.6f), t;
}

FamilyActionTasks::Task FamilyActionTasks::StepAside(FamilyNpc&)
{
    const auto t = std::make_shared<FamilyTask>("step aside");
    const auto goal = std::make_shared<Vec3>();
    t->Do("pick a side", [goal](FamilyNpc& m) {
        const Vec3 him = Player(m), here = m.object.Position(), off = Flat(here - him);
        const Vec3 ahead = Normal(Flat(m.life->player->object.Rotation() * Forward)), right = Cross(Up, ahead);
        const Vec3 side = right * (Dot(right, off) >= 0 ? 1.f : -1.f), back = Normal(off);
        const auto& map = Navigation::Map::Of(m.world);
        *goal = here;    // between walls he stays
        for (const Vec3 way : {side, -side, Normal(back + side), Normal(back - side), back}) {    // out of a door, too
            const Vec3 spot = OnMesh(m, here + way * Aside + back * Back, 0.8f);
            if (!map.Clear(here, spot, Navigation::Ways) || !FamilyTaskQueue::Of(m).SpotFree(spot)) continue;
            *goal = spot;
            return;
        }
    });
    Go(
        *t, "aside", [goal](FamilyNpc&) { return *goal; }, false, 0.2f, 12);
    return Face(*t, Player, 1.2f), t;
}

FamilyActionTasks::Task FamilyActionTasks::Look(FamilyNpc&)
{
    const auto t = std::make_shared<FamilyTask>("look");
    MakeRoom(*t);
    Face(*t, Player, 1.2f);
    Wait(*t, 2.4f, [](FamilyNpc& m, float) { m.LookAt(PlayerHead(m), 0.4f); });
    return Clip(*t, "yes", 0, 1.2f), t;
}

FamilyActionTasks::Task FamilyActionTasks::Come(FamilyNpc&, const std::string& arriveHi, const std::string& arriveRo,
                                                float distance)
{
    const auto t = std::make_shared<FamilyTask>("come");
    GoToPlayer(*t, distance, 80);
    if (!arriveHi.empty()) Say(*t, arriveHi, arriveRo);
    return Wait(*t, 1.2f, nullptr, Player), t;
}

}
