#include "engine/core/component.h"
#include "engine/data/scene_file.h"
#include "engine/platform/recogniser.h"
#include "game/base/tour_word.h"

#include <deque>

namespace KelboGame::Family {

using namespace Engine;
using Platform::Recogniser;

namespace {

struct Utterance {
    double seconds = 0;
    TourWord::Words words;
    int error = 0;    // in place of words
};

}

/// What a phone hears while a tour speaks: nothing, until a sentence is its turn.
class TourEars final : public Component {
public:
    std::deque<Utterance> waiting;

    static TourEars& Of(World& world);
    void Begin(Recogniser::Events to)
    {
        finished = false;
        speech = Start(Speak(std::move(to)));
    }
    void Finish() { finished = true; }
    void End() { speech.Stop(); }

private:
    Sequence Speak(Recogniser::Events to);

    Flow speech;
    bool finished = false;    // nobody waits for more words
};

namespace {

constexpr double GetsReady = 0.2, Understands = 0.3;    // seconds
constexpr float Voice = 8;                              // decibels

class TourRecogniser final : public Recogniser {
public:
    TourRecogniser(TourEars& ears, Events events) : ears(ears), events(std::move(events)) {}
    ~TourRecogniser() override
    {
        if (ears) ears->End();
    }
    bool Start() override
    {
        if (ears) ears->Begin(events);
        return bool(ears);
    }
    void Finish() override
    {
        if (ears) ears->Finish();
    }

private:
    const Ref<TourEars> ears;
    const Events events;
};

const TourWord hear("hear",
                    "SECONDS TEXT, or error NUMBER: he says it as soon as the game listens, or its recogniser fails so",
                    2, [](World& world, const TourWord::Words& words) {
                        Utterance said;
                        if (words[0] == "error") said.error = int(TourWord::Number(words[1]));
                        else said = {TourWord::Number(words[0]), {words.begin() + 1, words.end()}};
                        TourEars::Of(world).waiting.push_back(std::move(said));
                        return TourWord::Test();
                    });

}

COMPONENT(TourEars)

TourEars& TourEars::Of(World& world)
{
    if (auto* there = world.First<TourEars>()) return *there;
    Object& home = world.Create("Ears of a tour");
    world.scenes.Keep(home);
    auto& ears = home.Add<TourEars>();
    Recogniser::pretended = [ears = Ref(ears)](Recogniser::Kind,
                                               Recogniser::Events events) -> std::unique_ptr<Recogniser> {
        if (!ears) return nullptr;
        return std::make_unique<TourRecogniser>(*ears, std::move(events));
    };
    return ears;
}

Sequence TourEars::Speak(Recogniser::Events to)
{
    co_await Seconds(GetsReady);
    to.ready();
    co_await Until([this] { return !waiting.empty(); });
    const Utterance said = std::move(waiting.front());
    waiting.pop_front();
    if (said.error) {
        to.failed(said.error);
        co_return;
    }
    to.began();
    for (std::size_t i = 1; i <= said.words.size(); i++) {
        co_await Seconds(said.seconds / double(said.words.size()));
        to.heard(Voice);
        to.growing(TourWord::Joined(std::span(said.words).first(i)));
    }
    co_await Until([this] { return finished; });
    co_await Seconds(Understands);
    to.complete(TourWord::Joined(said.words));
}

}
