#include "game/devices/device_library.h"

#include "engine/data/dates.h"
#include "engine/data/files.h"
#include "game/devices/device_web_browser.h"
#include "tests/damage.h"
#include "tests/full_disk.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame::Devices;
namespace Files = Engine::Files;

namespace {

const std::string Recovered = "Recovered media library. Original save retained.";

class LibraryTest : public testing::Test, protected LogLines {
protected:
    const TempFolder folder;
    const std::string root = folder / "devices", file = root + "/library.json";
    std::optional<DeviceLibrary> library;

    DeviceLibrary& Start() { return library.emplace(root); }
    void Store(const std::string& text, const char* ending = "")
    {
        std::filesystem::create_directories(root);
        Files::Replace(file + ending, text);
    }
    std::vector<std::string> KeptAside() const
    {
        std::vector<std::string> kept;
        for (const auto& entry : std::filesystem::directory_iterator(root))
            if (entry.path().string().find(".damaged-") != std::string::npos) kept.push_back(*Files::Read(entry.path()));
        std::ranges::sort(kept);
        return kept;
    }
};

std::string Saved(const std::string& notes, const std::string& more = "", int version = 1)
{
    return R"({"version":)" + std::to_string(version) + R"(,"notes":")" + notes +
           R"(","clips":[],"contacts":[],"calls":[])" + more + "}";
}

Shared<DeviceClip> Clip(const char* title = "Vlog")
{
    return std::make_shared<DeviceClip>(DeviceClip{.id = Engine::Id::New(), .title = title, .duration = 10, .bytes = 1000});
}

}

TEST_F(LibraryTest, StartsFromTheBestThatIsLeft)
{
    const std::string badId = R"(,"clips":[{"id":"abc"}])";
    const struct {
        const char* name;
        std::string main, backup, notes, error;
        std::size_t keptAside;
    } cases[] = {
        {"nothing yet", "", "", "", "", 0},
        {"a good file", Saved("new"), Saved("old"), "new", "", 0},
        {"another version", Saved("new", "", 2), Saved("old"), "old", Recovered, 1},
        {"a clip that is none", R"({"version":1,"contacts":[],"calls":[],"clips":[{"id":"abc"}]})", Saved("old"), "old", Recovered, 1},
        {"half a file", Saved("new").substr(0, 40), Saved("old"), "old", Recovered, 1},
        {"a file without calls", R"({"version":1,"clips":[],"contacts":[]})", Saved("old"), "old", Recovered, 1},
        {"no backup", "{", "", "", Recovered, 1},
        {"only a backup", "", Saved("old"), "old", Recovered, 0},
        {"two bad files", "{", "[", "", "Storage unavailable: ", 2},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::filesystem::remove_all(root);
        if (!c.main.empty()) Store(c.main);
        if (!c.backup.empty()) Store(c.backup, ".bak");
        DeviceLibrary& start = Start();
        EXPECT_EQ(start.data.notes, c.notes);
        EXPECT_EQ(start.error.substr(0, c.error.size()), c.error);
        EXPECT_EQ(start.error.empty(), c.error.empty());
        EXPECT_EQ(KeptAside().size(), c.keptAside);
        EXPECT_EQ(start.data.contacts.size(), c.notes.empty() ? 3 : 0);

        start.data.dark = true;
        ASSERT_TRUE(start.Save());
        if (c.error == Recovered && !c.backup.empty()) {
            EXPECT_EQ(Files::Read(file + ".bak"), c.backup) << "the only good one must survive the first save";
        }
        EXPECT_TRUE(Start().data.dark);
        EXPECT_EQ(library->error, "");
    }
}

TEST_F(LibraryTest, SavesNothingUntilADamagedFileStandsElsewhere)
{
    const std::string damaged = Saved(std::string(2000, 'x'), "", 2), good = Saved("old");
    Store(damaged);
    Store(good, ".bak");
    {
        const FullDisk full(1500);
        DeviceLibrary& start = Start();
        EXPECT_EQ(start.data.notes, "old") << "it can be played all the same";
        EXPECT_TRUE(start.error.starts_with("Storage unavailable: "));
        EXPECT_FALSE(start.Save());
        start.QueueSave();
        start.CompletePendingSave();
        EXPECT_EQ(Files::Read(file), damaged);
    }
    EXPECT_TRUE(library->Save());
    EXPECT_EQ(KeptAside(), std::vector{damaged});
    EXPECT_EQ(Files::Read(file + ".bak"), good);
}

TEST_F(LibraryTest, MendsWhatItReads)
{
    const std::string id = Engine::Id::New();
    Store(Saved("", R"(,"brightness":1e999,"bookmarks":["https://VIDEO.kelbo","https://vizev.kelbo/","https://a.example/"],)"
                    R"("channel":[null,{"id":"x"},{"id":")" + id + R"(","views":100,"impressions":50,"likes":900,"interest":9,)"
                    R"("discussion":{"started":638000000000000000,"elapsed":1e300}}])"));
    const DeviceSave& data = Start().data;
    EXPECT_EQ(data.brightness, 1);
    EXPECT_EQ(data.bookmarks, (std::vector<std::string>{"https://vizev.kelbo/", "https://a.example/"}));
    ASSERT_EQ(data.channel.size(), 1u);
    EXPECT_EQ(data.channel[0]->impressions, 100);
    EXPECT_EQ(data.channel[0]->likes, 100);
    EXPECT_FALSE(data.channel[0]->discussion.Initialized()) << "or no comment would ever come again";
}

TEST(DeviceWebBrowser, UpgradesOnlyTheOldHost)
{
    for (const auto& [from, to] : {std::pair{"https://Video.Kelbo:443/watch?v=1#t", "https://vizev.kelbo/watch?v=1#t"},
                                   {"https://video.kelbo:8443", "https://vizev.kelbo:8443/"},
                                   {"https://video.kelbo?x", "https://vizev.kelbo/?x"},
                                   {"https://video.kelbo.example/", nullptr},
                                   {"https://video.kelbo@a.example/", nullptr},
                                   {"https://video.kelbo:80@a.example/", nullptr},
                                   {"http://video.kelbo/", nullptr}})
        EXPECT_EQ(DeviceWebBrowser::UpgradeVideoAddress(from), to ? to : from);
}

TEST_F(LibraryTest, CollectsSavesWhileOneRuns)
{
    DeviceLibrary& start = Start();
    for (int i = 0; i < 100; i++) {
        start.data.notes = std::to_string(i);
        start.QueueSave();
    }
    while (DeviceLibrary(root).data.notes != "99") start.PollSave();
    start.CompletePendingSave();
    const auto written = std::filesystem::last_write_time(file);
    start.QueueSave();
    start.CompletePendingSave();
    EXPECT_TRUE(start.Save());
    EXPECT_EQ(std::filesystem::last_write_time(file), written) << "nothing has changed";
}

TEST_F(LibraryTest, UndoesWhatItCantSave)
{
    DeviceLibrary& start = Start();
    const auto clip = Clip(), other = Clip();
    ASSERT_TRUE(start.Add(clip) && start.Add(other));
    const std::string before = Engine::Write(start.data);
    {
        const FullDisk full(10);
        EXPECT_FALSE(start.Add(Clip()));
        EXPECT_FALSE(start.Delete(clip));
        EXPECT_FALSE(start.Publish(clip, "First ride"));
        EXPECT_TRUE(start.error.starts_with("Could not save: ")) << start.error;
    }
    EXPECT_EQ(Engine::Write(start.data), before);

    Files::Replace(start.ClipPath(clip->id), "frames");
    EXPECT_TRUE(start.Delete(start.data.clips[1]));
    EXPECT_EQ(start.error, "");
    EXPECT_FALSE(std::filesystem::exists(start.ClipPath(clip->id)));
    EXPECT_TRUE(start.Delete(other));
    EXPECT_TRUE(start.error.starts_with("Media removed; file cleanup failed: "));
    EXPECT_FALSE(start.Delete(other));
    EXPECT_THROW(start.ClipPath("../../etc/passwd"), std::invalid_argument);
}

TEST_F(LibraryTest, ForgetsClipsThatNobodyCanSee)
{
    const auto clip = Clip();
    const std::string known = Start().ClipPath(clip->id), forgotten = library->ClipPath(Engine::Id::New());
    ASSERT_TRUE(library->Add(clip));
    const std::string good = *Files::Read(file);
    for (const std::string& path : {known, forgotten}) Files::Replace(path, "frames");
    Start();
    EXPECT_TRUE(std::filesystem::exists(known));
    EXPECT_FALSE(std::filesystem::exists(forgotten));

    Files::Replace(forgotten, "frames");
    for (const std::string& stored : {good.substr(0, good.size() / 2), good}) {
        Store(stored);
        Start();
        EXPECT_TRUE(std::filesystem::exists(forgotten)) << "the damaged record may have known it";
    }
    std::filesystem::last_write_time(forgotten, std::filesystem::last_write_time(forgotten) + std::chrono::hours(1));
    Start();
    EXPECT_FALSE(std::filesystem::exists(forgotten)) << "it is newer";
}

TEST_F(LibraryTest, PublishesAndRenames)
{
    DeviceLibrary& start = Start();
    const auto clip = Clip(), photo = Clip();
    photo->photo = true;
    start.data.clips = {clip, photo};
    EXPECT_FALSE(start.Publish(clip, " \t"));
    EXPECT_FALSE(start.Publish(photo, "Photo"));
    EXPECT_FALSE(start.Publish(Clip(), "Somebody else's"));
    start.data.airplane = true;
    EXPECT_FALSE(start.Publish(clip, "Ride"));
    start.data.airplane = false;
    EXPECT_TRUE(start.Publish(clip, "  " + std::string(90, 'x')));
    EXPECT_EQ(clip->title, std::string(80, 'x'));
    EXPECT_TRUE(start.Publish(clip, "Ride"));
    ASSERT_EQ(start.data.channel.size(), 1u);
    EXPECT_EQ(start.data.channel[0]->title, "Ride");
    EXPECT_TRUE(start.data.channel[0]->discussion.Initialized());

    start.data.channel.resize(1000, start.data.channel[0]);
    const auto late = Clip();
    start.data.clips.push_back(late);
    EXPECT_FALSE(start.Publish(late, "Ride"));
    EXPECT_EQ(start.error, "Channel capacity reached.");
    EXPECT_EQ(late->title, "Vlog");
}

TEST_F(LibraryTest, ClearsWhatAKilledRecordingLeft)
{
    Start();
    const std::string clip = library->ClipPath(Engine::Id::New());
    Files::Replace(clip, "whole");
    Files::Replace(clip + ".pending", "half");
    Start();
    EXPECT_TRUE(std::filesystem::exists(clip));
    EXPECT_FALSE(std::filesystem::exists(clip + ".pending"));
}

TEST_F(LibraryTest, SavesAsSoonAsItCan)
{
    Files::Replace(root, "a file where the folder belongs");
    Start();
    EXPECT_EQ(library->error, "Storage unavailable: Not a directory");
    EXPECT_FALSE(library->Save());
    std::filesystem::remove(root);
    EXPECT_TRUE(library->Save()) << library->error;
}

TEST_F(LibraryTest, HasRoomFor24ClipsAnd124Megabytes)
{
    DeviceLibrary& start = Start();
    start.data.clips.assign(23, Clip());
    EXPECT_TRUE(start.HasSpace());
    start.data.clips.push_back(Clip());
    EXPECT_FALSE(start.HasSpace());
    start.data.clips.resize(1);
    start.data.clips[0]->bytes = 130'023'424;
    EXPECT_FALSE(start.HasSpace());
    start.data.clips[0]->bytes--;
    EXPECT_TRUE(start.HasSpace());
}

TEST_F(LibraryTest, LosesNothingToDamage)
{
    DeviceLibrary& start = Start();
    const auto clip = Clip();
    clip->content = std::make_shared<VlogContentProfile>();
    ASSERT_TRUE(start.Add(clip) && start.Publish(clip, "Ride"));
    const std::string good = *Files::Read(file);
    Engine::Random random(5);
    for (int i = 0; i < 60; i++) {
        std::filesystem::remove_all(root);
        const std::string bad = Damaged(good, random);
        Store(bad);
        Store(good, ".bak");
        DeviceLibrary& next = Start();
        ASSERT_TRUE(next.Save()) << bad;
        if (next.error.empty() && KeptAside().empty()) continue;    // it could still be read
        ASSERT_EQ(KeptAside(), std::vector{bad});
        ASSERT_EQ(Files::Read(file), good);
    }
}
