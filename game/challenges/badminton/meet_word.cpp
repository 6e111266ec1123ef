/*
 * Adds a word for test tours that runs for the player in a match, by feeding the keys A and D. Its
 * test returns a reason to wait while the shuttle is on its way, and nothing once it is about to
 * arrive.
 */
#include "engine/input/input.h"
#include "game/base/tour_word.h"
#include "game/challenges/badminton/badminton_court.h"

namespace KelboGame::Challenges {

namespace {

constexpr float NearEnough = 0.1f, ForTheRacket = 0.22f;    // of the way aside; seconds

const TourWord meet("meet", "shuttle: runs to where it comes, until he should hit it", 1,
                    [](Engine::World& world, const TourWord::Words&) {
                        const BadmintonCourt* played = nullptr;
                        for (const BadmintonCourt* court : world.All<BadmintonCourt>())
                            if (court->Match()) played = court;
                        if (!played) throw std::runtime_error("nobody plays");
                        // Holds a Ref, because the court can be gone by the time the test is asked
                        // again.
                        return TourWord::Test([&world, court = Engine::Ref(*played)]() -> std::optional<std::string> {
                            if (!court || !court->Match()) throw std::runtime_error("the match is over");
                            const auto [aim, in] = court->Arrives();
                            const bool comes = court->Incoming() && in > ForTheRacket;
                            // Stays 0 while nothing comes or the shuttle is almost there, which
                            // lets go of both keys below.
                            const float way = comes ? aim - court->aim : 0;
                            auto& input = world.Use<Engine::Input>();
                            // Both keys are fed each time, so the one pressed before is released.
                            // With 0.5 to reach and an aim of 0.2, way is 0.3 and D is held;
                            // within 0.1 neither is.
                            input.Feed(Engine::Key::A, way < -NearEnough);
                            input.Feed(Engine::Key::D, way > NearEnough);
                            if (!court->Incoming() || comes) return "the shuttle isn't there yet";
                            return {};
                        });
                    });

}

}
