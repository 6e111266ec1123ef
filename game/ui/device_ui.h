#pragma once

#include "engine/ui/field.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/device_art.h"

namespace KelboGame {

namespace Ui = Engine::Ui;
using Engine::Colour;
using Engine::Ref;
using Engine::Vec2;

/// Builds the panels, lists and controls of all screens. An owner keeps one as long as what it has built, and builds a
/// page anew by clearing it.
class DeviceUI {
public:
    struct Place {    // from the parent's top-left corner, y downwards
        float x = 0, y = 0, w = 0, h = 0;
    };
    struct Look {    // of a text
        float size = 18;
        std::optional<Colour> colour{};    // none: Ink
        bool bold = false;
        Vec2 align{0, 0.5f};    // 0 left or bottom, 1 right or top
        float least = 0;        // shrinks down to this before it ends in "…"; 0: never
    };
    using Action = std::function<void()>;
    static constexpr float Rounded = 8;    // the usual radius of a panel

    const Ref<DeviceArt> Art;    // none: the packaged icons
    Colour Ink, Muted, Paper, Surface, Accent{0.12f, 0.36f, 0.87f, 1};
    std::function<void(std::string_view)> Hint;    // what the mouse is over; empty when it has left
    Action Click;                                  // before the action of every button

    explicit DeviceUI(Ref<DeviceArt> art) : Art(art) { Theme(false); }
    DeviceUI(const DeviceUI&) = delete;
    void Theme(bool dark);    // what is built already keeps its colours

    Ui::Box& Rect(Ui::Box& parent, std::string_view name, const Place& place);
    static void Fill(Ui::Box& box, float padding = 0) { box.Fill(padding); }
    Ui::Picture& Panel(Ui::Box& parent, std::string_view name, const Place& place, const Colour& colour,
                       float radius = 0);
    template<std::same_as<bool> T>    // a radius is wanted
    Ui::Picture& Panel(Ui::Box&, std::string_view, const Place&, const Colour&, T) = delete;
    Ui::Label& Text(Ui::Box& parent, std::string_view text, const Place& place, const Look& look);
    Ui::Label& Text(Ui::Box& parent, std::string_view text, const Place& place)
    {
        return Text(parent, text, place, {});
    }
    Ui::Picture& Icon(Ui::Box& parent, const std::string& id, float x, float y, float size,
                      std::optional<Colour> colour = {});    // none: Ink

    // With an icon a button shows nothing else; without, wide ones find the icon that belongs to their label.
    Ui::Button& Button(Ui::Box& parent, std::string_view name, const Place& place, Action click,
                       std::optional<Colour> colour = {}, const std::string& icon = "");
    static Ui::Label& LabelOf(Ui::Button& button) { return *button.box.object.Below<Ui::Label>(true); }
    Ui::Picture& AppSign(Ui::Box& parent, const std::string& icon, float x, float y, float size);
    Ui::Button& AppIcon(Ui::Box& parent, std::string_view name, const std::string& icon, float x, float y, float size,
                        Action click);
    Ui::Button& Symbol(Ui::Box& parent, std::string_view name, const std::string& icon, const Place& place,
                       Action click, const Colour& colour);

    Ui::Box& Scroll(Ui::Box& parent, std::string_view name, const Place& place);    // its content: add rows there
    Ui::Box& Row(Ui::Box& content, std::string_view name, float w, float h);
    static void SetHeight(Ui::Box& row, float h);    // once one knows what is in it
    Ui::TextureView& Picture(Ui::Box& parent, const Engine::TextureRef& texture, const Place& place);
    Ui::TextureView& PictureFit(Ui::Box& parent, const Engine::TextureRef& texture, const Place& place);

    // Only what the player changes calls back.
    Ui::Field& Input(Ui::Box& parent, std::string_view name, std::string_view value, const Place& place,
                     std::function<void(const std::string&)> changed = {}, bool manyLines = false);
    Ui::Slider& Slider(Ui::Box& parent, std::string_view name, float x, float y, float w, float value,
                       std::function<void(float)> changed);
    Ui::Toggle& Toggle(Ui::Box& parent, std::string_view name, float x, float y, float w, bool value,
                       std::function<void(bool)> changed);

    void AddHint(Ui::Box& box, std::string_view text);    // to what others have built
    static void Clear(Ui::Box& parent);

private:
    Ui::Button& Pressable(Ui::Box& box, Ui::Graphic& target, Action click);
};

/// Tells what the mouse is over.
class DeviceHint final : public Engine::Component, public Ui::HoverHandler {
public:
    std::function<void(std::string_view)> show;
    std::string text;

    void Entered(const Ui::Pointer&) override;
    void Left(const Ui::Pointer&) override;
    void Disabled() override;    // nobody tells that the mouse has left what has vanished

private:
    bool shown = false;
};

/// Beside a slider: what should happen once with the value in the end, not with each one on the way.
class DeviceCommitOnRelease final : public Engine::Component, public Ui::PressHandler {
public:
    std::function<void()> commit;

    void Released(const Ui::Pointer&) override;
    void Cancelled(const Ui::Pointer& pointer) override { Released(pointer); }    // the value is changed all the same
};

}
