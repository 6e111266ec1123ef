#include "engine/physics/space.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"

/// What comes off a vehicle, or hangs on it by a hinge.
namespace KelboGame::Vehicles {

using Engine::Object;
using Engine::Vec3;

namespace {

constexpr int Unseen = 2;             // the layer of what nobody's feet, eyes or cameras look for
constexpr float Thinnest = 0.035f;    // metres of a box that others meet
constexpr double Lies = 8;            // seconds

}

/// A node of the drawing with all that sits on it, as a thing of its own that stands where it was.
Object& VehicleDamage::SetFree(const std::string& name, std::string_view node, float kilograms)
{
    const Panel& from = *Find(node);
    const auto change = std::ranges::find(from.model->changes, node, &Engine::Render::NodeChange::node);
    const Engine::Quat turned = change == from.model->changes.end() ? Engine::Quat{} : change->turned;
    Object& piece = world.Create(name, &object);
    piece.SetLocalPlace({InVehicle(from).origin, turned});
    piece.SetParent(nullptr);
    piece.layer = Unseen;

    auto& shown = piece.Add<Engine::Render::Model>();
    shown.model = from.model->model, shown.part = node;
    shown.values = from.model->values, shown.changes = ChangesBelow(node);
    auto& box = piece.Add<Engine::Physics::Collider>();
    box.SetBox(Most(shown.Size().half * 2, Engine::One * Thinnest), shown.Size().centre);
    box.SetMeetsWalkers(false);
    for (Engine::Physics::Collider* own : body->Colliders(true)) Engine::Physics::Space::Of(world).Ignore(box, *own);
    piece.Add<Engine::Physics::Body>().SetMass(kilograms);
    return piece;
}

void VehicleDamage::CreateLoosePanel(VehicleImpactPart& part)
{
    if (!Find(part.hinge)) return;
    auto& panel = SetFree("Loose " + part.id, part.hinge, 14).Add<VehicleLoosePanel>();
    part.loosePanel = panel;
    panel.Hang(*this, std::size_t(&part - impactParts.data()), *body);
    for (VehicleImpactPart& pane : impactParts)    // its cracks come along
        if (pane.kind == VehicleImpactKind::Glass && pane.damage > 0 && CarrierOf(pane.surfaces[0]) == &part)
            Crack(pane);
}

void VehicleDamage::Throw(Object& piece, Vec3 velocity, Vec3 spin)
{
    if (debris.size() >= MaxDebris) {
        Destroy(debris.front());
        debris.erase(debris.begin());
    }
    auto& thrown = *piece.Get<Engine::Physics::Body>();
    thrown.SetDamping(0.3f, 0.05f);
    thrown.SetVelocity(velocity), thrown.SetSpin(spin);
    debris.push_back(piece);
    world.DestroyAfter(piece, Lies);
}

void VehicleDamage::ReleasedPanel(VehicleLoosePanel& panel)
{
    const auto* body = panel.object.Get<Engine::Physics::Body>();
    Throw(panel.object, body->Velocity(), body->Spin());
}

void VehicleDamage::ClearDebris()
{
    for (const auto& piece : debris) Destroy(piece);
    debris.clear();
}

void VehicleDamage::RefreshLooseAppearance()
{
    for (const VehicleImpactPart& part : impactParts)
        if (part.loosePanel && finest) part.loosePanel->CopyAppearance(*finest);
}

}
