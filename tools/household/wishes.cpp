#include "tools/household/wishes.h"

#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_commands.h"
#include "game/spoken/family_brain_asset.h"

#include <iomanip>
#include <iostream>
#include <set>

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Family;
using Actions::FamilyCommands;
using Actions::FamilyPlayerActions;
using Actions::FamilyTaskQueue;

namespace {

constexpr struct {
    const char *action, *words;
} Wanted[] = {
    {"come", "idhar aao"},
    {"look", "dekho"},
    {"step_aside", "side ho jao"},
    {"go", "kitchen jao"},
    {"go", "garden jao"},
    {"go", "upar jao"},
    {"go", "terrace par jao"},
    {"go", "hall jao"},
    {"follow", "mere saath chalo"},
    {"go_with", "saath chalo"},
    {"hurry", "jaldi karo"},
    {"stop", "ruko"},
    {"sit", "baith jao"},
    {"sit_with", "mere saath baitho"},
    {"watch_tv", "tv dekho"},
    {"stand", "khade ho jao"},
    {"wave", "haath hilao"},
    {"clap", "taali bajao"},
    {"cheer", "khush ho jao"},
    {"flex", "dole dikhao"},
    {"high_five", "high five"},
    {"salute", "salute karo"},
    {"thumbs_up", "thumbs up"},
    {"namaste", "namaste karo"},
    {"smile", "laugh karo"},
    {"shake_hands", "haath milao"},
    {"guide", "kitchen kahan hai"},
    {"order", "khana mangwao"},
    {"call", "oskira ko bulao"},
    {"call", "mirvan ko bulao"},
    {"wake", "dada ko jagao"},
    {"wake", "dovil ko jagao"},
    {"dance", "naacho"},
    {"exercise", "exercise karo"},
    {"jump", "kudo"},
    {"spin", "ghoomo"},
    {"run", "daud lagao"},
    {"house_walk", "ghar ka chakkar lagao"},
    {"clean", "safai karo"},
    {"make_bed", "bistar theek karo"},
    {"water_plants", "paani do"},
    {"feed_pet", "doggy ko khaana do"},
    {"record", "video banao"},
    {"cook", "khana banao"},
    {"serve", "roti do"},
    {"fetch", "paani lao"},
    {"fetch", "chai pila do"},
    {"fetch", "coffee lao"},
    {"give", "remote do"},
    {"give", "chaabi do"},
    {"curtain", "parde band karo"},
    {"open", "parde kholo"},
    {"close", "parde lagao"},
    {"switch_on", "pankha chalao"},
    {"switch_off", "pankha band karo"},
    {"tv", "टीवी नीचे karo"},
    {"open", "sunroof kholo"},
    {"adjust", "parde theek karo"},
};

constexpr double Lingers[] = {2, 25};                           // seconds
constexpr double GivesUp = 5, Stuck = 14, LongestWait = 150;    // seconds
constexpr const char* MayWait[] = {"offer",        "handed over", "hob",  "kitchen", "machine", "step in",
                                   "wait for him", "plate",       "keys", "remote",  "book",    "eaten"};
constexpr float Moves = 0.3f, InEachOther = 0.35f, TooLong = 2;    // metres, metres, seconds
constexpr float InADoor = 0.35f, ForEverybody = 0.08f;             // chances

/// What the family promises, and no row above asks for.
std::set<std::string> Forgotten(const FamilyLife& life)
{
    std::set<std::string> forgotten;
    for (const auto& actor : life.actors) {
        const auto talk = Load<FamilyBrainAsset>("spoken/" + actor->profile->actorId);
        if (!talk || !talk->Book()) throw std::runtime_error(actor->profile->actorId + " can't answer");
        for (const FamilyReplyGroup& group : talk->Book()->groups) forgotten.insert(group.action);
    }
    forgotten.erase("");
    for (const auto& wish : Wanted) forgotten.erase(wish.action);
    return forgotten;
}

}

Wishes::Wishes(World& world, FamilyLife& life, float anHour)
    : world(world), life(life), pause(60 / anHour), next(life.gameMinutes + 1)
{
    for (const std::string& action : Forgotten(life))
        throw std::runtime_error("nobody asks for \"" + action + "\": it lacks a row in tools/household/wishes.cpp");
    life.player->orbit = nullptr;    // his thumb goes by the world's axes
    Log::development = true;
    Log::sink = [this](Log::Level, const std::string& line) {
        const std::string sign = " stopped: ";
        if (line.find("[FamilyAction]") == line.npos) return void(std::cerr << line << "\n");
        if (const std::size_t at = line.find(sign); at != line.npos) {
            const std::size_t name = line.find("] ") + 2;
            reasons[line.substr(line.find(' ', name) + 1, line.rfind(" (") - line.find(' ', name) - 1)]++;
            const FamilyNpc* member =
                FamilyCommands::Of(this->life).ActorById(line.substr(name, line.find(' ', name) - name));
            Tell("Tavren", "was here, and the member there", this->life.player->object.Position());
            if (member) Tell(member->profile->actorId, member->LastRecovery(), member->object.Position());
        }
        std::cout << Time() << "  " << line << "\n";
    };
}

std::string Wishes::Time() const
{
    const int seconds = int(std::fmod(life.gameMinutes, 1440) * 60);
    char text[40];
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
    return text;
}

void Wishes::Tell(const std::string& who, const std::string& what, Vec3 at) const
{
    std::cout << Time() << "  !! " << who << " " << what << std::fixed << std::setprecision(2) << "  " << at.x << ", "
              << at.y << ", " << at.z << "\n";
}

void Wishes::Live()
{
    Walk();
    Answer();
    if (life.gameMinutes >= next) next += pause, Ask();
    WatchTasks();
    WatchCrowd();
}

/// To some place of the house, or not quite: then he stands in a door.
void Wishes::Walk()
{
    auto& controls = *life.player->object.Get<Character::PlayerControls>();
    const Vec3 here = life.player->object.Position();
    const double now = world.clock.Now();
    controls.TouchMove = {};
    if (now < stands) return;
    if (auto* actions = FamilyPlayerActions::Get(&life); actions && actions->Seated() && !actions->Busy()) {
        actions->StandUp();
        path.corners.clear();
    }
    if (corner >= path.corners.size()) {
        const auto& place = life.points[std::size_t(Dice.Below(int(life.points.size())))];
        if (!place || !place->approach || !life.Inside(place->approach->Position()) ||
            !Navigation::Map::Of(world).FindPath(here, place->approach->Position(), Navigation::Ways, path) ||
            !path.Complete())
            return path.corners.clear();
        corner = 1;
        if (path.corners.size() > 3 && Dice.Between(0, 1) < InADoor)
            path.corners.resize(std::size_t(Dice.FromTo(2, int(path.corners.size()) - 1)));
        gotOn = now, was = here;
        return;
    }
    if (GroundDistance(path.corners[corner], here) < 0.2f && ++corner == path.corners.size()) {
        stands = now + Dice.Between(float(Lingers[0]), float(Lingers[1]));
        return;
    }
    if (now > replans) {    // people push him aside
        replans = now + 1;
        const Vec3 goal = path.corners.back();
        if (Navigation::Map::Of(world).FindPath(here, goal, Navigation::Ways, path) && path.corners.size() > 1)
            corner = 1;
        else return path.corners.clear();
    }
    const Vec3 way = Normal(Flat(path.corners[corner] - here));
    controls.TouchMove = {way.x * 0.8f, way.z * 0.8f};
    if (Distance(here, was) > Moves || !life.player->IsEnabled()) gotOn = now, was = here;
    if (now - gotOn < GivesUp) return;
    blocked++;
    std::string who = "can't get on";
    for (const auto& actor : life.actors)
        if (Distance(actor->object.Position(), here) < 1) who += ", near " + actor->profile->actorId;
    Tell("Tavren", who, here);
    path.corners.clear();
}

void Wishes::Answer()
{
    auto* actions = FamilyPlayerActions::Get(&life);
    const double now = world.clock.Now();
    if (!actions || !actions->OfferedBy() || actions->Prompts().empty()) return void(answers = now + 2);
    if (now < answers) return;
    const auto prompts = actions->Prompts();
    for (const auto& prompt : prompts)
        if (prompt.label == "Not now" ? Dice.Between(0, 1) < 0.2f : prompt.primary) {
            prompt.act();
            if (actions->Seated()) stands = now + Lingers[1];
            break;
        }
    answers = now + 2;
}

void Wishes::Ask()
{
    const auto& wish = Wanted[std::size_t(Dice.Below(int(std::size(Wanted))))];
    // Rather somebody who has nothing to do: whoever is always told something else never ends anything.
    FamilyNpc* member = nullptr;
    for (int i = 0; i < 4; i++) {
        member = life.actors[std::size_t(Dice.Below(int(life.actors.size())))].Get();
        if (!FamilyTaskQueue::Of(*member).TaskActive()) break;
    }
    const bool all = Dice.Between(0, 1) < ForEverybody;
    const auto routed =
        FamilyCommands::Of(life).RouteCommand(*member, (all ? "sab log " : "") + std::string(wish.words),
                                              {.action = wish.action}, [](std::string_view group) {
                                                  return FamilyVariant{std::string(group), std::string(group)};
                                              });
    asked++;
    obeyed += int(routed.obeys.size());
    refused += !routed.refusal.empty();
    std::cout << Time() << "  \"" << (all ? "Everybody, " : "") << member->profile->actorId << ", " << wish.words
              << "!\" (" << wish.action << ")" << (routed.refusal.empty() ? "" : ": " + routed.refusal) << "\n";
}

/// Whoever stands for long in the middle of a way is stuck.
void Wishes::WatchTasks()
{
    const double now = world.clock.Now();
    for (const auto& actor : life.actors) {
        auto& queue = FamilyTaskQueue::Of(*actor);
        Watched& w = watched[actor->profile->actorId];
        const std::string step = queue.TaskRunning() ? queue.TaskName() + ": " + queue.TaskStep() : "";
        const Vec3 here = actor->object.Position();
        if (step.empty() || step != w.step || Distance(here, w.at) > Moves || actor->Phase() != FamilyPhase::Waiting) {
            w = {here, now, step, false};
            continue;
        }
        // He takes his time for an answer, and others may stand at the stove.
        const bool waits = std::ranges::any_of(MayWait, [&](const char* at) { return step.ends_with(at); });
        if (w.told || now - w.since < (waits ? LongestWait : Stuck)) continue;
        w.told = true;
        stuck++;
        Tell(w.step, actor->profile->actorId + " doesn't get on", here);
    }
}

void Wishes::WatchCrowd()
{
    for (std::size_t i = 0; i < life.actors.size(); i++)
        for (std::size_t k = i + 1; k < life.actors.size(); k++) {
            const FamilyNpc &a = *life.actors[i], &b = *life.actors[k];
            const Vec3 here = a.OccupancyPosition(), there = b.OccupancyPosition();
            const std::string both = a.profile->actorId + " and " + b.profile->actorId;
            const bool stand = a.motor->GroundSpeed() < 0.1f && b.motor->GroundSpeed() < 0.1f;
            float& seconds = together[both];
            if (!stand || HeightBetween(here, there) > 1 || GroundDistance(here, there) > InEachOther) seconds = 0;
            else if (const float before = std::exchange(seconds, seconds + world.clock.Delta());
                     before < TooLong && seconds >= TooLong) {
                crowded++;
                const auto does = [](const FamilyNpc& m) {
                    return " (" + FamilyTaskQueue::Of(const_cast<FamilyNpc&>(m)).TaskName() + ", " + m.Status() + ")";
                };
                Tell(both, "stand in each other" + does(a) + does(b), here);
            }
        }
}

bool Wishes::Sum() const
{
    int failed = 0;
    for (const auto& [reason, times] : reasons) {
        std::cout << std::setw(4) << times << "  " << reason << "\n";
        failed += times;
    }
    std::cout << asked << " wishes, " << refused << " refused, " << obeyed << " tasks, " << failed << " failed, "
              << stuck << " stuck, " << crowded << " times two stood in each other, Tavren was blocked " << blocked
              << " times\n";
    return stuck == 0 && blocked == 0 && (crowded + failed) * 30 <= obeyed;    // some find themselves on stairs
}
