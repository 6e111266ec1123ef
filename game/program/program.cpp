#include "game/program/program.h"

#include "engine/animation/figures.h"
#include "engine/audio/mixer.h"
#include "engine/core/job.h"
#include "engine/core/log.h"
#include "engine/data/dates.h"
#include "engine/data/nameless_file.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "engine/maths/random.h"
#include "engine/navigation/navigation.h"
#include "engine/net/network.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "engine/render/native_window.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "engine/ui/screens.h"
#include "game/program/screen_check.h"
#include "game/shell/boot/loading_views.h"

#include <ctime>
#include <filesystem>
#include <iostream>
#include <random>
#include <thread>
#include <unistd.h>

namespace KelboGame {

using namespace Engine;

namespace {

constexpr const char* firstScenes[] = {"Boot", "HouseRefinementV9"};    // the first that is there
constexpr double Step = 1 / 60.;
constexpr double LongestFrame = 0.25;    // seconds: after a stall, a call or a laptop's lid all goes on where it was
constexpr std::uint32_t SoundRate = 44100;
constexpr double DaySeconds = 86400, HouseholdDay = 45 * 60;    // seconds
constexpr float UsualHour = 12;
constexpr float UsualInches = 6;      // of a phone that doesn't tell
constexpr float BetweenStalls = 8;    // seconds, on average

/// Goes on in deep sleep.
double MachineSeconds()
{
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

/// Scenes from a device with a bad memory card.
struct SlowFiles final : SceneSource {
    explicit SlowFiles(float seconds) : seconds(seconds) {}

    std::string PathOf(const std::string& pathOrName) const override { return files.PathOf(pathOrName); }
    Build Read(const std::string& path, std::atomic<float>& progress) const override
    {
        constexpr int Steps = 100;
        for (int i = 0; i < Steps; i++) {
            std::this_thread::sleep_for(std::chrono::duration<float>(seconds / Steps));
            progress = float(i) / Steps;
        }
        return files.Read(path, progress);
    }

    const SceneFiles files;
    const float seconds;
};

std::shared_ptr<const SceneSource> Scenes(const Options& options)
{
    if (options.slow > 0) return std::make_shared<SlowFiles>(options.slow);
    return std::make_shared<SceneFiles>();
}

/// The game appears with a picture of the town, long before the renderer can draw.
void Appear(const Platform::Window& window)
{
    const auto& first = Shell::LoadingViews::first;
    if (!first) return;
    try {
        const Texture& picture = *first->picture.Wait();
        Render::ShowAtOnce(
            Render::NativeWindow(window.Native()), picture,
            Shell::LoadingViews::Crop(picture, window.Size(), first->view, Shell::LoadingViews::BlendSeconds));
    } catch (const BadData&) {    // the loading screen asks for it, too, and says so
    }
}

std::unique_ptr<Platform::Window> OpenWindow(const Options& options)
{
    if (options.scene.empty() && options.tour.empty())    // tours draw lots of their own
        Shell::LoadingViews::ReadFirst(int(std::random_device()() % Shell::LoadingViews::Count));
    if (!Render::DisplayAnswers()) {
        if (options.tour.empty()) throw IoError("There is no X11 display to play on. Wayland needs XWayland.");
        return nullptr;
    }
    auto window = std::make_unique<Platform::Window>("Kelbo Ji", options.size);
    Appear(*window);
    if (!options.device.phone && !Platform::Window::KnowsOpenGl(4, 1))    // the renderer would break off the program
        throw IoError("The graphics driver is too old: the game needs OpenGL 4.1.");
    return window;
}

}

Program::Program(const Options& options)
    : options(options),
      listening(*this),
      saves(options),
      window(OpenWindow(options)),
      world(Scenes(options)),
      stalls(options.seed.value_or(1)),
      hour(options, world.clock)
{
    if (!options.fixed) world.clock.ReadReal(MachineSeconds);
    Jobs::atOnce = options.fixed;
    if (options.fixed) Text::SetLanguage("en");    // or amounts have the machine's separators
    if (options.seed || options.tour.empty()) Dice = Random(options.seed.value_or(std::random_device()()));

    world.Use<Preferences>(saves.folder + "/preferences");
    if (auto& device = Platform::Device::given; window && device.phone && device.gpu.empty())
        device.gpu = Platform::Window::Graphics();    // phones are judged by it
    Platform::Device::Of(world);
    world.Use<Input>();
    Ui::Screens::Of(world);
    Physics::Space::Of(world);
    Navigation::Map::Of(world);
    Animation::Figures::Of(world);
    OpenSound();
    Render::RenderProfile profile;
    profile.packed = Platform::Device::Of(world).phone;
    Render::Picture::Of(world).SetProfile(profile);
    if (window)
        Render::Picture::Of(world).Open(Render::NativeWindow(window->Native()), int(options.size.x),
                                        int(options.size.y));
    if (window && (options.device.phone || options.device.development)) phone.emplace(world, *window);
    if (window && !options.device.phone && options.tour.empty())
        Platform::Device::Of(world).browser = Platform::Window::Browse;
    Fit();
    ads.emplace(world);

    if (!options.tour.empty()) {
        if (Platform::Device::Of(world).advertising) Net::Network::pretended = Net::Network::Reachability::Local;
        const auto text = Files::Read(options.tour);
        if (!text) throw IoError("There is no tour " + options.tour + ".");
        tour = std::make_unique<Tour>(world, *text, options.tour);
        if (window) window->deaf = true;
    }
    if (!options.trace.empty() && !(trace = std::ofstream(options.trace)))
        throw IoError("Nothing can be written to " + options.trace + ".");
    OpenScene();
}

Program::Listening::Listening(Program& program)
{
    Log::development = program.options.device.development;
    Log::sink = [&errors = program.errors](Log::Level level, const std::string& line) {
        std::cerr << line << std::endl;    // at once, so that nothing is lost in a crash
        errors += level == Log::Level::Error;
    };
}

Program::Listening::~Listening() { Log::sink = nullptr; }

/// The device's clock begins at the wanted hour. In fast motion its days are as short as the household's own.
/// Fixed steps have a fixed day, too: the family talks of its season, weekday and festivals.
Program::Hour::Hour(const Options& options, const Clocks& clock)
{
    if (!options.hour && options.tour.empty() && !options.fixed) return;    // tours are the same at any time
    static const Clocks* running;
    static std::int64_t start;
    static double pace;
    running = &clock;
    pace = options.speed > 1 ? DaySeconds / HouseholdDay : 1;
    start = Dates::AtHour(options.fixed ? Dates::TestDay : Dates::Utc(), options.hour.value_or(UsualHour));
    Dates::machine = [] {    // where frames are its only time, `Real` goes on in the background too
        const double passed = running->ReadsMachine() ? running->Unscaled() : running->Real();
        return start + std::int64_t(passed * pace * double(Dates::Second));
    };
}

Program::Hour::~Hour() { Dates::machine = nullptr; }

Program::Saves::Saves(const Options& options) : folder(options.device.dataFolder)
{
    if (!options.data.empty()) folder = std::filesystem::absolute(options.data);
    else if (!options.tour.empty()) {
        folder = std::filesystem::temp_directory_path() / ("kelbo-ji-" + std::to_string(getpid()));
        passing = true;
    }
    std::error_code later;    // on a full disk he plays all the same, and each save tries again
    std::filesystem::create_directories(folder, later);
    claim.emplace(folder);
    Platform::Device::given = options.device;
    Platform::Device::given.dataFolder = folder;
    NamelessFile::folder = options.device.cacheFolder;
}

Program::Saves::~Saves()
{
    std::error_code ignored;    // what is left in a temporary folder harms nobody
    if (passing) std::filesystem::remove_all(folder, ignored);
}

void Program::OpenScene()
{
    if (!options.scene.empty()) {
        if (!world.scenes.CanOpen(options.scene)) throw BadOption("There is no scene " + options.scene + ".");
        world.scenes.Open(options.scene);
        return;
    }
    for (const char* scene : firstScenes)
        if (world.scenes.CanOpen(scene)) {
            world.scenes.Open(scene);
            return;
        }
}

void Program::Fit()
{
    const Vec2 size = window ? window->Size() : options.size;
    const auto& device = Platform::Device::Of(world);
    const float inches = device.inches > 0 ? device.inches : UsualInches;
    Ui::Screens::Of(world).millimetre = device.phone ? Length(size) / (inches * 25.4f) : 0;
    const float notch = phone ? phone->Notch(options.notch) : options.notch;
    Ui::Screens::Of(world).Resize(size, {{std::max(notch, 0.f), 0}, {size.x + std::min(notch, 0.f), size.y}});
    if (auto& picture = Render::Picture::Of(world); picture.Size() != size) picture.Resize(int(size.x), int(size.y));
}

/// A tour that is faster than the clock can be recorded, but not played.
void Program::OpenSound()
{
    Audio::Mixer& mixer = Audio::Mixer::Of(world);
    if (!options.sound.empty())
        mixer.Record(SoundRate, [this](std::span<const std::int16_t> stereo) {
            sound.insert(sound.end(), stereo.begin(), stereo.end());
        });
    else if (!options.fixed && !mixer.Open()) Log::Message("There is no sound device.");
}

void Program::SaveSound() const
{
    const std::uint32_t size = std::uint32_t(sound.size() * sizeof sound[0]);
    const std::uint32_t head[] = {
        0x46464952, size + 36,     0x45564157, 0x20746d66, 16,  0x00020001,
        SoundRate,  SoundRate * 4, 0x00100004, 0x61746164, size};    // RIFF, WAVE, two channels of 16 bits
    std::string file(reinterpret_cast<const char*>(head), sizeof head);
    file.append(reinterpret_cast<const char*>(sound.data()), size);
    Files::Replace(options.sound, file);
}

int Program::Run()
{
    try {
        for (double last = MachineSeconds(), due = last; !Over();) {
            if (window) window->Listen(world);
            if (phone) phone->Listen(MachineSeconds());
            if (world.InBackground()) {
                last = due = MachineSeconds();
                continue;
            }
            Fit();
            ads->Draw();
            if (tour) tour->Play();
            const double now = MachineSeconds();
            Turn(options.fixed ? FixedStep() : std::min(now - std::exchange(last, now), LongestFrame));
            if (!options.fixed) Wait(due);
        }
    } catch (const Tour::Failed& failed) {
        std::cerr << failed.what() << std::endl;
        if (window) SavePicture(options.shots + "/failed.png");
        return 1;
    }
    world.Quit();
    if (!options.sound.empty()) SaveSound();
    if (frames) std::cout << times.Table() << times.Worst();
    if (tour && errors) std::cerr << options.tour << ": " << errors << " errors in the log\n";
    return tour && errors ? 1 : 0;
}

bool Program::Over() const
{
    return (window && window->Closed()) || (tour && tour->Over()) || (options.frames && frames >= options.frames);
}

double Program::FixedStep()
{
    const bool stall = options.stall > 0 && stalls.Between(0, float(options.rate) * BetweenStalls) < 1;
    if (!stall) return 1. / options.rate;
    if (tour) tour->Wait(options.stall);
    return options.stall;
}

void Program::Turn(double seconds)
{
    const bool counts = options.frames && (options.load || !world.scenes.Busy());
    times.Begin();
    bool& draws = Render::Picture::Of(world).draws;
    draws = false;
    for (int i = 1; i < options.speed; i++) world.Step(Step);
    draws = !options.fixed || options.draw;
    world.Step(options.speed > 1 ? Step : seconds);
    if (counts) frames++, times.Add();
    if (trace.is_open()) Trace();
    if (tour)
        if (const auto shot = tour->TakeShot()) {
            SavePicture(options.shots + "/" + shot->file, shot->from);
            if (options.judge)
                for (const std::string& fault : ScreenCheck(world).Faults())
                    std::cout << shot->file << ": " << fault << std::endl;
        }
}

void Program::Trace()
{
    const Render::Camera* eye = Render::Camera::Main(world);
    const Vec3 at = eye ? eye->object.Position() : Vec3{};
    trace << world.clock.Frame() << std::hexfloat << ' ' << at.x << ' ' << at.y << ' ' << at.z << ' '
          << Random(Dice).Between(0, 1) << '\n';
}

/// Until the next picture is due. Who is late doesn't hurry afterwards.
void Program::Wait(double& due) const
{
    const int rate = world.clock.targetRate;
    if (rate <= 0) return;
    due = std::max(due + 1. / rate, MachineSeconds() - 1. / rate);
    const double left = due - MachineSeconds();
    if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
}

void Program::SavePicture(const std::string& file, std::optional<Place> from)
{
    Render::Picture& picture = Render::Picture::Of(world);
    Render::Camera* camera = from ? Render::Camera::Main(world) : nullptr;
    const Place stood = camera ? camera->object.WorldPlace() : Place{};
    if (camera) camera->object.SetPlace(*from);
    const std::vector<std::uint8_t> pixels = picture.Read();
    if (camera) camera->object.SetPlace(stood);
    if (pixels.empty()) throw Tour::Failed(file + ": nothing is drawn without a display");
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    Render::SavePicture(file, int(picture.Size().x), int(picture.Size().y), pixels);
}

}
