#include "game/street/traffic/traffic_occupant.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Street {

using namespace Engine;

COMPONENT(TrafficOccupant)

namespace {

constexpr float Posed = 70, FineHands = 12;    // metres from the nearest camera

}

void TrafficOccupant::Created()
{
    figure = object.Get<Animation::Figure>(), skin = object.Get<Render::Skin>();
    pose = object.Get<Vehicles::VehicleOccupantPose>();
    skin->levels = {0.38f, 0.127f, 0.05f}, skin->finest = seenTo < INFINITY ? 1 : 0;    // behind panes nobody sees more
    skin->values.Set("_BaseMap_ST", Colour{1, 1, float(look % looks) / float(looks), 0});
}

void TrafficOccupant::Enabled()
{
    if (!cabin) return SetEnabled(false);
    pose->Seated() ? pose->ResumeSeat() : void(pose->Enter(*cabin, driver, seat.Get()));
    figure->always = false;
}

Object* TrafficOccupant::VoiceHead() const
{
    Object* head = figure->Bone(Animation::Role::Head);
    return head ? head : &object;
}

void TrafficOccupant::SeenFrom(float metres)
{
    skin->hidden = metres > seenTo;
    figure->SetEnabled(metres < std::min(Posed, seenTo));
    pose->FinePoseEnabled = metres < FineHands;
}

}
