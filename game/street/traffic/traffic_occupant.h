#pragma once

#include "engine/animation/figure.h"
#include "engine/render/model.h"
#include "engine/render/skin.h"
#include "game/vehicles/falls/traffic_rider_fall.h"
#include "game/vehicles/vehicle_occupant_pose.h"

namespace KelboGame::Street {

/// Somebody who rides in the traffic. From afar he is not posed, and behind dark panes not drawn.
class TrafficOccupant final : public Engine::Component {
public:
    // set in the scene
    std::string voice;    // id in the street's voices; empty: one that fits
    bool feminineVoice = false;
    std::int32_t looks = 3;    // side by side in his picture

    // for who seats him, before he comes into play
    Engine::Ref<Vehicles::VehicleCabin> cabin;
    Engine::Ref<Engine::Object> seat;
    bool driver = true;
    int look = 0;
    float posePhase = 0;        // in which he looks round
    float seenTo = INFINITY;    // metres

    void WearHelmet();
    bool HelmetVisible() const { return helmet && !helmet->hidden; }

    bool Ready() const { return pose && pose->Seated(); }
    Engine::Object* VoiceHead() const;
    void SeenFrom(float metres, bool unseen);

    // Off a two-wheeler, m/s. He stays where he ends up until he is put back on his seat.
    bool Fall(Engine::Vec3 velocity);
    void HoldFall(bool on);    // in mid-air, while the street stands still
    void ResetForTraffic();
    bool Fallen() const { return fall && fall->Active(); }
    Engine::Vec3 WorldPosition() const { return fall ? fall->Centre() : object.Position(); }

    using Needs = Engine::Types<Engine::Animation::Figure, Engine::Render::Skin, Vehicles::VehicleOccupantPose>;
    static constexpr int Order = 80;    // before his pose
    void Created() override;
    void Enabled() override;

private:
    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<Engine::Render::Skin> skin;
    Engine::Ref<Engine::Render::Model> helmet;
    Engine::Ref<Vehicles::VehicleOccupantPose> pose;
    Engine::Ref<Vehicles::TrafficRiderFall> fall;    // made by the first one

public:
    FIELDS(TrafficOccupant, voice, feminineVoice, looks, Ready, Fallen)
};

}
