#include "engine/render/depot.h"

namespace Engine::Render {

std::shared_ptr<Depot::Space> Depot::Find(std::size_t size)
{
    if (!file.IsThere()) return nullptr;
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

bool Depot::Space::Write(const std::string& bytes) const { return depot->file.Write(at, bytes); }

std::shared_ptr<const std::string> Depot::Space::Read(std::size_t bytes) const
{
    auto text = std::make_shared<std::string>(bytes, 0);
    return depot->file.Read(at, *text) ? text : nullptr;
}

}
