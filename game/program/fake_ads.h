#pragma once

#include "engine/platform/advertising_stand_in.h"
#include "engine/ui/control.h"
#include "engine/ui/label.h"

namespace KelboGame {

/// Draws what the stand-in of a phone's ads service shows, above everything of the game and unlike any of it.
class FakeAds {
public:
    explicit FakeAds(Engine::World& world);

    void Draw();    // before each frame

private:
    using Box = Engine::Ui::Box;
    using Service = Engine::Platform::AdvertisingStandIn;

    void Build(const Service::Sheet& sheet);
    Engine::Ui::Label& Text(std::string_view text, float height, float size);
    void AddButton(const char* name, Box& place, Service::Button does);
    std::string Count(const Service::Sheet& sheet) const;

    Engine::World& world;
    Service* const service;    // none: a real one, or none at all
    Engine::Ref<Engine::Object> root;
    Engine::Ref<Box> back;
    Engine::Ref<Engine::Ui::Label> count;
    Engine::Ref<Engine::Ui::Control> before;    // what keys were at
};

}
