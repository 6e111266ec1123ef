#pragma once

#include "engine/maths/rotation.h"

#include <optional>

namespace Engine {
class Object;
}

namespace KelboGame::Town {

class CityPoint;

// Where new vehicles fit. `model` is the template of one; `ignored` may stand in its way, as does what is as low as a kerb.
bool ClearDelivery(const Engine::Object& model, const Engine::Place& at, const Engine::Object* ignored = nullptr);
bool TrafficStopsBefore(const Engine::Object& model, const Engine::Place& at);    // who drives there now
std::optional<Engine::Place> TryDeliveryPose(const CityPoint& shop, const Engine::Object& model,
                                             const Engine::Object* ignored = nullptr);

}
