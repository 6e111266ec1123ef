#include "game/family/household/family_save.h"

#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/data/record.h"

#include <algorithm>
#include <filesystem>
#include <set>

namespace KelboGame::Family {

using Engine::BadData;

namespace {

void Expect(bool holds, const std::string& what)
{
    if (!holds) throw BadData("family save: " + what);
}

template<class Entry> void ExpectOwners(const std::vector<Entry>& entries, const std::string& list)
{
    std::set<std::string_view> owners;
    for (const Entry& entry : entries)
        Expect(!entry.actorId.empty() && owners.insert(entry.actorId).second, list + " name nobody, or somebody twice");
}

/// An entry of these lists, or the needs of a member, can't be made up.
bool IsVital(const std::string& gap)
{
    return gap == "actors" || ((gap.starts_with("actors[") || gap.starts_with("conversations[")) &&
                               (gap.ends_with("]") ? gap.find('.') == gap.npos : gap.ends_with(".needs")));
}

FamilySave Parse(std::string_view text)
{
    FamilySave save;
    std::vector<std::string> gaps;
    Expect(Engine::Read(text, save, &gaps, "family save"), "is empty");
    for (const std::string& gap : gaps) Expect(!IsVital(gap), gap + " is missing");
    Expect(save.Valid(), "its version, clock or number of members can't be");
    ExpectOwners(save.actors, "members");
    for (const FamilyActorSave& actor : save.actors) {
        const bool finite = std::isfinite(actor.remaining) && std::isfinite(actor.recordingCooldown) &&
                            std::isfinite(actor.invitationCooldown);
        Expect(actor.needs.Valid() && finite && actor.recentPointIds.size() <= FamilySave::MostRecent,
               actor.actorId + " can't be like this");
    }
    Expect(save.conversations.size() <= FamilySave::MostActors, "too many conversations");
    ExpectOwners(save.conversations, "conversations");
    for (const FamilyConversationSave& talk : save.conversations)
        Expect(talk.asked.size() <= FamilySave::MostAsked && std::ranges::count(talk.asked, "") == 0 &&
                   std::isfinite(talk.rememberedAt) && talk.rememberedAt >= 0,
               "the talks with " + talk.actorId + " can't be like this");
    return save;
}

template<class List> void Cap(List& list, std::size_t most)
{
    if (list.size() > most) list.erase(list.begin(), list.end() - std::ptrdiff_t(most));    // the newest come last
}

/// Lines of at least so many bytes, or all there are; false when there are none.
bool DropLines(FamilySave& save, std::size_t bytes)
{
    std::size_t dropped = 0;
    const auto drop = [&](auto& lines) {
        while (!lines.empty() && dropped < bytes) {
            dropped += Engine::Write(lines.back()).size();
            lines.pop_back();
        }
    };
    drop(save.streetDialogue);
    drop(save.petDialogue.lines);
    return dropped > 0;
}

}

bool FamilySave::Valid() const
{
    return version == 1 && minutes >= 0 && minutes < 100'000'000 && actors.size() <= MostActors;    // not for NaN
}

std::optional<FamilySave> ReadSave(const std::string& path)
{
    try {
        const auto text = Engine::Files::Read(path, FamilySave::LongestFile);
        if (text) return Parse(*text);
    } catch (const std::runtime_error& e) {
        Engine::Log::Warning(e.what());    // the caller has a backup, or starts afresh
    }
    return std::nullopt;
}

void WriteSave(const std::string& path, FamilySave save)
{
    if (save.actors.size() > FamilySave::MostActors) save.actors.resize(FamilySave::MostActors);
    if (save.conversations.size() > FamilySave::MostActors) save.conversations.resize(FamilySave::MostActors);
    for (FamilyConversationSave& talk : save.conversations) Cap(talk.asked, FamilySave::MostAsked);
    Cap(save.dialogueHistory, FamilyConversationVariety::Capacity);
    if (save.streetDialogue.size() > StreetDialogueHistory::Capacity)
        save.streetDialogue.resize(StreetDialogueHistory::Capacity);

    std::string text = Engine::Write(save, Engine::JsonWriter::Style::Indented);
    while (text.size() > FamilySave::LongestFile) {
        Expect(DropLines(save, text.size() - FamilySave::LongestFile), "is too long");
        text = Engine::Write(save, Engine::JsonWriter::Style::Indented);
    }
    Parse(text);
    // Somebody may still mend what can't be read, or play a newer game again.
    if (std::filesystem::exists(path) && !ReadSave(path)) {
        Engine::Files::SetAside(path);
        if (!ReadSave(path + ".bak")) Engine::Files::SetAside(path + ".bak");
    }
    Engine::Files::ReplaceKeepingBackup(path, text);
}

}
