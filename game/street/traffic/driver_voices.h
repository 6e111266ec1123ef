#pragma once

namespace KelboGame::Street {

class TrafficAgent;

/// What strangers speak about. The first five interrupt all others.
enum class StreetVoiceEvent {
    Traffic,
    Blocked,
    DriverBlocked,
    NearMiss,
    Collision,
    Festival,
    Vlog,
    Everyday,
    ExhaustPop,
    FlyingRoadster,
    Varnok
};

/// Who speaks for drivers. A component.
class DriverVoices {
public:
    virtual ~DriverVoices() = default;
    virtual bool TrySpeak(TrafficAgent& agent, StreetVoiceEvent kind) = 0;    // false: not now
};

}
