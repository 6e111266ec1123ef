#pragma once

#include "engine/data/json.h"

namespace Engine {

/// What reads a packaged file fails in one way, whatever went wrong: with BadData that names the file.
template<class Call> auto Named(const std::string& file, Call read)
{
    try {
        return read();
    } catch (const std::exception& e) {
        const std::string what = e.what();
        throw BadData(what.starts_with(file) ? what : file + ": " + what);
    }
}

}
