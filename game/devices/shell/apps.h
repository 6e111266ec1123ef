#pragma once

#include "engine/maths/colour.h"

#include <string_view>
#include <vector>

namespace KelboGame::Devices {

/// What one opens on phone and laptop, and what players see of it there. A new one is a row here, a page of its own
/// (device_page.h) and a sign (content/make/signs/apps.py): a test names what is missing.
struct App {
    const char* id;
    const char* sign;     // one of its own, or the end of "mobile-…" and "desk-…"
    bool phone = true;    // among its apps, in this order; the first eight stand on the home page
    int laptop = 0;       // place there, from 1; 0: none
    const char* name = id;
    const char *laptopName = name, *laptopSign = sign;
    struct Plate {    // for a sign that brings none
        Engine::Colour colour{0, 0, 0, 0};
        float size = 52;    // of 56 units
    } plate{};

    static const App* Of(std::string_view id);    // none: a page that one gets to in another way
    static std::vector<const App*> On(bool laptop);
};

inline constexpr App Apps[] = {
    {.id = "Camera", .sign = "camera"},
    {.id = "Drone", .sign = "app-drone"},
    {.id = "Gallery", .sign = "gallery", .laptopName = "File Explorer", .laptopSign = "files"},
    {.id = "VIzev", .sign = "app-vizev", .laptop = 2},
    {.id = "Weather", .sign = "app-sun", .plate = {{0.14f, 0.42f, 0.76f, 1}, 56}},
    {.id = "Code", .sign = "app-code"},
    {.id = "Browser", .sign = "browser", .laptop = 4, .name = "Internet", .laptopName = "Browser"},
    {.id = "Bank", .sign = "app-bank", .laptop = 6, .plate = {{0.08f, 0.48f, 0.34f, 1}}},
    {.id = "Contacts", .sign = "contacts"},
    {.id = "Settings", .sign = "settings", .laptop = 7},
    {.id = "Studio", .sign = "app-studio", .laptop = 5, .name = "VI Studio", .plate = {{1, 1, 1, 1}}},
    {.id = "Notes", .sign = "notes", .laptop = 3, .laptopName = "Notebook"},
    {.id = "Calculator", .sign = "calculator", .laptop = 8},
    {.id = "Clock", .sign = "clock", .laptop = 9},
    {.id = "Dialer", .sign = "phone", .name = "Phone"},
    {.id = "Explorer", .sign = "files", .phone = false, .laptop = 1, .name = "File Explorer"},
    {.id = "Roadside", .sign = "roadside", .phone = false},
    {.id = "Credits", .sign = "credits", .phone = false},
};

}
