#include "game/shell/settings/mobile_whats_new.h"

#include "engine/core/at_start.h"
#include "engine/core/log.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "game/base/phone_notices.h"
#include "game/family/household/family_life.h"
#include "game/shell/settings/mobile_game_settings.h"
#include "game/shell/settings/release_notes.h"

namespace KelboGame::Shell {

using namespace Engine;

COMPONENT(MobileWhatsNew)

namespace {

const AtStart reset(AtStart::Reset, [] { MobileWhatsNew::IsOpen = false; });

constexpr double AsksEvery = 0.15;    // seconds
constexpr float ComesIn = 0.2f, PageComesIn = 0.14f, SmallAtFirst = 0.97f;

}

void MobileWhatsNew::Initialize(Ref<Character::PlayerControls> whose, Ref<DeviceArt> from)
{
    controls = whose;
    art = from;
}

/// Where nothing can be remembered, it would come again and again.
bool MobileWhatsNew::Pending() const
{
    const std::string& version = Platform::Device::Of(world).appVersion;
    auto* store = world.Made<Preferences>();
    return store && !version.empty() && version != store->Text(SeenVersionKey);
}

void MobileWhatsNew::Started()
{
    if (!controls || !Pending()) return SetEnabled(false);
    phone = world.First<PhoneNotices>();
    family = world.First<Family::FamilyLife>();
    Character::Moment::Of(world).Ask(*this, Character::Busy::Settings, [] { return IsOpen; });
    Start(WaitForCalm());
}

Sequence MobileWhatsNew::WaitForCalm()
{
    while (!Calm()) co_await RealSeconds(AsksEvery);
    if (Pending()) Show();
    else SetEnabled(false);
}

bool MobileWhatsNew::Calm() const
{
    using Character::Busy;
    constexpr Busy Elsewhere = Busy::Loading | Busy::Settings | Busy::Advertisement | Busy::Shop | Busy::Recovery |
                               Busy::Activity | Character::AnyDevice;
    if (!controls || !controls->readDevices || Character::Moment::Of(world).Is(Elsewhere)) return false;
    return !(phone && !phone->Ready()) && !(family && family->Live() && !family->Ready());
}

void MobileWhatsNew::Show()
{
    if (IsOpen) return;
    using Character::TakenOver;
    taken.emplace(*controls, TakenOver::Input | TakenOver::Time | TakenOver::Sound);
    IsOpen = true;
    if (family) family->CancelConversation();
    shown = 0;
    Build();
    Layout();
    ShowPage(0);
    Animate();
}

void MobileWhatsNew::ShowPage(int index)
{
    page = index;
    FillPage();
    back->SetUsable(page == 0);    // skipping needs no picture
    forward->SetUsable(false);
    getApp->SetUsable(false);
    pageShown = 0;
    poster = Background([name = std::string(ReleaseNotes[page].poster)] { return ReadPhoto("ReleaseNotes/" + name); });
}

void MobileWhatsNew::TakePoster()
{
    picture->texture = TakePhoto(poster);
    for (const auto& button : {back, forward, getApp}) button->SetUsable(true);
    Ui::Screens::Of(world).focus.Set(forward.Get());    // Enter and the gamepad turn the page
}

void MobileWhatsNew::Frame()
{
    if (!taken) return;
    const Ui::Screens& screens = Ui::Screens::Of(world);
    if (screens.Size() != viewport || screens.Safe() != area) Layout();
    if (!poster.Empty() && poster.Done()) TakePoster();
    Animate();
    if (auto& input = world.Use<Input>(); input.Take(Key::Escape) || input.Take(Key::PadEast)) BackOrSkip();
}

void MobileWhatsNew::Animate()
{
    shown += Clock().UnscaledDelta();
    if (poster.Empty()) pageShown += Clock().UnscaledDelta();
    const float share = Hold01(shown / ComesIn);
    visibility->alpha = share;
    card->scale = Vec2{1, 1} * (1 - (1 - SmallAtFirst) * std::pow(1 - share, 3.f));
    pageGroup->alpha = Smooth(pageShown / PageComesIn);
}

void MobileWhatsNew::BackOrSkip()
{
    if (page > 0) Navigate(-1);
    else Finish();
}

void MobileWhatsNew::Navigate(int direction)
{
    if (!taken || !poster.Empty()) return;
    if (direction > 0 && page == NotePages - 1) return Finish();
    ShowPage(std::clamp(page + direction, 0, NotePages - 1));
}

void MobileWhatsNew::Finish()
{
    try {
        auto& store = *world.Made<Preferences>();
        store.Set(SeenVersionKey, Platform::Device::Of(world).appVersion);
        store.Flush(SeenVersionKey);
    } catch (const IoError& e) {    // they come again with the next start
        Log::Error(e.what());
    }
    SetEnabled(false);
}

void MobileWhatsNew::Release()
{
    poster = {};
    if (root) Destroy(root);
    if (!taken) return;
    taken.reset();
    IsOpen = false;
}

}
