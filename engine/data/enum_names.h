#pragma once

#include <array>
#include <bit>
#include <optional>
#include <string_view>
#include <utility>

namespace Engine {

/// How the source calls a value of an enum, "Box"; empty for numbers that have no name. The enum itself is the only list.
template<auto Value> constexpr std::string_view ValueName()
{
    std::string_view name = __PRETTY_FUNCTION__;    // "... Value = Engine::Shape::Box]", or "(Engine::Shape)5]"
    name = name.substr(name.find("Value = ") + 8);
    name = name.substr(0, name.find_first_of(";]"));
    name = name.substr(name.rfind(':') + 1);
    return name.find(')') == name.npos ? name : "";
}

/// The names of 0 to 63, though an enum of few values can't hold all of them.
template<class E, int... Numbers> constexpr auto ValueNames(std::integer_sequence<int, Numbers...>)
{
    return std::array{ValueName<std::bit_cast<E>(std::underlying_type_t<E>(Numbers))>()...};
}

template<class E> std::optional<E> ValueNamed(std::string_view name)
{
    static constexpr auto names = ValueNames<E>(std::make_integer_sequence<int, 64>());
    for (std::size_t i = 0; i < names.size(); i++)
        if (!name.empty() && names[i] == name) return E(i);
    return {};
}

}
