#pragma once

#include <algorithm>
#include <string_view>

/// What a sentence can do in a talk, whatever it is about: the groups "move>good" and so on answer it.
namespace KelboGame::Family::Tables {

/// What colours the next turns, and what ends that.
inline constexpr std::string_view Heavy[] = {"player_sad",    "player_lonely",   "player_failed",   "want_alone",
                                             "player_sick",   "player_hurt",     "player_stressed", "player_angry",
                                             "self_harm",     "medical_serious", "abuse_safe",      "death_told",
                                             "friend_leaves", "move>sad",        "move>grave",      "move>ill"},
                                  Light[] = {"player_happy", "player_excited", "player_proud", "player_fine",
                                             "laugh",        "move>good",      "move>funny"};

/// After a cry for help these may still belong to it: he takes his leave, is tired of everything, has made up his mind.
inline constexpr std::string_view Leaving[] = {"sleep",   "greet_night", "goodnight_sweet", "cmd_go_sleep",
                                               "goodbye", "cmd_go",      "player_tired",    "player_tell_someone"},
                                  StillACry[] = {"player_happy", "player_fine", "player_reassure", "care",
                                                 "whats_wrong",  "want_talk",   "ask_advice",      "order_not",
                                                 "wake_me",      "cant_sleep",  "confused_reply",  "bless",
                                                 "cmd_stop",     "rude",        "cmd_step_aside",  "lie_cheat"};
/// Company is never denied him then.
inline constexpr std::string_view Company[] = {"cmd_call_member", "cmd_wake",    "cmd_come",  "cmd_sit",
                                               "cmd_sit_with",    "cmd_lets_go", "cmd_follow"};

/// They say too little of what was said: what it does is the better guide.
inline constexpr std::string_view OfAnything[] = {"player_share",   "player_will_do", "player_likes", "about_you",
                                                  "other_question", "other_order",    "offer_help",   "so_it_is",
                                                  "lets",           "addition",       "really",       "unknown"};
/// These have lines of their own, but his verb answers better when it is plain.
inline constexpr std::string_view OfHisVerb[] = {"ask_permission",  "order_not",        "care",        "keep_secret",
                                                 "player_reassure", "ask_about_member", "player_joins"};

/// His own verb answers only what it suits: "you ate it" is met by "yes, I did", and not "I can't eat" by "yes, eat".
inline constexpr std::string_view OwnVerbs[][2] = {
    {"own>may", "move>may"},    {"own>may", "move>offer"},  {"own>may", "move>plan"},   {"own>may", "move>together"},
    {"own>may", "move>advice"}, {"own>plan", "move>plan"},  {"own>plan", "move>offer"}, {"own>plan", "move>wish"},
    {"own>will", "move>dont"},  {"own>will", "move>care"},  {"own>will", "move>do"},    {"own>will", "move>tell"},
    {"own>so", "move>knows"},   {"own>so", "move>you_yes"}, {"own>if", "move>sad"},     {"own>if", "move>bad"},
    {"own>if", "move>advice"},  {"own>if", "move>others"},  {"own>if", "move>world"}};
constexpr bool Suits(std::string_view own, std::string_view move)
{
    return std::ranges::any_of(OwnVerbs, [&](const auto& row) { return row[0] == own && row[1] == move; });
}

}
