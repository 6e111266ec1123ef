#pragma once

#include "engine/core/job.h"
#include "engine/ui/groups.h"
#include "game/character/moment.h"
#include "game/character/player_controls.h"
#include "game/ui/device_ui.h"

namespace KelboGame {
class PhoneNotices;
}
namespace KelboGame::Family {
class FamilyLife;
}

namespace KelboGame::Shell {

/// Tells once for each version what it brought, in the first calm moment. The game stands still meanwhile.
class MobileWhatsNew final : public Engine::Component {
public:
    static constexpr const char* SeenVersionKey = "KelboGame.WhatsNew.SeenVersion.v1";
    static inline bool IsOpen = false;

    void Initialize(Engine::Ref<Character::PlayerControls> whose, Engine::Ref<DeviceArt> from);
    bool Pending() const;

    void Started() override;
    void Frame() override;
    void Disabled() override { Release(); }

private:
    using Box = Engine::Ui::Box;

    // mobile_whats_new.cpp: when it is open, and which page
    Engine::Sequence WaitForCalm();
    bool Calm() const;
    void Show();
    void ShowPage(int index);
    void TakePoster();
    void BackOrSkip();
    void Navigate(int direction);
    void Finish();
    void Release();
    void Animate();

    // mobile_whats_new_page.cpp: what it looks like
    void Build();
    void BuildPage(Box& card);
    void BuildFooter(Box& card);
    void Layout();
    void FillPage();

    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<DeviceArt> art;
    Engine::Ref<PhoneNotices> phone;
    Engine::Ref<Family::FamilyLife> family;

    std::optional<DeviceUI> ui;
    Engine::Ref<Engine::Object> root;
    Engine::Ref<Box> safe, fit, card;
    Engine::Ref<Engine::Ui::Fade> visibility, pageGroup;
    Engine::Ref<Engine::Ui::TextureView> picture;
    Engine::Ref<Engine::Ui::Label> tag, title, body, hint, appDestination, counter, backLabel, forwardLabel;
    Engine::Ref<Engine::Ui::Picture> hintIcon;
    std::vector<Engine::Ref<Engine::Ui::Picture>> dots;
    Engine::Ref<Engine::Ui::Button> back, forward, getApp;
    Engine::Vec2 viewport;
    Engine::Area area;    // of the screen when it was laid out

    std::optional<Character::TakenOver> taken;    // while it is open
    int page = 0;
    Engine::Job<Engine::TextureRef> poster;    // on its way: until it is there nobody turns the page
    float shown = 0, pageShown = 0;            // seconds since they began to appear

public:
    FIELDS(MobileWhatsNew, Pending)
};

}
