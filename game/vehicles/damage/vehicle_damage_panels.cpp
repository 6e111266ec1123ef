#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"
#include "game/vehicles/damage/vehicle_mesh_source.h"

/// The drawing's nodes, and how they are bent, turned and hidden.
namespace KelboGame::Vehicles {

using Engine::Affine;
using Engine::Box;
using Engine::Vec3;
using Engine::Render::MeshRef;
using Engine::Render::Model;
using Engine::Render::ModelFile;
using Engine::Render::NodeChange;

namespace {

constexpr float OffSkin = 0.35f;    // metres that a blow on the vehicle's box may be off its skin
constexpr float SeenApart = 30;     // metres up to which one sees what is loose or missing

NodeChange& ChangeOf(Model& model, std::string_view node)
{
    const auto found = std::ranges::find(model.changes, node, &NodeChange::node);
    if (found != model.changes.end()) return *found;
    return model.changes.emplace_back(NodeChange{.node = std::string(node)});
}

/// A panel as a worker takes it along.
struct Sheet {
    std::size_t panel;    // its number
    MeshRef whole;
    Affine place;    // in the vehicle
    float deepest;
    std::vector<VehicleDent> dents;
    std::shared_ptr<DentedPanel> dented;    // none while no dent reaches it

    void Bend()
    {
        const auto bent = std::make_shared<DentedPanel>(*whole, place);
        bool moved = false;
        for (const VehicleDent& dent : dents) moved |= bent->Dent(dent, deepest);
        if (moved) dented = bent;    // else only its box was near
    }
};

/// None when the model doesn't show it.
int NodeOf(const ModelFile& file, int top, std::string_view name)
{
    const int node = file.Find(name);
    if (node < 0 || file.nodes[std::size_t(node)].mesh < 0) return -1;
    int above = node;
    while (above != top && above >= 0) above = file.nodes[std::size_t(above)].parent;
    return above == top ? node : -1;
}

/// Whether a model leaves a node to another one that shows it, because that moves.
bool LeavesOut(const Model& model, const ModelFile& file, int node)
{
    const auto hides = [&](const NodeChange& change) {
        return change.hidden && change.node == file.nodes[std::size_t(node)].name;
    };
    for (; node >= 0; node = file.nodes[std::size_t(node)].parent)
        if (std::ranges::any_of(model.changes, hides)) return true;
    return false;
}

}

/// A coarser model has fewer nodes; a lamp's glass may have a model of its own. All that show a node share its fate.
void VehicleDamage::FindPanels()
{
    if (finest) return;
    std::vector<std::string> names = panels;
    for (const VehicleImpactPart& part : impactParts)
        names.insert(names.end(), part.surfaces.begin(), part.surfaces.end());
    names.insert(names.end(), breakableParts.begin(), breakableParts.end());
    std::ranges::sort(names);
    names.erase(std::unique(names.begin(), names.end()), names.end());

    std::size_t most = 0;
    for (Model* model : object.AllBelow<Model>(true)) {
        const ModelFile* file = model->File();
        const std::size_t before = surfaces.size();
        const int top = !file || model->part.empty() ? -1 : file->Find(model->part);
        if (top < 0 && !model->part.empty()) continue;    // a coarser one without that part
        const Affine back = top < 0 ? Affine{} : Inverse(file->ToModel(top));
        for (const std::string& name : names) {
            const int node = file ? NodeOf(*file, top, name) : -1;
            if (node < 0 || LeavesOut(*model, *file, node)) continue;
            const auto change = std::ranges::find(model->changes, name, &NodeChange::node);
            const bool hidden = change != model->changes.end() && change->hidden;
            const ModelFile::Mesh& mesh = file->meshes[std::size_t(file->nodes[std::size_t(node)].mesh)];
            surfaces.push_back({*model, name, back * file->ToModel(node), mesh.size, hidden});
        }
        const std::size_t found = surfaces.size() - before;
        if (found && model->insteadOf) coarser.emplace_back(*model, model->beyond);
        if (found > most && !model->insteadOf) finest = *model, most = found;
    }
}

VehicleDamage::Panel* VehicleDamage::Find(std::string_view node)
{
    FindPanels();
    const auto found =
        std::ranges::find_if(surfaces, [&](const Panel& p) { return p.node == node && p.model == finest; });
    if (found != surfaces.end()) return &*found;
    const auto other = std::ranges::find(surfaces, node, &Panel::node);    // it has a model of its own
    return other == surfaces.end() ? nullptr : &*other;
}

Affine VehicleDamage::InVehicle(const Panel& panel) const
{
    Affine place = panel.inModel;
    for (const Engine::Object* at = &panel.model->object; at != &object; at = at->Parent())
        place = Axes(at->LocalPlace(), at->LocalScale()) * place;
    return place;
}

Box VehicleDamage::BoxOf(const Panel& panel) const { return Engine::Moved(panel.size, InVehicle(panel)); }

bool VehicleDamage::IsUnder(const Panel& panel, std::string_view node) const
{
    const auto* file = panel.model->File();
    for (int at = file->Find(panel.node); at >= 0; at = file->nodes[std::size_t(at)].parent)
        if (file->nodes[std::size_t(at)].name == node) return true;
    return false;
}

void VehicleDamage::Show(std::string_view node, bool on)
{
    FindPanels();
    for (Panel& panel : surfaces)
        if (panel.node == node && panel.model) ChangeOf(*panel.model, node).hidden = !on || panel.hidden;
}

void VehicleDamage::Turn(std::string_view node, Engine::Quat turned)
{
    if (const Panel* panel = Find(node)) ChangeOf(*panel->model, node).turned = turned;
}

/// For a piece that is shown by itself: what has become of the node and of all that sits on it.
std::vector<NodeChange> VehicleDamage::ChangesBelow(std::string_view node) const
{
    std::vector<NodeChange> changes;
    for (const Panel& panel : surfaces) {
        if (panel.model != finest || !IsUnder(panel, node)) continue;
        const auto change = std::ranges::find(finest->changes, panel.node, &NodeChange::node);
        if (change == finest->changes.end()) continue;
        changes.push_back(*change);
        if (panel.node == node) changes.back().hidden = false, changes.back().turned = {};
    }
    return changes;
}

void VehicleDamage::SeeFromAfar()
{
    const bool spoilt = std::ranges::any_of(impactParts, [](const VehicleImpactPart& part) { return part.damage > 0; });
    for (const auto& [model, beyond] : coarser)
        if (model) model->beyond = spoilt ? std::max(beyond, SeenApart) : beyond;
}

bool VehicleDamage::DentReady(const VehicleDent& dent)
{
    FindPanels();
    bool ready = true;
    for (const Panel& panel : surfaces) {
        if (panel.dented || !panel.model || Distance(BoxOf(panel), dent.point) >= dent.radius + OffSkin) continue;
        const auto mesh = VehicleMeshSource::Of(world).Request(*panel.model, panel.node);
        if (!mesh) ready = false;
        else if (*mesh && std::ranges::find(sources, *mesh) == sources.end()) sources.push_back(*mesh);
    }
    return ready;
}

std::vector<VehicleDent> VehicleDamage::Reaching(const Panel& panel, std::span<const VehicleDent> all) const
{
    std::vector<VehicleDent> reaching;
    if (!panel.model) return reaching;
    const Box size = BoxOf(panel);
    for (VehicleDent dent : all) {
        if (dent.radius <= 0) dent.radius = dentRadius;
        if (Distance(size, dent.point) >= dent.radius) continue;
        if (panel.node == lining) dent.radius *= 1.25f;    // it makes way, or it would come through the metal
        reaching.push_back(dent);
    }
    return reaching;
}

float VehicleDamage::Deepest(const Panel& panel) const { return maximumDent * (panel.node == lining ? 1.4f : 1); }

void VehicleDamage::Take(Panel& panel, std::shared_ptr<DentedPanel> dented)
{
    panel.dented = std::move(dented);
    ChangeOf(*panel.model, panel.node).bent = panel.dented->Mesh();
}

void VehicleDamage::ApplyDent(const VehicleDent& dent)
{
    FindPanels();
    for (Panel& panel : surfaces)
        for (const VehicleDent& reaching : Reaching(panel, {&dent, 1})) {
            if (panel.dented) {
                panel.dented->Dent(reaching, Deepest(panel));
                continue;
            }
            const MeshRef whole = VehicleMeshSource::Of(world).Readable(*panel.model, panel.node);
            if (!whole || whole->positions.empty()) continue;
            auto dented = std::make_shared<DentedPanel>(*whole, InVehicle(panel));
            if (dented->Dent(reaching, Deepest(panel))) Take(panel, std::move(dented));    // else only its box was near
        }
}

/// Workers bend them: that takes long, and all the player's cars come at once when the game starts.
Engine::Sequence VehicleDamage::BendEarlier()
{
    const auto ready = [this](const VehicleDent& dent) { return DentReady(dent); };
    while (!std::ranges::all_of(earlier, ready)) co_await Engine::NextFrame();

    std::vector<Sheet> sheets;
    for (std::size_t i = 0; i < surfaces.size(); i++) {
        const Panel& panel = surfaces[i];
        const std::vector<VehicleDent> reaching = Reaching(panel, earlier);
        if (reaching.empty()) continue;
        const MeshRef whole = VehicleMeshSource::Of(world).Readable(*panel.model, panel.node);
        if (whole && !whole->positions.empty())
            sheets.push_back({i, whole, InVehicle(panel), Deepest(panel), reaching, nullptr});
    }
    const Engine::Job<std::vector<Sheet>> bending = Engine::Background([sheets = std::move(sheets)]() mutable {
        for (Sheet& sheet : sheets) sheet.Bend();
        return std::move(sheets);
    });
    co_await bending;
    for (const Sheet& sheet : bending.Wait())
        if (Panel& panel = surfaces[sheet.panel]; sheet.dented && panel.model) Take(panel, sheet.dented);
    earlier.clear();
}

void VehicleDamage::FitToMetal()
{
    for (VehicleImpactPart& part : impactParts) {
        if (part.loosePanel && !part.detached) part.loosePanel->Wear(ChangesBelow(part.hinge));
        if (part.kind == VehicleImpactKind::Glass) Crack(part);
    }
}

/// Metal or glass, which come first in a panel: what is fixed to them, as a spare wheel is, goes along.
Vec3 VehicleDamage::OnSkin(Vec3 point)
{
    Vec3 best = point;
    float nearest = OffSkin;
    for (Panel& panel : surfaces) {
        if (panel.model != finest || Distance(BoxOf(panel), point) >= nearest) continue;
        const MeshRef mesh = MeshNow(panel);
        if (!mesh || mesh->parts.empty()) continue;
        const Affine place = InVehicle(panel);
        const Vec3 from = Inverse(place).Point(point);
        if (const auto on = NearestOn(*mesh, mesh->parts[0], from, nearest))
            nearest = Distance(*on, from), best = place.Point(*on);
    }
    return best;
}

MeshRef VehicleDamage::MeshNow(Panel& panel)
{
    return panel.dented ? panel.dented->Mesh() : VehicleMeshSource::Of(world).Readable(*panel.model, panel.node);
}

bool VehicleDamage::IsGone(std::string_view node) const
{
    const auto panel = std::ranges::find(surfaces, node, &Panel::node);
    if (panel == surfaces.end() || panel->hidden || !panel->model) return false;
    const auto change = std::ranges::find(panel->model->changes, node, &NodeChange::node);
    return change != panel->model->changes.end() && change->hidden;
}

Box VehicleDamage::BoundsOf(std::string_view node)
{
    const Panel* panel = Find(node);
    return panel ? Engine::Moved(BoxOf(*panel), object.ToWorld()) : Box{object.Position(), {}};
}

std::optional<Vec3> VehicleDamage::CornerNow(std::string_view node, std::size_t corner) const
{
    const auto found = std::ranges::find(surfaces, node, &Panel::node);
    if (found == surfaces.end() || !found->dented || corner >= found->dented->Mesh()->positions.size()) return {};
    return InVehicle(*found).Point(found->dented->Mesh()->positions[corner]);
}

}
