#pragma once

#include "engine/animation/figures.h"
#include "engine/core/job.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"

#include <filesystem>

/// The house with a new family that nobody draws, as fast as it goes.
class UnseenHouse final : public Engine::World {
public:
    explicit UnseenHouse(const char* tool) : World(Files(tool))
    {
        Engine::Physics::Space::Of(*this);
        Engine::Animation::Figures::Of(*this);
        const Engine::SceneTask scene = scenes.Open("HouseRefinementV9");
        while (!scene.Done()) Step(0);
    }

private:
    static std::shared_ptr<Engine::SceneFiles> Files(const char* tool)
    {
        const auto saves = std::filesystem::temp_directory_path() / tool;
        std::filesystem::remove_all(saves);
        Engine::Platform::Device::given.dataFolder = saves;
        Engine::Jobs::atOnce = true;    // or the same dice would give another day
        auto files = std::make_shared<Engine::SceneFiles>();
        files->onlyKnown = true;
        return files;
    }
};
