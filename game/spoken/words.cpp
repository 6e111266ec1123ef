#include "game/spoken/words.h"

#include "engine/data/text.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/tables/people.h"

#include <algorithm>

namespace KelboGame::Family::Words {

using namespace Engine;

std::vector<std::string_view> Split(std::string_view text, char between)
{
    std::vector<std::string_view> words;
    while (!text.empty()) {
        const std::string_view word = text.substr(0, text.find(between));
        if (!word.empty()) words.push_back(word);
        text.remove_prefix(std::min(text.size(), word.size() + 1));
    }
    return words;
}

std::string Padded(std::string_view text) { return " " + FamilyBrainModel::Normalize(text) + " "; }

void Replace(std::string& text, std::string_view from, std::string_view to)
{
    for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
        text.replace(at, from.size(), to);
}

bool HasDevanagari(std::string_view text)
{
    // Its letters, U+0900 to U+097F, all begin so.
    return text.find("\xe0\xa4") != text.npos || text.find("\xe0\xa5") != text.npos;
}

void Fill(std::string& text, std::string_view placeholder, std::string_view value)
{
    for (std::size_t at = 0; (at = text.find(placeholder, at)) != text.npos;) {
        const std::string_view before = std::string_view(text).substr(0, at);
        const bool begins =
            before.empty() || before.ends_with(". ") || before.ends_with("? ") || before.ends_with("! ");
        const std::string filling = begins ? Capital(value) : std::string(value);
        text.replace(at, placeholder.size(), filling);
        at += filling.size();
    }
}

std::string Capital(std::string_view text)
{
    const std::string_view first = Text::Cut(text, 1);
    return Text::Upper(first).append(text.substr(first.size()));
}

std::string LowerFirst(std::string_view text)
{
    for (const std::string_view name : Tables::KeepCapital)
        if (text.starts_with(name)) return std::string(text);
    const std::string_view first = Text::Cut(text, 1);
    return Text::Lower(first).append(text.substr(first.size()));
}

Cues::Cues(std::span<const std::string_view> written, std::string_view before, std::string_view after)
{
    const auto normal = [](std::string_view cue) {
        return (cue.starts_with(' ') ? " " : "") + FamilyBrainModel::Normalize(cue) + (cue.ends_with(' ') ? " " : "");
    };
    for (const std::string_view cue : written) {
        const std::size_t both = cue.find('+');
        std::string text = normal(cue.substr(0, both));
        if (both != cue.npos) text += "+" + normal(cue.substr(both + 1));
        cues.push_back(std::string(before) + text + std::string(after));
    }
}

bool Cues::In(std::string_view padded) const
{
    return std::ranges::any_of(cues, [&](std::string_view cue) {
        const std::size_t both = cue.find('+');
        return padded.find(cue.substr(0, both)) != padded.npos &&
               (both == cue.npos || padded.find(cue.substr(both + 1)) != padded.npos);
    });
}

}
