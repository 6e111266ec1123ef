#pragma once

#include "game/challenges/activity_point.h"
#include "game/challenges/badminton/court_intruder.h"
#include "game/challenges/badminton/shuttle.h"
#include "game/challenges/balls/sports_net_surface.h"
#include "game/challenges/poses/lent_pose.h"
#include "game/challenges/poses/sports_racket_pose.h"

#include <optional>

namespace KelboGame::Challenges {

/// Two people who play badminton whenever somebody is near. For a match the player takes the place of the near one, and
/// points are counted.
class BadmintonCourt final : public Engine::Component, public NetReferee {
public:
    static constexpr int WinningPoints = 7;

    /// Hears of each point of a match, won by the player or not, and where the shuttle fell.
    class Umpire {
    public:
        virtual void RallyFeedback(bool won, Engine::Vec3 point) = 0;

    protected:
        ~Umpire() = default;
    };

    // set in the scene
    Engine::Ref<ActivityPoint> point;          // starts on the near side and looks across the net
    std::vector<std::string> playerPrefabs;    // the near one and the far one, by their scenes
    std::string racketPrefab, shuttlePrefab;

    bool Begin(Engine::Object& player, Engine::Animation::Figure& animator, Umpire& umpire);    // false: not now
    void End();                                                                                 // the score stays
    void Swing();                                                                               // the player's
    float aim = 0;    // -1 to 1: where the player goes and where he hits to, written by whoever began

    bool Match() const { return match.has_value(); }
    int PlayerPoints() const { return points[0]; }
    int RivalPoints() const { return points[1]; }
    bool Complete() const { return std::max(points[0], points[1]) >= WinningPoints; }
    bool Incoming() const { return targetSide == 0 && flightTime > 0.25f; }
    struct Arrival {
        float aim, in;    // with which the player meets the shuttle, and seconds until it is there
    };
    Arrival Arrives() const;
    bool InReach() const;    // of the player in a match: now he would hit it
    bool NetBlocked() const { return netDelay > 0; }
    bool Dormant() const { return !root || !root->IsActive(); }    // nobody is near
    bool NetContact(Engine::Physics::Body& body, Engine::Vec3 at) override;

    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override { End(); }

private:
    struct Player {
        Engine::Ref<Engine::Object> body;
        Engine::Ref<SportsRacketPose> pose;
    };
    struct Game {
        Game(Engine::Object& player, Engine::Animation::Figure& figure, Umpire& umpire)
            : pose(figure), user{player, *pose}, umpire(umpire)
        {}
        const LentPose<SportsRacketPose> pose;
        Player user;
        Umpire& umpire;
    };
    struct Blow {    // a racket on its way to the shuttle
        float in;    // seconds
        Engine::Vec3 target;
        float flight;    // seconds from there on
    };
    struct Reach {    // within which somebody hits: seconds of flight, metres above him and away from him
        float earliest, lowest, highest, farthest;
        bool Holds(float flight, Engine::Vec3 way) const;
    };
    static const Reach User, Computer;
    struct Manner {               // how a computer player likes to take a shuttle
        float lowest, highest;    // metres above the ground
        float beside, shorter;    // metres to his right; and that it is hit shorter to him
    };
    static const Manner Correct, Playful[];
    struct Meeting {
        float in;    // seconds
        Engine::Vec3 at;
        Engine::Place from;    // where he stands then
    };

    // who plays
    bool Awake();
    bool IsRead() const;
    void Make();
    void Equip(const Player& who) const;
    void FindNet();
    Player& On(int side) { return side == 0 && match ? match->user : players[side]; }
    void Watch(bool closely);
    void Run(Player& who, float aside, float speed) const;
    float Goal(int side, Engine::Vec3 shuttle) const;
    void MakeWay();
    bool Interrupted();

    // the rally
    void PrepareServe();
    void Launch(int side, Engine::Vec3 target, float seconds);
    void Fly(bool down);
    void Receive();
    bool MeetsNet(Engine::Vec3 now);
    std::optional<Meeting> Foresee(const Reach& reach, float from, float until);
    void ScorePoint(bool player);
    void Serve(float delay);

    std::optional<CourtLines> court;    // none: something is missing here
    Engine::Ref<Engine::Object> root;
    Player players[2];    // by side
    Shuttle shuttle;
    Engine::Ref<SportsNetSurface> net;
    std::optional<Game> match;
    CourtIntruder intruder;

    int points[2] = {};    // the player's and his rival's
    int targetSide = 0;
    float flightTime = 0, serveDelay = 1, swingCooldown = 0;    // seconds
    float netDelay = 0;                                         // seconds until a fault at the net counts
    bool netPoint = false;                                      // and for whom
    std::optional<Blow> blow;
    const Manner* manner = &Correct;    // of whoever it comes to
    Engine::Vec3 previousShuttle;

public:
    FIELDS(BadmintonCourt, point, playerPrefabs, racketPrefab, shuttlePrefab, Match, PlayerPoints, RivalPoints,
           Incoming, Dormant)
};

}
