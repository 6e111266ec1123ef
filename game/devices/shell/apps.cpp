#include "game/devices/shell/apps.h"

#include <algorithm>

namespace KelboGame::Devices {

const App* App::Of(std::string_view id)
{
    const auto found = std::ranges::find(Apps, id, &App::id);
    return found == std::end(Apps) ? nullptr : found;
}

std::vector<const App*> App::On(bool laptop)
{
    std::vector<const App*> found;
    for (const App& app : Apps)
        if (laptop ? app.laptop > 0 : app.phone) found.push_back(&app);
    if (laptop) std::ranges::sort(found, {}, &App::laptop);
    return found;
}

}
