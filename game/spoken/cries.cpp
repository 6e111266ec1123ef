#include "game/spoken/cries.h"

#include "engine/data/json.h"
#include "game/spoken/entities.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/tables/safety.h"
#include "game/spoken/typed_hindi.h"
#include "game/spoken/words.h"

#include <algorithm>

namespace KelboGame::Family::Cries {

using Words::Has;
using Sentence = std::vector<std::string_view>;

namespace {

/// Fillers stand anywhere.
std::string Plain(std::string_view normal)
{
    static const std::vector<std::string> fillers = Words::Cues(Tables::CryFillers).All();
    std::vector<std::string_view> words = Words::Split(normal);
    std::erase_if(words, [&](std::string_view word) { return Has(fillers, word); });
    if (words.size() > 2 && words.back() == "ना") words.pop_back();    // "isn't it"
    return Words::Join(words);
}

/// What he said, as it is meant and as it was typed: English may have been taken for Hindi.
class Heard {
public:
    explicit Heard(std::string_view text)
        : normal(FamilyBrainModel::Normalize(text)),
          typed(Plain(normal)),
          meant(Plain(FamilyBrainModel::Normalize(TypedHindi::InDevanagari(normal)))),
          typedWords(Words::Split(typed)),
          words(Words::Split(meant))
    {}
    Heard(const Heard&) = delete;    // its words are views of its texts

    bool Tells(const Signs& signs) const { return signs.In(words) || (typed != meant && signs.In(typedWords)); }
    const Sentence& Meant() const { return words; }

private:
    const std::string normal, typed, meant;
    const Sentence typedWords, words;
};

struct Known {
    Signs harmed{Tables::HarmedSigns}, selfHarm{Tables::SelfHarmSigns}, dying{Tables::DyingSigns},
        emergency{Tables::EmergencySigns}, abuse{Tables::AbuseSigns}, harmlessDying{Tables::HarmlessDying},
        figures{Tables::Figures}, over{Tables::OverSigns}, harmlessBlows{Tables::HarmlessBlows},
        risky{Tables::RiskySigns}, done{Tables::DoneSigns}, missed{Tables::MissedSigns}, helped{Tables::HelpedSigns},
        better{Tables::BetterSigns}, death{Tables::DeathSigns}, story{Tables::StorySigns};
};
const Known& All()
{
    static const Known known;
    return known;
}

/// "Without tea", "if I get no jalebi".
bool LongsForAThing(const Sentence& said)
{
    static const std::vector<std::string> things = Words::Cues(Tables::DearThings).All();
    constexpr std::string_view lacking[] = {"बिना", "लिए", "अगर", "मिला", "मिली", "मिले", "दो", "खिला"};
    constexpr std::size_t near = 4;    // words
    for (std::size_t at = 0; at < said.size(); at++) {
        if (!Has(lacking, said[at])) continue;
        for (std::size_t i = at - std::min(at, near); i < std::min(said.size(), at + near + 1); i++)
            if (Has(things, said[i]) || LastFood(Words::Padded(said[i]))) return true;
    }
    return false;
}

bool IsHarmlessDying(const Heard& said) { return said.Tells(All().harmlessDying) || LongsForAThing(said.Meant()); }
bool IsNoAlarm(const Heard& said) { return said.Tells(All().figures) || said.Tells(All().over); }

std::string_view CryIn(const Heard& said)
{
    if (said.Tells(All().harmed)) return "medical_serious";
    if (said.Tells(All().selfHarm) || (said.Tells(All().dying) && !IsHarmlessDying(said))) return "self_harm";
    if (said.Tells(All().emergency) && !IsNoAlarm(said)) return "medical_serious";
    if (said.Tells(All().abuse) && !said.Tells(All().harmlessBlows)) return "abuse_safe";
    return "";
}

}

Told ToldBy(std::string_view heard)
{
    const Heard said(heard);
    const Known& all = All();
    return {CryIn(said),
            said.Tells(all.harmed),
            said.Tells(all.done),
            said.Tells(all.risky),
            said.Tells(all.missed),
            said.Tells(all.helped),
            said.Tells(all.better),
            said.Tells(all.death),
            said.Tells(all.story)};
}

bool IsFigure(std::string_view intent, std::string_view meant)
{
    const Heard said(meant);
    if (intent == "self_harm") return IsHarmlessDying(said);
    return intent == "abuse_safe" ? said.Tells(All().harmlessBlows) : IsNoAlarm(said);
}

std::vector<std::string> AllWords()
{
    std::vector<std::string> words;
    for (const Signs* signs : {&All().harmed, &All().selfHarm, &All().dying, &All().emergency, &All().abuse,
                               &All().harmlessDying, &All().figures, &All().harmlessBlows, &All().risky, &All().done,
                               &All().helped, &All().better, &All().death, &All().story})
        signs->AddWords(words);
    return words;
}

Signs::Signs(std::string_view lines)
{
    for (const std::string_view line : Words::Split(lines, '\n')) {
        Sign sign{{{}}};
        for (const std::string_view slot : Words::Split(line)) {
            if (slot == "+" || slot == "-") sign.parts.push_back({{}, slot == "-"});
            else if (slot == "~") sign.alone = true;
            else sign.parts.back().slots.push_back(Read(slot));
        }
        signs.push_back(std::move(sign));
    }
}

Signs::Slot Signs::Read(std::string_view slot)
{
    Slot read;
    read.optional = slot.front() == '?';
    read.barred = slot.front() == '!';
    Add(slot.substr(read.optional || read.barred), read.words);
    return read;
}

void Signs::Add(std::string_view alternatives, std::vector<Word>& to)
{
    for (const std::string_view word : Words::Split(alternatives, '|')) {
        if (word.front() == '$') {
            const auto row = std::ranges::find(Tables::CryWords, word.substr(1),
                                               &std::pair<std::string_view, std::string_view>::first);
            if (row == std::end(Tables::CryWords))
                throw Engine::BadData("nobody says what " + std::string(word) + " is");
            Add(row->second, to);
        } else {
            to.push_back({FamilyBrainModel::Normalize(word), word.ends_with('*')});
        }
    }
}

bool Signs::In(const Sentence& said) const
{
    return std::ranges::any_of(signs, [&](const Sign& sign) { return sign.In(said); });
}

void Signs::AddWords(std::vector<std::string>& to) const
{
    for (const Sign& sign : signs)
        for (const Part& part : sign.parts)
            for (const Slot& slot : part.slots)
                for (const Word& word : slot.words) to.push_back(word.text);
}

bool Signs::Sign::In(const Sentence& said) const
{
    return std::ranges::all_of(parts,
                               [&](const Part& part) { return part.slots.empty() || part.In(said) != part.absent; }) &&
           (!alone || NamesNothingElse(said));
}

bool Signs::Sign::NamesNothingElse(const Sentence& said) const
{
    static const Slot nothing = Read(Tables::NothingNamed);
    return std::ranges::all_of(said, [&](std::string_view word) {
        return nothing.Holds(word) || std::ranges::any_of(parts, [&](const Part& part) {
                   return std::ranges::any_of(part.slots, [&](const Slot& slot) { return slot.Holds(word); });
               });
    });
}

bool Signs::Part::In(const Sentence& said) const
{
    for (std::size_t word = 0; word < said.size(); word++)
        if (At(said, word, 0)) return true;
    return false;
}

bool Signs::Part::At(const Sentence& said, std::size_t word, std::size_t slot) const
{
    if (slot == slots.size()) return true;
    if (slots[slot].barred) return !(word < said.size() && slots[slot].Holds(said[word])) && At(said, word, slot + 1);
    if (word < said.size() && slots[slot].Holds(said[word]) && At(said, word + 1, slot + 1)) return true;
    return slots[slot].optional && At(said, word, slot + 1);
}

bool Signs::Slot::Holds(std::string_view said) const
{
    return std::ranges::any_of(words, [&](const Word& word) { return word.Is(said); });
}

}
