#pragma once

#include "game/challenges/activity_view.h"
#include "game/challenges/cleared_ground.h"
#include "game/challenges/stance.h"
#include "game/vehicles/brake_hold.h"

#include <memory>

namespace KelboGame::Town {
class CityCommerce;
}

namespace KelboGame::Challenges {

/// Runs the town's challenges, one at a time: offers the nearest, lets its rules play, pays once, and gives everything
/// back. It stands beside the town's commerce.
class CityActivities final : public Engine::Component {
public:
    // set in the scene
    std::vector<Engine::Ref<ActivityPoint>> points;    // of two that are equally near the first counts

    bool Busy() const { return session.has_value(); }
    const Round* Current() const { return session ? &session->round : nullptr; }
    Challenge* Rules() const { return session ? session->rules.get() : nullptr; }
    std::string Phase() const { return session ? session->round.phase : ""; }
    std::string Message() const { return session ? session->round.message : ""; }
    std::int32_t Earned() const;

    // Of a ball that he is about to send off: see Challenge.
    Engine::Vec3 AimTarget() const { return session ? session->rules->AimTarget() : Engine::Vec3{}; }
    Engine::Vec3 ShotVelocity(Engine::Vec3 from, Engine::Vec3 target, float duration) const;
    int CopyShotPreview(std::span<Engine::Vec3> points) const
    {
        return session ? session->rules->CopyShotPreview(points) : 0;
    }

    void StartNearby();    // after an advertisement; at once where none can be shown
    bool TryBegin(ActivityPoint& spot);
    void Cancel();    // everything is as before; what was paid stays his

    // behind its result
    void CloseResult();    // stays open until he is paid
    bool CanDoubleReward() const;
    void DoubleReward();
    bool Doubled() const;    // the bank has both

    static constexpr int Order = 140;
    static constexpr bool OnePerObject = true;
    void Started() override;
    void Frame() override;
    void Disabled() override;
    void Paused(bool on) override;

private:
    struct Root {    // of what is made for a challenge
        explicit Root(Engine::Object& made) : object(made) {}
        ~Root() { Engine::Destroy(object); }
        Root(const Root&) = delete;

        Engine::Ref<Engine::Object> object;
    };
    struct Session {    // and what its end gives back, the last first
        Session(ActivityPoint& at, Engine::Object& made, Character::ThirdPersonMotor& player,
                Vehicles::CityVehicle* car, Engine::Ui::Box& court);

        Engine::Ref<ActivityPoint> spot;
        const std::string receipt;    // for which the bank pays once
        const Root root;
        std::optional<ClearedGround> ground;
        std::optional<Stance> stance;
        Round round;
        std::unique_ptr<Challenge> rules;

        std::optional<Character::TakenOver> player;    // behind the result
        std::optional<Vehicles::BrakeHold> brake;
        bool paid = false;
    };

    bool Available() const;
    Engine::Vec3 UserPosition() const;
    bool CarOnly(const ActivityPoint& spot) const;
    ActivityPoint* Nearest() const;
    void Offer();
    bool CanBegin(const ActivityPoint* spot);
    void Play();
    void Finish();
    void CommitReward();

    Engine::Ref<Town::CityCommerce> commerce;
    Engine::Ref<Character::PlayerControls> controls;
    ActivityView view;

    std::optional<Session> session;
    Engine::Ref<ActivityPoint> nearby;      // that is offered
    double nextScan = 0, quietUntil = 0;    // unscaled time

public:
    FIELDS(CityActivities, points, Busy, Phase, Message, Earned)
};

}
