#include "tools/walkable/bake.h"

#include "engine/core/component.h"
#include "engine/data/scene_file.h"
#include "engine/navigation/navigation.h"

#include <filesystem>
#include <iostream>

/// Bakes the meshes that the Ground components of a scene name. The scene is read, but never played.
int main(int count, char** arguments)
{
    using namespace Engine;
    if (count < 2) {
        std::cerr << "walkable SCENE [CONTENT]: bakes where people can walk, as in `walkable HouseRefinementV9`\n";
        return 2;
    }
    if (count > 2) Assets::folder = arguments[2];
    const auto files = std::make_shared<SceneFiles>(Assets::folder);
    files->onlyKnown = true;
    try {
        World world(files);
        const Scene& scene = world.scenes.Template(arguments[1]).InScene();
        int meshes = 0;
        for (const auto& root : scene.Roots())
            for (const Navigation::Ground* ground : root->AllBelow<Navigation::Ground>(true)) {
                const Box part{ground->object.Position(), ground->size * 0.5f};
                const Navigation::Walkable walkable = Navigation::Bake(scene, part);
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
