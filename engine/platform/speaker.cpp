#include "engine/platform/speaker.h"

#include "engine/core/job.h"

#include <algorithm>
#include <cmath>
#include <csignal>
#include <mutex>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

extern char** environ;

namespace Engine::Platform {

namespace {

constexpr int Patience = 10;    // seconds for a line

int Spawn(const std::vector<std::string>& words, int talksWith)    // -1: there is no such program
{
    std::vector<char*> given;
    for (const std::string& word : words) given.push_back(const_cast<char*>(word.c_str()));
    given.push_back(nullptr);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    if (talksWith >= 0)
        for (const int end : {STDIN_FILENO, STDOUT_FILENO}) posix_spawn_file_actions_adddup2(&files, talksWith, end);
    pid_t child = -1;
    const int error = posix_spawnp(&child, given[0], &files, nullptr, given.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    return error == 0 ? child : -1;
}

/// The program that stays.
class Voices {
public:
    explicit Voices(const std::string& program)
    {
        int ends[2];
        if (program.empty() || socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) return;
        child = Spawn({program}, ends[1]);
        close(ends[1]);
        line = ends[0];
        const timeval patience{Patience, 0};
        setsockopt(line, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        if (child < 0) End();
    }
    ~Voices() { End(); }
    Voices(const Voices&) = delete;

    bool Lives() const { return line >= 0; }

    bool Write(const std::string& text, Speaker::Manner manner, const std::string& file)
    {
        std::string order =
            file + '\t' + std::to_string(manner.pitch) + '\t' + std::to_string(manner.rate) + '\t' + text;
        std::ranges::replace(order, '\n', ' ');
        if (!Send(order + '\n')) End();
        return Lives() && Answer() == "ok";
    }

private:
    bool Send(std::string_view rest)
    {
        while (!rest.empty()) {
            const ssize_t sent = send(line, rest.data(), rest.size(), MSG_NOSIGNAL);
            if (sent <= 0) return false;
            rest.remove_prefix(std::size_t(sent));
        }
        return true;
    }
    std::string Answer()
    {
        std::string answer;
        for (char letter = 0; recv(line, &letter, 1, 0) == 1;) {
            if (letter == '\n') return answer;
            answer += letter;
        }
        End();
        return "";
    }
    void End()
    {
        if (line >= 0) close(std::exchange(line, -1));
        if (child < 0) return;
        kill(child, SIGTERM);
        waitpid(std::exchange(child, -1), nullptr, 0);
    }

    int line = -1;
    pid_t child = -1;
};

/// The voice that every desktop can have.
bool WriteWithSystem(const std::string& text, Speaker::Manner manner, const std::string& file)
{
    constexpr float WordsAMinute = 160, UsualPitch = 58, PitchesAnOctave = 41;
    const int pitch = int(std::clamp(UsualPitch + PitchesAnOctave * std::log2(manner.pitch), 0.f, 99.f));
    const pid_t child = Spawn({"espeak-ng", "-v", "hi", "-p", std::to_string(pitch), "-s",
                               std::to_string(int(WordsAMinute * manner.rate)), "-w", file, "--", text},
                              -1);
    int result = -1;
    return child >= 0 && waitpid(child, &result, 0) == child && result == 0;
}

class Desktop final : public Speaker {
public:
    explicit Desktop(Events events) : events(std::move(events)) { this->events.ready(true); }

    bool Write(const std::string& text, Manner manner, const std::string& file) override
    {
        Background([parts = parts, written = events.written, text, manner, file] {
            {
                const std::lock_guard lock(parts->mutex);    // one after the other
                const bool done = parts->voices.Lives() && parts->voices.Write(text, manner, file);
                if (!done && !parts->voices.Lives()) WriteWithSystem(text, manner, file);
            }
            written(file);
        });
        return true;
    }

private:
    struct Parts {
        Voices voices{program};
        std::mutex mutex;
    };
    const Events events;
    const std::shared_ptr<Parts> parts = std::make_shared<Parts>();    // ends with the last line
};

}

std::unique_ptr<Speaker> Speaker::Create(const std::string&, Events events)
{
    if (pretended) return pretended(std::move(events));
    return std::make_unique<Desktop>(std::move(events));
}

}
