/*
 * Keeps the whole table in memory, with the header as its first line, and replaces the file with
 * it at every added row.
 */
#include "game/review/report.h"

#include "engine/data/files.h"
#include "engine/data/text.h"
#include "engine/platform/device.h"

#include <cmath>

namespace KelboGame::Review {

std::string F(float value)
{
    constexpr float Nothing = 0.0005f;    // would be a zero with a sign
    return Engine::Text::Decimal(std::fabs(value) < Nothing ? 0 : value, 3, true);
}

Report::Report(Engine::World& world, const std::string& name, std::string_view header)
    : path(Engine::Platform::Device::Of(world).dataFolder + "/" + name)
{
    // The file exists with its header before any car has driven.
    Add(std::string(header));
}

void Report::Add(const std::string& row)
{
    text += row + "\n";
    Engine::Files::Replace(path, text);
}

}
