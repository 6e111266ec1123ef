#include "game/family/actions/family_player_actions.h"

#include "engine/animation/figure.h"
#include "engine/data/scene_file.h"
#include "game/character/character_face_controls.h"
#include "game/character/phone_performance.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_house.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

COMPONENT(FamilyPlayerActions)

namespace {

constexpr float MachineReach = 0.9f;    // metres from where one stands at the coffee machine

}

FamilyPlayerActions* FamilyPlayerActions::Get(FamilyLife* life)
{
    static Ref<FamilyPlayerActions> instance;
    if (!instance && life) {
        instance = life->object.Add<FamilyPlayerActions>();
        instance->life = life;
    }
    return instance.Get();
}

bool FamilyPlayerActions::Bind()
{
    if (animator && animator->Live()) return true;
    if (!life || !life->player) return false;
    motor = life->player;
    capsule = motor->object.Get<Physics::Walker>();
    controls = motor->object.Get<Character::PlayerControls>();
    face = motor->object.Get<Character::CharacterFaceControls>();
    const auto figures = motor->object.AllBelow<Animation::Figure>();
    const auto person = std::ranges::find_if(figures, [](const auto* f) { return f->Live() && f->IsPerson(); });
    if (person == figures.end()) return false;
    animator = *person;
    phone = animator->object.Get<Character::PhonePerformance>();
    clips = FamilyClipLayer::On(animator->object);
    arms = FamilyArmIK::On(animator->object);
    return true;
}

void FamilyPlayerActions::Frame()
{
    if (Seated() && (!table || table->PlayerSeat() != seat)) StandUp();
    if (life && life->Ready() && Bind()) BuildPrompts(FamilyHouse::Dining());
}

void FamilyPlayerActions::BuildPrompts(const FamilyDiningTable* near)
{
    prompts.clear();
    // His hand may be full, or wanted in a moment.
    const bool free = !busy && !OfferAccepted() && !(phone && phone->Mode() != Character::PhoneMode::Hidden);
    if (OfferOpen()) AddAnswers();
    else if (free && Seated()) AddSeatedPrompts();
    else if (free && !life->PlayerInteractionBlocked() && motor->IsEnabled() && motor->Grounded())
        AddStandingPrompts(near);
    std::string key;
    for (const Prompt& prompt : prompts) key += prompt.label + "|";
    if (key == lastKey) return;
    lastKey = std::move(key);
    version++;
}

void FamilyPlayerActions::AddSeatedPrompts()
{
    const FamilyDiningTable::Seat& chair = table->seats[std::size_t(seat)];
    if (chair.plate && !chair.eaten) prompts.push_back({"Eat now", [this] { StartEat(); }, true});
    prompts.push_back({"Stand up", [this] { StandUp(); }});
}

void FamilyPlayerActions::AddStandingPrompts(const FamilyDiningTable* near)
{
    const Vec3 here = motor->object.Position();
    if (near && near->NearestSeat(here, SitRange) >= 0)
        prompts.push_back({"Sit", [this] { SitAtNearestSeat(); }, true});
    if (HoldingCup()) prompts.push_back({"Drink", [this] { StartDrink(); }, true});
    else if (Distance(here, FamilyHouse::CoffeeStand) < MachineReach)
        prompts.push_back({"Make coffee", [this] { MakeCoffee(); }, true});
}

void FamilyPlayerActions::Disabled()
{
    if (Seated()) StandUp();
    else LetGo();
}

void FamilyPlayerActions::LetGo()
{
    deed.Stop();
    coffee.Stop();
    if (OfferAccepted()) ClearOffer();
    if (face) face->mouthOpen = face->eyeLookY = 0;
    if (clips) clips->Stop(0.3f);
    if (!arms) return;
    arms->ReleaseAll(0.3f);
    arms->DestroyProps();
}

}
