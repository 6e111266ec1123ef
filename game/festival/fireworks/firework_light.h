#pragma once

#include "engine/core/component.h"
#include "engine/maths/colour.h"

#include <array>

namespace Engine::Render {
class Light;
}

namespace KelboGame::Festival {

/// The few lamps with which all fireworks light up the ground and the faces before them after dark. They belong to those
/// that throw the most light at the viewer's place.
class FireworkLight final : public Engine::Component {
public:
    static FireworkLight& Of(Engine::World& world);    // made by its first use

    struct Power {
        float intensity, reach, seconds;    // of the lamp; metres; until it has faded

        FIELDS(Power, intensity, reach, seconds)
    };
    static constexpr Power Shell{1500, 170, 0.7f}, Comet{260, 110, 0.3f}, Cracker{14, 16, 0.16f};

    void Flash(Engine::Vec3 at, Engine::Colour colour, const Power& power);

    void Created() override;
    void LateFrame() override;

private:
    struct Lamp {
        Engine::Ref<Engine::Render::Light> light;
        Power power{};
        double since = 0;
    };
    float Left(const Lamp& lamp) const;    // of its intensity
    float Arriving(Engine::Vec3 at, float intensity) const;
    Lamp& LampFor(Engine::Vec3 at);

    std::array<Lamp, 3> lamps;
};

}
