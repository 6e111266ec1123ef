#pragma once

#include "engine/animation/figures.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "engine/ui/screens.h"
#include "game/character/third_person_motor.h"
#include "game/devices/creator/drone_flight.h"
#include "game/devices/creator/tripod_camera_experiment.h"
#include "game/devices/creator/vlog_camera.h"
#include "game/devices/digital_life.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

/// Outlives the world, which saves when it ends.
struct SavesHere {
    const TempFolder folder;
};

/// Tavren with his phone, at the origin of a wide floor. He looks north.
class FilmSet : public SavesHere, public TestWorld {
public:
    FilmSet() : TestWorld(std::make_shared<Engine::SceneFiles>(MADE))
    {
        Engine::Ui::Screens::Of(*this).Resize({1280, 720});
        Engine::Animation::Figures::Of(*this);
        Engine::Platform::Device::Of(*this).dataFolder = folder / "";
        Use<Engine::Preferences>(folder / "preferences");
        Box({0, -0.5f, 0}, {60, 1, 60});
        man.Get<Engine::Physics::Walker>()->SetCapsule(0.28f, 1.75f, {0, 0.875f, 0});
        figure.model = "models/people/tavren_himalayan-tee";
        figure.motions = "motions/person";
        figure.always = true;
        phone.phone = Create("Phone", &model);
        camera.performance = phone;
        life.player = motor, life.phone = phone;
        life.art = man.Add<KelboGame::DeviceArt>();
        tripod.life = life;
        tripod.tripodPrefab = "Props/tripod";
        drone.life = life;
        drone.model = "Props/drone";
        model.SetActive(true);
        motor.animator = figure;
        camera.Message.Add<&Heard::Hear>(heard);
        Run(0.3);
    }

    Engine::Physics::Collider& Box(Engine::Vec3 centre, Engine::Vec3 size, float pitch = 0)
    {
        Engine::Object& box = Create("Box");
        box.SetPlace({centre, Engine::Turn(pitch, Engine::Right)});
        auto& collider = box.Add<Engine::Physics::Collider>();
        collider.SetBox(size);
        return collider;
    }
    void OpenCamera()
    {
        life.OpenCamera();
        Run(0.4);
    }

    struct Heard : Engine::Component {
        void Hear(const std::string& text) { texts.push_back(text); }
        std::vector<std::string> texts;
        FIELDS(Heard)
    };

    Engine::Object& man = Create("Tavren");
    KelboGame::Character::ThirdPersonMotor& motor = man.Add<KelboGame::Character::ThirdPersonMotor>();
    Engine::Object& model = Model();
    Engine::Animation::Figure& figure = model.Add<Engine::Animation::Figure>();
    KelboGame::Character::PhonePerformance& phone = model.Add<KelboGame::Character::PhonePerformance>();
    KelboGame::Devices::VlogCamera& camera = model.Add<KelboGame::Devices::VlogCamera>();
    KelboGame::Devices::DigitalLife& life = Add<KelboGame::Devices::DigitalLife>();
    KelboGame::Devices::TripodCameraExperiment& tripod = Add<KelboGame::Devices::TripodCameraExperiment>();
    KelboGame::Devices::DroneFlight& drone = Add<KelboGame::Devices::DroneFlight>();
    Heard& heard = Add<Heard>();

private:
    Engine::Object& Model()
    {
        Engine::Object& made = Create("Model", &man);
        made.SetActive(false);    // until it knows what it is
        return made;
    }
};
