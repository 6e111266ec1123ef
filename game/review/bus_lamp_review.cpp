/*
 * Keeps a few switches for a bus and turns them into lamp colours, a level of detail, a camera
 * place and a line of text. A button only changes a switch; camera, level and lamps are then all
 * set anew from the switches, so no button has to know what the others did. Between presses, the
 * frames do nothing but blink the indicators.
 */
#include "game/review/bus_lamp_review.h"

#include "engine/data/scene_file.h"
#include "engine/maths/colour_product.h"

namespace KelboGame::BusReview {

using namespace Engine;

COMPONENT(BusLampReview)

namespace {

constexpr Colour White{0.92f, 0.98f, 1, 1}, Red{1, 0.025f, 0.015f, 1}, Amber{1, 0.34f, 0.035f, 1};
constexpr double BlinkSeconds = 0.85, BlinkOn = 0.43;

struct Shot {
    Vec3 from, at;    // z counts towards the front of the bus
    float fieldOfView;
};
// Picked by the angle, so their order is tied to the numbers that Activate gives it: 0 at the
// start, 1 rear, 2 close, 3 far.
constexpr Shot Shots[] = {{{-10.1f, 4.2f, 13}, {0, 1.3f, 0}, 39},
                          {{10.5f, 4, -12.2f}, {0, 1.3f, 0}, 39},
                          {{-0.82f, 2.15f, 3.1f}, {0, 1.5f, 4.8f}, 60},
                          {{-21, 8.1f, 27}, {0, 1.3f, 0}, 48}};
constexpr std::size_t Finest = 0, Middle = 1, Coarsest = 2;

/// A hidden one keeps its last colour.
void Show(const BusLampReview::Models& lamps, bool on, Colour colour)
{
    for (const auto& lamp : lamps) {
        lamp->hidden = !on;
        if (!on) continue;
        lamp->values.Set("_BaseColor", colour);
        lamp->values.Set("_EmissionColor", colour);    // glass that only takes light is dark at night
    }
}

}

void BusLampReview::Started() { BuildButtons(); }

void BusLampReview::BuildButtons()
{
    constexpr float Wide = 106, High = 40, Gap = 8, Margin = 18;
    sheet.Lay(object);
    const char* const names[] = {"Lamps",   "Brake", "Left",   "Right",  "Hazards",
                                 "Reverse", "Rear",  "Detail", "Inside", "Far"};
    // The place of a name is the action that its key sends, so the names must stay in the order of
    // the enum.
    for (int i = 0; i < int(std::size(names)); i++)
        sheet.AddKey(names[i], {Margin + float(i) * (Wide + Gap), Margin, Wide, High}, [this, i] { Activate(i); });
    status = sheet.AddPlate("State", {Margin, Margin + High + Gap, 620, 34});
    status.Write(Status());
}

void BusLampReview::Enabled()
{
    ForceLevel(Middle);
    PlaceCamera();
    ApplyLamps();
}

void BusLampReview::Activate(int action)
{
    // A second press goes back to 0, another choice replaces the first: with hazards on (3), Left
    // gives 1, and Left again gives 0.
    const auto turn = [](int& value, int to) { value = value == to ? 0 : to; };
    switch (action) {
    case Headlights: headlights = !headlights; break;
    case Brakes: braking = !braking; break;
    case Left: turn(signal, 1); break;
    case Right: turn(signal, 2); break;
    case Hazards: turn(signal, 3); break;
    case Reverse: reversing = !reversing; break;
    case Rear: turn(angle, 1); break;
    case Detail: detail = !detail; break;
    case Close: turn(angle, 2); break;
    case Far: turn(angle, 3); break;
    default: break;
    }
    PlaceCamera();
    // The far view wins over the detail switch, which keeps its state for the way back.
    ForceLevel(angle == 3 ? Coarsest : detail ? Finest : Middle);
    ApplyLamps();
    if (sheet.Lies()) status.Write(Status());
}

std::string BusLampReview::Status() const
{
    constexpr const char *Signals[] = {"Signals off", "Left signal", "Right signal", "Hazards"}, *Between = "   ·   ";
    std::string text = angle == 3 ? "Far LOD" : detail ? "Detail LOD" : "Mobile LOD";
    text += std::string(Between) + (headlights ? "Lamps on" : "Lamps off") + Between + Signals[signal];
    if (braking) text += std::string(Between) + "Brake";
    if (reversing) text += std::string(Between) + "Reverse";
    return text;
}

void BusLampReview::ForceLevel(std::size_t level)
{
    // A bus with fewer levels shows its last one: of two, level 2 becomes 1. Without levels the
    // loop never gets to the subtraction, which would wrap round.
    for (std::size_t i = 0; i < levels.size(); i++) levels[i]->SetActive(i == std::min(level, levels.size() - 1));
}

void BusLampReview::PlaceCamera()
{
    float middle = 0;
    // The mean z of the headlamps tells which end is the front. Dividing inside the loop means
    // that no headlamps leave 0 rather than a division by zero.
    for (const auto& lamp : headlamps) middle += lamp->Bounds().centre.z / float(headlamps.size());
    const float front = middle > object.Position().z ? 1.f : -1.f;
    const Shot& shot = Shots[angle];
    // Only z is mirrored. For a front towards negative z, the close shot moves from 3.1 to -3.1
    // and looks at -4.8 instead of 4.8.
    const Vec3 from{shot.from.x, shot.from.y, shot.from.z * front}, at{shot.at.x, shot.at.y, shot.at.z * front};
    view->object.SetPlace({from, Look(at - from)});
    view->fieldOfView = shot.fieldOfView;
}

void BusLampReview::ApplyLamps()
{
    Show(headlamps, headlights, Times(White, 1.5f));
    if (footprint) footprint->SetActive(headlights);
    // The tails serve twice: dim with the headlights, brighter as soon as the brake is on, with or
    // without them.
    Show(tails, headlights || braking, Times(Red, braking ? 1.4f : 0.66f));
    Show(brakes, braking, Times(Red, 1.7f));
    Show(reverseLamps, reversing, White);
    // Taken anew here because Frame lets it go stale while no signal is on.
    blink = BlinksNow();
    ApplySignals();
}

// Worked out from the clock alone, so both sides blink together: at 2 seconds the rest is 0.3,
// which is on; at 1.4 it is 0.55, which is off.
bool BusLampReview::BlinksNow() const { return std::fmod(Clock().Unscaled(), BlinkSeconds) < BlinkOn; }

void BusLampReview::ApplySignals()
{
    // Signal is read as two bits, so 3 lights both sides.
    Show(leftIndicators, blink && signal & 1, Times(Amber, 1.3f));
    Show(rightIndicators, blink && signal & 2, Times(Amber, 1.3f));
}

void BusLampReview::Frame()
{
    // Colours are set only when the phase changes, not in each frame.
    if (!signal || blink == BlinksNow()) return;
    blink = !blink;
    ApplySignals();
}

}
