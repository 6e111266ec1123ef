#include "tools/figure_view/acts.h"

#include "game/family/actions/family_clip_layer.h"

using namespace Engine;
using namespace Engine::Animation;
using KelboGame::Family::Actions::FamilyClipLayer;

namespace {

constexpr float StepHigh = 0.17f, StepDeep = 0.28f, FirstStep = 0.6f;    // metres
constexpr int StepCount = 8;

std::vector<Actor::Box> Steps()
{
    std::vector<Actor::Box> steps;
    for (int i = 0; i < StepCount; i++) {
        const float front = FirstStep + StepDeep * float(i), back = i + 1 < StepCount ? front + StepDeep : 6;
        steps.push_back({{-0.6f, 0, front}, {0.6f, StepHigh * float(i + 1), back}});
    }
    return steps;
}

/// What carries people there: a ramp along the edges.
float RampAt(float z) { return Hold((z - FirstStep + StepDeep) * StepHigh / StepDeep, 0, StepHigh * StepCount); }

}

const std::vector<Actor::Act>& Actor::Acts()
{
    const std::vector<Box> chair{{{-0.22f, 0.4f, -0.55f}, {0.22f, 0.45f, -0.11f}},
                                 {{-0.22f, 0.45f, -0.58f}, {0.22f, 0.9f, -0.55f}}};
    const std::vector<Box> sofa{{{-0.8f, 0.1f, -0.75f}, {0.8f, 0.45f, -0.09f}},
                                {{-0.8f, 0.1f, -0.95f}, {0.8f, 0.85f, -0.75f}}};
    const std::vector<Box> bed{{{-1.45f, 0.3f, -1.1f}, {-0.45f, 0.5f, 1}}};
    const std::vector<Box> counter{{{-0.5f, 0.88f, 0.42f}, {0.5f, 0.93f, 1}},
                                   {{-0.08f, 0.93f, 0.52f}, {0.08f, 0.957f, 0.72f}}};
    const std::vector<Box> dinner{{{-0.5f, 0.72f, 0.3f}, {0.5f, 0.76f, 1}},
                                  {{-0.13f, 0.76f, 0.44f}, {0.13f, 0.78f, 0.7f}},
                                  {{-0.22f, 0.4f, -0.25f}, {0.22f, 0.45f, 0.2f}}};
    static const std::vector<Act> acts = [&] {
        std::vector<Act> all{
            {"walks, turns, stops", &Actor::Stroll, 5.6f, 90, 2, {}},
            {"strolls", &Actor::Amble, 5, 90, 2, {}},
            {"runs", &Actor::Sprint, 3.2f, 90, 2.1f, {}},
            {"turns round", &Actor::TurnRound, 4, 25, 2, {}},
            {"sits on a chair", &Actor::Sitting, 6.2f, 60, 2, chair, false},
            {"sits on a sofa", &Actor::Sitting, 6.2f, 10, 2, sofa, false},
            {"lies down and gets up", &Actor::Bed, 10, 55, 2.4f, bed, false},
            {"looks at you", &Actor::LookAtYou, 6, 0, 2, {}},
            {"talks", &Actor::Talk, 13, 20, 2, {}},
            {"gestures", &Actor::Gestures, 30, 15, 2, {}},
            {"climbs stairs", &Actor::Upstairs, 5, 90, 2.2f, Steps()},
            {"comes down the stairs", &Actor::Downstairs, 5, 90, 2.2f, Steps()},
            {"drinks coffee", &Actor::Coffee, 7.8f, 25, 2, counter, false, "models/props/coffee-mug"},
            {"drinks water", &Actor::Water, 7.8f, 25, 2, counter, false, "models/props/glass-of-water"},
            {"eats with a spoon", &Actor::Eat, 5, 25, 1.6f, dinner, false, "models/props/spoon"},
            {"shows with its hands", &Actor::Shapes, 4.2f, 25, 2, {}}};
        std::ranges::move(Asked(), std::back_inserter(all));
        return all;
    }();
    return acts;
}

Actor::Act Actor::Doing(const char* state) { return {state, &Actor::Pass, 16, 25, 2, {}, false}; }

void Actor::Begin(const Act& begun)
{
    act = &begun;
    figure = object.Get<Figure>();
    object.SetPlace({});
    speed = wish = {};
    groundSpeed = seatWeight = lookWish = lookWeight = 0;
    nods = false;
    motion = "Idle";
    figure->Restart();
    Destroy(thing);
    thing = nullptr;
    arms = Hands::On(object);
    figure->StandOn([this](Vec3 from) { return Ground{GroundBelow(from), Up}; });
    Start((this->*begun.play)());
}

/// Arms and clips leave the act before.
void Actor::Rest()
{
    StopAll();
    arms->ReleaseAll(0);
    arms->DestroyProps();
    FamilyClipLayer::On(object).Stop(0);
}

float Actor::GroundBelow(Vec3 point) const
{
    float height = 0;
    if (OnStairs())
        for (const Box& box : act->things)
            if (point.x > box.low.x && point.x < box.high.x && point.z > box.low.z && point.z < box.high.z)
                height = std::max(height, box.high.y);
    return height;
}

void Actor::Play(const char* state, float fade)
{
    const float step = (motion == "Walk" || motion == "Run") && state[0] != 'I'
                           ? float(figure->Now().share - std::floor(figure->Now().share)) * figure->ClipLength(state)
                           : 0;
    figure->Fade(state, fade, 0, step);
    motion = state;
}

void Actor::Frame()
{
    const float dt = Clock().Delta();
    const Vec3 before = object.Position();
    speed = Towards(speed, wish, (wish == Vec3{} ? 14 : 10) * dt);
    if (wish != Vec3{}) object.SetRotation(TurnTowards(object.Rotation(), Look(wish), 300 * dt));
    Vec3 place = before + speed * dt;
    if (OnStairs()) place.y = RampAt(place.z);
    object.SetPosition(place);
    groundSpeed = Towards(groundSpeed, Length(speed), 20 * dt);

    if (seatWeight <= 0 && (motion == "Idle" || motion == "Walk" || motion == "Run")) {
        const char* now = groundSpeed < (motion == "Idle" ? 0.12f : 0.06f) ? "Idle"
                          : groundSpeed > (motion == "Run" ? 1.8f : 2.2f)  ? "Run"
                                                                           : "Walk";
        if (motion != now) Play(now, now == std::string("Run") || motion == "Run" ? 0.12f : 0.2f);
        if (motion != "Idle") figure->SetNumber("GaitRate", Hold(groundSpeed / figure->Pace(motion), 0.1f, 1.5f));
    }
    lookWeight = Towards(lookWeight, lookWish, 2.5f * dt);
}

void Actor::Pose(int)
{
    if (seatWeight > 0) PoseSeated();
    if (lookWeight <= 0) return;
    const float t = float(Clock().Now()) * 3.7f;
    const Vec3 nod = Up * (nods ? 0.035f * std::sin(t) * std::sin(0.43f * t) : 0);
    figure->goals.look = {lookAt + nod, lookWeight, seatWeight > 0 ? 0.12f : 0.08f, 0.85f, 0, 0.65f};
}

/// As family members sit.
void Actor::PoseSeated()
{
    Goals& goals = figure->goals;
    goals.body.position += (seat + Up * 0.1f - goals.body.position) * seatWeight;
    if (lying) return;
    const auto length = [&](Role role) { return Length(figure->Bone(role)->LocalPosition()); };
    const float thigh = length(Role::LeftLowerLeg), calf = length(Role::LeftFoot), leg = (thigh + calf) * 0.94f;
    const bool child = figure->BodySize() < 0.7f;
    const float size = child ? 0.7f : 1.f, reach = thigh * (child ? 1.05f : 0.85f);
    const float drop = child ? calf : std::sqrt(std::max(0.01f, leg * leg - reach * reach));
    const float hipDrop = Hold(-figure->Bone(Role::LeftUpperLeg)->LocalPosition().y, 0, 0.15f);
    for (const int side : {LeftSide, RightSide}) {
        const float right = side == LeftSide ? -size : size;
        Vec3 foot = seat + approach.rotation * Vec3{0.14f * right, 0, reach};
        foot.y = std::max(approach.position.y + 0.09f, seat.y + 0.1f - hipDrop - drop);
        goals.foot[side] = {foot, approach.rotation, seatWeight, seatWeight};
        goals.hand[side].position = seat + approach.rotation * Vec3{0.18f * right, 0.12f * size, 0.24f * size};
        goals.hand[side].positionWeight = 0.9f * seatWeight;
    }
}

Sequence Actor::GoTo(Vec3 place, float pace)
{
    for (;;) {
        Vec3 way = place - object.Position();
        way.y = 0;
        if (Length(way) < 0.03f) break;
        wish = Normal(way) * std::min(pace, std::sqrt(2 * 6 * Length(way)) + 0.05f);
        co_await NextFrame();
    }
    wish = {};
    co_await Seconds(0.25);
}

Sequence Actor::Face(float heading)
{
    for (;;) {
        const float way = Angle(object.Rotation(), Turn(heading, Up)), dt = Clock().Delta();
        if (way < 1) break;
        const float step = std::min(140 * dt, way * (1 - std::exp(-9 * dt)));
        object.SetRotation(TurnTowards(object.Rotation(), Turn(heading, Up), step));
        co_await NextFrame();
    }
}

Sequence Actor::Sit(Vec3 on, bool lies)
{
    approach = object.WorldPlace();
    seat = on;
    lying = lies;
    const float length = lies ? 3.85f : 1.6f;
    figure->SetNumber("SeatRate", 1 / length);
    Play(lies ? "LieDown" : "SitDown", lies ? 0.4f : 0.12f);
    for (float progress = 0; progress < 1;) {
        progress = std::min(progress + Clock().Delta() / length, 1.f);
        seatWeight = std::max(Smooth(progress), 1e-4f);
        co_await NextFrame();
    }
    Play(lies ? "LyingRest" : "RelaxSeated", 0.2f);
}

Sequence Actor::Rise()
{
    const float length = lying ? 3.05f : 1.6f;
    figure->SetNumber("SeatRate", 1 / length);
    Play(lying ? "LieStandUp" : "StandUp", lying ? 0.45f : 0.12f);
    for (float progress = 0; progress < 1;) {
        progress = std::min(progress + Clock().Delta() / length, 1.f);
        seatWeight = 1 - Smooth(progress);
        co_await NextFrame();
    }
    Play("Idle", 0.2f);
}

Sequence Actor::Stroll()
{
    co_await Seconds(0.4);
    co_await GoTo({0, 0, 2.6f}, 1.45f);
    co_await GoTo({1.6f, 0, 2.6f}, 1.1f);
}

Sequence Actor::Amble()
{
    co_await Seconds(0.3);
    co_await GoTo({0, 0, 3}, 0.8f);
}

Sequence Actor::Sprint()
{
    co_await Seconds(0.3);
    co_await GoTo({0, 0, 6}, 3.4f);
}

Sequence Actor::TurnRound()
{
    co_await Seconds(0.3);
    co_await Face(90);
    co_await Seconds(0.4);
    co_await Face(-80);
}

Sequence Actor::Sitting()
{
    co_await Seconds(0.3);
    co_await Sit({0, 0.45f, -0.33f}, false);
    co_await Seconds(1.4);
    co_await Rise();
}

Sequence Actor::Bed()
{
    co_await Seconds(0.3);
    co_await Sit({-0.95f, 0.5f, 0}, true);
    co_await Seconds(1.5);
    co_await Rise();
}

Sequence Actor::LookAtYou()
{
    lookWish = 0.55f;
    for (float t = 0; t < 6; t += Clock().Delta()) {
        lookAt = Vec3{0, 1.5f, 0} + Turn(std::sin(t * 1.1f) * 110, Up) * Vec3{0, 0.1f, 1.5f};
        co_await NextFrame();
    }
}

Sequence Actor::Talk()
{
    const int layer = figure->LayerIndex("Standing idle variation");
    figure->SetLayerWeight(layer, 1);
    lookWish = 0.55f;
    lookAt = {0.4f, 1.6f, 1.4f};
    co_await Seconds(0.5);
    nods = true;
    figure->Fade("Hand fidget", 0.45f, layer);
}

Sequence Actor::Gestures()
{
    const int layer = figure->LayerIndex("Standing idle variation");
    figure->SetLayerWeight(layer, 1);
    for (const char* gesture :
         {"Look around", "Shoulder ease", "Hand fidget", "Glance right", "Breath reset", "Other hand relax"}) {
        figure->Fade(gesture, 0.36f, layer);
        co_await Seconds(0.96 * figure->ClipLength(gesture));
        figure->Fade("Rest", 0.36f, layer);
        co_await Seconds(0.5);
    }
}

Sequence Actor::Pass()
{
    Play(act->name.c_str(), 0);
    co_await Seconds(act->seconds);
}

Sequence Actor::Upstairs()
{
    co_await Seconds(0.2);
    co_await GoTo({0, 0, 3.6f}, 1);
}

Sequence Actor::Downstairs()
{
    object.SetPlace({{0, RampAt(3.4f), 3.4f}, Turn(180, Up)});
    co_await Seconds(0.2);
    co_await GoTo({0, 0, -0.2f}, 1);
}
