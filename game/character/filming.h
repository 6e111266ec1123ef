#pragma once

namespace Engine::Render {
class Camera;
}

namespace KelboGame::Character {

/// The phone's camera, as those see it who are filmed. A component.
class Filming {
public:
    virtual ~Filming() = default;
    virtual bool Recording() const = 0;
    virtual bool Selfie() const = 0;
    virtual Engine::Render::Camera* Lens() const = 0;    // none while it is shut
};

}
