#include "game/devices/shell/statement.h"

#include "engine/data/dates.h"
#include "engine/data/text.h"

#include <charconv>

namespace KelboGame::Devices::Statement {

std::string Time(const Town::CityTransaction& payment)
{
    const auto utc = Engine::Dates::Read(payment.time);
    return utc ? Engine::Dates::Show(Engine::Dates::LocalOf(*utc), "dd MMM, HH:mm") : "";
}

std::string Amount(const Town::CityTransaction& payment)
{
    return (payment.amount > 0 ? "+" : "") + Engine::Text::Grouped(payment.amount);
}

std::int32_t Coins(const std::string& typed)
{
    std::int32_t coins = 0;
    const auto [end, error] = std::from_chars(typed.data(), typed.data() + typed.size(), coins);
    return error == std::errc() && end == typed.data() + typed.size() ? std::max(coins, 0) : 0;
}

const char* Refusal(const std::string& typed, std::int32_t balance)
{
    const std::int32_t coins = Coins(typed);
    return !coins ? "Enter a positive coin amount." : coins > balance ? "Not enough coins." : nullptr;
}

}
