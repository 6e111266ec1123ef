#pragma once

#include "engine/animation/rig.h"

namespace Engine::Animation {

/// How far trunk and thighs reach round their bones, clothes included, so that hands stay outside of every body.
class Girth {
public:
    Girth(const Render::ModelFile& file, const Rig& rig);

    /// Has a worker measure the model, whose file somebody may hold. True as soon as Load has nothing left to wait for.
    static bool Prepare(const std::string& model, const Asset<Render::ModelFile>& file);

    /// Moves a point of this side's hand out of the body, when the bones stand like this in the figure's space.
    Vec3 Outside(Side side, Vec3 point, const std::vector<Place>& bones) const;

private:
    static constexpr int Rings = 5, Sectors = 16;
    struct Segment {
        int bone;
        float low, high;    // along the bone's y
        float widest = 0;
        std::array<std::array<float, Sectors>, Rings> reach{};
        float Reach(Vec3 place) const;
        void Soften();
    };
    std::vector<Segment> segments;
};

}

/// Load<Girth>("models/people/dadi")
template<> struct Engine::AssetFile<Engine::Animation::Girth> {
    static constexpr const char* Ending = ".glb";
    static Animation::Girth Read(const std::string& text, const std::string& path);
};
