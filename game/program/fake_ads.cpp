#include "game/program/fake_ads.h"

#include "engine/ui/picture.h"
#include "game/character/touch_disc.h"
#include "game/ui/layers.h"

namespace KelboGame {

using namespace Engine;

namespace {

constexpr Colour Dark{0.16f, 0.16f, 0.16f, 1}, Light{0.86f, 0.86f, 0.86f, 1}, Grey{0.32f, 0.32f, 0.32f, 1};
constexpr Vec2 Middle{0.5f, 0.5f}, Corner{1, 1};
constexpr const char* Question = "May this phone's ads know what interests you?";

}

FakeAds::FakeAds(World& world)
    : world(world), service(dynamic_cast<Service*>(Platform::Device::Of(world).advertising.get()))
{}

void FakeAds::Draw()
{
    const auto* sheet = service && service->Shown() ? &*service->Shown() : nullptr;
    if (!sheet && root) {
        Ui::Screens::Of(world).focus.Set(before.Get());
        Destroy(root);
    }
    if (!sheet) return;
    if (!root) Build(*sheet);
    if (count) count->text = Count(*sheet);
}

std::string FakeAds::Count(const Service::Sheet& sheet) const
{
    if (!sheet.ended) return std::to_string(service->SecondsLeft());
    return sheet.format == Platform::Advertising::Format::Rewarded ? "Reward earned" : "Over";
}

void FakeAds::Build(const Service::Sheet& sheet)
{
    root = world.Create("Stand-in of an advertisement");
    auto& canvas = root->Add<Ui::Canvas>();
    canvas.order = Layer::System;
    canvas.box.New("Sheet").Fill().Add<Ui::Picture>().colour = Dark;
    back = canvas.box.New("Safe area").Fill();
    back->Add<Character::TouchSafeArea>();
    back->Add<Ui::Spread>();    // for keys
    before = Ui::Screens::Of(world).focus.On();
    if (sheet.form) {
        Text(Question, 90, 28);
        AddButton("Agree", back->New("Agree").Pin(Middle, {-150, -30}, {260, 64}), Service::Button::Agree);
        AddButton("Refuse", back->New("Refuse").Pin(Middle, {150, -30}, {260, 64}), Service::Button::Refuse);
    } else {
        Text("Advertisement", 150, 28);
        count = Text("", 0, 120);
    }
    AddButton("×", back->New("Close advertisement").Pin(Corner, {-24, -24}, {72, 72}), Service::Button::Close);
}

Ui::Label& FakeAds::Text(std::string_view text, float height, float size)
{
    auto& label = back->New("Text").Pin(Middle, {0, height}, {1000, 1.5f * size}).Add<Ui::Label>();
    label.text = text;
    label.size = size;
    label.colour = Light;
    label.align = Middle;
    label.touchable = false;
    return label;
}

void FakeAds::AddButton(const char* name, Box& place, Service::Button does)
{
    auto& panel = place.Add<Ui::Picture>();
    panel.colour = Grey;
    auto& button = place.Add<Ui::Button>();
    button.target = panel;
    button.clicked = [this, does] { service->Press(does); };
    auto& label = place.New("Label").Fill().Add<Ui::Label>();
    label.text = name;
    label.size = 30;
    label.colour = Light;
    label.align = Middle;
    label.touchable = false;
    Ui::Screens::Of(world).focus.Set(&button);
}

}
