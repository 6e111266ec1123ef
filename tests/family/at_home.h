#pragma once

#include "household.h"

#include "engine/audio/sound.h"

inline FamilyVoiceLine Recorded(const std::string& line, double seconds)
{
    const std::vector<float> sound(std::size_t(seconds * 8000), 0.1f);
    FamilyVoiceLine recorded;
    recorded.subtitle = line;
    recorded.clip = Engine::Asset<Engine::Audio::Clip>(Engine::Audio::Clip(line, 8000, 1, sound));
    return recorded;
}

inline Engine::Asset<FamilyVoiceBank> Bank(const std::string& speaker, std::vector<FamilyVoiceLine> lines)
{
    FamilyVoiceBank bank;
    bank.actorId = speaker;
    bank.lines = std::move(lines);
    bank.Check();
    return Engine::Asset<FamilyVoiceBank>(std::move(bank));
}

/// Dadi and Mirvan at their places, a few steps apart. The player stands far away until a test brings him.
class AtHome : public Household {
public:
    AtHome()
    {
        voice.source = voice.object.Add<Engine::Audio::Sound>();
        life.voice = voice;
        life.gameMinutes = 720;
        dadi.voiceBank = Bank("dadi", {Recorded("long", 2.5), Recorded("short", 0.5)});
    }

    void Stand(Engine::Vec3 from) { man.SetPlace({dadi.object.Position() + from, Engine::Look(-from)}); }    // and look at her

    /// Answers as soon as one may, without asking for anything. Gives the number of questions.
    int TalkToTheEnd()
    {
        int questions = 0;
        const FamilyQuestion* asked = nullptr;
        std::string last;
        for (int frame = 0; frame < 90 * 60 && life.ConversationActor(); frame++) {
            asked = life.Question();
            if (asked->id != std::exchange(last, asked->id)) questions++;
            EXPECT_EQ(asked->replies.size(), 3u) << asked->id;
            for (int i = 0; i < 3; i++)
                if (asked->replies[std::size_t(i)].action == FamilyReplyAction::None) life.ChooseReply(i);
            farewell |= life.ClosingConversation();
            Step(Frame);
        }
        return questions;
    }

    FamilyNpc& dadi = Member("dadi", Place("home", FamilyActivity::Leisure, {0, 0, 0}));
    FamilyNpc& mirvan = Member("mirvan", Place("desk", FamilyActivity::Leisure, {0, 0, 1.8f}, 180));
    FamilyDialogueVoice& voice = Create("Voice").Add<FamilyDialogueVoice>();
    bool farewell = false;
};
