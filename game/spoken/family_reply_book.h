#pragma once

#include "engine/data/asset.h"

namespace KelboGame::Family {

/// Something said: as it is spoken, and as the subtitle spells it.
struct FamilyVariant {
    std::string t, r;

    explicit operator bool() const { return !t.empty(); }
    FIELDS(FamilyVariant, t, r)
};

struct FamilyReplyLine {
    std::vector<std::string> c;      // conditions, all of which hold
    std::vector<FamilyVariant> v;    // wordings, with the same placeholders

    FIELDS(FamilyReplyLine, c, v)
};

/// A question that may end a reply. With an id, the groups "yes>id" and "no>id" answer what he says to it.
struct FamilyFollowLine {
    std::string id, t, r;

    FIELDS(FamilyFollowLine, id, t, r)
};

struct FamilyReplyGroup {
    std::string id;        // an intent, or "yes>tea", "unknown", "cannot"
    std::string action;    // what the member then does; empty: nothing
    std::vector<FamilyReplyLine> lines;
    std::vector<FamilyFollowLine> follow;

    FIELDS(FamilyReplyGroup, id, action, lines, follow)
};

/// Something in the house that one can talk about.
struct FamilyLexEntry {
    std::string kind;                  // "obj", "dev", "door" or "place"
    std::string hi, ro;                // its name
    std::string wh, wr;                // where it is
    std::vector<std::string> alias;    // what it is called, in the normal form

    FIELDS(FamilyLexEntry, kind, hi, ro, wh, wr, alias)
};

/// All that a member can answer. Made from the texts in content/make/spoken.
struct FamilyReplyBook {
    std::vector<FamilyReplyGroup> groups;
    std::vector<FamilyLexEntry> lexicon;
    std::vector<std::string> roman;     // spellings of subtitles, "टीवी|TV"
    std::vector<std::int32_t> vocab;    // WordHash of each word that is known
    std::vector<std::string> echo;      // what is worth repeating, "मेला|mela"

    /// Drops what can't be said and puts the vocabulary in order. BadData when not even "unknown" has an answer.
    void Check();

    const FamilyReplyGroup* Get(std::string_view id) const;    // none when it is missing

    struct Known {
        int hindi = 0, unfamiliar = 0;    // words in Devanagari, and those of them that nobody taught
    };
    Known UnfamiliarWords(std::string_view text) const;

    FIELDS(FamilyReplyBook, groups, lexicon, roman, vocab, echo)
};

}
