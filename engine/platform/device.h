#pragma once

#include "engine/core/world.h"
#include "engine/platform/advertising.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Engine::Platform {

/// What a device is and what this program is on it. Found out at start, never by the compiler; start options, tests
/// and the keys of a developer replace any of it, so that a desktop can play every phone.
struct Facts {
    // What this program is. A phone build of a desktop does everything, answered by stand-ins.
    bool phone = false, android = false;
    bool development = false;

    int memoryMb = 0, cores = 0;              // 0: unknown
    int graphicsMb = 0;                       // memory of its graphics; 0: unknown
    std::string gpu, model, systemVersion;    // "Adreno (TM) 740"; empty: unknown
    float inches = 0;                         // of the screen's diagonal; 0: unknown
    int heat = -1;                            // 0 none, 3 severe, 6 shutdown; -1: unknown
    bool lowMemory = false;                   // the system says so, whatever is free

    std::string appId = "com.kelbo.radizadav.game", appVersion = "1.0", buildId;
    int installedVersion = 0;    // 0: unreadable
    int newestVersion = 0;       // in the store

    // How the stand-ins of services answer.
    enum class Store { Answers, Silent, Fails } store = Store::Answers;
    enum class Ads { Filled, Empty, Fail, Hang, None } ads = Ads::Filled;    // None: nobody asks for any
    enum class Consent { NotNeeded, Needed, Fails, Silent } consent = Consent::NotNeeded;

    std::string dataFolder, cacheFolder;    // full paths; the player's files lie below them
    std::vector<std::string> extras;        // words that whoever started it handed over
};

/// Facts of the machine this runs on.
Facts FindFacts();

/// The device of a world.
class Device final : public System, public Facts {
public:
    explicit Device(World& world);
    static Device& Of(World& world) { return world.Use<Device>(world); }

    /// What the next world finds; also for code that runs before there is one.
    static inline Facts given;

    struct Memory {
        bool low = false;
        std::int64_t available = 0, threshold = 0;    // bytes; below the threshold the system ends programs
        bool Ample() const { return !low && available - threshold >= (128 << 20); }
    };
    Memory FreeMemory() const;    // IoError when the system doesn't tell
    bool HasHeadroom() const;     // ample memory, as far as the system tells

    std::unique_ptr<Advertising> advertising;    // none: this device shows no ads

    struct StoreAnswer {
        bool done = false, succeeded = false;
        int availability = 0;    // 0 undetermined, 1 no update, 2 an update, 3 an update in progress
        int newestVersion = 0;
    };
    /// Filled later, or never; ask it each frame. IoError when there is no store.
    std::shared_ptr<const StoreAnswer> AskStore();

    // Pages outside the game.
    void OpenInStore(const std::string& address);    // in the store's own app; IoError when there is none
    void OpenOnWeb(const std::string& address);
    std::function<void(const std::string&)> browser;    // none: the address is only logged

    void Sample() override;
    void Save() override;

private:
    struct Question {
        double answerAt;
        std::shared_ptr<StoreAnswer> answer;
    };

    World& world;
    std::vector<Question> questions;    // to the store
};

}
