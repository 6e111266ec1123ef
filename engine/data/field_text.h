#pragma once

#include "engine/core/component.h"

#include <charconv>
#include <optional>
#include <string>

namespace Engine {

/// A listed field or getter as text, for tours: "needs.energy", "path[2].x", "path.count". None when there is no such
/// field. Numbers are the shortest, true and false are words, a reference is the name of its object.
template<class T> std::optional<std::string> FieldText(const T& value, std::string_view path);

namespace Details {

template<class T> constexpr bool IsRef = false;
template<class T> constexpr bool IsRef<Ref<T>> = true;

template<class T> std::string PlainText(const T& value)
{
    if constexpr (std::is_same_v<T, bool>) return value ? "true" : "false";
    else if constexpr (std::is_enum_v<T>) return PlainText(std::underlying_type_t<T>(value));
    else if constexpr (std::is_arithmetic_v<T>) {
        char digits[32];
        return {digits, std::to_chars(digits, std::end(digits), value).ptr};
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) return std::string(std::string_view(value));
    else if constexpr (IsRef<T>) {
        if (!value) return "none";
        if constexpr (requires { value->object.name; }) return value->object.name;
        else if constexpr (requires { value->name; }) return value->name;
        else return "something";
    } else if constexpr (Record<T>) {
        std::string all;
        EachField(value, [&](const char*, const auto& field) { all += (all.empty() ? "" : " ") + PlainText(field); });
        return all;
    } else if constexpr (requires { bool(value); }) return value ? "something" : "none";
    else return "something";
}

}

template<class T> std::optional<std::string> FieldText(const T& value, std::string_view path)
{
    if (path.empty()) return Details::PlainText(value);
    if (path.front() == '.') path.remove_prefix(1);
    if constexpr (std::ranges::random_access_range<const T> && !std::is_same_v<T, std::string>) {
        if (path == "count") return std::to_string(std::ranges::size(value));
        const std::size_t close = path.find(']');
        std::size_t index = 0;
        if (path.front() != '[' || close == path.npos) return {};
        const auto [end, error] = std::from_chars(path.data() + 1, path.data() + close, index);
        if (error != std::errc() || index >= std::size_t(std::ranges::size(value))) return {};
        return FieldText(value[index], path.substr(close + 1));
    } else if constexpr (Record<T>) {
        const std::string_view name = path.substr(0, path.find_first_of(".["));
        std::optional<std::string> text;
        T::Fields([&](const char* field, auto member) {
            if (name != field) return;
            if constexpr (std::is_invocable_v<decltype(member), const T&>) {
                const auto& found = std::invoke(member, value);
                text = FieldText(found, path.substr(name.size()));
            }
        });
        return text;
    } else return {};
}

}
