#pragma once

#include "game/devices/creator/comment_paging.h"
#include "game/devices/creator/creator_video.h"
#include "game/devices/device_save.h"
#include "game/ui/device_ui.h"

namespace KelboGame::Devices {

class DeviceShell;

/// What viewers wrote below a video, over the page where one asked for it: the newest first, twelve at a time.
class CommentSheet {
public:
    explicit CommentSheet(DeviceShell& shell) : shell(shell) {}

    void Open(Shared<CreatorVideo> video);
    bool Close();                                // false: it wasn't open
    void Forget();                               // closes it without drawing the page anew
    void Draw(Ui::Box& on, float w, float h);    // nothing while it is closed

private:
    struct Age {
        Ref<Ui::Label> text;
        std::int64_t posted;
    };

    float DrawHead(Ui::Box& sheet, float w);    // gives its height
    void Refresh();
    void FillRows();
    Ui::Label& ViewerRow(const ViewerComment& comment);
    void Turn(void (CommentPaging::*way)(int));

    DeviceShell& shell;
    Shared<CreatorVideo> video;    // none: it is closed
    CommentPaging pages;

    Ref<Ui::Box> rows;
    Ref<Ui::Button> newer, older;
    std::vector<Age> ages;
    int count = -1;             // of the rows that are drawn
    std::int64_t minute = 0;    // that their ages are true for
    float width = 0;            // of a row
    bool large = false;         // letters, on a small phone
};

}
