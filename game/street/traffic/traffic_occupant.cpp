#include "game/street/traffic/traffic_occupant.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Street {

using namespace Engine;

COMPONENT(TrafficOccupant)

namespace {

constexpr float Posed = 70, Helmeted = 45, FineHands = 12;    // metres from the nearest camera
constexpr float OverHair = 1.07f;                             // of the helmet's size
constexpr Vec3 HelmetOnHead{0, 0.1f, 0.015f};                 // from the joint of the head

}

void TrafficOccupant::Created()
{
    figure = object.Get<Animation::Figure>(), skin = object.Get<Render::Skin>();
    pose = object.Get<Vehicles::VehicleOccupantPose>();
    skin->levels = {0.38f, 0.127f, 0.05f}, skin->finest = seenTo < INFINITY ? 1 : 0;    // behind panes nobody sees more
    skin->values.Set("_BaseMap_ST", Colour{1, 1, float(look % looks) / float(looks), 0});
    if (!helmet) return;
    helmet->object.SetParent(VoiceHead(), false);
    helmet->object.SetLocalPlace({HelmetOnHead, {}});
    helmet->object.SetLocalScale(One * OverHair);
}

/// Before he comes into play, so that nobody waits for its files then.
void TrafficOccupant::WearHelmet()
{
    static constexpr Colour paints[] = {{1, 1, 1}, {0.25f, 0.28f, 0.34f}, {1, 0.8f, 0.55f}};
    helmet = world.Create("Helmet", &object).Add<Render::Model>();
    helmet->model = "models/props/helmet";
    helmet->values.Set("_BaseColor", paints[std::size_t(look) % std::size(paints)]);
}

void TrafficOccupant::Enabled()
{
    if (!cabin) return SetEnabled(false);
    pose->lookPhase = posePhase;
    pose->Seated() ? pose->ResumeSeat() : void(pose->Enter(*cabin, driver, seat.Get()));
    figure->always = false;
}

Object* TrafficOccupant::VoiceHead() const
{
    Object* head = figure->Bone(Animation::Role::Head);
    return head ? head : &object;
}

void TrafficOccupant::SeenFrom(float metres, bool unseen)
{
    if (Fallen()) return;
    skin->hidden = metres > seenTo;
    if (helmet) helmet->hidden = metres > Helmeted;
    figure->SetEnabled(!unseen && metres < std::min(Posed, seenTo));
    pose->SetEnabled(!unseen);
    pose->FinePoseEnabled = metres < FineHands;
}

bool TrafficOccupant::Fall(Vec3 velocity)
{
    Vehicles::CityVehicle* vehicle = cabin ? cabin->Vehicle() : nullptr;
    if (!Ready() || !vehicle || !vehicle->TwoWheeled()) return false;
    fall = object.Add<Vehicles::TrafficRiderFall>();
    fall->vehicle = vehicle;
    if (!fall->Begin(velocity)) return false;
    pose->SetEnabled(false);    // it would put him back on his seat
    return true;
}

void TrafficOccupant::HoldFall(bool on)
{
    if (fall) fall->Hold(on);
}

void TrafficOccupant::ResetForTraffic()
{
    if (!Fallen()) return;
    fall->Restore();
    pose->SetEnabled(true);
    pose->ResumeSeat();
    figure->always = false;
}

}
