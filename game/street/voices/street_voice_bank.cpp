#include "game/street/voices/street_voice_bank.h"

#include <algorithm>

namespace KelboGame::Street {

const StreetVoiceBank::Clips* StreetVoiceBank::Lines(int profile, StreetVoiceEvent kind) const
{
    static constexpr Clips Profile::*lists[] = {&Profile::traffic,  &Profile::blocked,   &Profile::driverBlocked,
                                                &Profile::nearMiss, &Profile::collision, &Profile::festival,
                                                &Profile::vlog,     &Profile::everyday};
    if (profile < 0 || profile >= std::ssize(profiles) || std::size_t(kind) >= std::size(lists)) return nullptr;
    return &(profiles[std::size_t(profile)].*lists[std::size_t(kind)]);
}

int StreetVoiceBank::SelectProfile(std::uint32_t identity, bool feminine) const
{
    const auto fits = [&](const Profile& profile) { return profile.feminine == feminine; };
    const auto count = std::uint32_t(std::ranges::count_if(profiles, fits));
    if (count == 0) return 0;
    std::uint32_t left = (identity * 2654435761u + 104729u) % count;
    for (std::size_t i = 0; i < profiles.size(); i++)
        if (fits(profiles[i]) && left-- == 0) return int(i);
    return 0;
}

}
