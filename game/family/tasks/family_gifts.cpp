#include "engine/maths/ground.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/offering.h"

/// Things that lie about in the house, brought to the player.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr Vec3 InHand{0, 0, 0.018f};                               // metres from where things lie in a hand
constexpr float LeansIn = 80;                                      // degrees
constexpr Vec3 Carried{0.1f, -0.28f, 0.3f}, Aside{0.05f, 0, 0};    // metres from the chest: right, up, ahead
constexpr float HeldOut = 0.45f, BelowEyes = 0.55f;                // share of the way to him; metres
constexpr Vec3 OnCoffeeTable{11.2f, 0.5f, 6.5f}, AtKeyConsole{4.6f, 0.54f, 6};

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
    const auto gift = std::make_shared<Offering>();
    gift->label = item.label;
    if (item.from != Vec3{}) {
        Go(
            *t, "fetch " + item.label, [from = OnMesh(member, item.from, 1.5f)](FamilyNpc&) { return from; }, false,
            0.4f, 90);
        Clip(*t, "pick_up", 0, 0.9f);
    }
    t->Do("in hand", [gift, thing = item.thing](FamilyNpc& m) {
        FamilyArmIK& a = Arms(m);
        const auto lies = [&a] { return a.Upright() * Engine::Turn(LeansIn, Right); };
        gift->thing = Spawn(m, FamilyActionLibrary::Get()->*thing, a.GripPoint(RH), lies());
        a.Hold(RH, gift->thing, InHand, lies);
        a.SetHand(RH, HandPose::Pinch, [&a] { return a.PalmFrame(RH, a.Forward(), Up); });
        a.Reach(
            RH, [&a] { return a.ChestPoint() + a.Upright() * Carried; }, 0.45f);
    });
    const auto holdOut = [t = t.get()](FamilyNpc& m, float) {
        if (!FirstTick(*t)) return;
        FamilyArmIK& a = Arms(m);
        a.Reach(
            RH,
            [&a, &m] {
                const Vec3 chest = a.ChestPoint();
                return Lerp(chest, PlayerHead(m) - Up * BelowEyes, HeldOut) + a.Upright() * Aside;
            },
            0.4f);
    };
    Offering::Add(*t, gift, "ये लो, " + item.hi + "।", "Ye lo, " + item.ro + ".", holdOut);
    const auto handOver = [t = t.get(), gift](FamilyNpc& m, float dt) {
        m.legs.StandStill(dt);
        FamilyTaskQueue::Of(m).TaskFace(Player(m), dt);
        if (!FirstTick(*t)) return t->StepTime() > 1.2f;
        if (gift->Accepted(m)) {
            gift->given = true;
            FamilyPlayerActions::Get(m.life.Get())->TakeItem(gift->thing.Get(), [giver = Ref(m)] {
                if (!giver) return;
                Arms(*giver).Drop(RH);
                Arms(*giver).Release(RH, 0.4f);
            });
            gift->thing = nullptr;
        } else {
            gift->Withdraw(m);
            m.life->SayLine(&m, "ठीक है, यहीं रख देती हूँ।", "Theek hai, yahin rakh deti hoon.");
        }
        return false;
    };
    t->Then("handed over", handOver, nullptr, nullptr, 3);
    t->onFinish = [gift](FamilyNpc& m, bool) {
        if (!gift->given) gift->Withdraw(m);
        if (Object* held = Arms(m).Drop(RH); held && !gift->given) Destroy(Ref(*held));
        Destroy(gift->thing);
    };
    return t;
}

}
