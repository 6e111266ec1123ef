#pragma once

#include "game/festival/yard/purchased_firework_world.h"

#include <map>
#include <optional>

namespace KelboGame::Family {
class FamilyLife;
class FamilyNpc;
struct FamilyVoiceLine;
}

namespace KelboGame::Festival {

class RadodoGathering;

/// What the family says at the fireworks: a word of welcome, something about a burst, warnings. Nobody interrupts
/// anybody.
class GatheringVoices {
public:
    GatheringVoices(const RadodoGathering& gathering, Family::FamilyLife& family) : gathering(gathering), family(family)
    {}

    void GreetSoon() { greets = true; }
    void Tick(bool mayGreet);                                         // while somebody is invited
    void React(const std::string& product, Engine::Vec3 position);    // those who are cheer, too
    void Forget() { burst.reset(); }
    void Warn(PurchasedFireworkWorld::Unit& unit);    // once for each

private:
    struct Spectacle {    // to be talked about
        std::string product;
        Engine::Vec3 position;
        double deadline = 0, nextTry = 0;
    };
    bool Quiet() const;
    bool SpeakTake(Family::FamilyNpc& member, const std::string& lineId);
    void Greet();
    void TryReaction();
    const Family::FamilyVoiceLine* ChooseReaction(const Family::FamilyNpc& member, std::string_view prefix) const;
    double Now() const;

    const RadodoGathering& gathering;
    Family::FamilyLife& family;

    bool greets = false;
    std::optional<Spectacle> burst;
    double nextGreeting = 0, nextWarning = 0, nextReaction = 0;
    int speakerCursor = 0;
    std::map<std::string, double> lastSpoken;    // line: when
};

}
