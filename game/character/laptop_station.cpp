#include "game/character/laptop_station.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "game/character/laptop_hands.h"
#include "game/character/third_person_motor.h"
#include "game/character/veil.h"

namespace KelboGame::Character {

using namespace Engine;

COMPONENT(LaptopStation)

namespace {

constexpr float SameFloor = 1.3f;                         // metres
constexpr float SitsDown = 1.8f, Focuses = 2.5f;          // times a second
constexpr float LeansAhead = 0.045f;                      // metres, when he reads
constexpr float SwaysUp = 0.004f, SwaysAside = 0.002f;    // metres
constexpr float SeesHands = 4;                            // degrees farther down, until he reads
constexpr float Narrowest = 4.f / 3;                      // width by height of a picture that holds the whole screen
constexpr float PictureBeforeGlass = 0.0006f;             // metres: behind the screen of who works there

}

bool LaptopStation::Nearby(const Object& player) const
{
    if (!seat) return false;
    const Vec3 at = player.Position(), there = seat->Position();
    return std::fabs(at.y - there.y) < SameFloor && Distance(at, there) < interactionRadius;
}

bool LaptopStation::Enter(ThirdPersonMotor& player)
{
    auto* const eye = player.orbit ? player.orbit->object.Get<Render::Camera>() : nullptr;
    auto* const controls = player.object.Get<PlayerControls>();
    if (Occupied() || !eye || !player.animator || !view || !Nearby(player.object)) return false;
    taken.emplace(*controls, TakenOver::Input | TakenOver::Camera);
    Animation::Figure& figure = *player.animator;
    auto* const capsule = player.object.Get<Physics::Walker>();
    sitter = {.motor = player,
              .figure = figure,
              .capsule = capsule,
              .hands = figure.object.Get<LaptopHands>(),
              .eye = *eye,
              .place = player.object.WorldPlace(),
              .eyePlace = eye->object.WorldPlace(),
              .controller = figure.motions,
              .fieldOfView = eye->fieldOfView,
              .head = figure.Bone(Animation::Role::Head)->LocalScale(),
              .walks = player.IsEnabled(),
              .solid = capsule && capsule->IsEnabled()};
    blend = focusBlend = 0;
    focused = false;
    SitDown();
    return true;
}

void LaptopStation::Cover(Render::Board& board, float metresBefore) const
{
    const auto mesh = Render::ReadMesh(screen->model, screen->part);
    const Affine toWorld = screen->object.ToWorld();
    Vec3 across;    // of the largest triangle
    for (const auto& part : mesh->parts)
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            const auto corner = [&](std::size_t k) { return toWorld.Point(mesh->positions[part[i + k]]); };
            const Vec3 normal = Cross(corner(1) - corner(0), corner(2) - corner(0));
            if (Length(normal) > Length(across)) across = normal;
        }
    const Vec3 centre = screen->Bounds().centre;
    Vec3 normal = Normal(across);
    if (Dot(normal, seat->Position() - centre) < 0) normal = -normal;
    const Vec3 up = Normal(OnPlane(Up, normal)), right = Cross(normal, up);

    Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (const Vec3 point : mesh->positions) {
        const Vec3 way = toWorld.Point(point) - centre;
        const Vec2 own{Dot(right, way), Dot(up, way)};
        low = Least(low, own), high = Most(high, own);
    }
    board.size = high - low;
    board.object.SetPlace({centre + normal * metresBefore, Look(-normal, up)});
}

void LaptopStation::ShowPicture(TextureRef shown)
{
    if (!picture) {
        picture = world.Create("Laptop picture", &object).Add<Render::Board>();
        Cover(*picture, PictureBeforeGlass);
    }
    picture->texture = std::move(shown);
}

void LaptopStation::SitDown()
{
    sitter->motor->SetEnabled(false);
    if (sitter->capsule) sitter->capsule->SetEnabled(false);
    sitter->motor->object.SetPlace(seat->WorldPlace());
    if (sitter->hands) sitter->hands->station = this;
    sitter->figure->motions = seatedController;
    sitter->figure->Play("LaptopSit", 0, 1);
    sitter->figure->Evaluate(0);
    body.Cover(sitter->figure->object.AllBelow<Render::Drawable>());
}

void LaptopStation::Exit()
{
    if (!Occupied()) return;
    const Sitter left = *std::exchange(sitter, {});
    focused = false;
    body.Lift();
    if (left.eye) left.eye->fieldOfView = left.fieldOfView, left.eye->vignette = 1;
    if (left.hands) left.hands->station = {};
    if (left.motor) left.motor->object.SetPlace(left.place);
    if (left.figure) {
        left.figure->Bone(Animation::Role::Head)->SetLocalScale(left.head);
        left.figure->motions = left.controller;
        left.figure->Restart();
        left.figure->Evaluate(0);
    }
    if (left.capsule) left.capsule->SetEnabled(left.solid);
    if (left.motor) left.motor->SetEnabled(left.walks);
    taken.reset();
}

void LaptopStation::LateFrame()
{
    if (!Occupied()) return;
    if (!sitter->eye || !sitter->motor || !sitter->figure || !view) return Exit();
    const float seconds = Clock().UnscaledDelta();
    blend = Towards(blend, 1, SitsDown * seconds);
    focusBlend = Towards(focusBlend, focused ? 1 : 0, Focuses * seconds);
    ShowView();
    if (blend >= 1) body.Lift();
    sitter->figure->Bone(Animation::Role::Head)->SetLocalScale(sitter->head * NoHead);
}

/// From where the camera was to the chair, where it breathes.
void LaptopStation::ShowView()
{
    const float share = Smooth(blend), time = float(Clock().Unscaled());
    const Vec3 own{SwaysAside * std::sin(0.71f * time), SwaysUp * std::sin(1.1f * time), LeansAhead * focusBlend};
    const Vec3 there = view->Position() + view->Rotation() * own;
    const float seen = Lerp(seatedFieldOfView, focusedFieldOfView, focusBlend);
    const Quat way = view->Rotation() * Turn(SeesHands * (1 - Smooth(focusBlend)), Right);
    sitter->eye->object.SetPlace(
        {Lerp(sitter->eyePlace.position, there, share), Slerp(sitter->eyePlace.rotation, way, share)});
    const float narrower = std::max(Narrowest / sitter->eye->Aspect(), 1.f);    // of an unfolded phone
    const float wide = 2 * std::atan(std::tan(seen / DegreesPerRadian / 2) * narrower) * DegreesPerRadian;
    sitter->eye->fieldOfView = Lerp(sitter->fieldOfView, wide, share);
    sitter->eye->vignette = 1 - share;    // a lit screen has no dark corners
}

}
