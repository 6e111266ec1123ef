#include "game/festival/radodo_event.h"

#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "game/base/advertisements.h"
#include "game/base/phone_notices.h"
#include "game/family/household/family_life.h"
#include "game/festival/ignition/firework_preview_player.h"
#include "game/festival/ignition/held_lighter.h"
#include "game/festival/ignition/tavren_ignition_cinematic.h"
#include "game/town/city_commerce.h"

namespace KelboGame::Festival {

using namespace Engine;
using Character::Busy;
using Character::Moment;
using Town::ShopkeeperGreeting;

COMPONENT(RadodoEvent)

namespace {

constexpr double BetweenScans = 0.15;               // seconds
constexpr float StallsShow = 185, SameFloor = 2;    // metres

constexpr Busy Elsewhere{~std::uint32_t(Busy::PetTalk)};    // that gives way

}

void RadodoEvent::Started()
{
    town = world.First<Town::CityCommerce>();
    phone = world.First<PhoneNotices>();
    ads = world.First<Ads::Advertisements>();
    family = world.First<Family::FamilyLife>();
    Moment::Of(world).Ask(*this, Busy::Shop, [this] { return ShopOpen(); });
    Moment::Of(world).Ask(*this, Busy::Activity, [this] { return fireworks && fireworks->Busy(); });
    if (town && town->player && phone && library && house && !stalls.empty()) return;
    Log::Error("The festival finds no town, phone, house, stall or library of fireworks", &object);
    SetEnabled(false);
}

void RadodoEvent::Frame()
{
    if (!Ready()) {
        if (!phone->Ready() || !town->Wallet() || (family && !family->Ready())) return;
        Log::Guarded("The festival's record", [this] { Begin(); });
        if (!Ready()) return SetEnabled(false);    // it stays as it is, for a version that can read it
    }
    auto& input = world.Use<Input>();
    if (visit && (input.Take(Key::Escape) || input.Pressed(Key::PadEast))) CloseShop();
    if (economy->RewardPending() && !ads->Busy()) FinishBonus(PreviewAdResult::Closed);    // before its end
    if (Clock().Unscaled() >= nextScan) Scan();
    const bool offers = !visit && CanBrowse();
    view->Tick(offers);
    if (offers && Moment::Of(world).Offers(*this, Distance(town->player->object.Position(), keeper->object.Position())))
        OpenShop();
}

void RadodoEvent::Begin()
{
    store.emplace(*town->Wallet());
    economy.emplace(*store, [this] { return town->Wallet()->data.coins; });
    if (houseLights) houseLights->Apply(economy->HouseLightsOn(), economy->HouseLightColour());
    actions.emplace([this](const std::string& productId) { return economy->Quantity(productId); });
    BuildYard();
    Serve(stalls.front() ? stalls.front()->Below<ShopkeeperGreeting>(true) : nullptr);
    view.emplace(object, *economy, *library,
                 CrackerShopView::Actions{.open = [this] { OpenShop(); },
                                          .close = [this] { CloseShop(); },
                                          .buy = [this](const CrackerProduct& product) { Buy(product); },
                                          .watch = [this](const CrackerProduct& product) { WatchBonus(product); }});
}

void RadodoEvent::Scan()
{
    nextScan = Clock().Unscaled() + BetweenScans;
    if (gathering) gathering->Tick();
    if (!visit) ChooseKeeper();
    const Vec3 feet = town->player->object.Position();
    near = keeper && keeper->Live() && keeper->VisitorNearby() &&
           HeightBetween(feet, keeper->object.Position()) < SameFloor;
    if (near) ReadGreeting();
    if (visit && (!near || Moment::Of(world).Is(Busy::Driving))) CloseShop();
}

void RadodoEvent::ReadGreeting()
{
    const int now = keeper->GreetingCount();
    if (std::exchange(greetings, now) != now && CanBrowse()) Notify(keeper->Message());
}

void RadodoEvent::BuildYard()
{
    auto& player = *town->player;
    if (!player.animator) return;    // without a body he lights nothing
    fireworks = object.Add<PurchasedFireworkWorld>();
    fireworks->Configure(library, player.object.Add<FireworkPreviewPlayer>(),
                         player.animator->object.Add<TavrenIgnitionCinematic>(), *house, indoorBounds);
    fireworks->Bind(*economy, *actions);
    fireworks->Message.Add<&RadodoEvent::Notify>(*this);
    fireworks->Changed.Add<&RadodoEvent::Refresh>(*this);
    if (!family) return;
    gathering = object.Add<RadodoGathering>();
    gathering->Configure(*family, *house, indoorBounds, fireworks->Units());
    fireworks->Spectators = gathering;
    fireworks->Burst.Add<&RadodoGathering::React>(*gathering);
}

/// Stalls far away are put away. Of two that are equally near the first serves.
void RadodoEvent::ChooseKeeper()
{
    ShopkeeperGreeting* nearest = nullptr;
    float best = StallsShow;
    for (const Ref<Object>& stall : stalls) {
        auto* one = stall ? stall->Below<ShopkeeperGreeting>(true) : nullptr;
        if (!one) continue;
        const float distance = Distance(one->object.Position(), town->player->object.Position());
        if (stall->IsActive() != (distance < StallsShow)) stall->SetActive(distance < StallsShow);
        if (distance < best) best = distance, nearest = one;
    }
    if (nearest && nearest != keeper.Get()) Serve(nearest);
}

void RadodoEvent::Serve(ShopkeeperGreeting* next)
{
    keeper = next;
    if (!next) return;
    greetings = next->GreetingCount();
    next->SetVisitor(&ShopkeeperGreeting::FaceOf(town->player->object));
}

bool RadodoEvent::CanBrowse() const
{
    const auto* controls = town ? town->player->object.Get<Character::PlayerControls>() : nullptr;
    return Ready() && near && controls && controls->readDevices && !Moment::Of(world).Is(Elsewhere);
}

bool RadodoEvent::OpenShop()
{
    if (!CanBrowse() || !economy->OpenShop(true)) return false;
    visit.emplace(*town->player->object.Get<Character::PlayerControls>(),
                  Character::TakenOver::Input | Character::TakenOver::Camera);
    view->Show(ads && ads->Supported());
    return true;
}

void RadodoEvent::CloseShop()
{
    if (!Moment::Of(world).Is(Busy::Advertisement)) Release();
}

void RadodoEvent::Release()
{
    if (!visit) return;
    economy->CloseShop();
    view->Hide();
    visit.reset();
}

/// The shop's window lies over what the phone says.
void RadodoEvent::Notify(const std::string& message)
{
    if (visit) view->Tell(message);
    else if (phone) phone->Notify(message);
}

void RadodoEvent::Refresh()
{
    if (visit) view->Refresh();
    Changed();
}

void RadodoEvent::Buy(const CrackerProduct& product)
{
    if (!visit) return;
    Notify(economy->BuyWithCoins(product.Id, PurchaseLocation::Shop).message);
    Refresh();
}

void RadodoEvent::WatchBonus(const CrackerProduct& product)
{
    if (!visit || !ads || ads->Busy()) return;
    const auto begun = economy->BeginReward(product.Id, PurchaseLocation::Shop);
    if (!begun) return Notify(begun.message);
    bonus = begun.token;
    const auto finish = [hub = Ref(*this), token = bonus](PreviewAdResult result) {
        return hub && hub->Live() && hub->bonus == token && hub->FinishBonus(result);
    };
    ads->Watch({.text = "One " + product.Name,
                .placement = "radodo_" + product.Id,
                .grant = [finish] { return finish(PreviewAdResult::Earned); },
                .unavailable = [finish] { finish(PreviewAdResult::Unavailable); }});
    Refresh();
}

bool RadodoEvent::FinishBonus(PreviewAdResult result)
{
    const auto answer = economy->FinishReward(std::exchange(bonus, {}), result);
    Notify(answer.message);
    Refresh();
    return answer.done;
}

void RadodoEvent::Paused(bool inBackground)
{
    if (!inBackground) return;
    phoneReturn.Stop();
    CloseShop();
}

void RadodoEvent::Disabled()
{
    phoneReturn.Stop();
    Release();
    if (gathering) gathering->SetEnabled(false);
    if (fireworks) fireworks->SetEnabled(false);
    if (economy) economy->CancelPendingReward();
}

}
