#include "game/devices/creator/creator_discussion.h"

#include "engine/data/dates.h"

#include <algorithm>
#include <functional>

namespace KelboGame::Devices {

namespace Dates = Engine::Dates;

CreatorDiscussion CreatorDiscussion::Start(std::int64_t utc)
{
    CreatorDiscussion discussion;
    discussion.started = utc;
    return discussion;
}

bool CreatorDiscussion::Valid() const
{
    const auto follows = [](const Delivery& a, const Delivery& b) {
        return a.firstComment < b.firstComment && a.firstWindow < b.firstWindow;
    };
    const bool ascending = std::ranges::adjacent_find(deliveries, std::not_fn(follows)) == deliveries.end();
    const bool positive = deliveries.empty() || (deliveries[0].firstComment >= 0 && deliveries[0].firstWindow > 0);
    return started > 0 && started <= Dates::Last && elapsed >= 0 && elapsed <= double(Dates::Last / Dates::Second) &&
           ascending && positive;
}

}
