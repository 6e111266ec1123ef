#include "engine/maths/ground.h"
#include "game/family/actions/passed_on.h"
#include "game/family/house/house_thing.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/offering.h"

/// Things that lie about in the house, brought to the player.
namespace KelboGame::Family::Actions {

using namespace Engine;
using House::HouseThing;

namespace {

using Tasks = FamilyActionTasks;

constexpr auto RH = Tasks::RH;
constexpr Vec3 InHand{0, 0, 0.018f};           // metres from where things lie in a hand
constexpr float LeansIn = 80;                  // degrees
constexpr Vec3 Carried{0.1f, -0.28f, 0.3f};    // metres from the chest: right, up, ahead
constexpr float BelowEyes = 0.55f;             // metres
constexpr Vec3 OnCoffeeTable{11.2f, 0.5f, 6.5f}, AtKeyConsole{4.6f, 0.54f, 6};
constexpr float FromShelf = 1.5f, Beside = 0.12f;                    // metres
constexpr float Closes = 0.5f;                                       // seconds
constexpr float WorktopHigh = 0.9f, BowsMost = 58, BowsFor = 115;    // metres; degrees, for each metre lower
constexpr Vec3 AboveThing{0.02f, 0.05f, -0.07f};                     // the wrist of who takes it: right, up, ahead
constexpr float Hip = 0.56f, BesideHip = 0.22f;                      // of the chest's height; metres
constexpr double Pockets = 0.55;                                     // seconds

/// A thing on its way to him, and back where it lay if he doesn't want it.
struct Gift : Offering {
    Ref<HouseThing> source;    // none: it comes out of a pocket
    Vec3 lay;
    bool back = false;    // it lies there again

    FamilyArmIK::Aim Lies(FamilyArmIK& a) const
    {
        return [&a] { return a.Upright() * Turn(LeansIn, Right); };
    }
    void Hold(FamilyNpc& m)
    {
        FamilyArmIK& a = Tasks::Arms(m);
        PassedOn::From(*thing);
        a.Hold(RH, thing, InHand, Lies(a));
    }
    void Carry(FamilyNpc& m, float blend) const
    {
        FamilyArmIK& a = Tasks::Arms(m);
        a.BodyBow = 0;
        a.SetHand(RH, HandPose::Pinch, [&a] { return a.PalmFrame(RH, a.Forward(), Up); });
        a.Reach(
            RH, [&a] { return a.ChestPoint() + a.Upright() * Carried; }, blend);
    }
    /// Where it lies is low: one bows to a coffee table.
    void ReachDown(FamilyNpc& m) const
    {
        FamilyArmIK& a = Tasks::Arms(m);
        a.BodyBow = Engine::Hold((WorktopHigh - (lay.y - m.object.Position().y)) * BowsFor, 0, BowsMost);
        a.SetHand(RH, HandPose::Pinch, [&a] { return a.PalmFrame(RH, a.Forward() - Up * 0.5f, -a.RightDir()); });
        a.Reach(
            RH, [&a, lay = lay] { return lay + a.Upright() * AboveThing; }, Closes - 0.05f);
    }
    void Take(FamilyNpc& m, FamilyTask& t, float time)    // while the clip plays
    {
        if (Tasks::Arms(m).Held(RH)) return;
        if (Tasks::FirstTick(t)) ReachDown(m);
        if (time < Closes) return;
        if (source && source->Lies()) thing = source->Take();
        else source = nullptr;    // somebody else was first; he has one of his own
        if (!thing) return;
        Hold(m);
        Carry(m, 0.55f);
    }
    void PutDown(FamilyNpc& m, FamilyTask& t, float time)
    {
        FamilyArmIK& a = Tasks::Arms(m);
        if (!a.Held(RH)) return;
        if (Tasks::FirstTick(t)) ReachDown(m);
        if (time < Closes || !source) return;
        Object* held = a.Drop(RH);
        PassedOn::From(*held);
        held->SetPlace(source->object.WorldPlace());
        back = true;
        a.ReleaseAll(0.45f);
    }
    void ReachPocket(FamilyNpc& m) const
    {
        FamilyArmIK& a = Tasks::Arms(m);
        a.SetHand(RH, HandPose::Pinch, [&a] { return a.PalmFrame(RH, -Up, -a.RightDir()); });
        a.Reach(
            RH,
            [&a] {
                const Vec3 feet = a.object.Position();
                return feet + Up * ((a.ChestPoint().y - feet.y) * Hip) + a.RightDir() * BesideHip;
            },
            float(Pockets) - 0.1f);
    }
};

void Fetch(FamilyTask& t, const std::shared_ptr<Gift>& gift, const std::string& label, Vec3 stand)
{
    Tasks::GoToWork(t, "fetch " + label, stand, Beside);
    const auto there = [gift](FamilyNpc&) { return gift->lay; };
    Tasks::Face(t, there, 1.2f);
    Tasks::Clip(
        t, "pick_up", 0, 0.9f, [&t, gift](FamilyNpc& m, float time) { gift->Take(m, t, time); }, there);
}

/// Nobody wants it: it goes back where it lay, or into the pocket.
void TidyAway(FamilyTask& t, const std::shared_ptr<Gift>& gift, const std::string& label, Vec3 stand)
{
    const auto goesBack = [gift] { return gift->thing && gift->source; };
    t.Then(
        "back with " + label,
        [&t, gift, goesBack, stand](FamilyNpc& m, float dt) {
            if (!goesBack()) return true;
            if (Tasks::FirstTick(t)) gift->Carry(m, 0.4f);
            bool failed = false;
            return FamilyTaskQueue::Of(m).TaskGo(stand, dt, failed, Beside) || failed;
        },
        nullptr, nullptr, 90);
    t.Then("put down", [&t, gift, goesBack, played = false](FamilyNpc& m, float dt) mutable {
        if (!goesBack()) return true;
        auto& body = FamilyTaskQueue::Of(m);
        m.legs.StandStill(dt);
        body.TaskFace(gift->lay, dt);
        if (!std::exchange(played, true)) body.Clips().Play(FamilyActionLibrary::Find("pick_up"), 0.25f, 0.9f);
        gift->PutDown(m, t, t.StepTime());
        return t.StepTime() > Tasks::ClipLength("pick_up") / 0.9f;
    });
    t.Then("into the pocket", [&t, gift](FamilyNpc& m, float dt) {
        if (gift->source || !gift->thing) return true;
        m.legs.StandStill(dt);
        if (Tasks::FirstTick(t)) gift->ReachPocket(m);
        return t.StepTime() > Pockets;
    });
}

}

/// Of several that he names the first one counts.
const std::array<FamilyActionTasks::Item, 4> FamilyActionTasks::Items{{
    {{"रिमोट", "remote"}, &FamilyActionLibrary::remote, "रिमोट", "remote", "remote", OnCoffeeTable},
    {{"किताब", "बुक", "kitaab", "book"}, &FamilyActionLibrary::book, "किताब", "kitaab", "book", OnCoffeeTable},
    {{"चाबी", "चाभी", "chaabi", "key"}, &FamilyActionLibrary::keys, "चाबी", "chaabi", "keys", AtKeyConsole},
    {{"फ़ोन", "फोन", "मोबाइल", "phone"}, &FamilyActionLibrary::phone, "फ़ोन", "phone", "phone", {}},
}};

const FamilyActionTasks::Item* FamilyActionTasks::ItemFor(const std::string& norm)
{
    const auto named = std::ranges::find_if(Items, [&](const Item& item) {
        return std::ranges::any_of(item.words, [&](const std::string& word) { return norm.find(word) != norm.npos; });
    });
    const auto* library = FamilyActionLibrary::Get();
    return named != Items.end() && library && !(library->*named->thing).empty() ? &*named : nullptr;
}

FamilyActionTasks::Task FamilyActionTasks::GiveItem(FamilyNpc& member, const Item& item)
{
    const auto t = std::make_shared<FamilyTask>("give " + item.label);
    const auto gift = std::make_shared<Gift>();
    const std::string thing = FamilyActionLibrary::Get()->*item.thing;
    gift->label = item.label;
    gift->source = HouseThing::Find(member.world, thing);
    gift->lay = gift->source ? gift->source->object.Position() : item.from + Up * WorktopHigh;
    const Vec3 stand =
        OnMesh(member, gift->source ? Vec3{gift->lay.x, item.from.y, gift->lay.z} : item.from, FromShelf);
    if (item.from != Vec3{}) Fetch(*t, gift, item.label, stand);
    else
        t->Then(
            "out of the pocket",
            [t = t.get()](FamilyNpc& m, float dt) { return m.legs.StandStill(dt), t->StepTime() > Pockets; },
            [gift](FamilyNpc& m) { gift->ReachPocket(m); });
    t->Do("in hand", [gift, thing](FamilyNpc& m) {
        if (gift->thing) return;    // it lay there
        FamilyArmIK& a = Arms(m);
        gift->thing = Spawn(m, thing, a.GripPoint(RH), gift->Lies(a)());
        if (gift->thing) a.Hold(RH, gift->thing, InHand, gift->Lies(a));
        gift->Carry(m, 0.45f);
    });
    const auto holdOut = [t = t.get()](FamilyNpc& m, float) {
        if (!FirstTick(*t)) return;
        Arms(m).Reach(
            RH, [&m] { return Offering::HeldOut(m, BelowEyes); }, 0.4f);
    };
    Offering::Add(*t, gift, "ये लो, " + item.hi + "।", "Ye lo, " + item.ro + ".", holdOut);
    const auto handOver = [t = t.get(), gift](FamilyNpc& m, float dt) {
        m.legs.StandStill(dt);
        FamilyTaskQueue::Of(m).TaskFace(Player(m), dt);
        if (!FirstTick(*t)) return t->StepTime() > 1.2f;
        const auto taken = [gift, giver = Ref(m)] {
            Offering::LetGo(giver.Get(), std::exchange(gift->thing, nullptr).Get());
        };
        if (gift->Accepted(m) && FamilyPlayerActions::Get(m.life.Get())->TakeItem(gift->thing.Get(), taken))
            return false;
        gift->Withdraw(m);
        m.life->SayLine(&m, "ठीक है, यहीं रख देती हूँ।", "Theek hai, yahin rakh deti hoon.");
        return false;
    };
    t->Then("handed over", handOver, nullptr, nullptr, 3);
    TidyAway(*t, gift, item.label, stand);
    t->onFinish = [gift](FamilyNpc& m, bool) {
        gift->Withdraw(m);
        if (gift->back && gift->source) gift->source->PutBack();
        if (Object* held = Arms(m).Drop(RH)) Destroy(Ref(*held));
        Destroy(gift->thing);
    };
    return t;
}

}
