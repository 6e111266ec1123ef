#pragma once

#include <atomic>
#include <functional>
#include <netinet/in.h>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

/// A server on this machine. It sends whatever bytes the test says, so that they may be no HTTP at all; for no bytes
/// it keeps the caller waiting.
class TestServer {
public:
    using Answer = std::function<std::string(const std::string& request)>;

    explicit TestServer(Answer answer) : answer(std::move(answer))
    {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(listener, reinterpret_cast<sockaddr*>(&place), sizeof place);
        listen(listener, 16);
        socklen_t size = sizeof place;
        getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size);
        address = "http://127.0.0.1:" + std::to_string(ntohs(place.sin_port));
        thread = std::thread([this] { Serve(); });
    }
    ~TestServer()
    {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        for (const int caller : waiting) close(caller);
        close(listener);
    }

    static std::string Http(const std::string& body, const std::string& status = "200 OK")
    {
        return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    }

    std::string address;
    std::atomic<int> asked = 0;

private:
    void Serve()
    {
        for (int caller; (caller = accept(listener, nullptr, nullptr)) >= 0;) {
            std::string request(16384, '\0');
            request.resize(std::size_t(std::max<ssize_t>(recv(caller, request.data(), request.size(), 0), 0)));
            asked++;
            const std::string bytes = answer(request);
            if (bytes.empty()) {
                waiting.push_back(caller);
                continue;
            }
            send(caller, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            shutdown(caller, SHUT_WR);
            close(caller);
        }
    }

    Answer answer;
    int listener = socket(AF_INET, SOCK_STREAM, 0);
    std::vector<int> waiting;
    std::thread thread;
};
