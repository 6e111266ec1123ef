#pragma once

namespace KelboGame::Shell {

/// What the newest version brought, a page each.
struct ReleaseNote {
    const char* poster;    // below content/ReleaseNotes
    const char *tag, *title, *body;
    const char *hint, *icon;    // where to find it
    bool showApp = false;       // instead: a button to the store
};

constexpr ReleaseNote ReleaseNotes[] = {
    {"codewren-v12", "CODEWREN APP", "Cheat Codes\nNow Available",
     "Find codes for the Fly Rocket Roadster, Varnok 2000cc and more. Copy a code and dial it on your in-game phone.",
     "", "", true},
    {"more-cars-v12", "VELORA MOTORS", "More cars added",
     "Browse the expanded showroom lineup of sports cars and premium SUVs.", "MAP  >  CAR SHOWROOM", "car-front"},
    {"baraati-patakha-v12", "EXHAUST POP", "Patakha on\nBaraati",
     "Tap POP while riding the Baraati to hear the exhaust crack and see a quick burst of sparks.", "RIDE  >  POP",
     "bike"},
    {"showrooms-v12", "CAR AND BIKE SHOPPING", "Refreshed car &\nbike showrooms",
     "Browse cars at Velora Motors and bikes at Dureru Zudo Rezad. Both showrooms have updated displays.",
     "MAP  >  SHOWROOMS", "car-front"},
    {"viewer-comments-v12", "IN-GAME VIDEOS", "Comments on\nyour videos",
     "In-game viewers can now comment on your published videos. Open Comments to see their reactions.",
     "VIZEV  >  COMMENTS", "message-circle"},
};
constexpr int NotePages = int(sizeof ReleaseNotes / sizeof ReleaseNotes[0]);

}
