#pragma once

#include "engine/fields.h"

namespace KelboGame {

/// What the player has set: one record for each world, which the settings menu edits in place.
class MobilePreferences {
public:
    struct Values {
        float look = 1.15f, drivingLook = 1.1f;    // how far the camera turns with a finger, on foot and in a vehicle
        float cameraDistance = 1;                  // times the usual one
        float volume = 1;
        float brightness = 0;    // added to the exposure
        bool invertY = false;
        bool autoFollow = true;       // the camera comes back behind the player by itself
        bool autoGraphics = false;    // the device's own tier, not `graphics`
        int graphics = 1;             // 0 low, 1 balanced, 2 high
        int frameRate = 30;           // or 60
        bool msaa2x = false;
        int displayVersion = 0;    // of the display's defaults

        FIELDS(Values, look, drivingLook, cameraDistance, volume, brightness, invertY, autoFollow, autoGraphics,
               graphics, frameRate, msaa2x, displayVersion)
    };
    static constexpr const char* Key = "KelboGame.MobileSettings.v1";

    static Values& Current();    // read by the first use
    static int EffectiveGraphics();
    static void Save();    // what can't be written is logged, and the next one tries again
    static void Defaults();
    static void UseRecommendedDisplay();

    static float Finite(float value, float least, float most, float otherwise);
    static void Validate(Values& values);
    static Values DeviceDefaults();
    static int DefaultGraphics(int memoryMb, bool phone);    // by the memory alone
    static void RecommendedDisplay(Values& values, int tier);
    static bool UpgradeDisplay(Values& values, int tier);    // true when it was an old record

private:
    struct Run;    // what belongs to one world
};

}
