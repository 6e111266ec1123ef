#include "game/spoken/line_choice.h"

#include "game/spoken/family_brain_model.h"
#include "game/spoken/tables/food.h"
#include "game/spoken/utterance.h"
#include "game/spoken/words.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace KelboGame::Family {

using Words::Has;

namespace {

template<class List> const Tables::Named& Row(const List& list, int number)
{
    return list[std::size_t(number) % std::size(list)];
}
std::span<const Tables::Named> Dishes(int part)
{
    if (part == 0) return Tables::DishMorning;
    if (part == 1) return Tables::DishDay;
    return Tables::DishNight;
}
int MealPart(float hour) { return hour >= 4 && hour < 11 ? 0 : hour < 17 ? 1 : 2; }

FamilyVariant Copy(const Tables::Named& named) { return {std::string(named.hi), std::string(named.ro)}; }

constexpr std::string_view PartsOfTheDay[] = {"morning", "noon", "evening", "night"},
                           PlaceNames[] = {"",       "hall",    "kitchen", "room",   "sofa",   "tv",
                                           "garden", "terrace", "balcony", "studio", "garage", "office"};

/// Rare and telling conditions count more, so that their lines come first.
float Weight(std::string_view condition)
{
    if (Has(PartsOfTheDay, condition) || Has(PlaceNames, condition))
        return 0.2f;    // likelier only, or each evening would begin with the same line
    constexpr std::string_view telling[] = {"hasact",    "hastopic", "hassugg", "hasobj",
                                            "hasmember", "hasdest",  "mem:told"};
    return condition == "haswho" ? 3 : Has(telling, condition) ? 2 : 1;
}

bool HourIs(std::string_view part, float hour)
{
    if (part == "morning") return hour >= 5 && hour < 11;
    if (part == "noon") return hour >= 11 && hour < 16;
    if (part == "evening") return hour >= 16 && hour < 20;
    return part == "night" && (hour < 5 || hour >= 20);
}

bool PlaceIs(std::string_view name, FamilySpokenPlace place)
{
    return std::size_t(place) < std::size(PlaceNames) && !name.empty() && PlaceNames[std::size_t(place)] == name;
}

using OwnWord = std::pair<std::string_view, const FamilyVariant&>;
std::array<OwnWord, 4> OwnWords(const OwnVerb& own)
{
    return {OwnWord{"{may}", own.may}, {"{plan}", own.plan}, {"{will}", own.will}, {"{so}", own.so}};
}

/// Whether what a line needs to know was named. Only its first wording is asked, since all need the same.
bool Fillable(const FamilyReplyLine& line, const Circumstances& occasion)
{
    const Entities& in = occasion.entities;
    const std::string& text = line.v.front().t;
    for (const auto& [placeholder, said] : OwnWords(occasion.own))
        if (!said && text.find(placeholder) != text.npos) return false;
    if (text.find('{') == text.npos) return true;
    const std::pair<std::string_view, bool> needs[] = {{"{obj}", in.obj},           {"{objwhere}", in.obj},
                                                       {"{dev}", in.dev},           {"{door}", in.door},
                                                       {"{dest}", in.dest},         {"{member}", in.member},
                                                       {"{hai}", in.member},        {"{mplace2}", bool(in.mplace)},
                                                       {"{act}", bool(in.act)},     {"{who}", bool(in.who)},
                                                       {"{topic}", bool(in.topic)}, {"{sugg}", bool(in.sugg)},
                                                       {"{food}", bool(in.food)},   {"{echo}", bool(in.echo)}};
    return std::ranges::all_of(needs,
                               [&](const auto& need) { return need.second || text.find(need.first) == text.npos; });
}

/// Who was typed as "papa" is spoken of as "पापा".
std::string_view SpokenName(const Tables::Member& member)
{
    const auto devanagari = [&](const Tables::Member& one) {
        return one.id == member.id && Words::HasDevanagari(one.hi);
    };
    return devanagari(member) ? member.hi : std::ranges::find_if(Tables::Members, devanagari)->hi;
}

/// In the words of a woman.
Tables::Named Doing(const FamilyBrainContext& context)
{
    if (context.following) return {"तुम्हारे साथ चल रही हूँ", "tumhare saath chal rahi hoon"};
    switch (context.activity) {
    case FamilyActivity::Desk: return {"अपना थोड़ा काम कर रही हूँ", "apna thoda kaam kar rahi hoon"};
    case FamilyActivity::Walk: return {"थोड़ा टहल रही हूँ", "thoda tahal rahi hoon"};
    case FamilyActivity::Study: return {"कुछ पढ़ रही हूँ", "kuch padh rahi hoon"};
    case FamilyActivity::Garden: return {"पौधों को देख रही हूँ", "paudhon ko dekh rahi hoon"};
    case FamilyActivity::Rest: return {"थोड़ा आराम कर रही हूँ", "thoda aaram kar rahi hoon"};
    case FamilyActivity::Meal: return {"खाना खा रही हूँ", "khana kha rahi hoon"};
    case FamilyActivity::Drink: return {"चाय पी रही हूँ", "chai pee rahi hoon"};
    case FamilyActivity::Privacy: return {"थोड़ा अपना टाइम ले रही हूँ", "thoda apna time le rahi hoon"};
    default: return {"आराम से बैठी हूँ", "aaram se baithi hoon"};
    }
}

FamilyVariant TimeOfDay(float hour)
{
    const int h = int(std::floor(hour)) % 24;
    const Tables::Named part = h >= 5 && h <= 11    ? Tables::Named{"सुबह के", "subah ke"}
                               : h >= 12 && h <= 15 ? Tables::Named{"दोपहर के", "dopahar ke"}
                               : h >= 16 && h <= 19 ? Tables::Named{"शाम के", "shaam ke"}
                                                    : Tables::Named{"रात के", "raat ke"};
    const Tables::Named& number = Row(Tables::Hours, h);
    return {Words::Join(std::array{part.hi, number.hi}), Words::Join(std::array{part.ro, number.ro})};
}

/// Puts values into both scripts of a line.
struct Filling {
    FamilyVariant line;

    void Put(std::string_view placeholder, std::string_view hi, std::string_view ro)
    {
        Words::Replace(line.t, placeholder, hi);
        Words::Fill(line.r, placeholder, ro);
    }
    void Put(std::string_view placeholder, const FamilyVariant& value)
    {
        if (value) Put(placeholder, value.t, value.r);
    }
    void Put(std::string_view placeholder, const Tables::Named& value) { Put(placeholder, value.hi, value.ro); }

    /// One is on a roof, and simply outside.
    void MendPlaces()
    {
        Words::Replace(line.t, "छत में", "छत पर"), Words::Replace(line.t, "बाहर में", "बाहर");
        for (const auto& [from, to] :
             std::initializer_list<std::pair<const char*, const char*>>{{"chhat mein", "chhat par"},
                                                                        {"Chhat mein", "Chhat par"},
                                                                        {" bahar mein", " bahar"},
                                                                        {"Bahar mein", "Bahar"}})
            Words::Replace(line.r, from, to);
    }
};

}

const FamilyVariant& LineChoice::Pick(const FamilyReplyGroup& group, const FamilyReplyBook& book,
                                      const Circumstances& occasion)
{
    const FamilyReplyLine* best = nullptr;
    float most = 0;
    for (const FamilyReplyLine& line : group.lines) {
        const bool fits = std::ranges::all_of(line.c, [&](const std::string& c) { return Holds(c, occasion); });
        if (!fits || !Fillable(line, occasion)) continue;
        int newest = -1;
        float weight = 0;
        for (const std::string& condition : line.c) weight += Weight(condition);
        bool fresh = false;
        for (const FamilyVariant& variant : line.v) {
            const int index = RecentIndex(variant.t);
            fresh |= index < 0, newest = std::max(newest, index);
        }
        const float drawn = Share(dice);
        const float score = fresh ? drawn * 4 + weight * 10 : float(-1000 - newest);
        if (!best || score > most) best = &line, most = score;
    }
    if (const FamilyReplyGroup* confused = best ? nullptr : book.Get("confused_reply"))
        for (const FamilyReplyLine& line : confused->lines)
            if (!best && line.c.empty() && Fillable(line, occasion)) best = &line;
    if (!best) best = &group.lines[std::size_t(dice.Below(int(group.lines.size())))];

    const std::size_t count = best->v.size(), start = std::size_t(dice.Below(int(count)));
    std::size_t chosen = start;
    for (std::size_t i = 0; i < count && WasSaid(best->v[chosen].t); i++) chosen = (start + i + 1) % count;
    Mark(best->v[chosen].t);
    return best->v[chosen];
}

bool LineChoice::Holds(std::string_view condition, const Circumstances& o) const
{
    const Entities& in = o.entities;
    const FamilyBrainContext& now = o.context;
    if (condition.starts_with("mem:")) {
        condition.remove_prefix(4);
        if (condition == "told") return bool(told);
        return condition == "none" ? flags.empty() && !ate : condition == "ate" ? bool(ate) : flags.contains(condition);
    }
    if (condition.starts_with("after:")) return !o.asked.empty() && condition.substr(6) == o.asked;
    if (condition.starts_with("on:")) return condition.substr(3) == o.before;
    if (condition.starts_with("say:")) {
        for (std::string_view left = condition.substr(4); !left.empty();) {
            const std::string_view word = left.substr(0, left.find('/'));
            left.remove_prefix(std::min(left.size(), word.size() + 1));
            if (in.norm.find(Words::Padded(word)) != in.norm.npos) return true;
        }
        return false;
    }
    const std::pair<std::string_view, bool> tests[] = {{"first", !o.again},
                                                       {"again", o.again},
                                                       {"hasobj", in.obj},
                                                       {"hasdev", in.dev},
                                                       {"hasdoor", in.door},
                                                       {"hasdest", in.dest},
                                                       {"hasmember", in.member},
                                                       {"hasact", bool(in.act)},
                                                       {"haswho", bool(in.who)},
                                                       {"hastopic", bool(in.topic)},
                                                       {"hassugg", bool(in.sugg)},
                                                       {"hasfood", bool(in.food)},
                                                       {"hasecho", bool(in.echo)},
                                                       {"hasmeal", in.meal > 0},
                                                       {"yesterday", in.dayShift < 0},
                                                       {"tomorrow", in.dayShift > 0},
                                                       {"noobj", !in.Thing() && !in.dest && !in.member},
                                                       {"self", in.self},
                                                       {"person", in.member && !in.self && in.member->id != "pibo"},
                                                       {"dog", in.member && in.member->id == "pibo"},
                                                       {"mknown", in.member && o.memberKnown},
                                                       {"munknown", in.member && !o.memberKnown},
                                                       {"moving", now.travelling},
                                                       {"following", now.following},
                                                       {"yesno", !AsksForMore(in.norm)},
                                                       {"ofyou", o.ofYou},
                                                       {"notyou", !o.ofYou},
                                                       {"still", !now.travelling && !now.following},
                                                       {"rec", now.recording}};
    const auto test = std::ranges::find(tests, condition, &std::pair<std::string_view, bool>::first);
    return test != std::end(tests) ? test->second : HourIs(condition, now.hour) || PlaceIs(condition, now.place);
}

FamilyVariant LineChoice::Fill(const FamilyVariant& variant, const Circumstances& o, FamilySpokenPlace memberPlace)
{
    if (variant.t.find('{') == variant.t.npos) return variant;
    const Entities& in = o.entities;
    Filling to{variant};
    to.Put("{place}", Row(Tables::Places, int(o.context.place)));
    to.Put("{mplace}", Row(Tables::Places, int(memberPlace)));
    if (in.member) {
        const bool kids = in.member->id == "kids", many = Has(Tables::Elders, in.member->id);
        to.Put("{member}", kids ? "बच्चे" : SpokenName(*in.member), kids ? "Bachche" : in.member->ro);
        to.Put("{hai}", many ? "हैं" : "है", many ? "hain" : "hai");
        to.Put("{mplace2}", in.mplace);
    }
    to.MendPlaces();
    to.Put("{food}", in.food);
    to.Put("{echo}", in.echo.t, Words::LowerFirst(in.echo.r));

    const int meal = in.meal > 0 ? in.meal - 1 : MealPart(o.context.hour);
    constexpr Tables::Named meals[] = {{"सुबह", "subah"}, {"दोपहर", "dopahar"}, {"रात", "raat"}};
    to.Put("{meal}", Row(meals, meal));
    to.Put("{mealdish}", Row(Dishes(meal), 3 * meal + (in.dayShift + o.context.weekday) % 7 + 7));

    if (in.obj) to.Put("{obj}", in.obj->hi, in.obj->ro), to.Put("{objwhere}", in.obj->wh, in.obj->wr);
    if (in.dev) to.Put("{dev}", in.dev->hi, in.dev->ro);
    if (in.door) to.Put("{door}", in.door->hi, in.door->ro);
    if (in.dest) to.Put("{dest}", in.dest->hi, in.dest->ro);
    for (const auto& [placeholder, said] : OwnWords(o.own)) to.Put(placeholder, said);
    to.Put("{act}", in.act), to.Put("{who}", in.who), to.Put("{topic}", in.topic), to.Put("{sugg}", in.sugg);
    if (variant.t.find("{dish}") != variant.t.npos) to.Put("{dish}", Dish(o.context));
    to.Put("{told}", told);
    to.Put("{ate}", ate ? ate : FamilyVariant{"खाना", "khana"});
    to.Put("{day}", Row(Tables::Days, o.context.weekday));
    FamilyVariant doing = Copy(Doing(o.context));
    if (male) {
        Words::Replace(doing.t, "रही हूँ", "रहा हूँ"), Words::Replace(doing.t, "बैठी हूँ", "बैठा हूँ");
        Words::Replace(doing.r, "rahi hoon", "raha hoon"), Words::Replace(doing.r, "baithi hoon", "baitha hoon");
    }
    to.Put("{doing}", doing);
    to.Put("{time}", TimeOfDay(o.context.hour));
    return to.line;
}

const FamilyVariant& LineChoice::Dish(const FamilyBrainContext& context)
{
    if (const int part = MealPart(context.hour); part != dishPart || context.weekday != dishDay) {
        const std::span dishes = Dishes(part);
        todayDish = Copy(dishes[std::size_t(dice.Below(int(dishes.size())))]);
        dishPart = part, dishDay = context.weekday;
    }
    return todayDish;
}

void LineChoice::Remember(std::string_view padded, std::string_view intent)
{
    struct Effect {
        std::string_view intent, adds, removes;
    };
    constexpr Effect effects[] = {
        {"player_happy", "happy", "sad"}, {"player_excited", "happy", "sad"}, {"player_proud", "happy", "sad"},
        {"player_sad", "sad", "happy"},   {"player_lonely", "sad", "happy"},  {"player_failed", "sad", "happy"},
        {"player_angry", "angry", ""},    {"player_stressed", "angry", ""},   {"player_sick", "sick", ""},
        {"player_hurt", "sick", ""},      {"player_bored", "bored", ""},      {"player_tired", "tired", ""},
        {"player_fine", "", "sad"}};
    for (const Effect& effect : effects) {
        if (effect.intent != intent) continue;
        if (!effect.adds.empty()) flags.emplace(effect.adds);
        if (const auto gone = flags.find(effect.removes); gone != flags.end()) flags.erase(gone);
    }
    if (intent != "player_ate" && intent != "player_eating") return;
    ate = LastFood(padded);
    constexpr std::pair<std::string_view, Tables::Named> meals[] = {{" नाश्त", {"नाश्ता", "nashta"}},
                                                                    {" लंच", {"लंच", "lunch"}},
                                                                    {" डिनर", {"डिनर", "dinner"}},
                                                                    {"", {"खाना", "khana"}}};
    for (const auto& [said, meal] : meals)
        if (!ate && padded.find(said) != padded.npos) ate = Copy(meal);
}

bool LineChoice::AllSaid(const FamilyReplyGroup& group) const
{
    return std::ranges::all_of(group.lines, [&](const FamilyReplyLine& line) {
        return !line.c.empty() || std::ranges::all_of(line.v, [&](const FamilyVariant& one) { return WasSaid(one.t); });
    });
}

void LineChoice::Mark(const std::string& text)
{
    std::erase(recent, text);
    recent.push_back(text);
    if (recent.size() > Kept) recent.pop_front();
}

int LineChoice::RecentIndex(const std::string& text) const
{
    const auto found = std::ranges::find(recent, text);
    return found == recent.end() ? -1 : int(found - recent.begin());
}

}
