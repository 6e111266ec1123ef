#include "game/ui/reading_zoom.h"

#include "engine/ui/screens.h"

namespace KelboGame {

using namespace Engine;

namespace {

constexpr float Readable = 1.93f;    // millimetres

float Zoom(const Ui::Screens& screens, float pixels, float most)
{
    return Hold(Readable * screens.millimetre / pixels, 1, most);
}

}

float ReadingZoom(const Ui::Box& box, float letters, float most)
{
    return Zoom(Ui::Screens::Of(box.world), letters * box.OnCanvas()->Scale(), most);
}

Ui::Fit ReadableFit(World& world, Ui::Fit usual, float letters, float most)
{
    const Ui::Screens& screens = Ui::Screens::Of(world);
    usual.reference = usual.reference / Zoom(screens, letters * usual.For(screens.Size()), most);
    return usual;
}

}
