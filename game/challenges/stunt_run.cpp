#include "game/challenges/stunt_run.h"

#include "game/challenges/balls/sports_feedback.h"

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr float Middle = 0.7f;                 // metres from the ground to the middle of a car
constexpr float Jump = 45;                     // metres in one frame: somebody has moved it
constexpr float Bobs = 0.12f, BobSpeed = 2;    // metres; radians a second
constexpr float Larger = 3;                    // than the coin in a hand: one sees it across the yard
constexpr float Spins = 100;                   // degrees a second

/// Squared, from the nearest point of a car's way.
float Missed(Vec3 from, Vec3 to, Vec3 point)
{
    const Vec3 way = to - from;
    const float length = Dot(way, way), share = length > 0.001f ? Hold01(Dot(point - from, way) / length) : 0;
    const Vec3 off = from + way * share - point;
    return Dot(off, off);
}

}

StuntRun::StuntRun(Round& round) : round(round), before(round.car->object.Position())
{
    round.phase = "Stunt run";
    World& world = round.root.world;
    const Object& coin = world.scenes.Template(round.spot.coinPrefab);
    for (const Vec3 at : round.spot.coins) {
        Object& pickup = world.Copy(coin, {at, {}}, &round.root);
        pickup.SetLocalScale(One * Larger);
        pickups.push_back({at, pickup});
    }
}

void StuntRun::Tick(float seconds)
{
    if (!round.car || !round.car->driver) {
        round.abandoned = true;
        return;
    }
    const auto now = float(round.car->Clock().Now());
    for (std::size_t i = 0; i < pickups.size(); i++) {
        if (!pickups[i].coin) continue;
        const float height = Bobs * std::sin(BobSpeed * now + float(i));
        pickups[i].coin->SetPlace(
            {pickups[i].at + Up * height, Turn(Spins * seconds, Up) * pickups[i].coin->Rotation()});
    }
    const Vec3 to = round.car->object.Position() + Up * Middle;
    Collect(std::exchange(before, to), to);

    const float left = std::max(Lasts - round.elapsed, 0.f);
    const std::string count = std::to_string(collected);
    round.message =
        count + " / " + std::to_string(pickups.size()) + " COINS     " + std::to_string(int(std::ceil(left))) + "s";
    if (collected == pickups.size() || left <= 0 || round.car->FuelEmpty())
        round.result = {count + " coins collected", std::int32_t(collected) * round.spot.reward};
}

void StuntRun::Collect(Vec3 from, Vec3 to)
{
    if (Distance(from, to) >= Jump) return;
    for (Pickup& pickup : pickups) {
        if (!pickup.coin || Missed(from, to, pickup.at) >= Reach * Reach) continue;
        Destroy(pickup.coin);
        pickup.coin = {};
        collected++;
        round.feedback->Score(pickup.at);
    }
}

}
