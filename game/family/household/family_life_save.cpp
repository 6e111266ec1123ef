#include "game/family/household/family_life.h"

#include "engine/core/log.h"
#include "engine/platform/device.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float LongestApproachPause = 600, PauseAfterStart = 4;    // seconds

/// What went wrong, or nothing.
std::string TryWrite(const std::string& path, const FamilySave& save)
{
    try {
        WriteSave(path, save);
        return {};
    } catch (const std::exception& e) {
        return e.what();
    }
}

}

const std::string& FamilyLife::SaveFolder() const
{
    return saveDirectoryOverride.empty() ? Platform::Device::Of(world).dataFolder : saveDirectoryOverride;
}

std::string FamilyLife::SavePath() const { return SaveFolder() + "/family-life-v1.json"; }

void FamilyLife::Load()
{
    loaded = ReadSave(SavePath());
    if (!loaded) loaded = ReadSave(SavePath() + ".bak");
    if (loaded) gameMinutes = loaded->minutes;
}

const FamilyActorSave* FamilyLife::FindSave(const std::string& actorId) const
{
    if (!loaded) return nullptr;
    const auto found = std::ranges::find(loaded->actors, actorId, &FamilyActorSave::actorId);
    return found == loaded->actors.end() ? nullptr : &*found;
}

FamilySave FamilyLife::Snapshot() const
{
    const auto now = float(Clock().Now());
    FamilySave save;
    save.launches = launches;
    save.nextBedroomLaunch = nextBedroomLaunch;
    save.lastStart = lastStart;
    save.lastVisitor = lastVisitor;
    save.minutes = gameMinutes;
    for (const auto& actor : actors)
        if (actor && actor->profile) save.actors.push_back(actor->Capture());
    save.conversations = CaptureConversations();
    save.dialogueHistory = naturalDialogue.Capture(now);
    save.streetDialogue = StreetDialogue.Capture(now);
    save.petDialogue = PiboDialogue.Capture();
    return save;
}

bool FamilyLife::Save()
{
    if (!ready) return false;
    if (saving.valid()) ReportSave(saving.get());
    return ReportSave(TryWrite(SavePath(), Snapshot()));
}

void FamilyLife::SaveInBackground()
{
    if (saving.valid()) nextSave = 0;    // as soon as this one is done
    else saving = std::async(std::launch::async, TryWrite, SavePath(), Snapshot());
}

bool FamilyLife::ReportSave(const std::string& error)
{
    saveError = error;
    if (!error.empty()) Log::Warning("Family save failed: " + error);
    return error.empty();
}

FamilyLife::ConversationMemory& FamilyLife::Memory(const FamilyNpc& member)
{
    return conversationMemory[member.profile->actorId];
}

const FamilyLife::ConversationMemory* FamilyLife::FindMemory(const FamilyNpc& member) const
{
    const auto found = conversationMemory.find(member.profile->actorId);
    return found == conversationMemory.end() ? nullptr : &found->second;
}

std::vector<FamilyConversationSave> FamilyLife::CaptureConversations() const
{
    std::vector<FamilyConversationSave> saved;
    for (const auto& actor : actors) {
        const ConversationMemory* memory = actor && actor->profile ? FindMemory(*actor) : nullptr;
        if (!memory) continue;
        saved.push_back({.actorId = actor->profile->actorId,
                         .lastTopic = memory->lastTopic,
                         .remembered = memory->remembered,
                         .lastAnswer = memory->lastAnswer,
                         .asked = {memory->asked.begin(), memory->asked.end()},
                         .rememberedAt = memory->rememberedAt,
                         .remainingAutoCooldown = Hold(float(memory->after - Clock().Now()), 0, LongestApproachPause)});
    }
    return saved;
}

void FamilyLife::RestoreConversations(const std::vector<FamilyConversationSave>& saved)
{
    conversationMemory.clear();
    for (const FamilyConversationSave& talk : saved) {
        const auto who = std::ranges::find_if(actors, [&](const auto& actor) {
            return actor && actor->profile && actor->profile->actorId == talk.actorId;
        });
        if (who == actors.end()) continue;
        ConversationMemory& memory = Memory(**who);
        for (const FamilyQuestion& question : (*who)->profile->questions)
            if (std::ranges::count(talk.asked, question.id)) memory.asked.insert(question.id);
        memory.lastTopic = talk.lastTopic;
        memory.remembered = talk.remembered;
        memory.lastAnswer = talk.lastAnswer;
        memory.rememberedAt = talk.rememberedAt;
        const float pause = std::isfinite(talk.remainingAutoCooldown) ? talk.remainingAutoCooldown : 0;
        memory.after = Clock().Now() + Hold(pause, 0, PauseAfterStart);
    }
}

}
