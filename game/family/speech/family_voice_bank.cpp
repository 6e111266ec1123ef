#include "game/family/speech/family_voice_bank.h"

#include "engine/data/named.h"
#include "engine/data/text.h"
#include "game/family/speech/voice_reading.h"

#include <optional>

namespace KelboGame::Family {

using Engine::Text::Blank;

namespace {

using Recordings = std::vector<std::pair<std::string, Engine::Audio::Clip>>;

struct Script {
    Engine::JsonText text;
    Recordings recordings;    // by their paths: to look for thousands of files takes longer than to read the text

    Script(const std::string& from, const std::string& path) : text(from, path)
    {
        const Engine::Json* lines = text.Root().Find("lines");
        if (!lines || lines->kind != Engine::Json::Kind::List) return;
        for (const Engine::Json& line : *lines) {
            const Engine::Json* clip = line.kind == Engine::Json::Kind::Object ? line.Find("clip") : nullptr;
            if (!clip || clip->kind != Engine::Json::Kind::Text) continue;
            const std::string name(clip->text);
            const std::string file = Engine::Assets::Find(name, Engine::AssetFile<Engine::Audio::Clip>::Ending);
            if (!file.empty()) recordings.emplace_back(name, Engine::Audio::Clip::Open(file));
        }
    }
};
using Parsed = std::shared_ptr<Script>;

std::unordered_map<std::string, Engine::Job<Parsed>> parsed;    // by path

/// The worker leaves the fields to the main thread, since only that knows which sounds are there.
std::optional<FamilyVoiceBank> Finished(const std::string& path)
{
    const auto found = parsed.extract(path);
    if (!found) return {};
    try {
        const Parsed script = found.mapped().Wait();
        std::vector<Engine::Asset<Engine::Audio::Clip>> held;    // until the lines have them
        for (auto& [name, clip] : script->recordings) held.push_back(Engine::Replace(name, std::move(clip)));
        Engine::Reading reading(path);
        reading.strict = true;
        FamilyVoiceBank bank;
        reading.Read(script->text.Root(), bank, {});
        bank.Check();
        return bank;
    } catch (const Engine::BadData&) {    // whoever reads it anew says what is wrong
        return {};
    }
}

std::string PathOf(const std::string& speakerId) { return "voices/" + speakerId; }

}

Engine::Asset<FamilyVoiceBank> FamilyVoiceBank::Made(const std::string& speakerId)
{
    const std::string path = PathOf(speakerId);
    if (auto bank = Finished(path)) return Engine::Replace(path, std::move(*bank));
    return Engine::IsThere<FamilyVoiceBank>(path) ? Engine::Load<FamilyVoiceBank>(path)
                                                  : Engine::Asset<FamilyVoiceBank>();
}

bool PrepareVoices(const std::string& speakerId)
{
    const std::string path = PathOf(speakerId);
    if (!parsed.contains(path)) {
        const std::string file = Engine::Assets::Find(path, Engine::AssetFile<FamilyVoiceBank>::Ending);
        if (file.empty()) return true;
        parsed[path] = Engine::Background([file, path]() -> Parsed {
            return Engine::Named(
                path, [&] { return std::make_shared<Script>(Engine::Files::Read(file).value_or(""), path); });
        });
    }
    return parsed[path].Done();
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
