#include "game/character/touch_layer.h"

#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "game/character/touch_disc.h"
#include "game/ui/device_art.h"
#include "game/ui/layers.h"

namespace KelboGame::Character {

using Engine::Colour;
using Engine::Vec2;
using Engine::Ui::Box;
using Engine::Ui::Picture;
using Does = TouchControl::Kind;

COMPONENT(TouchLayer)

namespace {

constexpr Colour Unseen{0, 0, 0, 0}, Knob{1, 1, 1, 0.72f}, Ink{1, 1, 1, 0.92f};
constexpr float StickSize = 208, KnobSize = 88;
constexpr Vec2 StickHome{176, 168};    // its middle, from the lower left corner
constexpr float Fades = 10;            // share a second

TouchDisc& AddDisc(Box& parent, const char* name, float size, const Colour& colour)
{
    auto& disc = parent.New(name).Add<TouchDisc>();
    disc.box.extra = Vec2{size, size};
    disc.colour = colour;
    disc.touchable = false;
    return disc;
}

}

void TouchLayer::Created()
{
    auto& canvas = *object.Get<Engine::Ui::Canvas>();
    canvas.fit = Engine::Ui::Fit::Match(1280, 720, 1);    // thumbs are as large on wide screens
    canvas.order = Layer::Thumbs;
    Box& safe = canvas.box.New("Safe area").Fill();
    safe.Add<TouchSafeArea>();
    fade = safe.Add<Engine::Ui::Fade>();
    Add(safe, "Look", Does::Look);    // first, so everything else lies over it
    AddStick(safe);
    AddButton(safe, "Jump", Does::Jump, "chevrons-up", {-112, 118}, 112);
    AddButton(safe, "Run", Does::Run, "footprints", {-232, 84}, 88);
    if (input && !input->touchRoot) input->touchRoot = object;
}

/// While somebody else has the input there is nothing to hold on to.
void TouchLayer::Frame()
{
    const float wanted = input && input->readDevices ? 1 : 0;
    fade->alpha = Engine::Towards(fade->alpha(), wanted, Fades * Clock().UnscaledDelta());
    fade->blocks = wanted > 0 || (input && input->CanLook());
}

TouchControl& TouchLayer::Add(Box& parent, const char* name, Does kind)
{
    Box& box = parent.New(name).Fill();
    box.Add<Picture>().colour = Unseen;
    auto& control = box.Add<TouchControl>();
    control.kind = kind;
    control.input = input;
    return control;
}

void TouchLayer::AddStick(Box& parent)
{
    TouchControl& control = Add(parent, "Move", Does::Move);
    Box& room = *control.object.Get<Box>();
    room.anchorHigh = Vec2{0.42f, 0.7f};
    Box& base = AddDisc(room, "Joystick", StickSize, TouchControl::Resting).box;
    base.anchorLow = base.anchorHigh = Vec2{};
    base.position = StickHome;
    control.joystick = base;
    control.knob = AddDisc(base, "Knob", KnobSize, Knob).box;
    control.Enabled();    // now it knows where the base is at home
}

void TouchLayer::AddButton(Box& parent, const char* name, Does kind, const char* icon, Vec2 fromCorner, float size)
{
    TouchControl& control = Add(parent, name, kind);
    Box& box = *control.object.Get<Box>();
    box.anchorLow = box.anchorHigh = Vec2{1, 0};
    box.extra = Vec2{size, size};
    box.position = fromCorner;
    control.face = AddDisc(box, "Disc", size, TouchControl::Resting);
    auto& image = box.New("Icon").Fill(size * 0.2f).Add<Picture>();
    image.sprite = DeviceArt::Packaged(icon);
    image.way = Picture::Way::Whole;
    image.colour = Ink;
    image.touchable = false;
}

}
