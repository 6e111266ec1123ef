#include "tools/talk_sheet/sheet.h"
#include "tools/talk_sheet/talks.h"

#include <cstdio>
#include <cstdlib>
#include <exception>

/// Plays talks with the family all over the house and lays the pictures of question, answer and reply side by side.
int main(int count, char** words)
{
    if (count < 3)
        return std::fputs(
                   "talk-sheet FOLDER HOUR [WHO OR WHERE...]\n"
                   "    all of the family where each spends its day, or \"dadi\", \"sofa\", \"pibo\", \"in passing\"\n",
                   stderr),
               2;
    try {
        const float hour = float(std::atof(words[2]));
        Talks talks(hour);
        Sheets sheets(words[1], std::string("talks-") + words[2], {2, 7});
        const std::vector<std::string> wanted(words + 3, words + count);
        for (const Talks::Meeting& meeting : talks.Meetings(wanted)) {
            const Talks::Seen seen = talks.Play(meeting);
            std::printf("%-10s %-24s %s\n", meeting.who.c_str(), meeting.where.c_str(), seen.said.c_str());
            std::fflush(stdout);
            if (!seen.pictures.empty()) sheets.Add(seen.pictures);
        }
        sheets.Finish();
    } catch (const std::exception& e) {
        return std::fprintf(stderr, "%s\n", e.what()), 1;
    }
}
