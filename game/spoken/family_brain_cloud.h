#pragma once

#include "engine/core/component.h"
#include "engine/net/http.h"
#include "game/spoken/family_brain_asset.h"
#include "game/spoken/family_reply_book.h"

#include <map>

namespace KelboGame::Family {

/// Asks a service of one's own for a better answer, if a member names one; none does by default. What it answered once
/// is kept, and there is a limit for each day.
class FamilyBrainCloud final : public Engine::Component {
public:
    using Answered = std::function<void(const FamilyVariant&)>;    // empty: no answer, the member's own holds

    static bool Enabled(const FamilyBrainAsset& member);

    /// False: nobody will answer. Otherwise the call comes once, maybe before this returns.
    static bool Ask(Engine::World& world, const FamilyBrainAsset& member, const std::string& text,
                    const std::string& place, const std::string& doing, float hour,
                    const std::vector<std::string>& recent, Answered answered);

private:
    struct Question;
    struct Answer;
    struct Kept;
    using Answers = std::vector<std::pair<std::string, FamilyVariant>>;    // by question, oldest first

    Engine::Sequence Post(Engine::Shared<Question> question);
    bool Take(const Engine::Net::Request& finished, Question& question, double seconds);
    Answers& Cache(const std::string& actorId);
    void Save(const std::string& actorId);
    std::string PathFor(const std::string& actorId) const;
    bool UnderDailyLimit(const FamilyBrainAsset& member);

    std::map<std::string, Answers> caches;
    bool busy = false;    // one question at a time, whoever asks

public:
    FIELDS(FamilyBrainCloud)
};

}
