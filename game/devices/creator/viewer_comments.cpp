#include "game/devices/creator/creator_video.h"
#include "game/devices/creator/discussion_key.h"

#include <span>
#include <stdexcept>

/// Who writes below a video, and what.
namespace KelboGame::Devices {

namespace {

using Texts = std::span<const char* const>;

constexpr const char* Names[] = {"aarav", "aditi",   "aman",  "anaya", "arjun",  "avni", "dev",   "diya",
                                 "esha",  "farhan",  "gauri", "harsh", "ishaan", "jaya", "kabir", "kavya",
                                 "krish", "lavanya", "mahi",  "manav", "meera",  "neel", "niya",  "omkar",
                                 "pari",  "pranav",  "rhea",  "rohan", "sana",   "tara", "ved",   "zoya"};

constexpr const char* Tags[] = {"rides",   "frames", "plays", "corner", "talks", "pixels", "trails", "edits",
                                "wanders", "diary",  "live",  "lens",   "draws", "beats",  "logs",   "onwheels"};

// The steps through a table, 5 and 7, share no factor with its size, so all of it comes before a text returns.
constexpr const char* Positive[] = {
    "Mast video!",
    "I'm a big fan!",
    "Bohot maza aaya!",
    "Ye wala phir se dekh liya.",
    "Loved that last shot.",
    "Aise aur vlogs banao!",
    "The pacing felt really good.",
    "Bhai, camera work mast tha.",
    "This one made my day.",
    "That opening got me hooked.",
    "End tak dekha!",
    "Short and sweet.",
    "Ab next part ka wait hai.",
    "Nice angle in that last bit.",
    "Aaj ka favourite upload!",
    "Would watch a longer version.",
    "Is shot ke liye ek like!",
    "Felt like I was right there.",
};
constexpr const char* Critical[] = {
    "Is baar maza nahi aaya.",         "Ending thodi jaldi ho gayi.",  "I wanted a bit more detail.",
    "Pehla shot thoda lamba tha.",     "Could use a steadier shot.",   "Last wala vlog zyada pasand aaya.",
    "Intro thoda short rakho.",        "I lost track in the middle.",  "Next time thoda aur dikhao.",
    "The cut at the end felt sudden.", "Is baar pace thoda slow tha.", "I wish the camera stayed there longer.",
};
constexpr const char* FamilyGood[] = {
    "Family wala part best tha!",
    "Ghar ki vibe achhi lagi.",
    "Loved seeing everyone together.",
    "Family moments aur dikhao.",
    "This felt like a proper ghar ka vlog.",
    "Sab saath mein aaye, maza aaya!",
};
constexpr const char* FamilyCritical[] = {
    "Family wala part thoda chhota laga.",
    "I wanted to see more of the conversation.",
    "Ghar ka scene aur hold karte.",
    "Thoda aur family time dikhana.",
};
constexpr const char* CityGood[] = {
    "City ki streets mast lag rahi hain!", "Loved the route you took.",           "Shehar ka woh angle zabardast tha.",
    "Next time bhi yahin ghoomna!",        "The street shots were my favourite.", "Felt like a mini city tour.",
};
constexpr const char* CityCritical[] = {
    "City ka route clear nahi hua.",
    "The street shots went by too fast.",
    "Thoda aur area dikhate.",
    "Next time ek jagah thoda rukna.",
};
constexpr const char* DailyGood[] = {
    "Daily vlog gang here!",   "Roz ke moments bhi mast lagte hain.", "This was a nice little break.",
    "Aaj ka vlog dil se tha.", "Aise simple vlogs pasand hain.",      "Your day looked fun!",
};
constexpr const char* DailyCritical[] = {
    "Aaj kuch naya dekhna tha.",
    "The daily vlog could use a little more variety.",
    "Thoda aur din ka scene dikhao.",
    "Is baar ending adhoori lagi.",
};

Texts AboutTopic(std::string_view topic, bool positive)
{
    if (topic == "Family moments") return positive ? Texts(FamilyGood) : FamilyCritical;
    if (topic == "City exploration") return positive ? Texts(CityGood) : CityCritical;
    return positive ? Texts(DailyGood) : DailyCritical;
}

/// Each 16 comments come from 13 viewers, three of whom write twice.
std::string HandleOf(std::uint32_t key, std::uint32_t index)
{
    constexpr std::uint32_t Comments = 16, Viewers = 13;
    const std::uint32_t block = index / Comments, mixed = Mix(key ^ block);
    const std::uint32_t slot = (index * (mixed | 1) + (mixed >> 8)) % Comments;
    const std::uint32_t viewer = Viewers * block + slot % Viewers;
    const std::uint64_t code = viewer * std::uint64_t((key & 0x1FE) | 1) + (key >> 16);
    constexpr std::uint32_t Pairs = std::size(Names) * std::size(Tags);
    return std::string("@") + Names[code & 31] + "_" + Tags[code >> 5 & 15] +
           (viewer < Pairs ? "" : std::to_string(viewer / Pairs));
}

/// Each ten comments have seven friendly ones.
struct Tone {
    bool positive;
    std::uint32_t rank;    // among those of this tone

    Tone(std::uint32_t key, std::uint32_t index)
    {
        constexpr std::uint32_t Comments = 10, Friendly = 7;
        const std::uint32_t mixed = Mix(key + index / Comments), step = mixed & 0x100 ? 7 : 3;
        const auto friendly = [&](std::uint32_t place) {
            return (mixed % Comments + step * place) % Comments < Friendly;
        };
        positive = friendly(index % Comments);
        rank = index / Comments * (positive ? Friendly : Comments - Friendly);
        for (std::uint32_t place = 0; place < index % Comments; place++) rank += friendly(place) == positive;
    }
};

/// Every third of a tone is about the video's topic.
const char* TextOf(std::uint32_t key, const Tone& tone, std::string_view topic)
{
    const std::uint32_t mixed = Mix(key ^ (tone.positive ? 0xB01D57A9 : 0x56CA2E83)), rank = tone.rank + mixed % 3;
    const bool special = rank % 3 == 0;
    const Texts texts = special ? AboutTopic(topic, tone.positive) : tone.positive ? Texts(Positive) : Critical;
    const std::uint32_t place = special ? rank / 3 : rank - rank / 3 - 1, step = mixed & 0x100 ? 5 : 7;
    return texts[(mixed % texts.size() + place * step) % texts.size()];
}

}

ViewerComment CreatorDiscussion::Read(const CreatorVideo& video, std::int32_t index)
{
    if (index < 0 || index >= video.comments) throw std::out_of_range("index");
    const std::uint32_t key = KeyOf(video.id), number = std::uint32_t(index);
    const Tone tone(key, number);
    return {HandleOf(key, number), TextOf(key, tone, video.topic), tone.positive, PostedTicks(video, index)};
}

}
