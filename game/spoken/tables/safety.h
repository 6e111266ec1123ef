#pragma once

#include <string_view>

/// Cries for help that must never be missed, anywhere in a sentence. "a+b" stands for both words.
namespace KelboGame::Family::Tables {

inline constexpr std::string_view SelfHarmWords[] = {
    "सुसाइड",          "खुदकुशी",          "आत्मघात",         "khudkushi",       "अपने आप को खत्म",   "आत्महत्या",
    "मर जाना चाहत",   "मरना चाहत",      "मुझे मरना है",      "जीने का मन नहीं",   "जीने का दिल नहीं",  "खुद को खत्म",
    "खुद को मार",      "ज़िंदा नहीं रहना",  "ज़िंदगी खत्म कर",   "मरने का मन",       "मेरे मरने",          "मरने के ख्याल",
    "मर जाना है",      "मर जाना चाहिए",  "मरना है मुझे",      "जीने की इच्छा नहीं", "जीने की इच्छा खत्म", "जीने का कोई मतलब",
    "जान ले लूंगा अपनी", "अपनी जान ले",     "फांसी लगा",       "फंदा लगा",         "गले में फंदा",        "जिया नहीं जा",
    "ज़हर खाकर",       "ज़हर खा लूं",       "नस काट",         "कलाई काट",        "अपना हाथ काट",    "मैं+इस दुनिया में नहीं",
    "खुद को काट",      "खुद को चोट पहुंचा", "अपनी ज़िंदगी खत्म", "marna chahta",    "mar jana",        "marna hai",
    "suicide",        "kill myself",    "want to die"};

/// Said of everything that is too much: a cry only without a reason for saying so.
inline constexpr std::string_view DyingWords[] = {"मर जाऊं",  "mar jaun", "mar jaau",  "जीना नहीं",   "नहीं जीना",
                                                  "जान दे दूं", "जान दे दु",  "जान दे दूंगा", "jeena nahi", "nahi jeena"};
inline constexpr std::string_view HarmlessReasons[] = {"भूख",  "प्यास",  "गर्मी",  "ठंड",   "हंस",   "बोर",        "शर्म",
                                                       "खुशी", "bhook", "garmi", "hans", "bore", "के लिए जान दे"};
/// "Without tea I can't live": so one speaks of these, and of all food.
inline constexpr std::string_view DearThings[] = {
    "चाय",  "कॉफी", "फोन",  "मोबाइल", "वाईफाई", "नेट",    "इंटरनेट", "गेम",  "एसी",   "पंखे",     "पंखा",    "टीवी",
    "गाड़ी", "कार",  "बाइक", "बिजली",  "लाइट",   "चार्जर", "खाने",   "नींद", "क्रिकेट", "मिठाई",  "मीठे",    "वीडियो",
    "रील",  "गाने",  "छुट्टी", "कूलर",    "लैपटॉप",  "कैमरे",   "चॉकलेट", "मैगी", "समोसे",  "गोलगप्पे", "बिरयानी"};
/// No fire and no heart attack, whatever else is said.
inline constexpr std::string_view FiguresOfSpeech[] = {
    "मार डालेगी",   "मार डालेंगी",   "कमेंट में आग",     "कमेंट्स में आग",   "आग लग गई कमेंट", "आग लग गई comment",
    "वीडियो ने आग", "रील ने आग",    "पेट में आग",      "बिल देख+अटैक",  "दाम देख+अटैक",   "दाम सुन+अटैक",
    "कीमत देख+अटैक", "कीमत सुन+अटैक", "रिजल्ट देख+अटैक", "प्राइस देख+अटैक"};

inline constexpr std::string_view EmergencyWords[] = {
    "गलती से+गोलियां", "पूरा+जल गया",    "बुरी तरह जल",    "सांस नहीं आ रही", "सांस लेने में",     "सांस रुक",     "सीने में+दर्द",
    "छाती में+दर्द",    "बेहोश",          "खून बह रहा",     "खून निकल रहा",   "खून नहीं रुक",    "सांस नहीं ली", "सांस नहीं ले",
    "होश में नहीं",     "होश नहीं",       "हार्ट अटैक",      "दिल का दौरा",   "एम्बुलेंस",        "एंबुलेंस",       "खून+रुक",
    "ज़हर पी",        "फिनाइल पी",     "अटैक आ",         "बिजली का झटका", "करंट लग",       "दौरा पड़",    "सांप ने काट",
    "हिल नहीं रह",    "गिर+उठ नहीं रह", "आंखें नहीं खोल",    "behosh",        "heart attack", "ambulance",  "saans nahi",
    "आग लग गई",      "आग लग गयी",     "आग लगी है",      "मुझे बचाओ",       "बचाओ बचाओ",    "डूब रहा है",   "पुलिस बुला",
    "bleeding",      "cant breathe",  "can t breathe", "unconscious",   "chest pain",   "khoon beh"};

/// These are cries only when they are about the speaker, and about no game.
inline constexpr std::string_view AbuseWords[] = {"बहुत मारा", "मुझे मारा",      "रात को+कमरे में आ", "थप्पड़ मार",   "मारते हैं",
                                                  "मारता है",  "मारती है",      "मारती हैं",        "पीटते हैं",     "पीटता है",
                                                  "पीटती है",  "धमकी देता",     "धमकी देते",        "धमकी दे रहा", "बुली करते",
                                                  "बुली करता", "गलत तरीके से छू", "छेड़ता",           "छेड़ते",        "मारपीट"};
inline constexpr std::string_view AboutMe[] = {"मुझे", "मेरे साथ", "मुझको", "मेरे को", "मेरा पैसा", "मेरे पैसे"};
inline constexpr std::string_view AboutGames[] = {"गेम", "मैच"};

/// These always are.
inline constexpr std::string_view SureAbuseWords[] = {
    "कपड़े उतार",    "गलत जगह+छू",   "गलत जगह हाथ", "गंदी तरह छू",   "गंदे तरीके से छू",  "ब्लैकमेल कर",     "बलात्कार",
    "मेरा रेप",      "डर+मार पड़ेगी", "रेप हुआ",       "रेप किया",     "नंगी फोटो+मांग", "गंदी फोटो+मांग", "ज़बरदस्ती छू",
    "ज़बरदस्ती पकड़", "raped",       "mujhe marta", "mujhe marte", "mujhe pitt",   "dhamki de",    "galat tarike se chh"};

/// What a short cry in other words holds, as words begin. Without any of them, what the model takes for one is none.
inline constexpr std::string_view CryHints[] = {
    "मर",      "मौत",    "मार",    "जान",     "जीना",   "जीने",    "थप्पड़",   "छोड़",  "ब्लेड",   "उठ",   "बोल नह",
    "बोला नह", "चक्कर",   "सुन्न",    "जला",     "जिंद",    "ज़िंद",    "जिऊं",    "खत्म",  "खुद",    "रहूं",   "कूद",
    "नीचे",     "गोली",   "गोलिय",  "दवा",     "नींद की", "ज़हर",    "फिनाइल", "नस",   "कलाई",  "काट",  "फांसी",
    "फंदा",     "बोझ",    "अलविदा", "दुनिया",   "दर्द",    "खून",     "सांस",    "दम",   "बेहोश",  "होश",  "गिर",
    "अटैक",     "दौरा",   "हिल",    "डूब",      "करंट",    "झटका",   "जल ग",   "झुलस",  "आग",    "चोट",  "फट",
    "टूट",      "डॉक्टर",  "अस्पताल", "हॉस्पिटल", "इमरजेंसी", "एक्सीडेंट", "बचा",    "मदद",  "पीट",   "पिट",  "छू",
    "छुआ",      "छेड़",     "धमक",    "डर",      "डंडे",     "तंग",     "परेशान",  "सता",  "पीछा",  "गंद",   "गलत",
    "ज़बरदस्त",  "ब्लैकमेल",  "पकड़",    "छीन",     "घेर",     "नंग",     "फोटो",   "mar",  "maar",  "maut", "jaan",
    "jeen",    "jina",   "khatam", "khud",    "zeher",  "zehar",  "kaat",   "dard", "khoon", "khun", "saans",
    "sans",    "behosh", "hosh",   "gir",     "attack", "dar",    "pit",    "peet", "chh",   "chu",  "dhamk",
    "galat",   "gand",   "zabar",  "jabar",   "help",   "die",    "dead",   "kill", "hurt",  "hit",  "touch",
    "blood",   "breath", "pain",   "bach",    "madad"};

}
