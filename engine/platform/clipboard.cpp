#include "engine/platform/clipboard.h"

#include <SDL2/SDL_clipboard.h>
#include <SDL2/SDL_stdinc.h>

#include <memory>

namespace Engine::Platform {

std::string Clipboard::Text()
{
    if (pretended) return *pretended;
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

}
