#include "game/challenges/screen/sports_controls.h"

#include "engine/platform/device.h"
#include "game/base/vibration.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Parts;

namespace {

constexpr Colour Grey{0.25f, 0.29f, 0.29f, 1}, Unseen{0, 0, 0, 0};

}

void SportsControls::Build(Ui::Box& safe, std::function<void(float)> aims, std::function<void()> hits)
{
    Ui::Box& all = safe.New("Sports controls").Fill();
    panel = all.object;
    Ui::Box& left = Panel(all, "Left movement", {{176, 72}, {304, 96}, {0, 0}}).box;
    Label(left, "Position", {{0, 25}, {264, 22}}, {.size = 14, .colour = Muted}).text =
        Platform::Device::Of(safe.world).phone ? "MOVE AND AIM" : "MOVE AND AIM: A, D     HIT: SPACE";
    auto& row = Plain(left, "Aim", {{0, -12}, {252, 20}}, Grey);
    row.touchable = true;
    row.radius = 10;
    auto& handle = Plain(row.box, "Handle", {{}, {34, 40}}, Mint);
    handle.radius = 10;
    aim = row.box.Add<Ui::Slider>();
    aim->least = -1, aim->most = 1;
    aim->target = handle;
    aim->handle = Ref(handle.box);
    aim->changed = std::move(aims);
    hit = Action(all, "Hit", {{-72, 72}, {88, 88}, {1, 0}}, std::move(hits));
    BuildVibration(safe);
}

void SportsControls::BuildVibration(Ui::Box& safe)
{
    auto& back = Plain(safe, "Haptics", {{-82, -30}, {126, 44}, {1, 1}}, Unseen);
    back.touchable = true;
    vibration = back.object;
    auto& box = Plain(back.box, "Checkbox", {{-49, 0}, {23, 23}}, Ink);
    auto& check = Plain(box.box, "Check", {{}, {15, 15}}, Mint);
    auto& words = Label(back.box, "Vibration", {{13, 0}, {88, 28}}, {.size = 13});
    words.text = "Vibration";
    words.box.Add<Ui::DropShadow>().colour = Ink;    // before a bright sky
    auto& toggle = back.box.Add<Ui::Toggle>();
    toggle.target = box;
    toggle.mark = check;
    vibrates = toggle;
    toggle.changed = [&world = safe.world](bool on) { Vibration::Set(world, on); };
}

void SportsControls::ShowVibration(bool on)
{
    if (on == vibration->IsActive()) return;
    vibration->SetActive(on);
    vibrates->on = Vibration::On(vibration->world);    // the settings change it, too
}

void SportsControls::Show(float at, bool canHit, bool due)
{
    panel->SetActive(true);
    aim->value = at;
    hit->SetUsable(canHit);
    hit->target->colour = due ? White : Mint;
}

}
