#include "engine/render/native_window.h"

#include "engine/render/texture.h"

// This one source knows the windows of the platform; their header brings names that clash with ours.
#include <SDL2/SDL.h>
#include <SDL2/SDL_syswm.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace Engine::Render {

void* NativeWindow(SDL_Window* window)
{
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return nullptr;
    return reinterpret_cast<void*>(info.info.x11.window);
}

namespace {

/// Stays open: a virtual display starts anew when its last guest leaves, and refuses whoever comes just then.
::Display* TheDisplay()
{
    static ::Display* display = nullptr;
    if (!display) display = XOpenDisplay(nullptr);
    return display;
}

/// The picture at the size of a window, top row first, blue in the lowest byte.
std::vector<std::uint32_t> Fitted(const Texture& picture, const Area& part, int width, int height)
{
    std::vector<std::uint32_t> pixels;
    pixels.reserve(std::size_t(width) * std::size_t(height));
    const int right = picture.Width() - 1, top = picture.Height() - 1;
    for (int row = 0; row < height; row++)
        for (int column = 0; column < width; column++) {
            const Vec2 share{(float(column) + 0.5f) / float(width), 1 - (float(row) + 0.5f) / float(height)};
            const Vec2 at = part.At(share) * Vec2{float(right), float(top)};
            const int x = std::min(int(at.x), right - 1), y = std::min(int(at.y), top - 1);
            const int along = int((at.x - float(x)) * 256), up = int((at.y - float(y)) * 256);
            const std::uint8_t *low = picture.At(x, y), *high = picture.At(x, y + 1);
            std::uint32_t pixel = 0;
            for (int i = 0; i < 3; i++) {
                const int below = low[i] * (256 - along) + low[i + 4] * along;
                const int above = high[i] * (256 - along) + high[i + 4] * along;
                pixel = pixel << 8 | std::uint32_t((below * (256 - up) + above * up) >> 16);
            }
            pixels.push_back(pixel);
        }
    return pixels;
}

}

bool DisplayAnswers() { return TheDisplay(); }

void ShowAtOnce(void* nativeWindow, const Texture& picture, const Area& part)
{
    ::Display* display = TheDisplay();
    const auto window = reinterpret_cast<::Window>(nativeWindow);
    XWindowAttributes facts;
    if (!display || !XGetWindowAttributes(display, window, &facts)) return;
    if (facts.depth < 24 || facts.visual->red_mask != 0xff0000 || facts.visual->blue_mask != 0xff) return;
    std::vector<std::uint32_t> pixels = Fitted(picture, part, facts.width, facts.height);
    XImage* image =
        XCreateImage(display, facts.visual, unsigned(facts.depth), ZPixmap, 0, reinterpret_cast<char*>(pixels.data()),
                     unsigned(facts.width), unsigned(facts.height), 32, 0);
    if (!image) return;
    const GC pen = XCreateGC(display, window, 0, nullptr);
    XPutImage(display, window, pen, image, 0, 0, 0, 0, unsigned(facts.width), unsigned(facts.height));
    XFreeGC(display, pen);
    XSync(display, False);
    image->data = nullptr;    // it is ours
    XDestroyImage(image);
}

}
