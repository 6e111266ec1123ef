#include "game/devices/creator/vlog_camera.h"

#include "engine/data/scene_file.h"
#include "engine/render/picture.h"
#include "game/base/day_light.h"
#include "game/character/orbit_camera.h"
#include "game/devices/device_library.h"

namespace KelboGame::Devices {

using namespace Engine;
using Animation::Role;
using Character::PhoneMode;
using Render::Camera;
using Render::Visible;

COMPONENT(VlogCamera)

namespace {

constexpr float Closest = 0.045f, Farthest = 350;    // metres
constexpr std::uint32_t ScreenLayer = 1u << 5;
constexpr int LeastSide = 320, MostSide = 960;    // pixels
constexpr float MostZoom = 2;
constexpr float FieldOfView = 78, UprightInCar = 110, LyingInCar = 100;    // degrees
constexpr float Night = 0.001f;    // from here on the lens takes part in the picture's grading

// metres
constexpr float AbovePhone = 0.06f, BeforePhone = 0.04f;    // where the lens is
constexpr float AboveHand = 0.045f, BeforeHand = 0.055f;    // the same without a phone
constexpr float FaceAboveJoint = 0.04f;                     // of neck and head
constexpr float NearestFace = 0.33f;                        // from there, and before the hand that holds it
constexpr float BeforeMount = 0.03f;
constexpr float AboveRoofs = 10, ClearsWithin = 22;    // from there one sees across the town
constexpr float Clearest = 2;                          // times as far as others see
constexpr float Highest = 80;                          // degrees that he holds it up

}

void VlogCamera::Created()
{
    lens = world.Create("Vlog lens", &object).Add<Camera>();
    lens->SetEnabled(false);
    if (worldCamera) lens->CopyFrom(*worldCamera);
    lens->closest = Closest, lens->farthest = Farthest;
    lens->fieldOfView = FieldOfView;
    lens->layers &= ~ScreenLayer;
    BuildPreview(false);
}

void VlogCamera::Started() { figure = performance ? performance->object.Get<Animation::Figure>() : nullptr; }

void VlogCamera::Open(bool selfie)
{
    if (!lens || !performance) return;
    SetOrientation(library ? library->data.cameraLandscape : Landscape());
    performance->SetMode(selfie ? PhoneMode::SelfieVideo : PhoneMode::RearVideo);
    Film(true);
    if (!capture.Running()) capture = Start(Capture());
}

void VlogCamera::Close()
{
    StopRecording();
    if (lens) Film(false);
    capture.Stop();
}

/// Whoever waits for pictures makes all of them dearer.
void VlogCamera::Film(bool on)
{
    if (lens->IsEnabled() == on) return;
    lens->SetEnabled(on);
    auto& picture = Render::Picture::Of(world);
    picture.Before.Remove<&VlogCamera::Hide>(*this), picture.After.Remove<&VlogCamera::Show>(*this);
    if (on) picture.Before.Add<&VlogCamera::Hide>(*this), picture.After.Add<&VlogCamera::Show>(*this);
}

void VlogCamera::Flip()
{
    StopRecording();
    Open(!Selfie());
}

void VlogCamera::SetOrientation(bool landscape, Wish wish)
{
    if (performance) performance->landscapeCamera = landscape;
    if (library && wish == Lasting) library->data.cameraLandscape = landscape;
    Shape(landscape);
}

void VlogCamera::Shape(bool landscape)
{
    if (!lens) return;
    const int side = std::max(lens->target->Width(), lens->target->Height());
    if (landscape == Landscape() && side == longSide) return;
    StopRecording();
    BuildPreview(landscape);
}

void VlogCamera::BuildPreview(bool landscape)
{
    const int other = longSide * 9 / 16;
    lens->target =
        std::make_shared<Texture>(Texture::Kind::Live, landscape ? longSide : other, landscape ? other : longSide);
}

void VlogCamera::SetLongSide(int pixels)
{
    pixels = std::clamp(pixels, LeastSide, MostSide);
    if (std::exchange(longSide, pixels) != pixels) Shape(Landscape());
}

void VlogCamera::SetZoom(float times)
{
    zoom = Engine::Hold(times, 1, MostZoom);
    if (lens) lens->fieldOfView = BaseFieldOfView() / zoom;
}

void VlogCamera::SetWorldMount(Ref<Object> to, Ref<Object> by) { mount = to, carrier = by; }

float VlogCamera::BaseFieldOfView() const
{
    const bool inCar = performance && performance->SeatedVehicle && Selfie() && !mount;
    return !inCar ? FieldOfView : Landscape() ? LyingInCar : UprightInCar;
}

void VlogCamera::LateFrame()
{
    if (!Active() || !figure) return;
    performance->filmsUp = Upwards();
    lens->fieldOfView = BaseFieldOfView() / zoom;
    const auto light = DayLight::Instance;
    lens->graded = light && light->NightAmount() > Night;
    const Place at = mount ? OnMount() : InHand();
    lens->object.SetPlace(at);
    lens->clear = Lerp(1, Clearest, Smooth((at.position.y - AboveRoofs) / ClearsWithin));
    if (worldCamera) lens->farthest = std::min(Farthest, worldCamera->farthest * lens->clear);
}

Place VlogCamera::OnMount() const
{
    const Place at = mount->WorldPlace();
    if (Selfie()) return at;
    return {at.position - at.rotation * Forward * BeforeMount, at.rotation * Turn(180, Up)};
}

const Character::OrbitCamera* VlogCamera::Eyes() const
{
    return worldCamera ? worldCamera->object.Get<Character::OrbitCamera>() : nullptr;
}

/// Who looks up at fireworks films them, too.
float VlogCamera::Upwards() const
{
    const auto* eyes = performance->SeatedVehicle ? nullptr : Eyes();
    return eyes ? Engine::Hold(-eyes->Pitch(), 0, Highest) : 0;
}

Place VlogCamera::InHand() const
{
    const Object* phone = performance->phone.Get();
    const Vec3 head = figure->Bone(Role::Head)->Position(),
               ahead = figure->object.Rotation() * Turn(-Upwards(), Right) * Forward;
    const Vec3 held = phone ? phone->Position() : figure->Bone(Role::RightHand)->Position();
    const Vec3 aim = Selfie() ? Normal(head - held) : ahead;
    const Vec3 above = Selfie() ? Normal(OnPlane(Up, aim)) : Up;    // held over him it lies
    const Vec3 eye = held + above * (phone ? AbovePhone : AboveHand) + aim * (phone ? BeforePhone : BeforeHand);
    if (!Selfie()) return {eye, Look(ahead)};
    const Vec3 face = head + Up * FaceAboveJoint, off = eye - face;
    const float nearest = performance->SeatedVehicle ? 0 : NearestFace;    // there a wider lens sees him whole
    return {face + Normal(off) * std::max(Length(off), nearest), Look(-off)};
}

/// The game's camera hides whoever it comes too near to; the lens sees them all the same, and never what it sits in.
void VlogCamera::Hide(Camera& camera)
{
    if (&camera != lens.Get() || !performance) return;
    found.clear();
    for (Visible* part : performance->object.AllBelow<Visible>(true)) Put(*part, false);
    if (const auto* orbit = Eyes()) orbit->HiddenOthers().Each([this](Visible& other) { Put(other, false); });
    for (const Ref<Object>& holder : {performance->phone, carrier})
        if (holder)
            for (Visible* part : holder->AllBelow<Visible>(true)) Put(*part, true);
}

void VlogCamera::Put(Visible& thing, bool hidden)
{
    found.push_back({thing, thing.hidden});
    thing.hidden = hidden;
}

/// Backwards, since some were found twice.
void VlogCamera::Show(Camera& camera)
{
    if (&camera != lens.Get()) return;
    for (; !found.empty(); found.pop_back())
        if (found.back().thing) found.back().thing->hidden = found.back().hidden;
}

}
