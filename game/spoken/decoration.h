#pragma once

#include "engine/maths/random.h"
#include "game/spoken/entities.h"
#include "game/spoken/family_brain_asset.h"
#include "game/spoken/utterance.h"

namespace KelboGame::Family {

/// A reply that is about to be said, and what it answers.
struct Answer {
    std::string_view intent, group;
    std::string_view utterance;
    const Manner& manner;
    bool safety = false;
    const Entities& entities;
};

/// Shows that a member has listened: it repeats a word, asks back, or says his own sentence to him. Never twice running.
class Decoration {
public:
    Decoration(const FamilyBrainAsset& asset, Engine::Random& dice) : asset(asset), dice(dice) {}

    void Add(FamilyVariant& line, const Answer& answer);

private:
    bool AddEcho(FamilyVariant& line, const Answer& answer);
    bool AddQuestion(FamilyVariant& line, const Answer& answer);
    bool AddSayBack(FamilyVariant& line, const Answer& answer);
    void AddName(FamilyVariant& line, const Answer& answer);

    const FamilyBrainAsset& asset;
    Engine::Random& dice;
    int echoes = 0;
    bool decorated = false;    // the reply before
};

}
