#pragma once

#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/character_ground_contact.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"

#include <iomanip>
#include <iostream>

/// What one sees who follows the dog: where he goes, and what looks wrong about it.
class PetDiary {
public:
    PetDiary(Engine::World& world, KelboGame::Family::FamilyLife& life, bool alone)
        : life(life), pet(world.First<KelboGame::Family::FamilyPet>())
    {
        if (!pet) return;
        pet->simulationDistance = 1000;    // alone: the player stands in the garage
        if (alone) life.player->object.SetPosition({5, -2.8f, 4});
        pet->animator->always = true;
        pet->barks = pet->whines = {};    // or the day depends on how fast they are read
        was = pet->object.Position();
    }

    void Write(const std::string& time)
    {
        if (!pet) return;
        constexpr const char* Names[] = {"rests", "wanders", "plays", "comes", "asks", "sniffs", "barks", "eats"};
        if (pet->ConversationOpen()) pet->ClosePetConversation();    // nobody answers him here
        const Engine::Vec3 at = pet->object.Position();
        if (const auto doing = pet->Activity(); doing != did || first) {
            Tell(time, Names[int(did = doing)], at);
            first = false;
        }
        const float heading = Engine::Heading(pet->object.Rotation() * Engine::Forward),
                    turn = Engine::Wrap(heading - faced);
        const bool wrong[] = {InsideSomething(at), AmongLegs(at), Floats(at),
                              Engine::GroundDistance(at, was) > 3 / 60.f,
                              turn * turned < 0 && std::min(std::fabs(turn), std::fabs(turned)) > 0.5f};
        for (int i = 0; i < Faults; i++) {
            if (wrong[i] && !now[i]) Tell(time, Complaints[i], at);
            seconds[i] += wrong[i] ? 1 / 60.f : 0;
            now[i] = wrong[i];
        }
        way += Engine::Distance(at, was);
        was = at, faced = heading, turned = turn;
    }

    void Sum() const
    {
        if (!pet) return;
        std::cout << "\nPibo went " << int(way) << " m";
        for (int i = 0; i < Faults; i++) std::cout << ", " << Complaints[i] << " " << seconds[i] << " s";
        std::cout << "\n\n";
    }

private:
    static constexpr int Faults = 5;
    static constexpr float PawHeight = 0.026f;    // metres, of its joint over the sole
    static constexpr const char* Complaints[Faults] = {"stands in something", "runs among legs", "paws off the ground",
                                                       "jumps to a place", "trembles"};

    void Tell(const std::string& time, const char* what, Engine::Vec3 at) const
    {
        std::cout << time << "  Pibo     " << std::left << std::setw(26) << what << std::fixed << std::setprecision(2)
                  << at.x << ", " << at.y << ", " << at.z << "\n";
    }

    bool InsideSomething(Engine::Vec3 at) const
    {
        const auto other = [&](const Engine::Physics::Collider& c) { return !c.object.IsUnder(pet->object); };
        const Engine::Vec3 ahead = pet->object.Rotation() * Engine::Forward * 0.2f, middle = at + Engine::Up * 0.3f;
        const auto trunk = Engine::Physics::Volume::Capsule(middle - ahead, middle + ahead, 0.06f);
        return Engine::Physics::Space::Of(pet->world)
                   .Sweep(trunk, Engine::Up, 0.001f, {Engine::Physics::WorldLayers, false, other})
                   .depth > 0.01f;
    }

    bool AmongLegs(Engine::Vec3 at) const
    {
        return std::ranges::any_of(life.actors, [&](const auto& member) {
            const Engine::Vec3 away = member->OccupancyPosition() - at;
            return std::fabs(away.y) < 0.8f && std::hypot(away.x, away.z) < 0.28f;
        });
    }

    /// Each sole lies on what is below it, but for the paws that walk.
    bool Floats(Engine::Vec3 at) const
    {
        if (pet->BusyPerforming() || pet->Activity() == KelboGame::Family::PetActivity::Rest)
            return false;    // he may leap, sit or lie
        int low = 0;
        for (const char* name : {"LeftPaw", "RightPaw", "LeftToes", "RightToes"}) {
            const Engine::Vec3 paw = pet->animator->Bone(name)->Position();
            const float above = paw.y - PawHeight - Ground({paw.x, at.y + 0.35f, paw.z});
            low += above < 0.04f && above > -0.05f;
        }
        return low < 2;
    }

    /// Stairs have treads below the ramp that carries whoever walks.
    float Ground(Engine::Vec3 from) const
    {
        const auto& space = Engine::Physics::Space::Of(pet->world);
        const std::uint32_t treads = 1u << KelboGame::Character::CharacterGroundContact::TreadLayer;
        auto hit = space.Ray(from, -Engine::Up, 0.7f, {treads, true});
        if (!hit) hit = space.Ray(from, -Engine::Up, 0.7f, {Engine::Physics::WorldLayers});
        return hit ? hit.point.y : from.y - 100;
    }

    KelboGame::Family::FamilyLife& life;
    KelboGame::Family::FamilyPet* pet;
    KelboGame::Family::PetActivity did{};
    bool first = true, now[Faults]{};
    Engine::Vec3 was;
    float way = 0, faced = 0, turned = 0, seconds[Faults]{};
};
