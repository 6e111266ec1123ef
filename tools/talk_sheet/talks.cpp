#include "tools/talk_sheet/talks.h"

#include "engine/animation/figures.h"
#include "engine/data/dates.h"
#include "engine/data/files.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/render/drawable.h"
#include "engine/render/picture.h"
#include "engine/ui/screens.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"
#include "game/shell/streaming/world_stream_controller.h"
#include "tests/temp_folder.h"

using namespace Engine;
using namespace KelboGame;
using Family::FamilyNpc;

namespace {

constexpr int Width = 1280, Height = 720, Smaller = 4, Loads = 8;
constexpr double Step = 1 / 60., Glance = 0.1;    // seconds
constexpr int Glances = 8;
constexpr double Settles = 2, SitsDown = 9, Asks = 2.2, Answers = 1.2, Waits = 20;    // seconds
constexpr float EyeHeight = 1.6f, FaceAbove = 0.07f, FaceHeight = 0.24f;              // metres
constexpr float Turned = 45, Small = 0.13f, Lens = 0.06f, Behind = 2.5f;              // degrees; of the picture; metres
constexpr Vec3 Hall{7.2f, 0.5f, 4};

/// Where people meet who are on their way.
struct Passing {
    const char* where;
    Vec3 at, from;
};
constexpr Passing Passings[] = {{"kitchen door", {5.94f, 0.5f, 8.8f}, {7.4f, 0.5f, 8}},
                                {"kitchen door, inside", {5.94f, 0.5f, 8.8f}, {4, 0.5f, 9.9f}},
                                {"grandparents' door", {5.94f, 0.5f, 3.75f}, {7.4f, 0.5f, 3.2f}},
                                {"prayer door", {2.46f, 0.5f, 6}, {5, 0.5f, 6}},
                                {"stairs", {9.2f, 1.6f, 11.4f}, {9.8f, 0.5f, 9.3f}},
                                {"landing", {9.8f, 2.25f, 13.2f}, {10.4f, 0.6f, 10.2f}},
                                {"corridor", {7.2f, 0.5f, 15}, {7.2f, 0.5f, 11}},
                                {"Oskira's door", {5.94f, 4, 9.6f}, {7.2f, 4, 8}},
                                {"front door", {7.1f, 0.5f, 0.1f}, {7.1f, 0.5f, 3}},
                                {"porch", {7.1f, 0.5f, -1.2f}, {6.4f, 0.05f, -6}},
                                {"yard", {4.5f, 0.05f, -8}, {6.4f, 0.05f, -10}},
                                {"lane", {6, 0.05f, -17}, {9, 0.05f, -20}}};

std::int64_t clockShows;    // all the time: no talk should be later than another

}

Talks::Talks(float hour) : world(std::make_shared<SceneFiles>())
{
    Dice = Random(1);
    static const TempFolder saves;    // a new family
    Platform::Device::given.dataFolder = saves / "";
    clockShows = Dates::AtHour(Dates::TestDay, hour);
    Dates::machine = [] { return clockShows; };
    Physics::Space::Of(world);
    Navigation::Map::Of(world);
    Animation::Figures::Of(world);
    Ui::Screens::Of(world).Resize({Width, Height});
    if (!Render::Picture::Of(world).OpenHidden(Width, Height)) throw IoError("There is no display to draw on.");
    Render::Picture::Of(world).draws = false;
    const SceneTask scene = world.scenes.Open("HouseRefinementV9");
    while (!scene.Done()) world.Step(Step);
    life = world.First<Family::FamilyLife>();
    streaming = world.First<Streaming::WorldStreamController>();
    if (!life) throw IoError("The scene has no household.");
    life->AutoConversations = false;
    Until(Settles, [] { return false; });
    life->FinishHouseArrival(nullptr);
    pet = world.First<Family::FamilyPet>();
    if (pet) pet->object.SetActive(false);    // he likes to be first
}

bool Talks::Until(double seconds, const std::function<bool()>& reached)
{
    const auto holdsLens = [](const Physics::Collider& c) { return c.Form() != Physics::Shape::Walker; };
    for (double passed = 0; passed < seconds; passed += Step) {
        world.Step(Step);
        const auto* camera = Render::Camera::Main(world);
        if (camera && !Physics::Space::Of(world).Free(Physics::Volume::Ball(camera->object.Position(), Lens),
                                                      {Physics::VisibleLayers, false, holdsLens}))
            inside++;
        if (reached()) return true;
    }
    return false;
}

/// Each place once, and the family in turn where several may be.
std::vector<Talks::Meeting> Talks::Meetings(const std::vector<std::string>& wanted) const
{
    std::vector<Meeting> all;
    std::size_t turn = 0;
    const auto next = [&](const Family::FamilyActivityPoint* point) -> const FamilyNpc* {
        for (std::size_t i = 0; i < life->actors.size(); i++) {
            const auto& actor = life->actors[(turn + i) % life->actors.size()];
            if (!actor || actor->SleepDue() || (point && !point->Allows(actor.Get()))) continue;
            turn += i + 1;
            return actor.Get();
        }
        return nullptr;
    };
    for (const auto& point : life->points)
        if (point && !point->reclined && point->activity != Family::FamilyActivity::Privacy &&
            point->AvailableAt(life->Hour()))
            if (const FamilyNpc* member = next(point.Get()))
                all.push_back({member->profile->actorId, point->pointId, point, {}, Hall});
    for (const Passing& passing : Passings)
        if (const FamilyNpc* member = next(nullptr))
            all.push_back(
                {member->profile->actorId, std::string("in passing: ") + passing.where, {}, passing.at, passing.from});
    for (const Passing& passing : {Passings[6], Passings[10]})
        all.push_back({"pibo", std::string("in passing: ") + passing.where, {}, passing.at, passing.from});
    if (!wanted.empty())
        std::erase_if(all, [&](const Meeting& m) {
            return std::ranges::none_of(wanted, [&](const std::string& word) {
                return m.who == word || m.where.find(word) != std::string::npos;
            });
        });
    return all;
}

Talks::Seen Talks::Play(const Meeting& meeting)
{
    inside = 0;
    if (meeting.who == "pibo") return TalkWithPibo(meeting);
    for (const auto& actor : life->actors) {
        if (!actor || actor->profile->actorId != meeting.who) continue;
        if (const std::string fault = Bring(*actor, meeting); !fault.empty()) return {fault, {}};
        StandBefore(actor->object, meeting.from);
        return TalkWith(*actor);
    }
    return {"nobody has that name", {}};
}

std::string Talks::Bring(FamilyNpc& member, const Meeting& meeting)
{
    member.EndOccasion();
    member.Wait("Somebody wants a picture");
    if (!meeting.point) {
        const auto floor = Navigation::Map::Of(world).Nearest(meeting.at, 1.5f, Navigation::Ways);
        if (!floor) return "nobody can stand there";
        member.object.SetPlace({*floor, Look(Flat(*floor - meeting.from))});    // on the way out
        member.Rest(30);
        return "";
    }
    if (FamilyNpc* owner = meeting.point->Owner()) owner->Wait("Somebody else is wanted here");
    member.object.SetPlace(meeting.point->approach->WorldPlace());
    if (!member.GoTo(meeting.point.Get())) return "can't go there";
    if (!Until(SitsDown, [&] { return member.Phase() == Family::FamilyPhase::Active; }))
        return "didn't settle: " + member.Status() + ", " + member.LastRecovery();
    Until(1, [] { return false; });
    return "";
}

/// As near as one comes who wants to talk, on the way there.
void Talks::StandBefore(const Object& other, Vec3 from)
{
    auto* member = other.Get<FamilyNpc>();
    const Vec3 goal = member && member->Point() ? member->Point()->approach->Position() : other.Position();
    Object& player = life->player->object;
    Navigation::Path path;
    Vec3 best = goal + Normal(Flat(from - goal)) * 1.5f;
    if (Navigation::Map::Of(world).FindPath(from, goal, Navigation::Ways, path) && path.corners.size() > 1) {
        const auto before = [&](float metres) {
            for (std::size_t i = path.corners.size() - 1; i > 0; i--) {
                const Vec3 way = path.corners[i - 1] - path.corners[i];
                if (metres <= Length(way)) return path.corners[i] + Normal(way) * metres;
                metres -= Length(way);
            }
            return path.corners[0];
        };
        best = before(0.8f);
        for (const float metres : {1.7f, 1.5f, 1.3f, 1.1f, 0.9f, 2.0f, 2.3f}) {
            const Vec3 there = before(metres);
            const float apart = GroundDistance(there, other.Position());
            if (apart < 0.8f || apart > 2.4f || (member && !member->VisibleFrom(there + Up * EyeHeight))) continue;
            best = there;
            break;
        }
    }
    const Quat looks = Look(Flat(other.Position() - best));
    player.SetPlace({best + Up * 0.03f, looks});
    life->player->orbit->SetHeading(Heading(looks * Forward), 8);
    Until(0.6, [] { return false; });
    while (streaming && streaming->IsEnabled() && !streaming->VisibleReady()) world.Step(Step);
    for (int i = 0; i < Glances; i++)
        world.Step(Glance), Render::Picture::Of(world).Read();    // light comes little by little
}

Talks::Seen Talks::TalkWith(FamilyNpc& member)
{
    Seen seen;
    Until(Waits, [&] { return life->Subtitle().empty(); });
    inside = 0;
    if (!life->BeginPlayerConversation(member)) {
        seen.said = "doesn't talk: " + member.Status() + (member.NearbyPlayer() ? "" : ", doesn't see him") + " " +
                    life->Subtitle();
        Take(seen, "refused", *member.Head());
        return seen;
    }
    Until(Asks, [] { return false; });
    Take(seen, "question", *member.Head());
    for (int reply = 0; reply < 3 && !life->ChooseReply(reply); reply++) {}
    if (!Until(Waits, [&] { return life->IsPlayerSpeaking(); })) return seen.said += " no answer", seen;
    Until(Answers, [] { return false; });
    Take(seen, "answer", *life->PlayerHead());
    if (!Until(Waits, [&] { return life->Responding(); })) return seen.said += " no reply", seen;
    Until(Answers, [] { return false; });
    Take(seen, "reply", *member.Head());
    if (inside) seen.said += " lens inside something for " + std::to_string(inside) + " frames";
    life->CancelConversation();
    Until(0.3, [] { return false; });
    return seen;
}

Talks::Seen Talks::TalkWithPibo(const Meeting& meeting)
{
    Seen seen;
    const auto floor = Navigation::Map::Of(world).Nearest(meeting.at, 1.5f, Navigation::Ways);
    if (!pet || !floor) return {"no dog", {}};
    pet->object.SetActive(true);
    pet->object.SetPosition(*floor);
    StandBefore(pet->object, meeting.from);
    if (!Until(Waits, [&] { return pet->BeginConversation(); })) return {"doesn't talk", {}};
    Until(Asks, [] { return false; });
    Take(seen, "question", pet->object);
    Until(Waits, [&] { return pet->ChoosePetReply(2); });
    Until(Answers, [] { return false; });
    Take(seen, "answer", *life->PlayerHead());
    Until(Asks, [] { return false; });
    Take(seen, "reply", pet->object);
    pet->ClosePetConversation();
    pet->object.SetActive(false);
    return seen;
}

void Talks::Take(Seen& seen, const char* what, const Object& speaker)
{
    Render::Picture& picture = Render::Picture::Of(world);
    std::vector<std::uint8_t> pixels = picture.Read();
    for (int again = 0; again < Loads && picture.Last().pictures == whole; again++) {    // something still comes in
        world.Step(0);
        pixels = picture.Read();
    }
    whole = picture.Last().pictures;
    seen.pictures.push_back(Shot{Width, Height, pixels}.Smaller(Smaller));
    if (const std::string faults = Judge(speaker); !faults.empty())
        seen.said += std::string(seen.said.empty() ? "" : "; ") + what + ":" + faults;
}

/// What numbers can tell; the rest is for eyes.
std::string Talks::Judge(const Object& speaker)
{
    const auto* camera = Render::Camera::Main(world);
    const Vec3 eye = camera->object.Position(), face = speaker.Position() + Up * FaceAbove;
    const float away = Distance(eye, face);
    const float size = FaceHeight / (2 * away * std::tan(camera->fieldOfView / 2 / DegreesPerRadian));
    const float turned = Angle(speaker.Rotation() * Forward, eye - face);
    const Vec3 seen = camera->ToView(face);
    std::string faults;
    if (turned > Turned) faults += " turned away by " + std::to_string(int(turned));
    if (size < Small) faults += " small (" + std::to_string(int(size * 100)) + " %)";
    if (seen.z < 0 || seen.x < 0.05f || seen.x > 0.95f || seen.y < 0.1f || seen.y > 0.95f)
        faults += " not in the picture";
    for (const auto& actor : life->actors) {
        if (!actor || !actor->Head() || speaker.IsUnder(actor->object)) continue;
        const auto* body = actor->object.Below<Render::Drawable>();
        const Vec3 at = camera->ToView(actor->Head()->Position());
        if (body && !body->hidden && at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1 && at.z > 0 && at.z < away + Behind &&
            actor->VisibleFrom(eye))
            faults += " with " + actor->profile->actorId;
    }
    return faults;
}
