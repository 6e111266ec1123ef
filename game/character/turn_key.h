#pragma once

namespace KelboGame::Character {

/// Somebody may need the key that turns a car on the spot for something else. A component.
class TurnKeyOwner {
public:
    virtual ~TurnKeyOwner() = default;
    virtual bool OwnsTurnKey() const = 0;
};

}
