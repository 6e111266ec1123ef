#include "at_home.h"
#include "phone.h"
#include "game/family/voice/voice_conversation.h"
#include "game/spoken/family_speech_filter.h"

using namespace Engine;
using Platform::Recogniser;

namespace {

/// He stands before Dadi and has switched the microphone on.
class Spoken : public Phone, public AtHome {
public:
    Spoken()
    {
        life.AutoConversations = false;
        Open();
        Run(1);
        Stand({1.5f, 0, 0});
        Step(Frame);
        input.talk = talk;
        EXPECT_TRUE(talk.BeginVoiceConversation(dadi));
        input.Toggle();
        Step(Frame);
    }
    double Since(double moment) const { return clock.Unscaled() - moment; }
    bool Within(double seconds, const std::function<bool()>& come)    // whether it came then, and not before
    {
        const double from = clock.Unscaled();
        while (!come() && Since(from) < seconds + 1) Step(Frame);
        EXPECT_NEAR(Since(from), seconds, 0.04);
        return come();
    }

    const Restore<bool> switched{FamilyReleaseFeatures::VoiceInputEnabled, true};
    VoiceConversation& talk = *VoiceConversation::Of(life);
    FamilyVoiceInput& input = Add<FamilyVoiceInput>();
};

constexpr const char* Kitchen = "क्या कर रही हो";

}

TEST(FamilyVoiceInput, TakesASentenceWhenHeHasEnded)
{
    Spoken house;
    ASSERT_TRUE(house.listens);
    house.ear.ready(), house.ear.began();
    house.Run(1);
    house.ear.growing(Kitchen);
    house.Step(house.Frame);
    EXPECT_EQ(house.talk.VoiceTranscript(), Kitchen);
    house.Within(1.2, [&] { return house.finishes == 1; });
    EXPECT_TRUE(house.input.FinishingSentence());
    house.Run(0.3);
    EXPECT_EQ(house.talk.VoiceResponse(), "");
    house.ear.complete(Kitchen);
    house.Run(0.05);
    EXPECT_NE(house.talk.VoiceResponse(), "");
    EXPECT_TRUE(house.life.IsSpeaking(house.dadi));
    EXPECT_FALSE(house.listens);
    while (house.life.IsSpeaking(house.dadi)) house.Step(house.Frame);
    house.Within(0.6, [&] { return house.listens; });
}

TEST(FamilyVoiceInput, LivesWithMissesAndErrors)
{
    Spoken house;
    for (const double pause : {0.5, 0.65, 0.8, 0.95, 1.1, 1.2, 1.2}) {
        house.ear.failed(7);
        house.Step(house.Frame);
        EXPECT_FALSE(house.listens);
        house.Within(pause, [&] { return house.listens; });
    }
    for (const double pause : {0.65, 0.9, 1.15, 1.4, 1.65, 1.9}) {
        house.ear.failed(5);
        house.Step(house.Frame);
        house.Within(pause, [&] { return house.listens; });
    }
    house.ear.failed(5);
    house.Run(3);
    EXPECT_FALSE(house.input.InputEnabled() || house.listens);
    EXPECT_EQ(house.talk.VoiceNotice(), "Speech recognition keeps stopping. Tap the mic to try again.");

    house.input.Toggle();    // and that he may
    house.Step(house.Frame);
    const auto old = house.ear;
    house.input.Cancel();
    house.talk.ShowVoiceNotice("");
    old.failed(9), old.complete(Kitchen);
    house.Run(1);
    EXPECT_EQ(house.talk.VoiceNotice() + house.talk.VoiceTranscript(), "") << "nobody wants to know any more";
}

TEST(FamilyVoiceInput, AsksTheUsualRecogniserWhereThePhonesOwnKnowsNoHindi)
{
    Spoken house;
    house.ear.failed(13);
    house.Run(1);
    EXPECT_EQ(house.kinds, (std::vector{Recogniser::Kind::OnDevice, Recogniser::Kind::Usual}));
    EXPECT_TRUE(house.input.InputEnabled());
    house.ear.failed(13);
    house.Run(0.1);
    EXPECT_EQ(house.talk.VoiceNotice(), "Hindi speech is not available on this phone. Use the question buttons.");
}

TEST(FamilyVoiceInput, AsksForTheMicrophone)
{
    Spoken house;
    for (const bool given : {true, false}) {
        house.input.Cancel();
        Recogniser::pretendedLeave = false;
        house.input.Toggle();
        house.input.Paused(true);    // by the question itself
        house.Run(1);
        EXPECT_TRUE(house.input.PermissionPending() && !house.listens);
        Recogniser::pretendedQuestion(given);
        house.Run(0.5);
        EXPECT_EQ(house.listens, given);
    }
    EXPECT_EQ(house.talk.VoiceNotice(), "Microphone permission was declined. The question buttons still work.");
}

TEST(VoiceConversation, EndsInSilence)
{
    Spoken house;
    house.Run(44, [&](double) { house.Stand({1.5f, 0, 0}); });
    EXPECT_TRUE(house.talk.IsVoiceConversation());
    house.Run(2);
    EXPECT_FALSE(house.talk.IsVoiceConversation() || house.input.InputEnabled() || house.life.ConversationActor());
}

TEST(VoiceConversation, IsOverBeforeTheAnswerIsMade)
{
    Spoken house;
    const Restore made(Assets::made, MADE);
    house.dadi.brain = Load<FamilyBrainAsset>("spoken/dadi");
    FamilyHindiTts::Ensure(house);
    house.Step(house.Frame);
    const auto before = house.said.size();
    ASSERT_TRUE(house.talk.SubmitVoiceText(Kitchen));
    ASSERT_EQ(house.said.size(), before + 1);
    EXPECT_TRUE(house.talk.BrainThinking());
    EXPECT_FALSE(house.talk.SubmitVoiceText(Kitchen)) << "one after the other";
    house.life.CancelConversation();
    house.Step(house.Frame);
    house.Speak(2);
    house.Run(1);
    EXPECT_EQ(house.life.Subtitle(), "");
    EXPECT_FALSE(house.voice.Active());
}

TEST(VoiceConversation, AsksForFriendlyWords)
{
    Spoken house;
    house.ear.growing("fuck you");
    house.Run(0.1);
    EXPECT_FALSE(house.listens);
    house.Within(0.5, [&] { return house.listens; });
    EXPECT_TRUE(house.talk.VoiceInputRejected());
    EXPECT_EQ(house.talk.VoiceNotice(), "Please keep it friendly · try another sentence") << "still there to be read";
    house.ear.growing(Kitchen);
    house.Run(0.1);
    EXPECT_FALSE(house.talk.VoiceInputRejected());
}

TEST(VoiceConversation, LastsWhileHeSpeaksInAnyWords)
{
    Spoken house;
    for (int i = 0; i < 4; i++) {
        house.ear.growing("fuck you");
        house.Run(25);
        ASSERT_TRUE(house.talk.IsVoiceConversation()) << i;
    }
    house.Run(25);
    EXPECT_FALSE(house.talk.IsVoiceConversation()) << "silence ends it";
}

TEST(VoiceConversation, ListensToWhoeverTalksLong)
{
    Spoken house;
    std::string speech;
    while (speech.size() < 2000) speech += "और फिर मैं बाज़ार गया ";
    house.ear.complete(speech);
    house.Run(0.1);
    EXPECT_FALSE(house.talk.VoiceInputRejected());
    EXPECT_TRUE(house.talk.VoiceTranscript().starts_with("और फिर मैं"));
}

TEST(VoiceConversation, HearsACryForHelpInAnyWords)
{
    Spoken house;
    const Restore made(Assets::made, MADE);
    house.dadi.brain = Load<FamilyBrainAsset>("spoken/dadi");
    const std::string cry = "fuck मुझे मरना है";
    ASSERT_FALSE(FamilySpeechFilter::TryAccept(cry));
    house.ear.complete(cry);
    house.Run(0.1);
    EXPECT_EQ(house.talk.LastBrainReply().intent, "self_harm");
    EXPECT_EQ(house.talk.VoiceTranscript(), "");
    EXPECT_NE(house.talk.VoiceResponse(), "");
}

/// Who swears or mutters after it isn't told to keep it friendly.
TEST(VoiceConversation, HearsAnyWordsWhileACryLasts)
{
    Spoken house;
    const Restore made(Assets::made, MADE);
    house.dadi.brain = Load<FamilyBrainAsset>("spoken/dadi");
    for (const char* said : {"मुझे मरना है", "fuck you", "हम्म"}) {
        ASSERT_TRUE(house.listens) << said;
        house.ear.growing(said), house.ear.complete(said);
        house.Run(1.5);
        EXPECT_FALSE(house.talk.VoiceInputRejected()) << said;
        EXPECT_EQ(house.talk.LastBrainReply().intent, "self_harm") << said;
        EXPECT_EQ(house.talk.VoiceTranscript().find("fuck"), std::string::npos);
        EXPECT_TRUE(house.talk.Answers()) << said;
        while (house.talk.Answers()) house.Step(house.Frame);
        house.Run(1);
    }
}

TEST(VoiceConversation, TellsTheFamilyOfACryForHelp)
{
    Spoken house;
    const Restore made(Assets::made, MADE);
    house.dadi.brain = Load<FamilyBrainAsset>("spoken/dadi"), house.mirvan.brain = Load<FamilyBrainAsset>("spoken/mirvan");
    house.ear.complete("मुझे मरना है");
    house.Run(0.1);
    house.life.CancelConversation();
    house.Run(1);
    ASSERT_TRUE(house.talk.BeginVoiceConversation(house.mirvan));
    ASSERT_TRUE(house.talk.SubmitVoiceText("गुड नाइट"));
    EXPECT_EQ(house.talk.LastBrainReply().intent, "self_harm");
}
