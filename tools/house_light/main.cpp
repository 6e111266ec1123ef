#include "tools/house_light/halls.h"
#include "tools/house_light/probes.h"

#include <chrono>
#include <cstdio>
#include <filesystem>

/// Bakes the light of the house: a map for each model that has places on one.
int main(int count, char** arguments)
{
    using namespace HouseLight;
    const auto begun = std::chrono::steady_clock::now();
    const auto tell = [&](const std::string& what) {
        std::printf("%5.1f s  %s\n", std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count(),
                    what.c_str());
        std::fflush(stdout);
    };
    Baking::Effort effort;
    std::vector<std::string> halls(arguments + 1, arguments + count);
    if (std::erase(halls, "--quick")) effort = {5, 8, 24, 2, 1};
    if (std::ranges::any_of(halls, [](const std::string& hall) { return !hall.starts_with("hall-"); })) {
        std::fprintf(stderr, "house-light [--quick] [HALL ...]: bakes the light of the house, or of halls such as "
                             "hall-dunmerra, into content; quickly with some grain\n");
        return 2;
    }
    const std::vector<std::string> names{"structure",     "furnish-basement", "furnish-ground",
                                         "furnish-first", "furnish-top",      "yard"};
    const std::vector<int> sizes{2048, 1024, 1024, 1024, 1024, 1024};
    try {
        if (!halls.empty()) effort.lamps *= 2;    // high up they shade wide ceilings
        for (const std::string& hall : halls) BakeHall(hall, effort), tell(hall);
        if (!halls.empty()) return 0;
        House house(names, sizes, {"house/front-plot", "town/ground", "town/town-far"});
        tell(std::to_string(house.surfaces.size()) + " surfaces, " + std::to_string(house.lamps.size()) + " lamps");
        std::vector<LightMap> maps;
        for (const int size : sizes) maps.emplace_back(size);
        ForEach(int(maps.size()), [&](int i) { maps[std::size_t(i)].Lay(house, i); });
        tell("maps are laid out");
        Baking baking(house, maps, effort);
        baking.Run();
        tell("baked");
        const std::string folder = Assets::folder + "/models/house/light/";
        std::filesystem::create_directories(folder);
        const std::vector<Ground> around{{{-2.2f, 0.05f, -13.5f}, {16.2f, 0.05f, 27}},    // yard, balcony, terrace
                                         {{0, 4, -3.2f}, {14, 4, 24}},
                                         {{0, 7.5f, -3.2f}, {14, 7.5f, 24}}};
        Files::Replace(folder + "probes.json", Probes(house, baking, names, around));
        for (std::size_t i = 0; i < names.size(); i++) {
            baking.Finish(maps[i]);
            maps[i].Write(folder + names[i]);
        }
        tell("written");
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
