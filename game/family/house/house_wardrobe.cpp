#include "game/family/house/house_wardrobe.h"

#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "game/character/player_controls.h"
#include "game/character/third_person_motor.h"
#include "game/family/house/owned_clothes.h"
#include "game/ui/layers.h"

namespace KelboGame::House {

using namespace Engine;

COMPONENT(HouseWardrobe)

namespace {

constexpr const char *BareBody = "boxer", *NoGlasses = "none", *OwnGlasses = "default";
constexpr Vec3 ZoneLow{0.9f, 3.4f, 2.62f}, ZoneHigh{4.25f, 4.6f, 4.35f};    // before the doors, in its own space
constexpr float DoorSpeed = 1.4f;                                           // strokes a second
constexpr float Slide = 0.4f, InFront = 0.035f;    // metres of the sliding leaves, and before the others

bool Has(const std::vector<std::string>& list, const std::string& id)
{
    return std::find(list.begin(), list.end(), id) != list.end();
}

}

HouseWardrobe::Session::Session(HouseWardrobe& wardrobe)
    : player(*wardrobe.controls, Character::TakenOver::Input | Character::TakenOver::Camera)
{
    for (Render::Drawable* part : wardrobe.character->object.AllBelow<Render::Drawable>(true)) {
        hidden.emplace_back(part, part->hidden);
        part->hidden = true;
    }
}

HouseWardrobe::Session::~Session()
{
    for (const auto& [part, before] : hidden)
        if (part) part->hidden = before;
}

void HouseWardrobe::Started()
{
    bought = world.First<OwnedClothes>();
    if (motor) {
        character = motor->object.Below<Character::ModularCharacter>(true);
        controls = motor->object.Get<Character::PlayerControls>();
    }
    if (!character || !controls) {
        Log::Warning("The wardrobe finds nobody to dress.");
        return SetEnabled(false);
    }
    for (std::size_t i = 0; i < leaves.size(); i++) {
        closedPositions.push_back(leaves[i]->LocalPosition() + Forward * (i % 2 ? InFront : 0));
        leaves[i]->SetLocalPosition(closedPositions[i]);
    }
    canvas = AddFittingSheet(*this, "Wardrobe interaction");
    canvas->order = Layer::Wardrobe;
    canvas->fit = Ui::Fit::Match(1280, 720, 1);
    canvas->object.SetActive(true);
    view.Build(*this, *canvas->object.Child("Safe area")->Get<Ui::Box>(), world.First<DeviceArt>());
    Character::Moment::Of(world).Ask(*this, Character::Busy::Shop, [this] { return IsOpen(); });
    ready = true;
    Later([this] { RestoreSavedOutfit(); });    // the body has dressed itself by then
}

bool HouseWardrobe::OwnsOutfit(const std::string& id) const
{
    return id == BareBody || id == DefaultOutfit || (bought && bought->OwnsOutfit(id));
}

bool HouseWardrobe::OwnsEyewear(const std::string& id) const
{
    return id == NoGlasses || id == OwnGlasses || (bought && bought->OwnsEyewear(id));
}

void HouseWardrobe::RefreshInventory()
{
    available = {BareBody};
    for (const auto& outfit : character->outfits)
        if (!Has(available, outfit.id) && Outfit(outfit.id) && OwnsOutfit(outfit.id)) available.push_back(outfit.id);
    availableEyewear = {NoGlasses, OwnGlasses};
    for (const auto& eyewear : character->eyewear)
        if (!Has(availableEyewear, eyewear.id) && Eyewear(eyewear.id) && OwnsEyewear(eyewear.id))
            availableEyewear.push_back(eyewear.id);
}

/// Nobody starts the day undressed.
void HouseWardrobe::RestoreSavedOutfit()
{
    if (!character) return;
    RefreshInventory();
    auto* preferences = world.Made<Preferences>();
    const std::string saved = preferences ? preferences->Text(OutfitSaveKey, DefaultOutfit) : DefaultOutfit;
    if (saved != BareBody && OwnsOutfit(saved) && character->SetOutfit(saved)) return;
    if (character->SetOutfit(DefaultOutfit)) return;
    for (const auto& outfit : character->outfits)
        if (outfit.id != BareBody && character->SetOutfit(outfit.id)) return;
}

bool HouseWardrobe::IsNearby() const
{
    if (!motor || !motor->object.InPlay()) return false;
    const Vec3 at = object.PointToLocal(motor->object.Position());
    return at.x > ZoneLow.x && at.x < ZoneHigh.x && at.y > ZoneLow.y && at.y < ZoneHigh.y && at.z > ZoneLow.z &&
           at.z < ZoneHigh.z;
}

bool HouseWardrobe::CanOpen() const
{
    return ready && Live() && !session && IsNearby() && HandsFree(world) && controls->readDevices && motor->IsEnabled();
}

bool HouseWardrobe::BeginSession()
{
    if (!CanOpen()) return false;
    RefreshInventory();
    originalOutfit = character->OutfitId();
    originalEyewear = character->EyewearId();
    session.emplace(*this);
    view.Open();
    return true;
}

bool HouseWardrobe::SelectOutfit(const std::string& id)
{
    return session && IsNearby() && Has(available, id) && character->SetOutfit(id);
}

bool HouseWardrobe::SelectEyewear(const std::string& id)
{
    return session && IsNearby() && Has(availableEyewear, id) && OwnsEyewear(id) && character->SetEyewear(id);
}

bool HouseWardrobe::HasDressChange() const
{
    return session && (character->OutfitId() != originalOutfit || character->EyewearId() != originalEyewear);
}

void HouseWardrobe::ChangeDress()
{
    if (!session || !HandsFree(world)) return;
    if (!IsNearby()) CancelAndClose();
    else if (HasDressChange()) ApplyAndClose();
}

void HouseWardrobe::ApplyAndClose()
{
    if (!session) return;
    if (!IsNearby()) return CancelAndClose();
    if (Save()) Close();
    else view.Notice("Could not save. Please try again.");
}

/// The glasses stand in the city's save, the clothes in a preference: both or neither.
bool HouseWardrobe::Save()
{
    if (bought && !bought->EquipEyewear(character->EyewearId())) return false;
    auto* preferences = world.Made<Preferences>();
    try {
        if (!preferences) throw IoError("there is nowhere to save");
        preferences->Set(OutfitSaveKey, character->OutfitId());
        preferences->Flush(OutfitSaveKey);
        return true;
    } catch (const std::exception& e) {
        Log::Error(std::string("the wardrobe: ") + e.what());
        if (bought) bought->EquipEyewear(originalEyewear);
        return false;
    }
}

void HouseWardrobe::CancelAndClose()
{
    if (!session) return;
    character->SetOutfit(originalOutfit);
    character->SetEyewear(originalEyewear);
    Close();
}

void HouseWardrobe::Close()
{
    session.reset();
    view.Show(false, false);
}

void HouseWardrobe::Frame()
{
    if (!ready) return;
    auto& input = world.Use<Input>();
    if (session) {
        if (!IsNearby() || input.Take(Key::Escape) || input.Pressed(Key::PadEast)) CancelAndClose();
    } else if (CanOpen() && Character::Moment::Of(world).Offers(*this, 0)) BeginSession();
    TickDoors(Clock().UnscaledDelta());
    view.Show(CanOpen(), bool(session));
}

void HouseWardrobe::LateFrame()
{
    if (session) view.Refresh();
}

void HouseWardrobe::TickDoors(float dt)
{
    const float goal = session ? 1 : 0;
    if (opening == goal) return;
    opening = Towards(opening, goal, DoorSpeed * std::max(dt, 0.f));
    for (std::size_t i = 1; i < closedPositions.size(); i += 2)
        if (leaves[i]) leaves[i]->SetLocalPosition(closedPositions[i] - Right * (Slide * Smooth(opening)));
}

void HouseWardrobe::Enabled()
{
    if (canvas) canvas->SetEnabled(true);
}

void HouseWardrobe::Disabled()
{
    if (!ready) return;
    CancelAndClose();
    TickDoors(1);    // shut at once
    if (canvas) canvas->SetEnabled(false);
}

void HouseWardrobe::Focused(bool on)
{
    if (!on) CancelAndClose();
}

void HouseWardrobe::Paused(bool inBackground)
{
    if (inBackground) CancelAndClose();
}

}
