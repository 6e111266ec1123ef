#pragma once

#include "engine/render/made_model.h"

namespace KelboGame::Town {

/// A slack rubber hose between the pump and whoever carries its nozzle: it falls to the ground and follows his way.
class DispenserHose {
public:
    explicit DispenserHose(Engine::Object& parent);

    void Show(bool on) { object->SetActive(on); }
    /// From the pump over points on the ground to the nozzle, all in the world.
    void Lay(Engine::Vec3 pump, std::span<const Engine::Vec3> way, Engine::Vec3 nozzle, float ground);
    void Remove();

private:
    void Wrap();

    Engine::Ref<Engine::Object> object;
    Engine::Render::MeshRef mesh;
    std::vector<Engine::Vec3> corners, line;    // as it was told; as it lies, at equal steps
};

}
