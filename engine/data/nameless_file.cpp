#include "engine/data/nameless_file.h"

#include "engine/core/log.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/mman.h>
#include <unistd.h>

namespace Engine {

namespace {

void TellWhy()
{
    Log::WarningOnce("What is seldom needed stays in memory, since nothing can be written in " + NamelessFile::folder +
                     ": " + std::strerror(errno));
}

/// Not std::tmpfile: it wants a folder that phones keep from games.
int Open()
{
    std::error_code toldByOpening;
    std::filesystem::create_directories(NamelessFile::folder, toldByOpening);
    std::string name = NamelessFile::folder + "/XXXXXX";
    const int number = mkostemp(name.data(), O_CLOEXEC);
    if (number < 0) TellWhy();
    else unlink(name.c_str());
    return number;
}

}

NamelessFile::NamelessFile() : number(Open()) {}

NamelessFile::~NamelessFile()
{
    if (IsThere()) close(number);
}

bool NamelessFile::Write(std::size_t at, std::string_view bytes) const
{
    while (IsThere() && !bytes.empty()) {
        const ssize_t written = pwrite(number, bytes.data(), bytes.size(), off_t(at));
        if (written <= 0) return TellWhy(), false;
        bytes.remove_prefix(std::size_t(written)), at += std::size_t(written);
    }
    return IsThere();
}

bool NamelessFile::Read(std::size_t at, std::string& bytes) const
{
    return pread(number, bytes.data(), bytes.size(), off_t(at)) == ssize_t(bytes.size());
}

std::shared_ptr<const char> NamelessFile::Show(std::size_t bytes) const
{
    void* mapped = mmap(nullptr, bytes, PROT_READ, MAP_PRIVATE, number, 0);
    if (mapped == MAP_FAILED) return nullptr;
    return {static_cast<const char*>(mapped), [mapped, bytes](auto*) { munmap(mapped, bytes); }};
}

}
