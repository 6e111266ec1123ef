#pragma once

#include "engine/core/component.h"
#include "game/family/tasks/dance_moves.h"
#include "game/family/tasks/family_deeds.h"
#include "game/spoken/family_brain_reply.h"
#include "game/spoken/family_reply_book.h"

#include <map>

namespace KelboGame::Family {
class FamilyActivityPoint;
class FamilyLife;
}

namespace KelboGame::Family::Actions {

/// Turns what the player asked for into tasks: who is meant, who doesn't feel like it, who does what. Stands beside the
/// household, from the first order on.
class FamilyCommands final : public Engine::Component {
public:
    static FamilyCommands& Of(FamilyLife& life);

    /// A line of the member's own from a group of its reply book; none when there is no such line.
    using Lines = std::function<FamilyVariant(std::string_view group)>;
    struct Routed {
        FamilyBrainReply reply;                       // as it is said now
        std::vector<Engine::Ref<FamilyNpc>> obeys;    // who does something, at once or after the talk
        std::string refusal;                          // the group of lines that refuse; empty: nobody does
        bool closes = false;                          // the talk ends once the answer has begun, so that it can go
    };

    /// The reply's action is carried out. Nobody promises what he can't do: then he says so.
    Routed RouteCommand(FamilyNpc& member, const std::string& words, const FamilyBrainReply& reply, const Lines& lines);

    bool NearPlayer(FamilyNpc& member, float distance) const;
    FamilyNpc* ActorById(std::string_view id) const;

    DanceMemory dances;
    std::map<std::string, double> said;    // lines of tasks: when

    void Created() override;

    static constexpr bool OnePerObject = true;

private:
    struct Order;    // one that is being routed

    void FindNames(Order& order) const;
    bool AtHome(FamilyNpc& member) const;
    std::string Declines(FamilyNpc& member, const std::string& action);    // the group of its refusal
    void Carry(Order& order);
    void Stop(Order& order);
    void Tell(Order& order);    // the member passes it on to others

    bool Give(Order& order, FamilyNpc& member, const FamilyActionTasks::Task& task) const;
    using SeatFor = FamilyActivityPoint* (FamilyCommands::*)(FamilyNpc& member) const;    // none when all are taken
    void Sit(Order& order, FamilyNpc& member, const char* name, SeatFor seat) const;
    FamilyActivityPoint* SeatNearPlayer(FamilyNpc& member) const;
    FamilyActivityPoint* SeatAtTv(FamilyNpc& member) const;

    // family_commands_house.cpp
    FamilyActionTasks::Task DeviceTask(FamilyNpc& member, const Wish& wish) const;
    Engine::Vec3 InSightOf(Engine::Vec3 fitting, FamilyNpc& member) const;    // where it stands then

    Engine::Ref<FamilyLife> life;
    std::map<std::string, double> declinedAt;    // "dadi:dance": when she refused
};

}
