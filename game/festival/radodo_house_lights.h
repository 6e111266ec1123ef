#pragma once

#include "game/festival/bulb_strings.h"
#include "game/festival/preview_progress.h"

namespace KelboGame::Festival {

/// The festive lamps on the family's house, in one of six colours. Which, the festival's record knows.
class RadodoHouseLights final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<BulbStrings> bulbs;
    Engine::Ref<BulbStrings> halos;    // the glow round them; none: the bulbs alone change

    static constexpr int PaletteCount = PreviewProgress::HouseLightColours;
    static const char* ColourName(int index);    // any other number means the first one
    static Engine::Colour Colour(int index);

    void Apply(bool on, int colour);
    bool LightsOn() const { return on; }
    int ColourIndex() const { return colour; }
    int BulbCount() const { return bulbs ? bulbs->Count() : 0; }

    void Enabled() override { Apply(on, colour); }

private:
    bool on = true;
    int colour = 0;

public:
    FIELDS(RadodoHouseLights, bulbs, halos, LightsOn, ColourIndex, BulbCount)
};

}
