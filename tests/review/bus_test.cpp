#include "game/review/bus_lamp_review.h"
#include "tests/review/track.h"

using Bus = KelboGame::BusReview::BusLampReview;

TEST(BusLamps, ObeyTheirButtons)
{
    ReviewScene scene("BusLampReview");
    Bus& bus = *scene.First<Bus>();
    const auto lit = [](const Bus::Models& lamps) { return std::ranges::none_of(lamps, [](const auto& lamp) { return lamp->hidden; }); };
    struct { int action; const char* status; bool tails, brakes; } cases[] = {
        {Bus::Headlights, "Mobile LOD   ·   Lamps on   ·   Signals off", true, false}, {Bus::Hazards, "Mobile LOD   ·   Lamps on   ·   Hazards", true, false},
        {Bus::Left, "Mobile LOD   ·   Lamps on   ·   Left signal", true, false}, {Bus::Left, "Mobile LOD   ·   Lamps on   ·   Signals off", true, false},
        {Bus::Headlights, "Mobile LOD   ·   Lamps off   ·   Signals off", false, false}, {Bus::Brakes, "Mobile LOD   ·   Lamps off   ·   Signals off   ·   Brake", true, true},
        {Bus::Detail, "Detail LOD   ·   Lamps off   ·   Signals off   ·   Brake", true, true}, {Bus::Far, "Far LOD   ·   Lamps off   ·   Signals off   ·   Brake", true, true},
        {99, "Far LOD   ·   Lamps off   ·   Signals off   ·   Brake", true, true}};
    for (const auto& c : cases) {
        bus.Activate(c.action);
        EXPECT_EQ(bus.Status(), c.status);
        EXPECT_EQ(lit(bus.tails), c.tails) << c.status;
        EXPECT_EQ(lit(bus.brakes), c.brakes) << c.status;
    }
    EXPECT_NEAR(bus.view->object.Position().z, 27, 0.01f) << "from before its front";
}
