#pragma once

#include "engine/core/job.h"
#include "engine/data/asset.h"

#include <span>

namespace Engine::Audio {

/// A recording: Load<Audio::Clip>("sounds/Dog/bark-1"). Length and rate are known before its samples are there; those
/// come when somebody wants to hear it, and go with Unload. All who hold the clip share them.
class Clip {
public:
    enum class State { Unloaded, Loading, Loaded, Failed };

    /// Made by the game: samples from -1 to 1, those of one moment side by side.
    Clip(const std::string& name, int rate, int channels, std::span<const float> samples);
    static Clip Open(const std::string& file);    // fails when it is first used, if it is no recording

    int Rate() const;                                               // samples a second
    int Channels() const;                                           // 1 or 2
    std::int64_t Samples() const;                                   // of each channel
    double Length() const { return double(Samples()) / Rate(); }    // seconds

    State Now() const;
    void Load() const;    // in the background
    void Unload() const;

    /// For the mixer, 16 bits a sample; none until it is loaded.
    using Data = std::shared_ptr<const std::vector<std::int16_t>>;
    Data Loaded() const;
    float Level() const;    // how loud it is on the whole, 0 to 1; 0 until it is loaded

private:
    struct Parts;
    explicit Clip(std::shared_ptr<Parts> parts) : parts(std::move(parts)) {}

    std::shared_ptr<Parts> parts;
};

}

template<> struct Engine::AssetFile<Engine::Audio::Clip> {
    static constexpr const char* Ending = ".ogg";
    static Audio::Clip Open(const std::string& file) { return Audio::Clip::Open(file); }
};
