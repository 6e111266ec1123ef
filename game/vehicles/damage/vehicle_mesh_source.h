#pragma once

#include "engine/core/job.h"
#include "engine/render/model.h"

#include <map>

namespace KelboGame::Vehicles {

/// Pictures need a vehicle's corners only once; blows need them again. The build lists which meshes can be read anew, by
/// a key that follows from what a picture still knows of them.
struct VehicleMeshIndex {
    struct Entry {
        std::string key, path;    // "models/vehicles/tavren-velano#bonnet": file and node
        FIELDS(Entry, key, path)
    };
    struct Port {    // a corner whose place is known without reading its mesh
        std::string key;
        std::int32_t index = 0;
        Engine::Vec3 position;
        FIELDS(Port, key, index, position)
    };
    std::vector<Entry> sources;
    std::vector<Port> ports;

    FIELDS(VehicleMeshIndex, sources, ports)
};

/// Reads those meshes again, with their corners in the order of the picture's. What it gives stays in memory while
/// somebody holds it.
class VehicleMeshSource final : public Engine::System {
public:
    static VehicleMeshSource& Of(Engine::World& world) { return world.Use<VehicleMeshSource>(); }

    static std::string Key(const Engine::Render::ModelFile::Mesh& mesh);

    /// What a node shows while it is whole; none when there is nothing to read. It is read in this line if need be.
    Engine::Render::MeshRef Readable(const Engine::Render::Model& model, std::string_view node);
    /// The same from a worker: nothing while that still reads.
    std::optional<Engine::Render::MeshRef> Request(const Engine::Render::Model& model, std::string_view node);

    /// Where a corner of a node lies, in its own space. Nothing is read for that.
    std::optional<Engine::Vec3> TryVertex(const Engine::Render::Model& model, std::string_view node, int corner);
    int LoadedCount() const;    // files

private:
    /// All meshes of a file by their nodes. Whoever holds one keeps all.
    using Twins = std::map<std::string, Engine::Render::MeshRef, std::less<>>;
    static std::shared_ptr<const Twins> Read(const std::string& file);

    void LoadIndex();
    static std::string KeyOf(const Engine::Render::Model& model, std::string_view node);
    std::string PathOf(const Engine::Render::Model& model, std::string_view node);    // empty: it has none
    Engine::Render::MeshRef Keep(const std::string& path, std::shared_ptr<const Twins> twins);

    bool indexed = false;
    std::map<std::string, std::string> paths;
    std::map<std::pair<std::string, int>, Engine::Vec3> ports;
    std::map<std::string, std::weak_ptr<const Twins>> loaded;    // by file
    std::map<std::string, Engine::Job<std::shared_ptr<const Twins>>> requests;
};

}
