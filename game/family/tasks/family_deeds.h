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

/// All that one can ask for, one row a deed: a new one needs no other list.
struct Deed {
    enum Where {
        InTheHouse,
        WhereItLies,    // a thing of the house, unless somebody has it in his pocket
        AtAFitting,
        OnTheSpot,
        Shown    // the same, but whoever is far away comes first
    };

    FamilyActionTasks::Task (*make)(FamilyNpc& member,
                                    const Wish& wish) = nullptr;    // none: FamilyCommands sees to it
    Where where = InTheHouse;
    float unwilling = 0;    // how little they feel like it when they are tired
    std::string_view passedOnHi = "सुना? तव्रेन क्या कह रहा है!", passedOnRo = "suna? Tavren kya keh raha hai!";

    bool NeedsTheHouse(const Wish& wish) const;

    static const Deed* Named(std::string_view action);    // may be none
    /// None when there is no such deed, or when something for it is missing.
    static FamilyActionTasks::Task Make(FamilyNpc& member, const Wish& wish);
};

}
