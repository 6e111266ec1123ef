#include "tools/ledger/command.h"

#include <algorithm>
#include <cstdio>
#include <exception>

/// Plays the game's ledgers without a window: coins, calls, codes, saves.
int main(int count, char** words)
{
    auto& all = Command::All();
    std::ranges::sort(all, {}, [](const Command* command) { return std::string_view(command->name); });
    const auto chosen =
        std::ranges::find(all, count > 1 ? words[1] : "", [](auto* command) { return std::string(command->name); });
    if (chosen == all.end()) {
        std::puts("ledger COMMAND");
        for (const Command* command : all) std::printf("  %-10s %s\n", command->name, command->about);
        return 2;
    }
    try {
        return (*chosen)->play({words + 2, words + count});
    } catch (const std::exception& e) {
        std::fprintf(stderr, "ledger: %s\n", e.what());
        return 1;
    }
}
