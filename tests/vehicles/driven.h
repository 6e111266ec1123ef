#pragma once

#include "engine/data/files.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/test_world.h"

#include <filesystem>

/// One of the game's cars on an endless floor, and thumbs that press what a test says.
class Driven : public TestWorld {
public:
    static constexpr float Step = Engine::Clocks::StepLength;

    explicit Driven(const std::string& id, const char* ground = "Asphalt", Engine::Quat slope = {}, float yaw = 0)
        : TestWorld(std::make_shared<Engine::SceneFiles>(MADE)), car(SetDown(id, ground, slope, yaw)), body(*car.object.Get<Engine::Physics::Body>()),
          profile(*car.profile)
    {
        car.driver = thumbs;
    }

    void Go(Engine::Vec2 move, bool handbrake = false)
    {
        thumbs.TouchMove = move, thumbs.TouchVehicleHandbrake = handbrake;
        World::Step(Step);
    }
    void Go(Engine::Vec2 move, float seconds, bool handbrake = false)
    {
        for (const double end = clock.Now() + seconds - 0.001; clock.Now() < end;) Go(move, handbrake);
    }
    void At(float kph)    // rolling, in the gear for it
    {
        body.SetVelocity(Ahead() * (kph / 3.6f));
        Go({0, Hold(kph)}, 2.f);
        body.SetVelocity(Ahead() * (kph / 3.6f));
    }
    float Hold(float kph) const { return Engine::Hold((kph / 3.6f - Speed()) * 0.5f + 0.1f, 0.03f, 1); }    // the throttle for it

    Engine::Physics::Collider& Solid(Engine::Vec3 middle, Engine::Vec3 size, Engine::Quat turned = {}, const char* name = "Asphalt")
    {
        Engine::Object& box = Create(name);
        box.SetPlace({middle, turned});
        auto& collider = box.Add<Engine::Physics::Collider>();
        collider.SetBox(size);
        return collider;
    }

    Engine::Vec3 At() const { return car.object.Position(); }
    Engine::Vec3 Ahead() const { return car.object.Rotation() * Engine::Forward; }
    float Speed() const { return Dot(body.Velocity(), Ahead()); }    // m/s
    float Kph() const { return Speed() * 3.6f; }
    float Yaw() const { return Engine::Heading(Ahead()); }
    float Lean() const { return std::fabs(EulerOf(car.object.Rotation()).z); }
    float Pitch() const { return std::fabs(EulerOf(car.object.Rotation()).x); }
    float Pull() const { return std::fabs(body.Spin().y) * Length(body.Velocity()) / 9.81f; }    // g
    float Slide() const { return Off(body.Velocity()); }    // degrees between where it looks and where it goes
    float Tail() const { return Off(body.VelocityAt(car.object.ToWorld().Point({0, 0, car.wheels[2]->object.LocalPosition().z}))); }

private:
    KelboGame::Vehicles::CityVehicle& SetDown(const std::string& id, const char* ground, Engine::Quat slope, float yaw)
    {
        Engine::Physics::Space::Of(*this);
        Solid(slope * Engine::Vec3{0, -1, 0}, {8000, 2, 8000}, slope, ground);
        return KelboGame::Vehicles::Make(*this, id, {slope * Engine::Vec3{0, 0.02f, 0}, slope * Engine::Turn(yaw, Engine::Up)});
    }
    float Off(Engine::Vec3 velocity) const { return std::hypot(velocity.x, velocity.z) < 1.5f ? 0 : Engine::Wrap(Engine::Heading(velocity) - Yaw()); }

public:
    KelboGame::Character::PlayerControls& thumbs = Add<KelboGame::Character::PlayerControls>();
    KelboGame::Vehicles::CityVehicle& car;
    Engine::Physics::Body& body;
    const KelboGame::Vehicles::VehicleProfile& profile;
};

/// The largest of what a manoeuvre shows.
struct Worst {
    float slide = 0, lean = 0, pitch = 0;

    void See(const Driven& car)
    {
        slide = std::max(slide, std::fabs(car.Slide()));
        lean = std::max(lean, car.Lean());
        pitch = std::max(pitch, car.Pitch());
    }
};

inline void Within(const std::string& what, float value, float least, float most)
{
    EXPECT_GE(value, least) << what;
    EXPECT_LE(value, most) << what;
}

/// All that one can drive, as the models tell; whoever draws a new one has it tested.
inline std::vector<std::string> Driveable(bool motorcycles)
{
    std::vector<std::string> found;
    for (const auto& record : std::filesystem::directory_iterator(CONTENT "/vehicles")) {
        if (!record.is_regular_file()) continue;
        const std::string id = record.path().stem();
        const auto drawn = Engine::Files::Read(CONTENT "/models/vehicles/" + id + ".json");
        if (drawn && (drawn->find("\"kind\": \"motorcycle\"") != drawn->npos) == motorcycles) found.push_back(id);
    }
    std::ranges::sort(found);
    return found;
}
inline const std::vector<std::string> Cars = Driveable(false), Motorcycles = Driveable(true);

class EachCar : public testing::TestWithParam<std::string> {
protected:
    const std::string id = GetParam();
    const bool quad = id == "tavren-atv";
    const float fast = quad ? 75 : 100;    // km/h
};
inline std::string CarName(const testing::TestParamInfo<std::string>& info)
{
    std::string name = info.param;
    std::erase(name, '-');
    return name;
}
