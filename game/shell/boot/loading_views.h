#pragma once

#include "engine/core/job.h"
#include "engine/maths/plane.h"
#include "engine/render/texture.h"

#include <optional>

namespace KelboGame::Shell {

/// The pictures of the loading screen.
struct LoadingViews {
    static constexpr int Count = 6;
    static constexpr float SlideSeconds = 6, BlendSeconds = 1;    // the blend belongs to the slide before

    static const char* Chapter(int view);
    static Engine::TextureRef Read(int view);    // throws BadData

    /// The part that fills a screen: its upper middle, which slowly grows and drifts to one side. A picture moves for
    /// as long as it is seen: while it comes and while it stays.
    static Engine::Area Crop(const Engine::Texture& picture, Engine::Vec2 screen, int view, float secondsSeen);

    /// Read by a worker while the window opens, so that the game appears with it.
    struct First {
        int view;
        Engine::Job<Engine::TextureRef> picture;
    };
    static inline std::optional<First> first;
    static void ReadFirst(int view);
};

}
