#pragma once

struct SDL_Window;

namespace Engine::Render {

/// The handle behind an SDL window, as Picture::Open takes it. None unless SDL runs on X11: the program sets
/// SDL_VIDEODRIVER to "x11" before it starts SDL.
void* NativeWindow(SDL_Window* window);

bool DisplayAnswers();

}
