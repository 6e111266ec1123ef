#include "game/vehicles/damage/vehicle_mesh_source.h"

namespace KelboGame::Vehicles {

using Engine::Vec3;
using Engine::Render::MeshRef;
using Engine::Render::Model;
using Engine::Render::ModelFile;

namespace {

constexpr const char* Index = "VehicleDamageSources/index";

std::string FileOf(const std::string& path) { return path.substr(0, path.find('#')); }

}

std::string VehicleMeshSource::Key(const ModelFile::Mesh& mesh)
{
    const auto thousandths = [](Vec3 v) {
        const auto whole = [](float metres) {
            return std::to_string(std::int32_t(std::nearbyint(double(metres * 1000))));
        };
        return whole(v.x) + "," + whole(v.y) + "," + whole(v.z);
    };
    std::string key = mesh.name;
    for (const std::size_t count : {mesh.corners, mesh.partCount, mesh.indices}) key += "|" + std::to_string(count);
    return key + "|" + thousandths(mesh.size.centre) + "|" + thousandths(mesh.size.half * 2);
}

void VehicleMeshSource::LoadIndex()
{
    if (std::exchange(indexed, true)) return;
    const auto index = Engine::Load<VehicleMeshIndex>(Index);    // a damaged one is logged, and lists nothing
    if (!index) return;
    for (const auto& entry : index->sources) paths[entry.key] = entry.path;
    for (const auto& port : index->ports) ports[{port.key, port.index}] = port.position;
}

/// Empty when it shows nothing.
std::string VehicleMeshSource::KeyOf(const Model& model, std::string_view node)
{
    const ModelFile* file = model.File();
    const int found = file ? file->Find(node) : -1;
    const int mesh = found < 0 ? -1 : file->nodes[std::size_t(found)].mesh;
    return mesh < 0 ? "" : Key(file->meshes[std::size_t(mesh)]);
}

std::string VehicleMeshSource::PathOf(const Model& model, std::string_view node)
{
    LoadIndex();
    const auto known = paths.find(KeyOf(model, node));
    return known == paths.end() ? "" : known->second;
}

std::optional<Vec3> VehicleMeshSource::TryVertex(const Model& model, std::string_view node, int corner)
{
    const std::string path = PathOf(model, node);
    if (const auto twins = loaded[FileOf(path)].lock())
        if (const auto mesh = twins->find(node);
            mesh != twins->end() && corner >= 0 && std::size_t(corner) < mesh->second->positions.size())
            return mesh->second->positions[std::size_t(corner)];
    const auto port = ports.find({KeyOf(model, node), corner});
    return port == ports.end() ? std::nullopt : std::optional(port->second);
}

int VehicleMeshSource::LoadedCount() const
{
    return int(std::ranges::count_if(loaded, [](const auto& file) { return !file.second.expired(); }));
}

/// What can't be read counts as none: whoever waited for it would wait for ever.
std::shared_ptr<const VehicleMeshSource::Twins> VehicleMeshSource::Read(const std::string& file)
{
    auto twins = std::make_shared<Twins>();
    try {
        const auto whole = Engine::Shelf<ModelFile>::Read(file);
        for (const ModelFile::Node& node : whole->nodes)
            if (node.mesh >= 0) (*twins)[node.name] = Engine::Render::ReadMesh(*whole, node.name);
    } catch (const std::exception& e) {
        Engine::Log::Error(e.what());
    }
    return twins;
}

MeshRef VehicleMeshSource::Keep(const std::string& path, std::shared_ptr<const Twins> twins)
{
    const std::string file = FileOf(path);
    loaded[file] = twins;
    const auto found = twins->find(std::string_view(path).substr(std::min(file.size() + 1, path.size())));
    if (found != twins->end()) return {twins, found->second.get()};
    std::erase_if(paths, [&](const auto& entry) { return entry.second == path; });    // nobody asks again
    return nullptr;
}

std::optional<MeshRef> VehicleMeshSource::Request(const Model& model, std::string_view node)
{
    const std::string path = PathOf(model, node), file = FileOf(path);
    if (path.empty()) return MeshRef();
    if (auto known = loaded[file].lock()) return Keep(path, known);
    auto& request = requests[file];
    if (request.Empty()) request = Engine::Background([file] { return Read(file); });
    if (!request.Done()) return {};
    return Keep(path, requests.extract(file).mapped().Wait());
}

MeshRef VehicleMeshSource::Readable(const Model& model, std::string_view node)
{
    const std::string path = PathOf(model, node), file = FileOf(path);
    if (path.empty()) return nullptr;
    if (auto known = loaded[file].lock()) return Keep(path, known);
    const auto coming = requests.extract(file);
    return Keep(path, coming ? coming.mapped().Wait() : Read(file));
}

}
