#include "engine/net/network.h"

#include <chrono>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>
#include <netinet/in.h>
#include <string_view>

namespace Engine::Net::Network {

namespace {

bool IsCarrier(std::string_view name)
{
    return name.starts_with("wwan") || name.starts_with("rmnet") || name.starts_with("ppp");
}

bool CanReachOthers(const ifaddrs& way)
{
    constexpr unsigned ready = IFF_UP | IFF_RUNNING;
    if (!way.ifa_addr || (way.ifa_flags & ready) != ready || way.ifa_flags & IFF_LOOPBACK) return false;
    if (way.ifa_addr->sa_family == AF_INET) return true;
    return way.ifa_addr->sa_family == AF_INET6 &&
           !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(way.ifa_addr)->sin6_addr);
}

Reachability Look()
{
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return Reachability::None;
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> all(first, freeifaddrs);
    Reachability best = Reachability::None;
    for (const ifaddrs* way = first; way; way = way->ifa_next)
        if (CanReachOthers(*way))
            best = std::max(best, IsCarrier(way->ifa_name) ? Reachability::Carrier : Reachability::Local);
    return best;
}

}

Reachability Reach()
{
    using Clock = std::chrono::steady_clock;
    static Clock::time_point next;
    static Reachability known;
    if (pretended) return *pretended;
    if (const auto now = Clock::now(); now >= next) {
        next = now + std::chrono::seconds(1);
        known = Look();
    }
    return known;
}

}
