#pragma once

#include <string_view>

/// What he may be telling of, so that his next words are heard in its light.
namespace KelboGame::Family::Tables {

/// The reply groups "player_share>sad" and "why>heavy" belong to a theme and to its mood.
struct Theme {
    std::string_view name, mood;
    std::string_view intents;    // which tell it by themselves
    std::string_view words;      // and how they begin in any other sentence
};
/// The first that fits counts. Those without a mood take no other's place: an exam that worries him stays a worry.
inline constexpr std::string_view Blamed = "blamed";    // he complains of whom he talks with
inline constexpr Theme Themes[] = {
    {"grief", "heavy", "",
     "गुज़र गए|गुज़र गई|गुज़र गया|चल बस|देहांत|मौत हो|अंतिम संस्कार|स्वर्गवास|अब नहीं रहे|अब नहीं रही|दोस्त नहीं रहे|दोस्त नहीं रहा|नाना "
     "नहीं रहे|नानी नहीं रही|जी नहीं रहे|जी नहीं रही|अंकल नहीं रहे|आंटी नहीं रही"},
    {Blamed, "", "",
     "तूने मेर|तूने लिया|तूने छुपा|तूने तोड़|तूने उठा|तूने चुरा|तुमने मेर|आपने मेर|तूने अकेले|आपने अकेले|तेरी वजह|तुम्हारी वजह|आपकी वजह|तेरी "
     "गलती|तुम्हारी गलती|आपकी गलती|"
     "हमेशा तू|हमेशा आप|हमेशा तुम|तू हमेशा|हर बार तू|एक भी नहीं छोड|कुछ नहीं छोड|पीस भी नहीं|मुझे जगाया क्यों|मुझे क्यों नहीं|"
     "मुझे बताया क्यों|मुझे बुलाया क्यों"},
    {"worried", "heavy", "",    // somebody else is ill
     "उनकी तब|उसकी तब|इनकी तब|की तबीयत खराब|की तबियत खराब|की तबीयत ठीक नहीं|की तबियत ठीक नहीं|को बुखार|को चोट|में भर्ती"},
    {"sick", "heavy", "player_sick|player_hurt",
     "बुखार|दर्द|दवाई|दवा |खांसी|उल्टी|चोट|अस्पताल|हॉस्पिटल|पट्टी|प्लास्टर|दुख रहा|दुख रही|बीमार|चक्कर आ|जलन हो|सूज गय|सूज गई|छाले"},
    {"sad", "heavy", "player_sad|player_lonely|player_failed|want_alone|self_harm|abuse_safe",
     "रोया|रोना आ|रो रहा|ब्रेकअप|ब्रेक अप|छोड़ कर चल|छोड़कर चल|छोड़ के चल|छोड़ गई|छोड़ दिया मुझे|मुझे छोड़|ब्लॉक कर|मज़ाक उड़ा|"
     "हंस रहे थे|हंसते हैं मुझ|अकेला|बहुत याद आ|दिल टूट|दिल दुख|मन भारी|मन नहीं लग|मन नहीं है|बुरा लग|बुरा दिन|दुखी|"
     "उदास|हार गया|हार गए|डिलीट हो ग|समझता ही नहीं|कोई नहीं समझ|बात नहीं कर|बात करना बंद|दिन अच्छा नहीं|दिन खराब|"
     "किसी ने नहीं देखा|कोई नहीं देखता|अच्छा नहीं लग|धोखा|शादी तय|भूल गई मुझे|बताया भी नहीं|पूछा भी नहीं|बुलाया भी नहीं|रिजेक्ट|"
     "नहीं हो पाया|बना ही नहीं हूं|बस का नहीं|आगे निकल गए|पीछे रह गया|कुछ नहीं होता मुझ|बेकार हूं|गधा हूं|पागल हूं मैं|बेवकूफ हूं|मुझे कोई पसंद "
     "नहीं|मैं बुरा हूं|मैं ही बुरा|मैं ही गलत|मेरी बुराई|किसी काम का नहीं"},
    {"worried", "heavy", "player_stressed|cant_sleep|medical_serious",
     "एक्सीडेंट|टेंशन|चिंता|घबरा|डर लग|डर रहा|परेशान|फेल हो|क्या होगा|पता चला तो|पता चल गया तो|मना कर दिया तो|नहीं पाया तो|समझ "
     "नहीं आ|"
     "नर्वस|फंस गया|पुलिस|चालान|जुर्माना|फाइन लग|मुश्किल में|दिक्कत"},
    {"angry", "heavy", "player_angry|complaint",
     "गुस्सा|झगड़|लड़ाई|डांट|चिल्लाए मुझ|बेइज्जत|सुना दिया|नाराज़|बदतमीज|ताने|ताना|झूठ बोला|धमकी"},
    {"tired", "heavy", "player_tired|sleep", "थक गय|थका हुआ|थक चुक|सोया नहीं|सुबह से भाग|कमर टूट|आराम नहीं"},
    {"love", "light", "romance",
     "प्यार हो|प्यार कर|गर्लफ्रेंड|क्रश|प्रपोज|इश्क|दिल दे|लड़की पसंद|पसंद करता हूं उस|पसंद करती है मुझ|डेट पर"},
    {"proud", "light", "player_proud",
     "जीत ग|मैं जीत|हम जीत|पास हो ग|पास हुआ|नंबर आए|फर्स्ट आ|इनाम|अवार्ड|मेडल|ट्रॉफी|छक्का|गोल मारा|सिलेक्ट|सेलेक्ट|चुन लिया|"
     "सब्सक्राइबर हो|वायरल|तारीफ|पहली कमाई|प्रमोशन|नौकरी मिल|काम मिल|जॉब मिल|कंधे पर उठा"},
    {"happy", "light", "player_happy|player_excited", "खुश हूं|मज़ा आ|मज़े किए|हां कर दी|मान गए|मान गई|हां बोल दि"},
    {"money", "", "ask_money|money_invest", "उधार|कमाई|सैलरी|तनख्वाह|किस्त|ईएमआई"},
    {"school", "", "homework", "एग्जाम|परीक्षा|रिजल्ट|पढ़ाई|ट्यूशन"},
    {"plans", "", "trip_plan|travel|abroad_trip|mountains_beach|buy_house", "शिफ्ट हो|ट्रिप"},
    {"work", "", "office_work|edit_status|shoot_talk|publish|camera_gear|subs_count", "क्लाइंट|डेडलाइन"}};

/// Then it was a joke, or all is well again.
inline constexpr std::string_view Relief[] = {" मज़ाक कर रहा ", " मज़ाक था ", " हाहा", " मिल गया ",
                                              " मिल गई ",      " ठीक हो ग", " बच ग"};

/// Besides whatever begins with "player_", and small answers: it neither begins a theme nor ends one.
inline constexpr std::string_view InPassing[] = {
    "unknown",    "addition",    "answer_ack",     "about_you",  "other_question", "other_order",
    "order_not",  "keep_secret", "ask_advice",     "why",        "want_talk",      "understood_q",
    "exclaims",   "dismay",      "thanks",         "sorry",      "care",           "opinion",
    "tease",      "whats_wrong", "confused_reply", "either_or",  "family_talk",    "ask_about_member",
    "want_alone", "how_long",    "price",          "offer_help", "so_it_is",       "hug"};

}
