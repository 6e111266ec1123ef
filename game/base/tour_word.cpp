#include "game/base/tour_word.h"

#include "engine/data/number.h"

#include <stdexcept>

namespace KelboGame {

std::map<std::string, TourWord, std::less<>>& TourWord::All()
{
    static std::map<std::string, TourWord, std::less<>> all;
    return all;
}

TourWord::TourWord(const char* name, const char* help, std::size_t least, Run run) : help(help), least(least), run(run)
{
    All().emplace(name, *this);
}

std::optional<double> TourWord::AsNumber(const std::string& word)
{
    double value;
    const auto [end, error] = Engine::ReadNumber(word, value);
    if (error != std::errc() || end != word.data() + word.size()) return {};
    return value;
}

float TourWord::Number(const std::string& word)
{
    if (const auto number = AsNumber(word)) return float(*number);
    throw std::runtime_error("\"" + word + "\" is no number");
}

std::string TourWord::Joined(std::span<const std::string> words)
{
    std::string text;
    for (const std::string& word : words) text += (text.empty() ? "" : " ") + word;
    return text;
}

}
