#include "tools/walkable/bake.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"

#include <filesystem>
#include <iostream>

/// walkable SCENE OUTPUT [CONTENT]: bakes where people can walk in a scene.
int main(int count, char** arguments)
{
    using namespace Engine;
    if (count < 3) {
        std::cerr << "walkable SCENE OUTPUT [CONTENT]\n"
                     "bakes where people can walk, for example:\n"
                     "    walkable HouseRefinementV9 content/navigation/house.walkable\n";
        return 2;
    }
    Assets::folder = count > 3 ? arguments[3] : "content";
    const auto files = std::make_shared<SceneFiles>(Assets::folder);
    files->onlyKnown = true;
    World world(files);
    Physics::Space::Of(world);
    const SceneTask scene = world.scenes.Open(arguments[1]);
    world.Step(0);
    if (!scene.Opened()) return 1;    // the log says why
    try {
        const Navigation::Walkable walkable = Navigation::Bake(world);
        const std::filesystem::path file = arguments[2];
        if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
        Files::Replace(file, walkable.Text());
        std::cout << file.string() << ": " << walkable.mesh.size() / 1024 << " KB, " << walkable.regions.size()
                  << " regions\n";
    } catch (const std::exception& e) {
        std::cerr << arguments[1] << ": " << e.what() << "\n";
        return 1;
    }
}
