#include "game/family/tasks/family_commands.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_house.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/spoken/family_brain_model.h"

#include <set>

namespace KelboGame::Family::Actions {

using namespace Engine;

COMPONENT(FamilyCommands)

namespace {

constexpr float Hearing = 11, Watches = 6, Halts = 8, CallsOut = 9;    // metres from the player
constexpr float OneFloor = 1.6f;                                       // metres of height
constexpr float BeforeHim = 1.3f, BesideHim = 2;                       // metres: needs no way; where one leads to
constexpr double Hurries = 60, Insists = 120;                          // seconds
constexpr float ComesWithin = 80;                                      // seconds
constexpr float FirstDelay = 0.4f, Apart = 0.35f;                      // seconds
constexpr float SitsWithin = 7, SeatLevel = 1.2f;                      // metres

/// Whom one can name, and how.
struct Name {
    std::string_view id, hi, ro;
    std::initializer_list<std::string_view> aliases;
};
const Name Names[] = {{"dorwenna", "दोर्वेना", "Dorwenna", {"दोर्वेना", "dorwenna"}},
                      {"dovil", "दोविल", "Dovil", {"दोविल", "dovil"}},
                      {"mirvan", "मिर्वन", "Mirvan", {"मिर्वन", "मिर्वन्", "mirvan"}},
                      {"oskira", "ओस्किरा", "Oskira", {"ओस्किरा", "oskira"}},
                      {"papa", "पापा", "Papa", {"पापा", "papa"}},
                      {"neka", "मम्मी", "Mummy", {"मम्मी", "मम्मा", "मां", "नेका", "mummy"}},
                      {"dadi", "दादी", "Dadi", {"दादी", "dadi"}},
                      {"dada", "दादा", "Dada", {"दादा", "dada"}},
                      {"chacha", "चाचा", "Chacha", {"चाचा", "chacha"}},
                      {"chachi", "चाची", "Chachi", {"चाची", "chachi"}}};
constexpr std::string_view Everybody[] = {"सब", "सभी", "सबलोग", "sab"};

const Name* NameOf(const FamilyNpc& member)
{
    const auto found = std::ranges::find(Names, std::string_view(member.profile->actorId), &Name::id);
    return found == std::end(Names) ? nullptr : &*found;
}

template<class T> bool Holds(const std::vector<T>& all, const T& one) { return std::ranges::count(all, one); }

}

struct FamilyCommands::Order {
    FamilyNpc& member;    // that was spoken to
    Wish wish;
    Routed routed;
    const Lines& lines;
    std::vector<FamilyNpc*> addressed;
    bool everybody = false;

    bool ToMember() const { return Holds(addressed, &member); }
    std::vector<FamilyNpc*> Others() const
    {
        std::vector<FamilyNpc*> others = addressed;
        std::erase(others, &member);
        return others;
    }
};

FamilyCommands& FamilyCommands::Of(FamilyLife& life) { return life.object.Add<FamilyCommands>(); }

void FamilyCommands::Created() { life = object.Get<FamilyLife>(); }

FamilyNpc* FamilyCommands::ActorById(std::string_view id) const
{
    for (const auto& actor : life->actors)
        if (actor && actor->Live() && actor->profile && actor->profile->actorId == id) return actor.Get();
    return nullptr;
}

bool FamilyCommands::NearPlayer(FamilyNpc& member, float distance) const
{
    const Vec3 him = life->player->object.Position(), there = member.object.Position();
    return FamilyTaskQueue::Of(member).TaskReady() && HeightBetween(him, there) < OneFloor &&
           GroundDistance(him, there) < distance;
}

FamilyCommands::Routed FamilyCommands::RouteCommand(FamilyNpc& member, const std::string& words,
                                                    const FamilyBrainReply& reply, const Lines& lines)
{
    Wish wish{.action = reply.action,
              .norm = " " + FamilyBrainModel::Normalize(words) + " ",
              .item = reply.itemRo + " " + reply.itemHi};
    Order order{member, std::move(wish), {.reply = reply}, lines};
    if (reply.action.empty() || reply.safety) return order.routed;
    FindNames(order);

    if (order.addressed == std::vector{&member}) {
        const std::string group = reply.gentle ? "" : Declines(member, reply.action);
        if (const FamilyVariant line = group.empty() ? FamilyVariant{} : lines(group)) {
            order.routed.reply.speech = line.t;
            order.routed.reply.subtitle = line.r;
            order.routed.refusal = group;
            if (group == "decline_come_along") {
                order.wish.action = group;
                Give(order, member, Deed::Make(member, order.wish));
                order.routed.closes = true;
            }
            Log::Development("[FamilyAction] " + member.profile->actorId + " declines " + reply.action + " (" + group +
                             ")");
            return order.routed;
        }
    }

    const Deed* deed = Deed::Named(reply.action);
    const bool away = deed && deed->NeedsTheHouse(order.wish) && !AtHome(member);
    if (!away) Carry(order);
    if (!order.routed.obeys.empty()) return order.routed;
    const bool switches = deed && deed->where == Deed::AtAFitting && reply.itemIsDevice;
    order.routed.refusal = away ? "cannot_here" : switches ? "cannot_switch" : "cannot";
    if (const FamilyVariant line = lines(order.routed.refusal)) {
        order.routed.reply.speech = line.t;
        order.routed.reply.subtitle = line.r;
    }
    return order.routed;
}

/// Whether somebody who stands with him gets to any place of the household, and back to him.
bool FamilyCommands::AtHome(FamilyNpc& member) const
{
    return life->Inside(life->player->object.Position()) && std::ranges::any_of(life->points, [&](const auto& place) {
               return place && place->approach && member.legs.Reachable(place->approach->Position());
           });
}

/// "Mummy ko bulao" is about her, "Papa ke saath" needs him not, "Dadi, naacho" asks her; so does "sab log".
void FamilyCommands::FindNames(Order& order) const
{
    const std::string& norm = order.wish.norm;
    const auto follows = [&](std::size_t at, std::initializer_list<std::string_view> words) {
        return std::ranges::any_of(words,
                                   [&](std::string_view word) { return norm.compare(at, word.size(), word) == 0; });
    };
    std::vector<FamilyNpc*> named;
    for (const Name& name : Names)
        for (const std::string_view alias : name.aliases) {
            const std::string whole = " " + FamilyBrainModel::Normalize(alias) + " ";
            const std::size_t at = norm.find(whole);
            if (at == norm.npos) continue;
            FamilyNpc* who = ActorById(name.id);
            const std::size_t after = at + whole.size() - 1;
            if (!who || follows(after, {" के साथ ", " ke sath ", " ke saath "})) break;
            if (!follows(after, {" को ", " ko "})) named.push_back(who);
            else if (!order.wish.target) order.wish.target = who;
            break;
        }

    order.everybody = std::ranges::any_of(
        Everybody, [&](std::string_view all) { return norm.find(" " + std::string(all) + " ") != norm.npos; });
    if (order.everybody) {    // whoever was spoken to first; who is called by name needs not be near
        std::erase(named, &order.member);
        named.insert(named.begin(), &order.member);
        for (const auto& actor : life->actors)
            if (actor && !Holds(named, actor.Get()) && NearPlayer(*actor, Hearing)) named.push_back(actor.Get());
    }
    if (named.empty()) named = {&order.member};
    order.addressed = named;
    if (FamilyNpc* about = ActorById(order.routed.reply.member);
        !order.wish.target && about && about != &order.member && !Holds(named, about))
        order.wish.target = about;
}

std::string FamilyCommands::Declines(FamilyNpc& member, const std::string& action)
{
    const std::string key = member.profile->actorId + ":" + action;
    const double now = Clock().Now();
    const auto before = declinedAt.find(key);
    if (before != declinedAt.end() && now - before->second < Insists) {
        declinedAt.erase(before);
        return "";
    }
    const Deed* deed = Deed::Named(action);
    if (!deed || !deed->unwilling) return "";
    const float tired = 1 - Hold01(member.Energy()), late = life->Hour() >= 23 || life->Hour() < 6 ? 0.25f : 0;
    if (Dice.Between(0, 1) >= Hold(deed->unwilling * (0.65f * tired + 0.14f + late), 0, 0.55f)) return "";
    declinedAt[key] = now;
    return action == "house_walk" && Dice.Between(0, 1) < 0.5f ? "decline_come_along" : "decline_tired";
}

bool FamilyCommands::Give(Order& order, FamilyNpc& member, const FamilyActionTasks::Task& task) const
{
    using Tasks = FamilyActionTasks;
    if (!task || !task->FailReason().empty()) return false;
    const bool comes = Tasks::BringsHim(task.get()) && !NearPlayer(member, BeforeHim);
    if (comes && !member.legs.Reachable(Tasks::OnMesh(member, Tasks::Player(member), BesideHim))) return false;
    if (!FamilyTaskQueue::Of(member).Queue(task)) return false;
    order.routed.obeys.push_back(member);
    return true;
}

void FamilyCommands::Carry(Order& order)
{
    const std::string& action = order.wish.action;
    FamilyNpc& member = order.member;
    const auto each = [&](auto does) {
        for (FamilyNpc* who : order.addressed) does(*who);
    };
    const auto together = [&](auto makes) {    // the same for all; whoever was spoken to goes, too
        each([&](FamilyNpc& who) { Give(order, who, makes(who)); });
        order.routed.closes = order.ToMember() && Holds(order.routed.obeys, Ref(member));
    };

    const Deed* deed = Deed::Named(action);
    if (deed && deed->where == Deed::AtAFitting)
        order.routed.closes = Give(order, member, DeviceTask(member, order.wish));
    else if (action == "stop") Stop(order);
    else if (action == "hurry")
        each([&](FamilyNpc& who) {
            FamilyTaskQueue::Of(who).HurryUntil = Clock().Now() + Hurries;
            order.routed.obeys.push_back(who);
        });
    else if (action == "sit" || action == "sit_with" || action == "watch_tv") {
        const bool television = action == "watch_tv";
        each([&](FamilyNpc& who) {
            Sit(order, who, television ? "watch tv" : "sit",
                television ? &FamilyCommands::SeatAtTv : &FamilyCommands::SeatNearPlayer);
        });
        order.routed.closes = Holds(order.routed.obeys, Ref(member));
    } else if (action == "follow" || action == "go_with")
        together([](FamilyNpc&) {
            const auto task = std::make_shared<FamilyTask>("follow");
            FamilyActionTasks::GoToPlayer(*task, FamilyActionTasks::TalksFrom, ComesWithin);
            task->Do("follow", [](FamilyNpc& m) {
                FamilyNpc* before = m.life->Follower();    // one walks along with him
                if (before && before != &m) before->CancelFollow();
                FamilyTaskQueue::Of(m).FollowAfterTask = true;
            });
            return task;
        });
    else if (action == "stand") together([&](FamilyNpc& who) { return Deed::Make(who, order.wish); });
    else if (action == "guide") order.routed.closes = Give(order, member, Deed::Make(member, order.wish));
    else if (action == "wake" || action == "call") {
        if (action == "call" && !order.wish.target && (order.everybody || order.wish.Has({"सबको", "sabko"}))) {
            order.wish.targetHi = "सब लोग", order.wish.targetRo = "Sab log";
            order.routed.closes = Give(order, member, Deed::Make(member, order.wish));
            return;
        }
        if (!order.wish.target || order.wish.target == &member) return;
        const Name* name = NameOf(*order.wish.target);
        order.wish.targetHi = name ? name->hi : order.wish.target->profile->displayName;
        order.wish.targetRo = name ? name->ro : order.wish.target->profile->displayName;
        const Vec3 there = order.wish.target->object.Position();
        if (action == "call" &&
            (!NearPlayer(*order.wish.target, CallsOut) || HeightBetween(there, member.object.Position()) >= OneFloor))
            order.wish.action = "phone";    // too far to be heard
        order.routed.closes = Give(order, member, Deed::Make(member, order.wish));
    } else {
        int given = 0;
        each([&](FamilyNpc& who) {
            order.wish.delay = &who == &member ? 0 : FirstDelay + Apart * float(given);
            FamilyActionTasks::Task task = Deed::Make(who, order.wish);
            if (task && deed->where == Deed::Shown && !NearPlayer(who, Watches)) {
                const auto come = FamilyActionTasks::Come(who, "", "", FamilyActionTasks::ShowsFrom);
                come->Then("then " + task->name, [task](FamilyNpc& m, float) {
                    FamilyTaskQueue::Of(m).Queue(task);
                    return true;
                });
                task = come;
            }
            given += Give(order, who, task);
        });
        order.routed.closes = order.ToMember() && given > 0;
        if (!order.ToMember() && given > 0) Tell(order);
    }
}

void FamilyCommands::Stop(Order& order)
{
    for (const auto& actor : life->actors) {
        if (!actor || !actor->Live()) continue;
        auto& queue = FamilyTaskQueue::Of(*actor);
        const bool busy = queue.TaskActive() || actor->Following();
        const bool meant = order.everybody || Holds(order.addressed, actor.Get());
        if (!meant && !(busy && NearPlayer(*actor, Halts))) continue;
        queue.CancelTask();
        actor->CancelFollow();
        order.routed.obeys.push_back(actor);
    }
}

void FamilyCommands::Tell(Order& order)
{
    const auto others = order.Others();
    std::string hi, ro;
    for (std::size_t i = 0; i < others.size(); i++) {
        const Name* name = NameOf(*others[i]);
        const bool last = i > 0 && i + 1 == others.size();
        hi += (i == 0 ? "" : last ? " और " : ", ") + std::string(name ? name->hi : others[i]->profile->displayName);
        ro += (i == 0 ? "" : last ? " aur " : ", ") + std::string(name ? name->ro : others[i]->profile->displayName);
    }
    const Deed& deed = *Deed::Named(order.wish.action);
    order.routed.reply.speech = hi + ", " + std::string(deed.passedOnHi);
    order.routed.reply.subtitle = ro + ", " + std::string(deed.passedOnRo);
}

namespace {

bool IsSeatFor(const FamilyActivityPoint& place, FamilyNpc& member)
{
    return place.Live() && place.seated && !place.reclined && place.Allows(&member);
}

}

/// Who sits there already stays. Each chooses when he goes: of several who are asked, others may be first.
void FamilyCommands::Sit(Order& order, FamilyNpc& member, const char* name, SeatFor seat) const
{
    FamilyActivityPoint* place = (this->*seat)(member);
    if (!place) return;
    if (place == member.Point() && member.SeatWeight() > 0) return order.routed.obeys.push_back(member);
    const auto task = std::make_shared<FamilyTask>(name);
    task->Do("go sit", [seat](FamilyNpc& m) { m.GoTo((Of(*m.life).*seat)(m)); });    // from there on it is its day
    Give(order, member, task);
}

FamilyActivityPoint* FamilyCommands::SeatNearPlayer(FamilyNpc& member) const
{
    FamilyActivityPoint* nearest = nullptr;
    float least = SitsWithin;
    const Vec3 him = life->player->object.Position();
    for (const auto& place : life->points) {
        if (!place || !IsSeatFor(*place, member) || !place->AvailableAt(life->Hour())) continue;
        const Vec3 there = place->approach->Position();
        const float left = GroundDistance(there, him);
        if (left >= least || HeightBetween(there, him) >= SeatLevel || !life->CanReserve(member, *place)) continue;
        nearest = place.Get();
        least = left;
    }
    return nearest;
}

/// The nearest before a television; only without one any sofa.
FamilyActivityPoint* FamilyCommands::SeatAtTv(FamilyNpc& member) const
{
    FamilyActivityPoint* best = nullptr;
    std::pair<bool, float> least{true, INFINITY};    // without a television; metres away
    for (const auto& place : life->points) {
        if (!place || !IsSeatFor(*place, member)) continue;
        std::string label = place->label;
        std::ranges::transform(label, label.begin(), [](unsigned char c) { return char(std::tolower(c)); });
        const bool television = label.find("television") != label.npos;
        if (!television && label.find(" tv") == label.npos && label.find("sofa") == label.npos) continue;
        const std::pair far{!television, Distance(place->approach->Position(), member.object.Position())};
        if (far >= least || !life->CanReserve(member, *place)) continue;
        best = place.Get();
        least = far;
    }
    return best;
}

}
