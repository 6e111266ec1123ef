#pragma once

namespace KelboGame {

/// A component that must be ready before the player comes in: the loading screen stays until all are that are in play
/// and switched on.
class Preparing {
public:
    virtual ~Preparing() = default;
    virtual bool Ready() const = 0;
    virtual bool VisibleReady() const { return Ready(); }    // enough of it for what he sees first
};

}
