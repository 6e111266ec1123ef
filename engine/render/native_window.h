#pragma once

struct SDL_Window;

namespace Engine::Render {

/// The handle behind an SDL window, as Picture::Open takes it; none when the platform's kind is unknown.
void* NativeWindow(SDL_Window* window);

}
