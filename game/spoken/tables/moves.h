#pragma once

#include <string_view>

/// What a sentence can do in a talk, whatever it is about: the groups "move>good" and so on answer it.
namespace KelboGame::Family::Tables {

/// They say too little of what was said: what it does is the better guide.
inline constexpr std::string_view OfAnything[] = {
    "player_share", "player_will_do", "player_likes", "about_you", "other_question", "other_order", "offer_help",
    "either_or",    "so_it_is",       "lets",         "addition",  "really",         "unknown"};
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
