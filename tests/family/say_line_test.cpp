#include "at_home.h"
#include "game/family/voice/family_tts.h"

using namespace KelboGame::Family;

namespace {

/// Makes a sound as soon as the test says so.
class Synthesiser final : public FamilyHindiTts {
public:
    bool Request(const std::string& text, float, float, SpeechDone then) override
    {
        asked = text;
        done = std::move(then);
        return true;
    }
    std::string asked;
    SpeechDone done;
};

class Chatty : public AtHome {
public:
    Chatty()
    {
        life.AutoConversations = false;
        Open();
        FamilyBrainAsset brain;
        brain.male = true;
        mirvan.brain = Engine::Asset<FamilyBrainAsset>(brain);
    }
    Synthesiser& device = Add<Synthesiser>();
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
        EXPECT_EQ(house.device.asked, c.said ? "मैं चल रहा हूँ" : "") << "as a man says it";
        if (!c.said) continue;
        house.device.done(Recorded("", 2).clip, {});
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
    const auto late = Recorded("", 2).clip;
    house.device.done(late, {});
    EXPECT_FALSE(late) << "nobody keeps it";
    EXPECT_FALSE(house.voice.Active());
}
