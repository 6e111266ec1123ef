#pragma once

#include "engine/maths/bounds.h"
#include "game/town/shopkeeper_greeting.h"

namespace KelboGame {
class PhoneNotices;
}

namespace KelboGame::Town {

class CityCommerce;

/// Welcomes who comes into a showroom: the receptionist rises, looks at him and waves, and his phone says where he is.
class CityShowroomReception final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<ShopkeeperGreeting> greeter;
    Engine::Box greetingArea;    // in this object's space
    std::string welcome;         // empty: none

    static constexpr bool OnePerObject = true;
    static constexpr const char *VisitorPresent = "VisitorPresent",
                                *Standing = "Standing";    // of the greeter's motions
    void Started() override;
    void Frame() override;
    void Disabled() override;

private:
    Engine::Object* Visitor() const;
    void Receive(Engine::Object* next);
    void Welcome();

    Engine::Ref<CityCommerce> town;
    Engine::Ref<PhoneNotices> phone;
    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Engine::Object> visitor, lookTarget, gazeTarget;    // him; his head; that, once she stands
    double nextCheck = 0;                                           // unscaled time
    int greetingsOnArrival = 0;
    bool welcomed = false;

public:
    FIELDS(CityShowroomReception, greeter, greetingArea, welcome)
};

}
