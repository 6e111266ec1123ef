#include "engine/core/job.h"
#include "engine/core/sequence.h"
#include "engine/data/files.h"
#include "engine/platform/speaker.h"
#include "tests/temp_folder.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;
using Platform::Speaker;

TEST(Speaker, TalksWithItsOwnProgramAsLongAsThatLives)
{
    TempFolder folder;
    const std::string program = folder / "speak", file = folder / "line.wav";
    Files::Replace(program, "#!/bin/sh\nwhile IFS='\t' read -r file pitch rate text; do\n"
                            "  [ \"$text\" = over ] && exit\n  printf '%s' \"$text\" > \"$file\"\n  echo ok\ndone\n");
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    const Restore own(Speaker::program, program);
    const Restore atOnce(Jobs::atOnce, true);
    std::vector<std::string> written;
    const auto speaker = Speaker::Create("hi-IN", {.ready = [](bool able) { EXPECT_TRUE(able); },
                                                   .written = [&](const std::string& done) { written.push_back(done); }});
    for (const char* text : {"एक", "-w दो; $(three)"}) {
        ASSERT_TRUE(speaker->Write(text, {}, file));
        EXPECT_EQ(Files::Read(file), text);
    }
    ASSERT_TRUE(speaker->Write("over", {}, file));
    ASSERT_TRUE(speaker->Write("--help", {}, file));
    EXPECT_EQ(written.size(), 4u) << "also when there is no program at all";
    EXPECT_EQ(Files::Read(file)->substr(0, 4), "RIFF") << "the system's voice is left";
}
