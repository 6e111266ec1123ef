#pragma once

#include <algorithm>

namespace KelboGame::Devices {

/// Which of a video's comments are seen, the newest first. The first page follows new ones, others stay where they are.
struct CommentPaging {
    static constexpr int PerPage = 12;

    int anchor = -1;    // the first one shown; -1: the newest

    int First(int count) const { return anchor >= 0 && anchor < count - 1 ? anchor : count - 1; }
    int Last(int count) const { return std::max(First(count) - PerPage + 1, 0); }
    bool HasNewer(int count) const { return First(count) < count - 1; }
    bool HasOlder(int count) const { return First(count) >= PerPage; }

    void Older(int count) { anchor = First(count) - PerPage; }
    void Newer(int count) { anchor = First(count) + PerPage < count - 1 ? First(count) + PerPage : -1; }
};

}
