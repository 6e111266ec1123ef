#pragma once

#include "engine/render/mesh.h"
#include "game/vehicles/city_vehicle_state.h"

#include <optional>
#include <span>

namespace KelboGame::Vehicles {

/// A panel's mesh that gives way to blows. Its own smoothing and hard edges follow the metal, since each corner's normal
/// turns as the triangles around it do.
class DentedPanel {
public:
    DentedPanel(const Engine::Render::Mesh& whole, const Engine::Affine& toVehicle);

    /// A dent in the vehicle's space, with its radius. No metal ever lies farther than `deepest` from where it lay at
    /// first; its lining makes way for it. False when it reaches none.
    bool Dent(const VehicleDent& dent, float deepest);

    const Engine::Render::MeshRef& Mesh() const { return mesh; }    // as it is now

private:
    std::vector<Engine::Vec3> Facing() const;    // of the triangles at each corner, larger ones weigh more
    void TurnNormals();
    void FindPlates();
    void Ride(std::uint32_t corner, const std::vector<int>& layers);

    Engine::Render::MeshRef mesh;
    Engine::Affine toVehicle, back;
    std::vector<Engine::Vec3> rest, normals;    // of the corners before the first dent
    std::vector<Engine::Vec3> facing;           // of their triangles then

    struct Rider {    // a corner of a number plate, which moves as the skin below it
        std::uint32_t corner, below[3];
        float shares[3], follows;
    };
    std::vector<Rider> riders;
};

/// The nearest point on these triangles of the mesh, in its own space; none when all are farther than that.
std::optional<Engine::Vec3> NearestOn(const Engine::Render::Mesh& mesh, std::span<const std::uint32_t> triangles,
                                      Engine::Vec3 point, float within);

}
