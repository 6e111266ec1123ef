#pragma once

#include "game/spoken/tables/named.h"

#include <utility>

/// How people type Hindi in Latin letters.
namespace KelboGame::Family::Tables {

/// They choose between these at will.
inline constexpr std::pair<std::string_view, std::string_view> AlikeTyped[] = {
    {"aa", "a"},    {"ee", "i"},    {"oo", "u"},    {"ou", "u"},    {"w", "v"},     {"z", "j"},
    {"ph", "f"},    {"chh", "ch"},  {"cch", "ch"},  {"q", "k"},     {"ck", "k"},    {"x", "ks"},
    {"aye", "ae"},  {"ayy", "aiy"}, {"ayi", "ai"},  {"hum", "ham"}, {"meh", "mah"}, {"keh", "kah"},
    {"reh", "rah"}, {"peh", "pah"}, {"seh", "sah"}, {"beh", "bah"}};

/// Another word when one of these follows: "kha" is "where", and "kha liya" eaten.
struct TypedBefore {
    std::string_view ro, hi;
    std::string_view followers;    // padded
};
inline constexpr TypedBefore TypedWith[] = {
    {"let", "लेट", " jau jaun jaunga jaungi jana jao ja gaya gayi "},
    {"daant", "डांट", " padi padegi pad pari diya di rahe raha rahi rhe lagi lagao khayi "},
    {"kha", "खा",
     " li liya liye lo le lu lun loon lunga lungi lenge lega loge leta lete lena kar kr ke ra raha rahi rahe rha rhi "
     "rhe chuka bhi "
     "chuke ja "},
    {"chalu", "चालू", " kar karo kr kro karna kardo karde karta ho hua hui hai h karwa karwao karwana karva "},
    {"god", "गोद", " me mein main "},
    {"udhar", "उधार", " do de dena dedo dede doge chahiye "}};

/// Shorter than any rule makes them.
inline constexpr Named TypedShort[] = {
    {"है", "h"},           {"के", "k"},           {"हूं", "hu"},        {"हूं", "hun"},      {"मैं", "m"},
    {"मैं", "mai"},         {"में", "me"},          {"में", "mein"},      {"में", "mei"},      {"मैं", "main"},
    {"ना", "n"},          {"क्यों", "kyu"},       {"क्यों", "kyun"},    {"क्यों", "kyo"},    {"क्या", "kia"},
    {"और", "or"},         {"हां", "ha"},         {"नहीं", "nai"},     {"बहुत", "bht"},    {"बहुत", "bohot"},
    {"बहुत", "bahot"},     {"प्लीज़", "plz"},      {"प्लीज़", "pls"},    {"ओके", "ok"},      {"भाई", "bro"},
    {"यू", "u"},           {"कहां", "kaha"},      {"कहां", "kha"},     {"यहां", "yaha"},   {"वहां", "waha"},
    {"कौनसा", "konsa"},   {"कौनसी", "konsi"},   {"कौन", "kon"},     {"लेट", "late"},    {"ओए", "oye"},
    {"यू", "you"},         {"मन", "man"},        {"मन", "mn"},       {"सिर", "sir"},    {"अरे", "are"},
    {"क्यूट", "cute"},      {"पियो", "piyo"},     {"मैथ", "math"},     {"मिनट", "min"},   {"गॉड", "god"},
    {"फिनाइल", "phinyl"}, {"फिनाइल", "phenyl"}, {"फांसी", "phansi"}, {"फांसी", "fansi"}, {"फांसी", "faansi"},
    {"ज़हर", "zehar"},     {"ज़हर", "zeher"},     {"ज़हर", "jahar"},   {"ज़हर", "jeher"},  {"मच", "much"},
    {"कट", "cut"},        {"खट", "khat"},       {"रेप", "rape"},     {"है", "he"},       {"गया", "gya"},
    {"गई", "gyi"},        {"गए", "gye"},        {"बहुत", "bhot"},    {"मैंने", "mene"},    {"ज़्यादा", "zada"},
    {"ज़्यादा", "jada"},    {"मर जा", "marja"},   {"बहन", "behen"},   {"बहन", "behan"},  {"बच्चे", "bacche"},
    {"पहुंची", "pahuchi"},  {"पहुंचा", "pahucha"},  {"फोटो", "photos"}, {"कैसा", "kesa"},   {"कैसे", "kese"}};

/// These are no Hindi word, however it is spelled. A sentence full of them is English.
inline constexpr std::string_view OnlyEnglish[] = {
    "i",        "was",     "were",     "you",     "your",      "my",         "we",         "our",      "they",
    "what",     "who",     "where",    "when",    "why",       "how",        "which",      "can",      "could",
    "will",     "would",   "did",      "does",    "have",      "has",        "of",         "for",      "and",
    "with",     "from",    "this",     "that",    "it",        "its",        "want",       "very",     "today",
    "doing",    "going",   "feel",     "like",    "love",      "not",        "dont",       "about",    "help",
    "there",    "she",     "said",     "someone", "something", "everywhere", "everything", "kill",     "blood",
    "hitting",  "because", "know",     "think",   "im",        "ive",        "cant",       "wont",     "isnt",
    "didnt",    "doesnt",  "been",     "anymore", "without",   "everyone",   "nobody",     "never",    "always",
    "need",     "fell",    "wish",     "them",    "his",       "these",      "those",      "says",     "than",
    "into",     "should",  "just",     "keep",    "keeps",     "shut",       "leave",      "alone",    "got",
    "get",      "gets",    "getting",  "took",    "take",      "makes",      "made",       "making",   "came",
    "went",     "gave",    "told",     "asked",   "found",     "saw",        "look",       "looks",    "looking",
    "some",     "any",     "every",    "many",    "much",      "another",    "other",      "both",     "only",
    "still",    "already", "almost",   "again",   "after",     "before",     "until",      "while",    "under",
    "around",   "between", "myself",   "himself", "herself",   "yourself",   "tonight",    "tomorrow", "yesterday",
    "somebody", "anybody", "anyone",   "nothing", "him",       "lets",       "had",        "having",   "being",
    "couldnt",  "wouldnt", "shouldnt", "wasnt",   "hasnt",     "havent",     "hes",        "shes",     "thats",
    "whats",    "broke",   "broken",   "ate",     "eat",       "bought",     "brought",    "put",      "died",
    "dies",     "killed",  "wants",    "needs",   "if",        "ill",        "youre",      "theyre",   "theres",
    "wheres",   "whos",    "arent",    "youve",   "weve",      "werent"};

/// These may be "है", "में", "तो". Beside the others they are English.
inline constexpr std::string_view EnglishOrHindi[] = {"a",  "an", "the", "is", "are", "am", "me", "to", "in", "on",
                                                      "up", "he", "so",  "at", "or",  "be", "us", "by", "no"};

/// Whom and what an English sentence names, and what it asks, for all that is looked up in Hindi. Never "I", which tells
/// a cry from a film. "_" joins words.
inline constexpr std::string_view EnglishNames = R"(
क्या what
क्या_है whats
कौन who
कौन_है whos
कहां where
कहां_है wheres
कहां_हैं where_are
कहां_से where_from
कब when
क्यों why
कैसे how
कौनसा which
किसका whose
कितना how_much
कितने how_many
कितने_बजे what_time
कितनी_देर how_long
कितनी_दूर how_far
है is
हैं are
तुम you
तुम्हारा your yours
या or
या_नहीं or_not
पापा papa dad daddy father
मम्मी mummy mum mom mother
दादी dadi grandma granny grandmother
दादा dada grandpa grandfather
चाचा chacha
चाची chachi
मिर्वन mirvan
दोविल dovil
ओस्किरा oskira
दोर्वेना dorwenna
पीबो pibo
चार्जर charger
चाबी key keys
चश्मा glasses spectacles
रिमोट remote
ट्राइपॉड tripod
कैमरा camera
जूते shoes slippers
बैग bag
पर्स purse wallet
छाता umbrella
हेडफोन headphones earphones
पेन pen
तौलिया towel
किताब book
अखबार newspaper
कैंची scissors
दवाई medicine
कपड़े clothes shirt jacket socks
टोपी cap hat
टॉर्च torch
औज़ार tools
पेंसिल pencil
पानी water
टीवी tv television
पंखा fan
लाइट lights lamp
कूलर cooler ac
मिक्सर mixer
पर्दे curtains curtain
खिड़की window
दरवाज़ा door gate
सनरूफ sunroof
किचन kitchen
छत terrace roof
गार्डन garden
बालकनी balcony
गैराज garage
स्टूडियो studio
ऑफिस office
बाथरूम bathroom
लिफ्ट lift
पराठा paratha parathas
पिज़्ज़ा pizza
बर्गर burger
समोसे samosa samosas
बिरयानी biryani
सैंडविच sandwich
नूडल्स noodles
ऑमलेट omelette
केक cake
सलाद salad
चावल rice
दाल dal
मोमो momos
चाय tea
कॉफी coffee
सुबह morning
नाश्ता breakfast
लंच lunch
डिनर dinner
शाम evening
रात tonight
)";

}
