#include "game/spoken/family_context_dialogue.h"

#include "engine/data/text.h"

#include <algorithm>

namespace KelboGame::Family {

bool FamilyContextHistory::Contains(const std::string& text) const
{
    return std::ranges::find(recent, text) != recent.end();
}

bool FamilyContextHistory::IsLatest(const std::string& text) const
{
    return recent[(cursor + recent.size() - 1) % recent.size()] == text;
}

void FamilyContextHistory::Remember(const std::string& text, int line)
{
    recent[cursor] = text;
    cursor = (cursor + 1) % recent.size();
    LastSelectedIndex = line;
}

const FamilyContextLine* FamilyContextDialogue::Select(FamilySpokenIntent intent, FamilySpokenPlace place,
                                                       bool travelling, FamilyContextHistory& history) const
{
    using Engine::Text::Blank;
    const int count = int(lines.size());
    int best = -1, most = 0;
    for (int i = 0; i < count; i++) {
        const int at = (history.LastSelectedIndex + 1 + i) % count;
        const FamilyContextLine& line = lines[std::size_t(at)];
        const bool moves = line.motion == FamilySpokenMotion::Travelling,
                   anyMotion = line.motion == FamilySpokenMotion::Any;
        const bool anyPlace = line.place == FamilySpokenPlace::Any;
        if (line.intent != intent || Blank(line.id) || Blank(line.subtitle) || (!anyPlace && line.place != place) ||
            (!anyMotion && moves != travelling))
            continue;
        const int score = (anyPlace ? 0 : 1000) + (anyMotion ? 0 : 500) - (history.Contains(line.subtitle) ? 10 : 0) -
                          (history.IsLatest(line.subtitle) ? 100 : 0);
        if (best < 0 || score > most) best = at, most = score;
    }
    if (best < 0) return nullptr;
    history.Remember(lines[std::size_t(best)].subtitle, best);
    return &lines[std::size_t(best)];
}

}
