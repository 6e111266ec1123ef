#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Engine::Platform {

/// Writes down what somebody says, once. Whoever deletes it no longer wants to know.
class Recogniser {
public:
    enum class Kind { OnDevice, Usual };              // the usual one may ask a service
    struct Events {                                   // on any thread, some of them even after its end
        std::function<void()> ready, began, ended;    // it listens; he speaks; he has finished
        std::function<void(float decibels)> heard;    // many times a second
        std::function<void(const std::string&text)> growing, complete;
        std::function<void(int error)> failed;    // by Android's numbers
    };

    static std::unique_ptr<Recogniser> Create(Kind kind, const std::string& language,
                                              Events events);    // none: the system has none of that kind

    virtual ~Recogniser() = default;
    virtual bool Start() = 0;     // false: it can't
    virtual void Finish() = 0;    // he has said all: the complete text may come

    // The player's leave to use the microphone.
    static bool Allowed();
    static void AskLeave(std::function<void(bool given)> answer);    // on any thread, whenever he decides

    // By tests and tours, which play a phone.
    static inline std::function<std::unique_ptr<Recogniser>(Kind, Events)> pretended;
    static inline bool pretendedLeave = true;
    static inline std::function<void(bool given)> pretendedQuestion;    // waits for an answer
};

}
