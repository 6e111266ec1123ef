#pragma once

#include "engine/core/world.h"
#include "engine/maths/plane.h"

namespace Engine::Render {

/// Draws the world: what its cameras see, and the screens above it. Until it is opened nothing is drawn, but everything
/// answers: bounds, hours, detail levels.
class Picture final : public System {
public:
    explicit Picture(World& world);
    ~Picture() override;
    static Picture& Of(World& world) { return world.Use<Picture>(world); }

    // One of the two, once. False when there is no display or GPU: the game goes on without pictures.
    bool Open(void* nativeWindow, int width, int height);    // what NativeWindow() gives; the window outlives this
    bool OpenHidden(int width, int height);                  // for screenshots and tests
    bool IsOpen() const;

    void Resize(int width, int height);
    Vec2 Size() const { return size; }
    void SetScale(float share);    // 0.1 to 1: the world is drawn with fewer pixels, the screens stay sharp
    float Scale() const { return scale; }

    /// The last picture as the player saw it, RGB, top row first. Draws one if the GPU has skipped it. Empty when closed.
    std::vector<std::uint8_t> Read();

    struct Figures {
        std::uint32_t triangles = 0, draws = 0;    // in view, without shadows
        std::uint32_t pictures = 0;                // drawn so far; slow machines skip some
        float milliseconds = 0;                    // that the last Show() kept our own thread
    };
    const Figures& Last() const { return figures; }

    void Show() override;

private:
    friend class Drawable;
    friend class Camera;
    struct Stage;    // all that needs the library

    World& world;
    std::unique_ptr<Stage> stage;
    Vec2 size{1280, 720};
    float scale = 1;
    Figures figures;
};

}
