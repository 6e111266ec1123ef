#include "game/town/credits_sheet.h"

#include "engine/ui/column.h"
#include "engine/ui/groups.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_view.h"
#include "game/town/panel_parts.h"
#include "game/ui/credits.h"

namespace KelboGame::Town {

using namespace Engine;
using PanelParts::Rect;

void CreditsSheet::Build(Ui::Box& safe)
{
    sheet = Rect(safe, "Credits page", {{0.23f, 0.28f}, {0.77f, 0.74f}});
    auto& back = sheet->Add<Ui::Picture>();
    back.colour = Colour{0.05f, 0.06f, 0.07f, 0.98f};
    back.radius = 16;
    Ui::Box& window = Rect(*sheet, "Credits viewport", {{0.06f, 0.08f}, {0.94f, 0.95f}});
    window.Add<Ui::Picture>();
    window.Add<Ui::Clip>().shown = false;
    Ui::Box& content = Rect(window, "Content", {{0, 1}, {1, 1}});
    content.pivot = Vec2{0.5f, 1};
    content.Add<Ui::Column>().grows = true;
    window.Add<Ui::ScrollView>().content = &content;
    text = PanelParts::Text(content, "Credits", {{0, 0}, {1, 1}}, {16});
    text->align = Vec2{0, 1};
    text->text = Credits();
    text->box.Add<Ui::RowHeight>();
    Hide();
}

void CreditsSheet::Toggle()
{
    sheet->object.SetActive(!Shows());
    if (Shows()) text->object.Get<Ui::RowHeight>()->wanted = text->Wanted(sheet->Size().x * 0.88f).y;
}

}
