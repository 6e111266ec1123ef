#pragma once

#include <string_view>

/// What a sentence can do in a talk, whatever it is about: the groups "move>good" and so on answer it.
namespace KelboGame::Family::Tables {

/// What colours the next turns, and what ends that.
inline constexpr std::string_view Heavy[] = {"player_sad",  "player_lonely",   "player_failed",   "want_alone",
                                             "player_sick", "player_hurt",     "player_stressed", "player_angry",
                                             "self_harm",   "medical_serious", "abuse_safe",      "move>sad",
                                             "move>grave",  "move>ill"},
                                  Light[] = {"player_happy", "player_excited", "player_proud", "player_fine",
                                             "laugh",        "move>good",      "move>funny"};

/// Besides whatever begins with "player_", and small answers: they end no cry for help.
inline constexpr std::string_view InPassing[] = {
    "unknown",    "addition",    "answer_ack",     "about_you",  "other_question", "other_order",
    "order_not",  "keep_secret", "ask_advice",     "why",        "want_talk",      "understood_q",
    "exclaims",   "dismay",      "thanks",         "sorry",      "care",           "opinion",
    "tease",      "whats_wrong", "confused_reply", "either_or",  "family_talk",    "ask_about_member",
    "want_alone", "how_long",    "price",          "offer_help", "so_it_is",       "hug"};

/// They say too little of what was said: what it does is the better guide.
inline constexpr std::string_view OfAnything[] = {"player_share",   "player_will_do", "player_likes", "about_you",
                                                  "other_question", "other_order",    "offer_help",   "so_it_is",
                                                  "lets",           "addition",       "really",       "unknown"};
/// These have lines of their own, but his verb answers better when it is plain.
inline constexpr std::string_view OfHisVerb[] = {"ask_permission",  "order_not",        "care",        "keep_secret",
                                                 "player_reassure", "ask_about_member", "player_joins"};

/// His own verb answers only what it suits: "you ate it" is met by "yes, I did", and not "I can't eat" by "yes, eat".
struct OwnVerbSuits {
    std::string_view group, moves;
};
inline constexpr OwnVerbSuits OwnVerbs[] = {
    {"own>may", "may|offer|plan|together|advice"},
    {"own>plan", "plan|offer|wish"},
    {"own>will", "dont|care|do|tell"},
    {"own>so", "knows|you_yes"},
    {"own>if", "sad|bad|advice|others|world"},
};
constexpr bool Suits(std::string_view own, std::string_view move)
{
    for (const OwnVerbSuits& row : OwnVerbs)
        if (row.group == own) {
            const std::string_view name = move.substr(move.find('>') + 1);
            for (std::size_t at = 0; at < row.moves.size(); at = row.moves.find('|', at) + 1) {
                if (row.moves.substr(at, row.moves.find('|', at) - at) == name) return true;
                if (row.moves.find('|', at) == row.moves.npos) return false;
            }
        }
    return false;
}

}
