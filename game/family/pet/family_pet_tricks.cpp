#include "engine/audio/mixer.h"
#include "engine/physics/space.h"
#include "game/character/moment.h"
#include "game/family/pet/family_pet.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

struct Show {
    const char* state;
    float seconds;
    float radius, height;    // metres of free space: of its round ends, and to the middle of the upper one
};

const Show& ShowOf(PetTrick trick)
{
    static constexpr Show Shows[] = {
        {"PetJump", 1.65f, 0.32f, 1.35f}, {"PetHighFive", 2.4f, 0.32f, 0.95f}, {"PetFlip", 2.1f, 0.52f, 1.35f}};
    return Shows[std::size_t(trick)];
}

constexpr const char* Paw = "PetRidePaw";    // from his seat
constexpr float PawSeconds = 2;

}

/// Neither tricks nor talks while something else has the screen.
bool FamilyPet::PetModalBlocked() const
{
    using Character::Busy;
    constexpr Busy Elsewhere = Busy::Loading | Busy::Stopped | Busy::Advertisement | Busy::Talk | Busy::Activity |
                               Character::AnyDevice | Character::AnyErrand;
    return Audio::Mixer::Of(world).paused || !family || !family->Live() || !family->Ready() ||
           Character::Moment::Of(world).Is(Elsewhere);
}

bool FamilyPet::CanPerformPetTrick(PetTrick trick) const
{
    const Show& show = ShowOf(trick);
    if (!ready || PetModalBlocked() || BusyPerforming() || PetBoarding()) return false;
    if (Riding()) return trick == PetTrick::HighFive && animator->Has(Paw);
    if (!animator->Has(show.state)) return false;
    const Vec3 here = object.Position();
    const auto space =
        Physics::Volume::Capsule(here + Up * (show.radius + 0.04f), here + Up * show.height, show.radius);
    const auto other = [&](const Physics::Collider& c) { return !c.object.IsUnder(object); };
    return Physics::Space::Of(world).Free(space, {Physics::WorldLayers, false, other});
}

bool FamilyPet::PerformPetTrick(PetTrick trick)
{
    if (!CanPerformPetTrick(trick)) return false;
    const Show& show = ShowOf(trick);
    const float seconds = Riding() ? PawSeconds : show.seconds;
    if (!Riding()) SetPause(PetActivity::Rest, seconds);
    animator->rate = 1;
    animator->Fade(Riding() ? Paw : show.state, 0.12f);
    currentAnimation = {};
    trickUntil = Clock().Now() + seconds;
    return true;
}

void FamilyPet::EndTrick()
{
    trickUntil = 0;
    animator->Fade(currentAnimation = "Alert", 0.18f);
    if (!conversationOpen && !outing) SetPause(PetActivity::Rest, 1.2f);
}

}
