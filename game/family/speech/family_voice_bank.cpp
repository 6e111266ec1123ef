#include "game/family/speech/family_voice_bank.h"

#include "engine/data/text.h"

namespace KelboGame::Family {

using Engine::Text::Blank;

Engine::Asset<FamilyVoiceBank> FamilyVoiceBank::Made(const std::string& speakerId)
{
    const std::string path = "voices/" + speakerId;
    return Engine::IsThere<FamilyVoiceBank>(path) ? Engine::Load<FamilyVoiceBank>(path)
                                                  : Engine::Asset<FamilyVoiceBank>();
}

void FamilyVoiceBank::Check()
{
    for (std::size_t i = 0; i < lines.size(); i++)
        if (lines[i].clip && !lines[i].subtitle.empty()) bySubtitle.try_emplace(lines[i].subtitle, i);
}

const FamilyVoiceLine* FamilyVoiceBank::Find(std::string_view speakerId, std::string_view subtitle) const
{
    if (speakerId != actorId || Blank(subtitle)) return nullptr;
    const auto found = bySubtitle.find(subtitle);
    return found == bySubtitle.end() || !lines[found->second].clip ? nullptr : &lines[found->second];
}

int FamilyVoiceBank::SelectVariant(const FamilyVoiceBank* bank, std::string_view speakerId,
                                   const std::vector<std::string>& variants, int cursor)
{
    const std::size_t count = variants.size();
    for (const bool recorded : {true, false})
        for (std::size_t i = 0; i < count; i++) {
            const std::size_t index = (std::size_t(std::max(cursor, 0)) + i) % count;
            if (Blank(variants[index])) continue;
            if (!recorded || (bank && bank->Find(speakerId, variants[index]))) return int(index);
        }
    return -1;
}

}
