#include "engine/data/asset.h"
#include "engine/input/input.h"
#include "engine/ui/screens.h"
#include "game/character/player_controls.h"
#include "game/town/neighbour/wexmoor_visit.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace KelboGame;

namespace {

class Villa : public TestWorld {
public:
    Villa()
    {
        Ui::Screens::Of(*this).Resize({1280, 720});
        player.Add<Character::PlayerControls>();
        gate.SetLocalPosition({6, 0, -7});
        Stand({50, 0, -40});
        house.SetPosition({36, 0, 0});
        auto& home = house.Add<Environment::WexmoorHouse>();
        home.observer = player, home.gate = gate, home.furnishedFloors = {floor};
        house.Add<Environment::WexmoorVisit>().portrait = "FamilyPortraits166/wexmoor";
        house.SetActive(true);
        Run(0.1);
    }
    void Stand(Vec3 at) { player.SetPosition(at); }
    Environment::WexmoorVisit& Card() { return *house.Get<Environment::WexmoorVisit>(); }

    Input& input = Use<Input>();
    Object &player = Create("Tavren"), &house = Off("Villa"), &gate = Create("Gate", &house), &floor = Create("Floor", &house);

private:
    Object& Off(const char* name)
    {
        Object& object = Create(name);
        object.SetActive(false);
        return object;
    }
};

}

TEST(Wexmoor, IsCalledFromHisFrontDoorAlone)
{
    Villa villa;
    struct { const char* where; Vec3 at; bool shows; } cases[] = {
        {"far", {42, 0, -19.6f}, false}, {"14 m away", {42, 0, -19.1f}, true}, {"17.9 m", {42, 0, -23}, true}, {"gone", {42, 0, -23.6f}, false},
        {"17.9 m again", {42, 0, -23}, false}, {"behind the house", {42, 0, 3}, false}, {"on his roof", {42, 8, -5}, false}, {"at the door", {42, 0, -5}, true}};
    for (const auto& c : cases) {
        villa.Stand(c.at);
        villa.Run(0.4);
        EXPECT_EQ(villa.Card().OfferVisible(), c.shows) << c.where;
    }
}

TEST(Wexmoor, SaysOnceThatHeIsComing)
{
    Villa villa;
    villa.Stand({42, 0, -12});
    villa.Run(0.5);
    villa.input.Feed(Key::G, true);
    villa.Run(0.1);
    EXPECT_TRUE(villa.Card().NoticeVisible());
    EXPECT_TRUE(villa.Card().OwnsTurnKey()) << "a car would turn on the spot";
    villa.input.Feed(Key::G, false);
    villa.Run(4.7);
    EXPECT_TRUE(villa.Card().NoticeVisible());
    villa.Run(0.4);
    EXPECT_FALSE(villa.Card().NoticeVisible() || villa.Card().OfferVisible() || villa.Card().OwnsTurnKey());
    villa.Stand({42, 0, -40});
    villa.Run(0.4);
    villa.Stand({42, 0, -12});
    villa.Run(0.4);
    EXPECT_TRUE(villa.Card().OfferVisible());
    villa.Card().Dismiss();
    villa.Run(1);
    EXPECT_FALSE(villa.Card().OfferVisible());
}

TEST(Wexmoor, OpensTheGateForWhoeverWalksUp)
{
    Villa villa;
    EXPECT_FALSE(villa.floor.IsActive());
    villa.Stand({43, 0, -9});
    villa.Run(2.2);
    EXPECT_NEAR(villa.gate.LocalPosition().x, -2, 0.01f);
    EXPECT_TRUE(villa.floor.IsActive());
    villa.Stand({43, 0, -15});
    villa.Run(2.2);
    EXPECT_NEAR(villa.gate.LocalPosition().x, 6, 0.01f);
    EXPECT_FALSE(villa.floor.IsActive());
}
