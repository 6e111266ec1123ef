/*
 * Dials a number, reports the call each second until the time is up or the call ends by itself,
 * then hangs up and prints the calls kept in the library.
 */
#include "tools/ledger/command.h"
#include "tools/ledger/pocket.h"

namespace {

int Call(const Command::Arguments& words)
{
    const std::string number = words.empty() ? "5550102" : words[0];
    const double lasts = words.size() > 1 ? std::stod(words[1]) : 5;
    Pocket pocket;
    auto& phone = pocket.phone;
    phone.Dial(number);
    pocket.Listen();
    // left falls by 1 while Run gets at most what remains: 2.5 seconds run as 1, 1 and 0.5.
    for (double left = lasts; left > 0 && phone.Calling(); left--) {
        pocket.Say(phone.CallName() + ": " + phone.CallStatus() + " " + std::to_string(phone.CallSeconds()));
        pocket.Run(std::min(left, 1.));
    }
    phone.EndCall();
    for (const auto& call : pocket.library.data.calls)
        std::printf("%s  %s  %s  %d s\n", call.time.c_str(), call.name.c_str(), call.result.c_str(), call.seconds);
    return 0;
}

const Command call("call", "[NUMBER [SECONDS]]  calls somebody and hangs up", Call);

}
