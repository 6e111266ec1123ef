#include "engine/maths/random.h"
#include "game/character/posts.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "tools/by_stick.h"
#include "tools/filled.h"
#include "tools/unseen_house.h"

#include <iomanip>
#include <iostream>

using namespace Engine;
using namespace KelboGame;
using Animation::Role;

namespace {

constexpr const char* Help = R"(Where the view loses Tavren: he looks round and runs on every storey of the house.
    back-view [METRES]    between the places where he stands: 2
Fails where his back fills the picture, where one doesn't see him, or where the view jumps.
)";

constexpr float InTheWay = 0.2f;                                  // share of the picture from which he is in the way
constexpr float Jerk = 0.12f;                                     // metres between two frames
constexpr float Whirl = 0.1f;                                     // of where it looks: 6 degrees
constexpr float MostFilled = 1, MostHidden = 1, MostJerks = 1;    // percent of the views in a storey
constexpr float MostLost = 6;                                     // the same: head and shoulders
constexpr float Frame = 1 / 60.f;                                 // seconds
constexpr int Settles = 60, Turns = 300;                          // frames
constexpr int Rests = 75, LongestRun = 900, LongestLost = 18;
constexpr float Touches = 0.3f;    // metres: an open door that he leans on hides nobody

/// In and out of the front door, as everybody does first.
constexpr Vec3 Home[] = {
    {9.8f, 0.5f, 3.1f}, {7.1f, 0.5f, -0.8f}, {9.8f, 0.5f, 3.1f}, {7.1f, 0.5f, 7.2f}, {7.1f, 0.5f, -0.8f}};

/// His flesh, roughly: balls along his bones.
std::vector<std::pair<Vec3, float>> BodyOf(const Animation::Figure& figure)
{
    constexpr int Balls = 8;
    std::vector<std::pair<Vec3, float>> body;
    const auto part = [&](Role from, Role to, float radius) {
        for (int i = 0; i <= Balls; i++)
            body.emplace_back(Lerp(figure.Bone(from)->Position(), figure.Bone(to)->Position(), float(i) / Balls),
                              radius);
    };
    part(Role::Hips, Role::Neck, 0.15f);
    body.emplace_back(figure.Bone(Role::Head)->Position() + Up * 0.08f, 0.13f);
    for (const int side : {0, 1}) {
        part(Role::LeftUpperArm + side, Role::Neck, 0.08f);
        part(Role::LeftUpperArm + side, Role::LeftLowerArm + side, 0.055f);
        part(Role::LeftLowerArm + side, Role::LeftHand + side, 0.045f);
        part(Role::LeftUpperLeg + side, Role::LeftLowerLeg + side, 0.085f);
        part(Role::LeftLowerLeg + side, Role::LeftFoot + side, 0.06f);
    }
    return body;
}

constexpr std::array HeadAndShoulders{Role::Head, Role::LeftUpperArm, Role::RightUpperArm};

/// Whether these parts of him are in the picture, and nothing stands before them.
bool Sees(const Character::OrbitCamera& orbit, const Animation::Figure& figure, std::span<const Role> parts)
{
    const auto& camera = *orbit.object.Get<Render::Camera>();
    const Vec3 eye = orbit.object.Position();
    const auto hides = [&](const Physics::Collider& other) {
        return other.Form() != Physics::Shape::Walker &&
               (!other.Trigger() || other.object.layer == Character::OrbitCamera::LeafLayer);
    };
    const Physics::Among among{Physics::VisibleLayers & ~(1u << Character::PostLayer), true, hides};
    const auto shows = [&](Vec3 part) {
        const Vec3 at = camera.ToView(part), way = part - eye;
        return at.z > 0 && at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1 &&
               !Physics::Space::Of(figure.world).Ray(eye, Normal(way), Length(way) - Touches, among);
    };
    return !orbit.IsTargetHidden() &&
           std::ranges::all_of(parts, [&](Role part) { return shows(figure.Bone(part)->Position()); });
}

struct Sum {
    int views = 0, filled = 0, hidden = 0, jerks = 0, lost = 0, runs = 0, lostRunning = 0, longest = 0;
    static float Share(int some, int of) { return 100 * float(some) / float(std::max(of, 1)); }
    bool Fine() const
    {
        return views > 0 && runs > 0 && Share(filled, views) < MostFilled && Share(hidden, views) < MostHidden &&
               Share(jerks, views) < MostJerks && Share(lost, views) < MostLost && longest <= LongestLost;
    }
};

/// He stands there and looks all round.
void LookRound(World& world, Character::ThirdPersonMotor& man, Vec3 at, Sum& sum)
{
    Character::OrbitCamera& orbit = *man.orbit;
    man.object.SetPlace({at, {}});
    orbit.SetHeading(0, 8);
    Vec3 eye, looks;
    for (int frame = 0; frame < Settles + Turns; frame++) {
        orbit.input->AddLook({frame < Settles ? (frame % 2 ? 0.02f : -0.02f) : 360.f / Turns, 0});
        world.Step(Frame);
        const Vec3 before = std::exchange(eye, orbit.object.Position());
        const Vec3 looked = std::exchange(looks, orbit.object.Rotation() * Forward);
        if (frame < Settles) continue;
        sum.views++;
        sum.jerks += Distance(before, eye) > Jerk || Distance(looked, looks) > Whirl;
        sum.hidden += orbit.IsTargetHidden();
        sum.lost += !Sees(orbit, *man.animator, HeadAndShoulders);
        if (frame % 5 == 0 && !orbit.IsTargetHidden())
            sum.filled += 5 * (Filled(*orbit.object.Get<Render::Camera>(), BodyOf(*man.animator)) > InTheWay);
    }
}

void RunTo(Character::ThirdPersonMotor& man, Vec3 goal, Sum& sum)
{
    int lost = 0;
    for (int frame = 0; frame < Rests; frame++) man.world.Step(Frame);
    GoByStick(man, goal, Navigation::Household, true, LongestRun, [&] {
        lost = Sees(*man.orbit, *man.animator, std::span(HeadAndShoulders).first(1)) ? 0 : lost + 1;
        sum.runs++, sum.lostRunning += lost > 0;
        sum.longest = std::max(sum.longest, lost);
    });
}

}

int main(int count, char** arguments)
{
    if (count > 1 && arguments[1][0] == '-') return std::cerr << Help, 2;
    const float apart = count > 1 ? std::stof(arguments[1]) : 2;
    Dice = Random(1);
    UnseenHouse world;
    auto* life = world.First<Family::FamilyLife>();
    if (!life) return std::cerr << "the scene has no household\n", 1;
    for (int i = 0; i < 600; i++) world.Step(1 / 60.);    // until all rooms are there
    life->object.SetActive(false);

    bool fine = true;
    std::cout << "storey at  full of him %  without him %  jumps %  without head or shoulders %  running without him % "
                 " at most s\n"
              << std::fixed << std::setprecision(1) << std::left;
    for (const float floor : {-2.8f, 0.5f, 4.f, 7.5f}) {
        Sum sum;
        std::vector<Vec3> places;
        for (float x = 0.3f; x < 14; x += apart)
            for (float z = 0.3f; z < 24; z += apart)
                if (const auto at = Navigation::Map::Of(world).Nearest({x, floor, z}, 0.3f, ~0u);
                    at && std::fabs(at->y - floor) < 0.3f)
                    places.push_back(*at);
        for (const Vec3 at : places) LookRound(world, *life->player, at, sum);
        for (const std::size_t on : {1u, 5u})
            for (std::size_t i = 0; i < places.size(); i++) RunTo(*life->player, places[i * on % places.size()], sum);
        if (floor == Home[0].y)
            for (const Vec3 at : Home) RunTo(*life->player, at, sum);
        std::cout << std::setw(11) << floor << std::setw(15) << Sum::Share(sum.filled, sum.views) << std::setw(15)
                  << Sum::Share(sum.hidden, sum.views) << std::setw(9) << Sum::Share(sum.jerks, sum.views)
                  << std::setw(27) << Sum::Share(sum.lost, sum.views) << std::setw(23)
                  << Sum::Share(sum.lostRunning, sum.runs) << float(sum.longest) * Frame << std::endl;
        fine &= sum.Fine();
    }
    return !fine;
}
