#include "game/family/voice/family_speech_turn.h"

namespace KelboGame::Family {

namespace {

constexpr double FinalPatience = 3;

}

void FamilySpeechTurn::Reset(double now)
{
    *this = {};
    LastActivity = StartedAt = now;
}

void FamilySpeechTurn::Activity(double now)
{
    if (FinalReady || StopRequested) return;
    LastActivity = now;
    HasSpeech = true;
}

void FamilySpeechTurn::Partial(const std::string& accepted, double now)
{
    if (FinalReady || StopRequested || accepted == Candidate) return;
    Candidate = accepted;
    Activity(now);
}

void FamilySpeechTurn::End(double now)
{
    StopRequested = true;
    finalWaitUntil = now + FinalPatience;
}

void FamilySpeechTurn::Final(const std::string& accepted, double now)
{
    if (!HasSpeech) LastActivity = now - SilenceSeconds;    // nothing to wait for
    Candidate = accepted;
    FinalReady = HasSpeech = true;
    finalWaitUntil = now + FinalPatience;
}

bool FamilySpeechTurn::ShouldRequestStop(double now) const
{
    return !StopRequested && !FinalReady && !Candidate.empty() && Silent(now);
}

}
