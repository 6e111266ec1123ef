#include "game/shell/boot/loading_views.h"

namespace KelboGame::Shell {

using Engine::Area, Engine::Vec2;

namespace {

constexpr struct {
    const char *picture, *chapter;
} Views[LoadingViews::Count] = {{"01-home", "READY FOR THE ROAD"}, {"02-badminton", "GARDEN BADMINTON"},
                                {"03-circuit", "VELORA CIRCUIT"},  {"04-basketball", "COURTSIDE"},
                                {"05-stunts", "A DAY AT HOME"},    {"06-room", "RECORDING THE DAY"}};

}

const char* LoadingViews::Chapter(int view) { return Views[view].chapter; }

Engine::TextureRef LoadingViews::Read(int view)
{
    return Engine::ReadPhoto(std::string("LoadingViews/") + Views[view].picture);
}

void LoadingViews::ReadFirst(int view)
{
    first = First{view, Engine::Background([view] { return Read(view); })};
}

Area LoadingViews::Crop(const Engine::Texture& picture, Vec2 screen, int view, float secondsSeen)
{
    const float phase = Engine::Hold01(secondsSeen / (SlideSeconds + BlendSeconds));
    const float wide = screen.x / screen.y * float(picture.Height()) / float(picture.Width());
    const float zoom = 0.99f - 0.04f * phase, pan = view % 2 ? 1 - phase : phase;
    const Vec2 size = Vec2{std::min(wide, 1.f), std::min(1 / wide, 1.f)} * zoom;
    const Vec2 low = Vec2{0.35f + 0.3f * pan, 0.8f} * (Vec2{1, 1} - size);
    return {low, low + size};
}

}
