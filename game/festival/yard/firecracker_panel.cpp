#include "game/festival/yard/firecracker_panel.h"

#include "engine/ui/column.h"
#include "engine/ui/groups.h"
#include "engine/ui/one_size.h"
#include "game/ui/reading_zoom.h"

namespace KelboGame::Festival {

using namespace Engine;

namespace {

constexpr float Width = 460, Inner = 436, Edge = 12;    // canvas units
constexpr float Header = 60, LongestList = 330, FamilyHeight = 210, FamilyHead = 42, RowTall = 64, AllTall = 46,
                Headline = 26, Gap = 8;
constexpr float LeastShare = 0.3f, MostShare = 0.8f;    // of a row that the lower edge cuts
constexpr int HeadsInARow = 5;
constexpr float Letters = 17, MostZoom = 1.35f;    // on a small phone
constexpr Vec2 Tile{84, 80};
constexpr Area FaceInPicture{{0.2f, 0.5f}, {0.86f, 0.99f}};

constexpr Colour White{1, 1, 1, 1}, Back{0.09f, 0.055f, 0.14f, 0.95f}, Rim{0.88f, 0.81f, 1, 0.25f};
constexpr Colour RowBack{0.21f, 0.15f, 0.3f, 0.9f}, Note{0.85f, 0.78f, 0.94f, 1}, Gold{1, 0.83f, 0.36f, 1};
constexpr Colour Places{0.43f, 0.25f, 0.68f, 1}, Lights{0.78f, 0.36f, 0.1f, 1}, Comes{0.19f, 0.48f, 0.35f, 1};

/// Where there isn't room for all rows, one at the edge tells that others follow.
float Shown(std::span<const float> rows, float room)
{
    float top = 0, shown = 0;
    for (const float row : rows) {
        if (room < top + row * LeastShare) return shown;
        shown = std::min(room, top + row * MostShare);
        top += row + Gap;
    }
    return room < top - Gap ? shown : std::min(room, top);
}

/// What has gone leaves its row behind: a finger may be on its way to the one below.
template<class Row, class Id>
std::vector<Row> InPlace(const std::vector<Row>& before, std::vector<Row> now, Id Row::*id)
{
    std::vector<Row> rows = before;
    for (Row& row : rows) {
        const auto same = std::ranges::find(now, row.*id, id);
        if (same == now.end()) row.Goes();
        else row = *same, now.erase(same);
    }
    rows.insert(rows.end(), now.begin(), now.end());
    return rows;
}

}

void FirecrackerPanel::Standing::Goes()
{
    if (state <= State::Burning) state = state == State::Burning ? State::BurntOut : State::TakenBack;
}

FirecrackerPanel::FirecrackerPanel(Box& safe, Actions actions)
    : does(std::move(actions)), kit(safe.world.First<DeviceArt>())
{
    auto& back = kit.Panel(safe, "Firecracker panel", {}, Back, kit.Rounded);
    back.touchable = true;
    back.box.Add<Ui::Outline>().colour = Rim;
    panel = back.box;
    kit.Icon(*panel, "radodo-fireworks", 16, 14, 32, Gold).sprite = DeviceArt::Packaged("radodo-fireworks");
    kit.Text(*panel, "Firecrackers", {58, 12, 260, 36}, {24, White, true});
    close = kit.Symbol(*panel, "Close firecrackers", "x", {Width - 56, 8, 48, 44}, does.close, White);
    buy = kit.Symbol(*panel, "Way to the shop", "shopping-cart", {Width - 104, 8, 48, 44}, does.buy, White);
    list = kit.Scroll(*panel, "Firecracker list", {Edge, Header, Inner, LongestList});
    heads = kit.Rect(*panel, "Family", {Edge, Header, Inner, FamilyHeight});
    heads->Add<Ui::OneSize>();
    panel->object.SetActive(false);
}

void FirecrackerPanel::Show(Content content)
{
    content.standing = InPlace(shown.standing, std::move(content.standing), &Standing::unit);
    content.owned = InPlace(shown.owned, std::move(content.owned), &Owned::product);
    if (shown.together && !content.together) content.together = false;
    shown = content;

    auto& keys = Ui::Screens::Of(panel->world).focus;
    const std::string before = keys.Below(panel->object) ? keys.On()->object.name : "";
    keys.Set(nullptr);
    kit.Clear(*list);
    kit.Clear(*heads);
    buttons.clear();
    faces.clear();
    panel->object.SetActive(true);
    Fit(content);

    if (!content.standing.empty()) {
        Box& heading = Heading("On the ground", content.together ? AllTall : Headline);
        const Place beside{Inner - 136, 0, 130, AllTall};
        if (content.together) {
            auto& all = Command(heading, "Light all", "Light all", beside, does.lightAll);
            all.target->colour = Lights;
            all.SetUsable(*content.together);
        }
    }
    for (const Standing& one : content.standing) AddStanding(one);
    if (!content.owned.empty()) Heading("In your bag", Headline);
    for (const Owned& one : content.owned) AddOwned(one);
    AddFamily(content.family);
    LinkButtons(before, content.together.value_or(false));
    if (keys.On()->object.name == before) focus.Follow(panel->object);    // the list stays where he has scrolled it
}

/// No higher than it must be or the screen is; a long list scrolls.
void FirecrackerPanel::Fit(const Content& content)
{
    std::vector<float> rows;
    if (!content.standing.empty()) rows.push_back(content.together ? AllTall : Headline);
    rows.insert(rows.end(), content.standing.size(), RowTall);
    if (!content.owned.empty()) rows.push_back(Headline);
    rows.insert(rows.end(), content.owned.size(), RowTall);
    const float family = content.family.empty() ? 0 : FamilyHeight + Edge, others = Header + family + Edge;
    const float zoom = ReadingZoom(*panel, Letters, MostZoom), room = panel->Outer()->Size().y / zoom - 2 * Edge;
    const float length = Shown(rows, std::min(LongestList, room - others));
    panel->Pin({1, 0.5f}, {-20, 0}, {Width, others + length});
    panel->scale = Vec2{zoom, zoom};
    for (Box* box = list.Get(); box != panel.Get(); box = box->Outer()) box->extra = Vec2{Inner, length};
    heads->position = Vec2{Edge, -(Header + length + Edge)};
}

void FirecrackerPanel::Hide()
{
    auto& keys = Ui::Screens::Of(panel->world).focus;
    if (keys.Below(panel->object)) keys.Set(nullptr);
    panel->object.SetActive(false);
    shown = {};
}

bool FirecrackerPanel::Pressed() const { return Ui::Screens::Of(panel->world).pointers.Down(panel->object); }

void FirecrackerPanel::Frame()
{
    const bool moved = focus.Follow(panel->object);
    if (Ui::Control* const on = focus.On(); moved && on && on->object.IsUnder(list->object))
        on->object.Above<Ui::ScrollView>()->Reveal(*on->box.Outer(), Headline + Gap);
    for (const Head& head : faces)
        if (head.face && !head.face->texture()) head.face->texture = portraits.Of(head.id);
}

FirecrackerPanel::Box& FirecrackerPanel::Heading(const char* text, float height)
{
    Box& row = kit.Row(*list, text, Inner, height);
    kit.Text(row, text, {4, 0, 240, height}, {16, Gold, true});
    return row;
}

FirecrackerPanel::Box& FirecrackerPanel::Row(const std::string& name, const std::string& note,
                                             const Ui::SpriteRef& picture)
{
    Box& row = kit.Row(*list, name, Inner, RowTall);
    kit.Panel(row, "Back", {0, 0, Inner, RowTall}, RowBack, kit.Rounded);
    auto& image = kit.Panel(row, "Picture", {6, 6, RowTall - 12, RowTall - 12}, White, 6);
    image.sprite = picture ? picture : DeviceArt::Packaged("radodo-fireworks");
    image.way = Ui::Picture::Way::Whole;
    kit.Text(row, name, {68, 8, Inner - 208, 26}, {17, White, true, {0, 0.5f}, 13});
    kit.Text(row, note, {68, 34, Inner - 208, 22}, {14, Note});
    return row;
}

FirecrackerPanel::Button& FirecrackerPanel::Command(Box& parent, const std::string& name, const std::string& label,
                                                    const Place& place, std::function<void()> action)
{
    auto& button = kit.Button(parent, label, place, std::move(action), Places);
    button.object.name = name;
    buttons.push_back(button);
    return button;
}

void FirecrackerPanel::AddStanding(const Standing& one)
{
    using enum Standing::State;
    static constexpr const char* notes[] = {"One moment", "Ready", "Burning. Step back!", "Burnt out",
                                            "Back in your bag"};
    Box& row = Row(one.name, notes[int(one.state)], one.picture);
    if (one.state >= Burning) return;
    const std::string number = " " + std::to_string(one.unit);
    auto& light =
        Command(row, "Light" + number, "Light", {Inner - 136, 10, 80, 44}, [this, one] { does.light(one.unit); });
    light.target->colour = Lights;
    light.SetUsable(one.state == Ready);
    auto& back = kit.Symbol(
        row, "Take back" + number, "trash-2", {Inner - 50, 10, 44, 44}, [this, one] { does.takeBack(one.unit); }, Note);
    buttons.push_back(back);
}

void FirecrackerPanel::AddOwned(const Owned& one)
{
    Box& row = Row(one.name, std::to_string(one.left) + " in bag", one.picture);
    Command(row, "Set down " + one.name, "Set down", {Inner - 136, 10, 130, 44}, [this, one] {
        does.place(one.product);
    }).SetUsable(one.left > 0);
}

void FirecrackerPanel::AddFamily(const std::vector<Guest>& family)
{
    if (family.empty()) return;
    kit.Text(*heads, "Who comes to watch?", {4, 0, 240, 36}, {16, Gold, true});
    const bool allThere = std::ranges::all_of(family, &Guest::invited);
    Command(*heads, "Call everybody", allThere ? "Send home" : "Everybody", {Inner - 126, 0, 126, 36}, does.callAll);
    const float step = Inner / HeadsInARow;
    for (std::size_t i = 0; i < family.size(); i++)
        AddHead(family[i], {step * float(i % HeadsInARow) + (step - Tile.x) / 2,
                            FamilyHead + (Tile.y + 4) * float(i / HeadsInARow), Tile.x, Tile.y});
}

void FirecrackerPanel::AddHead(const Guest& guest, const Place& place)
{
    auto& button = Command(*heads, "Call " + guest.name, "", place, [this, guest] { does.call(guest.member); });
    button.target->colour = guest.invited ? Comes : RowBack;
    auto& face = kit.Picture(button.box, portraits.Of(guest.id), {(place.w - 50) / 2, 2, 50, 50});
    face.part = FaceInPicture;
    faces.push_back({guest.id, face});
    kit.Text(button.box, guest.name, {1, place.h - 26, place.w - 2, 24}, {13, White, false, {0.5f, 0.5f}, 10});
}

/// For keys and gamepads: round from top to bottom. What was chosen stays so when the list is drawn anew.
void FirecrackerPanel::LinkButtons(const std::string& before, std::size_t first)
{
    buttons.push_back(buy);
    buttons.push_back(close);
    std::vector<Button*> order;
    for (const auto& button : buttons)
        if (button->Usable()) order.push_back(button.Get());
    Button* chosen = order[first];
    for (std::size_t i = 0; i < order.size(); i++) {
        order[i]->down = order[(i + 1) % order.size()];
        order[i]->up = order[(i + order.size() - 1) % order.size()];
        if (order[i]->object.name == before) chosen = order[i];
    }
    Ui::Screens::Of(panel->world).focus.Set(chosen);
}

}
