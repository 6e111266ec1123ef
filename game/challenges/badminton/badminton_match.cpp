/*
 * Runs one badminton match as a round. The constructor takes the court and places the main camera
 * behind the player, Tick and Shoot turn input into aim and swings, and Tick reads the score back
 * as message and result. The court calls RallyFeedback during play and keeps a reference to this
 * object, so the destructor has to end the match there.
 */
#include "game/challenges/badminton/badminton_match.h"

#include "engine/render/camera.h"
#include "game/challenges/balls/sports_feedback.h"
#include "game/challenges/steering.h"
#include "game/character/third_person_motor.h"

#include <stdexcept>

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr Vec3 Eye{0, 5, -6}, LooksAt{0, 1, 4};    // from the player's place
constexpr float FieldOfView = 55;
constexpr float Hurries = 2.5f;    // times: keys aim faster than at a ball that lies still

}

BadmintonMatch::BadmintonMatch(Round& round) : round(round), court(round.spot.badminton)
{
    round.phase = "Badminton";
    // After a throw here the destructor doesn't run. That is right, as a Begin that returns false
    // has started nothing that would have to be ended.
    if (!court || !court->Begin(round.player.object, *round.player.animator, *this))
        throw std::runtime_error("Badminton court is unavailable.");
    if (auto* camera = Render::Camera::Main(court->world)) {
        const Affine& start = round.spot.start->ToWorld();
        const Vec3 eye = start.Point(Eye);
        camera->object.SetPlace({eye, Look(start.Point(LooksAt) - eye)});
        camera->fieldOfView = FieldOfView;
    }
}

BadmintonMatch::~BadmintonMatch()
{
    if (court) court->End();
}

void BadmintonMatch::Tick(float seconds)
{
    if (!court) {
        round.abandoned = true;
        return;
    }
    const Steering keys(court->world);
    keys.Aim(round, seconds * Hurries);
    court->aim = keys.shoots && keys.way != 0 ? keys.way : round.aim;    // where he presses while he hits
    if (keys.shoots) court->Swing();
    round.due = court->InReach();

    const std::int32_t mine = court->PlayerPoints(), his = court->RivalPoints();
    round.message = "YOU " + std::to_string(mine) + "     RIVAL " + std::to_string(his) + "     FIRST TO 7";
    // Points go before time, so a seventh point in the last moment still wins. Whoever loses 4 to
    // 7 gets 4 * 30 = 120.
    if (mine >= BadmintonCourt::WinningPoints) round.result = {"Match won", round.spot.reward};
    else if (his >= BadmintonCourt::WinningPoints) round.result = {"Match finished", mine * ForEachPoint};
    else if (round.elapsed > Lasts) round.result = {"Time up", mine * ForEachPoint};
}

void BadmintonMatch::Shoot()
{
    if (!court) return;
    // Comes before Swing, which takes the direction of the return from it.
    court->aim = round.aim;
    court->Swing();
}

void BadmintonMatch::RallyFeedback(bool won, Vec3 point)
{
    round.words.push_back({won ? "YOUR POINT!" : "RIVAL POINT", won});
    if (won && round.feedback) round.feedback->Score(point);
}

}
