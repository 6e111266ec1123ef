#include "game/town/world/city_guidance.h"

#include "engine/maths/plane.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr float BesideRoad = 16;         // metres: farther off, one has to get onto it first
constexpr float Moving = 5;              // km/h: slower ones turn on the spot
constexpr float Behind = -0.5f;          // cosine of what is no bend but the wrong way
constexpr float Bend = 32;               // degrees: less is the same road
constexpr float ShortestArm = 3;         // metres on both sides of a bend
constexpr float Close = 60, Off = 18;    // metres to the end, and from there to the place

/// The first bend that anybody would call one.
std::optional<CityGuidance> NextTurn(std::span<const Vec2> way)
{
    float ahead = 0;
    for (std::size_t i = 1; i + 1 < way.size(); i++) {
        const Vec2 in = way[i] - way[i - 1], out = way[i + 1] - way[i];
        ahead += Length(in);
        if (Length(in) < ShortestArm || Length(out) < ShortestArm) continue;
        if (Angle({in.x, 0, in.y}, {out.x, 0, out.y}) < Bend) continue;
        const bool left = Cross(in, out) >= 0;
        return CityGuidance{(left ? "Left in " : "Right in ") + FormatDistance(ahead),
                            left ? "corner-up-left" : "corner-up-right"};
    }
    return {};
}

}

CityGuidance Guide(std::span<const Vec2> way, CityRoadRouter::Gaps gaps, float heading, float kph)
{
    if (gaps.start > BesideRoad) return {"Join the highlighted road", "route"};
    if (kph > Moving && way.size() >= 2) {
        const float angle = heading / DegreesPerRadian;
        if (Dot(Vec2{std::sin(angle), std::cos(angle)}, Normal(way[1] - way[0])) < Behind)
            return {"Turn around when safe", "rotate-ccw"};
    }
    if (const auto turn = NextTurn(way)) return *turn;
    if (gaps.start + gaps.end + LengthOf(way) < Close)
        return {gaps.end > Off ? "Approach destination off road" : "Destination ahead", "map-pin"};
    return {"Continue on route", "arrow-up"};
}

float LengthOf(std::span<const Vec2> way)
{
    float length = 0;
    for (std::size_t i = 1; i < way.size(); i++) length += Length(way[i] - way[i - 1]);
    return length;
}

std::string FormatDistance(float metres)
{
    if (metres < 1000) return std::to_string(Whole(metres / 5) * 5) + " m";
    char text[32];
    std::snprintf(text, sizeof text, "%.1f km", double(metres) / 1000);
    return text;
}

}
