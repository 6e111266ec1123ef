#include "engine/data/dates.h"
#include "game/devices/creator/comment_paging.h"
#include "game/devices/creator/creator_channel.h"
#include "game/devices/creator/studio_figures.h"
#include "game/devices/shell/device_shell.h"
#include "game/devices/shell/formats.h"

#include <gtest/gtest.h>

using namespace KelboGame::Devices;
namespace Dates = Engine::Dates;

TEST(DeviceFormats, RoundAsPeopleDo)
{
    for (const auto& [number, text] : {std::pair<int, const char*>{0, "0"},
                                       {999, "999"},
                                       {1000, "1K"},
                                       {1250, "1.3K"},
                                       {1950, "2K"},
                                       {12'345, "12.3K"},
                                       {999'999, "1000K"},
                                       {1'000'000, "1M"},
                                       {2'500'000, "2.5M"}})
        EXPECT_EQ(Count(number), text);
    EXPECT_EQ(Hours(900), "0.3 h");
    for (const auto& [seconds, text] :
         {std::pair{7.f, "00:07"}, {59.9f, "00:59"}, {60.f, "01:00"}, {7500.f, "125:00"}})
        EXPECT_EQ(DeviceShell::FormatTime(seconds), text);
}

TEST(DeviceFormats, TellHowOldAThingIs)
{
    Dates::machine = [] { return Dates::Unix + 20'000 * Dates::Day; };
    constexpr int Minute = 60, Hour = 60 * Minute;
    for (const auto& [seconds, text] : {std::pair{59, "Just now"},
                                        {61, "1m ago"},
                                        {2 * Hour - Minute, "1h ago"},
                                        {50 * Hour, "2d ago"},
                                        {-24 * Hour, "Just now"}})
        EXPECT_EQ(CommentAge(Dates::Utc() - seconds * Dates::Second), text);
    EXPECT_EQ(CommentAge(0), "Earlier");
    Dates::machine = nullptr;
}

TEST(CommentPaging, TurnsTwelveAtATime)
{
    CommentPaging pages;
    const auto expect = [&](int count, int first, int last, bool newer, bool older) {
        EXPECT_EQ(pages.First(count), first);
        EXPECT_EQ(pages.Last(count), last);
        EXPECT_EQ(pages.HasNewer(count), newer);
        EXPECT_EQ(pages.HasOlder(count), older);
    };
    expect(30, 29, 18, false, true);
    pages.Older(30);
    expect(30, 17, 6, true, true);
    expect(31, 17, 6, true, true);    // a new comment moves nothing here
    pages.Older(30);
    expect(30, 5, 0, true, false);
    pages.Newer(30);
    pages.Newer(30);
    expect(31, 30, 19, false, true);    // and stands on top there
    expect(0, -1, 0, false, false);
}

TEST(StudioFigures, CountWhatCameInAPeriod)
{
    CreatorVideo video{.duration = 30, .interest = 0.5f};
    CreatorChannel::Normalize(video);
    const auto grow = [&](double age) {
        video.ageSeconds = age;
        video.views = CreatorChannel::ViewsAt(video, age);
        return Studio::Scope{std::make_shared<CreatorVideo>(video)};
    };
    using Bars = std::array<std::int64_t, Studio::Bars>;
    const auto young = grow(600);
    EXPECT_EQ(Studio::PeriodViews(young, 28), 369);
    EXPECT_EQ(Studio::ViewsChart(young, 28), (Bars{0, 0, 0, 0, 0, 223, 146}));
    EXPECT_EQ(Studio::ViewsChart(young, 7), (Bars{0, 0, 223, 90, 36, 15, 5}));
    EXPECT_EQ(DeviceShell::FormatTime(float(Studio::PeriodWatch(young, 28) / 369)), "00:16");
    EXPECT_EQ(Studio::PeriodViews(grow(1200), 7), 24);

    auto channel = young;
    channel.push_back(std::make_shared<CreatorVideo>(CreatorVideo{.ctr = 0.5f}));
    EXPECT_EQ(Studio::Weighted(channel, &CreatorVideo::ctr), "7.8") << "nobody has seen the second one";
    EXPECT_EQ(Studio::Weighted({channel[1]}, &CreatorVideo::ctr), "0.0");
}
