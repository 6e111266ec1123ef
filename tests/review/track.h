#pragma once

#include "engine/core/job.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/platform/device.h"
#include "engine/ui/screens.h"
#include "game/review/fleet_driving_validation.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

/// A review scene of the game, without a picture.
struct ReviewScene : TestWorld {
    const TempFolder folder;

    explicit ReviewScene(const char* name, bool phone = false) : TestWorld(Source())
    {
        Engine::Platform::Device::given.dataFolder = folder / "";
        Engine::Platform::Device::given.phone = phone;
        Engine::Jobs::atOnce = true;
        Use<Engine::Preferences>(folder / "store");
        Engine::Ui::Screens::Of(*this).Resize({1024, 600});
        const Engine::SceneTask task = scenes.Open(name);
        while (!task.Done()) Step(Frame);
        Run(0.1);
    }
    ~ReviewScene()
    {
        Engine::Platform::Device::given = {};
        Engine::Jobs::atOnce = false;
    }

private:
    static std::shared_ptr<const Engine::SceneSource> Source()
    {
        return std::make_shared<Engine::SceneFiles>(MADE);
    }
};

struct Track : ReviewScene {
    explicit Track(bool phone = false) : ReviewScene("FleetReview", phone) {}

    KelboGame::Review::FleetDrivingReview& review = *First<KelboGame::Review::FleetDrivingReview>();
    KelboGame::Review::FleetDrivingValidation& runs = *First<KelboGame::Review::FleetDrivingValidation>();

    void Select(const char* car) { review.Select(int(std::ranges::find(review.cars, car) - review.cars.begin())); }
    Engine::Vec3 At() const { return review.Car->object.Position(); }
};
