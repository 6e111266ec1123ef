#include "at_home.h"
#include "engine/platform/device.h"
#include "engine/platform/recogniser.h"
#include "engine/platform/speaker.h"
#include "game/family/voice/family_brain_self_test.h"
#include "game/family/voice/family_voice_input.h"
#include "game/family/voice/voice_conversation.h"

#include <fstream>

using namespace Engine;
using Platform::Recogniser;
using Platform::Speaker;

namespace {

/// A test phone without a voice, whose recogniser has an open ear for one sentence.
class TestPhone : public AtHome {
public:
    TestPhone()
    {
        Speaker::pretended = [](Speaker::Events) -> std::unique_ptr<Speaker> { return nullptr; };
        Recogniser::pretended = [](Recogniser::Kind, Recogniser::Events events) -> std::unique_ptr<Recogniser> {
            struct Ear : Recogniser {
                explicit Ear(Events events) : events(std::move(events)) {}
                bool Start() override { return events.ready(), events.complete("नमस्ते दादी"), true; }
                void Finish() override {}
                Events events;
            };
            return std::make_unique<Ear>(std::move(events));
        };
        auto& device = Platform::Device::Of(*this);
        device.dataFolder = device.cacheFolder = folder / "";
        device.appId = "com.kelbo.perfqa";
        dadi.brain = Load<FamilyBrainAsset>("spoken/dadi");
        life.AutoConversations = false;
        Open();
    }
    ~TestPhone()
    {
        Speaker::pretended = nullptr;
        Recogniser::pretended = nullptr;
    }

    void Write(const char* script) { std::ofstream(Script()) << script; }
    std::string Script() const { return folder / "brain-selftest.txt"; }
    int Told(const std::string& part) const
    {
        return int(std::ranges::count_if(log, [&](const std::string& line) {
            return line.find("[FamilyBrainTest] ") != line.npos && line.find(part) != line.npos;
        }));
    }
    void Play(double seconds)
    {
        for (double end = clock.Real() + seconds; clock.Real() < end && !Told("done, ");) Step(Frame);
    }

    TempFolder folder;

private:
    const Restore<std::string> made{Assets::made, MADE};
};

}

TEST(BrainSelfTest, PlaysItsScriptOnce)
{
    TestPhone phone;
    phone.Write("\n  नमस्ते  \n\n#mic सुनो\n#loop a||b\n");
    FamilyBrainSelfTest::Boot(phone);
    phone.Play(120);
    EXPECT_EQ(phone.Told("\"नमस्ते\" -> greet"), 1);
    EXPECT_EQ(phone.Told("MIC mode=phone default ready=True error=-1 said=\"सुनो\" heard=\"नमस्ते दादी\""), 1);
    EXPECT_EQ(phone.Told("MIC reply -> greet"), 1);
    EXPECT_EQ(phone.Told("LOOP missing input/player"), 1);    // no microphone button on this screen
    EXPECT_EQ(phone.Told("done, "), 1);
    EXPECT_FALSE(std::ifstream(phone.Script()));
    FamilyBrainSelfTest::Boot(phone);
    EXPECT_EQ(phone.All<FamilyBrainSelfTest>().size(), 1u);
}

TEST(BrainSelfTest, LeadsAWholeTalk)
{
    TestPhone phone;
    const Restore open(FamilyReleaseFeatures::VoiceInputEnabled, true);
    phone.Add<FamilyVoiceInput>().talk = VoiceConversation::Of(phone.life);
    phone.Write("#loop a||b");
    FamilyBrainSelfTest::Boot(phone);
    phone.Play(300);
    EXPECT_EQ(phone.Told("LOOP begin=True blocked=False"), 1);
    for (const char* turn :
         {"LOOP turn 1: heard=\"नमस्ते दादी\" reply=", "LOOP turn 3: heard", "LOOP end: mic still on=True", "done, "})
        EXPECT_EQ(phone.Told(turn), 1) << turn;
}

TEST(BrainSelfTest, IsOnlyForTestPhones)
{
    TestPhone phone;
    phone.Write("नमस्ते");
    Platform::Device::Of(phone).appId = "com.kelbo.radizadav.game";
    FamilyBrainSelfTest::Boot(phone);
    EXPECT_FALSE(phone.First<FamilyBrainSelfTest>());
    EXPECT_TRUE(std::ifstream(phone.Script()));
}
