#include "engine/data/dates.h"
#include "tools/ledger/command.h"
#include "tools/ledger/pocket.h"

namespace {

using namespace KelboGame::Devices;

void Upload(Pocket& pocket, const std::string& title, float seconds, const VlogContentProfile& content)
{
    const auto clip =
        std::make_shared<DeviceClip>(DeviceClip{.id = Engine::Id::New(), .title = title, .duration = seconds});
    clip->content = std::make_shared<VlogContentProfile>(content);
    if (!pocket.library.Add(clip) || !pocket.phone.Upload(clip, title)) throw std::runtime_error(pocket.library.error);
    while (pocket.phone.Uploading() || pocket.phone.UploadJustCompleted()) pocket.Step(0.1);
    pocket.Say("\"" + title + "\" is online.");
}

int Day(const Command::Arguments& words)
{
    const int days = words.empty() ? 7 : std::stoi(words[0]);
    Pocket pocket;
    CreatorChannel& channel = pocket.phone.Creator;
    Upload(pocket, "Dadi ke laddoo", 24, {.travel = 4, .variety = 0.6f, .people = 0.9f, .topic = "Family moments"});
    Upload(pocket, "Bazaar tak", 30, {.travel = 60, .variety = 0.8f, .people = 0.2f, .topic = "City exploration"});
    Upload(pocket, "Chai aur chhat", 8, {.stability = 0.5f});

    std::printf("\n%4s %8s %12s %8s %12s %9s %6s\n", "day", "views", "impressions", "likes", "subscribers", "comments",
                "coins");
    for (int day = 1; day <= days; day++) {
        channel.Advance(CreatorChannel::SecondsPerDay, true);
        std::int32_t impressions = 0, likes = 0, comments = 0;
        for (const auto& video : channel.Videos()) {
            impressions += video->impressions;
            likes += video->likes;
            comments += video->comments;
        }
        std::printf("%4d %8d %12d %8d %12d %9d %6d\n", day, channel.Views(), impressions, likes, channel.Subscribers(),
                    comments, channel.Earned());
    }
    for (const auto& video : channel.Videos()) {
        std::printf("\n%s: %d views, %d coins\n", video->title.c_str(), video->views, video->earned);
        for (int i = 0; i < video->comments; i++) {
            const ViewerComment comment = CreatorDiscussion::Read(*video, i);
            std::printf("  %s: %s\n", comment.Handle.c_str(), comment.Text.c_str());
        }
    }
    std::puts("");
    pocket.phone.ClaimEarnings();
    pocket.Listen();
    std::printf("Bank: %d coins\n", pocket.wallet.data.coins);
    return 0;
}

const Command day("day", "[DAYS]  publishes three clips, and tells how they do in a week", Day);

}
