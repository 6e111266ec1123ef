#include "game/town/panel_parts.h"
#include "game/town/services/garage_colours.h"
#include "game/town/services/garage_service_view.h"
#include "game/ui/arcade_panel.h"

namespace KelboGame::Town {

using namespace Engine;
using namespace GarageColours;
using PanelParts::Centre;
using PanelParts::Left;
using PanelParts::Rect;
using PanelParts::Text;

namespace {

constexpr float ToTheRight = 1;
constexpr Colour Face{0.19f, 0.22f, 0.23f, 1}, Groove{0.25f, 0.29f, 0.3f, 1}, Heading{0.32f, 0.88f, 0.96f, 1};
constexpr Colour Track{0.23f, 0.27f, 0.28f, 1}, Thin{0.21f, 0.25f, 0.26f, 1};
constexpr Colour Above{0.03f, 0.04f, 0.045f, 0.9f}, Below{0.03f, 0.04f, 0.045f, 0.94f};
constexpr Area All{{0, 0}, {1, 1}};
constexpr float BesideNotch = 400;    // units that the bars go on beyond the safe area
constexpr struct {
    const char *name, *icon;
} Rows[] = {{"Body & panels", "car-front"},
            {"Glass & mirrors", "zoom-in"},
            {"Lights & electrics", "car-light-high"},
            {"Exterior finish", "wrench"}};

Ui::Picture& Plain(Ui::Box& parent, std::string_view name, const Area& at, const Colour& colour)
{
    auto& plain = Rect(parent, name, at).Add<Ui::Picture>();
    plain.colour = colour;
    plain.touchable = false;
    return plain;
}

}

void GarageServiceView::Build(Box& parent, Ref<DeviceArt> from, Actions actions)
{
    art = from;
    does = std::move(actions);
    root = Rect(parent, "Workshop service", All);
    dimming = PanelParts::Dim(*root, 0.62f);
    window = Rect(*root, "Service order", All);
    window->Add<ArcadePanel>().colour = Dark;
    Plain(*window, "Pit lane stripe", {{0.008f, 0.05f}, {0.013f, 0.95f}}, Accent);
    BuildHeader();
    Plain(*window, "Header rule", {{0.035f, 0.835f}, {0.965f, 0.838f}}, Groove);
    BuildVehicle();
    BuildInspection();
    BuildTotal();
    BuildSequence();
    confirm->down = confirm->up = leave;
    leave->down = leave->up = confirm;
    root->object.SetActive(false);
}

void GarageServiceView::BuildHeader()
{
    header = Rect(*window, "Header", All);
    Icon(*header, "wrench", {{0, 0.2f}, {0.045f, 0.8f}}, Accent);
    title = Text(*header, "Service title", {{0.065f, 0.38f}, {0.62f, 1}}, {32, Light, Left, true});
    title->italic = true;
    Text(*header, "Bay", {{0.065f, 0}, {0.62f, 0.37f}}, {13, Muted}).text = "SERVICE BAY 01";
    funds = Text(*header, "Funds", {{0.62f, 0.25f}, {0.89f, 0.85f}}, {16, Light, ToTheRight});
    leave = Button(*header, "Close", "x", {{0.92f, 0.16f}, {1, 0.89f}}, false, does.close);
}

void GarageServiceView::BuildVehicle()
{
    vehiclePane = Rect(*window, "Vehicle", All);
    model = Text(*vehiclePane, "Car model", {{0, 0.81f}, {1, 1}}, {25, Light});
    carImage = Rect(*vehiclePane, "Actual vehicle", {{0, 0.15f}, {1, 0.78f}}).Add<Ui::TextureView>();
    carImage->touchable = false;
    Text(*vehiclePane, "Condition label", {{0, 0}, {0.65f, 0.12f}}, {13, Muted}).text = "CONDITION";
    condition = Text(*vehiclePane, "Condition", {{0.65f, 0}, {1, 0.12f}}, {22, Light, ToTheRight});
    Plain(*vehiclePane, "Health track", {{0, 0.135f}, {1, 0.146f}}, Track);
    health = Plain(*vehiclePane, "Health", {{0, 0.135f}, {1, 0.146f}}, Accent);
}

void GarageServiceView::BuildInspection()
{
    jobPane = Rect(*window, "Inspection", All);
    Text(*jobPane, "Inspection title", {{0, 0.89f}, {1, 1}}, {17, Heading}).text = "REPAIR CHECK";
    for (std::size_t i = 0; i < checks.size(); i++) {
        const float top = 0.88f - 0.192f * float(i);
        Box& row = Rect(*jobPane, Rows[i].name, {{0, top - 0.186f}, {1, top}});
        Icon(row, Rows[i].icon, {{0, 0.35f}, {0.065f, 0.8f}}, Muted);
        Text(row, "System", {{0.1f, 0.5f}, {0.89f, 0.95f}}, {17, Light}).text = Rows[i].name;
        checks[i].result = Text(row, "Result", {{0.1f, 0.08f}, {0.89f, 0.5f}}, {14, Muted});
        checks[i].state = Icon(row, "check", {{0.94f, 0.4f}, {1, 0.78f}}, Accent);
        Plain(row, "Rule", {{0.1f, 0}, {1, 0.01f}}, Thin);
    }
    summary = Text(*jobPane, "Inspection summary", {{0, 0}, {1, 0.1f}}, {13, Muted});
}

void GarageServiceView::BuildTotal()
{
    bottom = Rect(*window, "Service total", All);
    Plain(*bottom, "Rule", {{0, 0.985f}, {1, 1}}, Groove);
    Text(*bottom, "Quote label", {{0, 0.62f}, {0.48f, 0.95f}}, {13, Muted}).text = "FULL SERVICE";
    quote = Text(*bottom, "Quote", {{0, 0.21f}, {0.48f, 0.65f}}, {26, Light});
    confirm = Button(*bottom, "Repair vehicle", "wrench", {{0.55f, 0.27f}, {1, 0.8f}}, true, does.serve);
    confirm->target->colour = Accent;
    action = confirm->object.Below<Label>(true);
    action->colour = Dark;
    confirm->object.Child("Icon")->Get<Picture>()->colour = Dark;
    status = Text(*bottom, "Service status", {{0, 0}, {1, 0.2f}}, {14, Amber});
    status->least = 11;
}

void GarageServiceView::BuildSequence()
{
    sequence = Rect(*root, "Repair cinematic overlay", All);
    const auto bar = [this](const char* name, const Area& place, const Colour& colour) -> Box& {
        Plain(*sequence, "Bar", place, colour).box.SetOffsets({-BesideNotch, 0}, {BesideNotch, 0});
        return Rect(*sequence, name, place);
    };
    Box& top = bar("Sequence header", {{0, 0.9f}, {1, 1}}, Above);
    Text(top, "Work order", {{0.04f, 0.1f}, {0.82f, 0.9f}}, {20, Light}).text = "WORKSHOP / REPAIR IN PROGRESS";
    Button(top, "Cancel repair", "x", {{0.91f, 0.15f}, {0.97f, 0.85f}}, false, does.close);
    Box& low = bar("Sequence progress", {{0, 0}, {1, 0.105f}}, Below);
    phase = Text(low, "Phase", {{0.04f, 0.33f}, {0.82f, 0.92f}}, {18, Light});
    progressText = Text(low, "Percentage", {{0.83f, 0.33f}, {0.96f, 0.92f}}, {18, Accent, ToTheRight});
    Box& track = Plain(low, "Progress track", {{0.04f, 0.19f}, {0.96f, 0.235f}}, {0.2f, 0.23f, 0.24f, 1}).box;
    progress = Plain(track, "Progress", All, Accent);
    sequence->object.SetActive(false);
}

Ui::SpriteRef GarageServiceView::Sprite(const std::string& id) const
{
    return art ? art->Icon(id) : DeviceArt::Packaged(id);
}

Ui::Picture& GarageServiceView::Icon(Box& parent, const std::string& id, const Area& at, const Colour& colour)
{
    Picture& icon = Plain(parent, "Icon", at, colour);
    icon.sprite = Sprite(id);
    icon.way = Picture::Way::Whole;
    return icon;
}

Ui::Button& GarageServiceView::Button(Box& parent, const std::string& name, const std::string& icon, const Area& at,
                                      bool labelled, std::function<void()> press)
{
    Box& box = Rect(parent, name, at);
    auto& panel = box.Add<ArcadePanel>();
    panel.colour = Face;
    auto& button = box.Add<Ui::Button>();
    button.target = panel;
    button.clicked = std::move(press);
    Icon(box, icon, labelled ? Area{{0.06f, 0.24f}, {0.17f, 0.76f}} : Area{{0.28f, 0.24f}, {0.72f, 0.76f}}, Light);
    if (labelled) Text(box, "Action", {{0.22f, 0.07f}, {0.96f, 0.93f}}, {19, Light, Centre}).text = name;
    return button;
}

}
