#include "engine/net/http.h"

#include "tests/test_server.h"
#include "tests/test_world.h"

using namespace Engine::Net;

namespace {

const Request& Finished(const Request& request)
{
    while (!request.Done()) usleep(500);
    return request;
}

std::string Told(const Request& request)
{
    static constexpr const char* results[] = {"answered", "refused", "no connection", "bad body"};
    Finished(request);
    return results[int(request.Result())] + (" " + std::to_string(request.Status())) + " " + request.Body();
}

}

TEST(Http, TellsWhatCameBack)
{
    const auto redirect = [](const std::string& to) {
        return "HTTP/1.1 302 Found\r\nLocation: " + to + "\r\nContent-Length: 0\r\n\r\n";
    };
    const struct {
        const char* name;
        std::string bytes, told;
    } cases[] = {
        {"a body", TestServer::Http("{}"), "answered 200 {}"},
        {"a refusal with its reason", TestServer::Http("slow down", "429 Too Many"), "refused 429 slow down"},
        {"the longest body", TestServer::Http(std::string(65536, 'x')), "answered 200 " + std::string(65536, 'x')},
        {"a longer one", TestServer::Http(std::string(65537, 'x')), "bad body 200 "},
        {"a body cut short", "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\n{\"ok", "no connection 0 "},
        {"no HTTP", "\x16\x03\x01 nonsense", "no connection 0 "},
        {"a way to http", redirect("http://127.0.0.1:1/"), "no connection 0 "},
        {"a way to a file", redirect("file:///etc/hostname"), "no connection 0 "},
        {"nothing in time", "", "no connection 0 "},
    };
    for (const auto& c : cases) {
        const TestServer server([&](auto&) { return c.bytes; });
        EXPECT_EQ(Told(Http::Get(server.address, {}, 0.5)), c.told) << c.name;
    }
}

TEST(Http, AsksOnlyWhomItMayTrust)
{
    const TestServer server([](auto&) { return TestServer::Http("secret"); });
    const std::string port = server.address.substr(server.address.rfind(':'));
    for (const std::string& address :
         {"ftp://127.0.0.1" + port, "http://127.0.0.1.example.invalid" + port, "http://user@0.0.0.0" + port,
          "https://127.0.0.1" + port, std::string("127.0.0.1") + port, std::string("file:///etc/hostname"), std::string()})
        EXPECT_EQ(Told(Http::Get(address, {}, 2)), "no connection 0 ") << address;
    EXPECT_EQ(Told(Http::Get(server.address, {"X-Game: 12\r\nHost: other"}, 2)), "no connection 0 ");
}

TEST(Http, TakesWhatIsSentNowhereElse)
{
    const TestServer server([](const std::string&) { return "HTTP/1.1 307 Moved\r\nLocation: https://127.0.0.1:1/\r\nContent-Length: 0\r\n\r\n"; });
    EXPECT_EQ(Told(Http::Post(server.address, {"x-app-key: 7"}, "{}", 2)), "refused 307 ");
    EXPECT_EQ(Told(Http::Get(server.address, {}, 2)), "no connection 0 ") << "a download would go on";
}

TEST(Http, SendsHeadersAndBody)
{
    const TestServer server([](const std::string& request) { return TestServer::Http(request); });
    const std::string sent = Told(Http::Post(server.address + "/v1/answer?x=1", {"X-Game: 12"}, std::string("a\0b", 3), 5));
    EXPECT_NE(sent.find("POST /v1/answer?x=1 HTTP/1.1\r\n"), sent.npos);
    EXPECT_NE(sent.find("\r\nX-Game: 12\r\n"), sent.npos);
    EXPECT_NE(sent.find(std::string("\r\n\r\na\0b", 7)), sent.npos);
}

namespace {

struct Asker final : Engine::Component {
    std::string address, body;

    Engine::Sequence Ask()
    {
        const Request request = Http::Get(address, {}, 60);
        co_await request;
        body = request.Body();
    }
};

}

TEST(Http, BelongsToSequencesAndEndsWithThem)
{
    std::atomic<bool> silent = false;
    TestServer server([&](auto&) { return silent ? "" : TestServer::Http("hello"); });
    TestWorld world;
    auto& asker = world.Add<Asker>();
    asker.address = server.address;
    asker.Start(asker.Ask());
    while (asker.body.empty()) world.Step(TestWorld::Frame);
    EXPECT_EQ(asker.body, "hello");

    silent = true;
    Engine::Flow flow = asker.Start(asker.Ask());
    while (server.asked < 2) usleep(500);
    const auto before = std::chrono::steady_clock::now();
    flow.Stop();
    world.Step(TestWorld::Frame);
    EXPECT_LT(std::chrono::steady_clock::now() - before, std::chrono::seconds(10)) << "the request would last a minute";
}

