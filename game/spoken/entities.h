#pragma once

#include "game/spoken/family_reply_book.h"
#include "game/spoken/tables/people.h"

namespace KelboGame::Family {

/// What a sentence names. Each is none or empty when it names no such thing.
struct Entities {
    const FamilyLexEntry *obj = nullptr, *dev = nullptr, *door = nullptr, *dest = nullptr;
    const Tables::Member* member = nullptr;
    bool self = false;      // the member who speaks
    FamilyVariant act;      // what he has a mind to do
    FamilyVariant who;      // at whose house
    FamilyVariant topic;    // the longest phrase that means something
    FamilyVariant sugg;     // "let us give"
    FamilyVariant food;
    FamilyVariant echo;      // worth repeating
    FamilyVariant mplace;    // where the member is, once somebody has looked
    int meal = 0;            // 1 in the morning, 2 at noon, 3 in the evening
    int dayShift = 0;        // -1 about yesterday, 1 about tomorrow
    std::string norm;        // the sentence, padded

    std::string_view MemberId() const { return member ? member->id : ""; }
    const FamilyLexEntry* Thing() const { return obj ? obj : dev ? dev : door; }
};

/// The member who speaks is named only when nobody else is.
Entities Extract(std::string_view text, const FamilyReplyBook& book, std::string_view speaker);

/// Words that stand for a member only where one is looked for. None when there is none.
const Tables::Member* WeakMember(std::string_view padded);

bool IsVerb(std::string_view word);    // in any of its forms

FamilyVariant LastFood(std::string_view padded);    // the one named last

FamilyVariant InBoth(std::string text);    // with its subtitle

}
