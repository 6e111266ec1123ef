#include "game/town/city_shop_preview.h"

#include "game/town/city_point.h"
#include "game/town/city_showroom_displays.h"
#include "game/town/companions/drive_companions.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr float FurthestTurn = 60;                        // degrees to each side
constexpr float Quickness = 12;                           // share of the way in a second
constexpr float BesideX = 0.28f, BesideY = 0.2f;          // of half the picture, that the thing stands off its middle
constexpr int Corrections = 4;                            // until nothing of it is covered
constexpr float NearestCar = 6.1f, NearestBike = 3.9f;    // metres
constexpr float BySize = 0.95f;                           // metres for each one of a thing's diagonal
constexpr Vec3 FromAhead{-0.72f, 0.32f, 0.95f};           // to what has no view of its own
constexpr Vec3 OverThePlot{-12, 14, -18};

Box BoundsOf(const Object* thing, Vec3 otherwise)
{
    std::optional<Box> bounds;
    if (thing)
        for (const auto* part : thing->AllBelow<Render::Drawable>())
            if (part->Live() && !part->hidden) bounds = bounds ? Joined(*bounds, part->Bounds()) : part->Bounds();
    return bounds.value_or(Box{thing ? thing->Position() : otherwise, One * 0.5f});
}

/// What stands in a shop that has no list of it.
const Object* Named(const Object& room, const CityOffer& offer)
{
    const Object* collection = room.Child("Expanded imported collection 104");
    const Object* display = collection ? collection->Child("Display - " + offer.title) : nullptr;
    if (display || !offer.HasVehicle()) return display;
    std::string model = offer.ModelName(room.world);
    if (const auto word = model.find("Driveable "); word != model.npos) model.erase(word, 10);
    return room.Child(model);
}

}

CityShopPreview::CityShopPreview(Render::Camera& camera, Object& player, Character::ModularCharacter* character)
    : camera(camera), player(player), character(character)
{}

void CityShopPreview::Open(const CityPoint& at)
{
    if (before || !camera || !player) return;
    shop = at;
    turn = 0;
    before = Before{camera->object.WorldPlace(), camera->fieldOfView, player->Rotation(), {}, {}};
    if (character) before->outfit = character->OutfitId(), before->eyewear = character->EyewearId();
}

void CityShopPreview::Select(const CityOffer& offer)
{
    if (!before || !shop || !player) return;
    turn = 0;
    const auto* companions = player->world.First<DriveCompanions>();
    if (const Object* who = companions ? companions->Company() : nullptr)
        company.Cover(who->AllBelow<Render::Drawable>(true));
    if (shop->kind == CityPointKind::Clothing) return TryOn(offer);
    if (character) body.Cover(character->object.AllBelow<Render::Drawable>(true));
    if (shop->kind == CityPointKind::Plot) ShowPlot();
    else ShowExhibit(offer);
}

/// He looks out of the shop, and wears nothing of what he tried before.
void CityShopPreview::TryOn(const CityOffer& offer)
{
    constexpr float ToHead = 1.65f, ToBody = 5.3f;                       // metres
    constexpr float FaceFrom = 1.45f, Hair = 1.84f, Shoulders = 0.2f;    // metres above his feet, and to each side
    body.Lift();
    if (character) {
        character->SetOutfit(offer.outfitId.empty() ? before->outfit : offer.outfitId);
        character->SetEyewear(offer.eyewearId.empty() ? before->eyewear : offer.eyewearId);
    }
    if (const Object* room = shop->object.Parent()) player->SetRotation(Look(-(room->Rotation() * Forward)));
    const bool face = offer.outfitId.empty();
    const Vec3 towards = player->Rotation() * Vec3{0.12f, 0.06f, face ? ToHead : ToBody};
    const float low = face ? FaceFrom : 0;
    Frame(player->Position() + Up * (face ? 1.5f : 0.88f), towards, face ? 38 : 43,
          {player->Position() + Up * ((low + Hair) / 2), {Shoulders, (Hair - low) / 2, Shoulders}});
}

void CityShopPreview::ShowPlot()
{
    const Object& plot = shop->object.Parent() ? *shop->object.Parent() : shop->object;
    const Vec3 middle = plot.Position() + Up * 0.8f;
    const Box board = BoundsOf(shop->ownedBoard.Get(), middle);
    Frame(middle, plot.Rotation() * OverThePlot, 53, Joined(board, {middle, One * 0.5f}));
}

void CityShopPreview::ShowExhibit(const CityOffer& offer)
{
    const auto shown = CityShowroomDisplays::TryFind(*shop, offer.id);
    const Object* room = shop->object.Parent();
    const Object* exhibit = shown ? shown->vehicle : room ? Named(*room, offer) : nullptr;
    const Quat stands = exhibit ? exhibit->Rotation() : room ? room->Rotation() : Quat{};
    const Vec3 towards = shown ? shown->towards : Normal(stands * FromAhead);
    const Box bounds = BoundsOf(exhibit, shop->object.Position());
    const float nearest = shop->kind == CityPointKind::Bikes ? NearestBike : NearestCar;
    Frame(bounds.centre, towards * std::max(BySize * Length(bounds.half * 2), nearest), 46, bounds);
}

void CityShopPreview::Frame(Vec3 on, Vec3 from, float upright, const Box& whole)
{
    thing = whole;
    focus = on;
    offset = from;
    fieldOfView = upright;
    Reframe();
}

void CityShopPreview::Rotate(float degrees)
{
    if (!before || !shop || shop->kind == CityPointKind::Plot) return;
    turn = Hold(turn + degrees, -FurthestTurn, FurthestTurn);
    Reframe();
}

void CityShopPreview::Leave(const Area& part)
{
    if (part.Empty() || part == free) return;
    free = part;
    if (before) Reframe();
}

/// The thing stands to the right of the shop's list and between its header and what is told of it. From what is too tall
/// for that the camera steps back.
void CityShopPreview::Reframe()
{
    aspect = camera ? camera->Aspect() : 16 / 9.f;
    Vec3 back = Turn(turn, Up) * offset;
    const Quat look = Look(-back);
    float up = BesideY;
    for (int i = 0; i < Corrections; i++) {
        const float half = Length(back) * std::tan(fieldOfView / DegreesPerRadian / 2);
        position = focus + back;
        aim = focus - look * Vec3{aspect * half * BesideX, half * up, 0};
        const auto [low, high] = HeightsOfThing();
        up += 2 * (free.Centre().y - (low + high) / 2);
        back = back * std::max(1.f, (high - low) / (free.high.y - free.low.y));
    }
    framing = true;
}

Vec2 CityShopPreview::HeightsOfThing() const
{
    const Quat back = Inverse(Look(aim - position));
    const float half = std::tan(fieldOfView / DegreesPerRadian / 2);
    float low = INFINITY, high = -INFINITY;
    for (int corner = 0; corner < 8; corner++) {
        const Vec3 side{corner & 1 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, corner & 4 ? 1.f : -1.f};
        const Vec3 seen = back * (thing.centre + thing.half * side - position);
        const float height = 0.5f + seen.y / std::max(seen.z, 0.1f) / half / 2;
        low = std::min(low, height), high = std::max(high, height);
    }
    return {low, high};
}

void CityShopPreview::Tick(float seconds)
{
    if (!before || !camera) return;
    if (std::fabs(camera->Aspect() - aspect) > 0.001f) Reframe();
    if (!framing) return;
    const float share = 1 - std::exp(-Quickness * std::max(seconds, 0.f));
    Object& eye = camera->object;
    eye.SetPosition(Lerp(eye.Position(), position, share));
    const Vec3 way = aim - eye.Position();
    const bool aims = Dot(way, way) > 0.0001f;
    if (aims) eye.SetRotation(Slerp(eye.Rotation(), Look(way), share));
    camera->fieldOfView = Lerp(camera->fieldOfView, fieldOfView, share);
    framing = Distance(eye.Position(), position) > 0.001f || std::fabs(camera->fieldOfView - fieldOfView) > 0.005f ||
              (aims && Angle(eye.Rotation(), Look(way)) > 0.02f);
}

void CityShopPreview::Close()
{
    if (!before) return;
    const Before was = *std::exchange(before, {});
    framing = false;
    company.Lift();
    if (body.Covers()) body.Lift();    // nobody has dressed or turned him
    else if (character && player) {
        character->SetOutfit(was.outfit);
        character->SetEyewear(was.eyewear);
        player->SetRotation(was.player);
    }
    if (!camera) return;
    camera->object.SetPlace(was.view);
    camera->fieldOfView = was.fieldOfView;
}

}
