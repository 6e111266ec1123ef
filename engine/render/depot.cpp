#include "engine/render/depot.h"

#include <unistd.h>

namespace Engine::Render {

Depot::Depot() : file(std::tmpfile()) {}

Depot::~Depot()
{
    if (file) std::fclose(file);
}

std::shared_ptr<Depot::Space> Depot::Find(std::size_t size)
{
    if (!file) return nullptr;
    const std::lock_guard lock(access);
    if (const auto free = vacant.lower_bound(size); free != vacant.end() && free->first <= size * 2) {
        const auto [whole, at] = *free;
        vacant.erase(free);
        return std::make_shared<Space>(shared_from_this(), at, whole);
    }
    end += size;
    return std::make_shared<Space>(shared_from_this(), end - size, size);
}

std::shared_ptr<const std::string> Depot::Ahead(const std::shared_ptr<const std::string>& text)
{
    constexpr std::size_t Most = 16 << 20;
    if (ahead + text->size() > Most) return nullptr;
    ahead += text->size();
    return {text.get(), [text, self = shared_from_this()](const std::string*) { self->ahead -= text->size(); }};
}

Depot::Space::~Space()
{
    const std::lock_guard lock(depot->access);
    depot->vacant.emplace(size, at);
}

bool Depot::Space::Write(const std::string& bytes) const
{
    return pwrite(fileno(depot->file), bytes.data(), bytes.size(), off_t(at)) == ssize_t(bytes.size());
}

std::shared_ptr<const std::string> Depot::Space::Read(std::size_t bytes) const
{
    auto text = std::make_shared<std::string>(bytes, 0);
    if (pread(fileno(depot->file), text->data(), bytes, off_t(at)) != ssize_t(bytes)) return nullptr;
    return text;
}

}
