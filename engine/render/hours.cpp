#include "engine/render/hours.h"

#include "engine/data/json.h"
#include "engine/maths/scalar.h"

#include <cmath>

namespace Engine::Render {

namespace {

void Blend(float& a, float b, float share) { a += (b - a) * share; }
void Blend(Vec3& a, Vec3 b, float share) { a += (b - a) * share; }
void Blend(std::string&, const std::string&, float) {}

}

Hour Hours::At(float hour) const
{
    if (hours.empty()) return {};
    const std::size_t count = hours.size();
    std::size_t next = 0;
    while (next < count && hours[next].hour <= hour) next++;
    Hour now = hours[(next + count - 1) % count];
    const Hour& after = hours[next % count];
    const float span = std::fmod(after.hour - now.hour + 24, 24.f), since = std::fmod(hour - now.hour + 24, 24.f);
    const float share = span > 0 ? since / span : 0;
    Hour::Fields([&](const char*, auto member) { Blend(now.*member, after.*member, share); });
    now.hour = hour;
    now.toSun = Normal(now.toSun);
    return now;
}

void Hours::Check() const
{
    if (hours.empty()) throw BadData("hours: there is none");
    for (std::size_t i = 0; i < hours.size(); i++) {
        if (hours[i].toSun.y <= 0)
            throw BadData("hours[" + std::to_string(i) + "].toSun: it must stand above the ground");
        if (hours[i].hour < 0 || hours[i].hour >= 24 || (i && hours[i].hour <= hours[i - 1].hour))
            throw BadData("hours[" + std::to_string(i) + "].hour: they must rise from 0 to below 24");
    }
}

}
