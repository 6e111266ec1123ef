#pragma once

#include "game/spoken/tables/named.h"

/// Who lives in the house, and how one speaks of people, places, days and hours.
namespace KelboGame::Family::Tables {

/// Whoever is named in a sentence. Of two that fit, the first counts.
struct Member {
    std::string_view hi, ro, id;
};
inline constexpr Member Members[] = {{"मिर्वन", "Mirvan", "mirvan"},
                                     {"दोविल", "Dovil", "dovil"},
                                     {"ओस्किरा", "Oskira", "oskira"},
                                     {"दादी", "Dadi", "dadi"},
                                     {"दादा", "Dada", "dada"},
                                     {"चाचा", "Chacha", "chacha"},
                                     {"चाची", "Chachi", "chachi"},
                                     {"नेका", "Neka", "neka"},
                                     {"मम्मी", "Mummy", "neka"},
                                     {"पापा", "Papa", "papa"},
                                     {"mirvan", "Mirvan", "mirvan"},
                                     {"dovil", "Dovil", "dovil"},
                                     {"oskira", "Oskira", "oskira"},
                                     {"dadi", "Dadi", "dadi"},
                                     {"dada", "Dada", "dada"},
                                     {"chacha", "Chacha", "chacha"},
                                     {"chachi", "Chachi", "chachi"},
                                     {"mummy", "Mummy", "neka"},
                                     {"papa", "Papa", "papa"},
                                     {"मम्मा", "Mummy", "neka"},
                                     {"मॉम", "Mummy", "neka"},
                                     {"पापाजी", "Papa", "papa"},
                                     {"डैडी", "Papa", "papa"},
                                     {"दादाजी", "Dada", "dada"},
                                     {"दोर्वेना", "Dorwenna", "dorwenna"},
                                     {"dorwenna", "Dorwenna", "dorwenna"},
                                     {"भाभी", "Bhabhi", "dorwenna"},
                                     {"डोरवेना", "Dorwenna", "dorwenna"},
                                     {"मिरवान", "Mirvan", "mirvan"},    // as recognisers spell him
                                     {"मिरवन", "Mirvan", "mirvan"},
                                     {"ओसकिरा", "Oskira", "oskira"},
                                     {"ओस्कीरा", "Oskira", "oskira"},
                                     {"ओस्की", "Oskira", "oskira"},
                                     {"oski", "Oskira", "oskira"},
                                     {"पीबो", "Pibo", "pibo"},
                                     {"पिबो", "Pibo", "pibo"},
                                     {"पीपो", "Pibo", "pibo"},
                                     {"pibo", "Pibo", "pibo"},
                                     {"बच्चे", "bachche", "kids"},
                                     {"बच्चों", "bachchon", "kids"},
                                     {"डॉगी", "Pibo", "pibo"},
                                     {"डॉग", "Pibo", "pibo"},
                                     {"कुत्ता", "Pibo", "pibo"},
                                     {"कुत्ते", "Pibo", "pibo"},
                                     {"पपी", "Pibo", "pibo"},
                                     {"मां", "Mummy", "neka"},
                                     {"अम्मा", "Mummy", "neka"},
                                     {"पिताजी", "Papa", "papa"},
                                     {"दादू", "Dada", "dada"},
                                     {"चाचू", "Chacha", "chacha"}};

/// Ordinary words that stand for somebody, or that recognisers hear in place of a name. They count where somebody is
/// looked for.
inline constexpr Member WeakMembers[] = {{"ओस", "Oskira", "oskira"},
                                         {"ऑस्कर", "Oskira", "oskira"},
                                         {"ऑडियो", "Pibo", "pibo"},
                                         {"ओडियो", "Pibo", "pibo"},
                                         {"भैया", "Dovil", "dovil"}};

/// What recognisers make of the neighbour's name.
inline constexpr std::string_view Neighbour = "वेक्समूर";
inline constexpr std::string_view NameFix[] = {"वेक्स मूर", "वैक्स मूर", "वेक्स मोर", "बेक्स मूर", "विक्स मूर",
                                               "वैक्समूर",  "वेक्समोर", "वेक्समुर",   "बेक्समूर"};

/// Those of whom one speaks with respect take the plural.
struct Relative {
    std::string_view id, hi, ro;
    bool respected, woman;
};
inline constexpr Relative Household[] = {{"dadi", "दादी", "Dadi", true, true},
                                         {"dada", "दादा", "Dada", true, false},
                                         {"papa", "पापा", "Papa", true, false},
                                         {"neka", "मम्मी", "Mummy", true, true},
                                         {"chacha", "चाचा", "Chacha", true, false},
                                         {"chachi", "चाची", "Chachi", true, true},
                                         {"dorwenna", "दोर्वेना", "Dorwenna", false, true},
                                         {"mirvan", "मिर्वन", "Mirvan", false, false},
                                         {"dovil", "दोविल", "Dovil", false, false},
                                         {"oskira", "ओस्किरा", "Oskira", false, true}};
inline constexpr std::string_view Elders[] = {"dadi", "dada", "neka", "papa", "chacha", "chachi", "kids"};

inline constexpr Named OwnRoom{"अपने कमरे", "apne kamre"}, Hall{"हॉल", "hall"}, Garden{"गार्डन", "garden"},
    StudyRoom{"पढ़ाई वाले कमरे", "padhai wale kamre"}, PrayerRoom{"पूजा वाले कमरे", "pooja wale kamre"}, Roof{"छत", "chhat"},
    Kitchen{"किचन", "kitchen"}, Office{"ऑफिस", "office"}, Garage{"गैराज", "garage"}, Balcony{"बालकनी", "balcony"},
    Home{"घर", "ghar"}, Outside{"बाहर", "bahar"};

/// Where somebody usually is whom nobody can see: in the morning, at noon, in the evening, at night.
struct Routine {
    std::string_view id;
    Named places[4];
};
inline constexpr Routine Routines[] = {
    {"mirvan", {OwnRoom, Hall, Garden, OwnRoom}},      {"dovil", {OwnRoom, Garden, Hall, OwnRoom}},
    {"oskira", {OwnRoom, StudyRoom, Garden, OwnRoom}}, {"dadi", {PrayerRoom, OwnRoom, Roof, OwnRoom}},
    {"dada", {Garden, OwnRoom, Hall, OwnRoom}},        {"neka", {Kitchen, Hall, Kitchen, OwnRoom}},
    {"chachi", {Kitchen, OwnRoom, Kitchen, OwnRoom}},  {"papa", {Hall, Office, Hall, OwnRoom}},
    {"chacha", {Hall, Office, Garage, OwnRoom}},       {"dorwenna", {Garden, Kitchen, Hall, OwnRoom}},
    {"pibo", {Garden, Balcony, Garden, Hall}},         {"kids", {OwnRoom, Hall, Garden, OwnRoom}}};

inline constexpr Named Places[] = {    // by FamilySpokenPlace
    {"यहाँ", "yahan"},
    {"हॉल", "hall"},
    {"किचन", "kitchen"},
    {"कमरे", "kamre"},
    {"सोफ़े", "sofe"},
    {"टीवी वाले कमरे", "TV wale kamre"},
    {"गार्डन", "garden"},
    {"छत", "chhat"},
    {"बालकनी", "balcony"},
    {"स्टूडियो", "studio"},
    {"गैराज", "garage"},
    {"ऑफिस", "office"},
    {"तुम्हारे साथ", "tumhare saath"}};

inline constexpr Named Days[] = {{"रविवार", "Ravivaar"}, {"सोमवार", "Somvaar"}, {"मंगलवार", "Mangalvaar"},
                                 {"बुधवार", "Budhvaar"},  {"गुरुवार", "Guruvaar"}, {"शुक्रवार", "Shukravaar"},
                                 {"शनिवार", "Shanivaar"}};
inline constexpr Named Hours[] = {    // the first is twelve
    {"बारह", "barah"}, {"एक", "ek"},    {"दो", "do"},   {"तीन", "teen"}, {"चार", "chaar"}, {"पाँच", "paanch"},
    {"छह", "chhah"},   {"सात", "saat"}, {"आठ", "aath"}, {"नौ", "nau"},   {"दस", "das"},    {"ग्यारह", "gyarah"}};

/// Names begin with a capital letter wherever they stand.
inline constexpr std::string_view KeepCapital[] = {"Tavren", "Dorwenna", "Mirvan", "Dovil", "Oskira", "Dadi", "Dada",
                                                   "Chacha", "Chachi",   "Papa",   "Mummy", "Pibo",   "TV",   "VIzev"};

}
