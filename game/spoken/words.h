#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// What all parts of the talk do with words. Texts are compared in FamilyBrainModel's normal form.
namespace KelboGame::Family::Words {

std::vector<std::string_view> Split(std::string_view text, char between = ' ');    // without empty ones
template<class List> std::string Join(const List& words, std::string_view between = " ")
{
    std::string text;
    for (const auto& word : words) text.append(text.empty() ? "" : between).append(word);
    return text;
}

/// The normal form between two spaces, so that " word " finds whole words alone.
std::string Padded(std::string_view text);

void Replace(std::string& text, std::string_view from, std::string_view to);    // each of them

bool HasDevanagari(std::string_view text);

/// Replaces a placeholder; in Latin letters its value begins a sentence as sentences do.
void Fill(std::string& text, std::string_view placeholder, std::string_view value);

std::string Capital(std::string_view text);       // its first letter
std::string LowerFirst(std::string_view text);    // unless a name begins it

template<class List> bool Has(const List& list, std::string_view entry)
{
    for (const std::string_view one : list)
        if (one == entry) return true;
    return false;
}

/// Words that are looked for, normalised once. Spaces around them stay, so that they bound a word.
class Cues {
public:
    Cues(std::initializer_list<std::string_view> written) : Cues(std::span(written.begin(), written.size())) {}
    explicit Cues(std::span<const std::string_view> written, std::string_view before = "", std::string_view after = "");
    static Cues Whole(std::span<const std::string_view> written) { return Cues(written, " ", " "); }

    bool In(std::string_view padded) const;    // one of them; "a+b" stands for both
    const std::vector<std::string>& All() const { return cues; }

private:
    std::vector<std::string> cues;
};

}
