#include "tools/walkable/bake.h"

#include "engine/core/component.h"
#include "engine/data/scene_file.h"
#include "engine/navigation/navigation.h"

#include <filesystem>
#include <iostream>

/// Bakes the meshes that the Ground components of the first scene name. Scenes are read, but never played.
int main(int count, char** arguments)
{
    using namespace Engine;
    if (count < 2) {
        std::cerr
            << "walkable SCENE [SCENES...]: bakes where people can walk in a scene while others are open beside it\n";
        return 2;
    }
    const auto files = std::make_shared<SceneFiles>();
    files->onlyKnown = true;
    try {
        World world(files);
        std::vector<const Scene*> scenes;
        for (int i = 1; i < count; i++) scenes.push_back(&world.scenes.Template(arguments[i]).InScene());
        int meshes = 0;
        for (const auto& root : scenes.front()->Roots())
            for (const Navigation::Ground* ground : root->AllBelow<Navigation::Ground>(true)) {
                const Navigation::Walkable walkable = Navigation::Bake(scenes, *ground);
                const std::filesystem::path file = Assets::folder + "/" + ground->mesh + ".walkable";
                std::filesystem::create_directories(file.parent_path());
                Files::Replace(file, walkable.Text());
                std::filesystem::permissions(file, std::filesystem::perms(0644));
                std::cout << file.string() << ": " << walkable.mesh.size() / 1024 << " KB\n";
                meshes++;
            }
        if (!meshes) throw BadData("no Ground component tells what to bake");
    } catch (const std::exception& e) {
        std::cerr << arguments[1] << ": " << e.what() << "\n";
        return 1;
    }
}
