#include "engine/core/at_start.h"
#include "engine/core/component.h"
#include "engine/core/job.h"
#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/core/world.h"

#include <algorithm>
#include <chrono>

/// How scenes come and go.
namespace Engine {

namespace {

// Objects a frame: 32 take a quarter of a millisecond on a desktop, and a phone has a fifth of its speed.
constexpr std::size_t UsualShare = 32, GentleShare = 8, QuickShare = 256;
// Some bring files that must be read, or shapes to be worked out: after one of those the others wait for the next frame.
constexpr std::chrono::microseconds UsualTime{1500};

/// One drives as far in a long frame as in several usual ones, and the town must be there. All this takes at most a tenth
/// of any frame, so long ones don't make each other longer.
float Frames(const Clocks& clock) { return std::max(clock.Delta() * 60, 1.f); }

}

SceneTask Scenes::Open(const std::string& name) { return Begin(name, false); }
SceneTask Scenes::OpenBeside(const std::string& name) { return Begin(name, true); }
SceneTask Scenes::Close(Scene& scene) { return closings.emplace_back(scene, SceneTask()).task; }

SceneTask Scenes::Begin(const std::string& name, bool beside)
{
    const std::string path = source ? source->PathOf(name) : "";
    const SceneTask task;
    auto read = [source = source, state = task.state, path, name] {
        if (path.empty()) throw std::runtime_error("there is no scene \"" + name + "\"");
        return source->Read(path, state->read);
    };
    openings.push_back({path, beside, task, std::async(std::launch::async, std::move(read))});
    return task;
}

bool Scenes::Busy() const
{
    return std::any_of(openings.begin(), openings.end(), [](const Opening& opening) { return !opening.beside; });
}

std::size_t Scenes::Share() const
{
    if (hurried && !slowed) return QuickShare;    // nobody drives behind a loading screen
    return std::size_t(float(slowed ? GentleShare : UsualShare) * Frames(world.clock));
}

void Scenes::Advance()
{
    if (openings.empty() && closings.empty()) return;
    const Marker timing("Scenes");
    const auto each = [this](auto& list) {    // hooks may add to it
        for (auto next = list.begin(); next != list.end();)
            if (Advance(*next)) next->task.state->done = true, next = list.erase(next);
            else ++next;
    };
    each(closings);
    each(openings);
}

bool Scenes::Advance(Closing& closing)
{
    if (closing.scene && !closing.begun) {
        const auto staying = std::ssize(open) - std::count_if(closings.begin(), closings.end(),
                                                              [](const Closing& other) { return other.begun; });
        closing.begun = staying > 1;
        if (!closing.begun) closing.task.state->error = "the last scene stays";
    }
    if (!closing.scene || !closing.begun) return true;
    Scene& scene = *closing.scene;
    if (scene.Roots().empty()) return End(scene), true;
    for (std::size_t left = Share(); left > 0 && !scene.Roots().empty(); left--) {    // they say goodbye in this frame
        Object* last = scene.Roots().back().get();
        while (!last->Children().empty()) last = last->Children().back().get();
        Destroy(*last);
    }
    return false;
}

bool Scenes::Advance(Opening& opening)
{
    // Without the machine's clock equal runs must stay equal, so the data may not come a frame sooner or later.
    const auto patience = world.clock.ReadsMachine() ? std::chrono::seconds(0) : std::chrono::hours(1);
    if (opening.data.valid() && opening.data.wait_for(patience) != std::future_status::ready) return false;
    SceneTask::State& task = *opening.task.state;
    if (task.abandoned || (opening.build && !opening.scene)) {
        task.error = opening.path + " went before it was there";
        if (opening.scene) Close(*opening.scene);
        return true;
    }
    try {
        if (opening.data.valid()) opening.build = opening.data.get(), MakeRoom(opening);
        if (!Bring(opening, opening.beside || hurried ? Share() : SIZE_MAX)) return false;
        task.scene = opening.scene;
        Log::Guarded("A listener to Opened broke", [&] { Opened(*opening.scene); });
        if (std::exchange(first, false)) AtStart::Run(AtStart::AfterScene, world);
    } catch (const std::exception& e) {
        Log::Error(task.error = e.what());
        if (opening.scene) Clear(*opening.scene, opening.beside);
    }
    return true;
}

/// Whoever comes alone sends away the others, those too that were still coming.
void Scenes::MakeRoom(Opening& opening)
{
    if (first) AtStart::Run(AtStart::BeforeScene, world);
    const std::size_t old = opening.beside ? 0 : open.size();
    opening.scene = Add(opening.path);
    for (std::size_t i = 0; i < old; i++) End(*open.front());
    for (auto earlier = openings.begin(); !opening.beside && &*earlier != &opening; ++earlier) earlier->task.Abandon();
}

/// First all objects, then every Created, then every Enabled. Behind a loading screen, which hurries, a scene that comes
/// alone is made over several frames, too; it comes to life in one, since nobody in it could do without the others.
bool Scenes::Bring(Opening& opening, std::size_t most)
{
    using Watch = std::chrono::steady_clock;
    const bool runs = opening.beside && world.clock.ReadsMachine();
    const auto time = std::chrono::duration_cast<Watch::duration>(UsualTime * Frames(world.clock));
    const auto end = runs && !hurried ? Watch::now() + time : Watch::time_point::max();
    if (!opening.scene->open) {
        bool made = false;
        for (std::size_t left = most; !made && left > 0 && Watch::now() < end; left--)
            made = opening.build(*opening.scene, 1);
        if (!made) return false;
        Jobs::Run([spent = std::exchange(opening.build, [](Scene&, std::size_t) { return true; })] {});    // frees it
        opening.arrived = opening.scene->Enter();
        if (runs) return false;    // workers have a frame's time for its files
    }
    if (!opening.beside) most = SIZE_MAX;
    const std::size_t count = opening.arrived.size();
    for (; most > 0 && opening.greeted < count * 2 && Watch::now() < end; most--, opening.greeted++)
        if (Component* component = opening.arrived[opening.greeted % count].Get())
            opening.greeted < count ? world.Meet(*component) : component->Settle();
    return opening.greeted == count * 2;
}

/// What has failed leaves nothing behind.
void Scenes::Clear(Scene& scene, bool beside)
{
    if (beside) return End(scene);
    scene.Empty();
    scene.open = true;    // the others are gone, and new objects need a home
}

}
