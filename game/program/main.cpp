#include "game/program/program.h"

#include "engine/data/files.h"

#include <iostream>

int main(int count, char** arguments)
{
    using namespace KelboGame;
    try {
        std::vector<std::string> words(arguments + 1, arguments + count);
        Engine::Platform::Facts device = Engine::Platform::FindFacts();
        Options options = ReadOptions(words, device);
        if (options.help) {
            std::cout << OptionsHelp() << '\n' << Tour::Help() << '\n' << FakePhone::Help();
            return 0;
        }
        if (!options.tour.empty()) {    // its own options come first, so that the command line can change them
            const std::vector<std::string> own = Tour::Options(Engine::Files::Read(options.tour).value_or(""));
            words.insert(words.begin(), own.begin(), own.end());
        }
        if (!options.tour.empty() || options.frames) {
            device.appVersion.clear();    // nobody is there to read what's new, or to watch ads
            device.ads = Engine::Platform::Facts::Ads::None;
            options = ReadOptions(words, device);
        }
        return Program(options).Run();
    } catch (const std::exception& e) {
        std::cerr << e.what() << std::endl;
        return 1;
    }
}
