#pragma once

#include "engine/animation/rig.h"
#include "engine/data/asset.h"
#include "engine/data/spare.h"

#include <span>

namespace Engine::Animation {

/// What clips say about a body: a turn for every bone, and where the hips are as a share of their height when standing.
/// A sum of weighted stances is a blend; Settle makes it whole again.
struct Stance {
    Vec3 hips;
    std::vector<Quat> turns;

    void Clear(std::size_t bones);
    void Add(const Stance& other, float weight);
    void Add(std::span<const Quat> other, float weight);
    void Settle();
};

/// A motion in place: the game moves the body.
struct Clip {
    std::string name;
    float length = 0;    // seconds
    bool loops = false;
    float pace = 0;    // metres a second that its steps cover, for a body of size 1

    void AddTo(Stance& sum, double share, float weight) const;    // share: of the length, counts on past 1

    // as many frames after the first one as there are steps in it
    std::size_t bones = 0;
    int steps = 1;
    std::span<const Quat> turns;    // frame after frame, every bone
    std::span<const Vec3> hips;
};

/// The clips of one file: Load<Clips>("motions/people").
struct Clips {
    std::vector<std::string> bones;    // who plays them has the same
    std::vector<Clip> all;
    Spare frames;    // of all of them

    const Clip* Find(std::string_view name) const;
};

}

template<> struct Engine::AssetFile<Engine::Animation::Clips> {
    static constexpr const char* Ending = ".glb";
    static Animation::Clips Read(const std::string&, const std::string& path);
};
