#pragma once

#include <string>

namespace KelboGame::Family {

/// When a spoken sentence is over. Times are seconds.
class FamilySpeechTurn {
public:
    static constexpr double SilenceSeconds = 1.2;

    std::string Candidate;    // what he has said so far
    bool HasSpeech = false, StopRequested = false, FinalReady = false;
    double LastActivity = 0, StartedAt = 0;

    void Reset(double now);
    void Activity(double now);
    void Partial(const std::string& accepted, double now);
    void End(double now);    // no more is coming: the final text is awaited for a while
    void Final(const std::string& accepted, double now);

    bool ShouldRequestStop(double now) const;
    bool CanCommit(double now) const { return FinalReady && Silent(now); }
    bool FinalTimedOut(double now) const { return StopRequested && !FinalReady && now >= finalWaitUntil; }

private:
    bool Silent(double now) const { return now - LastActivity >= SilenceSeconds; }

    double finalWaitUntil = 0;
};

}
