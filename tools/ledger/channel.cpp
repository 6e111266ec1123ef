/*
 * Fills a new folder with a device library of sample recordings, as if made over the last days.
 * Channel puts its own clock into Dates, lets it run from one entry of takes to the next while the
 * creator channel advances, and has Film make each recording from a still view. Some are then
 * published, and the views, comments and coins they gathered are printed.
 */
#include "engine/data/dates.h"
#include "engine/render/picture_file.h"
#include "engine/render/texture.h"
#include "game/devices/creator/creator_channel.h"
#include "game/devices/creator/vlog_archive.h"
#include "game/devices/device_library.h"
#include "tools/ledger/command.h"

#include <cstdio>
#include <filesystem>

namespace {

using namespace KelboGame::Devices;
namespace Dates = Engine::Dates;

constexpr const char *Family = "Family moments", *City = "City exploration", *Daily = "Daily vlog";

struct Shape {
    int width, height;
};
constexpr Shape Wide{480, 270}, Tall{270, 480}, Square{270, 270};

struct Take {
    const char *title, *view;    // what it was made of, in content/LoadingViews
    Shape shape;
    float seconds;    // 0: a photo
    int hoursAgo;
    enum { Kept, Published, Liked } then;
    VlogContentProfile shows;
};

// Must go from the oldest to the newest: pass only moves the clock forwards, so an entry out of
// order would be filmed too late.
const Take takes[] = {
    {"Gaadi, Pibo aur main", "01-home", Wide, 22, 52, Take::Published, {12, 0.7f, 0.8f, 1, Family}},
    {"Velora Circuit, pehla lap", "03-circuit", Wide, 28, 30, Take::Published, {60, 0.9f, 0.1f, 0.9f, City}},
    {"Room tour, Neka ke saath", "06-room", Tall, 12, 26, Take::Published, {3, 0.4f, 0.2f, 0.8f, Daily}},
    {"Basketball: Mirvan vs main", "04-basketball", Wide, 26, 9, Take::Liked, {25, 0.9f, 1, 1, City}},
    {"Badminton, ek hi point", "02-badminton", Square, 8, 6, Take::Published, {5, 0.3f, 0.5f, 0.6f, Daily}},
    {"Pibo ne naachna seekh liya, aur phir yeh hua", "05-stunts", Wide, 30, 3, Take::Published, {50, 1, 1, 1, Family}},
    {"Photo", "01-home", Wide, 0, 2, Take::Kept, {}},
    {"Vlog", "06-room", Wide, 9, 1, Take::Kept, {2, 0.3f, 0.3f, 0.9f, Daily}},
    {"Vlog", "01-home", Wide, 24, 0, Take::Kept, {15, 0.8f, 0.9f, 1, Family}},
};

constexpr float PicturesASecond = 2;

/// Part of a view, as a phone that turns to the right, from those who stand in its middle.
std::string Picture(const Engine::Texture& view, const Take& take, float share)
{
    const auto [width, height] = take.shape;
    // View pixels for one picture pixel. The picture covers 85 % of the view's height: with a view
    // 1080 high, Wide gives 0.85 * 1080 / 270 = 3.4, so its 480 columns span 1632.
    const float across = 0.85f * float(view.Height()) / float(std::max(height, width * 9 / 16));
    // share moves the picture from 42 % to 82 % of the spare width. In a view 1920 wide that spare
    // is 1919 - 1632 = 287, so left goes from about 121 to 235.
    const float left = (0.42f + 0.4f * share) * (float(view.Width()) - 1 - across * float(width));
    const float low = (float(view.Height()) - 1 - across * float(height)) / 2;
    std::vector<std::uint8_t> pixels;
    for (int y = height; y-- > 0;)
        for (int x = 0; x < width; x++)
            for (int colour = 0; colour < 3; colour++) {
                int sum = 0;
                for (const auto& [dx, dy] : {std::pair{0.25f, 0.25f}, {0.75f, 0.25f}, {0.25f, 0.75f}, {0.75f, 0.75f}})
                    sum += view.At(int(left + across * (float(x) + dx)), int(low + across * (float(y) + dy)))[colour];
                pixels.push_back(std::uint8_t(sum / 4));
            }
    return Engine::Render::PackPhoto(width, height, pixels);
}

Shared<DeviceClip> Film(DeviceLibrary& library, const Take& take)
{
    const std::int64_t now = Dates::Utc();
    const std::string date = " " + Dates::Show(Dates::LocalOf(now), "dd MMM HH:mm");
    // A photo lasts 0 seconds, which would give 0 frames, so there is at least one; 22 seconds
    // give 44.
    auto clip = std::make_shared<DeviceClip>(DeviceClip{.id = Engine::Id::New(),
                                                        .title = take.title + (take.then == Take::Kept ? date : ""),
                                                        .created = Dates::Write(now),
                                                        .lens = "Rear",
                                                        .duration = take.seconds,
                                                        .frames = std::max(int(take.seconds * PicturesASecond), 1),
                                                        .width = take.shape.width,
                                                        .height = take.shape.height,
                                                        .photo = take.seconds == 0});
    if (!clip->photo) clip->content = std::make_shared<VlogContentProfile>(take.shows);

    const Engine::TextureRef view = Engine::ReadPhoto(std::string("LoadingViews/") + take.view);
    VlogWriter file(library.ClipPath(clip->id));
    // Taken at the middle of each frame's part, so a photo shows the view at share 0.5.
    for (int i = 0; i < clip->frames; i++)
        file.Add(float(i) / PicturesASecond, Picture(*view, take, (float(i) + 0.5f) / float(clip->frames)));
    // The size is known only once the file is finished, so the clip joins the library after that.
    clip->bytes = file.Finish();
    if (!library.Add(clip)) throw std::runtime_error(library.error);
    return clip;
}

int Channel(const Command::Arguments& words)
{
    if (words.empty()) throw std::runtime_error("channel needs a folder");
    const std::string root = words[0] + "/" + DeviceLibrary::Folder;
    if (std::filesystem::exists(root)) throw std::runtime_error(root + " is there already");

    constexpr int Step = 300;    // seconds
    // Static, so the lambda below can read it without a capture.
    static std::int64_t now;
    const auto present = words.size() > 1 ? Dates::Read(words[1]) : Dates::Utc();
    if (!present) throw std::runtime_error(words[1] + " is no date as 2024-01-31T12:34:56.0000000Z");
    // Starts 60 hours back, 8 before the first recording. The clock is put in place before the
    // library and the channel are made, so that they begin in that past too.
    now = *present - 60 * 3600 * Dates::Second;
    Dates::machine = [] { return now; };
    DeviceLibrary library(root);
    CreatorChannel channel(library);
    const auto pass = [&](std::int64_t until) {
        // The clock moves before each Advance. The entries lie whole hours apart, so steps of 300
        // seconds meet them exactly: the first pass takes 8 * 12 = 96.
        for (; now < until; channel.Advance(Step, false)) now = std::min(now + Step * Dates::Second, until);
    };
    for (const Take& take : takes) {
        pass(*present - take.hoursAgo * 3600 * Dates::Second);
        const auto clip = Film(library, take);
        if (take.then != Take::Kept && !library.Publish(clip, take.title)) throw std::runtime_error(library.error);
        // Written straight into the data, so it needs the Save after the loop.
        if (take.then == Take::Liked) library.data.likedVideos.push_back(clip->id);
    }
    if (!library.Save()) throw std::runtime_error(library.error);
    Dates::machine = nullptr;
    for (const auto& video : channel.Videos())
        std::printf("%-48s %5d views %3d comments %4d coins\n", video->title.c_str(), video->views, video->comments,
                    video->earned);
    return 0;
}

const Command channel(
    "channel",
    "FOLDER [DATE]  nine recordings there, six of them published until then, else until now: kelbo --data FOLDER",
    Channel);

}
