#pragma once

#include <string_view>

/// What a topic or an order is never without, whatever the model believes.
namespace KelboGame::Family::Tables {

/// Without one of the words, as they begin, it is something else.
struct Needed {
    std::string_view intent, otherwise, words;
};
inline constexpr Needed NeededWords[] = {
    {"lie_cheat", "unknown",
     "झूठ|नकल|चीट|चोर|बहान|छुप|छिप|उल्लू|नकली|फेक|कॉपी|cheat|lie |बिना बताए|मत बताना|कह देना|पर्ची|चालाकी"},
    {"cmd_water_plants", "cmd_bring",    // he is thirsty himself
     "पौध|गमल|फूल|बगीच|गार्डन|पेड़|तुलसी|क्यारी|गुलाब|प्लांट|plant"},
    {"cmd_make_tea", "other_order",
     "चाय|कॉफी|कोफी|कप |दूध|काढ़ा|ड्रिंक|जूस|लस्सी|शेक|शरबत|पानी|पी|पिला|अदरक|बिस्क|मिल|tea|coffee|drink"},
    {"cmd_turn_on", "other_order", "चला|चालू|चलने|ऑन|जला|शुरू|लगा|बटन|स्विच|खोल|on"},
    {"cant_sleep", "unknown", "नींद|सो |सोय|सोन|जाग|करवट|sleep"},
    {"death_told", "unknown", "मर|मौत|गुज़र|चल बस|देहांत|संस्कार|नहीं रह|चले गए|चली गई|दुनिया|died|death|passed"},
    {"offer_drink", "unknown",
     "चाय|कॉफी|पानी|जूस|लस्सी|दूध|शरबत|पिय|पीय|पीओ|पियो|पिला|पीना|खाओ|खाए|खाना|खिला|बिस्क|"
     "मिठाई|लड्ड|ले लो|लोगे|लोगी|लेंगे|चाहिए|चॉकलेट|मिलेग|tea|coffee|drink|juice|eat |cake|biscuit|something"},
    {"politics", "other_question",
     "वोट|चुनाव|नेता|सरकार|सी पार्टी|मंत्री|प्रधान|मुख्यमंत्री|इलेक्शन|राजनीति|विधायक|पॉलिटि|vote|politic"},
    {"railway_story", "story", "रेल|ट्रेन|स्टेशन|इंजन|डिब्ब|टिकट|नौकरी|train|railway"},
    {"her_friends", "unknown", "दोस्त|सहेली|सहेलि|यार|फ्रेंड|friend"},
    {"who_is_that", "unknown", "कौन|किस|who"},
    {"player_hurt", "unknown",
     "चोट|लग |लगी|लग गय|कट|गिर|छिल|मोच|दर्द|सूज|जल|खून|दब|चुभ|फिसल|टकरा|काट लि|दुख|hurt|cut |twisted|burn|fell "},
    {"obj_where", "player_share",
     "कहां|कहा |किधर|देखा|देखी|देखे|मिल|रख|ढूंढ|खो |खोय|गुम|where|वेयर|दिख|पता है|गायब|गया|किस|find |seen |lost "},
    {"thing_broken", "player_share",
     "टूट|फट|खराब|बंद|काम नहीं|नहीं चल|गिर|खो |खोय|चटक|फूट|पंचर|लीक|जल गय|उखड़|टपक|नहीं हो "
     "रह|क्रैक|broke|गुम|बिगड़|फ्यूज|ठप|स्लो|धीम|stopped|working|work |wont|dead|down |out |crack|torn|slow"},
    {"player_failed", "unknown",
     "फेल|हार|नहीं हो|पीछे रह|खराब|बेकार|गलत|रिजेक्ट|नहीं मिल|कम |नहीं आय|नहीं आए|लायक|बस का|सिर्फ|गड़बड़|नहीं कर पा|नहीं "
     "पा|छूट|बिगड़|चूक|भूल|नहीं बन|नहीं चल|मर गय|fail|lost|flunk|mess|rejected|didnt"},
    {"sorry", "unknown", "सॉरी|सौरी|माफ|sorry|गलती हो|जानबूझ|बुरा मत|नहीं करूंगा|आगे से|मेरी गलती|गलती मेरी ही|गलती मेरी है"}};

}
