#include "tests/vehicles/driven.h"

using namespace Engine;

/// What each car must do on a road.
struct OnRoads : EachCar {};
INSTANTIATE_TEST_SUITE_P(Cars, OnRoads, testing::ValuesIn(Cars), CarName);

TEST_P(OnRoads, StandsOnItsWheelsThenGoesAndStops)
{
    Driven car(id);
    car.Go({}, 2.f);
    Within("origin above the road, m", car.At().y, -0.01f, 0.01f);
    float to100 = 0;
    const double start = car.clock.Now();
    while (car.clock.Now() < start + 60) {
        car.Go({0, 1});
        if (to100 == 0 && car.Kph() >= 100) to100 = float(car.clock.Now() - start);
    }
    if (!quad) Within("0 to 100 km/h, s", to100, 3, 15);
    Within("top speed", car.Kph() / car.profile.topSpeedKph, 0.94f, 1);

    Driven stop(id);
    stop.At(fast);
    const Vec3 from = stop.At();
    Worst most;
    while (stop.Speed() > 0.5f) stop.Go({0, -1}), most.See(stop);
    Within("braking, m", Distance(from, stop.At()), 20, 52);
    Within("  nose dives, degrees", most.pitch, 0, 5);
    stop.Go({0, -1}, 20.f);
    Within("fastest backwards, km/h", -stop.Kph(), 10, 22);
}

TEST_P(OnRoads, HoldsInBends)
{
    Driven tap(id);
    tap.At(50);
    const float x = tap.At().x;
    for (int i = 0; i < 50; i++) tap.Go({i < 5 ? 1.f : 0.f, tap.Hold(50)});
    Within("a tap of 0.1 s at 50 km/h: aside after 1 s, m", tap.At().x - x, 0.3f, 0.75f);

    for (const float kph : {60.f, fast}) {
        Driven car(id);
        car.At(kph);
        Worst most;
        for (int i = 0; i < 300; i++) car.Go({1, car.Hold(kph)}), most.See(car);
        Within("full lock: pull, g", car.Pull(), 0.45f, 1.4f);
        Within("  largest slide, degrees", most.slide, 0, 15);
        Within("  leans, degrees", most.lean, 0, 8);
    }
    for (const float pedal : {-1.f, 0.f}) {
        Driven car(id);
        car.At(fast);
        for (int i = 0; i < 40; i++) car.Go({1, car.Hold(fast)});
        Worst most;
        for (int i = 0; i < 100 && car.Kph() > 15; i++) car.Go({1, pedal}), most.See(car);
        Within("brake or no throttle in a bend: largest slide, degrees", most.slide, 0, 20);
    }
    Driven slalom(id);
    slalom.At(fast);
    Worst most;
    for (const float leg : {-0.5f, 1.f, -1.f, 0.5f})
        for (float t = 0; t < std::fabs(leg); t += Driven::Step) slalom.Go({std::copysign(1.f, leg), slalom.Hold(fast)}), most.See(slalom);
    for (int i = 0; i < 75; i++) slalom.Go({0, slalom.Hold(fast)}), most.See(slalom);
    Within("slalom by buttons: largest slide, degrees", most.slide, 0, 15);
    Within("  afterwards", std::fabs(slalom.Slide()), 0, 2);
}

TEST_P(OnRoads, LetsItsTailOutByTheHandbrakeAndCatchesIt)
{
    for (const float pull : {0.3f, 0.7f}) {
        Driven car(id);
        car.At(60);
        Worst most;
        car.Go({1, 0}, 0.3f);
        car.Go({1, 0}, pull, true);
        float straight = 0;
        for (int i = 0; i < 200; i++) {
            const float tail = car.Tail();
            car.Go({std::fabs(tail) < 5 ? 0 : std::copysign(1.f, tail), 0.5f}), most.See(car);
            if (std::fabs(car.Tail()) > 4) straight = float(i + 1) * Driven::Step;
        }
        Within("slide, degrees", most.slide, pull < 0.5f ? 8 : 15, pull < 0.5f ? 45 : 100);
        Within("  straight again, s", straight, 0, 3);
    }
    Driven locked(id);
    locked.At(60);
    locked.Go({}, 0.5f, true);
    Within("the rear wheels lock", -locked.car.wheels[2]->Ground().slip, 0.95f, 1);
}

/// Whatever two thumbs may press, without the handbrake, forwards and backwards.
TEST_P(OnRoads, NeverSpinsUnderWildThumbs)
{
    for (const bool reverses : {false, true})
        for (const char* ground : {"Asphalt", "Grass"}) {
            Random random(3);
            float most = 0;
            for (int run = 0; run < 12; run++) {
                Driven car(id, ground);
                const bool held = reverses && run % 2;    // the pedal, from rest on
                if (held) car.Go({}, 1.f);
                else if (reverses) car.Go({0, -1}, 3.f);
                else car.At(random.Between(20, quad ? 80 : 110));
                const float frame = run % 2 ? 1 / 30.f : 1 / 60.f;
                for (float t = 0; t < 12;) {
                    const float pedal = held ? 1 : std::round(random.Between(-1, 1.6f));
                    car.thumbs.TouchMove = {Hold(std::round(random.Between(-1.4f, 1.4f)), -1, 1), Hold(reverses ? -pedal : pedal, -1, 1)};
                    for (const float end = t + random.Between(0.1f, 1.2f); t < end; t += frame) {
                        car.World::Step(frame);
                        const float slide = std::fabs(car.Slide());
                        if (Length(car.body.Velocity()) * 3.6f > (reverses ? 8 : 15)) most = std::max(most, car.Speed() < 0 ? 180 - slide : slide);
                    }
                }
            }
            Within(std::string(ground) + (reverses ? " backwards" : ""), most, 0, 45);
        }
}

/// As on the ramp of the house's garage.
class OnARamp : public testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(Vehicles, OnARamp, testing::ValuesIn(Cars), CarName);
INSTANTIATE_TEST_SUITE_P(Motorcycles, OnARamp, testing::ValuesIn(Motorcycles), CarName);

TEST_P(OnARamp, StaysWithoutAPedalAndDrivesOffSmoothly)
{
    for (const float yaw : {0.f, 180.f, 60.f})
        for (const float throttle : {1.f, 0.4f, 0.1f, -1.f}) {
            SCOPED_TRACE(std::to_string(int(yaw)) + " degrees, throttle " + std::to_string(throttle));
            Driven car(GetParam(), "Asphalt", Turn(-12.65f, Right), yaw);
            car.Go({}, 1.f);
            const Vec3 from = car.At();
            car.Go({}, throttle == 1 ? 60.f : 2.f);
            Within("rolled, m", Distance(car.At(), from), 0, 0.05f);

            float back = 0, hardest = 0, before = car.Speed();
            for (float t = 0; t < 2; t += Driven::Step) {
                car.Go({0, throttle});
                back = std::max(back, -car.Speed() * throttle);
                hardest = std::max(hardest, std::fabs(car.Speed() - std::exchange(before, car.Speed())) / Driven::Step);
            }
            Within("rolls the other way, m/s", back, 0, 0.1f);
            Within("most that pushes him, m/s²", hardest, 0, 17);
            EXPECT_GT(std::fabs(car.Kph()), std::fabs(throttle) == 1 ? 1.5f : -1);
        }
}
