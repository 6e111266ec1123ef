#pragma once

#include "engine/data/nameless_file.h"

#include <atomic>
#include <map>
#include <memory>
#include <mutex>

namespace Engine::Render {

/// Where meshes wait that only show nearby. Works on any thread.
class Depot : public std::enable_shared_from_this<Depot> {
public:
    /// A part of the file, for as long as somebody holds it.
    class Space {
    public:
        Space(std::shared_ptr<Depot> depot, std::size_t at, std::size_t size)
            : depot(std::move(depot)), at(at), size(size)
        {}
        ~Space();
        Space(const Space&) = delete;

        bool Write(const std::string& bytes) const;                          // false: the disk is full, say
        std::shared_ptr<const std::string> Read(std::size_t bytes) const;    // none: it can't be read

    private:
        const std::shared_ptr<Depot> depot;
        const std::size_t at, size;
    };
    std::shared_ptr<Space> Find(std::size_t size);    // none where there is no such file

    /// What was written, for who wants it at once. None when too much of that waits in memory.
    std::shared_ptr<const std::string> Ahead(const std::shared_ptr<const std::string>& text);

private:
    const NamelessFile file;
    std::mutex access;
    std::size_t end = 0;
    std::atomic<std::size_t> ahead = 0;                // bytes
    std::multimap<std::size_t, std::size_t> vacant;    // sizes and places
};

}
