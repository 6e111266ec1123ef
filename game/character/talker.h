#pragma once

namespace KelboGame::Character {

/// A component of somebody who may be in a talk: his body shows it.
class Talker {
public:
    virtual ~Talker() = default;
    virtual bool Talking() const = 0;     // speaks or listens
    virtual bool Speaking() const = 0;    // his line is heard
};

}
