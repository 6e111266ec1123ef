/*
 * Starts a check that the track scene brings along, steps the world without waiting for real time
 * until it has finished, then reads the report from the data folder and prints it. That folder
 * must be set before the world is made, since the preferences take their path from it. A run
 * succeeds when its report has as many passing rows as cars were sent, and the exit status is 0
 * only if all runs did.
 */
#include "engine/audio/mixer.h"
#include "engine/core/job.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "engine/ui/screens.h"
#include "game/review/fleet_driving_validation.h"

#include <cstdio>
#include <filesystem>

using namespace Engine;
using KelboGame::Review::FleetDrivingReview;
using KelboGame::Review::FleetDrivingValidation;

namespace {

constexpr const char* Help =
    R"(Sends cars of the test track through its runs, as fast as the machine can, and prints the reports.
    fleet-check FOLDER crash|life|handling [CAR]...
FOLDER is where reports go. Without cars it takes the whole fleet. It ends with status 1 when a car has failed.
)";

constexpr double Step = 1 / 60.;

// Ties the word on the command line to the method that runs the check and to the file it leaves
// behind. The file name has to match what that method writes, or Run finds no rows and calls it
// failed.
struct Kind {
    const char *name, *report;
    void (FleetDrivingValidation::*run)(int, int);
};
constexpr Kind Kinds[] = {{"crash", "fleet-crashes.csv", &FleetDrivingValidation::RunCrashChecks},
                          {"life", "fleet-physics.csv", &FleetDrivingValidation::RunChecks},
                          {"handling", "fleet-handling.csv", &FleetDrivingValidation::RunHandling}};

/// A line for each column, since rows are long. False when the car has failed.
bool Print(const std::string& header, const std::string& row)
{
    bool passed = false;
    // Header and row are walked side by side, comma by comma, until either ends. Quotes have no
    // meaning here, so a comma inside a value would shift all that follow.
    for (std::size_t a = 0, b = 0; a <= header.size() && b <= row.size();) {
        // find gives npos for the last column; min turns that into the end of the text, and the
        // next start then lies beyond it and ends the loop.
        const std::size_t endOfName = std::min(header.find(',', a), header.size()),
                          end = std::min(row.find(',', b), row.size());
        const std::string name = header.substr(a, endOfName - a), value = row.substr(b, end - b);
        std::printf("%s%-24s %s\n", a ? "    " : "", name.c_str(), value.c_str());
        // Only the exact text "True" under "pass" counts. A report without that column never
        // passes.
        passed |= name == "pass" && value == "True";
        a = endOfName + 1, b = end + 1;
    }
    return passed;
}

// Both ends are included: a single car has first equal to last, and 4 to 6 needs three passing
// rows.
bool Run(World& world, const Kind& kind, int first, int last)
{
    // The call only sets the check going; the driving happens in the steps that follow, until
    // Testing is off.
    auto& track = *world.First<FleetDrivingReview>();
    (track.object.Get<FleetDrivingValidation>()->*kind.run)(first, last);
    while (track.Testing) world.Step(Step);
    // A report that can't be read becomes empty text, hence no passes and a failed run.
    const std::string text = Files::Read(Platform::Device::Of(world).dataFolder + "/" + kind.report).value_or("");
    std::string header;
    int passed = 0;
    // The first line that isn't empty is the header. A last line counts only if it ends with a
    // line break.
    for (std::size_t at = 0, end; (end = text.find('\n', at)) != text.npos; at = end + 1)
        if (header.empty()) header = text.substr(at, end - at);
        else passed += Print(header, text.substr(at, end - at));
    std::fflush(stdout);
    return passed == last - first + 1;
}

}

int main(int count, char** words)
{
    // The count is tested before words[2] is touched, so a short command line matches no kind and
    // gets the help.
    const auto kind =
        std::ranges::find_if(Kinds, [&](const Kind& k) { return count > 2 && k.name == std::string(words[2]); });
    if (kind == std::end(Kinds)) return std::fputs(Help, stderr), 1;
    std::filesystem::create_directories(words[1]);
    Platform::Device::given.dataFolder = std::filesystem::absolute(words[1]);
    Jobs::atOnce = true;

    World world(std::make_shared<SceneFiles>());
    world.Use<Preferences>(Platform::Device::given.dataFolder + "/preferences");
    Ui::Screens::Of(world).Resize({1280, 720});
    Audio::Mixer::Of(world);
    Render::Picture& picture = Render::Picture::Of(world);
    // Only a warning, as the checks can do without a picture.
    if (!picture.OpenHidden(1280, 720)) std::fputs("there is no display: nothing will be seen of any damage\n", stderr);
    picture.draws = false;
    const SceneTask track = world.scenes.Open("FleetReview");
    // At least 30 steps, half a second on the track's clock, even when the scene has opened
    // sooner.
    for (int i = 0; i < 30 || !track.Done(); i++) world.Step(Step);

    const std::vector<std::string>& cars = world.First<FleetDrivingReview>()->cars;
    bool passed = true;
    if (count == 3) passed = Run(world, *kind, 0, int(cars.size()) - 1);
    for (int i = 3; i < count; i++) {
        // An unknown name gives the size of the list as its number. Cars named before it have
        // already run by then.
        const auto number = int(std::ranges::find(cars, words[i]) - cars.begin());
        if (number == int(cars.size())) return std::fprintf(stderr, "the track has no %s\n", words[i]), 1;
        // &= still calls Run after a failure, so every car named gets its report.
        passed &= Run(world, *kind, number, number);
    }
    return !passed;
}
