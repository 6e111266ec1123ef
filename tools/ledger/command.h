#pragma once

#include <string>
#include <vector>

/// One thing that ledger can play. Each has a source of its own, which makes one of these:
///     static const Command day("day", "publishes three clips ...", Play);
struct Command {
    using Arguments = std::vector<std::string>;

    Command(const char* name, const char* about, int (*play)(const Arguments&)) : name(name), about(about), play(play)
    {
        All().push_back(this);
    }
    static std::vector<const Command*>& All()
    {
        static std::vector<const Command*> all;
        return all;
    }

    const char *name, *about;
    int (*play)(const Arguments&);    // gives what the process returns
};
