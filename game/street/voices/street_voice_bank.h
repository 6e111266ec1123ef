#pragma once

#include "engine/audio/clip.h"
#include "game/family/speech/family_dialogue.h"
#include "game/family/speech/street_dialogue_history.h"
#include "game/street/traffic/driver_voices.h"

namespace KelboGame::Street {

/// What strangers say: the asset "voices/street", which is made on the player's machine.
struct StreetVoiceBank {
    using Clips = std::vector<Engine::Asset<Engine::Audio::Clip>>;
    using Texts = std::vector<std::string>;
    using Season = Family::FamilyDialogueSeason;

    struct VehicleLine {
        Engine::Asset<Engine::Audio::Clip> clip;
        std::string caption;

        FIELDS(VehicleLine, clip, caption)
    };
    struct Profile {
        std::string id;
        bool feminine = false;
        Clips traffic, blocked, driverBlocked, nearMiss, collision;
        Clips festival, vlog, everyday;
        Texts festivalText, vlogText, everydayText;    // captions, one for each clip
        std::vector<std::int32_t> everydaySeasons;
        VehicleLine exhaustPop, flyingRoadster, varnok;

        FIELDS(Profile, id, feminine, traffic, blocked, driverBlocked, nearMiss, collision, festival, vlog, everyday,
               festivalText, vlogText, everydayText, everydaySeasons, exhaustPop, flyingRoadster, varnok)
    };
    std::vector<Profile> profiles;

    const Clips* Lines(int profile, StreetVoiceEvent kind) const;      // none for what has a single line
    VehicleLine Reaction(int profile, StreetVoiceEvent kind) const;    // empty for all else
    int SelectProfile(std::uint32_t identity, bool feminine) const;    // always the same for one person
    int Named(const std::string& id) const;                            // -1: there is none

    struct Choice {
        int line = -1;
        Engine::Asset<Engine::Audio::Clip> clip{};
        std::string caption{};    // empty: it isn't remembered
    };
    /// Of what people say by themselves: none that was heard just now, and first what was heard least.
    Choice PickAmbient(int profile, StreetVoiceEvent kind, int last, Season season,
                       const Family::StreetDialogueHistory& heard, double now) const;

    FIELDS(StreetVoiceBank, profiles)
};

}
