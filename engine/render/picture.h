#pragma once

#include "engine/core/event.h"
#include "engine/core/world.h"
#include "engine/maths/plane.h"
#include "engine/render/material.h"
#include "engine/render/render_profile.h"
#include "engine/render/snapshot.h"

namespace Engine::Render {

class Camera;

/// Draws the world: what its cameras see, and the screens above it. Until it is opened nothing is drawn, but everything
/// answers: sizes, hours, what would be seen.
class Picture final : public System {
public:
    explicit Picture(World& world);
    ~Picture() override;
    static Picture& Of(World& world) { return world.Use<Picture>(world); }

    // One of the three, once. False when there is no display or GPU: the game goes on without pictures.
    bool Open(void* nativeWindow, int width, int height);    // what NativeWindow() gives; the window outlives this
    bool OpenHidden(int width, int height);                  // for screenshots and tests
    bool OpenBlind(int width, int height);    // all is made ready and nothing drawn: what pictures cost besides the GPU
    bool IsOpen() const { return bool(stage); }

    void Resize(int width, int height);
    Vec2 Size() const { return size; }
    void SetScale(float share);    // 0.1 to 1: the world is drawn with fewer pixels, the screens stay sharp
    float Scale() const { return scale; }

    void SetProfile(const RenderProfile& wanted);
    const RenderProfile& Profile() const { return profile; }

    /// Numbers and switches (0 is off) that everything in the picture may read by name.
    Values globals;

    std::size_t TexturesWaiting() const;    // pictures of models that are still being loaded

    bool draws = true;       // each frame; Read does in any case
    bool hurries = false;    // nobody sees it: what is new in it comes in a few long frames
    bool IsBusy() const;     // with older pictures: a new one would be left out

    /// Around the picture of each camera. What its owner hides or shows in Before, shadows included, holds for this one
    /// alone if he puts it back in After, which always comes.
    Event<Camera&> Before, After;

    /// The picture of this moment as the player sees it, RGB, top row first; empty when closed.
    std::vector<std::uint8_t> Read();

    struct Figures {
        std::uint32_t triangles = 0, draws = 0;    // in view
        std::uint64_t drawn = 0;                   // pictures so far; slow machines skip some
        std::uint64_t pictures = 0;                // those on which nothing was missing that is still being loaded
        std::uint64_t near = 0;                    // those on which nothing near was missing
    };
    const Figures& Last() const { return figures; }

    struct Memory {
        std::size_t textures = 0, meshes = 0;    // bytes
    };
    Memory OnGpu() const;    // as a phone keeps them

    void Show() override;

private:
    friend Camera;
    struct Stage;    // all that needs the library

    bool Start(void* nativeWindow, int width, int height, bool blind = false);

    World& world;
    std::unique_ptr<Stage> stage;
    Vec2 size{1280, 720};
    float scale = 1;
    RenderProfile profile;
    Figures figures;
};

}
