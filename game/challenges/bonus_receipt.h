#pragma once

#include <string>
#include <string_view>

namespace KelboGame::Challenges {

/// Of the bonus that belongs to a challenge's receipt: always the same one, so that the bank pays it once.
std::string BonusReceipt(std::string_view receipt);

}
