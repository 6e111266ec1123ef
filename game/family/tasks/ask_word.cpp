#include "game/base/tour_word.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_commands.h"

namespace KelboGame::Family::Actions {

namespace {

const TourWord ask("ask", "MEMBER ACTION WORDS: as if he had said these, understood as that action; somebody must obey",
                   2, [](Engine::World& world, const TourWord::Words& words) {
                       auto* life = world.First<FamilyLife>();
                       if (!life) throw std::runtime_error("nobody lives here");
                       auto& commands = FamilyCommands::Of(*life);
                       FamilyNpc* member = commands.ActorById(words[0]);
                       if (!member) throw std::runtime_error("there is no " + words[0]);
                       const auto routed =
                           commands.RouteCommand(*member, TourWord::Joined(std::span(words).subspan(2)),
                                                 {.action = words[1]}, [](std::string_view group) {
                                                     return FamilyVariant{std::string(group), std::string(group)};
                                                 });
                       if (!routed.refusal.empty()) throw std::runtime_error("nobody obeys: " + routed.refusal);
                       return TourWord::Test();
                   });

const TourWord quiet("quiet", ": nobody of the family begins a talk by himself", 0,
                     [](Engine::World& world, const TourWord::Words&) {
                         auto* life = world.First<FamilyLife>();
                         if (!life) throw std::runtime_error("nobody lives here");
                         life->AutoConversations = false;
                         return TourWord::Test();
                     });

}

}
