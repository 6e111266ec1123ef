#include "game/devices/creator/creator_channel.h"

#include "engine/data/dates.h"
#include "game/devices/device_library.h"
#include "tests/damage.h"
#include "tests/full_disk.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame;
using namespace KelboGame::Devices;
namespace Dates = Engine::Dates;

namespace {

const std::string First = "0123456789abcdef0123456789abcdef";
constexpr std::int64_t Start = Dates::Unix + 20'000 * Dates::Day;

std::int64_t now = 0;    // of the device's clock

CreatorVideo Video(std::int32_t audience = 0)
{
    CreatorVideo video{.id = First, .duration = 30, .interest = 0.5f, .audience = audience};
    CreatorChannel::Normalize(video);    // gives it its rates
    video.discussion = CreatorDiscussion::Start(now);
    return video;
}

class ChannelTest : public testing::Test, protected LogLines {
protected:
    ChannelTest()
    {
        now = Start;
        Dates::machine = [] { return now; };
    }
    ~ChannelTest() override { Dates::machine = nullptr; }

    CreatorVideo& Add(const CreatorVideo& video)
    {
        return *library.data.channel.emplace_back(std::make_shared<CreatorVideo>(video));
    }

    const TempFolder folder;
    Engine::Preferences store{folder / ""};
    Town::CityWallet wallet{store, Town::CityWallet::DefaultKey, 100};
    DeviceLibrary library{folder / "devices"};
};

/// Seconds after the start at which the comments came.
std::vector<double> Posted(const CreatorVideo& video)
{
    std::vector<double> times;
    for (int i = 0; i < video.comments; i++)
        times.push_back(double(CreatorDiscussion::PostedTicks(video, i) - Start) / Dates::Second);
    return times;
}

}

TEST_F(ChannelTest, WritesOnlyWhenThereIsSomethingToKeep)
{
    CreatorChannel channel(library);
    const auto written = [&] {
        channel.Advance(60, true);
        library.CompletePendingSave();
        return std::filesystem::exists(library.root + "/library.json");
    };
    EXPECT_FALSE(written());
    Add(Video());
    EXPECT_TRUE(written());
}

TEST_F(ChannelTest, GrowsWithItsAudience)
{
    CreatorChannel channel(library);
    const CreatorVideo& video = Add(Video());
    channel.Advance(120, false);
    EXPECT_EQ(video.views, 223);
    EXPECT_EQ(video.impressions, 2877);
    EXPECT_EQ(video.likes, 12);
    EXPECT_EQ(video.subscribers, 2);
    EXPECT_NEAR(video.watchSeconds, 3679.5, 0.01);
    EXPECT_EQ(video.earned, 30);
    for (int day = 0; day < 400; day++) channel.Advance(120, false);
    EXPECT_EQ(video.views, 373);
    EXPECT_EQ(channel.Earned(), 51);
    EXPECT_EQ(video.ageSeconds, 43'800);
    EXPECT_EQ(CreatorChannel::ViewsAt(Video(1000), 120), 1295);

    library.data.likedVideos = {First};
    EXPECT_EQ(channel.LikesFor(&video), video.likes + 1);
    EXPECT_EQ(channel.LikesFor(nullptr), 0);
}

TEST_F(ChannelTest, GathersFramesAndHoldsLongOnes)
{
    CreatorChannel channel(library);
    const CreatorVideo& video = Add(Video());
    for (const auto& [frame, age] : {std::pair{0.3, 0.}, {NAN, 0.}, {-1., 0.}, {0.3, 0.6}, {3600., 840.6}}) {
        channel.Tick(frame);
        EXPECT_DOUBLE_EQ(video.ageSeconds, age) << frame;
    }
}

TEST_F(ChannelTest, CatchesUpAtTheStart)
{
    const auto clip = [](bool published, bool photo) {
        const DeviceClip made{.id = Engine::Id::New(), .title = "Ride", .duration = 20, .photo = photo, .published = published};
        return std::make_shared<DeviceClip>(made);
    };
    library.data.clips = {clip(true, false), clip(false, false), clip(true, true)};
    const CreatorVideo& known = Add(Video());
    {
        CreatorChannel channel(library);
        ASSERT_EQ(channel.Videos().size(), 2u) << "a published video without a record gets one";
        EXPECT_FLOAT_EQ(channel.Videos()[1]->interest, 0.3f);
        EXPECT_EQ(known.ageSeconds, 0) << "nobody knows since when";
    }
    now += 3600 * Dates::Second;
    const CreatorChannel channel(library);
    EXPECT_EQ(known.ageSeconds, 840);
    EXPECT_EQ(Posted(known), (std::vector<double>{851, 851, 1500, 2371, 3000})) << "comments come by the calendar";
}

TEST_F(ChannelTest, PaysEachCoinOnce)
{
    CreatorChannel channel(library);
    Add(Video()).earned = 30;
    EXPECT_EQ(channel.Claim(nullptr).message, "Bank is starting. Try again.");
    library.data.airplane = true;
    EXPECT_EQ(channel.Claim(&wallet).message, "Connect to Wi-Fi to receive a payout.");
    library.data.airplane = false;
    {
        const FullDisk full(10);
        EXPECT_TRUE(channel.Claim(&wallet).message.starts_with("Could not save: "));
    }
    ASSERT_TRUE(library.Save());
    {
        const FullDisk full(10);    // the library has nothing to write, but the bank has
        EXPECT_EQ(channel.Claim(&wallet).message, "Bank could not save. No coins were moved.");
    }
    EXPECT_EQ(wallet.data.coins, 100);
    EXPECT_EQ(channel.Available(&wallet), 30);

    EXPECT_EQ(channel.Claim(&wallet).message, "30 coins received in Bank");
    EXPECT_EQ(channel.Claim(&wallet).message, "No new earnings to withdraw.");
    Engine::Preferences disk(folder / "");
    EXPECT_EQ(Town::CityWallet(disk, Town::CityWallet::DefaultKey, 0).data.coins, 130);
}

TEST_F(ChannelTest, AlwaysHasTheSameComments)
{
    CreatorVideo& video = Add(Video());
    video.topic = "Family moments";
    video.views = 1'000'000;
    CreatorDiscussion::Advance(video, 6000, now, false);
    ASSERT_TRUE(library.Save());
    const DeviceLibrary reloaded(library.root);
    for (const CreatorVideo& read : {video, *reloaded.data.channel[0]}) {
        EXPECT_EQ(Posted(read),
                  (std::vector<double>{851, 851, 1500, 2371, 3000, 3000, 3819, 4500, 4500, 5177, 6000, 6000}));
        const struct {
            const char *handle, *text;
            bool positive;
        } comments[] = {{"@pranav_live", "Is baar pace thoda slow tha.", false},
                        {"@krish_trails", "Family moments aur dikhao.", true},
                        {"@omkar_draws", "That opening got me hooked.", true}};
        for (int i = 0; i < 3; i++) {
            const ViewerComment comment = CreatorDiscussion::Read(read, i);
            EXPECT_EQ(comment.Handle, comments[i].handle);
            EXPECT_EQ(comment.Text, comments[i].text);
            EXPECT_EQ(comment.Positive, comments[i].positive);
        }
        EXPECT_THROW(CreatorDiscussion::Read(read, 12), std::out_of_range);
    }
}

TEST_F(ChannelTest, LetsAsManyWriteAsWatch)
{
    CreatorVideo video = Video();
    video.views = 11;
    CreatorDiscussion::Advance(video, 1'000'000, now, false);
    EXPECT_EQ(video.comments, 0);

    video = Video();
    video.views = 223;
    CreatorDiscussion::Advance(video, 2999, now, false);
    EXPECT_EQ(video.comments, 3);
    video.views = 1000;
    CreatorDiscussion::Advance(video, 1000, now, false);
    EXPECT_EQ(Posted(video), (std::vector<double>{851, 851, 1500, 3000, 3000, 3819}));
}

TEST_F(ChannelTest, GoesOnAfterTheClockWasSetBack)
{
    CreatorVideo& video = Add(Video());
    video.views = 1000;
    now -= 365 * Dates::Day;
    CreatorChannel channel(library);
    for (int second = 0; second < 3000; second++) channel.Tick(1);
    EXPECT_EQ(video.comments, 6);
}

TEST_F(ChannelTest, HasManyVoices)
{
    CreatorVideo video = Video();
    video.comments = 640;
    std::set<std::string> handles;
    int positive = 0;
    for (int i = 0; i < video.comments; i++) {
        const ViewerComment comment = CreatorDiscussion::Read(video, i);
        handles.insert(comment.Handle);
        positive += comment.Positive;
        EXPECT_EQ(comment.UtcTicks, 0) << "they came before anybody kept time";
    }
    EXPECT_EQ(handles.size(), 640u / 16 * 13);
    EXPECT_EQ(positive, 448);
    EXPECT_TRUE(std::ranges::any_of(handles, [](const auto& handle) { return handle.ends_with("1"); }));
}

TEST_F(ChannelTest, SurvivesDamage)
{
    CreatorVideo whole = Video();
    for (const std::int32_t views : {223, 1000, 4000}) {
        whole.views = views;
        CreatorDiscussion::Advance(whole, 3100, now, false);
    }
    const std::string good = Engine::Write(whole);
    Engine::Random random(4);
    for (int i = 0; i < 20'000; i++) {
        const std::string bad = Damaged(good, random);
        CreatorVideo video;
        try {
            Engine::Read(bad, video);
        } catch (const Engine::BadData&) {
            continue;    // the library has its backup
        }
        CreatorChannel::Normalize(video);
        CreatorDiscussion::Advance(video, 1e7, now, i % 2);
        ASSERT_GE(CreatorChannel::ViewsAt(video, video.ageSeconds), 0) << bad;
        if (video.comments == 0) continue;
        for (const std::int32_t index : {0, video.comments / 2, video.comments - 1})
            ASSERT_LE(CreatorDiscussion::Read(video, index).UtcTicks, Dates::Last) << bad;
    }
}
