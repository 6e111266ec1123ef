#pragma once

#include "game/spoken/family_brain_asset.h"
#include "game/spoken/family_reply_book.h"
#include "game/spoken/utterance.h"

namespace KelboGame::Family {

/// His own verb as an answer: whatever he speaks of, "shall I bring it?" is met by "yes, bring it". Each is empty when he
/// says no such thing, or when it isn't sure.
struct OwnVerb {
    FamilyVariant may;     // "ले जाऊं": ले जा
    FamilyVariant plan;    // "भरवा दूंगा": भरवा देना
    FamilyVariant will;    // "किसी को मत बताना": नहीं बताऊँगी
    FamilyVariant so;      // "आपने देखी थी क्या": देखी थी
    bool harms = false;    // "खंभे में ठोक दूं": nobody says yes to that, nor to anything like it
};
/// The reply group for what he said, "own>may"; none when there is no such answer.
std::string_view GroupOf(const OwnVerb& own);
OwnVerb OwnVerbIn(std::string_view text, const Manner& manner, const FamilyBrainAsset& speaker);

/// What he has told, said back to him as this member addresses him: "मेरा फोन टूट गया" is "तेरा फोन टूट गया". Empty when
/// that could sound wrong.
std::string SaidBack(std::string_view text, const Manner& manner, std::string_view speaker);

}
