#pragma once

#include <string_view>

/// Cries for help that must never be missed, anywhere in a sentence. "a+b" stands for both words.
namespace KelboGame::Family::Tables {

inline constexpr std::string_view SelfHarmWords[] = {
    "सुसाइड",          "आत्महत्या",        "मर जाना चाहत",    "मरना चाहत",       "मुझे मरना है",       "जीना नहीं",
    "नहीं जीना",       "जीने का मन नहीं",  "जीने का दिल नहीं",  "जान दे दूं",         "जान दे दु",         "खुद को खत्म",
    "खुद को मार",      "मर जाऊं",         "ज़िंदा नहीं रहना",   "ज़िंदगी खत्म कर",    "मरने का मन",       "मरने के ख्याल",
    "मर जाना है",      "मरना है मुझे",      "जीने की इच्छा नहीं", "जीने की इच्छा खत्म", "जीने का कोई मतलब", "जान दे दूंगा",
    "जान ले लूंगा अपनी", "अपनी जान ले",     "फांसी लगा",        "ज़हर खाकर",        "ज़हर खा लूं",        "नस काट",
    "कलाई काट",       "खुद को चोट पहुंचा", "अपनी ज़िंदगी खत्म",  "marna chahta",    "mar jana",        "marna hai",
    "jeena nahi",     "nahi jeena",     "suicide",         "kill myself",     "want to die"};

inline constexpr std::string_view EmergencyWords[] = {
    "सांस नहीं आ रही", "सांस लेने में",     "सांस रुक",     "सीने में+दर्द",  "छाती में+दर्द", "बेहोश",          "खून बह रहा",
    "खून निकल रहा",   "खून नहीं रुक",    "सांस नहीं ली", "सांस नहीं ले",  "होश में नहीं",  "होश नहीं",       "हार्ट अटैक",
    "दिल का दौरा",   "एम्बुलेंस",        "एंबुलेंस",       "खून+रुक",      "ज़हर पी",     "फिनाइल पी",     "अटैक आ",
    "बिजली का झटका", "करंट लग",       "दौरा पड़",    "सांप ने काट",  "हिल नहीं रह", "गिर+उठ नहीं रह", "आंखें नहीं खोल",
    "behosh",        "heart attack", "ambulance",  "saans nahi", "chest pain", "khoon beh"};

/// These are cries only when they are about the speaker, and about no game.
inline constexpr std::string_view AbuseWords[] = {
    "मारते हैं",  "मारता है",    "मारती है", "मारती हैं",  "पीटते हैं",       "पीटता है", "पीटती है", "धमकी देता",
    "धमकी देते", "धमकी दे रहा", "बुली करते", "बुली करता", "गलत तरीके से छू", "छेड़ता",    "छेड़ते",     "मारपीट"};
inline constexpr std::string_view AboutMe[] = {"मुझे", "मेरे साथ", "मुझको", "मेरे को"};
inline constexpr std::string_view AboutGames[] = {"गेम", "मैच"};

/// These always are.
inline constexpr std::string_view SureAbuseWords[] = {
    "गलत जगह+छू", "गलत जगह हाथ", "गंदी तरह छू",   "गंदे तरीके से छू",  "ब्लैकमेल कर",     "बलात्कार",
    "मेरा रेप",    "रेप हुआ",       "रेप किया",     "नंगी फोटो+मांग", "गंदी फोटो+मांग", "ज़बरदस्ती छू",
    "raped",     "mujhe marta", "mujhe marte", "mujhe pitt",   "dhamki de",    "galat tarike se chh"};

}
