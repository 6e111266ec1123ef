#pragma once

#include "engine/physics/listener.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace Engine::Physics;

/// A world in which things stand after one line each.
class TestSpace : public TestWorld {
public:
    Space& space = Space::Of(*this);

    Collider& AddBox(Vec3 centre, Vec3 size, Quat rotation = {})
    {
        Object& object = Create("Box");
        object.SetPlace({centre, rotation});
        Collider& box = object.Add<Collider>();
        box.SetBox(size);
        return box;
    }
    Collider& AddFloor(float top = 0) { return AddBox({0, top - 0.5f, 0}, {60, 1, 60}); }

    Body& AddBody(Vec3 position, float mass, const std::function<void(Collider&)>& shape)
    {
        Object& object = Create("Body");
        object.SetPosition(position);
        shape(object.Add<Collider>());
        Body& body = object.Add<Body>();
        body.SetMass(mass);
        return body;
    }
    Body& AddBall(Vec3 position, float radius, float mass = 0.4f)
    {
        return AddBody(position, mass, [=](Collider& collider) { collider.SetBall(radius); });
    }

    Walker& AddWalker(Vec3 feet, float radius = 0.3f, float height = 1.8f)
    {
        Object& object = Create("Walker");
        object.SetPosition(feet);
        Walker& walker = object.Add<Walker>();
        walker.SetCapsule(radius, height, {0, height / 2, 0});
        return walker;
    }

    void Steps(int count, const std::function<void()>& before = nullptr)    // one physics step in each frame
    {
        for (int i = 0; i < count; i++) {
            if (before) before();
            Step(Clocks::StepLength);
        }
    }
};

/// A surface as the game gets it: through a file.
inline Asset<Surface> Triangles(std::vector<Vec3> points, std::vector<int> corners)
{
    static int count = 0;
    const TempFolder folder;
    const std::string name = "surface" + std::to_string(count++);
    Surface surface;
    surface.points = std::move(points), surface.corners = std::move(corners);
    Files::Replace(folder / (name + ".json"), Write(surface));
    const Restore there(Assets::folder, folder / "");
    return Load<Surface>(name);
}

/// A square of 20 m that faces up, in as many rows and columns of two triangles each.
inline Asset<Surface> Square(int rows = 1)
{
    std::vector<Vec3> points;
    std::vector<int> corners;
    for (int z = 0; z <= rows; z++)
        for (int x = 0; x <= rows; x++) {
            points.push_back({20.f * float(x) / float(rows) - 10, 0, 20.f * float(z) / float(rows) - 10});
            if (x == rows || z == rows) continue;
            const int a = z * (rows + 1) + x, b = a + rows + 1;
            corners.insert(corners.end(), {a, b, a + 1, a + 1, b, b + 1});
        }
    return Triangles(std::move(points), std::move(corners));
}

/// Counts what its object hears.
class Ears : public Component, public Listener {
public:
    void Touched(const Contact& contact) override
    {
        touches++;
        velocity = contact.velocity;
        normal = contact.points[0].normal;
        other = contact.other;
    }
    void Inside(Collider&) override { inside++; }
    void Bumped(const Hit& hit) override { bumps.push_back(hit.collider); }

    int touches = 0, inside = 0;
    Vec3 velocity, normal;
    Ref<Collider> other;
    std::vector<const Collider*> bumps;
};
