#pragma once

#include "game/street/traffic/driver_voices.h"

namespace KelboGame::Street {

class StreetPedestrian;

/// Who speaks for people on foot. A component.
class WalkerVoices {
public:
    virtual ~WalkerVoices() = default;
    virtual bool TrySpeak(StreetPedestrian& who, StreetVoiceEvent kind) = 0;    // false: not now
    virtual bool PlayerOnFoot() const = 0;
};

}
