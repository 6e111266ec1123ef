#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Engine::Net {

enum class HttpResult {
    Answered,
    Refused,         // a status of 300 or more
    NoConnection,    // nobody there, nobody to trust, no time left, no such address
    BadBody          // too long, or broken on the way
};

/// A question to a server, asked beside the game. It always ends; a sequence may await it, and dropping it ends it at
/// once.
class Request {
public:
    Request(Request&&) noexcept;
    Request& operator=(Request&&) noexcept;
    ~Request();

    bool Done() const;

    // when it is done
    HttpResult Result() const;
    int Status() const;                 // 0 without an answer
    const std::string& Body() const;    // also of a refusal

private:
    friend class Http;
    class Transfer;
    explicit Request(std::unique_ptr<Transfer> transfer);

    std::unique_ptr<Transfer> transfer;
};

/// Only https, from servers whose certificate holds; http is for test servers on this machine.
class Http {
public:
    static constexpr std::size_t LongestBody = 64 * 1024;
    using Headers = std::vector<std::string>;    // "X-Name: value"

    static Request Get(const std::string& address, const Headers& headers, double seconds);
    static Request Post(const std::string& address, const Headers& headers, const std::string& body, double seconds);
};

}
