#pragma once

#include "engine/data/asset.h"
#include "engine/render/made_model.h"

namespace KelboGame::Review {

/// Which triangles leave the shells of a car, because its crash panels have them: whole numbers of four bytes, the lowest
/// one first. For each shell the count of its records, then each: part, triangles that it has, how many go, and their
/// numbers in rising order; where none go stands one -1.
struct ShellCuts {
    std::string numbers;
};

/// Shows shells without those triangles. The trimmed copies live as long as this does.
class FleetCrashShell final : public Engine::Component {
public:
    // set in the scene
    std::vector<Engine::Ref<Engine::Render::MadeModel>> shells;    // in the order of the cuts
    Engine::Asset<ShellCuts> cuts;

    static constexpr int Order = -250;    // before all that looks at their meshes
    void Created() override;
    void Destroyed() override;

private:
    std::vector<Engine::Render::MeshRef> kept;

public:
    FIELDS(FleetCrashShell, shells, cuts)
};

}

template<> struct Engine::AssetFile<KelboGame::Review::ShellCuts> {
    static constexpr const char* Ending = ".bytes";
    static KelboGame::Review::ShellCuts Read(const std::string& text, const std::string&) { return {text}; }
};
