#include "game/ui/reading_zoom.h"

#include "engine/ui/screens.h"

namespace KelboGame {

using namespace Engine;

namespace {

constexpr float Readable = 1.93f;                                  // millimetres
constexpr float SubtitleScale = 0.85f, MostSubtitleZoom = 1.5f;    // pixels a unit, below which it grows; and how far

float Zoom(const Ui::Screens& screens, float pixels, float most)
{
    return Hold(Readable * screens.millimetre / pixels, 1, most);
}

}

float ReadingZoom(const Ui::Box& box, float letters, float most)
{
    return Zoom(Ui::Screens::Of(box.world), letters * box.OnCanvas()->Scale(), most);
}

float SubtitleZoom(const Ui::Box& box)
{
    return Hold(SubtitleScale / std::max(box.OnCanvas()->Scale(), 0.1f), 1, MostSubtitleZoom);
}

Ui::Fit ReadableFit(World& world, Ui::Fit usual, float letters, float most)
{
    const Ui::Screens& screens = Ui::Screens::Of(world);
    usual.reference = usual.reference / Zoom(screens, letters * usual.For(screens.Size()), most);
    return usual;
}

}
