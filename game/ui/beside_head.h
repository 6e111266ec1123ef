#pragma once

#include <algorithm>
#include <optional>

namespace KelboGame {

/// Where a card at the top of the screen doesn't hide the head of Tavren, who stands in the middle: at its right, before
/// the buttons in the corner.
struct BesideHead {
    float offset, scale;    // of the card's middle from the screen's, in units; at most 1

    static std::optional<BesideHead> For(float card, float screen)    // their widths; none: it is too narrow for that
    {
        constexpr float Head = 72, Buttons = 84, Smallest = 0.8f;
        const float scale = std::min((screen / 2 - Head - Buttons) / card, 1.f);
        if (scale < Smallest) return {};
        return BesideHead{Head + card * scale / 2, scale};
    }
};

}
