/*
 * Offers the player a button and the K key for his fireworks and runs the panel behind them. Frame
 * waits for the hub, builds the interface once, then in each frame calls at most one member of the
 * family, updates the button and serves the open panel. What the panel reports goes to the hub, to
 * the fireworks or into the queue called. Changes merely set a flag, and Frame then shows fresh
 * content.
 */
#include "game/festival/yard/firecracker_controls.h"

#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "game/base/phone_notices.h"
#include "game/character/moment.h"
#include "game/character/player_controls.h"
#include "game/character/third_person_motor.h"
#include "game/character/touch_disc.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/festival/cracker_catalog.h"
#include "game/festival/fireworks/purchased_firework_handle.h"
#include "game/festival/radodo_event.h"
#include "game/festival/yard/radodo_gathering.h"
#include "game/ui/layers.h"

namespace KelboGame::Festival {

using namespace Engine;
using Character::Moment;

COMPONENT(FirecrackerControls)

namespace {

constexpr const char* Title = "Firecrackers";
constexpr const char* AllCome = "Your family is joining you outside.";
constexpr const char* AllLeave = "Your family is going home.";

}

void FirecrackerControls::Started()
{
    hub = world.First<RadodoEvent>();
    family = world.First<Family::FamilyLife>();
    phone = world.First<PhoneNotices>();
    // Past this point hub and family are used without a check; phone may be none and is tested at
    // each use.
    if (!hub || !family) SetEnabled(false);
}

void FirecrackerControls::Build()
{
    fireworks = world.First<PurchasedFireworkWorld>();
    gathering = world.First<RadodoGathering>();
    // Without fireworks no panel is made, so Frame comes back here in the next frame and tries
    // again.
    if (!fireworks) return;
    auto& canvas = world.Create("Firecrackers", &object).Add<Ui::Canvas>();
    canvas.order = Layer::Festival;
    canvas.fit = Ui::Fit::Expand(1280, 720);
    auto& safe = canvas.box.New("Safe area").Fill();
    safe.Add<Character::TouchSafeArea>();
    prompt.Build(
        safe, Title, [this] { Open(); }, 1);
    // Navigating, lighting and setting down close the panel first; taking back and calling leave
    // it open. The panel's existence also tells Frame that building is done.
    panel.emplace(
        safe, FirecrackerPanel::Actions{.close = [this] { Close(); },
                                        .buy = [this] { Act([this] { hub->NavigateToShop(); }); },
                                        .lightAll = [this] { Act([this] { hub->LightAll(); }); },
                                        .light = [this](std::int32_t unit) { Act([this, unit] { hub->Light(unit); }); },
                                        .takeBack = [this](std::int32_t unit) { fireworks->CancelPlaced(unit); },
                                        .place = [this](const std::string& id) { Start(SetDown(id)); },
                                        .call = [this](int member) { called = {member}; },
                                        .callAll = [this] { CallEverybody(); }});
    fireworks->Changed.Add<&FirecrackerControls::Refresh>(*this);
}

/// Or sends them home, once all of them are there.
void FirecrackerControls::CallEverybody()
{
    const auto guests = Family();
    // With two of three invited, home is false and the third alone is called. With all three
    // invited, home is true and all three are sent off. With no guests it is true as well, but the
    // queue stays empty.
    const bool home = std::ranges::all_of(guests, &FirecrackerPanel::Guest::invited);
    called.clear();
    for (const auto& guest : guests)
        if (guest.invited == home) called.push_back(guest.member);
}

/// One a frame, since each looks for his way.
void FirecrackerControls::CallNext()
{
    if (called.empty()) return;
    const int member = called.front();
    // Toggle returns just words, so whether he obeyed shows in comparing his state before and
    // after.
    const bool home = gathering->Invited(member);
    const std::string answer = gathering->Toggle(member);
    const bool obeys = gathering->Invited(member) != home;
    obeyed += obeys;
    // A refusal is told in his own words, and so is the first who obeys; from the second on, one
    // sentence speaks for all. If the first obeys, the second refuses and the third obeys, two
    // answers of their own are followed by the common one.
    hub->Notify(!obeys || obeyed == 1 ? answer : home ? AllLeave : AllCome);
    called.erase(called.begin());
    // The count ends with the queue, so the next call begins with a member's own answer again.
    if (called.empty()) obeyed = 0;
    Refresh();
}

/// Something to set down or to light.
bool FirecrackerControls::HasAny() const
{
    const auto left = [this](const CrackerProduct* product) { return Left(*product) > 0; };
    return std::ranges::any_of(*fireworks->Units(), [](const auto& unit) { return !unit->Lit(); }) ||
           std::ranges::any_of(CrackerCatalog::SaleProducts(), left);
}

int FirecrackerControls::Left(const CrackerProduct& product) const
{
    // What is reserved still counts in Quantity: with 5 owned and 2 reserved, 3 are left.
    return hub->Economy().Quantity(product.Id) - hub->Actions().Reserved(product.Id);
}

bool FirecrackerControls::CanOpen() const
{
    // The order matters: a panel means that Build has found the fireworks, and Ready means that
    // there is an economy. HasAny needs both.
    if (!panel || !hub->Ready() || !HasAny() || IsOpen() || fireworks->Busy()) return false;
    const auto* const controls = family->player->object.Get<Character::PlayerControls>();
    return controls && controls->readDevices && !Moment::Of(world).Is(Character::Anything) && fireworks->Outdoors();
}

bool FirecrackerControls::Open()
{
    if (!CanOpen()) return false;
    // Close takes this back, so every way out of the panel has to go through Close.
    fireworks->SetUiOpen(true);
    panel->Show(Content());
    changed = false;
    return true;
}

void FirecrackerControls::Close()
{
    // Disabled can call this before there is a panel, and SetDown when it is already closed.
    if (!IsOpen()) return;
    panel->Hide();
    if (phone) phone->KeepLeftOf({});
    if (fireworks) fireworks->SetUiOpen(false);
}

void FirecrackerControls::Act(const std::function<void()>& deed)
{
    // Closing first tells the fireworks that the panel is gone before the deed asks anything of
    // them.
    Close();
    deed();
}

// The product is taken by value because the sequence goes on after the panel's callback has
// returned, when a reference might no longer hold.
Sequence FirecrackerControls::SetDown(std::string product)
{
    Close();
    // He is placed to face free room first, and the firework is set down once that has finished.
    co_await fireworks->FaceRoom(product);
    hub->Place(product);
}

void FirecrackerControls::Frame()
{
    if (!hub->Ready()) return;
    if (!panel) Build();
    if (!panel) return;
    // Runs with the panel closed too, so a queue begun there is still worked off afterwards.
    CallNext();
    auto& input = world.Use<Input>();
    // The button needs more than the key: while his eyes are held, K still opens the panel.
    const bool can = CanOpen(), offers = can && !fireworks->HoldsHisEyes();    // nothing hangs before what he has lit
    // The prompt is touched just when the offer changes, not in each frame.
    if (std::exchange(offered, offers) != offers) {
        if (offers) prompt.Show(Title, "radodo-fireworks", false);
        else prompt.Hide();
    }
    // The else keeps the press of K that opens the panel from closing it in the same frame.
    if (can && input.Pressed(Key::K)) Open();
    else if (IsOpen()) {
        // While he presses something, changed stays set and the new content waits for a later
        // frame.
        if (changed && !panel->Pressed()) panel->Show(Content()), changed = false;    // else his press meets nothing
        panel->Frame();
        if (phone) phone->KeepLeftOf(panel->Left());
        if (input.Take(Key::Escape) || input.Pressed(Key::PadEast) || input.Pressed(Key::K) ||
            Moment::Of(world).Is(Character::Anything))
            Close();
    }
}

FirecrackerPanel::Content FirecrackerControls::Content()
{
    using State = FirecrackerPanel::Standing::State;
    FirecrackerPanel::Content content;
    for (const auto& unit : *fireworks->Units()) {
        const CrackerProduct* const product = CrackerCatalog::Find(unit->ProductId);
        const State state = unit->Lit() ? State::Burning : unit->Prepared() ? State::Ready : State::Preparing;
        // A unit whose product the catalogue doesn't know is left out of the list, though it still
        // stands there.
        if (product)
            content.standing.push_back({unit->Id, product->Name, pictures.Of(*hub->library, product->Id), state});
    }
    for (const CrackerProduct* product : CrackerCatalog::SaleProducts()) {
        // Asks for the quantity and not for what is left, so a product that is wholly reserved
        // keeps its row, with 0.
        if (hub->Economy().Quantity(product->Id) > 0 && hub->library->Find(product->Id))
            content.owned.push_back(
                {product->Id, product->Name, pictures.Of(*hub->library, product->Id), Left(*product)});
    }
    // The last one that he takes back from the ground finds its row.
    std::ranges::stable_partition(content.owned, [](const auto& one) { return one.left > 0; });
    content.family = Family();
    // Assigned only for two or more standing units and where advertisements are supported; the
    // value then tells whether it can be done now.
    if (content.standing.size() > 1 && hub->LightsAll()) content.together = hub->CanLightAll();
    return content;
}

std::vector<FirecrackerPanel::Guest> FirecrackerControls::Family() const
{
    std::vector<FirecrackerPanel::Guest> guests;
    // Away from home the list is empty, so there is nobody to call.
    if (!gathering || !gathering->NearHome()) return guests;
    for (int i = 0; i < int(family->actors.size()); i++) {
        const auto& member = family->actors[std::size_t(i)];
        // The number is the index in actors, which Invited and Toggle take, so members who are
        // skipped must not shift those after them.
        if (member && member->Live() && member->profile)
            guests.push_back({i, member->profile->actorId, member->profile->displayName, gathering->Invited(i)});
    }
    return guests;
}

}
