#include "engine/render/model_file.h"
#include "game/family/actions/family_clip_layer.h"
#include "game/family/actions/to_the_mouth.h"
#include "tools/figure_view/acts.h"

using namespace Engine;
using namespace KelboGame::Family::Actions;

/// What people do with their hands. Who drinks takes the cup from before him and puts it back there.
namespace {

constexpr FamilyArmIK::Cup Mug{0.041f, 0.046f, 0.094f}, Glass{0.034f, 0.046f, 0.11f};

const Animation::Clip* PickUp()
{
    static const auto clips = Load<Animation::Clips>("motions/people");
    return clips ? clips->Find("pick_up") : nullptr;
}

}

Sequence Actor::Coffee()
{
    co_await Take(true);
    co_await Drink();
    co_await PutBack();
}

Sequence Actor::Water()
{
    co_await Take(false);
    co_await Drink();
    co_await PutBack();
}

/// Small people stand nearer to it.
Vec3 Actor::Tray() const { return {0, 0.957f, 0.62f * figure->BodySize() / 0.95f}; }

Quat Actor::CupTurned() const
{
    return TiltedCup(*arms, tilt) * Turn(cup.radius == Mug.radius ? 180 : 0, Up);    // the handle looks away
}

void Actor::MoveCup(float blend)
{
    arms->ReachGrip(
        Hands::Right, [this] { return cupAt; }, [this] { return CupTurned(); }, cup, 0, blend);
}

Sequence Actor::Take(bool mug)
{
    cup = mug ? Mug : Glass;
    thing = world.Create("Cup");
    thing->SetPlace({Tray(), CupTurned()});
    cupAt = Tray() + Up * cup.grip;
    co_await Seconds(0.25);
    FamilyClipLayer::On(object).Play(PickUp(), 0.2f);
    MoveCup(0.5f);
    co_await Seconds(0.5);
    arms->HoldCylinder(
        Hands::Right, thing, cup, [this] { return CupTurned(); }, [this] { return yaw; });
    co_await Seconds(0.35);
    FamilyClipLayer::On(object).Stop(0.3f);
}

Sequence Actor::Drink()
{
    MoveCup(Sip::Lifted);
    for (float t = 0; t < Sip::Seconds; t += Clock().Delta()) {
        const Sip sip = Sip::At(t);
        tilt = sip.tilt;
        yaw = sip.yaw;
        arms->HeadPitch = sip.chin;
        cupAt = Lerp(LoweredCup(*arms), CupAtLips(*arms, CupTurned(), cup.radius, cup.length - cup.grip), sip.raised);
        co_await NextFrame();
    }
    tilt = yaw = arms->HeadPitch = 0;
    cupAt = LoweredCup(*arms);
    co_await Seconds(0.8);
}

Sequence Actor::PutBack()
{
    FamilyClipLayer::On(object).Play(PickUp(), 0.2f);
    cupAt = Tray() + Up * cup.grip;
    MoveCup(0.5f);
    co_await Seconds(0.55);
    arms->Drop(Hands::Right);
    arms->Release(Hands::Right, 0.6f);
    FamilyClipLayer::On(object).Stop(0.3f);
}

Sequence Actor::Eat()
{
    constexpr Vec3 Food{0, 0.795f, 0.57f};
    constexpr Hands::Cup Handle{0.006f, 0.03f, 0.17f};
    cup = {};
    figure->Play("Sit");
    figure->Evaluate(0);
    object.SetPosition(object.Position() + Up * 0.54f - figure->Bone(Animation::Role::Hips)->Position());
    arms->SetHand(Hands::Left, HandPose::Open,
                  [this] { return arms->PalmFrame(Hands::Left, arms->Forward() + arms->RightDir() * 0.3f, -Up); });
    arms->Reach(Hands::Left, Food + Vec3{-0.22f, 0.01f, -0.06f}, 0.5f);

    spoon = Spoon::At(*arms, Food, 0);
    const auto turned = [this] { return spoon.Rotation(); };
    Object& holder = world.Create("Spoon in hand");
    thing = world.Create("Spoon", &holder);
    thing->SetLocalPlace({Up * 0.055f, Turn(-90, Right)});
    arms->ReachGrip(
        Hands::Right, [this] { return spoon.Grip(); }, turned, Handle, 0, 0.35f);
    arms->HoldCylinder(Hands::Right, holder, Handle, turned);
    for (float t = 0; t < 2 * Bite::Seconds; t += Clock().Delta()) {
        spoon = Spoon::At(*arms, Food, t);
        const bool up = Bite::Raised(std::fmod(t, Bite::Seconds) / Bite::Seconds) > 0.6f;
        arms->HeadPitch = up ? 3.f : -10.f;
        arms->BodyBow = up ? 3.f : 8.f;
        co_await NextFrame();
    }
    arms->ReleaseAll(0.4f);
}

Sequence Actor::Shapes()
{
    for (const auto side : {Hands::Right, Hands::Left})
        arms->Reach(
            side, [this, side] { return arms->ShoulderPoint(side) + arms->Forward() * 0.36f - Up * 0.05f; }, 0.4f);
    for (const HandPose pose : {HandPose::Relaxed, HandPose::Open, HandPose::Fist, HandPose::Point, HandPose::ThumbsUp,
                                HandPose::Pinch, HandPose::Phone}) {
        arms->SetHands(pose);
        co_await Seconds(0.5);
    }
    arms->ReleaseAll(0.4f);
}

void Actor::DrawThings(Sketch& sketch) const
{
    for (const Box& box : act->things) sketch.Box(box.low, box.high, {0.72f, 0.6f, 0.46f});
    const auto file = thing ? Load<Render::ModelFile>(act->thing) : Asset<Render::ModelFile>();
    for (std::size_t i = 0; file && i < file->nodes.size(); i++) {
        if (file->nodes[i].mesh < 0) continue;
        const Affine place = thing->ToWorld() * file->ToModel(int(i));
        for (const auto& part : file->meshes[std::size_t(file->nodes[i].mesh)].parts)
            for (std::size_t k = 0; k < part.indices.size(); k += 3) {
                const Colour linear = part.colours.empty() ? Colour{} : part.colours[part.indices[k]];
                const auto corner = [&](std::size_t at) { return place.Point(part.positions[part.indices[at]]); };
                sketch.Triangle(corner(k), corner(k + 1), corner(k + 2),
                                {std::sqrt(linear.r), std::sqrt(linear.g), std::sqrt(linear.b), 1});
            }
    }
}
