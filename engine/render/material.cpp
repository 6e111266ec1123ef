#include "engine/render/material.h"

#include <algorithm>

namespace Engine::Render {

namespace {

std::string_view Standard(std::string_view name) { return name == "_Color" ? "_BaseColor" : name; }

}

void Values::Set(std::string_view name, Value value)
{
    name = Standard(name);
    for (auto& [known, held] : all)
        if (known == name) return void(held = value);
    all.emplace_back(name, value);
}

std::optional<Value> Values::Get(std::string_view name) const
{
    name = Standard(name);
    for (const auto& [known, held] : all)
        if (known == name) return held;
    return {};
}

void Values::Clear(std::string_view name)
{
    std::erase_if(all, [&](const auto& entry) { return entry.first == Standard(name); });
}

void Overrides::Set(std::string_view name, Value value, int slot)
{
    auto at = std::find_if(slots.begin(), slots.end(), [&](const auto& s) { return s.first >= slot; });
    if (at == slots.end() || at->first != slot) at = slots.insert(at, {slot, {}});
    if (at->second.Get(name) == value) return;
    at->second.Set(name, value);
    changes++;
}

std::optional<Value> Overrides::Get(std::string_view name) const
{
    for (const auto& [slot, values] : slots)    // Everywhere comes first
        if (const auto value = values.Get(name)) return value;
    return {};
}

std::optional<Value> Overrides::Get(std::string_view name, int slot) const
{
    std::optional<Value> value;
    for (const auto& [of, values] : slots)
        if (of == slot || of == Everywhere)
            if (const auto found = values.Get(name)) value = found;
    return value;
}

void Overrides::Clear(std::string_view name, int slot)
{
    for (auto& [of, values] : slots)
        if (of == slot) values.Clear(name);
    changes++;
}

}
