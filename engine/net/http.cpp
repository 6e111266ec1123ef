#include "engine/net/http.h"

#include "engine/core/log.h"
#include "engine/net/address.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <curl/curl.h>
#include <system_error>
#include <thread>

namespace Engine::Net {

namespace {

constexpr long MostRedirects = 3;

template<auto Free> struct With {
    void operator()(auto* thing) const { Free(thing); }
};
using List = std::unique_ptr<curl_slist, With<curl_slist_free_all>>;

/// The library is made ready before the first request and stays so until the process ends.
bool Ready()
{
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    return ready == CURLE_OK;
}

enum class Kind { Secure, ThisMachine, Refused };

Kind KindOf(const std::string& address)
{
    const std::optional<Address> at = Address::Read(address);
    if (!at) return Kind::Refused;
    if (at->scheme == "https") return Kind::Secure;
    const bool here = at->host == "localhost" || at->host == "127.0.0.1" || at->host == "[::1]";
    return at->scheme == "http" && here ? Kind::ThisMachine : Kind::Refused;
}

}

/// Everything about one request. Its thread works on it until it has ended; only then others read the answer.
class Request::Transfer {
public:
    Transfer(const std::string& address, const Http::Headers& headers, const std::string* post, double seconds)
    {
        if (SetUp(address, headers, post, seconds)) {
            try {
                thread = std::thread([this] { Run(); });
                return;
            } catch (const std::system_error& e) {
                Log::Error(std::string("There is no thread for a request: ") + e.what());
            }
        }
        done = true;
    }
    ~Transfer()
    {
        dropped = true;
        curl_multi_wakeup(multi.get());
        if (thread.joinable()) thread.join();
    }

    std::atomic<bool> done = false;
    HttpResult result = HttpResult::NoConnection;
    long status = 0;
    std::string body;

private:
    bool SetUp(const std::string& address, const Http::Headers& headers, const std::string* post, double seconds)
    {
        const Kind kind = KindOf(address);
        bool sound = Ready() && kind != Kind::Refused && std::isfinite(seconds);
        const auto set = [&](CURLoption option, auto value) {
            sound = sound && curl_easy_setopt(easy.get(), option, value) == CURLE_OK;
        };
        for (const std::string& header : headers) {
            sound = sound && header.find_first_of("\r\n") == header.npos;    // or it could bring others along
            lines.reset(curl_slist_append(lines.release(), header.c_str()));
        }
        set(CURLOPT_HTTPHEADER, lines.get());
        set(CURLOPT_URL, address.c_str());
        set(CURLOPT_PROTOCOLS_STR, kind == Kind::ThisMachine ? "http" : "https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
        set(CURLOPT_FOLLOWLOCATION, post ? 0L : 1L);    // what is sent is for that host alone
        set(CURLOPT_MAXREDIRS, MostRedirects);
        if (kind == Kind::ThisMachine) set(CURLOPT_PROXY, "");
        set(CURLOPT_TIMEOUT_MS, long(std::clamp(seconds, 0.001, 3600.) * 1000));
        if (post) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(post->size()));
            set(CURLOPT_COPYPOSTFIELDS, post->data());
        }
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);    // whoever drops a request doesn't wait for a name to be looked up
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_WRITEFUNCTION, &Transfer::Take);
        return sound;
    }

    static std::size_t Take(const char* text, std::size_t, std::size_t length, void* self)
    {
        std::string& body = static_cast<Transfer*>(self)->body;
        if (body.size() + length > Http::LongestBody) return 0;
        body.append(text, length);
        return length;
    }

    void Run()
    {
        curl_multi_add_handle(multi.get(), easy.get());
        int running = 1;
        while (running && !dropped) {
            if (curl_multi_perform(multi.get(), &running) != CURLM_OK) break;
            if (running) curl_multi_poll(multi.get(), nullptr, 0, 1000, nullptr);
        }
        int left = 0;
        if (const CURLMsg* message = curl_multi_info_read(multi.get(), &left)) Judge(message->data.result);
        curl_multi_remove_handle(multi.get(), easy.get());
        done = true;
    }

    void Judge(CURLcode code)
    {
        curl_easy_getinfo(easy.get(), CURLINFO_RESPONSE_CODE, &status);
        if (code == CURLE_OK) {
            result =
                status >= 300 ? HttpResult::Refused : HttpResult::Answered;    // also a redirect that nobody followed
            return;
        }
        body.clear();
        if (code == CURLE_WRITE_ERROR || code == CURLE_BAD_CONTENT_ENCODING) result = HttpResult::BadBody;
        else status = 0;
    }

    List lines;
    std::unique_ptr<CURL, With<curl_easy_cleanup>> easy{curl_easy_init()};
    std::unique_ptr<CURLM, With<curl_multi_cleanup>> multi{curl_multi_init()};
    std::atomic<bool> dropped = false;
    std::thread thread;
};

Request::Request(std::unique_ptr<Transfer> transfer) : transfer(std::move(transfer)) {}
Request::Request(Request&&) noexcept = default;
Request& Request::operator=(Request&&) noexcept = default;
Request::~Request() = default;

bool Request::Done() const { return transfer->done; }
HttpResult Request::Result() const { return transfer->result; }
int Request::Status() const { return int(transfer->status); }
const std::string& Request::Body() const { return transfer->body; }

Request Http::Get(const std::string& address, const Headers& headers, double seconds)
{
    return Request(std::make_unique<Request::Transfer>(address, headers, nullptr, seconds));
}

Request Http::Post(const std::string& address, const Headers& headers, const std::string& body, double seconds)
{
    return Request(std::make_unique<Request::Transfer>(address, headers, &body, seconds));
}

}
