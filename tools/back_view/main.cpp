#include "engine/maths/random.h"
#include "engine/navigation/navigation.h"
#include "engine/render/camera.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "tools/unseen_house.h"

#include <iomanip>
#include <iostream>

using namespace Engine;
using namespace KelboGame;
using Animation::Role;

namespace {

constexpr float Filled = 0.2f;                                    // share of the picture from which he is in the way
constexpr float Jerk = 0.12f;                                     // metres between two frames
constexpr float MostFilled = 1, MostHidden = 1, MostJerks = 1;    // percent of the views in a storey
constexpr int Settles = 60, Turns = 300;                          // frames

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

/// The share of the picture that he fills.
float Covered(const Render::Camera& camera, const Animation::Figure& figure)
{
    constexpr int Wide = 32, High = 18;
    const auto body = BodyOf(figure);
    const Vec3 eye = camera.object.Position();
    int covered = 0;
    for (int i = 0; i < Wide * High; i++) {
        const Vec3 ray =
            Normal(camera.FromView({(float(i % Wide) + 0.5f) / Wide, (float(i / Wide) + 0.5f) / High, 1}) - eye);
        covered += std::ranges::any_of(body, [&](const auto& ball) {
            const Vec3 way = ball.first - eye;
            const float along = Dot(way, ray);
            return along > 0 && Dot(way, way) - along * along < ball.second * ball.second;
        });
    }
    return float(covered) / (Wide * High);
}

struct Sum {
    int views = 0, filled = 0, hidden = 0, jerks = 0;
    float Share(int of) const { return 100 * float(of) / float(std::max(views, 1)); }
    bool Fine() const
    {
        return views > 0 && Share(filled) < MostFilled && Share(hidden) < MostHidden && Share(jerks) < MostJerks;
    }
};

/// He stands there and looks all round.
void LookRound(World& world, Character::ThirdPersonMotor& man, Vec3 at, Sum& sum)
{
    Character::OrbitCamera& orbit = *man.orbit;
    man.object.SetPlace({at, {}});
    orbit.SetHeading(0, 8);
    Vec3 eye;
    for (int frame = 0; frame < Settles + Turns; frame++) {
        orbit.input->AddLook({frame < Settles ? (frame % 2 ? 0.02f : -0.02f) : 360.f / Turns, 0});
        world.Step(1 / 60.);
        const Vec3 before = std::exchange(eye, orbit.object.Position());
        if (frame < Settles) continue;
        sum.views++;
        sum.jerks += Distance(before, eye) > Jerk;
        sum.hidden += orbit.IsTargetHidden();
        if (frame % 5 == 0 && !orbit.IsTargetHidden())
            sum.filled += 5 * (Covered(*orbit.object.Get<Render::Camera>(), *man.animator) > Filled);
    }
}

}

/// back-view [METRES]: Tavren looks round at places so far apart all over the house; fails where his back fills the picture,
/// where one doesn't see him, or where the view jumps.
int main(int count, char** arguments)
{
    const float apart = count > 1 ? std::stof(arguments[1]) : 2;
    Dice = Random(1);
    UnseenHouse world("back-view");
    auto* life = world.First<Family::FamilyLife>();
    if (!life) return std::cerr << "the scene has no household\n", 1;
    for (int i = 0; i < 600; i++) world.Step(1 / 60.);    // until all rooms are there
    life->object.SetActive(false);

    bool fine = true;
    std::cout << "storey at  full of him %  without him %  jumps %\n"
              << std::fixed << std::setprecision(1) << std::left;
    for (const float floor : {-2.8f, 0.5f, 4.f, 7.5f}) {
        Sum sum;
        for (float x = 0.3f; x < 14; x += apart)
            for (float z = 0.3f; z < 24; z += apart)
                if (const auto at = Navigation::Map::Of(world).Nearest({x, floor, z}, 0.3f, ~0u);
                    at && std::fabs(at->y - floor) < 0.3f)
                    LookRound(world, *life->player, *at, sum);
        std::cout << std::setw(11) << floor << std::setw(15) << sum.Share(sum.filled) << std::setw(15)
                  << sum.Share(sum.hidden) << sum.Share(sum.jerks) << std::endl;
        fine &= sum.Fine();
    }
    return !fine;
}
