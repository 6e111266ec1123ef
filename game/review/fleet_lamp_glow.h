#pragma once

#include "engine/render/camera.h"
#include "engine/render/effect.h"
#include "engine/render/mesh.h"

namespace KelboGame::Vehicles {
class CityVehicle;
class VehicleLights;
struct VehicleLamp;
}

namespace KelboGame::Review {

/// A soft halo over every lamp of a review car that burns, in the colour of what it tells. It stands beside the car's
/// lights, which leave their own glare to it. All of them are drawn at once.
class FleetLampGlow final : public Engine::Render::Effect {
public:
    using Bytes = std::array<std::uint8_t, 4>;    // red, green, blue, strength

    /// The middle of the glass itself, however it is curved or hollow: of the triangle nearest to the middle of all.
    static Engine::Vec3 LensCenter(const Engine::Render::Mesh& glass);

    struct Moment {                                             // of a car, as far as its lamps show it
        bool night = false, braking = false, blinks = false;    // the last one on the lamp's own side
    };
    static Bytes ColourOf(const Vehicles::VehicleLamp& lamp, const Moment& now);

    Engine::Box Bounds() const override;
    void Draw(Engine::Render::Sprites& to) const override;

    void Started() override;
    void LateFrame() override;
    void Disabled() override { hidden = true; }

private:
    struct Halo {    // in the car's space
        Engine::Vec3 at, normal;
        Engine::Vec2 size;
        Bytes colour{};
    };

    Engine::Ref<Vehicles::CityVehicle> car;
    Engine::Ref<Vehicles::VehicleLights> lights;
    Engine::Ref<Engine::Render::Camera> viewer;
    std::vector<Halo> halos;    // one for each lamp, in their order

public:
    FIELDS(FleetLampGlow, hidden, film)
};

}
