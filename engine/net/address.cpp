#include "engine/net/address.h"

#include "engine/data/text.h"

#include <charconv>
#include <curl/curl.h>
#include <memory>

namespace Engine::Net {

namespace {

template<auto Free> struct With {
    void operator()(auto* thing) const { Free(thing); }
};

bool Plain(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
           std::string_view("-_.~").find(c) != std::string_view::npos;
}

}

std::optional<Address> Address::Read(const std::string& text)
{
    const std::unique_ptr<CURLU, With<curl_url_cleanup>> url(curl_url());
    if (curl_url_set(url.get(), CURLUPART_URL, text.c_str(), CURLU_URLENCODE) != CURLUE_OK) return {};
    const auto part = [&](CURLUPart which, unsigned flags = 0) -> std::optional<std::string> {
        char* found = nullptr;
        if (curl_url_get(url.get(), which, &found, flags) != CURLUE_OK) return {};
        const std::unique_ptr<char, With<curl_free>> owner(found);
        return found;
    };
    const auto host = part(CURLUPART_HOST, CURLU_PUNYCODE);
    if (!host || host->empty()) return {};
    return Address{.scheme = Text::Lower(part(CURLUPART_SCHEME).value_or("")),
                   .host = Text::Lower(*host),
                   .port = part(CURLUPART_PORT, CURLU_NO_DEFAULT_PORT).value_or(""),
                   .path = part(CURLUPART_PATH).value_or("/"),
                   .query = part(CURLUPART_QUERY).value_or(""),
                   .fragment = part(CURLUPART_FRAGMENT).value_or(""),
                   .named = part(CURLUPART_USER) || part(CURLUPART_PASSWORD)};
}

std::string Address::Text() const
{
    const auto with = [](char sign, const std::string& part) { return part.empty() ? "" : sign + part; };
    return scheme + "://" + host + with(':', port) + path + with('?', query) + with('#', fragment);
}

std::string Escaped(std::string_view words)
{
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string part;
    for (const char c : words)
        if (Plain(c)) part += c;
        else part += {'%', digits[std::uint8_t(c) >> 4], digits[std::uint8_t(c) & 15]};
    return part;
}

std::string Unescaped(std::string_view part)
{
    std::string words;
    for (std::size_t i = 0; i < part.size(); i++) {
        int letter = 0;
        const char* const digits = part.data() + i + 1;
        const bool coded =
            part[i] == '%' && i + 2 < part.size() && std::from_chars(digits, digits + 2, letter, 16).ptr == digits + 2;
        words += coded ? char(letter) : part[i];
        if (coded) i += 2;
    }
    return Text::Mended(words);
}

}
