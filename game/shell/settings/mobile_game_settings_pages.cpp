/*
 * Builds the menu's window and its three pages, and the warning about demanding graphics. Each
 * control writes straight into the preferences or the vibration setting, and it gets its state
 * when it is built, so changes made from elsewhere show only after RebuildOptions. The window, the
 * tab buttons and the warning are built once and stay; only the contents of the pages are cleared
 * and made anew. BuildOptions needs the pages from Build, and SelectTab decides which of them is
 * seen.
 */
#include "game/shell/settings/mobile_game_settings.h"

#include "engine/data/preferences.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "game/base/advertisements.h"
#include "game/base/mobile_device_quality.h"
#include "game/character/touch_disc.h"
#include "game/ui/layers.h"

namespace KelboGame::Shell {

using namespace Engine;
using Quality = MobileDeviceQuality;

namespace {

// Names and icons share an index with `tabs` and `tabButtons`, and BuildOptions fills the pages by
// the same numbers.
constexpr const char* TabNames[] = {"Controls", "Display", "Audio"};
constexpr const char* TabIcons[] = {"hand", "monitor", "volume-2"};
// Indexed by tier, as are the sentences below, so both must keep the order from Low to High.
constexpr const char* TierNames[] = {"Low", "Balanced", "High"};
constexpr const char* TierSentences[] = {"Lighter shadows and simpler distant detail.",
                                         "A balance of visual detail and performance.",
                                         "Sharper shadows and higher detail."};
constexpr const char* MayDrop = "Higher graphics or 60 FPS may cause frame drops and extra heat on this phone.\n"
                                "Keep your choice, or use the recommended settings.";

constexpr Colour White{1, 1, 1, 1}, Back{0.075f, 0.08f, 0.09f, 1}, Quiet{0.2f, 0.21f, 0.23f, 1};
constexpr Colour Go{0.13f, 0.43f, 0.38f, 1}, Chosen{0.15f, 0.38f, 0.33f, 1}, Other{0.17f, 0.18f, 0.2f, 1};
constexpr Colour Scenery{1, 1, 1, 0.34f};    // the town shines through a little
constexpr Vec2 Middle{0.5f, 0.5f};

}

void MobileGameSettings::Build()
{
    ui.emplace(world.First<DeviceArt>());
    ui->Theme(true);
    Object& sheet = world.Create("Game settings", &object);
    auto& canvas = sheet.Add<Ui::Canvas>();
    canvas.order = Layer::Settings;

    safe = canvas.box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    auto& button = ui->Button(
        *safe, "Game settings", {0, 0, 48, 48}, [this] { Open(); }, Colour{0.06f, 0.07f, 0.08f, 0.78f}, "settings");
    openButton = button.box;
    openButton->anchorLow = openButton->anchorHigh = Vec2{1, 1};
    openButton->pivot = Middle;
    openButton->Get<Ui::Picture>()->radius = 14;
    // Held by its middle, so the icon stays centred when PlaceButton changes the button from 48 to
    // 56 units.
    auto& sign = *openButton->object.Child("settings")->Get<Box>();
    sign.anchorLow = sign.anchorHigh = sign.pivot = Middle;
    sign.position = Vec2{};

    auto& shield = canvas.box.New("Settings input shield").Fill().Add<Ui::Picture>();
    shield.colour = Back;
    modal = shield.box;
    fade = modal->Add<Ui::Fade>();
    modal->Add<Ui::Spread>().rows = true;
    auto& view = modal->New("Scenery").Fill().Add<Ui::TextureView>();
    view.colour = Scenery;
    view.touchable = false;
    scenery = view;
    // The scenery fills the whole screen, while everything to be read or touched goes in this
    // second box with a touch area of its own.
    Box& content = modal->New("Settings safe content").Fill();
    content.Add<Character::TouchSafeArea>();
    auto& back = ui->Panel(content, "Settings panel", {0, 0, 760, 526}, Colour{0.075f, 0.08f, 0.09f, 0.99f}, 22);
    panel = back.box;
    panel->anchorLow = panel->anchorHigh = panel->pivot = Middle;
    panel->position = Vec2{};

    ui->Text(*panel, "SETTINGS", {28, 18, 360, 38}, {27, White, true});
    ui->Button(
        *panel, "Close settings", {686, 16, 48, 48}, [this] { Close(); }, Other, "x");
    // Three tabs 228 wide with gaps of 8 start at 28, 264 and 500. The last ends at 728, short of
    // the panel's 760.
    for (int i = 0; i < int(tabs.size()); i++) {
        const auto at = std::size_t(i);
        tabButtons[at] =
            ui->Button(
                  *panel, TabNames[at], {28 + 236 * float(i), 76, 228, 44}, [this, i] { SelectTab(i); }, Other)
                .box;
        ui->Icon(*tabButtons[at], TabIcons[at], 16, 11, 22, White);
        tabs[at] = ui->Rect(*panel, std::string(TabNames[at]) + " options", {28, 136, 704, 298});
    }
    ui->Button(
        *panel, "Reset", {28, 458, 128, 44}, [this] { Reset(); }, Quiet);
    // The button uses `ads` without asking whether there are any. That holds because it stays
    // hidden until OfferPrivacy has found ads that require the options.
    adPrivacy = ui->Button(
                      *panel, "Ad privacy", {280, 458, 180, 44}, [this] { ads->ShowPrivacyOptions(); }, Quiet)
                    .box;
    adPrivacy->object.SetActive(false);
    auto& action = ui->Button(
        *panel, "Resume", {560, 458, 172, 44}, [this] { CloseMenu(true); }, Go);
    // Kept because the words change: Open writes "Resume", and the first change makes it "Apply".
    actionCaption = action.object.Below<Ui::Label>();

    BuildOptions();
    SelectTab(0);
    modal->object.SetActive(false);
}

// Remembers the tab as well, for Open and DismissPerformanceWarning to put the focus on, and for
// RebuildOptions to return to.
void MobileGameSettings::SelectTab(int tab)
{
    selectedTab = tab;
    for (int i = 0; i < int(tabs.size()); i++) {
        tabs[std::size_t(i)]->object.SetActive(i == tab);
        tabButtons[std::size_t(i)]->Get<Ui::Picture>()->colour = i == tab ? Chosen : Other;
    }
}

void MobileGameSettings::BuildOptions()
{
    const Values& now = MobilePreferences::Current();
    // Makes a setter for one yes-or-no field. It asks for the current record at every press and
    // holds no reference to it.
    const auto flag = [](bool Values::*field) {
        return [field](bool on) { MobilePreferences::Current().*field = on; };
    };
    Box &controls = *tabs[0], &display = *tabs[1], &audio = *tabs[2];
    Slider(controls, "Look sensitivity", 0, {0.35f, 2.5f}, &Values::look);
    Slider(controls, "Driving look sensitivity", 56, {0.35f, 2.5f}, &Values::drivingLook);
    Slider(controls, "Camera distance", 112, {0.8f, 1.25f}, &Values::cameraDistance);
    Toggle(controls, "Automatic camera follow", 174, now.autoFollow, flag(&Values::autoFollow));
    Toggle(controls, "Invert vertical look", 230, now.invertY, flag(&Values::invertY));

    // Auto comes first, so each tier stands one place after its number: Balanced is tier 1 and
    // choice 2. Choosing Auto leaves the stored tier as it was.
    std::vector<Choice> tiers{{"Auto", [] { MobilePreferences::Current().autoGraphics = true; }}};
    for (int tier = Quality::Low; tier <= Quality::High; tier++)
        tiers.push_back({TierNames[tier], [this, tier] {
                             MobilePreferences::Current().autoGraphics = false;
                             MobilePreferences::Current().graphics = tier;
                             // Asked for at every tier above Low; ShowPerformanceWarning itself
                             // decides whether this phone needs it.
                             if (tier > Quality::Low) ShowPerformanceWarning();
                         }});
    Options(display, "Graphics", 0, now.autoGraphics ? 0 : now.graphics + 1, std::move(tiers));
    // The comparison serves as the index: 60 gives 1, the second choice, and any other rate gives
    // 0.
    Options(display, "Frame rate", 56, now.frameRate == 60,
            {{"30 FPS", [] { MobilePreferences::Current().frameRate = 30; }},
             {"60 FPS", [this] {
                  MobilePreferences::Current().frameRate = 60;
                  ShowPerformanceWarning();
              }}});
    Toggle(display, "2x MSAA (smoother edges)", 112, now.msaa2x, flag(&Values::msaa2x));
    Slider(display, "Brightness", 168, {-0.35f, 0.35f}, &Values::brightness);
    graphicsDescription = ui->Text(display, "", {0, 222, 704, 70}, {16, ui->Muted});
    graphicsDescription->object.name = "Graphics preset explanation";
    UpdateGraphicsDescription();

    Slider(audio, "Master volume", 0, {0, 1}, &Values::volume);
    // Vibration isn't part of the record, which is why Open, CloseMenu and Reset each deal with it
    // separately.
    Toggle(audio, "Vibration", 72, Vibration::On(world), [this](bool on) { Vibration::Set(world, on); });
}

// Clearing takes the old description label along with the rows; BuildOptions sets
// `graphicsDescription` to the new one.
void MobileGameSettings::RebuildOptions()
{
    for (const auto& page : tabs) DeviceUI::Clear(*page);
    BuildOptions();
    SelectTab(selectedTab);
}

// With the menu open, Apply only marks the change, so the defaults take effect on closing like any
// other edit.
void MobileGameSettings::Reset()
{
    MobilePreferences::Defaults();
    Vibration::Set(world, true);
    Apply();
    RebuildOptions();
}

void MobileGameSettings::UpdateGraphicsDescription()
{
    const int tier = MobilePreferences::EffectiveGraphics();
    // On Android the texture limit is set with the first preset and then left alone. Starting on
    // Low with a limit of 1 and choosing High, which wants 0, makes the two differ, and the text
    // says that textures wait for the next launch.
    const bool later = Platform::Device::Of(world).android && appliedQuality >= 0 &&
                       Render::Picture::Of(world).Profile().textureLimit != TextureLimit(tier);
    graphicsDescription->text =
        std::string(MobilePreferences::Current().autoGraphics ? "Auto selects " : "Selected: ") + TierNames[tier] +
        ". " + TierSentences[tier] +
        (later ? "\nTexture detail updates next launch."
               : "\nResolution adjusts during play to help keep movement smooth.");
}

// Built the first time it is needed, then only hidden and shown again.
void MobileGameSettings::ShowPerformanceWarning()
{
    if (!Quality::NeedsPerformanceWarning()) return;
    if (performanceWarning) performanceWarning->object.SetActive(true);
    else BuildPerformanceWarning();
    Ui::Screens::Of(world).focus.Set(performanceWarning->object.Below<Ui::Button>());
}

void MobileGameSettings::BuildPerformanceWarning()
{
    // Lies on the panel and not on a page, so RebuildOptions doesn't clear it away. It covers the
    // whole 760 by 526 and takes touches, which keeps the settings behind it from being pressed.
    auto& veil = ui->Panel(*panel, "Performance warning", {0, 0, 760, 526}, Colour{0, 0, 0, 0.7f}, 22);
    veil.touchable = true;
    performanceWarning = veil.box;
    // Centred by its numbers: (760 - 632) / 2 = 64 and (526 - 330) / 2 = 98. A change of size
    // needs a new position.
    auto& card = ui->Panel(veil.box, "Performance warning card", {64, 98, 632, 330}, Colour{0.1f, 0.12f, 0.14f, 1}, 16);
    card.touchable = true;
    auto& shadow = card.box.Add<Ui::DropShadow>();
    shadow.colour = Colour{0, 0, 0, 0.45f};
    shadow.offset = Vec2{0, -6};
    auto& notice = ui->Panel(card.box, "Performance notice", {28, 26, 48, 48}, Colour{0.38f, 0.29f, 0.12f, 1}, 12);
    ui->Text(notice.box, "!", {0, 0, 48, 48}, {28, Colour{1, 0.78f, 0.36f, 1}, true, Middle});
    ui->Text(card.box, "Performance may drop", {92, 26, 420, 48}, {25, White, true});
    ui->Button(
        card.box, "Keep selected settings", {560, 22, 44, 44}, [this] { DismissPerformanceWarning(); },
        Colour{0.19f, 0.22f, 0.25f, 1}, "x");
    ui->Text(card.box, MayDrop, {28, 96, 576, 86}, {18, ui->Muted});
    // Fixed words, not read from the settings; they have to be kept in step with
    // UseRecommendedDisplay.
    ui->Text(card.box, "Recommended: Auto (Low)  /  30 FPS  /  MSAA off", {28, 190, 576, 32},
             {16, Colour{0.54f, 0.86f, 0.75f, 1}});
    ui->Button(
        card.box, "Set Best Settings for You", {28, 246, 576, 56}, [this] { UseBestSettings(); },
        Colour{0.13f, 0.43f, 0.36f, 1});
}

// FinishClose calls this whether or not there is a warning. The early return keeps the focus where
// it is when none is showing.
void MobileGameSettings::DismissPerformanceWarning()
{
    if (!performanceWarning || !performanceWarning->object.IsActive()) return;
    performanceWarning->object.SetActive(false);
    Ui::Screens::Of(world).focus.Set(tabButtons[std::size_t(selectedTab)]->Get<Ui::Button>());
}

// The record changes first, so the rebuilt rows show the recommended values. The focus survives
// the rebuild, because it goes to a tab button and those aren't cleared.
void MobileGameSettings::UseBestSettings()
{
    MobilePreferences::UseRecommendedDisplay();
    DismissPerformanceWarning();
    RebuildOptions();
    Apply();
}

}
