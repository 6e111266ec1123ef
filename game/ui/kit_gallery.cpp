#include "game/ui/kit_gallery.h"

#include "engine/data/files.h"
#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "engine/ui/groups.h"
#include "game/ui/arcade_panel.h"
#include "game/ui/popup_button_feedback.h"

#include <chrono>

namespace KelboGame {

COMPONENT(KitGallery)

namespace {

constexpr Colour Teal{0.05f, 0.47f, 0.45f, 1}, Marigold{1, 0.74f, 0.16f, 1}, Brick{0.84f, 0.32f, 0.26f, 1};
constexpr Colour Night{0.2f, 0.24f, 0.42f, 1}, Plum{0.55f, 0.3f, 0.6f, 1}, White{1, 1, 1, 1};
constexpr Colour Glass{0.05f, 0.07f, 0.1f, 0.72f};
constexpr float Margin = 22, CardTop = 92;

constexpr struct {
    const char *from, *line;
    Colour colour;
} Talk[] = {{"Dadi", "बेटा, मेरा चश्मा कहीं दिखा तुझे?", Teal},
            {"Dorwenna", "Homework pehle, phir video. Samjhe?", Brick},
            {"Mirvan", "Bhai, lag hai. Sab kuch lag hai.", Marigold},
            {"Neka", "वाह, मज़ा आ गया! अब तौलिया उठाओ।", Plum},
            {"Chacha", "Pankha theek kar diya. Aadha.", Teal},
            {"Oskira", "Cricket? Kyun nahi? Kab? Abhi?", Night},
            {"Papa", "Bijli ki 412 unit. Kaun jala raha hai?", Brick},
            {"Chachi", "Padosi ne naya scooter liya, suna?", Marigold}};

}

void KitGallery::Started()
{
    auto& canvas = object.Add<Ui::Canvas>();
    photo = Engine::ReadPhoto("LoadingViews/05-stunts");
    page = canvas.box.New("Page").Fill();
    Build();
}

void KitGallery::Frame()
{
    const auto& screens = Ui::Screens::Of(world);
    const Vec2 size = screens.Size();
    if (upright != (size.y > size.x)) Build();
    safe->anchorLow = screens.Safe().low / size;
    safe->anchorHigh = screens.Safe().high / size;
}

void KitGallery::Build()
{
    const Vec2 size = Ui::Screens::Of(world).Size();
    upright = size.y > size.x;
    page->OnCanvas()->fit = upright ? Ui::Fit::Expand(840, 1960) : Ui::Fit::Expand(1280, 720);
    DeviceUI::Clear(*page);
    kit.emplace(nullptr);
    kit->Theme(dark);
    auto& behind = page->New("Room").Fill().Add<Ui::TextureView>();
    behind.texture = photo;
    auto& veil = page->New("Veil").Fill().Add<Ui::Picture>();
    veil.colour = Colour{0.04f, 0.1f, 0.14f, 0.72f};
    safe = page->New("Safe area").Fill();
    Frame();
    Header();
    cards = safe->New("Cards").Fill();
    cards->SetOffsets({28, 28}, {-28, -CardTop});
    Ui::Box& controls = Card("Controls", 0);
    Buttons(controls);
    Switches(controls, 330);
    Messages(Card("Messages · संदेश", 1));
    Ui::Box& pictures = Card("Pictures", 2);
    Pictures(pictures);
    Popup(pictures, 382);
    kit->Hint = [this](std::string_view text) { told->text = text; };
}

void KitGallery::Header()
{
    auto& title = kit->Text(*safe, "Kelbo Ji", {30, 16, 300, 62}, {46, Marigold, true});
    title.rim = Ui::Label::Rim{0.7f, {0.24f, 0.08f, 0.07f, 1}};
    title.underlay = Ui::Label::Underlay{{0, 0, 0, 0.55f}, {0, -0.9f}, 0.6f, 1.2f};
    told = kit->Text(*safe, "", {260, 26, 400, 42}, {18, White, false});

    Ui::Box& bar = kit->Panel(*safe, "Bar", {}, Glass, 21).box.Pin({1, 1}, {-28, -26}, {330, 42});
    kit->Toggle(bar, "Dark", 16, 1, 128, dark, [this](bool on) {
        dark = on;
        Build();
    });
    bar.object.Child("Dark")->Get<Ui::Label>()->colour = White;
    kit->Button(
        bar, "Build anew", {160, 4, 162, 34},
        [this] {
            const auto start = std::chrono::steady_clock::now();
            Build();
            const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
            told->text = "Built anew in " + Engine::Text::Decimal(took.count(), 2) + " ms";
        },
        Teal);
}

Ui::Box& KitGallery::Card(std::string_view title, int at)
{
    constexpr float Edges[] = {0, 0.31f, 0.665f, 1}, Gap = 20;    // beside each other, or one third above the other
    const Vec2 before = upright ? Vec2{0, at < 2 ? Gap / 2 : 0} : Vec2{at > 0 ? Gap / 2 : 0, 0};
    const Vec2 behind = upright ? Vec2{0, at > 0 ? Gap / 2 : 0} : Vec2{at < 2 ? Gap / 2 : 0, 0};
    Ui::Box& place = cards->New(title);
    place.anchorLow = upright ? Vec2{0, float(2 - at) / 3} : Vec2{Edges[at], 0};
    place.anchorHigh = upright ? Vec2{1, float(3 - at) / 3} : Vec2{Edges[at + 1], 1};
    place.SetOffsets(before, -behind);
    auto& card = place.New("Card").Fill().Add<Ui::Picture>();
    card.colour = kit->Paper;
    card.radius = 22;
    kit->Text(card.box, title, {Margin, 14, 280, 30}, {19, {}, true});
    return card.box;
}

void KitGallery::Buttons(Ui::Box& card)
{
    const float width = card.Size().x - 2 * Margin, half = width / 2 - 5, right = Margin + width / 2 + 5;
    kit->Button(card, "Continue", {Margin, 56, width, 48}, {}, Teal);
    kit->Button(card, "Save", {Margin, 114, half, 44}, {});
    kit->Button(card, "Upload", {right, 114, half, 44}, {}, Marigold);
    kit->Button(
        card, "Press me", {Margin, 168, half, 44},
        [this] { told->text = "Pressed " + std::to_string(++presses) + " times"; }, Brick);
    kit->Button(card, "Disabled", {right, 168, half, 44}, {}, Brick).SetUsable(false);

    const char* const icons[] = {"message-circle", "car-front", "shirt", "camera", "house"};
    for (int i = 0; i < 5; i++) {
        const float left = Margin + float(i) * (width - 52) / 4;
        kit->Button(card, icons[i], {left, 222, 52, 52}, {}, i == 2 ? Teal : Night, icons[i])
            .object.Get<Ui::Picture>()
            ->radius = 26;
        kit->Symbol(card, icons[i], icons[i], {left + 4, 278, 44, 44}, {}, kit->Muted);
    }
}

void KitGallery::Switches(Ui::Box& card, float top)
{
    const float width = card.Size().x - 2 * Margin;
    kit->Toggle(card, "Ghar ki lights", Margin, top, width, true, {});
    kit->Toggle(card, "सूचनाएँ", Margin, top + 42, width, false, {});
    top += 92;
    for (const auto& [icon, value] : {std::pair{"sun", 0.72f}, {"volume-2", 0.35f}}) {
        kit->Icon(card, icon, Margin, top + 4, 22, kit->Muted);
        auto& slider = kit->Slider(card, icon, Margin + 36, top, width - 36, value, {});
        slider.box.Add<DeviceCommitOnRelease>().commit = [this, &slider] {
            told->text = "Kept at " + Engine::Text::Decimal(slider.value(), 2);
        };
        top += 38;
    }
    auto& marked = kit->Text(card, "<b>3 new</b> orders <size=80%>since 9 am</size>", {Margin, top + 4, width, 26});
    marked.markup = true;
    auto& cut =
        kit->Text(card, "A long line that ends in dots without room", {Margin, top + 30, width, 24}, {16, kit->Muted});
    cut.wraps = false;
}

void KitGallery::Messages(Ui::Box& card)
{
    const Vec2 size = card.Size();
    list = kit->Scroll(card, "Contacts", {14, 52, size.x - 28, size.y - 120});
    list->Outer()->Get<Ui::Clip>()->radius = 16;
    for (const auto& [from, line, colour] : Talk) Message(from, line, colour);

    auto& field = kit->Input(card, "Write to everybody", "", {14, size.y - 58, size.x - 84, 44});
    const auto send = [this, &field] {
        if (field.text->empty()) return;
        Message("Tavren", field.text(), Night);
        field.text = "";
        list->Outer()->Outer()->Get<Ui::ScrollView>()->SetPlace(1e6f);
    };
    field.submitted = send;
    kit->Button(card, "Send", {size.x - 60, size.y - 58, 46, 44}, send, Teal, "arrow-up");
}

void KitGallery::Message(std::string_view from, std::string_view line, const Colour& colour)
{
    Ui::Box& row = kit->Row(*list, from, list->Size().x, 68);
    const float width = list->Size().x;
    auto& back = kit->Panel(row, "Back", {0, 0, width, 68}, kit->Surface, 16);
    back.touchable = true;
    back.box.Add<Ui::Button>().target = &back;
    Ui::Box& face = kit->Panel(row, "Face", {12, 11, 46, 46}, colour, 23).box;
    kit->Text(face, from.substr(0, 1), {0, 0, 46, 46}, {22, White, true, {0.5f, 0.5f}});
    kit->Text(row, from, {72, 9, width - 90, 26}, {18, {}, true});
    kit->Text(row, line, {72, 34, width - 88, 24}, {15, kit->Muted}).wraps = false;
}

void KitGallery::Pictures(Ui::Box& card)
{
    const float width = card.Size().x - 2 * Margin;
    Ui::Box& window = kit->Rect(card, "Window", {Margin, 52, width, 168});
    window.Add<Ui::Clip>().radius = 18;
    auto& view = kit->Picture(window, photo, {0, 0, width, 168});
    const float shown = 168 / width * 16 / 9;
    view.part = Engine::Area{{0, 0.5f - shown / 2}, {1, 0.5f + shown / 2}};
    Ui::Box& strip = kit->Panel(window, "Strip", {0, 118, width, 50}, {0.03f, 0.06f, 0.09f, 0.72f}).box;
    kit->Text(strip, "Baithak", {16, 2, 150, 26}, {18, White, true});
    kit->Text(strip, "Live · 3 in the room", {16, 25, 190, 20}, {13, Colour{0.8f, 0.86f, 0.9f, 1}});
    kit->Symbol(strip, "Zoom", "zoom-in", {width - 54, 4, 42, 42}, {}, White);

    auto& fitted = kit->PictureFit(card, photo, {Margin, 230, 124, 70});
    fitted.radius = 10;
    Ui::Box& tiles = kit->Panel(card, "Tiles", {Margin + 136, 230, width - 136, 70}, Night, 14).box;
    const char* const apps[] = {"phone", "video", "map", "wallet"};
    for (int i = 0; i < 4; i++) kit->AppIcon(tiles, apps[i], apps[i], 8 + float(i) * (width - 152) / 4, 17, 36, {});
    kit->Input(card, "Notes", "दूध, ब्रेड\nCall Papa", {Margin, 310, width, 62}, {}, true);
}

void KitGallery::Popup(Ui::Box& card, float top)
{
    const float width = card.Size().x - 2 * Margin;
    auto& panel = kit->Rect(card, "Arcade", {Margin, top, width, 196}).Add<ArcadePanel>();
    panel.colour = Colour{0.06f, 0.09f, 0.13f, 1};
    kit->Text(panel.box, "VELORA CIRCUIT", {22, 16, width - 44, 24}, {14, Marigold, true}).spacing = 14;
    kit->Text(panel.box, "शुभ दीपावली", {22, 42, width - 44, 40}, {27, White, true});
    kit->Text(panel.box, "Texts break at words: अकेले-अकेले किससे बातें करता है?", {22, 82, width - 44, 48},
              {15, Colour{0.65f, 0.73f, 0.76f, 1}, false, {0, 0.5f}, 12});
    auto& go = kit->Button(panel.box, "Let's play", {22, 138, width - 44, 44}, {}, Marigold);
    go.box.Add<PopupButtonFeedback>().pulse = true;
}

}
