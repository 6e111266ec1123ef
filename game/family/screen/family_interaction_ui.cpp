#include "game/family/screen/family_interaction_ui.h"

#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "game/base/phone_notices.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/character/touch_control.h"
#include "game/family/house/house_wardrobe.h"
#include "game/family/household/family_life.h"
#include "game/family/household/outings.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"
#include "game/family/speech/family_ride_conversation.h"
#include "game/ui/layers.h"

namespace KelboGame::Family {

using namespace Engine;

COMPONENT(FamilyInteractionUI)

namespace {

constexpr float Company = 2.8f, CardReach = 3.2f;    // metres
constexpr double ScanPause = 0.25;                   // seconds
constexpr Colour OpenerColour{0.1f, 0.12f, 0.14f, 0.92f};
constexpr float Exhausted = 0.15f;    // of a member's energy
const float OpenerAt = 24, PetOpenerAt = FamilyReleaseFeatures::VoiceInputEnabled ? 176 : 114;
constexpr Vec2 LeftCorner{303, 164};    // units of a driver's dashboard: arrows for his thumb, or the speedometer

}

void FamilyInteractionUI::Started()
{
    if (!life || !art) return SetEnabled(false);
    ui.emplace(art);
    ui->Hint = [this](std::string_view text) { card.SetHint(text); };
    outings = world.First<Outings>();
    phone = world.First<PhoneNotices>();
    wardrobe = world.First<House::HouseWardrobe>();
    portraits.player = world.First<Character::ModularCharacter>();
    FindTouchControls();

    Object& screen = world.Create("Family interaction", &object);
    canvas = screen.Add<Ui::Canvas>();
    canvas->order = Layer::Family;
    canvas->fit = Ui::Fit::Match(1536, 864, 1);
    safe = canvas->box.New("Safe area").Fill();
    const auto offer = [this](const char* name, const char* icon, float x, DeviceUI::Action open) {
        auto& button = ui->Button(*safe, name, {0, 0, 50, 50}, std::move(open), OpenerColour, icon);
        button.box.Pin({0, 0}, {x, 32}, {50, 50});
        return Ref(button);
    };
    opener = offer("Talk to family", "user-round", OpenerAt, [this] { Open(); });
    petOpener = offer("Talk to Pibo", "dog", PetOpenerAt, [this] { pet.Call(); });
    opener->offered = petOpener->offered = true;
    BuildCard();
    subtitle.Build(*ui, *safe, [this](int reply) { AnswerPassenger(reply); });
    conversation.Build(*ui, *safe, portraits,
                       {.choose = [this](int reply) { ChooseConversationReply(reply); },
                        .close = [this] { life->CancelConversation(); },
                        .drive =
                            [this] {
                                const Ref<FamilyNpc> member = life->ConversationActor();
                                life->CancelConversation();
                                DriveWith(member.Get());
                            }});
    voice.BuildVoiceControls(*ui, *safe, conversation, *life);
    pet.Build(*ui, *safe, portraits);
    petSubtitle.Build(*ui, subtitle, portraits);
    actions.Build(*ui, *safe, [this](int index) { PressAction(index); });

    life->DialogueChanged.Add<&FamilyInteractionUI::RefreshDialogue>(*this);
    life->ConversationChanged.Add<&FamilyInteractionUI::RefreshConversation>(*this);
    RefreshDialogue();
    Select(nullptr);
    RefreshConversation();
}

void FamilyInteractionUI::BuildCard()
{
    card.Build(*ui, *safe,
               {.close = [this] { Close(); },
                .talk = [this] { Talk(); },
                .follow = [this] { ToggleFollow(); },
                .takeBreak =
                    [this] {
                        if (selected) selected->RequestBreak();
                    },
                .goHome =
                    [this] {
                        if (selected) selected->ReturnHome();
                    },
                .longDrive = [this] { DriveWith(selected.Get()); }});
}

void FamilyInteractionUI::Enabled()
{
    if (canvas) canvas->SetEnabled(true);
}

void FamilyInteractionUI::Disabled()
{
    if (!canvas) return;
    voice.Cancel();
    if (life) life->CancelConversation();
    pet.Dismiss(true);
    FadeTouchControls(false);
    canvas->SetEnabled(false);
}

void FamilyInteractionUI::Destroyed()
{
    if (canvas) Destroy(canvas->object);
}

/// Under a conversation nothing else may shine through.
void FamilyInteractionUI::FindTouchControls()
{
    const auto* controls = life->player ? life->player->object.Get<Character::PlayerControls>() : nullptr;
    if (!controls || !controls->touchRoot) return;
    for (auto* control : controls->touchRoot->AllBelow<Character::TouchControl>(true))
        if (control->kind != Character::TouchControl::Kind::Look)
            touchControls.push_back(control->object.Add<Ui::Fade>());
}

/// Unseen buttons do nothing. The stick comes to the thumb all the same: he may leave.
void FamilyInteractionUI::FadeTouchControls(bool away)
{
    for (const auto& fade : touchControls) {
        if (!fade) continue;
        fade->alpha = away ? 0.f : 1.f;
        fade->blocks =
            !away || fade->object.Get<Character::TouchControl>()->kind == Character::TouchControl::Kind::Move;
    }
}

void FamilyInteractionUI::Open()
{
    if (life->PlayerInteractionBlocked() || life->ConversationActor()) return;
    if (selected) return Talk();
    FamilyNpc* member = life->Inviting() ? life->Inviting() : life->Nearest(Company);
    if (!member) return pet.Call();
    const bool comes = outings && outings->DriveCompanion() == member;
    const bool card = comes || member == life->Inviting();    // "Cancel long drive" and "Walk together" are there
    if (card || !life->BeginPlayerConversation(*member)) Select(member);
}

void FamilyInteractionUI::Talk()
{
    if (selected && !life->BeginPlayerConversation(*selected)) selected->Talk();
}

void FamilyInteractionUI::Select(FamilyNpc* actor)
{
    if (actor && (life->PlayerInteractionBlocked() || life->ConversationActor())) return;
    selected = actor;
    card.Show(actor);
}

void FamilyInteractionUI::Close()
{
    if (selected && selected == life->Inviting()) life->DeclineInvitation();
    Select(nullptr);
}

void FamilyInteractionUI::ToggleFollow()
{
    if (!selected) return;
    if (selected->Following()) selected->CancelFollow();
    else selected->RequestFollow(true);
}

void FamilyInteractionUI::PressAction(int index)
{
    if (!playerActions || Clock().scale <= 0) return;
    const auto& prompts = playerActions->Prompts();
    if (index >= int(prompts.size())) return;
    if (const auto act = prompts[std::size_t(index)].act) act();    // it may change the list
}

void FamilyInteractionUI::ChooseConversationReply(int reply)
{
    if (voice.IsOpen()) voice.Choose(reply);
    else if (conversation.RepliesReady()) life->ChooseReply(reply);
}

bool FamilyInteractionUI::Busy() const { return Character::Moment::Of(world).Is(Character::AnyErrand); }

bool FamilyInteractionUI::HandsFull() const
{
    return playerActions && (playerActions->OfferedBy() || playerActions->Busy());
}

bool FamilyInteractionUI::Driving() const { return Character::Moment::Of(world).Is(Character::Busy::Driving); }

void FamilyInteractionUI::RefreshDialogue()
{
    subtitle.Say(life->Speaker(), life->Subtitle());
    subtitle.Show(!conversation.Shows() && !life->ConversationActor() && !life->Subtitle().empty());
}

void FamilyInteractionUI::RefreshConversation()
{
    if (life->ConversationActor()) {
        FadeTouchControls(true);
        Select(nullptr);
        subtitle.Show(false);
        if (voice.IsOpen()) voice.RefreshVoiceConversation();
        else conversation.Present(*life);
        return;
    }
    if (conversation.Shows()) FadeTouchControls(false);
    conversation.Close();
    RefreshDialogue();
}

void FamilyInteractionUI::Frame()
{
    FitSafeArea();
    if (!life->Ready()) return;
    const bool chooses = playerActions && !playerActions->Prompts().empty();    // his talk would hide the buttons
    const bool sits = playerActions && playerActions->Seated();                 // where Pibo can't come to him
    const bool mayTalk = !HandsFull() && !Driving() && !sits && !(wardrobe && wardrobe->IsOpen());
    const bool withPet = pet.Update(mayTalk, !selected && !chooses);
    if (!life->ConversationActor()) FadeTouchControls(withPet || sits);
    if (withPet) {
        subtitle.Show(false);
        return MakeRoomForPet();
    }
    if (petSubtitle.Update(*safe, pet.Pet())) return MakeRoomForPet();
    UpdateSubtitle();
    conversation.Update();
    if (Clock().Now() >= nextScan) {
        nextScan = Clock().Now() + ScanPause;
        nearest = life->Nearest(Company);
        voice.Scan();
    }
    UpdateCard();
    voice.UpdateVoiceControls(selected.Get());
    if (life->ConversationActor()) UpdateConversation();
    UpdateKeys();
}

void FamilyInteractionUI::MakeRoomForPet()
{
    if (selected) Select(nullptr);
    opener->object.SetActive(false);
    petOpener->object.SetActive(false);
    voice.Hide();
    conversation.Hide();
    playerActions = Actions::FamilyPlayerActions::Get(life.Get());
    const bool offered =
        playerActions && playerActions->OfferOpen() && !Character::Moment::Of(world).Is(Character::AnyDevice);
    actions.Update(offered ? playerActions.Get() : nullptr, 0);    // nobody need wait until he has done talking
}

void FamilyInteractionUI::AnswerPassenger(int reply)
{
    if (pet.Pet() && pet.Pet()->Riding()) petSubtitle.Choose(reply);
    else if (outings && outings->RideConversation()) outings->RideConversation()->Reply(reply);
}

void FamilyInteractionUI::FitSafeArea()
{
    const auto& screens = Ui::Screens::Of(world);
    const Area area = screens.Safe();
    const Vec2 size = screens.Size();
    safe->anchorLow = Vec2{area.low.x / size.x, area.low.y / size.y};
    safe->anchorHigh = Vec2{area.high.x / size.x, area.high.y / size.y};
}

/// Where the line stands depends on what else is there: a card, a phone, the speedometer.
void FamilyInteractionUI::UpdateSubtitle()
{
    const bool covers = Busy() || life->ConversationActor() || conversation.Shows() || (wardrobe && wardrobe->IsOpen());
    subtitle.Show(!covers && !life->Subtitle().empty());
    const float width = subtitle.Layout(*safe);
    const auto& moment = Character::Moment::Of(world);
    const bool device = moment.Is(Character::AnyDevice);
    const FamilyRideConversation* ride = outings && Driving() && !device ? outings->RideConversation() : nullptr;
    const bool replies = ride && !moment.Is(Character::Busy::Shop) && ride->RepliesOpen();
    const float belowNotices = safe->Size().y - 344;    // and those are below the driver's buttons
    const bool above = Driving() || selected || (phone && phone->OffersBelow());
    const Vec2 corner = card.Corner();
    const bool meets = selected && safe->Size().x - width * subtitle.Box().scale().x < 2 * corner.x;
    subtitle.Stand(replies ? 150 : 90, Driving() && device ? belowNotices : meets ? corner.y + 10 : above ? 235 : 32);
    if (const auto edge = phone && !Driving() ? phone->PhoneLeftEdge() : std::nullopt) StandBesidePhone(*edge, width);
    subtitle.LayoutReplies(width, replies, 2);
    for (std::size_t i = 0; replies && i < 2; i++) {
        subtitle.replyLabels[i]->text = ride->ReplyLabel(int(i));
        subtitle.replies[i]->SetUsable(Clock().scale > 0);
    }

    playerActions = Actions::FamilyPlayerActions::Get(life.Get());
    const bool free = !device && !life->ConversationActor() && Clock().scale > 0;
    actions.Update(free ? playerActions.Get() : nullptr, subtitle.Shows() ? 50 + 90 * subtitle.Box().scale().y : 40);
}

/// Who films somebody reads what he says: at the upper edge, left of the phone, or over it where it lies and is too wide.
void FamilyInteractionUI::StandBesidePhone(float phoneLeft, float width)
{
    constexpr float Map = 224, Settings = 100, Edge = 14, Height = 90;    // units that these take
    const float scale = subtitle.Box().scale().y, wide = safe->Size().x;
    const float beside = (phoneLeft - safe->Corners()[0].x) / safe->OnCanvas()->Scale() - Edge;
    const float right = beside - Map > width * scale ? beside : wide - Settings;
    subtitle.Stand(Height, safe->Size().y - Height * scale - Edge, (Map + right - wide) / 2);
}

void FamilyInteractionUI::UpdateCard()
{
    const bool blocked = life->PlayerInteractionBlocked();
    if (selected && (blocked || !selected->Live() || selected->IsPrivate() || selected->Riding() ||
                     Distance(selected->object.Position(), life->player->object.Position()) > CardReach))
        Select(nullptr);
    opener->object.SetActive(!blocked && !life->ConversationActor() && !selected && (nearest || life->Inviting()));
    petOpener->object.SetActive(pet.ComesAlong() && !life->ConversationActor());
    petOpener->SetUsable(!pet.Called());    // he is on his way
    // the dashboard's canvas fits the screen as all do that don't say otherwise
    const float dashboard = Ui::Fit::Match(1280, 720, 0.5f).For(Ui::Screens::Of(world).Size()) / canvas->Scale();
    const Vec2 taken = Driving() ? LeftCorner * dashboard : Vec2{};
    opener->box.position = Vec2{OpenerAt + taken.x, 32};
    petOpener->box.position = Vec2{PetOpenerAt + taken.x, 32};
    card.Fit(safe->Size().x, taken.y);
    if (!selected) return;
    const bool companion = outings && outings->DriveCompanion() == selected.Get();
    const bool along = selected->Following() || selected->CanFollow();
    card.Refresh(*selected, {.talk = life->CanBeginPlayerConversation(selected.Get()),
                             .follow = along,
                             .takeBreak = selected->CanBreak(),
                             .longDrive = outings && !Driving() && (companion || along || selected->WaitsOutside()),
                             .driving = companion});
}

void FamilyInteractionUI::UpdateConversation()
{
    conversation.LetDrive(MayDrive(*life->ConversationActor()));
    if (voice.IsOpen()) return;
    int mask = 0;
    if (!life->PlayerInteractionBlocked() && conversation.RepliesReady() && Clock().scale > 0 &&
        life->ChosenReply() < 0)
        for (int i = 0; i < ComicReplies::Most; i++) mask |= int(life->ReplyAvailable(i)) << i;
    if (mask == conversation.Offered()) return;
    const int suggested = FamilyReleaseFeatures::ReplyHintsEnabled ? life->SuggestReply(mask) : -1;
    conversation.Offer(mask, life->ChosenReply(), suggested);
}

bool FamilyInteractionUI::MayDrive(const FamilyNpc& member) const
{
    const bool comes = outings && outings->DriveCompanion() == &member;    // asked again she would stay behind
    return outings && !comes && !Driving() && member.needs.energy >= Exhausted &&
           (!life->Follower() || life->Follower() == &member);
}

void FamilyInteractionUI::DriveWith(FamilyNpc* member)
{
    if (member && outings && outings->RequestLongDrive(*member)) Select(nullptr);
}

/// The screen in front takes Escape, so that one press never also opens the settings.
void FamilyInteractionUI::UpdateKeys()
{
    if (Clock().scale <= 0) return;    // the settings are in front of it
    auto& input = world.Use<Input>();
    if (life->ConversationActor()) {
        if (input.Take(Key::Escape) || input.Take(Key::PadEast)) return life->CancelConversation();
        for (int i = 0; i < ComicReplies::Most; i++)
            if (input.Pressed(Key(int(Key::One) + i))) ChooseConversationReply(i);
        return conversation.Answers().MarkFirst();
    }
    if (Driving() && outings && outings->RideConversation()) subtitle.PressByKeys(2);
    if (selected && input.Take(Key::Escape)) Close();
    if (playerActions && playerActions->Seated() && !Busy() && !HandsFull() && WantsUp()) playerActions->StandUp();
    if (input.Pressed(Key::F)) Open();
}

/// With the key that gets him out of a car, or with those that lead back.
bool FamilyInteractionUI::WantsUp()
{
    auto& input = world.Use<Input>();
    const bool out = Character::Moment::Of(world).Offers(*playerActions, 0);
    const bool back = input.Take(Key::Escape) || input.Take(Key::PadEast);
    return out || back;
}

}
