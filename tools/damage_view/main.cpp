#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/made_model.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "engine/ui/screens.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

using namespace Engine;
using namespace Engine::Render;
using namespace KelboGame::Vehicles;

namespace {

constexpr const char* Help =
    R"(Drives vehicles into a wall, side by side, and takes pictures of what is left from all sides.
    damage-view FOLDER HOUR VEHICLE SIDE SPEED...
SIDE is the direction in which it slides there, in degrees: 0 nose first, 90 right side first, 180 backwards.
Speeds are in m/s.
)";

constexpr int Width = 960, Height = 540;
constexpr float Step = 1 / 30.f, Apart = 3.4f;

struct Side {
    const char* name;
    float yaw, rise, away;
};
constexpr Side Sides[] = {{"front", 0, 0.8f, 4.2f},        {"front-left", -40, 1.2f, 4.2f}, {"left", -90, 1, 4.4f},
                          {"rear-left", -145, 1.3f, 4.4f}, {"rear-right", 145, 1.3f, 4.4f}, {"right", 90, 1, 4.4f},
                          {"front-right", 40, 1.5f, 4},    {"above", 15, 2.6f, 2.2f},       {"glass", 12, 1.5f, 2.2f}};

class Yard {
public:
    Yard(std::string folder, float hour) : folder(std::move(folder))
    {
        Ui::Screens::Of(world).Resize({Width, Height});
        auto& light = world.Create("Light").Add<Daylight>();
        light.hours = Load<Hours>("settings/hours");
        light.hour = hour;
        Block("Asphalt", {0, -0.5f, 0}, {200, 1, 200}, {0.5f, 0.49f, 0.47f, 1});
        camera.fieldOfView = 42;
        std::filesystem::create_directories(this->folder);
    }

    Object& Block(const char* name, Vec3 middle, Vec3 size, Colour paint)
    {
        Object& block = world.Create(name);
        block.SetPosition(middle);
        block.Add<Physics::Collider>().SetBox(size);
        auto& shown = world.Create("Look", &block).Add<MadeModel>();
        shown.mesh = MakeBox();
        shown.values.Set("_BaseColor", paint);
        shown.object.SetLocalScale(size);
        return block;
    }

    void Run(float seconds)
    {
        for (float t = 0; t < seconds; t += Step) world.Step(Step);
    }

    void Take(const std::string& name, Vec3 at, Vec3 from)
    {
        camera.object.SetPlace({from, Look(at - from)});
        for (int i = 0; i < 4; i++) world.Step(Step), Picture::Of(world).Read();    // workers bring what shows
        SavePicture(folder + "/" + name + ".jpg", Width, Height, Picture::Of(world).Read());
    }

    World world{std::make_shared<SceneFiles>()};

private:
    const std::string folder;
    Camera& camera = world.Create("Viewer").Add<Camera>();
};

void Tell(const CityVehicle& car, float speed)
{
    const auto& damage = *car.object.Get<VehicleDamage>();
    std::printf("%4.1f m/s: condition %.3f, dents %d, missing %d\n", speed, car.condition, damage.DentCount(),
                damage.MissingParts());
    CityVehicleState state;
    damage.SaveTo(state);
    for (const VehicleDent& dent : state.dents)
        std::printf("    dent at %.2f %.2f %.2f towards %.2f %.2f %.2f\n", dent.point.x, dent.point.y, dent.point.z,
                    dent.direction.x, dent.direction.y, dent.direction.z);
    for (const VehicleImpactPart& part : damage.impactParts)
        if (part.damage > 0)
            std::printf("    %-20s %.3f%s%s\n", part.id.c_str(), part.damage, part.detached ? " gone" : "",
                        part.loosePanel ? (" open " + std::to_string(part.loosePanel->Angle())).c_str() : "");
}

}

int main(int count, char** words)
{
    if (count < 6) return std::fputs(Help, stderr), 1;
    Yard yard(words[1], std::strtof(words[2], nullptr));
    if (!Picture::Of(yard.world).OpenHidden(Width, Height)) return std::fputs("there is no display\n", stderr), 1;
    const float side = std::strtof(words[4], nullptr);
    std::vector<CityVehicle*> cars;
    for (int i = 5; i < count; i++) {
        const float x = Apart * (float(i - 5) - float(count - 6) / 2) * (side == 90 || side == -90 ? 1.6f : 1);
        cars.push_back(&Make(yard.world, words[3], {{x, 0.02f, 0}, Turn(-side, Up)}));
    }
    yard.Run(1);
    Object& wall =
        yard.Block("Wall", {0, 1.5f, side == 90 || side == -90 ? 1.9f : 3.2f}, {40, 3, 1}, {0.7f, 0.66f, 0.6f, 1});
    for (std::size_t i = 0; i < cars.size(); i++)
        cars[i]->object.Get<Physics::Body>()->SetVelocity(Forward * std::strtof(words[5 + i], nullptr));
    yard.Run(0.4f);
    Vec3 middle;
    for (const CityVehicle* car : cars) middle += car->object.Position() / float(cars.size());
    yard.Take("crash", middle + Up * 0.6f, middle + Vec3{-6, 2.5f, -5});
    Destroy(wall);
    yard.Run(2);
    for (std::size_t i = 0; i < cars.size(); i++) Tell(*cars[i], std::strtof(words[5 + i], nullptr));

    for (const Side& from : Sides) {
        const CityVehicle& first = *cars.back();
        const Vec3 at = (cars.size() > 1 ? middle : first.object.Position()) + Up * 0.55f;
        const float farther = cars.size() > 1 ? 2.3f : 1;
        const Vec3 way = (cars.size() > 1 ? Quat{} : first.object.Rotation()) * Turn(from.yaw, Up) * Forward;
        yard.Take(from.name, at, at + way * from.away * farther + Up * (from.rise * farther - 0.5f));
    }
}
