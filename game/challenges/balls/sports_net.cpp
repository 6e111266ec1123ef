/*
 * Hides a net's model behind a mesh that can be bent, and lets it swing as a fading wave after a
 * touch. Hang builds that mesh as soon as the model has been read; until then touches are ignored.
 * Touch only notes place, direction and strength, LateFrame bends the corners from them, and Rest
 * puts them back.
 */
#include "game/challenges/balls/sports_net.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Challenges {

using namespace Engine;

COMPONENT(SportsNet)

namespace {

constexpr float Lasts = 1.1f;           // seconds
constexpr double Interval = 1 / 30.;    // a net needs no more of them
constexpr float Swing = 19, Fades = 4.5f;
constexpr float Reach = 1.6f;    // how fast it falls off with the square of the distance
constexpr float Held = 5;        // of the movement, for each metre from the edge where it is tied
constexpr float BySpeed = 0.018f, Least = 0.045f, Most = 0.24f;    // metres of movement

}

void SportsNet::Created() { Hang(); }

void SportsNet::Hang()
{
    if (hung) return;
    auto& model = *object.Get<Render::Model>();
    if (!model.IsRead()) return;
    // Set before the file is examined, so a model without a mesh isn't tried again in every frame.
    hung = true;
    const Render::ModelFile* file = model.File();
    const auto drawn = [](const Render::ModelFile::Node& node) { return node.mesh >= 0; };
    const auto node =
        file ? std::ranges::find_if(file->nodes, drawn) : std::vector<Render::ModelFile::Node>::const_iterator{};
    if (!file || node == file->nodes.end()) return;
    cords = world.Create("Cords", &object).Add<Render::MadeModel>();
    // With no place of its own the mesh shares the object's axes, in which Touch stores the
    // impact.
    cords->object.SetLocalPlace({});
    cords->film = Load<Render::Film>("particles/net");
    cords->mesh = Render::ReadMesh(model.model, model.part.empty() ? node->name : model.part);
    rest = cords->mesh->positions;
    const Box& size = cords->mesh->Bounds();
    lowest = size.centre.y - size.half.y, highest = size.centre.y + size.half.y;
    model.SetEnabled(false);    // hidden, it would come back with its cell
}

void SportsNet::Touch(Vec3 point, Vec3 velocity)
{
    if (!cords) return;
    const float speed = Length(velocity);
    impact = object.PointToLocal(point);
    direction = object.DirectionToLocal(Normal(velocity));
    strength = Hold(speed * BySpeed, Least, Most);
    // Clearing nextFrame lets the new ripple show at once instead of waiting out the interval.
    age = 0, nextFrame = 0;
    impacts++;
}

void SportsNet::LateFrame()
{
    Hang();
    if (age >= Lasts || !cords) return;
    age += Clock().Delta();
    if (age >= Lasts) return Rest();
    if (Clock().Now() < nextFrame) return;
    nextFrame = Clock().Now() + Interval;
    const Vec3 wave = direction * (strength * std::sin(Swing * age) * std::exp(-Fades * age));
    std::vector<Vec3>& corners = cords->mesh->positions;
    for (std::size_t i = 0; i < rest.size(); i++) {
        const Vec3 at = rest[i], off = at - impact;
        // The net is tied above and below: 5 cm from either edge a corner makes a quarter of the
        // movement, from 20 cm on all of it.
        const float loose = Hold01(Held * std::min(at.y - lowest, highest - at.y));
        // Starts from the resting corner each time, so errors don't add up.
        corners[i] = at + wave * (std::exp(-Reach * Dot(off, off)) * loose);
    }
    cords->mesh->Update();
}

void SportsNet::Rest()
{
    cords->mesh->positions = rest;
    cords->mesh->Update();
}

void SportsNet::Disabled()
{
    if (cords && age < Lasts) Rest();
    // Any age beyond Lasts means still, so the ripple doesn't go on when the net is shown again.
    age = 2;
}

}
