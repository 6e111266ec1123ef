#pragma once

#include "engine/core/component.h"

namespace Engine::Render {
class Camera;
}

namespace KelboGame::Devices {

/// The phone's camera, as those see it who are filmed.
class VlogCamera : public Engine::Component {
public:
    virtual bool Recording() const = 0;
    virtual bool Selfie() const = 0;
    virtual Engine::Render::Camera* Lens() const = 0;    // none while it is shut
};

}
