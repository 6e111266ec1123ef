#pragma once

#include "engine/maths/bounds.h"
#include "engine/physics/body.h"
#include "engine/render/camera.h"

#include <span>

/// What the scenes at pump and garage have in common: a camera that comes back, a car that stands still.
namespace KelboGame::Town {

/// The player's camera, shown something else for as long as this lives.
class BorrowedView {
public:
    explicit BorrowedView(Engine::Render::Camera& camera)
        : camera(camera), place(camera.object.WorldPlace()), fieldOfView(camera.fieldOfView)
    {}
    ~BorrowedView()
    {
        if (!camera) return;
        camera->object.SetPlace(place);
        camera->fieldOfView = fieldOfView;
    }
    BorrowedView(const BorrowedView&) = delete;

    struct Shot {
        Engine::Vec3 from, at;
        float fieldOfView = 60;    // upright, degrees
    };
    void Show(const Shot& shot)
    {
        if (!camera) return;
        camera->object.SetPlace({shot.from, Engine::Look(shot.at - shot.from)});
        camera->fieldOfView = shot.fieldOfView;
    }
    bool Lost() const { return !camera; }
    float Aspect() const { return camera->Aspect(); }

private:
    Engine::Ref<Engine::Render::Camera> camera;
    Engine::Place place;
    float fieldOfView;
};

/// A body that nothing moves but who holds it, for as long as this lives.
class StoodStill {
public:
    explicit StoodStill(Engine::Physics::Body* body, bool touchesNothing = false)
        : body(body), before(body && body->Kinematic()), away(touchesNothing)
    {
        if (!body) return;
        if (!before) body->SetSpin({}), body->SetVelocity({});
        body->SetKinematic(true);
        if (away) body->SetCollides(false);
    }
    ~StoodStill()
    {
        if (!body) return;
        if (away) body->SetCollides(true);
        body->SetKinematic(before);
        if (!before) body->SetSpin({}), body->SetVelocity({});
    }
    StoodStill(const StoodStill&) = delete;

private:
    Engine::Ref<Engine::Physics::Body> body;
    bool before, away;
};

/// How far a camera stands from the middle of a thing so that all its corners lie within these shares of the picture.
/// `towards` leads from the middle to the camera.
float DistanceToFit(std::span<const Engine::Vec3> corners, Engine::Vec3 middle, Engine::Vec3 towards, float fieldOfView,
                    float aspect, Engine::Vec2 shares);
float DistanceToFit(const Engine::Box& thing, Engine::Vec3 middle, Engine::Vec3 towards, float fieldOfView,
                    float aspect, Engine::Vec2 shares);

/// A shot from there, or from before the wall in between: then with a wider view, so that as much is seen.
BorrowedView::Shot BeforeWalls(Engine::World& world, Engine::Vec3 at, Engine::Vec3 from, float fieldOfView);

}
