#include "engine/maths/ground.h"
#include "game/character/character_vehicle_contact.h"
#include "tests/vehicles/seat.h"

using namespace Engine;

namespace {

/// Tavren ahead of a car.
struct Street : Seat {
    explicit Street(const std::string& id, bool family = false) : Seat(id)
    {
        contact.family = family;
        KelboGame::Character::CharacterVehicleContact::Register(car);
        man.SetPosition({0.2f, 0.01f, 6});
        Run(0.3);
    }
    KelboGame::Character::CharacterVehicleContact& contact = *man.Get<KelboGame::Character::CharacterVehicleContact>();
};

}

TEST(Strike, KnocksHimAsideAndTheCarDrivesOn)
{
    const struct {
        const char* car;
        float speed, staggers;    // m/s, seconds
    } cases[] = {{"family-trekker", 10, 0.705f}, {"tavren-velano", 10, 0.705f}, {"family-ridgeback", 25, 0.8f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.car);
        Street street(c.car);
        street.At(c.speed * 3.6f);
        street.man.SetPosition(street.At() + Vec3{0.2f, 0, 8});
        double struck = 0, free = 0;
        float slowest = c.speed;
        for (double t = 0; t < 2.5; t += Driven::Step) {
            street.Go({0, street.Hold(c.speed * 3.6f)});
            slowest = std::min(slowest, street.Speed());
            if (!struck && street.motor.Staggering()) struck = t;
            if (struck && !free && !street.motor.Staggering()) free = t;
        }
        ASSERT_GT(struck, 0);
        EXPECT_NEAR(street.contact.LastImpactSpeed(), c.speed, 0.4f);
        EXPECT_NEAR(free - struck, c.staggers, 0.03f);
        EXPECT_GT(slowest, c.speed * 0.98f) << "he stopped it";
        EXPECT_EQ(street.car.condition, 1) << "he dented it";
        EXPECT_GT(std::fabs(street.man.Position().x), 1) << "he is aside";
        EXPECT_NEAR(street.man.Position().y, 0.01f, 0.03f);
    }
}

TEST(Strike, PassesThroughTheFamily)
{
    Street street("family-trekker", true);
    street.At(36);
    const Vec3 place = street.At() + Vec3{0, 0, 8};
    street.man.SetPosition(place);
    for (int i = 0; i < 100; i++) street.Go({0, street.Hold(36)});
    EXPECT_LT(Distance(Flat(street.man.Position()), Flat(place)), 0.01f);
    EXPECT_GT(street.At().z, place.z + 4);
}
