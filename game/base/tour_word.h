#pragma once

#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Engine {
class World;
}

namespace KelboGame {

/// A word of tours that a feature brings along, in a source of its own and nowhere else:
///
///     const TourWord ask("ask", "MEMBER ACTION WORDS: he asks for it", 3, [](World& world, const TourWord::Words& words) {
///         if (!Obeys(world, words)) throw std::runtime_error("nobody obeys");    // the tour adds file and line
///         return TourWord::Test();
///     });
struct TourWord {
    using Words = std::vector<std::string>;
    using Test = std::function<std::optional<std::string>()>;    // what is still missing, or nothing

    /// With the words behind it, of which there must be some. The tour waits for its answer, if there is one.
    using Run = Test (*)(Engine::World& world, const Words& words);
    TourWord(const char* name, const char* help, std::size_t least, Run run);

    static std::optional<double> AsNumber(const std::string& word);
    static float Number(const std::string& word);    // throws when it is none
    static std::string Joined(std::span<const std::string> words);
    static std::map<std::string, TourWord, std::less<>>& All();

    const char* help;
    std::size_t least;
    Run run;
};

}
