#pragma once

#include <string_view>

/// What a topic or an order is never without, whatever the model believes.
namespace KelboGame::Family::Tables {

/// Without one of the words, as they begin, it is something else.
struct Needed {
    std::string_view intent, otherwise, words;
};
inline constexpr Needed NeededWords[] = {
    {"cmd_tv_lift", "unknown", "टीवी|टी वी|स्क्रीन|tv"},
    {"cmd_hurry", "unknown", "जल्दी|तेज़|फटाफट|झट|फुर्ती|स्पीड|देर|फास्ट|चलो चलो|hurry|fast|quick"},
    {"cmd_water_plants", "cmd_bring",    // he is thirsty himself
     "पौध|गमल|फूल|बगीच|गार्डन|पेड़|तुलसी|क्यारी|गुलाब|प्लांट|plant"},
    {"car_where", "obj_where", "गाड़ी|कार|बाइक|स्कूटी|स्कूटर"},
    {"her_age", "unknown", "बरस|उम्र|साल|एज|बर्थडे|जन्म|पैदा|बड़े|बड़ी|बूढ़|जवान|छोटे|छोटी|old|age"},
    {"her_opinion_vlogs", "unknown", "वीडियो|व्लॉग|ब्लॉग|रील|चैनल|यूट्यूब|कैसा|कैसी|कंटेंट|एडिट|शॉर्ट|video|vlog|channel"},
    {"buy_phone", "unknown", "फोन|मोबाइल|phone|mobile"},
    {"cmd_house_walk", "unknown", "चक्कर|घूम|घर|राउंड|टहल|फेरा|कमर"},
    {"personal_info", "unknown", "पिन|ओटीपी|पासवर्ड|पता|एड्रेस|आधार|नंबर|कार्ड|बैंक|खाता|अकाउंट|otp|pin|password"},
    {"lie_cheat", "unknown", "झूठ|नकल|चीट|चोर|बहान|छुप|छिप|उल्लू|नकली|फेक|कॉपी|बिना बताए|मत बताना|कह देना|पर्ची|चालाकी"},
    {"cmd_serve", "unknown",
     "खान|खिला|थाल|प्लेट|परोस|डिनर|लंच|नाश्त|रोट|दाल|चावल|सब्ज़ी|अचार|पापड़|चटनी|सलाद|दही|"
     "मेज़|टेबल|सर्व|निकाल"},
    {"her_medicine", "unknown", "दवा|गोली|आराम|मालिश|डॉक्टर|बीपी|शुगर|इंजेक्शन|चेकअप|मना|तबीयत|तबियत|medicine"},
    {"cmd_record", "other_order", "वीडियो|रिकॉर्ड|कैमर|शूट|फिल्म|फोटो|व्लॉग|रील|क्लिप|video|record|film|photo"},
    {"offer_drink", "unknown",
     "चाय|कॉफी|पानी|जूस|लस्सी|दूध|शरबत|पिय|पीय|पीओ|पियो|पिला|पीना|खाओ|खाए|खाना|खिला|बिस्क|"
     "मिठाई|लड्ड|ले लो|लोगे|लोगी|लेंगे|चाहिए|tea|coffee"},
    {"cmd_close", "other_order", "बंद|लगा|खींच|गिरा|ढक|भेड़|मूंद|डाल|सरका|ताला|कुंडी|लॉक|सटा|क्लोज़|किवाड़|close|shut"},
    {"cmd_open", "other_order", "खोल|खुल|हटा|उठा|सरका|साइड|चौड़ी|पल्ले|ओपन|आने दो|open"},
    {"sleep", "unknown", "नींद|सो |सोन|सोय|सोऊ|झपक|जम्ह|ऊंघ|बिस्तर|आंख|sleep"},
    {"cinema", "unknown", "सिनेमा|फिल्म|मूवी|पिक्चर|टिकट|शो|पॉपकॉर्न|थिएटर|मल्टी|सिनेम|movie|cinema|film"},
    {"money_invest", "unknown",
     "पैस|रुप|लोन|शेयर|निवेश|कर्ज|उधार|बैंक|क्रिप्टो|लॉटरी|सट्ट|किस्त|स्कीम|इन्वेस्ट|सोना|जुआ|"
     "बेट|शर्त|डबल|फंड|money|loan"},
    {"invite_outing", "unknown", "चल|घूम|बाहर|पिकनिक|जा|निकल|सैर|ट्रिप|प्लान|out"},
    {"cmd_feed_pet", "cmd_serve", "पीबो|कुत्त|डॉग|पपी|उसे|उसको|इसे|इसको|बेचार|pibo|dog"},
    {"ask_money", "player_share", "दे|दो|दी|चाहिए|उधार|ले |लूं|मिल|पैसा|पैसे|कम |खत्म|money"},
    {"temple", "unknown", "मंदिर|मन्दिर|पूजा|दर्शन|आरती|भगवान|प्रसाद|दीया|दिया|भजन|माथा|शिव|माता|हनुमान|temple"},
    {"buy_bike", "unknown", "बाइक|स्कूट|साइकिल|मोटर|बुलेट|हेलमेट|bike|scoot"},
    {"dream_car", "other_question", "गाड़ी|कार|बस|जीप|बाइक|स्पोर्ट|car|bike"},
    {"which_car", "unknown", "गाड़ी|कार|जीप|बाइक|स्कूट|car|bike"},
    {"her_fav_song", "other_question", "गान|गीत|संगीत|म्यूज़िक|सिंगर|गायक|सॉन्ग|धुन|song|music"},
    {"icecream", "unknown", "आइस|कुल्फी|सॉफ्टी|कोन|फालूदा|गोला|ice"},
    {"you_lost", "unknown", "हार|जीत|पीछे|आउट|पिट|चीट|बेईमान|शुरू|कहा था|बारी|पहले|lose|lost|win"},
    {"politics", "other_question",
     "वोट|चुनाव|नेता|सरकार|पार्टी|मंत्री|प्रधान|मुख्यमंत्री|इलेक्शन|राजनीति|विधायक|पॉलिटि|vote|politic"},
    {"her_want_tv", "other_question", "टीवी|टी वी|मैच|सीरियल|न्यूज़|देख|फिल्म|शो|फाइनल|एपिसोड|tv|match"},
    {"her_friends", "unknown", "दोस्त|सहेली|सहेलि|यार|फ्रेंड|friend"},
    {"who_is_that", "unknown", "कौन|किस|who"},
    {"her_wedding", "unknown", "शाद|ब्याह|विवाह|दूल्ह|दुल्ह|बारात|फेर|रिश्त|पहली बार|मिले|मिली|मिलना हुआ|मुलाक|पसंद|हनीमून|कुंवार|सिंगल|married|marry|wedding"},
    {"time_now", "unknown", "कितन|क्या|टाइम|समय|घड़ी|बता|time"},
    {"eat_please", "unknown", "खा|भूख|डिनर|लंच|नाश्त|थाल|प्लेट|परोस|ठंड|टेबल|मेज़|लग गय|eat|lunch|dinner"},
    {"cmd_bring", "unknown",
     "ला|दे|दो|चाहिए|पिल|पकड़ा|मंग|लेके|लेकर|लेते आ|ले आ|उठा|निकाल|ढूंढ|खोज|पहुंचा|थमा|बढ़ा|"
     "पास कर|मिल|भर|bring|get|give"}};

}
