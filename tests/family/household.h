#pragma once

#include "engine/animation/figure.h"
#include "engine/animation/figures.h"
#include "engine/data/files.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/speech/family_dialogue_voice.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/members/mirvan_room_routine.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"
#include "tools/walkable/bake.h"

using namespace KelboGame::Family;

/// A family in a house of boxes: a floor whose top is at 0, walls and places as a test wants them. Open() bakes where
/// one can walk and starts the household.
class Household : public TestWorld {
public:
    Household() : TestWorld(std::make_shared<Engine::SceneFiles>(MADE))    // for templates
    {
        Engine::Assets::made = "";    // whatever voices this machine has
        Engine::Physics::Space::Of(*this);
        Engine::Animation::Figures::Of(*this);
        life.SetEnabled(false);
        life.persist = false;
        life.player = man.Get<KelboGame::Character::ThirdPersonMotor>();
        Solid({0, -0.5f, 0}, {30, 1, 30});
        man.SetPosition({-12, 0, -12});
    }

    Engine::Physics::Collider& Solid(Engine::Vec3 centre, Engine::Vec3 size)
    {
        Engine::Object& box = Create("Solid");
        box.SetPosition(centre);
        auto& collider = box.Add<Engine::Physics::Collider>();
        collider.SetBox(size);
        return collider;
    }

    /// Where somebody stands, looking that way. The seat lies `back` metres behind him.
    FamilyActivityPoint& Place(const std::string& id, FamilyActivity activity, Engine::Vec3 at, float yaw = 0, float back = 0)
    {
        const Engine::Quat turn = Engine::Turn(yaw, Engine::Up);
        Engine::Object& spot = Create("Point " + id);
        auto& point = spot.Add<FamilyActivityPoint>();
        const auto child = [&](const char* name, Engine::Vec3 offset) {
            Engine::Object& object = Create(name, &spot);
            object.SetPlace({at + turn * offset, turn});
            return &object;
        };
        point.pointId = point.label = id;
        point.activity = activity;
        point.approach = child("Approach", {});
        point.look = child("Look", {0, 1.2f, 2});
        if (back != 0) point.seated = true, point.seat = child("Seat", {0, 0.45f, -back});
        life.points.push_back(point);
        return point;
    }

    FamilyNpc& Member(const std::string& id, FamilyActivityPoint& home)
    {
        Engine::Object& person = Person("Member " + id, "models/people/" + id, 0.25f);
        person.SetPlace(home.approach->WorldPlace());
        auto& member = person.Add<FamilyNpc>();
        member.life = life;
        member.profile = Engine::Load<FamilyProfile>("family/" + id);
        member.home = home;
        life.actors.push_back(member);
        return member;
    }

    void Open()
    {
        folder.emplace();
        Engine::Files::Replace(*folder / "floor.walkable", Engine::Navigation::Bake(house.InScene(), {{0, 1, 0}, {15, 3, 15}}).Text());
        {
            const Engine::Restore content(Engine::Assets::folder, *folder / "");
            ground.mesh = "floor";
            ground.SetEnabled(false);
            ground.SetEnabled(true);
        }
        life.SetEnabled(true);
        Step(Frame);
    }

    Engine::Object& Person(const std::string& name, const std::string& model, float radius)
    {
        Engine::Object& person = Create(name);
        person.Add<Engine::Physics::Walker>().SetCapsule(radius, 1.7f, {0, 0.85f, 0});
        Engine::Object& body = Create("Model", &person);
        body.SetLocalPosition({0, -0.01f, 0});
        body.SetActive(false);    // until it knows its model
        auto& figure = body.Add<Engine::Animation::Figure>();
        figure.model = model;
        figure.motions = "motions/person";
        body.SetActive(true);
        person.Add<KelboGame::Character::ThirdPersonMotor>();
        return person;
    }

    Engine::Object& house = Create("House");
    Engine::Navigation::Ground& ground = house.Add<Engine::Navigation::Ground>();
    FamilyLife& life = house.Add<FamilyLife>();
    Engine::Object& man = Person("Tavren", "models/people/tavren_himalayan-tee", 0.28f);

private:
    std::optional<TempFolder> folder;
};
