/*
 * Plays the rally by three timers, of which Frame serves one at a time. Serve starts the
 * countdown, and at its end PrepareServe launches the shuttle. Fly then counts flightTime, looks
 * for the net, lets Receive answer, and gives a point when the shuttle is down or takes too long.
 * Receive and Swing merely plan a Blow; when its time has come, Receive launches towards the other
 * side and the next flight begins. A fault at the net starts netDelay, after which ScorePoint
 * leads back to Serve.
 */
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/challenges/badminton/badminton_court.h"

/// The rally: who runs, who hits, and whose point it is.
namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr float OverTarget = 1.25f;    // metres above a place: where a shuttle is that was hit there

// Metres a second, and metres to each side.
constexpr float PlayerRuns = 3.3f, PlayerWide = 2.5f, PlayerAims = 2.7f;
constexpr float OthersRun = 3.1f, OthersWide = 2.4f, OthersAim = 2.5f, ServesWide = 1.6f;
constexpr float Strolls = 1.5f;    // back to the middle, when nobody counts

constexpr float SlowReturn = 1.15f, Faster = 0.47f;    // seconds; and so many less for a shuttle that is met high
constexpr float High = 1.4f, Highest = 2.2f;
constexpr float Flight = 1.2f;                // seconds
constexpr float Cooldown = 0.38f;             // seconds between two swings
constexpr Vec3 ThinAir{0.2f, 2, 0.6f};        // from whoever hits nothing
constexpr float Quickest = 0.05f;             // seconds until a racket can be there
constexpr float Look = 1.6f, Alert = 0.6f;    // seconds ahead: while it comes; when the racket goes back
constexpr float Step = 1 / 60.f;

constexpr float Longest = 3;                                    // seconds: then it is lost
constexpr float AfterPoint = 1.2f;                              // seconds
constexpr float Takes = 0.75f, Has = 0.5f, LetsFall = 0.09f;    // seconds before the serve

constexpr float NetWide = 3.05f, NetHigh = 1.57f, NetLow = 0.77f;    // metres
constexpr float NetClack = 0.25f;
constexpr float OffNet = 0.055f;                     // metres
constexpr float NetFault = 0.7f, UnderNet = 0.4f;    // seconds

}

// The player may hit earlier and reaches farther than the others: a shuttle 1.5 metres away is
// his, but not theirs.
const BadmintonCourt::Reach BadmintonCourt::User{0.25f, 0.4f, 2.8f, 1.6f},
    BadmintonCourt::Computer{0.45f, 0.7f, 2.4f, 1.3f};
const BadmintonCourt::Manner BadmintonCourt::Correct{Computer.lowest, Computer.highest, 0, 0};
// For play without a match. Correct is in it twice, which makes the plain shot more likely than
// each of the three others.
const BadmintonCourt::Manner BadmintonCourt::Playful[]{
    Correct, Correct, {0.9f, 1.5f, 0.65f, 0.3f}, {0.9f, 1.5f, -0.45f, 0.3f}, {0.45f, 0.9f, 0.3f, 1.1f}};

bool BadmintonCourt::Reach::Holds(float flight, Vec3 way) const
{
    return flight > earliest && way.y >= lowest && way.y <= highest && Length(Flat(way)) < farthest;
}

void BadmintonCourt::Frame()
{
    if (!Awake()) return;
    FindNet();
    const float seconds = Clock().Delta();
    shuttle.Show(seconds);
    // Asked before the returns below, so the shuttle still bounces while a fault at the net waits
    // to be counted or somebody stands on the court.
    const bool down = shuttle.Lands(court->Home(0).y);
    swingCooldown = std::max(swingCooldown - seconds, 0.f);
    if (Interrupted() || (match && Complete())) return;
    if (netDelay > 0) {
        netDelay -= seconds;
        if (netDelay <= 0) ScorePoint(netPoint);
        return;
    }
    if (match) Run(match->user, aim * PlayerWide, PlayerRuns);
    serveDelay > 0 ? PrepareServe() : Fly(down);
}

// The serve, always from the far side

void BadmintonCourt::Serve(float delay)
{
    serveDelay = delay;
    netDelay = flightTime = 0;
    targetSide = 0;
    blow = {};
    // Frees a shuttle that is held; one in the air or on the ground just goes on.
    shuttle.LetGo();
    for (const int side : {0, 1})
        if (On(side).pose) On(side).pose->Relax();
}

void BadmintonCourt::PrepareServe()
{
    const float before = serveDelay;
    serveDelay -= Clock().Delta();
    // True in the one frame in which the countdown passes a moment: for 0.75, when it goes from
    // 0.76 to 0.74. So each step of the serve starts once, however long the frames are.
    const auto comes = [&](float at) { return before > at && serveDelay <= at; };
    Run(players[1], 0, OthersRun);
    if (!match) Run(players[0], 0, Strolls);
    if (comes(Takes)) players[1].pose->PrepareServe();
    if (comes(SportsRacketPose::QuickSwing)) players[1].pose->Serve(serveDelay);
    if (serveDelay > 0) return;
    // Launch starts from wherever the shuttle is, so it has to be at the racket first.
    shuttle.Hold(players[1].pose->ServePoint());
    Launch(0, court->Home(0) + court->Across(Dice.Between(-ServesWide, ServesWide)), Flight);
}

/// Until he has it in his hand it lies where it fell.
void BadmintonCourt::LateFrame()
{
    if (Dormant() || serveDelay <= 0 || serveDelay > Has) return;
    const SportsRacketPose& server = *players[1].pose;
    // In the last 0.09 seconds it goes from the hand to the racket: at 0.045 it is half way.
    shuttle.Hold(Lerp(server.ServePoint(), server.FreeHand(), serveDelay / LetsFall));
}

void BadmintonCourt::Launch(int side, Vec3 target, float seconds)
{
    shuttle.Clack(1);
    targetSide = side;
    netDelay = flightTime = serveDelay = 0;
    blow = {};
    // Chosen before the target, which depends on it: with 1.1 in shorter, the shuttle comes down
    // 1.1 metres nearer to whoever hits it.
    manner = match ? &Correct : &Playful[Dice.Below(int(std::size(Playful)))];
    const Vec3 shorter = (court->Home(1 - side) - court->Home(side)) * (manner->shorter / CourtLines::Apart);
    shuttle.Launch(target + shorter + Up * OverTarget, seconds);
    // MeetsNet compares this with the next position. An old one from the other side would look
    // like a way through the net.
    previousShuttle = shuttle.Position();
}

// In the air

void BadmintonCourt::Fly(bool down)
{
    flightTime += Clock().Delta();
    const Vec3 now = shuttle.Position();
    // Must see previousShuttle before it is replaced, and goes before Receive, so that nobody
    // returns a shuttle which the net has just stopped.
    if (MeetsNet(now)) return;
    previousShuttle = now;
    Receive();
    // Receive may have launched it again a moment ago, which sets flightTime to 0; then the
    // landing seen earlier in this frame no longer counts. The point goes against the side it was
    // flying to.
    if ((down && flightTime > 0) || flightTime > Longest) ScorePoint(targetSide == 1);
}

BadmintonCourt::Arrival BadmintonCourt::Arrives() const
{
    // Whatever flies to the player's side takes Flight seconds, be it a serve or a return, so what
    // is left of them is the time to arrival.
    const float in = std::max(Flight - flightTime, 0.f);
    // The inverse of what Frame does with aim: 1.25 metres aside is 0.5. It isn't held within -1
    // to 1.
    return {court->Aside(shuttle.After(in)) / PlayerWide, in};
}

/// To where somebody runs for it.
float BadmintonCourt::Goal(int side, Vec3 at) const
{
    // The far one looks the other way, so his right is the court's left. For a shuttle at 1 metre
    // and 0.65 beside, the near one runs to 0.35 and the far one to 1.65.
    return Hold(court->Aside(at) - (side == 0 ? manner->beside : -manner->beside), -OthersWide, OthersWide);
}

/// Whoever it comes to runs after it. His racket starts in time, and the shuttle flies back when both meet.
void BadmintonCourt::Receive()
{
    const bool user = match && targetSide == 0;
    Player& who = On(targetSide);
    if (!user) Run(who, Goal(targetSide, shuttle.Position()), OthersRun);
    if (!match) Run(players[1 - targetSide], 0, Strolls);
    if (blow) {
        blow->in -= Clock().Delta();
        who.pose->Meet(shuttle.After(std::max(blow->in, 0.f)));
        // Half a frame of tolerance picks the frame nearest to the meeting, instead of the first
        // one after it.
        if (blow->in <= Clock().Delta() / 2) Launch(1 - targetSide, blow->target, blow->flight);
        return;
    }
    Reach liked = Computer;
    liked.lowest = manner->lowest, liked.highest = manner->highest;
    auto meeting = Foresee(user ? User : liked, 0, Look);
    // If it can't be taken the way he likes, he takes it anywhere within his reach.
    if (!meeting && !user) meeting = Foresee(Computer, 0, Look);
    if (!meeting) return;
    // The player's racket just goes back by itself; the stroke comes from Swing. The others start
    // theirs below, once the meeting is no farther off than a whole swing.
    if (user && meeting->in < Alert) who.pose->Await(meeting->at, meeting->from);
    if (user || meeting->in > SportsRacketPose::WholeSwing) return;
    who.pose->Stroke(meeting->at, meeting->from, meeting->in);
    blow = {meeting->in, court->Home(1 - targetSide) + court->Across(Dice.Between(-OthersAim, OthersAim)), Flight};
}

/// Where whoever it comes to reaches it most easily, if he does.
std::optional<BadmintonCourt::Meeting> BadmintonCourt::Foresee(const Reach& reach, float from, float until)
{
    const Player& who = On(targetSide);
    // In a match the player runs by his own aim, which can't be foreseen, so he is taken to stay
    // where he is.
    const bool runs = !match || targetSide == 1;
    Place there = who.body->WorldPlace();
    std::optional<Meeting> best;
    float least = INFINITY;
    // Begins at 0 even if from is later, because whoever runs also covers ground until then. The
    // fixed step makes the result independent of the frame rate: 1.6 seconds are about 96 steps.
    for (float in = 0; in < until; in += Step) {
        const Vec3 at = shuttle.After(in);
        if (runs) {
            const float aside = court->Aside(there.position);
            there.position += court->Across(Towards(aside, Goal(targetSide, at), OthersRun * Step) - aside);
        }
        if (in < from || !reach.Holds(flightTime + in, at - there.position)) continue;
        // Of several moments within reach the one with the least strain wins, and of equal ones
        // the earliest.
        if (const float strain = who.pose->Strain(at, there); strain < least) least = strain, best = {in, at, there};
    }
    return best;
}

bool BadmintonCourt::InReach() const
{
    return match && targetSide == 0 && User.Holds(flightTime, shuttle.Position() - match->user.body->Position());
}

void BadmintonCourt::Swing()
{
    if (!match || Complete() || serveDelay > 0 || netDelay > 0 || swingCooldown > 0) return;
    swingCooldown = Cooldown;
    Player& user = match->user;
    const Place stands = user.body->WorldPlace();
    const Vec3 way = shuttle.Position() - stands.position;
    // A miss costs the cooldown as well, but plans no blow, so the shuttle flies on.
    if (!InReach()) return user.pose->Stroke(user.body->ToWorld().Point(ThinAir), stands, SportsRacketPose::QuickSwing);

    // the racket needs a moment, in which the shuttle comes nearer
    constexpr Reach Anywhere{0, 0.2f, 3, 2};
    // InReach has already decided that he hits. The wider limits just look for the best moment of
    // the swing; if there is none, the blow falls with the next Receive.
    const auto meeting = Foresee(Anywhere, Quickest, SportsRacketPose::QuickSwing);
    const float in = meeting ? meeting->in : 0;
    user.pose->Stroke(shuttle.After(in), stands, in);
    // Met 1.8 metres up, it is half way between High and Highest and flies back in 1.15 - 0.47 *
    // 0.5 = 0.915 seconds; from 2.2 metres on it takes 0.68.
    blow = {in, court->Home(1) + court->Across(aim * PlayerAims),
            SlowReturn - Faster * Hold01((way.y - High) / (Highest - High))};
}

// Points

bool BadmintonCourt::MeetsNet(Vec3 now)
{
    const float before = court->BeyondNet(previousShuttle), after = court->BeyondNet(now);
    // Both on one side of the net, or both exactly on it. The second case would divide by zero
    // below.
    if (before * after > 0 || before == after) return false;
    // From 0.3 metres before the net to 0.1 beyond it, the crossing is at 0.75 of the way.
    const float share = std::fabs(before) / (std::fabs(before) + std::fabs(after));
    const Vec3 at = Lerp(previousShuttle, now, share);
    const float above = at.y - court->Home(0).y;
    if (std::fabs(court->Aside(at)) > NetWide || above >= NetHigh) return false;
    // Between 0.77 and 1.57 metres it hits the net; lower, it slips through beneath, which is a
    // fault of whoever hit it all the same, though with a shorter wait.
    if (above > NetLow) return NetContact(*shuttle.Thing().Get<Physics::Body>(), at);
    netDelay = UnderNet;
    netPoint = targetSide == 0;
    shuttle.Drop(now, shuttle.Velocity() / 4);
    return true;
}

/// It drops back to whoever has hit it.
bool BadmintonCourt::NetContact(Physics::Body& body, Vec3 at)
{
    // The wait for an earlier fault also keeps one contact from counting twice.
    if (!root || !shuttle.Is(body) || netDelay > 0 || serveDelay > 0 || (match && Complete())) return false;
    // Read before Drop replaces it, since the net moves by the speed of the impact.
    const Vec3 velocity = shuttle.Velocity();
    const Vec3 way = court->Ahead() * (targetSide == 1 ? 1.f : -1.f);
    shuttle.Drop(at - way * OffNet, way * -0.65f - Up * 0.35f, court->Across(5));
    netDelay = NetFault;
    netPoint = targetSide == 0;
    blow = {};
    if (net && net->net) net->net->Touch(at, velocity);
    shuttle.Clack(NetClack);
    return true;
}

void BadmintonCourt::ScorePoint(bool player)
{
    if (match) {
        // Counted before the umpire hears of it, so he reads the new score.
        points[player ? 0 : 1]++;
        match->umpire.RallyFeedback(player, shuttle.Position());
    }
    // Also after the last point, but then Frame stops at Complete and the countdown stands still.
    Serve(AfterPoint);
}

}
