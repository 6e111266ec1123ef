#pragma once

#include "engine/fields.h"
#include "game/spoken/family_activity.h"
#include "game/spoken/family_hindi_intent.h"

#include <array>
#include <vector>

namespace KelboGame::Family {

/// Something a member without a brain can answer. The text is also the key of its recording.
struct FamilyContextLine {
    std::string id;
    FamilySpokenIntent intent = FamilySpokenIntent::Unknown;
    FamilySpokenPlace place = FamilySpokenPlace::Any;
    FamilySpokenMotion motion = FamilySpokenMotion::Any;
    std::string subtitle;    // Devanagari

    FIELDS(FamilyContextLine, id, intent, place, motion, subtitle)
};

/// What was said last, whoever said it, so that nobody repeats it.
class FamilyContextHistory {
public:
    int LastSelectedIndex = -1;

    bool Contains(const std::string& text) const;
    bool IsLatest(const std::string& text) const;
    void Remember(const std::string& text, int line);

private:
    std::array<std::string, 6> recent;
    std::size_t cursor = 0;
};

/// The lines of a member. Whoever has some also speaks up when he is filmed while he walks.
struct FamilyContextDialogue {
    std::string actorId;
    bool ready = false;
    std::string transcriptFont;    // in which the player's words are shown; empty: as all else
    std::vector<FamilyContextLine> lines;

    /// The line that fits best and wasn't said just now; none when none fits.
    const FamilyContextLine* Select(FamilySpokenIntent intent, FamilySpokenPlace place, bool travelling,
                                    FamilyContextHistory& history) const;

    FIELDS(FamilyContextDialogue, actorId, ready, transcriptFont, lines)
};

}
