#include "game/spoken/family_reply_book.h"

#include "game/spoken/family_brain_model.h"
#include "game/spoken/words.h"

#include <algorithm>

namespace KelboGame::Family {

using namespace Engine;

void FamilyReplyBook::Check()
{
    for (FamilyReplyGroup& group : groups) {
        for (FamilyReplyLine& line : group.lines)
            std::erase_if(line.v, [](const FamilyVariant& variant) { return variant.t.empty(); });
        std::erase_if(group.lines, [](const FamilyReplyLine& line) { return line.v.empty(); });
    }
    std::erase_if(groups, [](const FamilyReplyGroup& group) { return group.lines.empty(); });
    if (!Get("unknown")) throw BadData("there is no line for what isn't understood");
    std::ranges::sort(vocab);
}

const FamilyReplyGroup* FamilyReplyBook::Get(std::string_view id) const
{
    const auto found = std::ranges::find(groups.rbegin(), groups.rend(), id, &FamilyReplyGroup::id);
    return found == groups.rend() ? nullptr : &*found;
}

FamilyReplyBook::Known FamilyReplyBook::UnfamiliarWords(std::string_view text) const
{
    Known found;
    if (vocab.empty()) return found;
    const std::string normal = FamilyBrainModel::Normalize(text);
    for (const std::string_view word : Words::Split(normal)) {
        if (!Words::HasDevanagari(word)) continue;
        found.hindi++;
        found.unfamiliar += !std::ranges::binary_search(vocab, FamilyBrainModel::WordHash(word));
    }
    return found;
}

}
