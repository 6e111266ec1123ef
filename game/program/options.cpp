#include "game/program/options.h"

#include "engine/core/marker.h"
#include "engine/data/number.h"
#include "engine/platform/advertising_stand_in.h"
#include "game/family/speech/family_dialogue.h"

#include <functional>

namespace KelboGame {

namespace {

using Engine::Platform::Facts;

struct Option {
    const char *name, *value, *help;
    void (*set)(Options& options, const std::string& value);
};

template<class T> T Number(const std::string& text, T least, T most)
{
    T value{};
    const auto [end, error] = Engine::ReadNumber(text, value);
    if (error != std::errc() || end != text.data() + text.size() || !(value >= least && value <= most))
        throw BadOption("\"" + text + "\" is no number that fits here");
    return value;
}

template<class T> T OneOf(const std::string& text, std::initializer_list<const char*> words)
{
    int number = 0;
    std::string all;
    for (const char* word : words) {
        if (text == word) return T(number);
        all += std::string(number++ ? ", " : "") + word;
    }
    throw BadOption("\"" + text + "\" is none of " + all);
}

Engine::Vec2 Size(const std::string& text)
{
    const std::size_t cross = text.find('x');
    if (cross == text.npos) throw BadOption("a size is written as 1280x720");
    return {Number(text.substr(0, cross), 100.f, 8000.f), Number(text.substr(cross + 1), 100.f, 8000.f)};
}

constexpr int Most = 1'000'000;

const Option all[] = {
    {"--help", nullptr, "this list", [](Options& o, const std::string&) { o.help = true; }},

    {"--scene", "NAME", "start there", [](Options& o, const std::string& v) { o.scene = v; }},
    {"--size", "1280x720", "of the window", [](Options& o, const std::string& v) { o.size = Size(v); }},
    {"--notch", "PIXELS", "on the left that screens leave free; below 0: on the right",
     [](Options& o, const std::string& v) { o.notch = Number(v, -1000.f, 1000.f); }},
    {"--inches", "N", "across a phone's screen, else 6",
     [](Options& o, const std::string& v) { o.device.inches = Number(v, 1.f, 100.f); }},
    {"--data", "DIR", "a folder of saves of its own", [](Options& o, const std::string& v) { o.data = v; }},
    {"--seed", "N", "repeatable chance",
     [](Options& o, const std::string& v) { o.seed = Number<std::uint64_t>(v, 0, UINT64_MAX); }},

    {"--tour", "FILE", "play a tour; ends with status 1 when it fails",
     [](Options& o, const std::string& v) { o.tour = v; }},
    {"--shots", "DIR", "where its pictures go", [](Options& o, const std::string& v) { o.shots = v; }},
    {"--sound", "FILE.wav", "what is heard goes there", [](Options& o, const std::string& v) { o.sound = v; }},
    {"--fixed", nullptr,
     "steps of 1/60 s from noon on 29 December 2026, as fast as possible; draws only frames with a picture",
     [](Options& o, const std::string&) { o.fixed = true; }},
    {"--rate", "N", "frames a second with --fixed, as on a slow phone",
     [](Options& o, const std::string& v) { o.rate = Number(v, 5, 240); }},
    {"--stall", "SECONDS", "that a frame takes now and then with --fixed, as on a phone that stalls; --seed says when",
     [](Options& o, const std::string& v) { o.stall = Number(v, 0.f, 60.f); }},
    {"--trace", "FILE",
     "a line for each frame: where the view is, and what chance throws next. Equal runs write equal files",
     [](Options& o, const std::string& v) { o.trace = v; }},
    {"--judge", nullptr, "tell with each picture of a tour what is too small to read or press, covered or cut off",
     [](Options& o, const std::string&) { o.judge = true; }},
    {"--draw", nullptr, "draws all frames", [](Options& o, const std::string&) { o.draw = true; }},

    {"--frames", "N", "end after so many frames and print what they cost",
     [](Options& o, const std::string& v) { o.frames = Number(v, 1, Most); }},
    {"--load", nullptr, "count the frames in which the scene comes too",
     [](Options& o, const std::string&) { o.load = true; }},
    {"--work", nullptr, "count what the main thread does, not what it waits for: the same on a busy machine",
     [](Options&, const std::string&) { Engine::Marker::onlyWork = true; }},
    {"--slow", "SECONDS", "that each scene takes longer to load",
     [](Options& o, const std::string& v) { o.slow = Number(v, 0.f, 600.f); }},

    {"--hour", "H", "of the day, 0 to 24", [](Options& o, const std::string& v) { o.hour = Number(v, 0.f, 24.f); }},
    {"--speed", "N", "steps of the world for each picture",
     [](Options& o, const std::string& v) { o.speed = Number(v, 1, 10'000); }},

    {"--phone", nullptr, "do all that a phone does, answered by stand-ins",
     [](Options& o, const std::string&) { o.device.phone = o.device.android = true; }},
    {"--development", nullptr, "say more, ask less",
     [](Options& o, const std::string&) { o.device.development = true; }},
    {"--spoken", nullptr, "the family can be talked with in one's own words",
     [](Options&, const std::string&) { Family::FamilyReleaseFeatures::VoiceInputEnabled = true; }},
    {"--deaf", nullptr, "with --spoken: as a build that hears nobody, and says so",
     [](Options&, const std::string&) { Family::FamilyReleaseFeatures::VoiceInputBuilt = false; }},
    {"--hints", nullptr, "the family and Pibo suggest what to answer them",
     [](Options&, const std::string&) { Family::FamilyReleaseFeatures::ReplyHintsEnabled = true; }},
    {"--extra", "NAME", "hand this word over, as Android does: fleet_crash_checks, fleet_handling, fleet_benchmark",
     [](Options& o, const std::string& v) { o.device.extras.push_back(v); }},
    {"--version", "TEXT", "of the game as players read it; tours see its news only with this option",
     [](Options& o, const std::string& v) { o.device.appVersion = v; }},
    {"--installed", "N", "number of the installed version",
     [](Options& o, const std::string& v) { o.device.installedVersion = Number(v, 0, Most); }},
    {"--required", "N", "version in the store",
     [](Options& o, const std::string& v) { o.device.newestVersion = Number(v, 0, Most); }},
    {"--memory", "MB", "of the device",
     [](Options& o, const std::string& v) { o.device.memoryMb = Number(v, 0, Most); }},
    {"--graphics-memory", "MB", "of the device, if it has its own",
     [](Options& o, const std::string& v) { o.device.graphicsMb = Number(v, 0, Most); }},
    {"--cores", "N", "of the device", [](Options& o, const std::string& v) { o.device.cores = Number(v, 0, 1024); }},
    {"--gpu", "NAME", "such as \"Adreno (TM) 740\"", [](Options& o, const std::string& v) { o.device.gpu = v; }},
    {"--heat", "0..6", "3 is severe", [](Options& o, const std::string& v) { o.device.heat = Number(v, 0, 6); }},
    {"--store", "ok|silent|fails", "how it answers",
     [](Options& o, const std::string& v) { o.device.store = OneOf<Facts::Store>(v, {"ok", "silent", "fails"}); }},
    {"--ads", "ok|empty|fails|hangs|late", "how they come on a phone; tours and --frames have none without this option",
     [](Options& o, const std::string& v) {
         Engine::Platform::AdvertisingStandIn::late = v == "late";
         o.device.ads = OneOf<Facts::Ads>(v == "late" ? "ok" : v, {"ok", "empty", "fails", "hangs"});
     }},
    {"--consent", "none|needed|fails|silent", "to ads that know him: whether he is asked",
     [](Options& o, const std::string& v) {
         o.device.consent = OneOf<Facts::Consent>(v, {"none", "needed", "fails", "silent"});
     }},
};
}

Options ReadOptions(const std::vector<std::string>& words, const Facts& device)
{
    Options options;
    options.device = device;
    for (std::size_t i = 0; i < words.size(); i++) {
        const std::string& name = words[i];
        const auto option =
            std::find_if(std::begin(all), std::end(all), [&](const Option& o) { return name == o.name; });
        if (option == std::end(all)) throw BadOption("There is no option " + name + ".");
        if (option->value && i + 1 == words.size()) throw BadOption(name + " needs " + option->value + ".");
        try {
            option->set(options, option->value ? words[++i] : "");
        } catch (const BadOption& e) {
            throw BadOption(name + ": " + e.what() + ".");
        }
    }
    return options;
}

std::string OptionsHelp()
{
    std::string text = "./play starts the game. Options for developers:\n";
    for (const Option& option : all) {
        std::string line = std::string("  ") + option.name + (option.value ? std::string(" ") + option.value : "");
        line.resize(std::max<std::size_t>(line.size() + 2, 32), ' ');
        text += line + option.help + "\n";
    }
    return text;
}

}
