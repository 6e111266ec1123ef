#include "engine/render/native_window.h"

// This one source knows the windows of the platform; their header brings names that clash with ours.
#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>
#include <X11/Xlib.h>

namespace Engine::Render {

void* NativeWindow(SDL_Window* window)
{
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return nullptr;
    return reinterpret_cast<void*>(info.info.x11.window);
}

bool DisplayAnswers()
{
    // Stays open: a virtual display starts anew when its last guest leaves, and refuses whoever comes just then.
    static ::Display* display = nullptr;
    if (!display) display = XOpenDisplay(nullptr);
    return display;
}

}
