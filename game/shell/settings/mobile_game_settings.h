#pragma once

#include "engine/render/grading.h"
#include "engine/render/model.h"
#include "engine/render/render_profile.h"
#include "engine/ui/groups.h"
#include "game/base/mobile_preferences.h"
#include "game/base/vibration.h"
#include "game/character/moment.h"
#include "game/ui/device_ui.h"
#include "game/ui/focus_rim.h"

#include <array>

namespace KelboGame {
class PhoneNotices;
}
namespace KelboGame::Ads {
class Advertisements;
}
namespace KelboGame::Character {
class ThirdPersonMotor;
}

namespace KelboGame::Shell {

/// The settings: a button in the corner and a menu that edits the player's record in place. While it is open the game
/// stands still; what was changed counts when it closes.
class MobileGameSettings final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Character::PlayerControls> player;
    bool previewMobile = false;                                        // computers draw as phones do
    std::vector<Engine::Ref<Engine::Render::Model>> bakedOccluders;    // shown however far away they are

    /// A global value: 1 while surfaces do with less.
    static constexpr const char* SurfaceBudget = "_KelboMobileSurfaceBudget";

    static inline bool IsOpen = false;
    bool Shown() const { return taken.has_value(); }
    bool GameReadyForReturn() const;    // somebody plays
    bool GameControlsEnabled() const;

    bool Open();    // false while something else has the player
    void Close() { CloseMenu(false); }
    void Apply();    // the record, to everything that it is about

    static constexpr int Order = 300;    // screens in front of it take Escape first
    void Started() override;
    void Frame() override;
    void Paused(bool on) override;
    void Disabled() override;
    void LowMemory() override;
    void Destroyed() override;

private:
    using Box = Engine::Ui::Box;
    using Values = MobilePreferences::Values;

    // mobile_game_settings.cpp: when it is open
    bool PlayerBusy() const;    // the player does something that a menu would spoil
    void PlaceButton();
    void CloseMenu(bool explicitApply);    // by the button that says so
    void FinishClose();
    void Layout();
    void Animate();

    // mobile_game_settings_ads.cpp: what they have to do with the menu
    void AddUnaskedAds();
    bool AdRuns() const;
    Engine::Sequence PrepareAdsAtStartup();
    void OfferPrivacy();
    void AfterApply();

    // mobile_game_settings_pages.cpp: what it shows
    void Build();
    void BuildOptions();
    void RebuildOptions();
    void SelectTab(int tab);
    void Reset();
    void UpdateGraphicsDescription();
    void ShowPerformanceWarning();
    void BuildPerformanceWarning();
    void DismissPerformanceWarning();
    void UseBestSettings();

    // mobile_game_settings_rendering.cpp: how the world is drawn
    void ConfigureRendering();
    void ConfigureBrightness();
    void ApplyBrightness(float stops);
    void RestoreRendering();

    // mobile_game_settings_presets.cpp: what the three tiers may cost
    void ApplyGraphicsPreset(int quality);
    void UpdateInteriorShadows(int quality, bool force);
    bool MemorySuffices() const;
    int TextureLimit(int quality) const;

    // mobile_game_settings_rows.cpp: a line of a page
    struct Range {
        float least, most;
    };
    struct Choice {
        const char* name;
        std::function<void()> choose;
    };
    void Slider(Box& page, const char* label, float y, Range range, float Values::*value);
    void Toggle(Box& page, const char* label, float y, bool on, std::function<void(bool)> set);
    void Options(Box& page, const char* label, float y, int chosen, std::vector<Choice> choices);

    Engine::Ref<Character::OrbitCamera> orbit;
    Engine::Ref<PhoneNotices> phone;
    Engine::Ref<Ads::Advertisements> ads;

    std::optional<DeviceUI> ui;
    Engine::Ref<Box> safe, panel, openButton, modal, performanceWarning, adPrivacy;
    Engine::Ref<Engine::Ui::Fade> fade;
    Engine::Job<Engine::TextureRef> sceneryComing;
    Engine::Ref<Engine::Ui::TextureView> scenery;    // its picture is there while the menu is
    Engine::Ref<Engine::Ui::Label> actionCaption, graphicsDescription;
    std::array<Engine::Ref<Box>, 3> tabs, tabButtons;
    int selectedTab = 0;
    FocusRim focus;
    float fitted = 1, shown = 0;    // scale of the panel on this screen; share of its way in
    Engine::Vec2 lastSize;
    Engine::Area lastArea;
    std::optional<bool> buttonDriving;    // what the button's place was chosen for

    std::optional<Character::TakenOver> taken;    // while the menu is open
    struct Found {                                // before the settings took the rendering over
        Engine::Render::RenderProfile profile;
        std::optional<Engine::Render::Value> surfaceBudget;
        float longestFrame, farClip, fogStart, fogEnd;
    };
    std::optional<Found> found;
    struct ExposureSource {
        Engine::Ref<Engine::Render::Grading> volume;
        float authored;
    };
    std::vector<ExposureSource> exposureSources;
    Engine::Ref<Engine::Render::Grading> look, exposure;    // of the play scene; where it sets none
    int appliedQuality = -1;
    bool houseShadows = false, showroomShadows = false, memoryPressure = false;
    double returnedAt = -1;        // from the background, in real time
    double nextShadowCheck = 0;    // unscaled time

    bool settingsDirty = false;
    std::string openedValues;
    bool openedVibration = true;

public:
    FIELDS(MobileGameSettings, player, previewMobile, bakedOccluders, Shown, GameControlsEnabled)
};

}
