#include "game/challenges/stunt_run.h"

#include "engine/render/model.h"
#include "game/challenges/balls/sports_feedback.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr float Middle = 0.7f;                  // metres from the ground to the middle of a car
constexpr float Jump = 45;                      // metres in one frame: somebody has moved it
constexpr float Bobs = 0.12f, BobSpeed = 2;     // metres; radians a second
constexpr float Larger = 3;                     // than the coin in a hand: one sees it across the yard
constexpr float Spins = 100;                    // degrees a second
constexpr Colour Glow{0.3f, 0.19f, 0.02f};      // one finds them at night
constexpr float Leaves = 0.5f, Rises = 2.2f;    // seconds, metres: a taken one flies up where its driver sees it
constexpr float Whirls = 9;                     // times as fast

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
        pickup.Get<Render::Model>()->values.Set("_EmissionColor", Glow);
        pickups.push_back({at, pickup});
    }
}

void StuntRun::Tick(float)
{
    if (!round.car || !round.car->driver) {
        round.abandoned = true;
        return;
    }
    const Vec3 to = round.car->object.Position() + Up * Middle;
    Collect(std::exchange(before, to), to);

    const float left = std::max(Lasts - round.elapsed, 0.f);
    const std::string count = std::to_string(collected);
    round.message =
        count + " / " + std::to_string(pickups.size()) + " COINS     " + std::to_string(int(std::ceil(left))) + "s";
    if (collected == pickups.size() || left <= 0 || round.car->FuelEmpty())
        round.result = {count + (collected == 1 ? " coin collected" : " coins collected"),
                        std::int32_t(collected) * round.spot.reward};
}

void StuntRun::Collect(Vec3 from, Vec3 to)
{
    if (Distance(from, to) >= Jump) return;
    for (Pickup& pickup : pickups) {
        if (pickup.taken || Missed(from, to, pickup.at) >= Reach * Reach) continue;
        pickup.taken = true;
        collected++;
        round.feedback->Score(pickup.at);
    }
}

void StuntRun::After(float seconds)
{
    const auto now = float(round.root.world.clock.Now());
    for (std::size_t i = 0; i < pickups.size(); i++) {
        Pickup& pickup = pickups[i];
        if (!pickup.coin) continue;
        if (pickup.taken) pickup.gone += seconds / Leaves;
        if (pickup.gone > 1) {
            Destroy(pickup.coin);
            continue;
        }
        const float height = pickup.taken ? Rises * pickup.gone : Bobs * std::sin(BobSpeed * now + float(i));
        pickup.coin->SetLocalScale(One * (Larger * (1 - pickup.gone * pickup.gone)));
        const Quat turn = Turn((pickup.taken ? Whirls : 1) * Spins * seconds, Up);
        pickup.coin->SetPlace({pickup.at + Up * height, turn * pickup.coin->Rotation()});
    }
}

}
