#include "engine/data/spare.h"

#include <cstdio>
#include <sys/mman.h>
#include <unistd.h>

namespace Engine {

Spare::Spare(std::string bytes)
{
    const std::size_t size = bytes.size();
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(size ? std::tmpfile() : nullptr, std::fclose);
    const bool written = file && std::fwrite(bytes.data(), 1, size, file.get()) == size && std::fflush(file.get()) == 0;
    void* mapped = written ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, fileno(file.get()), 0) : MAP_FAILED;
    if (mapped != MAP_FAILED)
        first = {static_cast<const char*>(mapped), [mapped, size](auto*) { munmap(mapped, size); }};
    else {
        const auto kept = std::make_shared<const std::string>(std::move(bytes));
        first = {kept, kept->data()};
    }
}

}
