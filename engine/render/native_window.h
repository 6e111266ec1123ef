#pragma once

#include "engine/maths/plane.h"

struct SDL_Window;

namespace Engine {
class Texture;
}

namespace Engine::Render {

/// The handle behind an SDL window, as Picture::Open takes it. None unless SDL runs on X11: the program sets
/// SDL_VIDEODRIVER to "x11" before it starts SDL.
void* NativeWindow(SDL_Window* window);

bool DisplayAnswers();

/// Fills the window with a part of a picture at once: the renderer takes a while until it can draw.
void ShowAtOnce(void* nativeWindow, const Texture& picture, const Area& part);

}
