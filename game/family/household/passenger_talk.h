#pragma once

#include "engine/physics/collider.h"
#include "game/family/speech/family_dialogue.h"
#include "game/family/speech/family_ride_conversation.h"

#include <array>
#include <optional>

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Family {

class FamilyLife;
class FamilyNpc;

/// What a member of the family says about a drive: small remarks, warnings before walls, relief after them. The player may
/// answer most of it. It lasts as long as the ride.
class PassengerTalk final : public Engine::Tracked, public FamilyRideConversation {
public:
    PassengerTalk(FamilyNpc& actor, Vehicles::CityVehicle& vehicle);
    ~PassengerTalk() override;

    void Tick();    // in each frame
    void Impact(Engine::Vec3 point, float strength);

    bool RepliesOpen() const override;    // while the remark shows
    std::string ReplyLabel(int reply) const override;
    void Reply(int reply) override;

    FamilyRideEvent LastEvent() const { return lastEvent; }
    int SpokenCount() const { return spoken; }

    /// How the drive goes, some times a second. Tick finds that out.
    struct Sample {
        float kph = 0;
        bool onRoad = false, offRoad = false;
        bool danger = false;    // something is right ahead
    };
    void Evaluate(const Sample& now, float seconds);

private:
    using Event = FamilyRideEvent;

    Sample Look();
    bool AboutToHit() const;
    bool SayUrgent(const Sample& now);
    void Remark(const Sample& now);
    void AnswerReply();
    bool Say(Event event, double cooldown, bool urgent = false);
    bool Fits(FamilyRideVehicle kind) const;
    double Now() const;

    Engine::Ref<FamilyNpc> actor;
    Engine::Ref<FamilyLife> life;
    Engine::Ref<Vehicles::CityVehicle> vehicle;
    struct Ground {    // under a wheel
        Engine::Ref<Engine::Physics::Collider> collider;
        int kind = 0;    // 1 road, -1 none
    };
    std::array<Ground, 4> grounds;

    static constexpr std::size_t Events = std::size_t(Event::ReplyScenic) + 1;
    std::array<int, Events> variant{};     // of each event, which to say next
    std::array<double, Events> after{};    // when it may be said again
    double sampledAt = 0, nextLine = 0, nextCruise = 0, repairAt = 0, replyUntil = 0;    // 0: none
    float fastFor = 0, offFor = 0, roadFor = 0, slowFor = 0;                             // seconds
    bool warnedFast = false, warnedOff = false, greets = true;

    std::optional<Event> impact;
    double impactExpires = 0;
    std::optional<int> reply;    // of the player, which waits for its answer
    bool replySpoken = false;

    Event lastEvent{};
    int spoken = 0;
};

}
