#pragma once

#include "game/spoken/family_reply_book.h"

namespace KelboGame::Family {

/// Up to three things that he could say next, the likeliest first. Who has cried for help is offered help alone.
std::vector<FamilyVariant> SuggestionsFor(std::string_view lastIntent, std::string_view lastSaid,
                                          std::string_view actorId, int turn, bool askedYesOrNo, bool cried);

}
