#include "at_home.h"
#include "phone.h"

using namespace KelboGame::Family;

namespace {

class Chatty : public Phone, public AtHome {
public:
    Chatty()
    {
        life.AutoConversations = false;
        Open();
        FamilyHindiTts::Ensure(*this);
        Step(Frame);    // it warms up
        FamilyBrainAsset brain;
        brain.male = true;
        mirvan.brain = Engine::Asset<FamilyBrainAsset>(brain);
    }
};

constexpr const char *Hindi = "मैं चल रही हूँ", *Roman = "main chal rahi hoon";

}

TEST(FamilyLife, SaysALineWhenItIsQuiet)
{
    struct { const char* name; float others; bool said; } cases[] = {{"at once", 0, true}, {"afterwards", 3, true}, {"never", 8, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Chatty house;
        if (c.others > 0) house.life.Speak(house.dadi, "Suno", c.others);
        house.life.SayLine(&house.mirvan, Hindi, Roman);
        house.Run(c.others + 0.1);
        EXPECT_EQ(house.said.back(), c.said ? "मैं चल रहा हूँ" : "हम्म") << "as a man says it";
        if (!c.said) continue;
        house.Speak(2);
        house.Run(0.1);
        EXPECT_EQ(house.life.Subtitle(), "main chal raha hoon");
        EXPECT_FLOAT_EQ(house.life.DialogueDuration(), 2.2f);
    }
}

TEST(FamilyLife, ShowsALineWhoseSoundComesTooLate)
{
    Chatty house;
    house.life.SayLine(&house.mirvan, Hindi, Roman);
    house.Run(7.9);
    EXPECT_EQ(house.life.Subtitle(), "");
    house.Run(0.2);
    EXPECT_EQ(house.life.Subtitle(), "main chal raha hoon");
    house.Speak(2);
    house.Run(0.1);
    EXPECT_FALSE(std::filesystem::exists(house.files.back())) << "nobody keeps it";
    EXPECT_FALSE(house.voice.Active());
}
