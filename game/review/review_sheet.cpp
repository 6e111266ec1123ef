#include "game/review/review_sheet.h"

#include "engine/ui/canvas.h"
#include "engine/ui/screens.h"
#include "game/ui/layers.h"

namespace KelboGame::Review {

using namespace Engine;

namespace {

constexpr Colour Dark{0.05f, 0.07f, 0.1f, 0.78f}, Petrol{0.16f, 0.29f, 0.36f, 0.94f}, Ink{0.96f, 0.97f, 0.98f, 1};
constexpr float TextSize = 15, Inset = 10;

}

void ReviewSheet::Plate::Write(const std::string& shown)
{
    box->object.SetActive(!shown.empty());
    text->text = shown;
}

void ReviewSheet::Plate::Widen(float width)
{
    box->extra = Vec2{width, box->extra().y};
    text->box.extra = Vec2{width - 2 * Inset, box->extra().y};
}

void ReviewSheet::Lay(Object& on)
{
    kit.emplace(nullptr);
    canvas = on.Add<Ui::Canvas>();
    canvas->order = Layer::Driving;
    const auto& screens = Ui::Screens::Of(on.world);
    safe = canvas->box.New("Safe area").Fill();
    safe->anchorLow = Vec2{screens.Safe().low.x / screens.Size().x, 0};
    safe->anchorHigh = Vec2{screens.Safe().high.x / screens.Size().x, 1};
    keys = safe->New("Keys").Fill();
}

void ReviewSheet::Fit(float pixelsPerUnit) { canvas->fit = Ui::Fit::Pixels(pixelsPerUnit); }

ReviewSheet::Key ReviewSheet::AddKey(const char* name, const Place& place, std::function<void()> does)
{
    auto& key = kit->Button(*keys, name, place, std::move(does), Petrol);
    auto& label = DeviceUI::LabelOf(key);
    label.box.Fill(3);
    label.size = 14.f, label.least = 10.f;
    return key;
}

ReviewSheet::Plate ReviewSheet::AddPlate(const char* name, const Place& place)
{
    Ui::Box& box = kit->Panel(*safe, name, place, Dark, 6).box;
    auto& text = kit->Text(box, "", {Inset, 0, place.w - 2 * Inset, place.h}, {TextSize, Ink});
    text.wraps = false;
    return {box, text};
}

void ReviewSheet::Grey(const Key& key, bool grey)
{
    if (key->Usable() == grey) key->SetUsable(!grey);
}

}
