#include "engine/physics/joint.h"
#include "engine/physics/wheel.h"
#include "tests/physics/test_space.h"

namespace {

/// Destroys, switches and moves things in the middle of the physics' own calls.
class Troublemaker final : public Component, public Listener {
public:
    void Touched(const Contact& contact) override { Trouble(contact.other.object); }
    void Inside(Collider& other) override { Trouble(other.object); }
    void Bumped(const Hit& hit) override { Trouble(hit.collider->object); }
    void PhysicsStep() override { Trouble(object); }

private:
    static void Trouble(Object& other)
    {
        if (Dice.Below(20) || other.name == "Floor") return;
        if (Dice.Below(2)) Destroy(other);
        else if (Dice.Below(2)) other.SetActive(false);
        else other.SetPosition(other.Position() + Up);
    }
};

}

/// Whatever happens to whom and when, the space knows exactly who is there.
TEST(Space, SurvivesTurmoil)
{
    TestSpace world;
    world.AddFloor().object.name = "Floor";
    std::vector<Ref<Object>> things;
    const auto any = [&]() -> Object* { return things.empty() ? nullptr : things[std::size_t(Dice.Below(int(things.size())))].Get(); };
    for (int round = 0; round < 6000; round++) {
        std::erase_if(things, [](const Ref<Object>& thing) { return !thing; });
        for (const Body* body : world.All<Body>(true))
            if (Length(body->object.Position()) > 500) Destroy(body->object);    // it fell or was thrown
        Object* one = any();
        Object* other = any();
        switch (one && other ? Dice.Below(15) : 0) {
        case 0:
        case 1: {
            Object& made = world.Create("Thing", Dice.Below(3) ? nullptr : other);
            made.SetPosition(Dice.InBall() * 3 + Up * 3);
            if (Dice.Below(5)) {
                Collider& collider = made.Add<Collider>();
                if (Dice.Below(3)) collider.SetBox({0.5f, 0.4f, 0.6f}, {0, 0.1f, 0});
                else collider.SetBall(0.3f);
                collider.SetTrigger(!Dice.Below(5));
            } else made.Add<Walker>().SetCapsule(0.3f, 1.7f, {0, 0.85f, 0});
            if (Dice.Below(2)) made.Add<Body>();
            if (!Dice.Below(4)) made.Add<Troublemaker>();
            if (!Dice.Below(8)) made.Add<Physics::Wheel>().motor = 50;
            if (things.size() < 60) things.push_back(made);
            else Destroy(made);
            break;
        }
        case 2: one->SetActive(Dice.Below(2)); break;
        case 3:
            if (!other->IsUnder(*one)) one->SetParent(Dice.Below(2) ? other : nullptr);
            break;
        case 4: one->SetPosition(Dice.InBall() * 3 + Up * 3); break;
        case 5: one->SetLocalScale({1, Dice.Between(0.5f, 2), 1}); break;
        case 6:
            if (auto* body = one->Get<Body>()) Destroy(*body);
            else one->Add<Body>().SetVelocity(Dice.InBall() * 40);
            break;
        case 7:
            if (auto* body = one->Get<Body>()) body->SetKinematic(Dice.Below(2)), body->MoveTo({Dice.InBall() * 3 + Up * 3, {}});
            break;
        case 8:
            if (auto* collider = one->Get<Collider>()) collider->SetEnabled(Dice.Below(2));
            break;
        case 9:
            if (auto *a = one->Get<Collider>(), *b = other->Get<Collider>(); a && b && a != b) world.space.Ignore(*a, *b, Dice.Below(2));
            break;
        case 10:
            if (auto* walker = one->Get<Walker>()) walker->Move(Dice.InBall());
            break;
        case 11:
            if (auto* collider = one->Get<Collider>()) Destroy(*collider);
            break;
        case 12: Destroy(*one); break;
        case 13: things.push_back(world.Copy(*one)); break;
        case 14:
            if (auto* body = other->Get<Body>(); body && one != other) {
                if (Dice.Below(2)) one->Add<LimbJoint>().Join(*body);
                else one->Add<Hinge>().Join(*body);
            }
            break;
        }
        if (Dice.Below(2)) world.Step(Dice.Between(0, 0.05f));

        std::size_t there = 0;
        for (const Collider* collider : world.All<Collider>()) there += collider->Live();
        Collider* found[512];
        ASSERT_EQ(world.space.Touching(Volume::Ball({}, 1000), {AllLayers, true}, found), there) << "round " << round;
    }
    for (const std::string& line : world.log) ADD_FAILURE() << line;
}
