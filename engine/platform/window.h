#pragma once

#include "engine/input/input.h"

#include <memory>
#include <string>
#include <utility>

struct SDL_Window;
union SDL_Event;

namespace Engine::Platform {

/// The game's window and everything that comes through it: keyboard, mouse, gamepad, fingers, focus, size, the end.
class Window {
public:
    Window(const std::string& title, Vec2 pixels);    // IoError when it can't be opened
    ~Window();
    Window(const Window&) = delete;

    /// Tells the world what has happened since the last call. While the game is minimised it naps.
    void Listen(World& world);

    bool deaf = false;    // to devices and focus, while something else plays the game

    Vec2 Size() const { return size; }    // pixels
    void Resize(Vec2 pixels);
    bool Closed() const { return closed; }
    int TakeFunctionKey() { return std::exchange(functionKey, 0); }    // 1 to 12, for developers; 0: none
    static void Browse(const std::string& address);                    // in the player's own browser
    static std::string Graphics();    // name of what draws here; empty: it doesn't tell
    SDL_Window* Native() const;       // for the renderer
    static bool KnowsOpenGl(int major, int minor);

private:
    struct Devices;
    void Hear(const SDL_Event& event, World& world, Input& input);

    std::unique_ptr<Devices> devices;
    Vec2 size;
    bool closed = false;
    int functionKey = 0;
};

}
