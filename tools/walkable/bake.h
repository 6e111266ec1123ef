#pragma once

#include "engine/core/scene.h"
#include "engine/maths/bounds.h"
#include "engine/navigation/navigation.h"
#include "engine/navigation/walkable.h"

namespace Engine::Navigation {

/// Who will walk there, and how finely it is measured; metres and degrees.
struct Measure {
    float cell = 0.05f, cellHeight = 0.02f;    // 0.08 would close a door of 0.8 m
    float radius = 0.25f, height = 1.8f;
    float step = 0.3f, slope = 45;
};

/// The mesh of all that stands in this part of the scene, as its markers say. What can't be reached from the largest
/// piece is left out: table tops, roofs, the insides of walls. Throws BadData when there is no floor at all.
Walkable Bake(const Scene& scene, const Box& part, const Measure& measure = {});

/// The mesh that a Ground component names, on all that the scenes hold together. Boxes of markers below other grounds
/// say nothing about this one.
Walkable Bake(const std::vector<const Scene*>& scenes, const Ground& ground);

}
