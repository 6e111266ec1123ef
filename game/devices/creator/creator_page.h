#pragma once

#include "game/devices/creator/comment_sheet.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

/// A page of the video site or its studio. The comments of a video open over it.
class CreatorPage : public DevicePage {
public:
    explicit CreatorPage(DeviceShell& shell) : DevicePage(shell), comments(shell) {}

    void Draw(Ui::Box& on, float w, float h) final;
    void Frame() override;
    bool Back() override { return comments.Close(); }
    void Left() override { comments.Forget(); }

protected:
    static constexpr const char* Owner = "Tavren Kelbo";
    static constexpr Colour Red{0.85f, 0.09f, 0.13f, 1};    // of the site
    static constexpr float Bar = 60;                        // the tabs at the lower edge

    virtual void DrawPage(Ui::Box& on, float w, float h) = 0;
    virtual const Colour& Card() const { return ui.Paper; }    // of comments, seen on the page's own ground

    /// A list that stays where it was while the page shows the same.
    Ui::Box& List(Ui::Box& on, std::string_view name, const DeviceUI::Place& place, const std::string& shown);

    Shared<CreatorVideo> Stats(const std::string& clip) const;    // none: nobody has seen it
    std::string Subscribers() const;
    std::string Engagement(const std::vector<Shared<CreatorVideo>>& videos) const;    // likes and comments of all

    using Source = std::function<Shared<CreatorVideo>()>;
    void EngagementRow(Ui::Box& row, const Shared<CreatorVideo>& video, float x, float y, float w);
    void CommentPreview(Ui::Box& list, float w, const Source& video, bool ofChannel);    // the newest one
    void LikeButton(Ui::Box& on, const std::string& clip, const DeviceUI::Place& place, const Colour& unliked);

    CommentSheet comments;

private:
    Ref<Ui::ScrollView> list;
    std::string listed;
    float place = 0;    // of the list
};

}
