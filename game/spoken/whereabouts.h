#pragma once

#include "game/spoken/family_brain_reply.h"
#include "game/spoken/family_reply_book.h"

namespace KelboGame::Family {

/// Where a member is, as one says it before "में". Whom nobody sees is where he usually is at this hour.
FamilyVariant MemberPlace(std::string_view actorId, std::optional<FamilySpokenPlace> seen, float hour);

/// Where everybody but the speaker is, in one sentence.
FamilyVariant FamilyWhere(const FamilyBrainContext& context, std::string_view speaker, bool askedSleep);

}
