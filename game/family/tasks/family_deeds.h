#pragma once

#include "game/family/tasks/family_action_tasks.h"

#include <string_view>

namespace KelboGame::Family::Actions {

/// What the player asked for, as whoever does it reads it.
struct Wish {
    std::string action;                // such as "fetch": what the answer has promised
    std::string norm;                  // his sentence in normal form, a blank at both ends
    std::string item;                  // the thing he named
    FamilyNpc* target = nullptr;       // whom it is about: to be woken, to be called; none: all are called
    std::string targetHi, targetRo;    // its name
    float delay = 0;                   // seconds: not all begin to dance at once

    bool Has(std::initializer_list<std::string_view> words) const;    // one of them begins a word of the sentence
};

/// The deeds by the word of their action. None when there is no such deed, or when something for it is missing.
FamilyActionTasks::Task Deed(FamilyNpc& member, const Wish& wish);

}
