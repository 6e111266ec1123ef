#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "engine/ui/box.h"
#include "game/character/orbit_camera.h"
#include "game/program/tour.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/bike_ride.h"

#include <cmath>

namespace KelboGame {

using namespace Engine;

namespace {

constexpr float Wheelbase = 2.6f;                         // metres
constexpr float Creeps = 0.5f;                            // m/s
constexpr float LookAhead = 3.5f, LookSeconds = 0.45f;    // metres along the line, and for each m/s
constexpr float Passed = 3, Braking = 2.5f;               // metres from the goal; m/s²
constexpr float Slow = 0.5f, Fast = 4;                    // km/h below and above what is wanted
constexpr float Fine = 0.04f;                             // share of the wheel's way that is worth a button
constexpr double Stuck = 90;                              // seconds, most of them behind others
constexpr float Sight = 40, Gap = 4.5f;                   // metres, from his middle to whoever drives ahead
constexpr double Patience = 8, Backs = 2;                 // seconds before somebody who crosses, and to let him by

Physics::Hit NextAhead(const Vehicles::CityVehicle& car)
{
    const Object& own = car.object;
    const auto drives = [&](const Physics::Collider& c) {
        return !c.object.IsUnder(own) && c.object.Above<Vehicles::CityVehicle>();
    };
    const Physics::Volume bumper = Physics::Volume::Box({own.Position() + Up, own.Rotation()}, {0.8f, 0.3f, 0.1f});
    return Physics::Space::Of(own.world).Sweep(bumper, own.Rotation() * Forward, Sight,
                                               {Physics::AllLayers, false, drives});
}

}

/// Along the line from the last goal to this one, as somebody does who looks some way ahead.
Tour::Test Tour::Drive(Vec3 goal, Journey journey)
{
    const Character::OrbitCamera* camera = world.First<Character::OrbitCamera>();
    auto* vehicle = camera && camera->target ? camera->target->Get<Vehicles::CityVehicle>() : nullptr;
    if (!vehicle || !vehicle->profile) Fail("he sits in no vehicle");
    struct Progress {
        Vec3 start;
        float left = INFINITY;
        double since, moved = 0,
                      backs = 0;    // of the last two: when he last had no reason to back out, and until when he does
    };
    const Vec3 at = vehicle->object.Position(), start = Distance(Flat(at), corner) < 2 * Passed ? corner : at;
    corner = Flat(goal);
    const auto progress = std::make_shared<Progress>(Progress{start, INFINITY, Now(), Now()});
    return [this, goal, journey, progress, car = Ref(*vehicle)]() -> std::optional<std::string> {
        const Vec3 at = car->object.Position(), line = Flat(goal - progress->start), way = Normal(line);
        const float along = Dot(Flat(at - progress->start), way), left = Length(line) - along;
        const float speed = car->SpeedKph() / 3.6f;
        if (left < Passed && (!journey.stops || speed < 0.1f)) {
            Pedals({}, 0, journey.keys);
            return {};
        }
        if (left < progress->left - 1) progress->left = left, progress->since = Now();
        if (Now() - progress->since > Stuck) Fail("he got stuck at " + *FieldText(at, ""));

        const float ahead = LookAhead + LookSeconds * speed;
        const Vec3 aim = progress->start + way * (along + ahead) - at, seen = car->object.DirectionToLocal(Flat(aim));
        const float bend = 2 * seen.x / std::max(Dot(seen, seen), 1.f);    // one over the radius
        const auto* bike = car->Ride();
        const float sharpest = bike ? bike->SteepestSteer(speed)
                                    : Lerp(car->profile->parkingSteer, car->profile->fastSteer, car->SpeedKph() / 100);
        const float wheelbase = bike ? bike->Wheelbase() : Wheelbase;
        const float wheel = Engine::Hold(std::atan(bend * wheelbase) * DegreesPerRadian / sharpest, -1, 1);

        float wanted = journey.kph / 3.6f;
        if (journey.stops) wanted = std::min(wanted, std::sqrt(2 * Braking * std::max(left - Passed / 2, 0.f)));
        const Physics::Hit next = NextAhead(*car);
        if (next) wanted = std::min(wanted, std::sqrt(2 * Braking * std::max(next.distance - Gap, 0.f)));
        const bool crosses =
            next && Dot(next.body->object.Rotation() * Forward, car->object.Rotation() * Forward) < 0.8f;
        if (speed > 0.5f || !crosses) progress->moved = Now();
        if (Now() - progress->moved > Patience) progress->backs = Now() + Backs;
        if (Now() < progress->backs) {
            Pedals({0, -1}, car->SteeringAngle() / sharpest, journey.keys);
            return "he lets somebody by";
        }
        const float missing = (wanted - speed) * 3.6f;
        const float slow = speed < Creeps ? Slow * 0.1f : Slow;    // it doesn't roll by itself
        const bool brakes = missing < -Fast || (wanted <= 0 && speed > 0);
        Pedals({wheel, missing > slow ? 1.f : brakes ? -1.f : 0.f}, car->SteeringAngle() / sharpest, journey.keys);
        return "he is not there yet";
    };
}

/// With thumbs on the screen, with keys, or with a gamepad. Buttons turn the wheel from where it is now.
void Tour::Pedals(Vec2 wanted, float wheel, bool keys)
{
    const bool phone = Platform::Device::Of(world).phone;
    if (!phone && !keys) {
        input.FeedStick({wanted.x, 0});
        return input.FeedTriggers({std::max(-wanted.y, 0.f), std::max(wanted.y, 0.f)});
    }
    const auto button = [](float way) { return way > Fine ? 1 : way < -Fine ? -1 : 0; };
    const int turn = button(wanted.x - wheel), push = button(wanted.y);
    if (!phone) {
        input.Feed(Key::A, turn < 0), input.Feed(Key::D, turn > 0);
        return input.Feed(Key::S, push < 0), input.Feed(Key::W, push > 0);
    }
    constexpr const char* Names[][2] = {{"Steer left", "Steer right"}, {"Brake / reverse", "Accelerate"}};
    for (int thumb = 0; thumb < 2; thumb++) {
        const int now = thumb == 0 ? turn : push, finger = Thumb + 1 + thumb;
        if (now == pressed[thumb]) continue;
        if (pressed[thumb] != 0) input.FeedTouch(finger, PointerStep::Kind::Lifted, thumbs[thumb]);
        pressed[thumb] = now;
        if (now == 0) continue;
        const Object* pedal = world.Find(Names[thumb][now > 0]);
        if (!pedal || !pedal->InPlay()) Fail(std::string("nobody sees \"") + Names[thumb][now > 0] + "\"");
        const auto corners = pedal->Get<Ui::Box>()->Corners();
        thumbs[thumb] = (corners[0] + corners[2]) * 0.5f;
        input.FeedTouch(finger, PointerStep::Kind::Pressed, thumbs[thumb]);
    }
}

}
