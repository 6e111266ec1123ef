#pragma once

/// Which sheet lies over which: the orders of all canvases.
namespace KelboGame::Layer {

inline constexpr int Thumbs = 10;    // sticks and buttons on foot
inline constexpr int Radar = 35;
inline constexpr int Driving = 36;
inline constexpr int Town = 37, TownOpen = 190;    // prompts of the town; one of its points, open
inline constexpr int Fitting = 90;                 // of the house
inline constexpr int Wardrobe = 100;
inline constexpr int Family = 130;
inline constexpr int Phone = 140;    // and the laptop
inline constexpr int Map = 175;
inline constexpr int Festival = 188;
inline constexpr int Visit = 198;
inline constexpr int Challenge = 205;
inline constexpr int Fuel = 210;
inline constexpr int Recovery = 220;
inline constexpr int Arrival = 230;    // hides the town until it stands there
inline constexpr int Settings = 260;
inline constexpr int News = 500;
inline constexpr int Loading = 1000;
inline constexpr int DayChange = 4000;
inline constexpr int Advertisement = 32760;
inline constexpr int System = 32767;    // what comes from outside the game

}
