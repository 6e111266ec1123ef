#include "game/town/world/footsteps.h"

#include "engine/data/scene_file.h"
#include "engine/maths/random.h"
#include "engine/physics/space.h"
#include "game/vehicles/front_plot_mud.h"
#include "game/vehicles/tyre_surface.h"

namespace KelboGame::Town {

using namespace Engine;

COMPONENT(Footsteps)

namespace {

constexpr float Heard = 15;                                   // metres
constexpr float Walking = 0.55f, Running = 0.9f, Jump = 1;    // volumes
constexpr float Soft = 0.08f;                                 // of the mud that smacks
constexpr int Kinds = 4;                                      // recordings of each ground

}

void Footsteps::Created() { figure = object.Get<Animation::Figure>(); }

/// Both gaits begin with the left foot's landing, and the right one lands in their middle.
void Footsteps::Frame()
{
    if (!figure) return;
    const auto playing = figure->Fading() ? figure->Next() : figure->Now();
    const bool runs = playing.state == "Run", walks = runs || playing.state == "Walk";
    const bool flies = playing.state == "Jump" || playing.state == "Fall";
    if (std::exchange(inAir, flies) && !flies) Land(Jump);
    const int now = walks ? int(playing.share * 2) : 0;
    if (!walks) gait.clear();
    else if (gait != playing.state) gait = playing.state;
    else if (now != landed) Land(runs ? Running : Walking);
    landed = now;
}

void Footsteps::Land(float volume)
{
    steps++;
    const auto* listener = world.First<Audio::Listener>();
    if (!listener || Distance(listener->object.Position(), object.Position()) > Heard) return;
    if (!sound) {
        sound = world.Create("Steps", &object).Add<Audio::Sound>();
        sound->min = 1.5f, sound->max = Heard, sound->priority = 200;
    }
    ground = GroundBelow();
    last = (last + Dice.FromTo(1, Kinds - 1)) % Kinds;
    sound->pitch = Dice.Between(0.93f, 1.07f);
    const Asset<Audio::Clip> clip = Load<Audio::Clip>("sounds/steps/" + ground + "-" + std::to_string(last + 1));
    sound->PlayOnce(clip, volume * weight * Dice.Between(0.75f, 1.f));
}

const char* Footsteps::GroundBelow() const
{
    using namespace Physics;
    const auto solid = [](const Collider& other) { return other.Form() != Shape::Walker && !other.Trigger(); };
    const Hit hit = Space::Of(world).Ray(object.Position() + Up * 0.5f, -Up, 1.2f, {AllLayers, true, solid});
    if (!hit) return "paving";
    if (Vehicles::FrontPlotMud::Sample(hit) > Soft) return "mud";
    if (hit.collider->object.name.find(" floor") != std::string::npos) return "floor";
    return Vehicles::TyreSurface::Classify(*hit.collider) == Vehicles::TyreSurfaceKind::Loose ? "grass" : "paving";
}

}
