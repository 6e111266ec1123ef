#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Engine::Platform {

/// The system's voice for texts, which writes them into sound files beside the game.
class Speaker {
public:
    struct Events {                                              // on any thread
        std::function<void(bool able)> ready;                    // whether it speaks the language
        std::function<void(const std::string& file)> written;    // or given up: then there is none
    };
    struct Manner {
        float pitch = 1, rate = 1;    // 1: the voice's own
    };

    static std::unique_ptr<Speaker> Create(const std::string& language, Events events);    // none: the system has none

    virtual ~Speaker() = default;
    virtual bool Write(const std::string& text, Manner manner, const std::string& file) = 0;    // false: refused

    /// On a desktop: a program with better voices than the system's. It stays, takes lines of file, pitch, rate and text
    /// with tabs between them, and answers each with "ok" when the file is there.
    static inline std::string program;

    static inline std::function<std::unique_ptr<Speaker>(Events)> pretended;    // by tests
};

}
