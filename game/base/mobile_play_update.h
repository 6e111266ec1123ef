#pragma once

#include "engine/platform/device.h"

namespace KelboGame {

/// Asks the store whether this installation is too old to be played, and opens its pages.
class MobilePlayUpdate {
public:
    static constexpr const char* ProductionPackage = "com.kelbo.radizadav.game";    // no other build is ever held up
    static constexpr const char* RequiredVersionKey = "KelboGame.PlayRequiredVersion";

    struct Result {
        bool required = false;    // no play before an update
        bool verified = false;    // the store knew
        std::string error;
        int installed = 0, available = 0;    // versions; the newest that any store has ever told of
    };

    /// One question, from its making until Done; a sequence awaits it.
    class Check {
    public:
        explicit Check(Engine::World& world);
        bool Done();
        const Result& Answer() const { return result; }

    private:
        void Ask();
        void Take();
        void Tell() const;

        Engine::World& world;
        Result result;
        std::shared_ptr<const Engine::Platform::Device::StoreAnswer> answer;    // none: nothing more will come
        double latest = 0;
    };

    static bool RequiresUpdate(int installed, int available) { return installed > 0 && installed < available; }
    static void OpenStore(Engine::World& world);            // the game's own page
    static void OpenCodewrenStore(Engine::World& world);    // that of the app with codes
};

}
