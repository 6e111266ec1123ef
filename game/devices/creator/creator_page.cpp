#include "game/devices/creator/creator_page.h"

#include "engine/ui/one_size.h"
#include "game/devices/shell/formats.h"

namespace KelboGame::Devices {

void CreatorPage::Draw(Ui::Box& on, float w, float h)
{
    DrawPage(on, w, h);
    if (list) list->SetPlace(place);
    comments.Draw(on, w, h);
}

void CreatorPage::Frame()
{
    if (list) place = list->Place();
}

Ui::Box& CreatorPage::List(Ui::Box& on, std::string_view name, const DeviceUI::Place& where, const std::string& shown)
{
    Ui::Box& content = ui.Scroll(on, name, where);
    list = on.object.Children().back()->Get<Ui::ScrollView>();
    if (shown != listed) place = 0;
    listed = shown;
    return content;
}

Shared<CreatorVideo> CreatorPage::Stats(const std::string& clip) const
{
    const auto found =
        std::ranges::find(data.channel, clip, [](const auto& video) -> const std::string& { return video->id; });
    return found == data.channel.end() ? nullptr : *found;
}

std::string CreatorPage::Subscribers() const { return Count(state.Creator.Subscribers(), "subscribers"); }

std::string CreatorPage::Engagement(const std::vector<Shared<CreatorVideo>>& videos) const
{
    std::int64_t likes = 0, written = 0;
    for (const auto& video : videos) {
        likes += state.Creator.LikesFor(video.get());
        written += video->comments;
    }
    return Count(likes, "likes") + "   ·   " + Count(written, "comments");
}

void CreatorPage::EngagementRow(Ui::Box& row, const Shared<CreatorVideo>& video, float x, float y, float w)
{
    if (!video) return;
    const float likes = std::min(0.42f * w, 125.f);
    shell.LiveText(row, [this, video] { return Count(state.Creator.LikesFor(video.get()), "likes"); },
                   {x, y, likes, 36}, {13});
    const auto open = [this, video] { comments.Open(video); };
    Ui::Box& button = shell.TapPanel(row, "Open comments", {x + likes, y, w - likes, 36}, Card(), open).box;
    ui.Icon(button, "message-circle", 9, 9, 17);
    shell.LiveText(button, [video] { return Count(video->comments, "comments"); }, {32, 0, w - likes - 34, 36}, {13});
}

void CreatorPage::CommentPreview(Ui::Box& rows, float w, const Source& source, bool ofChannel)
{
    // On a small phone the newest comment and its video's title take two lines each.
    const bool large = shell.LargeLetters(w);
    const float text = large ? 62 : 37, title = large ? 62 : 22, below = 58 + text;
    const float h = ofChannel ? below + title + 4 : below + 2;
    Ui::Box& row = ui.Row(rows, ofChannel ? "Latest comment" : "Video comments", w, h);
    auto& card =
        shell.TapPanel(row, "View comments", {0, 0, w, h}, Card(), [this, source] { comments.Open(source()); });
    card.box.Add<Ui::OneSize>();                // no figure on the page makes it smaller
    card.tints.disabled = card.tints.normal;    // without a video it is no button, and looks like none
    struct Parts {
        Ref<Ui::Button> card;
        Ref<Ui::Label> heading, handle, text, title;
        Shared<CreatorVideo> video;
        int count = -1;
    } parts{.card = card,
            .heading = ui.Text(card.box, "", {12, 5, w - 53, 28}, {17, {}, true}),
            .handle = ui.Text(card.box, "", {12, 34, w - 24, 22}, {13, ui.Muted, true}),
            .text = ui.Text(card.box, "", {12, 56, w - 24, text}, {15, {}, false, {0, 0.5f}, 12})};
    ui.Icon(card.box, "chevron-right", w - 32, 10, 18, ui.Muted);
    if (ofChannel)
        parts.title =
            ui.Text(card.box, "", {12, below, w - 24, title}, {large ? 13.f : 12.f, ui.Muted, false, {0, 0.5f}, 10});

    DeviceShell::EachSecond(card.box, [parts, source, ofChannel]() mutable {
        const Shared<CreatorVideo> video = source();
        const int count = video ? video->comments : 0;
        if (video == parts.video && count == parts.count) return;
        parts.video = video;
        parts.count = count;
        const ViewerComment newest = count > 0 ? CreatorDiscussion::Read(*video, count - 1) : ViewerComment{};
        parts.card->SetUsable(video != nullptr);
        parts.heading->text = ofChannel ? "Latest comment" : "Comments  " + Count(count);
        parts.handle->text = newest.Handle;
        parts.text->text = count > 0 ? newest.Text : "No comments yet";
        if (parts.title) parts.title->text = video ? video->title : "";
    });
}

void CreatorPage::LikeButton(Ui::Box& on, const std::string& clip, const DeviceUI::Place& where, const Colour& unliked)
{
    const bool liked = std::ranges::count(data.likedVideos, clip) > 0;
    const auto toggle = [this, clip, liked] {
        auto& all = data.likedVideos;
        if (!liked) all.push_back(clip);
        else if (const auto found = std::ranges::find(all, clip); found != all.end()) all.erase(found);
        state.SaveSettings();
        shell.Render();
    };
    ui.Symbol(on, liked ? "Unlike" : "Like", "heart", where, toggle, liked ? Red : unliked);
}

}
