#include "engine/render/picture.h"

#include "engine/core/log.h"
#include "engine/render/stage.h"

namespace Engine::Render {

Picture::Picture(World& world) : world(world) {}
Picture::~Picture() = default;

bool Picture::Open(void* nativeWindow, int width, int height)
{
    return nativeWindow && Start(nativeWindow, width, height);
}

bool Picture::OpenHidden(int width, int height) { return Start(nullptr, width, height); }
bool Picture::OpenBlind(int width, int height) { return Start(nullptr, width, height, true); }

bool Picture::Start(void* nativeWindow, int width, int height, bool blind)
{
    if (stage) return true;
    auto gpu = Gpu::Create(nativeWindow, width, height, blind);
    if (!gpu) {
        Log::Warning("There is no display to draw on: the game goes on without pictures.");
        return false;
    }
    stage = std::make_unique<Stage>(world, std::move(gpu));
    Resize(width, height);
    stage->Take(profile);
    return true;
}

void Picture::Resize(int width, int height)
{
    if (width <= 0 || height <= 0) return;    // minimised
    size = {float(width), float(height)};
    if (stage) stage->Resize(size, scale);
}

void Picture::SetScale(float share)
{
    scale = Hold(share, 0.1f, 1);
    if (stage) stage->Resize(size, scale);
}

void Picture::SetProfile(const RenderProfile& wanted)
{
    if (profile == wanted) return;
    profile = wanted;
    if (stage) stage->Take(profile);
}

std::size_t Picture::TexturesWaiting() const { return stage ? stage->TexturesWaiting() : 0; }

bool Picture::IsBusy() const { return stage && stage->IsBusy(); }

Picture::Memory Picture::OnGpu() const { return stage ? stage->OnGpu() : Memory{}; }

std::vector<std::uint8_t> Picture::Read()
{
    std::vector<std::uint8_t> pixels;
    while (stage && !stage->Draw(figures, &pixels)) {}
    return pixels;
}

void Picture::Show()
{
    if (!stage) return;
    stage->NextFrame();
    if (draws) stage->Draw(figures, nullptr);
}

}
