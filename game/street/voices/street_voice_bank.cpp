#include "game/street/voices/street_voice_bank.h"

#include "engine/maths/random.h"
#include "game/family/household/family_festival_settings.h"

#include <algorithm>

namespace KelboGame::Street {

using Engine::Audio::Clip;

const StreetVoiceBank::Clips* StreetVoiceBank::Lines(int profile, StreetVoiceEvent kind) const
{
    static constexpr Clips Profile::*lists[] = {&Profile::traffic,  &Profile::blocked,   &Profile::driverBlocked,
                                                &Profile::nearMiss, &Profile::collision, &Profile::festival,
                                                &Profile::vlog,     &Profile::everyday};
    if (profile < 0 || profile >= std::ssize(profiles) || std::size_t(kind) >= std::size(lists)) return nullptr;
    return &(profiles[std::size_t(profile)].*lists[std::size_t(kind)]);
}

StreetVoiceBank::VehicleLine StreetVoiceBank::Reaction(int profile, StreetVoiceEvent kind) const
{
    if (profile < 0 || profile >= std::ssize(profiles)) return {};
    const Profile& voice = profiles[std::size_t(profile)];
    if (kind == StreetVoiceEvent::ExhaustPop) return voice.exhaustPop;
    if (kind == StreetVoiceEvent::FlyingRoadster) return voice.flyingRoadster;
    return kind == StreetVoiceEvent::Varnok ? voice.varnok : VehicleLine{};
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

int StreetVoiceBank::Named(const std::string& id) const
{
    const auto found = std::ranges::find(profiles, id, &Profile::id);
    return found == profiles.end() ? -1 : int(found - profiles.begin());
}

StreetVoiceBank::Choice StreetVoiceBank::PickAmbient(int profile, StreetVoiceEvent kind, int last, Season season,
                                                     const Family::StreetDialogueHistory& heard, double now) const
{
    const Clips* clips = Lines(profile, kind);
    if (!clips || clips->empty()) return {};
    const Profile& voice = profiles[std::size_t(profile)];
    const bool everyday = kind == StreetVoiceEvent::Everyday;
    const Texts& captions = kind == StreetVoiceEvent::Festival ? voice.festivalText
                            : kind == StreetVoiceEvent::Vlog   ? voice.vlogText
                                                               : voice.everydayText;
    const bool captioned = captions.size() == clips->size();
    Choice best;
    int lowest = INT32_MAX, equals = 0;
    for (std::size_t i = 0; i < clips->size(); i++) {
        const auto& clip = (*clips)[i];
        if (!clip || clip->Now() == Clip::State::Failed || (captioned && captions[i].empty())) continue;
        const Season tag =
            everyday && i < voice.everydaySeasons.size() ? Season(voice.everydaySeasons[i]) : Season::None;
        if (!Family::FamilyFestivalSettings::Allows(tag, season)) continue;
        int plays = 0;
        if (const auto known = captioned ? heard.Lines.find(captions[i]) : heard.Lines.end();
            known != heard.Lines.end()) {
            if (double(known->second.availableAt) > now) continue;
            plays = known->second.plays;
        }
        const bool inSeason = everyday && tag == season && tag != Season::None;
        const int score = 4 * std::min(plays, INT32_MAX / 8) + 2 * (int(i) == last) + !inSeason;
        if (score > lowest) continue;
        equals = score < lowest ? 1 : equals + 1;
        lowest = score;
        if (Engine::Dice.Below(equals) == 0) best = {int(i), clip, captioned ? captions[i] : ""};
    }
    return best;
}

}
