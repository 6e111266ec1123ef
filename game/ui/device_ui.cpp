#include "game/ui/device_ui.h"

#include "engine/data/text.h"
#include "engine/ui/column.h"
#include "engine/ui/groups.h"
#include "engine/ui/one_size.h"

namespace KelboGame {

namespace {

constexpr Colour White{1, 1, 1, 1}, Unseen{0, 0, 0, 0}, DarkInk{0.09f, 0.11f, 0.14f, 1};
constexpr Vec2 Middle{0.5f, 0.5f};
constexpr float LightPanel = 0.62f;               // luminance above which a label is dark
constexpr float IconFromWidth = 90;               // narrower buttons show their label alone
constexpr int ShortText = 80, LongText = 2000;    // characters that fields take
constexpr std::size_t NamedBelow = 40;            // longer texts would make long object names

constexpr std::pair<std::string_view, const char*> CommandIcons[] = {
    {"Tripod camera", "telescope"},
    {"Reset", "rotate-ccw"},
    {"Start", "play"},
    {"Credits", "info"},
    {"New folder", "folder"},
    {"Withdraw to Bank", "wallet"},
    {"Receive earnings", "wallet"},
    {"Search the web", "search"},
    {"Cancel", "x"},
    {"Cancel upload", "x"},
    {"Creator Studio", "chart-no-axes-combined"},
    {"Mute", "mic-off"},
    {"Unmute", "mic"},
    {"Connection settings", "settings"},
    {"Pause", "pause"},
    {"Save", "save"},
    {"Save settings", "save"},
    {"Delete", "trash-2"},
    {"Close all", "trash-2"},
    {"Confirm delete", "trash-2"},
    {"Save contact", "user-round-plus"},
    {"Add contact", "user-round-plus"},
    {"Your videos", "video"},
    {"Your channel", "video"},
    {"Sit and work", "armchair"},
    {"Publish", "upload"},
    {"Upload", "upload"},
    {"Upload video", "upload"},
    {"Upload a video", "upload"},
    {"Wear outfit", "shirt"},
    {"Open wardrobe", "shirt"},
    {"Stand up", "log-out"},
    {"Go for long drive", "car-front"},
    {"Cancel long drive", "car-front"},
    {"Focus screen", "zoom-in"},
    {"Room view", "zoom-in"},
    {"Continue", "chevron-right"},
    {"New tab", "plus"},
    {"Send coins", "arrow-up-right"},
    {"Confirm send", "arrow-up-right"},
    {"Take phone", "hand"},
    {"Pickup car", "car-front"},
    {"Watch Ad to Change Dress", "play"},
};

const char* CommandIcon(std::string_view name)
{
    for (const auto& [label, icon] : CommandIcons)
        if (label == name) return icon;
    return nullptr;
}

Colour InkOn(const Colour& back)
{
    return 0.299f * back.r + 0.587f * back.g + 0.114f * back.b > LightPanel ? DarkInk : White;
}

}

void DeviceUI::Theme(bool dark)
{
    Ink = dark ? Colour{0.94f, 0.95f, 0.97f, 1} : DarkInk;
    Muted = dark ? Colour{0.65f, 0.69f, 0.75f, 1} : Colour{0.4f, 0.43f, 0.48f, 1};
    Paper = dark ? Colour{0.065f, 0.072f, 0.085f, 1} : Colour{0.96f, 0.97f, 0.98f, 1};
    Surface = dark ? Colour{0.12f, 0.135f, 0.16f, 1} : White;
}

Ui::Box& DeviceUI::Rect(Ui::Box& parent, std::string_view name, const Place& place)
{
    return parent.New(name).Pin({0, 1}, {place.x, -place.y}, {place.w, place.h});
}

Ui::Picture& DeviceUI::Panel(Ui::Box& parent, std::string_view name, const Place& place, const Colour& colour,
                             float radius)
{
    auto& panel = Rect(parent, name, place).Add<Ui::Picture>();
    panel.colour = colour;
    panel.radius = radius;
    panel.touchable = false;
    return panel;
}

Ui::Label& DeviceUI::Text(Ui::Box& parent, std::string_view text, const Place& place, const Look& look)
{
    const std::string_view name = Engine::Text::Length(text) < NamedBelow ? text : "Text";
    auto& label = Rect(parent, name, place).Add<Ui::Label>();
    label.text = text;
    if (Art) label.font = Art->Font();
    label.size = look.size;
    label.least = look.least;
    label.colour = look.colour.value_or(Ink);
    label.bold = look.bold;
    label.align = look.align;
    label.shortens = true;
    label.touchable = false;
    return label;
}

Ui::Picture& DeviceUI::Icon(Ui::Box& parent, const std::string& id, float x, float y, float size,
                            std::optional<Colour> colour)
{
    auto& icon = Panel(parent, id, {x, y, size, size}, colour.value_or(Ink));
    icon.sprite = Art ? Art->Icon(id) : DeviceArt::Packaged(id);
    icon.way = Ui::Picture::Way::Whole;
    return icon;
}

Ui::Button& DeviceUI::Pressable(Ui::Box& box, Ui::Graphic& target, Action click)
{
    auto& button = box.Add<Ui::Button>();
    button.target = &target;
    button.clicked = [this, click = std::move(click)] {
        if (Click) Click();
        if (click) click();
    };
    return button;
}

void DeviceUI::AddHint(Ui::Box& box, std::string_view text)
{
    auto& hint = box.Add<DeviceHint>();
    hint.text = text;
    hint.show = [this](std::string_view shown) {
        if (Hint) Hint(shown);
    };
}

Ui::Button& DeviceUI::Button(Ui::Box& parent, std::string_view name, const Place& place, Action click,
                             std::optional<Colour> colour, const std::string& icon)
{
    const auto [x, y, w, h] = place;
    auto& panel = Panel(parent, name, place, colour.value_or(Accent), Rounded);
    panel.touchable = true;
    auto& button = Pressable(panel.box, panel, std::move(click));
    button.tints.highlighted = {0.88f, 0.9f, 0.96f, 1};
    button.tints.pressed = {0.7f, 0.76f, 0.9f, 1};
    button.tints.disabled = {0.48f, 0.48f, 0.48f, 0.65f};
    if (!icon.empty()) {
        Icon(panel.box, icon, (w - 24) / 2, (h - 24) / 2, 24, InkOn(panel.colour));
        AddHint(panel.box, name);
        return button;
    }
    const Colour ink = InkOn(panel.colour);
    if (const char* command = w >= IconFromWidth ? CommandIcon(name) : nullptr) {
        Icon(panel.box, command, 12, (h - 22) / 2, 22, ink);
        Text(panel.box, name, {42, 0, w - 50, h}, {17, ink, true, Middle, 12}).wraps = false;
    } else {
        const float margin = w < IconFromWidth ? 4 : 8;
        Text(panel.box, name, {margin, 0, w - 2 * margin, h}, {17, ink, true, Middle});
    }
    return button;
}

Ui::Picture& DeviceUI::AppSign(Ui::Box& parent, const std::string& icon, float x, float y, float size)
{
    const float grown = icon == "app-vizev" ? size / 4 : 0;    // this one's picture has a wider margin than the others'
    return Icon(parent, icon, x - grown / 2, y - grown / 2, size + grown, White);
}

Ui::Button& DeviceUI::AppIcon(Ui::Box& parent, std::string_view name, const std::string& icon, float x, float y,
                              float size, Action click)
{
    auto& tile = Panel(parent, name, {x, y, size, size}, Unseen, Rounded);
    tile.touchable = true;
    auto& picture = AppSign(tile.box, icon, 3, 3, size - 6);
    AddHint(tile.box, name);
    return Pressable(tile.box, picture, std::move(click));
}

Ui::Button& DeviceUI::Symbol(Ui::Box& parent, std::string_view name, const std::string& icon, const Place& place,
                             Action click, const Colour& colour)
{
    auto& panel = Panel(parent, name, place, Unseen);
    panel.touchable = true;
    auto& sign = Icon(panel.box, icon, (place.w - 22) / 2, (place.h - 22) / 2, 22, colour);
    AddHint(panel.box, name);
    return Pressable(panel.box, sign, std::move(click));
}

Ui::Box& DeviceUI::Scroll(Ui::Box& parent, std::string_view name, const Place& place)
{
    auto& panel = Panel(parent, name, place, Unseen);
    panel.touchable = true;
    auto& window = Panel(panel.box, "Viewport", {0, 0, place.w, place.h}, White);
    window.touchable = true;
    window.box.Add<Ui::Clip>().shown = false;
    Ui::Box& content = Rect(window.box, "Content", {0, 0, place.w, place.h});
    content.Add<Ui::OneSize>();
    auto& column = content.Add<Ui::Column>();
    column.spacing = 8;
    column.grows = true;
    panel.box.Add<Ui::ScrollView>().content = &content;
    return content;
}

Ui::Box& DeviceUI::Row(Ui::Box& content, std::string_view name, float w, float h)
{
    Ui::Box& row = Rect(content, name, {0, 0, w, h});
    row.Add<Ui::RowHeight>();
    SetHeight(row, h);
    return row;
}

void DeviceUI::SetHeight(Ui::Box& row, float h)
{
    auto& asked = *row.Get<Ui::RowHeight>();
    asked.least = asked.wanted = h;
}

Ui::TextureView& DeviceUI::Picture(Ui::Box& parent, const Engine::TextureRef& texture, const Place& place)
{
    auto& picture = Rect(parent, "Image", place).Add<Ui::TextureView>();
    picture.texture = texture;
    picture.touchable = false;
    return picture;
}

Ui::TextureView& DeviceUI::PictureFit(Ui::Box& parent, const Engine::TextureRef& texture, const Place& place)
{
    if (!texture) return Picture(parent, texture, place);
    const float width = float(texture->Width()), height = float(texture->Height());
    const float scale = std::min(place.w / width, place.h / height), w = width * scale, h = height * scale;
    return Picture(parent, texture, {place.x + (place.w - w) / 2, place.y + (place.h - h) / 2, w, h});
}

Ui::Field& DeviceUI::Input(Ui::Box& parent, std::string_view name, std::string_view value, const Place& place,
                           std::function<void(const std::string&)> changed, bool manyLines)
{
    const float inset = manyLines ? 8 : 0, w = place.w - 24, h = place.h - 2 * inset;
    auto& panel = Panel(parent, name, place, Surface, Rounded);
    panel.touchable = true;
    Ui::Box& window = Rect(panel.box, "Viewport", {12, inset, w, h});
    window.Add<Ui::Clip>();
    window.Add<Ui::OneSize>();    // no button beside it makes it smaller
    const Look look{17, {}, false, {0, manyLines ? 1 : 0.5f}};
    auto& text = Text(window, "", {0, 0, w, h}, look);
    auto& hint = Text(window, name, {0, 0, w, h}, {17, Muted, false, look.align});
    text.shortens = false;
    text.wraps = manyLines;

    auto& field = panel.box.Add<Ui::Field>();
    field.target = &panel;
    field.label = &text;
    field.hint = &hint;
    field.manyLines = manyLines;
    field.limit = manyLines ? LongText : ShortText;
    field.text = value;
    field.changed = std::move(changed);
    return field;
}

Ui::Slider& DeviceUI::Slider(Ui::Box& parent, std::string_view name, float x, float y, float w, float value,
                             std::function<void(float)> changed)
{
    auto& band = Panel(parent, name, {x, y, w, 30}, Unseen);
    band.touchable = true;
    Ui::Box& root = band.box;
    Panel(root, "Rail", {0, 12, w, 6}, Muted, Rounded);
    auto& fill = Panel(Rect(root, "Fill area", {0, 12, w, 6}), "Fill", {}, Accent, Rounded);
    fill.box.Fill();
    auto& handle = Panel(Rect(root, "Handle area", {11, 0, w - 22, 30}), "Handle", {}, Accent, 11);
    handle.box.Pin({0, 0}, {}, {22, -8});
    handle.box.pivot = Middle;
    handle.box.anchorHigh = Vec2{0, 1};

    auto& slider = root.Add<Ui::Slider>();
    slider.target = &handle;
    slider.fill = &fill.box;
    slider.handle = &handle.box;
    slider.value = value;
    slider.changed = std::move(changed);
    return slider;
}

Ui::Toggle& DeviceUI::Toggle(Ui::Box& parent, std::string_view name, float x, float y, float w, bool value,
                             std::function<void(bool)> changed)
{
    Text(parent, name, {x, y, w - 54, 40}, {17});
    auto& track = Panel(parent, name, {x + w - 48, y + 5, 44, 28}, Muted, 14);
    track.touchable = true;
    auto& mark = Panel(track.box, "On", {2, 2, 40, 24}, Accent, 12);
    auto& thumb = Panel(track.box, "Thumb", {value ? 22.f : 4.f, 5, 18, 18}, White, 9);

    auto& toggle = track.box.Add<Ui::Toggle>();
    toggle.target = &track;
    toggle.mark = &mark;
    toggle.thumb = {&thumb.box, {4, -5}, {22, -5}};
    toggle.on = value;
    toggle.changed = std::move(changed);
    return toggle;
}

void DeviceUI::Clear(Ui::Box& parent)
{
    const auto children = [&parent] { return parent.object.Children(); };
    for (std::size_t left = children().size(); left > 0; left--) Destroy(*children()[left - 1]);
}

void DeviceHint::Entered(const Ui::Pointer& pointer)
{
    if (show && pointer.id < 0) show(text), shown = true;    // a finger would lie on it
}

void DeviceHint::Left(const Ui::Pointer&)
{
    if (std::exchange(shown, false)) show("");
}

void DeviceHint::Disabled()
{
    if (std::exchange(shown, false) && !Leaving()) show("");
}

void DeviceCommitOnRelease::Released(const Ui::Pointer&)
{
    if (commit) commit();
}

}
