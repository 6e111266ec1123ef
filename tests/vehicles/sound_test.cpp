#include "game/vehicles/vehicle_audio.h"
#include "tests/vehicles/driven.h"

using namespace Engine;
using Audio::Sound;

namespace {

/// Of each recording of the engine, with the throttle's own part taken out.
std::vector<float> Layers(const Driven& car)
{
    std::vector<float> shares;
    const float level = 0.26f + 0.34f * std::fabs(car.car.DriveInput().y);
    for (const auto& layer : car.profile.engineLayers)
        for (const Sound* sound : car.car.object.AllBelow<Sound>())
            if (sound->clip && sound->clip.Get() == layer.clip.Get()) shares.push_back(sound->volume / level);
    return shares;
}

}

TEST(VehicleAudio, FadesBetweenRecordingsOfTheEngine)
{
    Driven car("family-trekker");
    car.Go({}, 1.f);
    std::vector<float> shares = Layers(car);
    ASSERT_EQ(shares.size(), 3);
    EXPECT_NEAR(shares[0], 1, 0.01f) << "idling";
    EXPECT_EQ(shares[1] + shares[2], 0);

    car.At(12);    // in first gear that is between the low recording and the middle one
    car.Go({0, car.Hold(12)}, 1.f);
    shares = Layers(car);
    const float rpm = car.car.EngineRpm();
    Within("engine speed", rpm, 900, 1800);
    const float weight = std::log(1900 / rpm) / std::log(1900 / 800.f);
    EXPECT_NEAR(shares[0], std::sin(weight * float(M_PI) / 2), 0.05f);
    EXPECT_NEAR(shares[0] * shares[0] + shares[1] * shares[1], 1, 0.1f) << "together as loud as one";

    car.car.driver = {};
    car.Run(0.1);
    for (const Sound* sound : car.car.object.AllBelow<Sound>()) EXPECT_FALSE(sound->loop && sound->Playing());
}

TEST(VehicleAudio, BothVoicesOfTheQuadComeFromWhereItsDriverSits)
{
    Driven quad("tavren-atv");
    quad.Go({0, 1}, 2.f);
    int voices = 0;
    for (const Sound* sound : quad.car.object.AllBelow<Sound>()) {
        if (!sound->loop || !sound->clip || sound->clip.Get() == quad.profile.tyreSkid.Get()) continue;
        voices++;
        EXPECT_FLOAT_EQ(sound->placed, 0.2f);
        EXPECT_EQ(sound->priority, 8);
    }
    EXPECT_GE(voices, 2);
}

TEST(VehicleAudio, TyresSquealOnlyWhenTheyLoseTheirHold)
{
    Driven car("tavren-velano");
    const auto squeals = [&] {
        return std::ranges::any_of(car.car.object.AllBelow<Sound>(), [&](const Sound* sound) { return sound->clip.Get() == car.profile.tyreSkid.Get() && sound->Playing(); });
    };
    car.At(80);
    EXPECT_FALSE(squeals());
    car.Go({}, 0.4f, true);
    EXPECT_TRUE(squeals());
}

TEST(VehicleAudio, TyresSquealWhileItTurnsOnTheSpot)
{
    Driven car("tavren-k580");
    car.Go({}, 1.f);
    car.thumbs.TouchVehicleSpotTurn = true;
    car.Go({}, 1.f);
    ASSERT_TRUE(car.car.SpotTurning());
    const auto sounds = car.car.object.AllBelow<Sound>();
    const auto skid = std::ranges::find_if(sounds, [&](const Sound* sound) { return sound->clip.Get() == car.profile.tyreSkid.Get(); });
    ASSERT_NE(skid, sounds.end());
    EXPECT_NEAR((*skid)->volume, 0.3f, 0.15f);
    EXPECT_NEAR((*skid)->pitch, 0.82f, 0.001f);
}
