#pragma once

#include "game/spoken/family_brain_asset.h"
#include "game/spoken/family_reply_book.h"
#include "game/spoken/utterance.h"

namespace KelboGame::Family {

/// His own verb as an answer: whatever he speaks of, "shall I bring it?" is met by "yes, bring it". Each is empty when he
/// says no such thing.
struct OwnVerb {
    FamilyVariant may;      // "ले जाऊं": ले जा
    FamilyVariant plan;     // "भरवा दूंगा": भरवा देना
    FamilyVariant will;     // "किसी को मत बताना": नहीं बताऊँगी
    bool wish = false;      // "मालिश कर दो": a deed that can't begin, so nobody promises it
    FamilyVariant let;      // "शतरंज खेलें": खेलते हैं
    FamilyVariant so;       // "आपने देखी थी क्या": देखी थी
    FamilyVariant guess;    // "बारिश आएगी क्या": बारिश आएगी
};
/// The reply group for what he said, "own>may", or "other_order" for a wish; none when there is no such answer.
std::string_view GroupOf(const OwnVerb& own);
OwnVerb OwnVerbIn(std::string_view text, const Manner& manner, const FamilyBrainAsset& speaker);

/// What he has told, said back to him as it is: "नाई ने ज़्यादा काट दिए". Empty when that would sound wrong.
std::string Repeated(std::string_view text, const Manner& manner, std::string_view speaker);

}
