#pragma once

namespace KelboGame {

/// Whatever of the game comes from outside.
inline constexpr const char* Credits =
    "Pictograms\nLucide, ISC licence\n\n"
    "Letters\nNoto Sans and Noto Sans Devanagari, SIL Open Font Licence\n\n"
    "The family's voices\nfestvox-hi-nsk, recorded at C-DAC Mumbai, GNU General Public Licence 2 or later, and eSpeak NG, "
    "GNU General Public Licence 3 or later";

}
