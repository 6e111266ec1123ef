#include "game/family/house/fitting_controls.h"

#include "engine/ui/canvas.h"
#include "game/ads/rewarded_ads.h"
#include "game/character/touch_disc.h"
#include "game/devices/digital_life.h"
#include "game/family/family_life.h"
#include "game/shell/mobile_boot.h"

namespace KelboGame::House {

using namespace Engine;

namespace {

constexpr int SheetOrder = 90;
constexpr float SmallestScale = 0.65f;    // fingers don't shrink with the window
constexpr Colour ButtonColour{0.16f, 0.2f, 0.2f, 0.94f};

}

void FreeHands::Find(World& of)
{
    world = &of;
    devices = of.First<Devices::DigitalLife>();
    ads = of.First<Ads::RewardedAds>();
    family = of.First<Family::FamilyLife>();
}

bool FreeHands::Free() const
{
    if (!world || world->clock.scale <= 0 || Shell::MobileBoot::Loading) return false;
    if (family && family->ConversationActor()) return false;
    return !(devices && (devices->PhoneOpen() || devices->LaptopOpen())) && !(ads && ads->Busy());
}

Ui::Canvas& AddFittingSheet(Component& owner, std::string_view name)
{
    Object& sheet = owner.world.Create(std::string(name), &owner.object);
    sheet.SetActive(false);
    auto& canvas = sheet.Add<Ui::Canvas>();
    canvas.order = SheetOrder;
    canvas.box.New("Safe area").Fill().Add<Character::TouchSafeArea>();
    return canvas;
}

void FittingButton::Build(Component& owner, const Look& look, std::function<void()> press)
{
    const Ref<Devices::DeviceArt> art = owner.world.First<Devices::DeviceArt>();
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
