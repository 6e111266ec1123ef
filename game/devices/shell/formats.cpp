#include "game/devices/shell/formats.h"

#include "engine/data/dates.h"
#include "engine/data/text.h"

#include <algorithm>

namespace KelboGame::Devices {

namespace Dates = Engine::Dates;
namespace Text = Engine::Text;

std::string Today() { return Dates::Show(Dates::Local(), "dddd, d MMMM"); }

std::string Count(std::int64_t number)
{
    if (number > 999'999) return Text::Decimal(double(number) / 1e6, 1, true) + "M";
    if (number > 999) return Text::Decimal(double(number) / 1e3, 1, true) + "K";
    return Text::Grouped(number);
}

std::string Count(std::int64_t number, std::string things)
{
    if (number == 1) things.pop_back();
    return Count(number) + " " + things;
}

std::string Megabytes(std::int64_t bytes) { return Text::Decimal(double(bytes) / (1 << 20), 1); }

std::string Hours(double seconds) { return Text::Decimal(seconds / 3600, 1) + " h"; }

std::string CommentAge(std::int64_t postedUtc)
{
    if (postedUtc == 0) return "Earlier";
    const std::int64_t minutes = std::max(Dates::Utc() - postedUtc, std::int64_t(0)) / (60 * Dates::Second);
    if (minutes < 1) return "Just now";
    if (minutes < 60) return std::to_string(minutes) + "m ago";
    if (minutes < 24 * 60) return std::to_string(minutes / 60) + "h ago";
    return std::to_string(minutes / (24 * 60)) + "d ago";
}

}
