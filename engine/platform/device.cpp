#include "engine/platform/device.h"

#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/platform/advertising_stand_in.h"

#include <SDL2/SDL_platform.h>

#include <cstdlib>
#include <fstream>
#include <pwd.h>
#include <sys/utsname.h>
#include <thread>
#include <unistd.h>

namespace Engine::Platform {

namespace {

constexpr double StoreThinks = 0.3;    // seconds

std::string Folder(const char* variable, const char* belowHome)
{
    const auto set = [](const char* name) {    // an empty or relative path leads anywhere: it counts as none
        const char* path = std::getenv(name);
        return path && *path == '/' ? path : nullptr;
    };
    const char *folder = set(variable), *home = set("HOME");
    const passwd* user = getpwuid(getuid());
    if (!home) home = user ? user->pw_dir : "/tmp";
    return (folder ? folder : home + std::string(belowHome)) + "/kelbo-ji";
}

/// "MemAvailable:    1234 kB"
std::int64_t Kilobytes(const std::string& file, const std::string& name)
{
    std::ifstream lines(file);
    std::int64_t value = 0;
    for (std::string word; lines >> word;)
        if (word == name && lines >> value) return value;
    throw IoError(file + " doesn't tell " + name);
}

}

Facts FindFacts()
{
    Facts facts;
    facts.phone = facts.android = std::string_view(SDL_GetPlatform()) == "Android";
    facts.memoryMb = int(std::int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1024 * 1024));
    facts.cores = int(std::thread::hardware_concurrency());
    utsname system;
    if (uname(&system) == 0) facts.systemVersion = std::string(system.sysname) + " " + system.release;
    facts.dataFolder = Folder("XDG_DATA_HOME", "/.local/share");
    facts.cacheFolder = Folder("XDG_CACHE_HOME", "/.cache");
    return facts;
}

/// Phones have ads, and developers' runs, which try them.
Device::Device(World& world) : Facts(given), world(world)
{
    if ((android || development) && ads != Ads::None) advertising = std::make_unique<AdvertisingStandIn>(world, *this);
}

Device::Memory Device::FreeMemory() const
{
    Memory memory;
    memory.available = Kilobytes("/proc/meminfo", "MemAvailable:") * 1024;
    std::ifstream("/proc/sys/vm/min_free_kbytes") >> memory.threshold;
    memory.threshold *= 1024;
    memory.low = lowMemory || memory.available < memory.threshold;
    return memory;
}

bool Device::HasHeadroom() const
{
    try {
        return FreeMemory().Ample();
    } catch (const IoError&) {
        return false;
    }
}

std::shared_ptr<const Device::StoreAnswer> Device::AskStore()
{
    if (!android) throw IoError("There is no store on this device.");
    const auto answer = std::make_shared<StoreAnswer>();
    if (store != Store::Silent) questions.push_back({world.clock.Real() + StoreThinks, answer});
    return answer;
}

void Device::OpenInStore(const std::string& address)
{
    if (!android || store == Store::Fails) throw IoError("There is no store on this device.");
    Log::Message("The store would show " + address);
}

void Device::OpenOnWeb(const std::string& address)
{
    if (browser) browser(address);
    else Log::Message("The browser would show " + address);
}

void Device::Save()
{
    if (advertising && world.InBackground()) advertising->Left();
}

void Device::Sample()
{
    if (advertising) advertising->Sample();
    std::erase_if(questions, [this](const Question& question) {
        if (world.clock.Real() < question.answerAt) return false;
        StoreAnswer& answer = *question.answer;
        answer.done = true;
        answer.succeeded = store == Store::Answers;
        if (answer.succeeded) {
            answer.availability = newestVersion > installedVersion ? 2 : 1;
            answer.newestVersion = newestVersion;
        }
        return true;
    });
}

}
