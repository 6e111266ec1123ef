#pragma once

#include "engine/core/component.h"
#include "engine/core/scene.h"
#include "engine/core/sequence.h"
#include "engine/ui/picture.h"

namespace KelboGame::Streaming {

/// Whoever is put far off at once sees nothing until all that is near him stands there: coarse houses would give the town
/// away. Meanwhile he stands still, as behind the loading screen. Who only looks from afar, or has looked there before,
/// goes on seeing.
class Arrival final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> player;
    float leap = 50;                 // metres between two frames
    float longestWaitSeconds = 8;    // then he sees what is there

    bool Covers() const { return waits.has_value(); }

    static constexpr int Order = 510;    // the cells have been asked for
    void LateFrame() override;
    void Disabled() override;

private:
    bool Leapt();
    void Cover();
    bool Stands() const;    // all that he will see

    struct Wait {
        explicit Wait(Engine::World& world);

        Engine::Restore<bool> stands;
        Engine::Scenes::Haste quick;
        Engine::Restore<bool> hurries;
        double since;              // unscaled time
        std::uint64_t pictures;    // that were whole before
    };
    std::optional<Wait> waits;
    std::optional<Engine::Vec3> feet, eye;    // a frame ago
    Engine::Ref<Engine::Ui::Picture> dark;

public:
    FIELDS(Arrival, player, leap, longestWaitSeconds, Covers)
};

}
