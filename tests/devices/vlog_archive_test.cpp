#include "game/devices/creator/vlog_archive.h"

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "tests/damage.h"
#include "tests/full_disk.h"
#include "tests/temp_folder.h"

#include <cmath>
#include <cstring>
#include <fstream>
#include <gtest/gtest.h>

using namespace KelboGame::Devices;
namespace Files = Engine::Files;

namespace {

std::string Frame(float time, std::int32_t length, const std::string& picture)
{
    std::string bytes(8, '\0');
    std::memcpy(bytes.data(), &time, 4);
    std::memcpy(bytes.data() + 4, &length, 4);
    return bytes + picture;
}
std::string Frames(int count)
{
    std::string bytes;
    while (count-- > 0) bytes += Frame(0, 1, "x");
    return bytes;
}

}

TEST(VlogArchive, OpensOnlyWholeRecordings)
{
    const std::string header = "\5TKVL1", one = Frame(0, 1, "x");
    constexpr std::int32_t Largest = 2'097'152;
    const struct {
        const char* name;
        std::string bytes, error;
    } cases[] = {
        {"nothing", "", "The recording ends too early."},
        {"half a header", "\5TKV", "The recording ends too early."},
        {"another header", "\5TKVL2" + one, "Unsupported recording"},
        {"a header of 2 GB", "\xff\xff\xff\xff\7", "Unsupported recording"},
        {"no frame", header, "Empty recording"},
        {"no picture", header + Frame(0, 0, ""), "Damaged recording"},
        {"a picture too large", header + Frame(0, Largest + 1, std::string(Largest + 1, 'x')), "Damaged recording"},
        {"the largest picture", header + Frame(0, Largest, std::string(Largest, 'x')), ""},
        {"a picture cut short", header + one + Frame(0, 9, "x"), "Damaged recording"},
        {"a frame cut short", header + one + "1234567", "The recording ends too early."},
        {"1200 frames", header + Frames(1200), ""},
        {"1201 frames", header + Frames(1201), "Damaged recording"},
        {"a bit early", header + Frame(-0.5f, 1, "x"), ""},
        {"much too early", header + Frame(-2, 1, "x"), "Damaged recording"},
        {"back in time", header + Frame(1, 1, "x") + one, "Damaged recording"},
        {"no time", header + Frame(NAN, 1, "x"), "Damaged recording"},
    };
    const TempFolder folder;
    const std::string path = folder / "clip.tkv";
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Files::Replace(path, c.bytes);
        std::string error;
        try {
            VlogArchive archive(path);
        } catch (const std::exception& e) {
            error = e.what();
        }
        EXPECT_EQ(error, c.error);
    }
    EXPECT_THROW(VlogArchive(folder / "none"), Engine::IoError);
    EXPECT_ANY_THROW(VlogArchive(folder / ""));
}

TEST(VlogArchive, ShowsWhatWasRecorded)
{
    const TempFolder folder;
    const std::string path = folder / "clip.tkv";
    VlogWriter writer(path);
    for (int i = 0; i < 3; i++) writer.Add(0.25f * float(i), "picture " + std::to_string(i));
    EXPECT_FALSE(std::filesystem::exists(path)) << "half a clip must not pass as a clip";
    EXPECT_EQ(writer.Finish(), 6 + 3 * (8 + 9));

    VlogArchive archive(path);
    for (const auto& [seconds, frame] : {std::pair{-5.f, 0}, {0.1f, 0}, {0.3f, 1}, {0.5f, 2}, {99.f, 2}})
        EXPECT_EQ(archive.FrameAt(seconds), frame) << seconds;
    for (const auto& [index, picture] : {std::pair{-3, "picture 0"}, {1, "picture 1"}, {500, "picture 2"}})
        EXPECT_EQ(archive.Read(index), picture);
}

TEST(VlogArchive, TellsWhenTheDiskIsFull)
{
    const TempFolder folder;
    const std::string path = folder / "clip.tkv";
    const FullDisk full(1000);
    VlogWriter writer(path);
    EXPECT_THROW(
        {
            writer.Add(0, std::string(2000, 'x'));
            writer.Finish();
        },
        Engine::IoError);
    EXPECT_FALSE(std::filesystem::exists(path));
}

TEST(VlogArchive, SurvivesDamage)
{
    const TempFolder folder;
    const std::string path = folder / "clip.tkv", good = "\5TKVL1" + Frame(0, 20, std::string(20, 'x')) + Frames(5);
    Engine::Random random(3);
    for (int i = 0; i < 500; i++) {
        const std::string bad = Damaged(good, random);
        std::ofstream(path, std::ios::binary) << bad;
        try {
            VlogArchive archive(path);
            for (int frame = 0; frame < archive.Count(); frame++) EXPECT_LE(archive.Read(frame).size(), bad.size());
        } catch (const std::runtime_error&) {
        }
    }
}
