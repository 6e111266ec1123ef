#include "game/family/speech/street_dialogue_history.h"

#include "engine/data/text.h"
#include "engine/maths/scalar.h"

#include <algorithm>

namespace KelboGame::Family {

namespace {

constexpr float LongestCooldown = 75, LongestFree = 30 * 86400.f;    // seconds
constexpr std::size_t LongestCaption = 300;

}

std::vector<StreetLineMemory> StreetDialogueHistory::Capture(float now) const
{
    std::vector<StreetLineMemory> lines;
    for (const auto& [caption, heard] : Lines) lines.push_back({caption, heard.plays, heard.availableAt - now});
    std::ranges::stable_sort(lines, std::greater(), &StreetLineMemory::cooldown);
    lines.resize(std::min(lines.size(), Capacity));
    for (StreetLineMemory& line : lines) line.cooldown = std::min(line.cooldown, LongestCooldown);
    return lines;
}

void StreetDialogueHistory::Restore(const std::vector<StreetLineMemory>& saved, float now)
{
    Lines.clear();
    for (std::size_t i = 0; i < std::min(saved.size(), Capacity); i++) {
        const StreetLineMemory& line = saved[i];
        if (line.caption.empty() || Engine::Text::Length(line.caption) > LongestCaption) continue;
        if (line.plays <= 0 || !std::isfinite(line.cooldown)) continue;
        Lines.try_emplace(line.caption, line.plays, now + Engine::Hold(line.cooldown, -LongestFree, LongestCooldown));
    }
}

}
