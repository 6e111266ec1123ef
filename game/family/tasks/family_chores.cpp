#include "engine/animation/figure.h"
#include "engine/maths/ground.h"
#include "engine/particles/emitter.h"
#include "game/family/actions/family_house.h"
#include "game/family/actions/leftover.h"
#include "game/family/actions/passed_on.h"
#include "game/family/actions/steam.h"
#include "game/family/house/house_thing.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"
#include "game/family/tasks/chore_hands.h"
#include "game/family/tasks/family_action_tasks.h"
#include "game/family/tasks/mime.h"

/// What has to be done in a house.
namespace KelboGame::Family::Actions {

using namespace Engine;
using House::HouseThing;

namespace {

constexpr float Pressed = 0.9f;    // seconds until the remote points there
constexpr Vec3 RemoteInHand{0, 0, 0.018f};
constexpr float AimsUp = 0.5f;        // metres for each metre of the way
constexpr float ClothFollows = 45;    // shares of the way in a second
constexpr float Wipes[] = {0.8f, 3.6f}, HandRises = 0.25f, WristOnFloor = 0.045f,
                BowsToFloor = 14;    // seconds; metres; degrees
const Vec3 Pot = FamilyHouse::HobPoint + Vec3{0, -0.035f, -0.2f};
constexpr Vec3 PhoneInHand{0, -0.035f, -0.016f};
constexpr float FlowersHigh = 0.2f, FlowersOut = -3.3f;                   // metres, in the world
constexpr float AlongFlowers = 1.1f;                                      // between two who water them
constexpr float BesideDog = 0.75f, BesideBed = 1.8f, BedReach = 0.55f;    // metres
constexpr Vec3 BowlAt{0.3f, 0, 0.45f}, DogAt{-0.06f, 0, 0.5f};            // metres from the feet: right, up, ahead
constexpr Vec3 BowlInHand{0.08f, 0.05f, 0};                               // its rim, from its middle
constexpr double SetsDownAfter = 0.9;                                     // seconds
constexpr float StrokeSpeed = 2.6f, Stroke = 0.45f;                       // radians a second; share of his back
constexpr float Strolls = 0.6f;                                           // metres that he may walk meanwhile
constexpr float BowlStays = 60;                                           // seconds
constexpr float ArmsLength = 0.5f, GetsNoNearer = 1.2f, SlidesAside = 0.05f;    // metres, seconds, metres
constexpr float CookingGrace = 2.5f;                                            // seconds
constexpr auto RH = FamilyActionTasks::RH;
constexpr Vec3 Rose{0, -0.04f, 0.25f};                  // of the can, from its handle
constexpr float Pours = 20;                             // degrees
constexpr float BesideCan = 0.6f, KneelsFor = 0.75f;    // metres; seconds
constexpr float PotHigh = 0.09f, PotWide = 0.16f;       // metres

Vec3 BesideFlowers(FamilyNpc& m)    // where nobody else waters them
{
    const Vec3 middle = FamilyHouse::Tour[3];
    for (const float along : {0.f, AlongFlowers, -AlongFlowers, 2 * AlongFlowers, -2 * AlongFlowers})
        if (FamilyTaskQueue::Of(m).SpotFree(middle + Right * along)) return middle + Right * along;
    return middle;
}

Vec3 Shoulder(const FamilyNpc& m, FamilyNpc& of)    // the nearer one
{
    const FamilyArmIK& his = FamilyTaskQueue::Of(of).Arms();
    const Vec3 right = his.ShoulderPoint(FamilyArmIK::Right), left = his.ShoulderPoint(FamilyArmIK::Left);
    return Distance(right, m.object.Position()) < Distance(left, m.object.Position()) ? right : left;
}

Vec3 Flowers(FamilyNpc& m) { return {m.object.Position().x, FlowersHigh, FlowersOut}; }

/// Water from the rose of the can, as long as that is tipped.
Particles::Emitter& Sprinkle(Object& can)
{
    Object& rose = can.world.Create("Sprinkled water", &can);
    rose.SetLocalPosition(Rose);
    auto& drops = rose.Add<Particles::Emitter>();
    drops.film = Load<Render::Film>("particles/drop");
    drops.most = 120;
    drops.life = 0.45f;
    drops.speed = {0.7f, 1.1f};
    drops.gravity = 1;
    drops.size = {0.007f, 0.012f};
    drops.form = Particles::Emitter::Cone;
    drops.angle = 13;
    drops.radius = 0.02f;
    drops.look = Particles::Emitter::Stretched;
    drops.colour = {0.8f, 0.92f, 1, 0.7f};
    drops.Play();
    return drops;
}

/// It stands beside the flowers, and goes back there.
struct Can {
    Ref<HouseThing> stands;
    bool taken = false, back = false;    // from there, and stands there again
    float tilt = 0;                      // degrees
    Ref<Particles::Emitter> drops;

    void Pour(float degrees)
    {
        tilt = degrees;
        if (drops) drops->rate = tilt > Pours ? 130.f : 0.f;
    }
    void Take(FamilyNpc& m, Object* thing)
    {
        if (!thing) return;
        drops = Sprinkle(*thing);
        FamilyArmIK& a = FamilyActionTasks::Arms(m);
        PassedOn::From(*thing);
        a.Hold(RH, *thing, {}, [&a, this] { return Turn(tilt, a.RightDir()) * a.Upright(); });
    }
    void SetDown(FamilyNpc& m)
    {
        Object* held = FamilyActionTasks::Arms(m).Drop(RH);
        if (!held || !stands) return;
        PassedOn::From(*held);
        held->SetPlace(stands->object.WorldPlace());
        back = true;
    }
};

/// While he kneels, the right hand lies on the floor, wherever the clip moves it.
void PressOnFloor(FamilyNpc& m)
{
    auto& body = FamilyTaskQueue::Of(m);
    FamilyArmIK& a = body.Arms();
    const float time = body.Clips().ClipTime();
    const bool kneels = time > Wipes[0] && time < Wipes[1];
    a.BodyBow = kneels ? BowsToFloor : 0;    // arms alone are too short
    if (kneels == a.Reaching(RH)) return;
    if (!kneels) return a.Release(RH, HandRises);
    const Object* wrist = a.object.Get<Animation::Figure>()->Bone(Animation::Role::LeftHand + Animation::RightSide);
    a.SetHand(RH, HandPose::Open, [&a] { return a.PalmFrame(RH, a.Forward(), -Up); });
    a.Reach(
        RH,
        [wrist, &a] {    // asked when the clip has moved it
            const Vec3 there = wrist->Position();
            return Vec3{there.x, a.object.Position().y + WristOnFloor, there.z};
        },
        HandRises);
}

/// Down to the can, for what the hand does there, and up again; if there is anything to do.
void Kneel(FamilyTask& t, const std::string& name, const std::shared_ptr<Can>& can, std::function<bool()> needed,
           FamilyTask::Act act)
{
    using Tasks = FamilyActionTasks;
    const Vec3 there = can->stands->object.Position();
    const auto go = [&t, there, needed](FamilyNpc& m, float dt) {
        if (!needed()) return true;
        bool failed = false;
        const Vec3 stand = Tasks::OnMesh(m, there - Forward * BesideCan, 1);
        const bool arrived = FamilyTaskQueue::Of(m).TaskGo(stand, dt, failed, 0.12f);
        if (failed) t.Fail("no route to the can");
        return arrived;
    };
    t.Then(name, go, nullptr, nullptr, 70);
    const auto kneel = [&t, there, needed, act = std::move(act), kneels = false, acted = false](FamilyNpc& m,
                                                                                                float dt) mutable {
        if (!kneels && !needed()) return true;
        m.legs.StandStill(dt);
        auto& body = FamilyTaskQueue::Of(m);
        FamilyArmIK& a = body.Arms();
        body.TaskFace(there, dt);
        if (!std::exchange(kneels, true)) {
            body.Clips().Play(FamilyActionLibrary::Find("crouch"), 0.3f);
            a.SetHand(RH, HandPose::Fist, [&a] { return a.PalmFrame(RH, a.Forward() - Up * 0.4f, -a.RightDir()); });
            a.Reach(
                RH, [&a, there] { return there - a.Forward() * 0.05f + Up * 0.02f; }, KneelsFor);
        }
        if (t.StepTime() > KneelsFor && !std::exchange(acted, true)) act(m);
        return t.StepTime() > KneelsFor + 0.35f;
    };
    const auto rise = [](FamilyNpc& m) {
        Tasks::Arms(m).Release(RH, 0.5f);
        FamilyTaskQueue::Of(m).Clips().Stop(0.45f);
    };
    t.Then("kneel", kneel, nullptr, rise, 4);
}

}

FamilyTask& FamilyActionTasks::Cook(FamilyTask& t, const std::string& name, float seconds, FamilyTask::Act ready)
{
    const auto mime = std::make_shared<Mime>();
    const auto begin = [seconds](FamilyNpc& m) {
        const auto* library = FamilyActionLibrary::Get();
        if (!library) return;
        for (auto* last : m.world.All<Leftover>())
            if (Distance(last->object.Position(), Pot) < PotWide) Destroy(Ref(last->object));
        if (Object* onHob = Spawn(m, library->pot, Pot)) {
            LetSteam(*onHob, PotHigh, PotWide, seconds + CookingGrace);
            Leftover::Leave(*onHob, seconds + CookingGrace);
        }
        FamilyArmIK& a = Arms(m);
        if (Object* ladle = Spawn(m, library->ladle, a.GripPoint(RH))) a.Hold(RH, ladle, Chores::LadleGrip);
    };
    const auto stir = [&t, seconds, mime](FamilyNpc& m, float dt) {
        m.legs.StandStill(dt);
        FamilyTaskQueue::Of(m).TaskFace(FamilyHouse::HobPoint, dt);
        mime->Show(Arms(m), Chores::Stirs(Pot, t.StepTime()));
        m.LookAt(FamilyHouse::HobPoint, 0.3f);
        return t.StepTime() > seconds;
    };
    const auto end = [ready = std::move(ready)](FamilyNpc& m) {
        if (Object* ladle = Arms(m).Drop(RH)) Destroy(Ref(*ladle));
        Arms(m).ReleaseAll(0.4f);
        if (ready) ready(m);
    };
    return t.Then(name, stir, begin, end, seconds + CookingGrace);
}

FamilyActionTasks::Task FamilyActionTasks::FeedPet(FamilyNpc& member)
{
    const auto t = std::make_shared<FamilyTask>("feed the dog");
    const Ref<FamilyPet> dog = member.world.First<FamilyPet>();
    if (!dog) return t->Fail("no pet"), t;
    const auto last = std::make_shared<Vec3>(dog->object.Position());
    const auto where = [dog, last](FamilyNpc&) { return *last = dog ? dog->object.Position() : *last; };
    Go(
        *t, "the dog",
        [where, dog](FamilyNpc& m) {
            if (dog) dog->AwaitFood(m);
            const Vec3 there = OnMesh(m, where(m), 0.6f), way = Normal(Flat(m.object.Position() - there));
            return *(FamilyTaskQueue::Of(m).claimed = FreeSpot(m, there, way, BesideDog));
        },
        false, 0.25f, 70);
    t->Then(
        "while he listens",
        [dog, where](FamilyNpc& m, float dt) {    // to Tavren, who talks and plays with him
            if (dog) dog->AwaitFood(m);
            m.legs.StandStill(dt);
            FamilyTaskQueue::Of(m).TaskFace(where(m), dt);
            return !dog || !(dog->ConversationOpen() || dog->BusyPerforming());
        },
        nullptr, nullptr, LongestTalk);
    Face(*t, where, 1.2f);

    const auto mime = std::make_shared<Mime>();
    const auto bowl = std::make_shared<Ref<Object>>();
    const auto beside = [](FamilyNpc& m, Vec3 off) {
        return OnMesh(m, m.object.Position() + Arms(m).Upright() * off, 0.3f);
    };
    t->Then(
        "bowl down",
        [t = t.get(), mime, bowl, dog, beside](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            const Vec3 there = beside(m, BowlAt);
            mime->Show(Arms(m), Chores::SetsDownBowl(there));
            if (t->StepTime() > SetsDownAfter && Arms(m).Held(RH) && *bowl) {
                Arms(m).Drop(RH);
                PassedOn::From(**bowl);
                (*bowl)->SetPlace({there, {}});
                m.world.DestroyAfter(*bowl, BowlStays);
                if (dog) dog->Eat(**bowl, beside(m, DogAt));
            }
            return t->StepTime() > 1.5f;
        },
        [bowl](FamilyNpc& m) {
            FamilyTaskQueue::Of(m).Clips().Play(FamilyActionLibrary::Find("crouch"), 0.4f);
            const auto* library = FamilyActionLibrary::Get();
            if (library) *bowl = Spawn(m, library->dogBowl, Arms(m).GripPoint(RH));
            if (*bowl) Arms(m).Hold(RH, *bowl, BowlInHand);
        },
        nullptr, 4);
    t->Then(
        "pat",
        [t = t.get(), mime, dog, where](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            const float share = 0.5f + Stroke * std::cos(StrokeSpeed * t->StepTime());
            mime->Show(Arms(m), Chores::Strokes(dog ? dog->OnHisBack(share) : where(m)));
            return t->StepTime() > 2.4f;
        },
        [](FamilyNpc& m) { m.life->SayLine(&m, "ले, खा ले। अच्छा बच्चा!", "Le, kha le. Achha bachcha!"); },
        [](FamilyNpc& m) {
            Arms(m).ReleaseAll(0.4f);
            FamilyTaskQueue::Of(m).Clips().Stop(0.45f);
        },
        5);
    return t;
}

FamilyActionTasks::Task FamilyActionTasks::Record(FamilyNpc&)
{
    const auto t = std::make_shared<FamilyTask>("record");
    MakeRoom(*t);
    Face(*t, Player, 1.2f);
    const auto mime = std::make_shared<Mime>();
    t->Then(
        "phone up",
        [t = t.get(), mime](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            FamilyTaskQueue::Of(m).TaskFace(Player(m), dt);
            mime->Show(Arms(m), Chores::FilmsWithPhone());
            m.LookAt(Arms(m).GripPoint(RH), 0.3f);
            return t->StepTime() > 4.2f;
        },
        [](FamilyNpc& m) {
            FamilyArmIK& a = Arms(m);
            const auto* library = FamilyActionLibrary::Get();
            if (Object* phone = library ? Spawn(m, library->phone, a.GripPoint(RH)) : nullptr)
                a.Hold(RH, phone, PhoneInHand, [&a] { return a.Upright(); });
            m.life->SayLine(&m, "स्माइल करो! रिकॉर्डिंग चालू है।", "Smile karo! Recording chaalu hai.");
        },
        nullptr, 7);
    t->Then(    // the phone goes with the hand, not out of it
        "phone down",
        [t = t.get()](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            return t->StepTime() > 0.4f;
        },
        [](FamilyNpc& m) { Arms(m).ReleaseAll(0.4f); },
        [](FamilyNpc& m) {
            if (Object* phone = Arms(m).Drop(RH)) Destroy(Ref(*phone));
        },
        2);
    return Say(*t, "वाह, बढ़िया आया!", "Waah, badhiya aaya!"), t;
}

FamilyActionTasks::Task FamilyActionTasks::MakeBed(FamilyNpc&, Vec3 stand, Vec3 bed)
{
    const auto t = std::make_shared<FamilyTask>("make the bed");
    const auto there = [bed](FamilyNpc&) { return bed; };
    Go(
        *t, "bed", [stand](FamilyNpc&) { return stand; }, false, 0.3f, 90);
    Face(*t, there, 1.2f);
    const auto mime = std::make_shared<Mime>();
    t->Then(
        "smooth sheet",
        [t = t.get(), mime, bed](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            FamilyTaskQueue::Of(m).TaskFace(bed, dt);
            const Vec3 here = m.object.Position(), way = Flat(bed - here);
            const Vec3 sheet = here + Normal(way) * std::min(Length(way), BedReach);
            mime->Show(Arms(m), Chores::SmoothsSheet({sheet.x, bed.y, sheet.z}, t->StepTime()));
            return t->StepTime() > 4.5f;
        },
        nullptr, [](FamilyNpc& m) { Arms(m).ReleaseAll(0.5f); }, 7);
    return Say(*t, "लो, बिस्तर ठीक कर दिया।", "Lo, bistar theek kar diya."), t;
}

/// The other one is asked to come even if whoever wakes him is called away.
FamilyActionTasks::Task FamilyActionTasks::WakeMember(FamilyNpc&, FamilyNpc& other, const std::string& hi,
                                                      const std::string& ro)
{
    const auto t = std::make_shared<FamilyTask>("wake " + other.profile->actorId);
    const Ref<FamilyNpc> who = other;
    struct Way {
        Vec3 goal;
        float next = 0;
    };
    t->Then(
        "to them",
        [t = t.get(), who, way = std::make_shared<Way>()](FamilyNpc& m, float dt) {
            if (!who) return t->Fail("gone"), true;
            const Vec3 here = m.object.Position(), there = who->OccupancyPosition();
            const bool lies = who->Point() && who->Point()->reclined && who->SeatWeight() > 0.5f;
            if (!lies && GroundDistance(here, there) < 1.05f && FamilyHouse::SameFloor(here, there)) return true;
            if ((way->next -= dt) <= 0)
                *way = {lies ? OnMesh(m, Shoulder(m, *who), BesideBed) : NearPerson(m, *who), 1.5f};
            bool failed = false;
            const bool nearest = FamilyTaskQueue::Of(m).TaskGo(way->goal, dt, failed, lies ? 0.1f : 0.25f);
            if (failed) t->Fail("no route");
            return nearest && GroundDistance(here, there) < BesideBed;
        },
        nullptr, nullptr, 80);
    Face(
        *t,
        [who](FamilyNpc& m) { return who ? Shoulder(m, *who) : m.object.Position() + m.object.Rotation() * Forward; },
        1.2f);
    const auto from = std::make_shared<Vec3>();
    t->Then(
        "step in",    // up to the edge of bed or chair; whoever slid along it could get stuck behind it
        [t = t.get(), who, from](FamilyNpc& m, float dt) {
            if (!who || t->StepTime() > GetsNoNearer) return true;
            const Vec3 shoulder = Shoulder(m, *who), way = Flat(m.object.Position() - *from);
            return Length(OnPlane(way, Normal(Flat(shoulder - *from)))) > SlidesAside ||
                   StepCloser(m, shoulder, ArmsLength, dt) <= 0;
        },
        [from](FamilyNpc& m) { *from = m.object.Position(); });
    const auto mime = std::make_shared<Mime>();
    const auto bow = std::make_shared<float>();
    t->Then(
        "tap",
        [t = t.get(), who, mime, bow](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            if (!who) return true;
            const Vec3 shoulder = Shoulder(m, *who);
            mime->Show(Arms(m), Chores::Wakes(shoulder, *bow, t->StepTime()));
            return t->StepTime() > 1.6f;
        },
        [hi, ro, who, bow](FamilyNpc& m) {
            FamilyArmIK& a = Arms(m);
            if (who)
                *bow = a.BowTo(RH, Shoulder(m, *who) + a.Upright() * Chores::BesideShoulder, Chores::ShoulderFirst);
            m.life->SayLine(&m, hi + ", उठो! तव्रेन बुला रहा है।", ro + ", utho! Tavren bula raha hai.");
        },
        [who](FamilyNpc& m) {
            Arms(m).ReleaseAll(0.4f);
            if (who) FamilyTaskQueue::Of(*who).Queue(Come(*who, "हाँ, क्या हुआ?", "Haan, kya hua?"));
        },
        4);
    return t;
}

FamilyActionTasks::Task FamilyActionTasks::Clean(FamilyNpc&)
{
    const auto t = std::make_shared<FamilyTask>("clean");
    struct Spot {
        Vec3 there, him;
        bool chosen = false;
    };
    const auto spot = std::make_shared<Spot>();
    const auto before = [spot](FamilyNpc& m) {    // him; it stays there while he does
        const bool holds =
            spot->chosen && Distance(Player(m), spot->him) < Strolls && FamilyTaskQueue::Of(m).SpotFree(spot->there);
        if (!holds) *spot = {LevelSpot(m, 1.8f), Player(m), true};
        return spot->there;
    };
    Go(*t, "clean spot", before, false, 0.3f, 70);
    const auto cloth = std::make_shared<Ref<Object>>();
    const auto wipe = [cloth](FamilyNpc& m, float) {    // it slides along below the hand
        FamilyArmIK& a = Arms(m);
        const auto* library = FamilyActionLibrary::Get();
        const Vec3 here = m.object.Position(), hand = a.GripPoint(RH);
        if (!*cloth && library) *cloth = Spawn(m, library->cloth, here + a.Forward() * 0.4f, a.Upright());
        PressOnFloor(m);
        if (*cloth && a.Reaching(RH))
            (*cloth)->SetPlace({Lerp((*cloth)->Position(), {hand.x, here.y + 0.006f, hand.z},
                                     Hold01(ClothFollows * m.Clock().Delta())),
                                a.Upright()});
    };
    Clip(*t, "fix_kneel", 0, 1, wipe);
    Clip(*t, "fix_kneel", 0, 1.1f, wipe);
    t->Do("cloth away", [cloth](FamilyNpc& m) {
        Destroy(*cloth);
        Arms(m).SetHand(RH, HandPose::Animated);
    });
    t->onFinish = [cloth](FamilyNpc&, bool) { Destroy(*cloth); };
    return t;
}

FamilyActionTasks::Task FamilyActionTasks::WaterPlants(FamilyNpc& member)
{
    const auto t = std::make_shared<FamilyTask>("water plants");
    const auto can = std::make_shared<Can>();
    const auto* library = FamilyActionLibrary::Get();
    if (library) can->stands = HouseThing::Find(member.world, library->wateringCan);
    if (can->stands)
        Kneel(
            *t, "take the can", can, [can] { return can->stands && can->stands->Lies(); },
            [can](FamilyNpc& m) {
                if (!can->stands || !can->stands->Lies()) return;
                can->taken = true;
                can->Take(m, &can->stands->Take());
            });
    Go(*t, "garden", WhileFree(BesideFlowers), false, 0.25f, 70);
    Face(*t, Flowers, 1.2f);
    t->Do("can", [can, library](FamilyNpc& m) {    // somebody else has the one that stands there
        if (!Arms(m).Held(RH) && library) can->Take(m, Spawn(m, library->wateringCan, Arms(m).GripPoint(RH)));
        Arms(m).SetHand(RH, HandPose::Fist);
    });
    const auto pour = [can](FamilyNpc& m, float time) {
        can->Pour(Chores::CanTilts(time));
        m.LookAt(Flowers(m), 0.3f);
    };
    Clip(*t, "watering", 0, 1, pour);
    Clip(*t, "watering", 0, 0.95f, pour);
    if (can->stands)
        Kneel(
            *t, "set down the can", can, [can] { return can->taken && can->stands; },
            [can](FamilyNpc& m) { can->SetDown(m); });
    t->onFinish = [can](FamilyNpc& m, bool) {
        if (can->back && can->stands) can->stands->PutBack();
        if (Object* held = Arms(m).Drop(RH)) Destroy(Ref(*held));
    };
    return t;
}

/// All that moves in the house has a motor, and whoever sees to it a remote.
FamilyActionTasks::Task FamilyActionTasks::Device(FamilyNpc&, Where stand, Vec3 fitting, std::function<void()> press)
{
    const auto t = std::make_shared<FamilyTask>("device");
    Go(*t, "device", std::move(stand), false, 0.25f, 70);
    const auto there = [fitting](FamilyNpc&) { return fitting; };
    Face(*t, there, 1.2f);
    const auto way = [fitting](const FamilyArmIK& a) {    // what hangs above him hears it, too
        const Vec3 there = fitting - a.ShoulderPoint(RH);
        return Normal(Normal(Flat(there)) + Up * std::min(there.y / Length(Flat(there)), AimsUp));
    };
    t->Do("remote", [way](FamilyNpc& m) {
        FamilyArmIK& a = Arms(m);
        const auto* library = FamilyActionLibrary::Get();
        const auto aims = [&a, way] {    // its front end is up, its keys look back
            const Vec3 ahead = way(a);
            return Engine::Look(Normal(Cross(ahead, a.RightDir())) * -1, ahead);
        };
        if (Object* remote = library ? Spawn(m, library->remote, a.GripPoint(RH), aims()) : nullptr)
            a.Hold(RH, remote, RemoteInHand, aims);
    });
    const auto once = std::make_shared<std::function<void()>>(std::move(press));
    const auto aim = [way, fitting, once](FamilyNpc& m, float time) {
        if (time > Pressed && *once) std::exchange(*once, nullptr)();
        m.LookAt(fitting, 0.3f);
        return Chores::AimsRemote(Inverse(Arms(m).Upright()) * way(Arms(m)));
    };
    Show(*t, "press", 1.8f, aim, there);
    t->Do("remote away", [](FamilyNpc& m) {
        if (Object* remote = Arms(m).Drop(RH)) Destroy(Ref(*remote));
    });
    return t;
}

}
