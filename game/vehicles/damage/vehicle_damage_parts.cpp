#include "game/vehicles/damage/glass_cracks.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"

/// What a blow does to panes, lids, bumpers, lamps and doors.
namespace KelboGame::Vehicles {

using Engine::Hold01;
using Engine::Vec3;
using Kind = VehicleImpactKind;

namespace {

constexpr float Ajar = 0.12f;         // damage from which a lid doesn't stay shut
constexpr float Strong = 8;           // m/s: harder blows reach farther
constexpr float Laminated = 1.9f;     // metres that cracks run to a windscreen
constexpr float LampReach = 1.25f;    // metres

Vec3 Nearest(const Engine::Box& box, Vec3 point)
{
    return Least(Most(point, box.centre - box.half), box.centre + box.half);
}

float Smooth(float share) { return share * share * (3 - 2 * share); }

}

bool VehicleDamage::BreaksOff(const std::string& node)
{
    return node.find("lamp") != node.npos || node.find("light_") != node.npos || node.starts_with("light ");
}

void VehicleDamage::AffectParts(const Blow& blow)
{
    const bool frontal = HitsFront(blow.point, blow.inward);
    for (VehicleImpactPart& part : impactParts)
        if (!part.surfaces.empty() && !part.detached) Hit(part, blow, frontal);
}

void VehicleDamage::Hit(VehicleImpactPart& part, const Blow& blow, bool frontal)
{
    const float beyond = blow.speed - Strong;
    const Panel* nearest = nullptr;
    float distance = 0;
    for (const std::string& surface : part.surfaces) {
        const Panel* panel = Find(surface);
        const VehicleImpactPart* door = panel ? CarrierOf(surface) : nullptr;
        if (!panel || (door && door != &part && door->Away())) continue;
        const float off = Distance(BoxOf(*panel), blow.point);
        if (!nearest || off < distance) nearest = panel, distance = off;
    }
    if (!nearest || blow.speed < part.crackSpeed || part.crackSpeed == part.breakSpeed) return;

    const bool glass = part.kind == Kind::Glass;
    float reach = part.influenceRadius + (glass ? std::max(beyond, 0.f) * 0.065f : 0);
    if (part.laminated) reach = std::max(reach, Laminated);
    const bool far = frontal && beyond > 0 && part.frontalImpactReach > 0;
    if (far) reach += (std::max(reach, part.frontalImpactReach) - reach) * Hold01(beyond / 6);
    if (distance > reach) return;
    const float felt = (1 - 0.32f * Hold01(distance / std::max(reach, 0.01f))) * blow.speed;
    float level = Hold01((felt - part.crackSpeed) / (part.breakSpeed - part.crackSpeed));
    if (glass) level *= level;
    if (level <= 0) return;

    const bool whole = part.damage < 1;
    part.damage = Hold01(0.18f * level + std::max(part.damage, level));
    const Engine::Box box = BoxOf(*nearest);
    part.strike = Nearest(box, blow.point);
    if (far && part.laminated) part.strike = Engine::Lerp(part.strike, box.centre, 0.48f);
    ApplyPart(part);
    if (part.loosePanel)
        part.loosePanel->Strike(object.ToWorld().Point(blow.point), object.Rotation() * blow.inward, blow.speed);
    if (part.damage >= 1 && whole) Fail(part, blow);
}

void VehicleDamage::Fail(VehicleImpactPart& part, const Blow& blow)
{
    const Vec3 inward = object.Rotation() * blow.inward;
    if (part.kind == Kind::Glass || part.kind == Kind::Lamp) {
        Panel* pane = Find(part.surfaces[0]);
        effects.Shatter(pane ? MeshNow(*pane).get() : nullptr, object.ToWorld().Point(blow.point), inward);
        Play("sounds/vehicles/glass-impact", 0.7f);
    } else if (part.kind == Kind::Bumper) {
        part.detached = true;
        Throw(SetFree("Torn off " + part.id, part.surfaces[0], 4), body->Velocity() * 0.3f - inward * 2 + Engine::Up,
              {2, 1, -2});
    }
}

/// Shows what has become of it.
void VehicleDamage::ApplyPart(VehicleImpactPart& part)
{
    if (part.Swings() && part.damage > Ajar && !part.hinge.empty() && !part.Away()) CreateLoosePanel(part);
    const bool gone = part.Swings() ? part.Away() : part.damage >= 1 && !part.laminated;
    for (const std::string& surface : part.surfaces) {
        const auto lamp = std::ranges::find(breakableParts, surface) - breakableParts.begin();
        const bool off = part.kind == Kind::Lamp && std::size_t(lamp) < MostLamps && broken >> lamp & 1;
        Show(surface, !gone && !off);
    }
    if (!part.Swings() && !part.hinge.empty()) {
        const Vec3 bent = part.hingeAngles * Smooth(part.damage);
        Turn(part.hinge, Engine::Euler(bent.x, bent.y, bent.z));
    }
    if (part.kind == Kind::Bonnet && engineBay) engineBay->SetActive(part.damage > Ajar);
    SeeFromAfar();
}

const VehicleImpactPart* VehicleDamage::CarrierOf(std::string_view node) const
{
    const auto panel =
        std::ranges::find_if(surfaces, [&](const Panel& p) { return p.node == node && p.model == finest; });
    if (panel == surfaces.end()) return nullptr;
    const auto carries = [&](const VehicleImpactPart& part) { return part.Swings() && IsUnder(*panel, part.hinge); };
    const auto door = std::ranges::find_if(impactParts, carries);
    return door == impactParts.end() ? nullptr : &*door;
}

void VehicleDamage::BreakNearest(const Blow& blow)
{
    std::optional<std::size_t> nearest;
    float distance = LampReach;
    for (std::size_t i = 0; i < std::min(breakableParts.size(), MostLamps); i++) {
        const auto managed = [&](const VehicleImpactPart& part) {
            return part.kind == Kind::Lamp &&
                   std::ranges::find(part.surfaces, breakableParts[i]) != part.surfaces.end();
        };
        const Panel* panel = Find(breakableParts[i]);
        if (!panel || broken >> i & 1 || panel->hidden || !BreaksOff(panel->node) ||
            std::ranges::any_of(impactParts, managed))
            continue;
        if (const float off = Distance(BoxOf(*panel), blow.point); off < distance) nearest = i, distance = off;
    }
    if (!nearest) return;
    const std::string& node = breakableParts[*nearest];
    const Vec3 inward = object.Rotation() * blow.inward;
    Throw(SetFree("Broken " + node, node, 0.3f), body->Velocity() * 0.45f - inward * (2 * blow.strength + 1),
          {2, 3, 1});
    broken |= 1u << *nearest;
    Show(node, false);
    Play("sounds/vehicles/glass-impact", 0.5f);
}

std::vector<Engine::Ref<Engine::Render::Drawable>> VehicleDamage::CracksIn(const VehicleImpactPart& pane) const
{
    std::vector<Engine::Ref<Engine::Render::Drawable>> found;
    for (const Cracks& crack : cracks)
        if (crack.overlay && std::ranges::find(pane.surfaces, crack.pane) != pane.surfaces.end())
            found.push_back(crack.overlay);
    return found;
}

/// They lie on the pane as it is bent now, and go with the door in which it sits.
void VehicleDamage::Crack(VehicleImpactPart& part)
{
    std::erase_if(cracks, [&](const Cracks& old) {
        const bool its = std::ranges::find(part.surfaces, old.pane) != part.surfaces.end();
        if (its && old.overlay) Destroy(Engine::Ref(old.overlay->object));
        return its;
    });
    if (part.damage <= 0 || (part.damage >= 1 && !part.laminated)) return;
    for (const std::string& surface : part.surfaces) {
        Panel* panel = Find(surface);
        const Engine::Render::MeshRef mesh = panel ? MeshNow(*panel) : nullptr;
        const VehicleImpactPart* door = panel ? CarrierOf(surface) : nullptr;
        if (!mesh || (door && door->Away() && !door->loosePanel)) continue;
        Engine::Affine place = InVehicle(*panel);
        const Vec3 strike = Inverse(place).Point(part.strike);
        Engine::Object* on = &object;
        if (door && door->loosePanel)
            on = &door->loosePanel->object, place = Inverse(InVehicle(*Find(door->hinge))) * place;
        else if (panel->model != finest) on = &panel->model->object, place = panel->inModel;    // it moves
        Engine::Object& overlay = world.Create("Cracks in " + part.id, on);
        overlay.SetLocalPosition(place.origin);    // no pane is turned in its vehicle
        auto& shown = overlay.Add<Engine::Render::MadeModel>();
        shown.mesh =
            CrackedGlass(*mesh, strike, Engine::Lerp(0.12f, part.laminated ? 1.3f : 0.7f, std::sqrt(part.damage)));
        shown.film = Engine::Load<Engine::Render::Film>("particles/cracks");
        cracks.push_back({surface, shown});
    }
}

}
