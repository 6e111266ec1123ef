#include "game/family/house/fitting_controls.h"

#include "engine/ui/canvas.h"
#include "game/character/moment.h"
#include "game/character/touch_disc.h"
#include "game/ui/layers.h"

namespace KelboGame::House {

using namespace Engine;

namespace {

constexpr float SmallestScale = 0.65f;    // fingers don't shrink with the window
constexpr Colour ButtonColour{0.16f, 0.2f, 0.2f, 0.94f};

}

bool HandsFree(World& world)
{
    using Character::Busy;
    constexpr Busy Elsewhere = Busy::Loading | Busy::Stopped | Busy::Advertisement | Busy::Talk | Character::AnyDevice;
    return !Character::Moment::Of(world).Is(Elsewhere);
}

Ui::Canvas& AddFittingSheet(Component& owner, std::string_view name)
{
    Object& sheet = owner.world.Create(std::string(name), &owner.object);
    sheet.SetActive(false);
    auto& canvas = sheet.Add<Ui::Canvas>();
    canvas.order = Layer::Fitting;
    canvas.box.New("Safe area").Fill().Add<Character::TouchSafeArea>();
    return canvas;
}

void FittingButton::Build(Component& owner, const Look& look, std::function<void()> press)
{
    const Ref<DeviceArt> art = owner.world.First<DeviceArt>();
    if (!art) return;
    ui.emplace(art);
    ui->Theme(true);
    fit = look.fit;
    canvas = AddFittingSheet(owner, look.sheet);
    auto& safe = *canvas->object.Children()[0]->Get<Ui::Box>();
    auto& button = ui->Button(safe, look.text, {0, 0, look.size.x, look.size.y}, std::move(press), ButtonColour);
    button.box.Pin(look.corner, look.at, look.size);
    button.offered = true;
    label = button.object.Below<Ui::Label>(true);
}

void FittingButton::Show(bool on, std::string_view text)
{
    if (!canvas) return;
    canvas->object.SetActive(on);
    if (!on) return;
    canvas->fit = Ui::Fit::Pixels(std::max(fit->For(Ui::Screens::Of(canvas->world).Size()), SmallestScale));
    label->text = std::string(text);
}

}
