#pragma once

#include "game/town/city_save.h"

/// What the bank writes to its customer.
namespace KelboGame::Devices::Statement {

std::string Time(const Town::CityTransaction& payment);    // here; empty when it makes no sense
std::string Amount(const Town::CityTransaction& payment);

std::int32_t Coins(const std::string& typed);                           // 0: that is no amount
const char* Refusal(const std::string& typed, std::int32_t balance);    // none: so much can be sent

}
