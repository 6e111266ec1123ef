#include "engine/data/scene_file.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/made_model.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "engine/ui/screens.h"
#include "game/character/player_controls.h"
#include "game/vehicles/bodywork/vehicle_fuel_port.h"
#include "game/vehicles/bodywork/vehicle_roof.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_lift.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

using namespace Engine;
using namespace Engine::Render;
using namespace KelboGame::Vehicles;

namespace {

constexpr const char* Help = R"(Pictures of what opens on a vehicle, from shut to open.
    bodywork-view FOLDER HOUR filler|roof|lift VEHICLE...
)";

constexpr int Width = 640, Height = 480;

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

class Studio {
public:
    Studio(const std::string& folder, float hour) : folder(folder)
    {
        Ui::Screens::Of(world).Resize({Width, Height});
        auto& light = world.Create("Light").Add<Daylight>();
        light.hours = Load<Hours>("settings/hours");
        light.hour = hour;
        Floor(world);
        camera.fieldOfView = 40;
        std::filesystem::create_directories(folder);
    }
    bool Open() { return Picture::Of(world).OpenHidden(Width, Height); }

    void Take(const std::string& name)
    {
        SavePicture(folder + "/" + name + ".jpg", Width, Height, Picture::Of(world).Read());
    }
    void Run(float seconds)    // and pictures of its end, in which models arrive
    {
        constexpr float Seen = 0.1f;
        for (float t = 0; t < seconds; t += Step) {
            world.Step(Step);
            if (t > seconds - Seen) Picture::Of(world).Read();
        }
    }
    void Look(Vec3 at, Vec3 from) { camera.object.SetPlace({from, Engine::Look(at - from)}); }

    World world{std::make_shared<SceneFiles>()};

private:
    static constexpr float Step = 1 / 30.f;
    const std::string folder;
    Camera& camera = world.Create("Viewer").Add<Camera>();
};

void ShowFiller(Studio& studio, CityVehicle& car, const std::string& name)
{
    auto& port = *car.object.Get<VehicleFuelPort>();
    constexpr float Open[] = {0, 0.5f, 1, 1, 1}, Removed[] = {0, 0, 0, 0.5f, 1};
    for (int step = 0; step < 5; step++) {
        port.SetPose(Open[step], Removed[step]);
        studio.Look(port.Port(),
                    port.Port() + port.Outward() * 0.9f + Up * 0.25f - car.object.Rotation() * Forward * 0.35f);
        studio.Run(0.1f);
        studio.Take(name + "-" + std::to_string(step));
    }
}

void ShowRoof(Studio& studio, CityVehicle& car, const std::string& name)
{
    auto* roof = car.object.Get<IVehicleRoof>();
    if (!roof) return;
    roof->Restore(false);
    car.driver = studio.world.Create("Driver").Add<KelboGame::Character::PlayerControls>();
    studio.Look(car.object.Position() + Up * 0.9f, car.object.Position() + Vec3{3.4f, 3.4f, -2.9f});
    roof->Toggle();
    for (int step = 0; step <= 11; step++) {
        studio.Take(name + "-" + std::to_string(10 + step));
        studio.Run(roof->duration / 11);
    }
}

void ShowLift(Studio& studio, CityVehicle& car, const std::string& name)
{
    auto* lift = car.object.Get<VehicleLift>();
    if (!lift) return;
    car.driver = studio.world.Create("Driver").Add<KelboGame::Character::PlayerControls>();
    studio.Look(Up * 1.6f, {4.5f, 1.7f, -7});
    lift->TryLift();
    for (int step = 0; step < 8; step++) {
        studio.Run(0.4f);
        studio.Take(name + "-" + std::to_string(step));
        car.driver->TouchMove = {step > 1 && step < 5 ? 1.f : 0.f, 0};
    }
}

}

int main(int count, char** words)
{
    const std::string what = count > 3 ? words[3] : "";
    if (count < 5 || (what != "filler" && what != "roof" && what != "lift")) return std::fputs(Help, stderr), 2;
    Studio studio(words[1], float(std::atof(words[2])));
    if (!studio.Open()) return 1;
    for (int i = 4; i < count; i++) {
        CityVehicle& car = Make(studio.world, words[i], {});
        studio.Look(Up, {3, 1.5f, 3});
        for (int i = 0; i < 20; i++) studio.Run(0.1f);
        (what == "roof" ? ShowRoof : what == "lift" ? ShowLift : ShowFiller)(studio, car, words[i]);
        Destroy(car.object);
        studio.Run(0.1f);
    }
}
