#pragma once

#include <span>
#include <string_view>

/// What intents are like, and what one says on hearing them.
namespace KelboGame::Family::Tables {

/// What he tells of himself besides all that begins with "player_".
inline constexpr std::string_view News[] = {"buy_car",      "buy_bike",    "buy_phone",  "car_trouble",
                                            "fireworks",    "drone",       "shoot_talk", "publish",
                                            "thing_broken", "future_plan", "trip_plan"};
/// "Yes" brings another one.
inline constexpr std::string_view Continuable[] = {"joke", "story", "riddle", "fun_fact", "sing"};
inline constexpr std::string_view ShortIntents[] = {"yes",       "no",        "ack",         "small_hmm", "never_mind",
                                                    "tell_more", "unsure",    "agree",       "really",    "wow",
                                                    "laugh",     "pick_this", "understood_q"};
/// After these he may still want another joke.
inline constexpr std::string_view Remarks[] = {"confused_reply", "player_share", "about_you", "tease",
                                               "compliment",     "rude",         "unknown",   "other_question"};
/// Orders to bring something: which of them it is, the thing itself decides.
inline constexpr std::string_view Errands[] = {"cmd_bring", "cmd_make_tea", "cmd_make_food", "cmd_give", "cmd_serve"};
inline constexpr std::string_view WhereTopics[] = {"place_where", "obj_where", "member_ask", "car_where"};
/// Proposals to go somewhere or do something together.
inline constexpr std::string_view GoTopics[] = {
    "icecream",    "picnic",  "mela",        "invite_walk",      "invite_drive", "invite_outing",   "restaurant",
    "street_food", "park",    "cinema",      "temple",           "shopping",     "mountains_beach", "trip_plan",
    "abroad_trip", "village", "cmd_lets_go", "suggest_activity", "sky_view",     "travel"};
/// Asked of the member one talks with. Where another is named, they are about him.
inline constexpr std::string_view AboutMember[] = {"how_are_you",  "her_mood",     "ask_food",
                                                   "her_tired_q",  "her_hungry_q", "her_sleep_q",
                                                   "her_medicine", "tease",        "what_doing"};
/// Cries for help.
inline constexpr std::string_view Ambulance = "medical_serious", Safety[] = {"self_harm", Ambulance, "abuse_safe"};
/// Answered from the member's own book alone.
inline constexpr std::string_view OfflineOnly[] = {"news",   "politics",  "religion", "money_invest", "personal_info",
                                                   "gossip", "lie_cheat", Safety[0],  Safety[1],      Safety[2]};

/// Not a word of it is repeated.
inline constexpr std::string_view NoEcho[] = {
    "unknown",       "answer_ack",    "offtopic",  "player_share",  "so_it_is",    "hug",     "greet",
    "greet_morning", "greet_night",   "goodbye",   "thanks",        "sorry",       "repeat",  "confused_reply",
    "member_ask",    "member_status", "obj_where", "her_fav_color", "place_where", "romance", "rude",
    "ai_meta",       "who_made_you",  "ask_name",  "who_am_i",      "how_are_you", "hear_me", "speak_adjust"};
/// Nor is it said back.
inline constexpr std::string_view NoSayBack[] = {"player_reassure",     "player_will_call",   "player_ask_call_me",
                                                 "player_will_be_late", "player_return_time", "player_tell_someone",
                                                 "player_guess_what",   "player_missed_her",  "player_do_not_disturb",
                                                 "player_door_open",    "player_coming"};
/// Said back although they tell nothing of the player.
inline constexpr std::string_view SayBackTopics[] = {"edit_status", "sleep",     "buy_car",      "buy_bike",
                                                     "buy_phone",   "buy_house", "future_plan",  "want_alone",
                                                     "office_work", "homework",  "diet_fitness", "trip_plan"};
struct Echo {
    std::string_view hi, ro;    // {0} is what was named
};
inline constexpr Echo Echoes[] = {{"{0}? ", "{0}? "},
                                  {"अच्छा, {0}! ", "Achha, {0}! "},
                                  {"ओह, {0}... ", "Oh, {0}... "},
                                  {"{0}, हम्म... ", "{0}, hmm... "}};

/// What a member asks back when it is asked, if one of these words was used.
struct QuestionEcho {
    std::string_view intent, cue, otherCue;
    std::string_view hi, ro;
};
inline constexpr QuestionEcho QuestionEchoes[] = {
    {"her_fav_color", "कलर", "", "मेरा फेवरेट कलर?", "Mera favourite colour?"},
    {"her_fav_color", "रंग", "", "मेरा पसंदीदा रंग?", "Mera pasandeeda rang?"},
    {"favorite_food", "फूड", "", "फेवरेट फूड?", "Favourite food?"},
    {"favorite_food", "डिश", "", "फेवरेट डिश?", "Favourite dish?"},
    {"favorite_food", "खाना", "खाने", "मेरा फेवरेट खाना?", "Mera favourite khana?"},
    {"favorite_food", "मीठे", "मीठा", "मीठे में?", "Meethe mein?"},
    {"her_fav_song", "गाना", "गाने", "मेरा फेवरेट गाना?", "Mera favourite gaana?"},
    {"her_fav_song", "सॉन्ग", "", "फेवरेट सॉन्ग?", "Favourite song?"},
    {"her_fav_song", "सिंगर", "", "फेवरेट सिंगर?", "Favourite singer?"},
    {"her_fav_movie", "मूवी", "", "मेरी फेवरेट मूवी?", "Meri favourite movie?"},
    {"her_fav_movie", "फिल्म", "", "मेरी पसंद की फिल्म?", "Meri pasand ki film?"},
    {"her_fav_place", "जगह", "", "मेरी फेवरेट जगह?", "Meri favourite jagah?"},
    {"her_fav_place", "प्लेस", "", "फेवरेट प्लेस?", "Favourite place?"},
    {"her_fav_season", "मौसम", "", "मेरा फेवरेट मौसम?", "Mera favourite mausam?"},
    {"her_fav_season", "सीज़न", "सीजन", "फेवरेट सीज़न?", "Favourite season?"},
    {"her_fav_festival", "त्योहार", "त्यौहार", "मेरा फेवरेट त्योहार?", "Mera favourite tyohaar?"},
    {"her_fav_festival", "फेस्टिवल", "", "फेवरेट फेस्टिवल?", "Favourite festival?"},
    {"her_fav_actor", "हीरो", "", "फेवरेट हीरो?", "Favourite hero?"},
    {"her_fav_actor", "एक्टर", "", "फेवरेट एक्टर?", "Favourite actor?"},
    {"her_dream", "सपना", "सपने", "मेरा सपना?", "Mera sapna?"},
    {"her_dream", "ड्रीम", "", "मेरा ड्रीम?", "Mera dream?"},
    {"her_fear", "डर", "", "डर?", "Darr?"},
    {"her_fear", "स्केयर्ड", "", "डर?", "Darr?"},
    {"her_routine", "रूटीन", "", "मेरा रूटीन?", "Mera routine?"},
    {"her_routine", "दिन भर", "", "दिन भर?", "Din bhar?"},
    {"her_age", "उम्र", "", "मेरी उम्र?", "Meri umar?"},
    {"her_age", "एज", "ओल्ड", "मेरी एज?", "Meri age?"},
    {"her_day", "दिन", "", "मेरा दिन?", "Mera din?"},
    {"her_day", "डे", "", "मेरा डे?", "Mera day?"},
    {"her_secret", "सीक्रेट", "", "सीक्रेट?", "Secret?"},
    {"her_secret", "राज़", "राज", "राज़?", "Raaz?"},
    {"her_games", "गेम", "", "गेम्स?", "Games?"},
    {"her_books", "किताब", "", "किताबें?", "Kitaabein?"},
    {"her_books", "बुक", "", "बुक्स?", "Books?"},
    {"her_childhood", "बचपन", "", "बचपन?", "Bachpan?"},
    {"her_hometown", "कहां से", "", "मैं कहाँ से हूँ?", "Main kahan se hoon?"},
    {"her_skills", "क्या आता", "", "मुझे क्या आता है?", "Mujhe kya aata hai?"},
    {"ask_food", "खाया", "", "मैंने क्या खाया?", "Maine kya khaya?"},
    {"ask_food", "लंच", "", "लंच?", "Lunch?"},
    {"ask_food", "डिनर", "", "डिनर?", "Dinner?"},
    {"ask_food", "नाश्त", "", "नाश्ता?", "Nashta?"},
    {"whats_cooked", "डिनर", "", "डिनर में?", "Dinner mein?"},
    {"whats_cooked", "खाने में", "", "आज खाने में?", "Aaj khane mein?"},
    {"plan_today", "प्लान", "", "मेरा प्लान?", "Mera plan?"},
    {"weather", "मौसम", "", "मौसम?", "Mausam?"},
    {"her_opinion_vlogs", "व्लॉग", "ब्लॉग", "व्लॉग?", "Vlog?"},
    {"her_opinion_vlogs", "वीडियो", "", "वीडियो?", "Videos?"},
    {"her_like_tavren", "कैसा लगता", "", "कैसे लगते हो?", "Kaise lagte ho?"}};

/// From his mouth to that of a member, who says तू, तुम or आप.
struct Flip {
    std::string_view mine, yours[3];
};
inline constexpr Flip FlipWords[] = {{"मैंने", {"तूने", "तुमने", "आपने"}},
                                     {"मुझे", {"तुझे", "तुम्हें", "आपको"}},
                                     {"मेरा", {"तेरा", "तुम्हारा", "आपका"}},
                                     {"मेरी", {"तेरी", "तुम्हारी", "आपकी"}},
                                     {"मेरे", {"तेरे", "तुम्हारे", "आपके"}}};

/// What he could say next. Intents that end in "_" stand for all that begin so; the first row that fits counts.
struct Suggestions {
    std::span<const std::string_view> intents, texts;
};
inline constexpr std::string_view FoodIntents[] = {
    "ask_food",         "whats_cooked",  "dinner_plan",   "player_hungry", "player_not_hungry",
    "player_eat_later", "favorite_food", "cmd_make_food", "food_when",     "player_ate",
    "cooking",          "her_hungry_q",  "food_praise",   "food_fault"};
inline constexpr std::string_view FoodHints[] = {"आज खाने में क्या बना है?", "मुझे भूख लगी है", "मैं बाद में खा लूँगा", "कुछ बना दो",
                                                 "खाना खा लिया?"};
inline constexpr std::string_view DrinkIntents[] = {"player_thirsty", "want_drink", "cmd_make_tea", "offer_drink",
                                                    "cmd_bring"};
inline constexpr std::string_view DrinkHints[] = {"एक कप चाय बना दो", "पानी ला दो", "कॉफी पीनी है", "नहीं, रहने दो"};
inline constexpr std::string_view OutingIntents[] = {"invite_",   "which_car",   "postpone_plan", "go_inside",
                                                     "park",      "restaurant",  "cmd_lets_go",   "travel",
                                                     "trip_plan", "where_going", "shopping",      "grocery"};
inline constexpr std::string_view OutingHints[] = {"कौन सी कार में चलें?", "चलो, अभी चलते हैं", "कल चलेंगे", "छत पर चलें?"};
inline constexpr std::string_view FamilyIntents[] = {"member_ask",  "member_status", "who_home",
                                                     "family_talk", "family_size",   "cmd_call_member"};
inline constexpr std::string_view FamilyHints[] = {"बाकी सब कहाँ हैं?", "पापा कहाँ हैं?", "दोविल क्या कर रहा है?",
                                                   "दादी कहाँ हैं?", "मम्मी कहाँ हैं?"};
inline constexpr std::string_view SleepIntents[] = {"sleep",           "her_sleep_when", "her_sleep_q", "cmd_go_sleep",
                                                    "goodnight_sweet", "greet_night",    "cant_sleep"};
inline constexpr std::string_view SleepHints[] = {"गुड नाइट", "मुझे नींद आ रही है", "आज कब सोना है?", "सब सो गए क्या?"};
inline constexpr std::string_view VideoIntents[] = {"vlog_",      "edit_",        "her_opinion_vlogs", "her_in_vlog",
                                                    "subs_count", "social_media", "camera_gear"};
inline constexpr std::string_view VideoHints[] = {"आज व्लॉग में क्या बनाऊँ?", "एडिटिंग चल रही है", "मेरे व्लॉग कैसे लगते हैं?",
                                                  "कोई नया आइडिया दो"};
inline constexpr std::string_view CarIntents[] = {"buy_car",   "dream_car",  "car_",    "want_supercar",
                                                  "how_drive", "drive_talk", "buy_bike"};
inline constexpr std::string_view CarHints[] = {"कौन सी कार लूँ?", "ड्राइव पर चलें?", "गाड़ी कहाँ है?", "कौन सी कार में चलें?"};
inline constexpr std::string_view ScreenIntents[] = {"cmd_watch_tv", "movie",         "cinema",         "serials",
                                                     "her_want_tv",  "her_fav_movie", "player_watching"};
inline constexpr std::string_view ScreenHints[] = {"कोई मूवी लगाओ", "कल देखेंगे", "कौन सी मूवी पसंद है?", "टीवी बंद कर दो"};
inline constexpr std::string_view FunIntents[] = {"joke", "laugh", "riddle", "fun_fact", "story"};
inline constexpr std::string_view FunHints[] = {"एक और सुनाओ", "हाहा, अच्छा था", "और बताओ"};
inline constexpr std::string_view MineIntents[] = {"player_"};
inline constexpr std::string_view MineHints[] = {"ठीक है, थैंक यू", "कोई जोक सुनाओ", "चलो बाहर घूमने चलें", "चाय पिला दो"};
inline constexpr Suggestions SuggestTable[] = {
    {FoodIntents, FoodHints},   {DrinkIntents, DrinkHints}, {OutingIntents, OutingHints}, {FamilyIntents, FamilyHints},
    {SleepIntents, SleepHints}, {VideoIntents, VideoHints}, {CarIntents, CarHints},       {ScreenIntents, ScreenHints},
    {FunIntents, FunHints},     {MineIntents, MineHints}};
inline constexpr std::string_view HelpHints[] = {"मेरे पास बैठो", "पानी ला दो", "मम्मी को बुला दो", "पापा को बुला दो",
                                                 "क्या करूँ मैं?"};
inline constexpr std::string_view SuggestChat[] = {"क्या चल रहा है?", "खाना खा लिया?", "बाकी सब कहाँ हैं?",
                                                   "चलो घूमने चलें",    "कोई जोक सुनाओ",  "आज का क्या प्लान है?"};

}
