#include "game/challenges/screen/parts.h"

#include "engine/render/camera.h"
#include "game/ui/device_art.h"

namespace KelboGame::Challenges::Parts {

using namespace Engine;

Ui::Box& Node(Ui::Box& parent, std::string_view name, const Spot& spot)
{
    Ui::Box& box = parent.New(name).Pin(spot.anchor, spot.at, spot.size);
    box.pivot = Middle;
    return box;
}

ArcadePanel& Panel(Ui::Box& parent, std::string_view name, const Spot& spot)
{
    auto& panel = Node(parent, name, spot).Add<ArcadePanel>();
    panel.colour = Ink;
    return panel;
}

Ui::Label& Label(Ui::Box& parent, std::string_view name, const Spot& spot, const Letters& letters)
{
    constexpr float Shrinks = 3;
    auto& label = Node(parent, name, spot).Add<Ui::Label>();
    label.size = letters.size;
    label.least = letters.size - Shrinks;
    label.colour = letters.colour;
    label.bold = letters.bold;
    label.italic = letters.italic;
    label.align = Vec2{letters.centred ? 0.5f : 0, 0.5f};
    label.touchable = false;
    return label;
}

Ui::Picture& Icon(Ui::Box& parent, const std::string& id, Vec2 at, float size, const Colour& colour)
{
    auto& icon = Plain(parent, id, {at, {size, size}}, colour);
    icon.sprite = DeviceArt::Packaged(id);
    icon.way = Ui::Picture::Way::Whole;
    return icon;
}

Ui::Picture& Plain(Ui::Box& parent, std::string_view name, const Spot& spot, const Colour& colour)
{
    auto& picture = Node(parent, name, spot).Add<Ui::Picture>();
    picture.colour = colour;
    picture.touchable = false;
    return picture;
}

Ui::Button& Action(Ui::Box& parent, const std::string& text, const Spot& spot, std::function<void()> press)
{
    auto& panel = Panel(parent, text, spot);
    panel.colour = Mint;
    auto& button = panel.box.Add<Ui::Button>();
    button.target = panel;
    button.clicked = std::move(press);
    const Letters letters{.size = 16, .colour = Ink, .bold = true, .centred = true};
    Label(panel.box, "Label", {{}, spot.size - Vec2{12, 4}}, letters).text = text;
    return button;
}

void Follow(Ui::Box& mark, std::optional<Vec3> point, const Area& within)
{
    const auto* camera = point ? Render::Camera::Main(mark.world) : nullptr;
    const Vec3 seen = camera ? camera->ToView(*point) : Vec3{};
    mark.object.SetActive(seen.z > 0);
    if (seen.z <= 0) return;
    const Vec2 at = Vec2{seen.x, seen.y} * Ui::Screens::Of(mark.world).Size();
    const Vec2 shown{Hold(at.x, within.low.x, within.high.x), Hold(at.y, within.low.y, within.high.y)};
    Ui::Box& outer = *mark.Outer();
    if (Vec2 there; outer.ToLocal(shown, there)) mark.position = there - outer.Local().low;
}

}
