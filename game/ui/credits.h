#pragma once

namespace KelboGame {

/// Whatever of the game others made.
inline constexpr const char* Credits =
    "Recordings that the family's voices are cut from\n"
    "Hindi NSK by Priti Patil, the Janabhaaratii team of C-DAC Mumbai and Chaitanya Kamisetty, "
    "GNU General Public License 2 or later\n\n"
    "The voice that says what nobody has recorded\n"
    "eSpeak NG by its contributors, GNU General Public License 3 or later\n\n"
    "Pictograms\n"
    "Lucide by its contributors, ISC licence; some of them from Feather by Cole Bemis, MIT licence\n\n"
    "Letters\n"
    "Noto Sans and Noto Sans Devanagari by the Noto Project Authors, SIL Open Font License";

}
