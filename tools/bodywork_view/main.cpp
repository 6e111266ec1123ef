#include "engine/data/scene_file.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/made_model.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "engine/ui/screens.h"
#include "game/vehicles/bodywork/vehicle_fuel_port.h"
#include "game/vehicles/city_vehicle.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

using namespace Engine;
using namespace Engine::Render;
using namespace KelboGame::Vehicles;

namespace {

constexpr const char* Help = R"(Pictures of what opens on a vehicle, from shut to open.
    bodywork-view FOLDER HOUR filler VEHICLE...
)";

constexpr int Width = 960, Height = 720;

void Floor(World& world)
{
    Object& floor = world.Create("Concrete floor");
    floor.SetPosition({0, -0.5f, 0});
    floor.Add<Physics::Collider>().SetBox({200, 1, 200});
    auto& shown = world.Create("Ground").Add<MadeModel>();
    shown.mesh = MakeBox();
    shown.values.Set("_BaseColor", Colour{0.55f, 0.54f, 0.5f, 1});
    shown.object.SetPosition({0, -0.05f, 0});
    shown.object.SetLocalScale({60, 0.1f, 60});
}

}

int main(int count, char** words)
{
    if (count < 5) return std::fputs(Help, stderr), 2;
    World world(std::make_shared<SceneFiles>());
    Ui::Screens::Of(world).Resize({Width, Height});
    auto& picture = Picture::Of(world);
    if (!picture.OpenHidden(Width, Height)) return 1;
    auto& light = world.Create("Light").Add<Daylight>();
    light.hours = Load<Hours>("settings/hours");
    light.hour = float(std::atof(words[2]));
    Floor(world);
    auto& camera = world.Create("Viewer").Add<Camera>();
    camera.fieldOfView = 40;
    std::filesystem::create_directories(words[1]);
    picture.draws = false;
    const auto look = [&](Vec3 at, Vec3 from) { camera.object.SetPlace({from, Look(at - from)}); };
    for (int i = 4; i < count; i++) {
        CityVehicle& car = Make(world, words[i], {});
        auto& port = *car.object.Get<VehicleFuelPort>();
        for (int step = 0; step < 6; step++) {
            constexpr float Open[] = {0, 0, 0.5f, 1, 1, 1}, Removed[] = {0, 0, 0, 0, 0.5f, 1};
            port.SetPose(Open[step], Removed[step]);
            for (int frame = 0; frame < (step ? 3 : 90); frame++) {
                const Vec3 out = port.Outward();
                if (step)
                    look(port.Port(), port.Port() + out * 0.9f + Up * 0.25f - car.object.Rotation() * Forward * 0.35f);
                else look(port.Port(), port.Port() + out * 3 + Up * 0.6f);
                world.Step(1 / 60.f);
                picture.Read();
            }
            SavePicture(std::string(words[1]) + "/" + words[i] + "-" + std::to_string(step) + ".jpg", Width, Height,
                        picture.Read());
        }
        Destroy(car.object);
        world.Step(1 / 60.f);
    }
}
