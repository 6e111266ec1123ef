#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Who cries for help is heard by his words alone, whatever the model makes of them.
namespace KelboGame::Family::Cries {

/// What the words of a sentence tell, in whatever letters.
struct Told {
    std::string_view cry;    // its intent; empty: there is none
    bool harmed = false;     // somebody has cut himself, taken something or lost a child: nothing is surer
    bool done = false;       // from who wanted to die a moment ago: he has taken something, or feels ill of it
    bool risky = false;      // a knife, the roof, a secret: nothing for who has cried for help
    bool missed = false;     // a child, perhaps
    bool helped = false;     // help has come, or who was missing is found
    bool better = false;     // somebody feels better
    bool death = false;      // somebody is dead
    bool story = false;      // a film, a match, a joke
};
Told ToldBy(std::string_view heard);

/// Big words for a small thing: "I can't live without tea", "the comments are on fire".
bool IsFigure(std::string_view intent, std::string_view meant);

std::vector<std::string> AllWords();    // that tell one: they must be found in any spelling

/// What tells something: words in a row. "a|b" is either, "मार*" all that begin so, "?को" may be missing, "!का" doesn't
/// come next, "$no" is a row of CryWords. " + " adds what stands anywhere, " - " what must not; "~" is true when no thing
/// is named besides.
class Signs {
public:
    explicit Signs(std::string_view lines);

    bool In(const std::vector<std::string_view>& said) const;
    void AddWords(std::vector<std::string>& to) const;

private:
    struct Word {
        std::string text;
        bool begins = false;
        bool Is(std::string_view said) const { return begins ? said.starts_with(text) : said == text; }
    };
    struct Slot {
        std::vector<Word> words;
        bool optional = false, barred = false;
        bool Holds(std::string_view said) const;
    };
    struct Part {
        std::vector<Slot> slots;
        bool absent = false;
        bool In(const std::vector<std::string_view>& said) const;
        bool At(const std::vector<std::string_view>& said, std::size_t word, std::size_t slot) const;
    };
    struct Sign {
        std::vector<Part> parts;
        bool alone = false;
        bool NamesNothingElse(const std::vector<std::string_view>& said) const;
        bool In(const std::vector<std::string_view>& said) const;
    };

    static Slot Read(std::string_view slot);
    static void Add(std::string_view alternatives, std::vector<Word>& to);

    std::vector<Sign> signs;
};

}
