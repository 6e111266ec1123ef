#pragma once

#include <string>

namespace KelboGame {

/// Whatever of the game others made.
struct ForeignWork {
    const char *what, *whose;
};
inline constexpr ForeignWork ForeignWorks[] = {
    {"Recordings that the family's voices are cut from",
     "Hindi NSK by Priti Patil, the Janabhaaratii team of C-DAC Mumbai and Chaitanya Kamisetty, GNU General Public "
     "License 2 or later"},
    {"The voice behind what nobody has recorded",
     "eSpeak NG by its contributors, GNU General Public License 3 or later"},
    {"Icons", "Lucide by its contributors, ISC licence; some of them from Feather by Cole Bemis, MIT licence"},
    {"Fonts", "Noto Sans and Noto Sans Devanagari by Google, SIL Open Font License"},
    {"Libraries",
     "Filament, Apache License 2.0; Bullet, Recast Navigation and SDL, zlib licence; OpenAL Soft, GNU Library General "
     "Public License 2 or later; Ogg Vorbis, BSD licence; HarfBuzz and RapidJSON, MIT licence; FreeType, FreeType "
     "License; ICU, Unicode licence; curl, curl licence; stb, public domain; libjpeg-turbo, based in part on the work "
     "of the Independent JPEG Group"},
};

inline std::string Credits()
{
    std::string all;
    for (const ForeignWork& work : ForeignWorks)
        all += std::string(all.empty() ? "" : "\n\n") + work.what + "\n" + work.whose;
    return all;
}

}
