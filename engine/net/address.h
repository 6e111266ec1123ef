#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Engine::Net {

/// A web address in its parts, which are the same however somebody has written it.
struct Address {
    std::string scheme, host;    // in small letters
    std::string port;            // empty for the usual one
    std::string path;            // at least "/"
    std::string query, fragment;
    bool named = false;    // a user's name stands before the host

    static std::optional<Address> Read(const std::string& text);    // none: it isn't a whole address
    std::string Text() const;
};

// For words inside an address: "a b" is "a%20b" there.
std::string Escaped(std::string_view words);
std::string Unescaped(std::string_view part);

}
