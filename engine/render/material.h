#pragma once

#include "engine/data/asset.h"
#include "engine/maths/colour.h"
#include "engine/maths/vector.h"

#include <optional>

namespace Engine::Render {

/// Up to four numbers: a colour, a place with a size, a single one.
struct Value {
    float x = 0, y = 0, z = 0, w = 0;

    Value() = default;
    Value(float x) : x(x) {}
    Value(Colour c) : x(c.r), y(c.g), z(c.b), w(c.a) {}
    Value(Vec3 v, float w = 0) : x(v.x), y(v.y), z(v.z), w(w) {}
    bool operator==(const Value&) const = default;
};

/// Values by name. Any name may be written and read back; surfaces take "_BaseColor" (also called "_Color"),
/// "_EmissionColor", "_EmissionShown" (how much of that pictures show), "_Smoothness", "_Metallic", "_BaseMap_ST" (the part
/// of their picture that shows: width and height, then where it begins from the lower left corner) and what their shader
/// names.
class Values {
public:
    void Set(std::string_view name, Value value);
    std::optional<Value> Get(std::string_view name) const;
    void Clear(std::string_view name);
    void Clear() { all.clear(); }
    bool operator==(const Values&) const = default;

private:
    std::vector<std::pair<std::string, Value>> all;
};

/// A data asset: a surface with something special to it. None: the ordinary one.
struct Shader {
    /// Names the value that holds a ball (centre and radius) in which the sun's edges melt and its light wraps round:
    /// for faces.
    std::string softLight;

    FIELDS(Shader, softLight)
};

/// What a surface wears. Drawables share materials, so two are the same only when they are the same object.
struct Material {
    std::string name;
    Asset<Shader> shader;
    Values values;
};
using MaterialRef = std::shared_ptr<Material>;

/// Values of one drawable that go before those of its materials; those of a slot go first. They outlive its materials.
class Overrides {
public:
    static constexpr int Everywhere = -1;

    void Set(std::string_view name, Value value, int slot = Everywhere);
    std::optional<Value> Get(std::string_view name) const;    // for all slots, else of the lowest that has one
    std::optional<Value> Get(std::string_view name, int slot) const;    // what holds there
    void Clear(std::string_view name, int slot = Everywhere);
    void Clear() { slots.clear(), changes++; }
    std::uint32_t Changes() const { return changes; }

private:
    std::vector<std::pair<int, Values>> slots;    // in rising order
    std::uint32_t changes = 0;
};

}
