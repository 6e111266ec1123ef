#include "game/family/household/conversation_stage.h"

#include "engine/animation/figure.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "engine/render/camera.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"

namespace KelboGame::Family {

using namespace Engine;
using Physics::Collider;

COMPONENT(ConversationStage)

namespace {

constexpr float FaceHeight = 0.07f;                           // metres of the face's middle above the joint of the head
constexpr float Far = 1.9f, Near = 1.35f, Nearest = 0.75f;    // metres from the camera to a face; from afar it is truer
constexpr float Close = 0.95f, FromBehind = 100;              // and where he has his back to the other: degrees
constexpr float BesideListener = 0.12f;                       // metres before his face, at least
constexpr float Sides[] = {15, -15, 30, -30, 50, -50, 75, -75};    // degrees beside the way he looks
constexpr float NeckTurns = 50,
                Faces = 15;         // degrees that a head really looks aside; off the other, once he has turned
constexpr double TurnsRound = 3;    // seconds that the longest turn takes
constexpr float MovesAway = 0.3f, TurnsAway = 35;       // metres and degrees that a picture bears
constexpr float Behind = 3.5f;                          // metres behind the speaker in which others still draw the eye
constexpr float FillsPicture = 2.2f, HeadsAt = 1.4f;    // metres
constexpr float Enters = 10;    // degrees beside the picture from where somebody would step into it
constexpr float ChestBelow = 0.45f, ChestRadius = 0.16f;    // metres below the face; what should be seen of it
constexpr float HidesChest = 1;                             // weighs as much as so many bystanders
constexpr float Profile = 45;          // degrees beside his face that weigh as much as one, and twice that as four
constexpr float Widest = 1.1f;         // half the picture's width, of its height, and a shoulder
constexpr float Storey = 1.2f;         // metres
constexpr float TooNear = 0.9f;        // share of the way to the speaker: such a passer-by would fill the picture
constexpr float Room = 0.14f;          // metres round the camera
constexpr float BehindFace = 0.25f;    // metres to the back of a chair
constexpr ConversationStage::Framing MembersPicture{1.08f, 0.7f}, HisPicture{0.92f, 0.6f},    // over the bubbles; alone
    DogsPicture{0.95f, 0.6f, 0.7f};
constexpr float PushIn = 0.1f;                     // metres that it comes nearer while one speaks
constexpr float Beside = 24, Level = 8;            // degrees that the player's own view is turned afterwards; and down
constexpr float BesideDog = 50, DownAtDog = 28;    // while he talks with the dog; there one sees his tricks, too
constexpr float AlongWall = 75, Before = 140;      // degrees
constexpr float BehindHim = 1.3f, WorthTurning = 0.2f;    // metres: enough for the camera; that another side must win
constexpr double CheckPause = 0.25;                       // seconds
constexpr float LooksAround = 8;                          // degrees that are no trembling finger
constexpr float TurnsToPartner = 220;                     // degrees a second

Vec3 FaceOf(const Object& head) { return head.Position() + Up * FaceHeight; }

/// Who is busy at a place belongs to the room, unless he is so near that his back fills the picture. Others only pass.
bool Stays(const FamilyNpc& member, Vec3 face)
{
    return member.Phase() == FamilyPhase::Active && GroundDistance(member.OccupancyPosition(), face) >= FillsPicture;
}

}

void ConversationStage::Started()
{
    if (!life || !life->player || !orbit || !orbit->input) return SetEnabled(false);
    view = orbit->object.Get<Render::Camera>();
    playerHead = life->PlayerHead();
    if (!view || !playerHead) return SetEnabled(false);
    attention = life->player->animator->object.Add<Attention>();
    attention->body = life->player->object;
}

void ConversationStage::Disabled()
{
    GiveBack();
    if (attention) attention->to = nullptr;
}

std::optional<ConversationStage::Partner> ConversationStage::WithWhom() const
{
    if (FamilyNpc* member = life->ConversationActor(); member && member->Head())
        return Partner{&member->object, member->Head(), member->Speaking(), member};
    const FamilyPet* dog = life->ActivePetConversation.Get();
    if (!dog || dog->Riding() || !dog->Head()) return {};
    return Partner{&dog->object, dog->Head(), !dog->PlayerSpeaks(), nullptr};
}

void ConversationStage::Frame()
{
    const auto partner = WithWhom();
    attention->to = partner ? partner->head : nullptr;
    attention->speaks = life->IsPlayerSpeaking();
    if (partner) FacePartner(*partner->head);    // who sits has it behind his place
}

void ConversationStage::FacePartner(const Object& head)
{
    Object& player = life->player->object;
    const Vec3 way = Flat(head.Position() - player.Position());
    if (!life->player->IsEnabled() || life->player->GroundSpeed() > 0.1f || Length(way) < 0.1f) return;    // he may sit
    player.SetRotation(TurnTowards(player.Rotation(), Look(way), TurnsToPartner * Clock().Delta()));
}

bool ConversationStage::PlayerLeads()
{
    auto* controls = life->player->object.Get<Character::PlayerControls>();
    if (!controls) return false;
    if (shot) looked += Length(controls->ConsumeLook());
    if (looked > LooksAround) released = true;
    return released || Length(controls->Move()) > 0.1f || life->player->GroundSpeed() > 0.3f;
}

void ConversationStage::LateFrame()
{
    const auto partner = WithWhom();
    if (!partner) {
        released = false;
        looked = 0;
        GiveBack();
        if (std::exchange(down, false)) orbit->Show({.yaw = orbit->Yaw(), .pitch = Level});
        return;
    }
    if (Clock().scale <= 0) return;
    if (PlayerLeads() || (!shot && !orbit->IsEnabled())) return GiveBack();    // or somebody else has the view
    const FamilyPet* dog = partner->member ? nullptr : life->ActivePetConversation.Get();
    if (dog && dog->BusyPerforming()) return GiveBack();    // tricks want to be seen whole

    const bool his = dog ? dog->PlayerSpeaks() : life->IsPlayerSpeaking();
    Object &speaker = his ? *playerHead : *partner->head, &other = his ? *partner->head : *playerHead;
    const bool changed = !shot || shot->speaker.Get() != &speaker;
    const bool waits = changed && WaitsFor(speaker, other, *partner);
    if (waits && !shot) return;
    if (!waits && (changed || Clock().Now() >= nextCheck)) {
        nextCheck = Clock().Now() + CheckPause;
        const bool cut = changed || Moved(*shot) || !Clear(*shot);
        if (cut) {
            const auto next = FindShot(speaker, other, his ? HisPicture : dog ? DogsPicture : MembersPicture);
            if (!next) return GiveBack();
            if (!shot) fieldOfView = view->fieldOfView;
            shot = next;
            began = Clock().Now();
            face = FaceOf(speaker);
        }
        HideOthers(cut);
    }
    Show();
}

float ConversationStage::Ahead(const Object& head) const
{
    const auto partner = WithWhom();
    const Object& body = partner && partner->head == &head ? *partner->body : life->player->object;
    return Heading(body.Rotation() * Forward);
}

/// Who speaks turns round first, unless he sits. Until then one sees both from behind the player.
bool ConversationStage::WaitsFor(const Object& speaker, const Object& listener, const Partner& partner)
{
    const bool his = &speaker == playerHead.Get();
    const Vec3 way = speaker.Position() - listener.Position();
    const bool turns = his ? life->player->IsEnabled() : !partner.member || partner.member->SeatWeight() < 0.5f;
    const bool faces = std::fabs(Wrap(Heading(-way) - Ahead(speaker))) <= Faces;
    if (!turns || faces) waitsSince = -1;
    else if (waitsSince < 0) {
        waitsSince = Clock().Now();
        if (!shot && !his) ShowBoth(way, !partner.member);
    }
    return waitsSince >= 0 && Clock().Now() - waitsSince < TurnsRound;
}

/// From behind the player, and a little beside him, so that he doesn't hide whom he talks with. Where a wall would press
/// the camera over his head, from the other side, along the wall, or in a corner from before him.
void ConversationStage::ShowBoth(Vec3 way, bool dog)
{
    down = dog;
    const float aside = dog ? BesideDog : Beside, pitch = dog ? DownAtDog : Level;
    float best = aside, most = 0;
    for (const float side : {aside, -aside, AlongWall, -AlongWall, Before, -Before}) {
        const Vec3 eye = orbit->PlaceFor({.yaw = Heading(way) + side, .pitch = pitch}).position;
        const float room = GroundDistance(eye, orbit->target->Position());
        if (most < BehindHim && room > most + WorthTurning) best = side, most = room;
    }
    orbit->SetHeading(Heading(way) + best, pitch);
}

bool ConversationStage::Moved(const Shot& of) const
{
    return of.speaker && of.listener &&
           (Distance(of.listener->Position() - of.speaker->Position(), of.between) > MovesAway ||
            std::fabs(Wrap(Ahead(*of.speaker) - of.ahead)) > TurnsAway);
}

/// From the listener's side of the line between both faces, and lower than these: the camera looks level, so that walls
/// stand upright.
std::optional<ConversationStage::Shot> ConversationStage::FindShot(Object& speaker, Object& other,
                                                                   const Framing& framing) const
{
    const Vec3 between = other.Position() - speaker.Position();
    const float near = Hold(Length(Flat(between)) - BesideListener, Nearest, Near);
    const float height = Hold(between.y, -0.2f, 0.3f) * 0.3f - (framing.faceAt - 0.5f) * framing.height + framing.above;
    const float ahead = Ahead(speaker), aside = Wrap(Heading(between) - ahead);
    const float looks = ahead + Hold(aside, -NeckTurns, NeckTurns);    // who sits only turns his head
    const float first = aside > 0 ? -1.f : 1.f;                        // rather from before him than from behind
    std::optional<Shot> best;
    float least = INFINITY;
    if (std::fabs(aside) >
        FromBehind)    // he sits at a desk, say: between him and the wall there is room for a close one
        for (const float side : {62.f, 50.f, 38.f, 26.f}) {
            const Vec3 offset = Turn(ahead - first * side, Up) * Forward * Close + Up * height;
            if (const Shot found{speaker, other, offset, framing, between, ahead}; Clear(found)) return found;
        }
    for (const float side : Sides)
        for (const float distance : {Far, near}) {
            const Vec3 offset = Turn(looks + first * side, Up) * Forward * distance + Up * height;
            const Shot found{speaker, other, offset, framing, between, ahead};
            if (!Clear(found)) continue;
            const float faults = float(Bystanders(found)) + (Clear(found, ChestBelow, ChestRadius) ? 0 : HidesChest);
            const float cost = faults + side * side / (Profile * Profile);
            if (cost < least) best = found, least = cost;
            if (faults == 0) return best;
        }
    return best;
}

float ConversationStage::OffPicture(const Shot& of, Vec3 person) const
{
    const Vec3 eye = FaceOf(*of.speaker) + of.offset, way = Flat(person - eye);
    const float half = std::atan(of.framing.height * Widest / Length(of.offset)) * DegreesPerRadian;
    const bool far = HeightBetween(person + Up, eye) > Storey || Length(way) > Length(of.offset) + Behind;
    return far ? INFINITY : Angle(way, Flat(-of.offset)) - half;
}

int ConversationStage::Bystanders(const Shot& of) const
{
    return int(std::ranges::count_if(life->actors, [&](const auto& actor) {
        return actor && actor->Live() && !of.speaker->IsUnder(actor->object) && !of.listener->IsUnder(actor->object) &&
               Stays(*actor, FaceOf(*of.speaker)) && OffPicture(of, actor->OccupancyPosition()) < 0;
    }));
}

/// Whether nothing hides that part of the speaker.
bool ConversationStage::Clear(const Shot& of, float belowFace, float radius) const
{
    if (!of.speaker || !of.listener) return false;
    const Vec3 offset = of.offset + Normal(of.offset) * PushIn;    // where it begins
    const Vec3 eye = FaceOf(*of.speaker) + offset;
    const auto others = [&](const Collider& collider) {    // people in the way are hidden
        return collider.Form() != Physics::Shape::Walker && !of.speaker->IsUnder(collider.object) &&
               !of.listener->IsUnder(collider.object);
    };
    const Physics::Among among{Physics::AllLayers, false, others};    // chairs and railings would be in the way, too
    auto& space = Physics::Space::Of(world);
    const Vec3 way = -offset - Up * belowFace;
    return space.Free(Physics::Volume::Ball(eye, Room), among) &&
           !space.Sweep(Physics::Volume::Ball(eye, radius), Normal(way), Length(way) - BehindFace, among);
}

void ConversationStage::Show()
{
    if (!taken) taken.emplace(*orbit->input, Character::TakenOver::Camera);
    face += (FaceOf(*shot->speaker) - face) * Ease(5, Clock().Delta());
    const float nearer = PushIn * (Smooth(float(Clock().Now() - began) / 4) - 1);
    const float distance = Length(shot->offset) - nearer;
    const float half = std::atan(shot->framing.height / 2 / distance);
    const float lower = std::atan((2 * shot->framing.faceAt - 1) * std::tan(half)) * DegreesPerRadian;
    view->fieldOfView = 2 * half * DegreesPerRadian;
    view->object.SetPlace({face + Normal(shot->offset) * distance, Look(-shot->offset) * Turn(lower, Right)});
}

bool ConversationStage::SeesFrom(Vec3 eye, Vec3 person) const
{
    const auto wall = [](const Collider& c) { return c.Form() != Physics::Shape::Walker; };
    const Vec3 way = person + Up * HeadsAt - eye;
    return !Physics::Space::Of(world).Ray(eye, Normal(way), Length(way), {Physics::WorldLayers, false, wall});
}

/// Nobody but the speaker is seen from so near, least of all the listener over whose shoulder one looks. Nor does anybody
/// walk through the picture: who comes is gone before he steps into it, and back with the next cut.
void ConversationStage::HideOthers(bool cut)
{
    std::vector<Render::Drawable*> bodies;
    const auto hide = [&](const Object& person) {
        const auto body = person.AllBelow<Render::Drawable>(true);
        bodies.insert(bodies.end(), body.begin(), body.end());
    };
    const Vec3 eye = face + shot->offset;
    const auto tooNear = [&](const Object& person) {
        return shot->listener->IsUnder(person) ||
               GroundDistance(person.Position(), eye) < TooNear * Length(shot->offset);
    };
    std::vector<Ref<const Object>> out;
    const auto judge = [&](const Object& person, Vec3 at, bool stays) {
        if (shot->speaker->IsUnder(person)) return;
        const float off = OffPicture(*shot, at);
        const bool was = !cut && std::ranges::find(keptOut, Ref(person)) != keptOut.end();
        const bool unseen = off > 0 || !SeesFrom(eye, at);
        if (off < Enters && (was || (!stays && (cut || unseen)))) out.emplace_back(person);
        else if (!tooNear(person)) return;
        hide(person);
    };
    const Object& player = life->player->object;
    if (!shot->speaker->IsUnder(player) && tooNear(player)) hide(player);
    for (const auto& actor : life->actors)
        if (actor) judge(actor->object, actor->OccupancyPosition(), Stays(*actor, face));
    std::array<Collider*, 24> near;
    const auto stranger = [&](const Collider& c) {
        return c.Form() == Physics::Shape::Walker && &c.object != &player && !c.object.Get<FamilyNpc>();
    };
    const std::size_t count = Physics::Space::Of(world).Touching(Physics::Volume::Ball(face, Behind),
                                                                 {Physics::AllLayers, false, stranger}, near);
    for (const Collider* c : std::span(near).first(count)) judge(c->object, c->object.Position(), false);
    keptOut = std::move(out);
    hidden.Cover(bodies);
}

void ConversationStage::GiveBack()
{
    if (!shot) return;
    const Vec3 way = shot->speaker && shot->listener ? shot->speaker->Position() - shot->listener->Position() : Vec3{};
    const bool his = shot->speaker == playerHead;
    shot.reset();
    hidden.Lift();
    if (view) view->fieldOfView = fieldOfView;
    taken.reset();
    if (!orbit || Length(way) == 0) return;
    ShowBoth(his ? -way : way, life->ActivePetConversation.Get());
    // it had no turn in this one, which would still be seen from the old place
    if (orbit->IsEnabled()) orbit->LateFrame();
}

}
