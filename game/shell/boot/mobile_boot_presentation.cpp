#include "game/shell/boot/mobile_boot.h"

#include "engine/maths/random.h"
#include "engine/ui/screens.h"
#include "game/ui/layers.h"

namespace KelboGame::Shell {

using Engine::Area, Engine::Colour, Engine::Vec2;
using namespace Engine::Ui;

namespace {

constexpr float SlideSeconds = LoadingViews::SlideSeconds, BlendSeconds = LoadingViews::BlendSeconds;
constexpr Colour White{1, 1, 1, 1}, Gold{0.96f, 0.76f, 0.24f, 1};

TextureView& Scenery(Box& parent, std::string_view name)
{
    auto& view = parent.New(name).Fill().Add<TextureView>();
    view.touchable = false;
    return view;
}

}

void MobileBoot::BuildPresentation()
{
    auto& canvas = object.Add<Canvas>();
    canvas.order = Layer::Loading;
    group = object.Add<Fade>();
    auto& backdrop = canvas.box.New("Backdrop").Fill().Add<Picture>();
    backdrop.colour = Colour{0.06f, 0.07f, 0.07f, 1};
    scenery = Scenery(canvas.box, "Game scenery");
    next = Scenery(canvas.box, "Next location");
    safe = canvas.box.New("Safe area").Fill();

    auto& title = Text(*safe, "KELBO JI", 32, {0.035f, 0.072f}, {0.42f, 0.145f});
    title.italic = true;
    chapter = Text(*safe, "", 12, {0.037f, 0.035f}, {0.55f, 0.072f});
    BuildStatusShadow();
    status = Text(*safe, "Loading city", 17, {0.65f, 0.052f}, {0.965f, 0.095f});
    status->align = Vec2{1, 0.5f};
    BuildRail();

    if (!LoadingViews::first) LoadingViews::ReadFirst(Engine::Dice.Below(Slides));
    first = pendingIndex = LoadingViews::first->view;
    pendingSlide = std::exchange(LoadingViews::first, {})->picture;
    TakeSlide();    // waits for it: the screen appears with a picture
    TickPresentation(0);
}

Box& MobileBoot::Rect(Box& parent, std::string_view name, Vec2 low, Vec2 high)
{
    Box& box = parent.New(name);
    box.anchorLow = low;
    box.anchorHigh = high;
    box.SetOffsets({}, {});
    return box;
}

Label& MobileBoot::Text(Box& parent, std::string_view text, float size, Vec2 low, Vec2 high)
{
    auto& label = Rect(parent, text, low, high).Add<Label>();
    label.text = text;
    if (!font.empty()) label.font = Font::Packaged(font);
    label.size = size;
    label.least = size - 3;
    label.bold = true;
    label.touchable = false;
    label.rim = Label::Rim{0.2f, {15 / 255.f, 20 / 255.f, 23 / 255.f, 240 / 255.f}};
    label.underlay = Label::Underlay{{0, 0, 0, 0.9f}, {0.65f, -0.65f}, 0.25f, 0.4f};
    return label;
}

/// Behind the status line, which stands on any picture.
void MobileBoot::BuildStatusShadow()
{
    constexpr int Width = 64, Height = 24;
    std::vector<std::uint8_t> alpha;
    for (int y = 0; y < Height; y++)
        for (int x = 0; x < Width; x++) {
            const float up = 2 * (float(y) / (Height - 1) - 0.5f), along = (float(x) / (Width - 1) - 0.65f) / 0.65f;
            const float v = Engine::Hold01(1 - up * up), h = Engine::Hold01(1 - along * along);
            alpha.push_back(std::uint8_t(h * h * 0.72f * v * v * 255));
        }
    auto& shadow = Rect(*safe, "Loading status soft shadow", {0.62f, 0.005f}, {1, 0.14f}).Add<TextureView>();
    shadow.texture =
        std::make_shared<Engine::Texture>(Engine::Texture::Kind::Coverage, Width, Height, std::move(alpha));
    shadow.colour = Colour{0, 0, 0, 1};
    shadow.touchable = false;
}

void MobileBoot::BuildRail()
{
    auto& rail = Rect(*safe, "Loading rail", {0.78f, 0.035f}, {0.965f, 0.035f}).Add<Picture>();
    rail.box.extra = Vec2{0, 3};
    rail.colour = Colour{0, 0, 0, 0.3f};
    auto& progress = Rect(rail.box, "Loading progress", {0, 0}, {0, 1}).Add<Picture>();
    progress.colour = Gold;
    fill = progress.box;
}

void MobileBoot::SetProgress(float progress) { fill->anchorHigh = Vec2{Engine::Hold01(progress), 1}; }

void MobileBoot::Frame()
{
    elapsed += Clock().UnscaledDelta();
    TickPresentation(elapsed);
}

void MobileBoot::TickPresentation(float seconds)
{
    const Screens& screens = Screens::Of(world);
    safe->anchorLow = screens.Safe().low / screens.Size();
    safe->anchorHigh = screens.Safe().high / screens.Size();
    // Without the machine's clock equal runs must stay equal, so the picture may not come a frame sooner or later.
    if (pendingSlide.Done() || !Clock().ReadsMachine()) TakeSlide();
    if (finishing) return;

    const int current = (first + int(seconds / SlideSeconds)) % Slides, coming = (current + 1) % Slides;
    const float local = std::fmod(seconds, SlideSeconds), blend = std::max(local - SlideSeconds + BlendSeconds, 0.f);
    const Slide &shown = slides[std::size_t(current)], &after = slides[std::size_t(coming)];
    if (!shown) return QueueSlide(current);    // what is there stays
    if (!after) QueueSlide(coming);

    const float share = after ? Engine::Smooth(blend / BlendSeconds) : 0;
    scenery->texture = shown;
    next->texture = after;
    next->colour = Engine::Faded(White, share);
    // Before it is seen it is only a dot: enough to bring it to the graphics card.
    next->box.anchorHigh = share > 0 ? Vec2{1, 1} : Vec2{0.002f, 0.002f};
    scenery->part = LoadingViews::Crop(*shown, screens.Size(), current, local + BlendSeconds);
    if (after) next->part = LoadingViews::Crop(*after, screens.Size(), coming, blend);
    chapter->text = LoadingViews::Chapter(share > 0.5f ? coming : current);
}

void MobileBoot::QueueSlide(int index)
{
    if (!pendingSlide.Empty()) return;
    pendingIndex = index;
    pendingSlide = Engine::Background([index] { return LoadingViews::Read(index); });
}

void MobileBoot::TakeSlide()
{
    if (pendingSlide.Empty()) return;
    const Slide slide = Engine::TakePhoto(pendingSlide);
    if (!finishing) slides[std::size_t(pendingIndex)] = slide;
}

/// The picture on the screen stays as it is; the others make room for the town.
Engine::Sequence MobileBoot::ReleaseUnusedSlides()
{
    finishing = true;
    next->texture = nullptr;
    for (Slide& slide : slides)
        if (slide && slide != scenery->texture()) {
            slide = nullptr;
            co_await Engine::NextFrame();
        }
}

}
