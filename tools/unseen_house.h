#pragma once

#include "engine/animation/figures.h"
#include "engine/core/job.h"
#include "engine/data/dates.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "tests/temp_folder.h"

/// The house with a new family that nobody draws, as fast as it goes.
class UnseenHouse final : public Engine::World {
public:
    explicit UnseenHouse(double hour = 12) : World(Files())
    {
        static std::int64_t opens;    // at the machine's hour the family would be elsewhere each time
        opens = Engine::Dates::AtHour(Engine::Dates::TestDay, hour);
        Engine::Dates::machine = [] { return opens; };
        Engine::Physics::Space::Of(*this);
        Engine::Animation::Figures::Of(*this);
        const Engine::SceneTask scene = scenes.Open("HouseRefinementV9");
        while (!scene.Done()) Step(0);
    }

private:
    static std::shared_ptr<Engine::SceneFiles> Files()
    {
        static const TempFolder saves;
        Engine::Platform::Device::given.dataFolder = saves / "";
        Engine::Jobs::atOnce = true;    // or the same dice would give another day
        auto files = std::make_shared<Engine::SceneFiles>();
        files->onlyKnown = true;
        return files;
    }
};
