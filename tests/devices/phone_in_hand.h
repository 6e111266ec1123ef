#pragma once

#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "game/character/third_person_motor.h"
#include "game/devices/digital_life.h"
#include "game/devices/shell/device_shell.h"
#include "game/town/errands.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/temp_folder.h"
#include "tests/ui/fixture/screen_world.h"

/// Who drives what a test gives him.
struct Wheel final : Engine::Component, KelboGame::Town::Errands {
    Engine::Ref<KelboGame::Vehicles::CityVehicle> car;
    KelboGame::Vehicles::CityVehicle* DrivingVehicle() const override { return car.Get(); }
    void ClearRoadsideSuggestion() override {}
};

/// Tavren with his phone.
class PhoneInHand : public testing::Test {
protected:
    PhoneInHand()
    {
        Engine::Physics::Space::Of(world);
        Engine::Platform::Device::Of(world).dataFolder = folder / "";
        world.Use<Engine::Preferences>(folder / "preferences");
        life.player = man.Add<KelboGame::Character::ThirdPersonMotor>();
        life.phone = man.Add<KelboGame::Character::PhonePerformance>();
        life.art = man.Add<KelboGame::DeviceArt>();
        world.Next();
    }

    void Open(const char* app = "Home")
    {
        life.TogglePhone();
        life.State().OpenApp(app, true);
        world.Next(20);
    }
    void Run(double seconds) { world.Next(int(seconds / TestWorld::Frame + 0.5)); }
    /// Places on the phone in its own units, from the upper left corner of its display.
    Engine::Vec2 On(float x, float y)
    {
        const Engine::Area phone = life.Shell().PhoneScreenBounds();
        const float unit = phone.Size().x / 332;
        return {phone.low.x + (9 + x) * unit, phone.high.y - (10 + y) * unit};
    }
    void Drag(Engine::Vec2 from, Engine::Vec2 to)
    {
        world.Press(from);
        world.Move(to);
    }

    const TempFolder folder;
    ScreenWorld world;
    Engine::Object& man = world.Create("Tavren");
    Wheel& wheel = world.Add<Wheel>();
    KelboGame::Devices::DigitalLife& life = world.Add<KelboGame::Devices::DigitalLife>();
};
