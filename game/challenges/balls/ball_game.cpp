#include "game/challenges/balls/ball_game.h"

#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "engine/ui/picture.h"
#include "game/challenges/balls/activity_swipe.h"
#include "game/challenges/balls/sports_ball_contact.h"
#include "game/challenges/screen/parts.h"
#include "game/challenges/steering.h"

#include <stdexcept>

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr float ZoomSpeed = 5, ShakeSpeed = 44, ShakeHeight = 0.035f;    // metres for each second that is left of it
constexpr float ScoreShake = 0.12f;
constexpr const char *BySwipe = "SWIPE UP\nThe longer, the stronger",
                     *ByKeys = "A, D TO AIM, SPACE TO SHOOT\nor swipe up with the mouse";

}

BallGame::BallGame(Round& round, const Rules& rules, const View& view)
    : round(round),
      start(round.spot.start->WorldPlace()),
      finish(round.spot.finish->WorldPlace()),
      rules(rules),
      view(view),
      camera(Render::Camera::Main(round.root.world))
{
    round.phase = rules.phase;
    if (camera) {
        camera->object.SetPlace({view.from, Look(view.at - view.from)});
        camera->fieldOfView = view.fieldOfView;
    }
    AddBall();
    AddSwipes();
}

BallGame::~BallGame() { EndSwipes(); }

void BallGame::AddBall()
{
    World& world = round.root.world;
    Object& made = world.Copy(world.scenes.Template(round.spot.ballPrefab), start, &round.root);
    ball = made.Get<Physics::Body>();
    if (!ball) throw std::runtime_error(round.spot.ballPrefab + " needs a body");
    ball->SetDamping(0, 0.3f);
    auto& contact = made.Add<SportsBallContact>();
    contact.feedback = round.feedback;
    contact.met = [this](Physics::Collider& other) { Met(other); };
    flight = made.Add<SportsBallFlight>();
}

void BallGame::AddSwipes()
{
    if (!round.court) return;
    Ui::Box& surface = round.court->New("Swipe court").Fill();
    surface.Add<Ui::Picture>().colour = Colour{0, 0, 0, 0};
    swipe = surface.Add<ActivitySwipe>();
    swipe->mayShoot = [this] { return CanShoot(); };
    swipe->aims = [this](const Shot& wanted) { round.aim = wanted.aim, byKeys = false; };
    swipe->shoots = [this](const Shot& wanted) {
        round.aim = wanted.aim;
        Queue(wanted);
    };
    swipe->guide = surface.New("Finger swipe trail").Fill().Add<SportsSwipeGuide>();
    swipe->guide->touchable = false;
    auto& hint = Parts::Label(surface, "How to shoot", {{0, -40}, {400, 66}, ActivitySwipe::ShownFrom},
                              {.size = 24, .bold = true, .centred = true});
    hint.text = Platform::Device::Of(surface.world).phone ? BySwipe : ByKeys;
    hint.box.Add<Ui::DropShadow>().colour = Parts::Ink;
    swipe->hint = hint.object;
    mark.Build(surface);
}

void BallGame::EndSwipes()
{
    if (swipe) Destroy(swipe->object);
}

void BallGame::Begin() { Reset(); }

void BallGame::Reset()
{
    flight->StopCurve();
    flying = scored = false;
    windUp = clock = 0;
    Prepare();
    round.message = "SHOT " + std::to_string(shots + 1) + " / " + std::to_string(Tries) + "     " + rules.scored + " " +
                    std::to_string(points);
}

void BallGame::Rest(Vec3 at)
{
    if (!ball->Kinematic()) ball->SetVelocity({}), ball->SetSpin({}), ball->SetKinematic(true);
    ball->object.SetPosition(at);
}

void BallGame::Queue(const Shot& wanted)
{
    if (!CanShoot()) return;
    if (swipe) swipe->knows = true;
    shot = {Hold(wanted.aim, -1, 1), Hold01(wanted.power), Hold(wanted.curve, -1, 1)};
    windUp = rules.windUp;
    Swing();
}

void BallGame::Tick(float seconds)
{
    if (!ball) {
        round.abandoned = true;
        return;
    }
    if (flying) return Follow(seconds);
    Holds();
    if (windUp <= 0) return Aim(seconds);
    windUp -= seconds;
    if (windUp <= 0) Launch();
}

void BallGame::Aim(float seconds)
{
    const float before = round.aim;
    const Steering keys(round.root.world);
    keys.Aim(round, seconds);
    byKeys |= round.aim != before;
    if (keys.shoots) Shoot();
}

void BallGame::Launch()
{
    shots++;
    flying = true, clock = 0;
    const Plan plan = PlanOf(shot);
    const float seconds = SportsBallFlight::Duration(plan.seconds);
    ball->object.SetPosition(before = plan.from);
    ball->SetKinematic(false);
    flight->Launch(plan.target, seconds, BendOf(shot, seconds));
    Launched(shot);
    shake = rules.kickShake;
}

/// It bows, and ends at the target all the same.
Vec3 BallGame::BendOf(const Shot& wanted, float seconds) const
{
    return finish.rotation * Right * (-8 * wanted.curve * rules.swerve / (seconds * seconds));
}

Vec3 BallGame::AimTarget() const
{
    const bool asked = swipe && swipe->Asked();
    return PlanOf({round.aim, asked ? swipe->Asked()->power : rules.buttonPower}).target;
}

/// Where it is as far away as goal or hoop. Who stands before them sees there what is too short or too far.
Vec3 BallGame::Passes(const Shot& wanted) const
{
    const Plan plan = PlanOf(wanted);
    const Vec3 ahead = start.rotation * Forward;
    const float seconds = SportsBallFlight::Duration(plan.seconds);
    const Vec3 pull = BendOf(wanted, seconds) + Physics::Space::Of(round.root.world).gravity;
    const Vec3 speed = SportsBallFlight::Velocity(plan.from, plan.target, seconds, pull);
    const float there = Dot(finish.position - plan.from, ahead) / Dot(plan.target - plan.from, ahead);
    return SportsBallFlight::Position(plan.from, speed, pull, seconds * there);
}

int BallGame::CopyShotPreview(std::span<Vec3> points) const
{
    if (points.size() < 2 || !CanShoot() || !swipe || !swipe->Asked()) return 0;
    const Plan plan = PlanOf(*swipe->Asked());
    const float seconds = SportsBallFlight::Duration(plan.seconds), each = seconds / float(points.size() - 1);
    const Vec3 pull = BendOf(*swipe->Asked(), seconds) + Physics::Space::Of(round.root.world).gravity;
    const Vec3 speed = SportsBallFlight::Velocity(plan.from, plan.target, seconds, pull);
    for (std::size_t i = 0; i < points.size(); i++)
        points[i] = SportsBallFlight::Position(plan.from, speed, pull, each * float(i));
    return int(points.size());
}

void BallGame::Follow(float seconds)
{
    clock += seconds;
    const Vec3 now = ball->object.Position();
    Flew(std::exchange(before, now), now);
    if (clock <= rules.watched) return;
    if (!Decided()) Say("MISSED");
    if (shots < Tries) return Reset();
    round.result = {std::to_string(points) + " / " + std::to_string(Tries) + " " + rules.result,
                    points * round.spot.reward};
    EndSwipes();
}

void BallGame::Score(const char* text, Vec3 point)
{
    scored = true, points++;
    round.words.push_back({text, true});
    if (round.feedback) round.feedback->Score(point);
    shake = ScoreShake;
}

void BallGame::After(float seconds)
{
    const bool asked = swipe && swipe->Asked();
    if (windUp > 0) mark.Follow(Passes(shot));    // a quick swipe is over before one could see it
    else if (!CanShoot() || (!asked && !byKeys)) mark.Follow(std::nullopt);
    else mark.Follow(Passes(asked ? *swipe->Asked() : Shot{round.aim, rules.buttonPower}));
    if (!camera) return;
    const float wanted = view.fieldOfView - (flying ? rules.zoom : 0);
    camera->fieldOfView += (wanted - camera->fieldOfView) * Ease(ZoomSpeed, seconds);
    shake = Towards(shake, 0, seconds);
    const auto time = float(std::fmod(camera->Clock().Now(), 3600));
    const Vec3 up = camera->object.Rotation() * Up;
    camera->object.SetPosition(view.from + up * (std::sin(ShakeSpeed * time) * shake * ShakeHeight));
}

}
