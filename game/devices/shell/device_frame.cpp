#include "engine/data/dates.h"
#include "engine/ui/one_size.h"
#include "game/character/touch_disc.h"
#include "game/devices/creator/tripod_camera_experiment.h"
#include "game/devices/shell/device_page.h"
#include "game/ui/layers.h"
#include "game/ui/reading_zoom.h"

/// What lies around the page: the phone itself, and what one sees while it is away.
namespace KelboGame::Devices {

using Character::Busy;

namespace {

constexpr Colour White{1, 1, 1, 1}, Unseen{0, 0, 0, 0}, Glass{0.055f, 0.065f, 0.08f, 0.96f};
constexpr Colour Metal{0.12f, 0.14f, 0.16f, 1}, Bezel{0.018f, 0.022f, 0.028f, 1};
constexpr Vec2 Middle{0.5f, 0.5f};
constexpr float ScreenHeight = 864;    // units of the sheet, as wide as the screen is
constexpr float LargestPhone = 1.2f;
// Units over and under it, and how many of them are under it. On a phone's screen letters are small, but a swipe from its
// upper edge is the system's own.
constexpr Vec2 Free{76, 18}, FreeOnPhone{46, 6};
constexpr float Rim = 6;    // units around it when it has the whole screen
constexpr float Corner = 28;
constexpr float StatusRow = 36;
constexpr float Offered = 35, Beside = 222;    // where buttons stand in the middle: above the edge, from each other
constexpr float Notice = 600, Lined = 46;      // is wide; and high for each line
constexpr float NoticeLetters = 18;
constexpr Vec2 Offer{210, 52};                 // such a button
constexpr float Words = 90, OverWords = 40;    // of the family, and what is free below and above them
constexpr float Dashboard = 226;               // high are a driver's buttons above, on the longest phone
constexpr float Instruments = 156;             // and those below: two lines fit between them and a result's card

}

void DeviceShell::BuildSheets()
{
    const auto add = [this](const char* name) -> Ui::Canvas& {
        auto& canvas = life.world.Create(name, &life.object).Add<Ui::Canvas>();
        canvas.order = Layer::Phone;
        canvas.fit = Ui::Fit::Match(1536, ScreenHeight, 1);
        return canvas;
    };
    phoneSheet = add("Phone in hand");    // below the toasts
    Ui::Box& room = phoneSheet->box.New("Safe area").Fill();
    room.Add<Character::TouchSafeArea>();
    phone = room.New("Phone");
    phone->object.SetActive(false);

    sheet = add("Digital life interface");
    safe = sheet->box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    hud = safe->New("Device controls").Fill();
    auto& open = ui.Button(
        *hud, "Open phone", {0, 0, 60, 60}, [this] { life.TogglePhone(); }, Colour{0.1f, 0.13f, 0.16f, 0.9f},
        "smartphone");
    open.box.Pin({1, 0}, {-14, 14}, {60, 60});    // clear of the thumb that jumps, on any screen
    open.box.Get<Ui::Picture>()->radius = Card;
    openPhone = open;

    sitDown = ui.Button(
        *hud, "Sit and work", {0, 0, Offer.x, Offer.y}, [this] { life.UseLaptop(); }, Colour{0.12f, 0.32f, 0.62f, 1});
    sitDown->box.Pin({0.5f, 0}, {0, Offered}, Offer);
    sitDown->offered = true;

    takePhone = ui.Button(
        *safe, "Take phone", {0, 0, Offer.x, Offer.y}, [this] { life.Tripod()->TryPickup(); },
        Colour{0.1f, 0.26f, 0.25f, 1});
    takePhone->box.Pin({0.5f, 0}, {0, Offered}, Offer);
    takePhone->offered = true;

    toastRoot = ui.Panel(*safe, "Notification", {}, Glass, DeviceUI::Rounded).box;
    toastRoot->Pin({0.5f, 0}, {0, 94}, {Notice, Lined});
    toast = ui.Text(*toastRoot, "", {}, {NoticeLetters, White, true, Middle, 15});
    toast->box.Fill().SetOffsets({12, 0}, {-12, 0});
    hint = ui.Text(*safe, "", {}, {15, White, false, Middle});
    hint->box.Pin({1, 0}, {-26, 0}, {310, 18});
    ui.Hint = [this](std::string_view text) { hint->text = text; };
}

void DeviceShell::BuildPhone()
{
    DeviceUI::Clear(*phone);
    const float w = lying ? 682 : 332, h = lying ? 392 : 682, c = w - 18, d = h - 22;
    phone->Pin({1, 0}, phone->position, {w, h});
    ui.Panel(*phone, "Metal frame", {0, 0, w, h}, Metal, Corner + 3).touchable = true;
    ui.Panel(*phone, "Bezel", {3, 3, w - 6, h - 6}, Bezel, Corner);
    display = ui.Panel(*phone, "Display", {9, 10, c, d}, ui.Paper, Corner - 6);
    display->touchable = true;
    Ui::Box& on = display->box;
    on.Add<Ui::Clip>().radius = Corner - 6;
    on.Add<Ui::Handheld>();

    wallpaper = ui.Picture(on, life.art->Wallpaper(), {0, 0, c, d});
    wallpaper->part = Engine::Area{{0.3f, 0}, {0.7f, 1}};
    tone = ui.Panel(on, "Wallpaper tone", {0, 0, c, d}, Unseen);
    body = ui.Rect(on, "App content", {0, StatusRow, c, lying ? 292.f : 577.f});
    arriving = body->Add<Ui::Fade>();
    body->Add<Ui::OneSize>();
    shade.Build(on);
    BuildStatusRow(on);
    BuildNavigation(on);
    dim = ui.Panel(on, "Brightness", {0, 0, c, d}, Unseen);

    const DeviceUI::Place away =
        Held() && !lying ? DeviceUI::Place{-48, 2, 42, 42} : DeviceUI::Place{w - 40, -40, 40, 30};
    const Colour back{0.06f, 0.07f, 0.08f, 0.9f};
    putAway = ui.Button(
                    *phone, "Put phone away", away, [this] { life.State().ClosePhone(); }, back, "x")
                  .box;
}

bool DeviceShell::Held() const { return Ui::Screens::Of(life.world).millimetre > 0; }

void DeviceShell::BuildStatusRow(Ui::Box& on)
{
    const float c = on.extra->x;
    time = ui.Text(on, "", {17, 6, 105, 26}, {14, {}, true});
    signal = ui.Icon(on, "signal", c - 94, 10, 17);
    wifi = ui.Icon(on, "wifi", c - 72, 10, 17);
    battery = ui.Icon(on, "battery-full", c - 45, 9, 23);
    ui.Panel(on, "Camera cutout", {c / 2 - 6, 10, 12, 12}, {0, 0, 0, 1}, 6);
}

void DeviceShell::BuildNavigation(Ui::Box& on)
{
    const float c = on.extra->x, d = on.extra->y;
    const auto add = [&](const char* name, const char* icon, float at, DeviceUI::Action click) {
        auto& symbol = ui.Symbol(on, name, icon, {at * c - 27, d - 44, 54, 38}, std::move(click), White);
        navigation.emplace_back(symbol.box.object.Child(icon)->Get<Ui::Picture>());
    };
    navigation.clear();
    add("Recent apps", "menu", 0.17f, [this] { life.State().OpenApp("Recent", true); });
    add("Home", "circle", 0.5f, [this] { life.State().Home(); });
    add("Back", "chevron-left", 0.83f, [this] { life.State().Back(); });
}

void DeviceShell::ShowAround()
{
    const auto& moment = Character::Moment::Of(life.world);
    hud->object.SetActive(reveal <= 0 && life.MayOpenPhone() && !moment.Is(Busy::Driving | Busy::Talk));
    const bool answers = moment.Is(Busy::PetTalk);    // those come first on a gamepad
    openPhone->offered = !answers;
    if (answers) Ui::Screens::Of(life.world).focus.Leaving(openPhone->object);
    sitDown->object.SetActive(life.MayUseLaptop());
    const auto* tripod = life.Tripod();
    takePhone->object.SetActive(tripod && reveal <= 0 && !moment.Is(Busy::Talk) && tripod->CanPickup());
    takePhone->box.position = Vec2{sitDown->object.IsActive() ? Beside : 0, Offered};
    if (toast->text() != life.State().Toast()) Tell(life.State().Toast());
    const bool covered = moment.Is(Busy::Shop) && !moment.Is(Busy::Driving);    // by the shop's own screen
    toastRoot->object.SetActive(!toast->text->empty() && !covered);
    const float highest = safe->Size().y - toastRoot->extra->y;
    float height = OverWords + Words * SubtitleZoom(*safe);
    if (life.LaptopOpen()) height = highest - Rim;    // not on a field
    else if (moment.Is(Busy::Driving)) height = moment.Is(Busy::Activity) ? Instruments : highest - Dashboard;
    else if (moment.Is(Busy::Talk | Busy::PetTalk)) height = highest - Rim;    // not on what is said
    toastRoot->position = Vec2{BesidePhone(), height};
}

/// Where letters are small, a long notice has two lines.
void DeviceShell::Tell(const std::string& notice)
{
    toast->text = notice;
    const float wanted = toast->Wanted(Ui::Typesetter::Endless).x * ReadingZoom(*toastRoot, NoticeLetters, 2);
    toastRoot->extra = Vec2{Notice, wanted > Notice - 24 ? 1.6f * Lined : Lined};
}

float DeviceShell::BesidePhone() const
{
    const bool out = phone->object.InPlay() && !(page && page->FillsScreen());
    if (!out && !panelLeft) return 0;
    const float left = std::min(out ? PhoneScreenBounds().low.x : INFINITY, panelLeft.value_or(INFINITY));
    const float whole = safe->Size().x;
    const float free = (left - safe->Corners()[0].x) / safe->OnCanvas()->Scale();
    return std::clamp(free - (whole + Notice) / 2, (Notice - whole) / 2, 0.f);
}

/// Raised, it stands in the corner under the right thumb; lowered, it has slid out of view.
void DeviceShell::PlacePhone()
{
    const Vec2 room = safe->Size(), size = phone->extra;
    const Vec2 free = Held() && !lying ? FreeOnPhone : Free;
    Vec2 corner{20, free.y};
    float scale = std::min({LargestPhone, (room.x - 48) / size.x, (room.y - free.x) / size.y});
    if (lying && Character::Moment::Of(life.world).Is(Busy::Driving)) scale = std::min(scale, 0.45f * room.x / size.x);
    if (page && page->FillsScreen()) {
        corner = {Rim, Rim};
        scale = std::min((room.x - 2 * Rim) / size.x, (room.y - 2 * Rim) / size.y);
    }
    scale = std::max(scale, 0.1f);
    phoneSheet->fit = Ui::Fit::Pixels(sheet->Scale() * scale);
    const float away = (1 - reveal) * (1 - reveal);    // it arrives gently
    phone->position = Vec2{-corner.x, corner.y - away * (scale * size.y + 70)} / scale;
}

Engine::Area DeviceShell::PhoneScreenBounds() const
{
    if (!phone->object.InPlay()) return {};
    const auto corners = phone->Corners();
    return {corners[0], corners[2]};
}

std::optional<float> DeviceShell::PhoneLeftEdge() const
{
    if (!phone->object.InPlay()) return {};
    return std::min(phone->Corners()[0].x, putAway->Corners()[0].x);
}

void DeviceShell::ShowClock()
{
    const std::int64_t now = Engine::Dates::Local();
    if (minute == now / (60 * Engine::Dates::Second)) return;
    minute = now / (60 * Engine::Dates::Second);
    clock = Engine::Dates::Show(now, "HH:mm");
}

void DeviceShell::ShowStatus()
{
    const DeviceSave& data = life.Library().data;
    const Colour quiet{0.6f * ui.Muted.r, 0.6f * ui.Muted.g, 0.6f * ui.Muted.b, 0.6f};
    const Colour& shown = shade.IsOpen() ? White : ink;
    display->colour = Lerp(ground, DeviceShade::Sheet, shade.Reveal());
    time->text = clock;
    time->colour = shown;
    battery->colour = shown;
    for (const auto& symbol : navigation) symbol->colour = shown;
    wifi->colour = data.Online() ? shown : quiet;
    signal->colour = data.airplane ? quiet : shown;
    dim->colour = Colour{0, 0, 0, 0.6f * (1 - data.brightness)};
}

}
