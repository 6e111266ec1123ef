#pragma once

#include "engine/platform/window.h"

namespace KelboGame {

/// Keys with which a developer does to the game what a phone would do. Only with --phone or --development.
class FakePhone {
public:
    FakePhone(Engine::World& world, Engine::Platform::Window& window) : world(world), window(window) {}

    void Listen(double realSeconds);
    float Notch(float otherwise) const { return notch.value_or(otherwise); }

    static std::string Help();

private:
    struct Act {
        const char* help;
        void (*run)(FakePhone& phone);
    };
    static const Act acts[];

    Engine::World& world;
    Engine::Platform::Window& window;
    std::optional<float> notch;
    double now = 0, returns = 0;    // from the background
    std::size_t screen = 0;
};

}
