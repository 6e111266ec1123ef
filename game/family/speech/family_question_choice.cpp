#include "game/family/speech/family_question_choice.h"

#include "game/family/household/family_festival_settings.h"
#include "game/family/speech/family_voice_bank.h"

#include <climits>

namespace KelboGame::Family {

namespace {

constexpr std::size_t Themes = std::size_t(FamilyTopicTheme::Vehicles) + 1;
constexpr std::string_view FarewellId = "farewell";    // never asked by itself

/// The goodbye of a question that fits at any time of the year.
const FamilyReply* Goodbye(const FamilyQuestion& question)
{
    if (!question.Valid() || question.season != FamilyDialogueSeason::None) return nullptr;
    const auto found = std::ranges::find_if(question.replies, &FamilyReply::Closes);
    return found == question.replies.end() ? nullptr : &*found;
}

}

bool FamilyQuestionChoice::Eligible(const FamilyQuestion& question, bool recorded) const
{
    return question.Valid() && question.id != FarewellId && question.id != lastTopic && IsTheme(question.theme) &&
           question.Matches(hour, place, remembered, memoryAge) && question.MatchesContext(context) &&
           variety.Allows(actorId, question.id, question.theme, now) &&
           (!recorded || (bank && bank->Find(actorId, question.prompt)));
}

int FamilyQuestionChoice::Priority(const FamilyQuestion& question) const
{
    const bool old = asked.contains(question.id);
    const bool ofTheSeason = question.season == FamilyFestivalSettings::CurrentSeason();
    return 4 * variety.TimesHeardThisSession(actorId, question.id) + (old ? 2 : ofTheSeason ? 0 : 1);
}

int FamilyQuestionChoice::Weight(const FamilyQuestion& question) const
{
    return asked.contains(question.id) ? 2 : question.introduceWhenFresh ? 4 : 3;
}

const FamilyQuestion* FamilyQuestionChoice::Choose(const std::vector<FamilyQuestion>& questions,
                                                   Engine::Random& dice) const
{
    for (const bool recorded : {true, false}) {
        std::vector<const FamilyQuestion*> best;
        int priority = INT_MAX;
        for (const FamilyQuestion& question : questions) {
            if (!Eligible(question, recorded)) continue;
            const int own = Priority(question);
            if (own < priority) best.clear(), priority = own;
            if (own == priority) best.push_back(&question);
        }
        if (best.empty()) continue;

        std::array<int, Themes> weights{};
        for (const FamilyQuestion* question : best) weights[std::size_t(question->theme)] += Weight(*question);
        int total = 0;
        auto theme = FamilyTopicTheme::Festival;
        const bool due = variety.FestivalIntroductionDue() && weights[std::size_t(theme)] > 0;
        for (std::size_t i = 0; i < Themes; i++) {
            if (weights[i] == 0) continue;
            const int weight = variety.Weight(FamilyTopicTheme(i));
            total += weight;
            if (dice.Below(total) < weight && !due) theme = FamilyTopicTheme(i);
        }
        int left = dice.Below(weights[std::size_t(theme)]);
        for (const FamilyQuestion* question : best)
            if (question->theme == theme && (left -= Weight(*question)) < 0) return question;
    }
    return nullptr;
}

FamilyQuestion WithThreeReplies(const FamilyQuestion& question, const std::vector<FamilyQuestion>& pool)
{
    if (question.replies.size() > 2) return question;
    for (const FamilyQuestion& other : pool) {
        const FamilyReply* goodbye = Goodbye(other);
        if (!goodbye || std::ranges::count(question.replies, goodbye->answer, &FamilyReply::answer)) continue;
        FamilyQuestion whole = question;
        whole.replies.push_back(*goodbye);
        return whole;
    }
    return question;
}

std::string FarewellLine(const std::vector<FamilyQuestion>& questions, const std::string& busyLine)
{
    for (const FamilyQuestion& question : questions)
        if (const FamilyReply* goodbye = Goodbye(question)) return goodbye->response;
    return busyLine;
}

}
