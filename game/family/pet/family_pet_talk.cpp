#include "engine/data/text.h"
#include "engine/maths/ground.h"
#include "game/base/day_light.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_festival_settings.h"
#include "game/family/household/outings.h"
#include "game/family/pet/family_pet.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

enum Reply { ToEngage, ToLeave, ToTrick };

struct Offer {
    PetTrick trick;
    const char* label;
};
constexpr Offer Tricks[] = {
    {PetTrick::HighFive, "Pibo, high-five!"}, {PetTrick::Jump, "Pibo, jump!"}, {PetTrick::Flip, "Pibo, flip dikhao!"}};
constexpr const char *NoRoom = "Panje phailane ki jagah nahi hai. Khuli jagah par phir khelein?",
                     *SeatedPaw = "Pibo, baith kar paw do!",
                     *NoPaw = "Abhi panja nahi de paa raha. Main seat par hi baitha hoon.",
                     *NoSeat = "Abhi saath nahi chal paaunga. Mere liye khaali passenger seat chahiye.";
constexpr int SeatedTrick = 3;        // among the answers to tricks
constexpr double PetPatience = 30;    // seconds that he waits for an answer, and everybody else with him

constexpr float TalksWithin = 3.2f, HearsWithin = 5, SameFloor = 1;                       // metres
constexpr float TurnSpeed = 160;                                                          // degrees a second
constexpr double ReadsLine = 0.9, SilentReply = 2, ShortestReply = 1.6, ClosedFor = 3;    // seconds
constexpr double WaitsAlone = 4, WantsToAnswer = 12;                                      // seconds
constexpr float Dark = 0.5f;    // share of the night from which no sun shines

}

bool FamilyPet::PetPlayerInReach() const
{
    if (!ready || !Live() || PetBoarding() || !family->player) return false;
    const Object& player = family->player->object;
    return Riding() || (player.InPlay() && Distance(player.Position(), object.Position()) < TalksWithin &&
                        HeightBetween(player.Position(), object.Position()) < SameFloor);
}

bool FamilyPet::CanTalk() const
{
    return !PetModalBlocked() && !BusyPerforming() && PetPlayerInReach() &&
           (Riding() || ClearSight(family->player->object));
}

bool FamilyPet::RepliesReady() const
{
    return conversationOpen && awaitsReply && !BusyPerforming() && !pendingSound && pendingReply < 0 &&
           Clock().Now() >= repliesReadyAt;
}

/// Since it was asked somebody may have got in, or the car may have driven off.
int FamilyPet::SuggestedPetReply() const
{
    if (!RepliesReady() || PetModalBlocked() || !PetPlayerInReach() || exchange->Setting() != PetPlace()) return -1;
    const bool invites = suggestedReply == ToEngage && exchange->Topic == PetDialogue::PetTopic::Outing;
    if (invites && !CanRequestPetOuting()) return leaveRecorded ? ToLeave : -1;
    if (suggestedReply == ToTrick && !CanSuggestPetPawHere())
        return exchange->Suggest(engageRecorded, leaveRecorded, false, false);
    return suggestedReply;
}

/// What the player says aloud is offered when his voice has it.
std::string_view FamilyPet::ReplyLabel(int reply) const
{
    if (!conversationOpen || !exchange) return {};
    if (reply == ToEngage && engageRecorded) return exchange->EngageLabel;
    if (reply == ToLeave && (leaveRecorded || exchange->AsksToStay())) return exchange->LeaveLabel;
    return reply != ToTrick ? "" : Riding() ? SeatedPaw : Tricks[offeredTrick].label;
}

bool FamilyPet::Recorded(const std::string& label) const { return family->PlayerHasRecorded(label); }

bool FamilyPet::BeginConversation()
{
    if (conversationOpen) return true;
    if (!CanTalk() || Clock().Now() < closedUntil || !family->Subtitle().empty()) return false;
    if (!Riding() && !MayWaitHere()) return false;
    conversationOpen = true;
    besideHimAt = Clock().Now();
    family->ActivePetConversation = this;
    SetPause(PetActivity::Rest, 0);
    OpenPetTopic();
    return true;
}

PetDialogue::Place FamilyPet::PetPlace() const
{
    return Riding()            ? PetDialogue::Place::Passenger
           : FollowingPlayer() ? PetDialogue::Place::Following
                               : PetDialogue::Place::Ground;
}

void FamilyPet::OpenPetTopic()
{
    season = FamilyFestivalSettings::CurrentSeason();
    const DayLight* day = DayLight::Instance.Get();
    const bool dark = day && day->NightAmount() > Dark;
    const Vehicles::CityVehicle* car = Riding() && outings ? outings->DrivingVehicle() : nullptr;
    const bool open = car && car->InTheOpen();
    Present(family->PiboDialogue.Next(season, PetPlace(), {CanRequestPetOuting(), dark, open}));
}

void FamilyPet::Present(const PetDialogue::Exchange& next)
{
    exchange = &next;
    awaitsReply = true;
    nextTopicAt = 0;
    offeredTrick = nextTrick;
    engageRecorded = Recorded(exchange->EngageLabel);
    leaveRecorded = Recorded(exchange->LeaveLabel);
    const bool trickFits =
        exchange->PreferredReply == ToTrick && CanSuggestPetPawHere() && CanPerformPetTrick(OfferedTrick());
    suggestedReply = exchange->Suggest(engageRecorded, leaveRecorded, CanRequestPetOuting(), trickFits);
    ShowPetLine(family->PiboDialogue.Opening(*exchange), exchange->Soft);
}

void FamilyPet::ShowPetLine(const std::string& says, bool soft)
{
    line = says;
    repliesReadyAt = Clock().Now() + ReadsLine;
    PlayReplySound(soft);
}

bool FamilyPet::ChoosePetReply(int reply)
{
    const std::string label(ReplyLabel(reply));
    if (!RepliesReady() || !CanTalk() || label.empty() || exchange->Setting() != PetPlace()) return false;
    const bool silent = reply == ToTrick || (reply == ToLeave && !leaveRecorded);
    pendingReply = reply;
    if (!silent && !family->SpeakPlayer(label)) return pendingReply = -1, false;
    if (!conversationOpen || pendingReply != reply) return false;    // somebody heard it and ended the talk
    line = label;
    closesAt = 0;
    answersAt = Clock().Now() + (silent ? SilentReply : std::max(double(family->DialogueDuration()), ShortestReply));
    return true;
}

void FamilyPet::AdvancePetReply()
{
    const int reply = pendingReply;
    ClearPendingPetReply();
    awaitsReply = false;
    const PetDialogue::Exchange& asked = *exchange;
    const PetDialogue::Place place = PetPlace();
    const bool rides = place == PetDialogue::Place::Passenger;
    std::string says = reply == ToLeave ? asked.Leaving : asked.Engaged;
    bool soft = reply == ToLeave || asked.Soft;
    if (reply == ToTrick) {
        const bool performs = PerformPetTrick(OfferedTrick());
        says = performs ? PetDialogue::TrickResponse(season, rides ? SeatedTrick : offeredTrick)
               : rides  ? NoPaw
                        : NoRoom;
        soft = !performs;
        if (!rides) nextTrick = (offeredTrick + 1) % int(std::size(Tricks));
    } else if (reply == ToLeave && asked.AsksToStay()) StayHere();
    else if (reply == ToEngage && asked.Topic == PetDialogue::PetTopic::Outing && !InviteForRide())
        says = NoSeat, soft = true;

    const bool outdoors = asked.Topic == PetDialogue::PetTopic::Outing || place == PetDialogue::Place::Following;
    if (reply == ToLeave) CloseIn(2.5);
    else if (rides) CloseIn(6);
    else if (reply == ToEngage && outdoors) CloseIn(2.7);
    else if (reply == ToEngage && asked.Topic == PetDialogue::PetTopic::Rest) CloseIn(2.5);
    else nextTopicAt = Clock().Now() + Hold(float(Text::Length(says)) / 35 + 1.2f, 2.6f, 4);
    ShowPetLine(says, soft);
}

void FamilyPet::CloseIn(double seconds) { closesAt = Clock().Now() + seconds; }

void FamilyPet::HoldRideReplies()
{
    if (Riding() && conversationOpen) CloseIn(WantsToAnswer);
}

PetTrick FamilyPet::OfferedTrick() const { return Riding() ? PetTrick::HighFive : Tricks[offeredTrick].trick; }

void FamilyPet::ClearPendingPetReply()
{
    const int reply = std::exchange(pendingReply, -1);
    if (reply >= 0 && family && family->IsPlayerSpeaking() && family->Subtitle() == line) family->StopPlayerSpeaking();
}

void FamilyPet::ClosePetConversation()
{
    if (!conversationOpen) return;
    ClearPendingPetReply();
    pendingSound = {};
    conversationOpen = awaitsReply = false;
    nextTopicAt = closesAt = 0;
    suggestedReply = -1;
    closedUntil = Clock().Now() + ClosedFor;
    if (family && family->ActivePetConversation.Get() == this) family->ActivePetConversation = nullptr;
    if (!BusyPerforming() && !outing) SetPause(PetActivity::Rest, 3);
}

bool FamilyPet::TickConversation()
{
    TickReplySound();
    if (conversationOpen) GoOnTalking();
    if (Riding() || PetBoarding()) return false;
    if (BusyPerforming()) return true;
    if (trickUntil > 0) EndTrick();
    if (!conversationOpen) return false;
    Face(&family->player->object, TurnSpeed);
    LookAbout();
    Animate();
    return true;
}

void FamilyPet::GoOnTalking()
{
    const double now = Clock().Now();
    if (BusyPerforming() || CanTalk()) besideHimAt = now;
    const bool alone = now - besideHimAt > WaitsAlone;    // nobody there could answer
    const bool elsewhere = awaitsReply && exchange->Setting() != PetPlace();
    const bool ignored = RepliesReady() && now - repliesReadyAt > PetPatience;
    if (PetModalBlocked() || !PlayerWithin(HearsWithin) || alone || ignored || elsewhere || LeftOnRoad())
        return ClosePetConversation();
    if (pendingReply >= 0 && now >= answersAt) AdvancePetReply();
    if (closesAt > 0 && now >= closesAt) return ClosePetConversation();
    if (nextTopicAt > 0 && now >= nextTopicAt && !BusyPerforming()) OpenPetTopic();
}

}
