#include "game/program/screen_check.h"

#include "engine/ui/control.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"

#include <cmath>
#include <cstdio>

namespace KelboGame {

using namespace Engine;
using namespace Engine::Ui;

namespace {

constexpr float FingerWidth = Fingertip::Width,
                Readable = 1.9f;    // millimetres; the least height of a line's letters with their rests
constexpr float Seen = 0.35f;       // least alpha
constexpr float Step = 0.25f;       // millimetres
constexpr int Probes = 7;           // a side
constexpr float Covered = 0.3f;     // share of a control that presses something else
constexpr float Uneven = 0.1f;      // share by which letters of neighbours may differ

struct Visible {
    float alpha = 1;
    Area area;    // pixels
};

Area Around(const std::array<Vec2, 4>& corners)
{
    Area area{corners[0], corners[0]};
    for (const Vec2 corner : corners) area = area.With(corner);
    return area;
}

/// What is left of a part of a box behind all groups and cuts above it.
Visible Left(Ui::Box& box, const Area& part)
{
    Visible left;
    left.area = part;
    bool counts = true;
    for (Ui::Box* at = &box; at; at = at->Outer()) {
        if (const auto& fade = at->parts.fade; fade && counts) {
            left.alpha *= fade->alpha;
            counts = !fade->alone;
        }
        if (at != &box && at->parts.clip) left.area = left.area.Cut(Around(at->Corners()));
    }
    return left;
}

/// Tabs, buttons side by side, rows of a list: their boxes lie in the same one, and they wish for the same size.
bool StandTogether(const Label& a, const Label& b)
{
    const auto around = [](const Label& label) { return label.object.Parent()->Parent(); };
    return around(a) == around(b) && a.object.Parent() != b.object.Parent() && a.size() == b.size() &&
           a.box.Size().y == b.box.Size().y;
}

std::string NameOf(const Object& object)
{
    std::string name = object.name;
    if (const auto* label = object.Below<Label>(); label && label->text() != name) name += " \"" + label->text() + "\"";
    return "\"" + name + "\" of " + (object.Parent() ? object.Parent()->name : "");
}

}

ScreenCheck::ScreenCheck(World& world) : world(world), millimetre(std::max(Screens::Of(world).millimetre, 1.f)) {}

std::vector<std::string> ScreenCheck::Faults()
{
    faults.clear();
    Controls();
    Texts();
    return std::move(faults);
}

std::string ScreenCheck::Millimetres(float pixels) const
{
    char text[16];
    std::snprintf(text, sizeof text, "%.1f", double(pixels / millimetre));
    return text;
}

/// How far around its middle a finger presses it, at most a fingertip.
Vec2 ScreenCheck::Felt(const Control& control, Vec2 middle) const
{
    const Pointers& pointers = Screens::Of(world).pointers;
    Vec2 size;
    for (const Vec2 way : {Vec2{1, 0}, Vec2{-1, 0}, Vec2{0, 1}, Vec2{0, -1}})
        for (float far = 0; far < FingerWidth / 2; far += Step) {
            if (pointers.Meant(middle + way * (far * millimetre)) != &control) break;
            size = size + Vec2{std::abs(way.x), std::abs(way.y)} * (Step * millimetre);
        }
    return size;
}

void ScreenCheck::Controls()
{
    Screens& screens = Screens::Of(world);
    for (Control* control : world.All<Control>()) {
        const Canvas* canvas = control->box.OnCanvas();
        if (!control->object.InPlay() || !control->Usable() || !canvas || canvas->InRoom()) continue;
        const Visible seen = Left(control->box, Around(control->box.Corners()));
        const Vec2 size = seen.area.Size();
        if (seen.area.Empty() || seen.alpha < Seen) continue;
        int others = 0;
        const Object* other = nullptr;
        for (int i = 0; i < Probes * Probes; i++) {
            const Vec2 share{(float(i % Probes) + 0.5f) / Probes, (float(i / Probes) + 0.5f) / Probes};
            const Vec2 at = seen.area.low + size * share;
            const Control* pressed = screens.pointers.Meant(at);
            if (pressed == control) continue;
            others++;
            if (const Graphic* hit = pressed ? nullptr : screens.Hit(at)) other = &hit->object;
            if (pressed) other = &pressed->object;
        }
        const std::string name = NameOf(control->object);
        if (float(others) > Covered * Probes * Probes)
            faults.push_back("covered " + std::to_string(others * 100 / (Probes * Probes)) + "%: " + name + " by " +
                             (other ? NameOf(*other) : "nothing that feels touches"));
        const Vec2 felt = Felt(*control, seen.area.Centre());
        if (std::min(felt.x, felt.y) < FingerWidth * 0.9f * millimetre)
            faults.push_back("small, " + Millimetres(felt.x) + " x " + Millimetres(felt.y) + " mm: " + name);
        const Area& safe = screens.Safe();
        if (seen.area.low.x < safe.low.x - 1 || seen.area.high.x > safe.high.x + 1)
            if (size.x < screens.Size().x / 2) faults.push_back("below the notch: " + name);
    }
}

void ScreenCheck::Texts()
{
    struct Line {
        Label* label;
        Area area;
    };
    std::vector<Line> seen;
    for (Label* label : world.All<Label>()) {
        const Canvas* canvas = label->box.OnCanvas();
        if (!label->object.InPlay() || !label->IsEnabled() || label->text().empty() || !canvas || canvas->InRoom())
            continue;
        const Area own = label->Covers();
        const Pose2 pose = label->box.ToCanvas().Scaled(canvas->Scale());
        const Area pixels = Area{pose * own.low, pose * own.low}.With(pose * own.high);
        const Visible left = Left(label->box, pixels);
        if (left.area.Empty() || left.alpha * label->colour->a < Seen || label->Tinted().a < Seen) continue;
        const std::string name = "\"" + label->text() + "\" of " + label->object.Parent()->name;
        const float letters = label->Smallest() * Length(pose.up);
        if (letters < Readable * millimetre) faults.push_back("tiny, " + Millimetres(letters) + " mm: " + name);
        if (label->Cut()) faults.push_back("cut off: " + name);
        if (left.area.low.x < Screens::Of(world).Safe().low.x - 1) faults.push_back("text below the notch: " + name);
        for (const Line& other : seen)
            if (StandTogether(*other.label, *label) &&
                std::fabs(other.label->Smallest() - label->Smallest()) > Uneven * label->Smallest())
                faults.push_back("uneven: " + name + " and \"" + other.label->text() + "\"");
        for (const Line& other : seen)
            if (other.label->box.OnCanvas()->order == canvas->order &&
                std::min(other.area.Cut(left.area).Size().x, other.area.Cut(left.area).Size().y) > millimetre)
                faults.push_back("across: " + name + " and \"" + other.label->text() + "\"");
        seen.push_back({label, left.area});
    }
}

}
