#pragma once

#include "engine/core/log.h"
#include "engine/physics/listener.h"
#include "engine/physics/long_boxes.h"
#include "engine/physics/solver.h"
#include "engine/physics/tyre.h"

#include <btBulletDynamicsCommon.h>

namespace Engine::Physics {

/// Two that begin to touch.
struct Touch {
    struct Side {
        Ref<Collider> collider;
        Ref<Body> body;
    };
    Side first, second;
    Vec3 velocity;               // of the second as seen by the first, before the solver
    Contact::Point points[4];    // their normals lead into the first
    std::size_t count = 0;
};

/// Calls all enabled listeners of an object. One that breaks doesn't keep the others from hearing.
template<class Call> void Tell(Object& object, const char* what, Call call)
{
    for (std::size_t i = 0; i < object.Components().size(); i++) {    // by number: handlers may add some
        Component& component = *object.Components()[i];
        Listener* listener = component.Live() ? dynamic_cast<Listener*>(&component) : nullptr;
        if (!listener) continue;
        try {
            call(*listener);
        } catch (...) {
            Log::Fault(component.Kind().name + " broke in " + what, std::current_exception(), &object);
        }
    }
}

struct Library {    // made before the world that uses it, and gone after it
    btDefaultCollisionConfiguration setup;
    btCollisionDispatcher dispatcher{&setup};
    LongBoxes boxes{dispatcher};
    btDbvtBroadphase pairs;
    Solver solver;
    struct Groups final : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
    } groups;
};

/// All solids of a space: trees to search them, and the library's world that moves the bodies among them.
class Matter final : Library, public btDiscreteDynamicsWorld {
public:
    Matter();
    ~Matter() override;

    // Who comes, changes and goes. Changes are read before the next question or step.
    Solid& Know(Collider& collider);
    void Changed(Solid& solid);
    void Changed(Rigid& rigid);
    void Join(Rigid& rigid);
    void Join(Tyre& tyre);
    void Leave(Solid& solid);
    void Leave(Rigid& rigid);
    void Leave(Tyre& tyre);
    void Refresh()
    {
        if (!solids.empty() || !rigids.empty()) ReadChanges();
    }

    bool Meet(const Solid& a, const Solid& b) const;    // false: they pass through each other
    void Ignore(Solid& a, Solid& b, bool on);
    std::uint32_t layers[32];    // a bit for each layer that it meets

    // A joint holds as soon as both bodies are in play. What hangs on one comes along when the game sets it elsewhere.
    void Tie(Link& link);
    void Untie(Link& link);
    void Bring(Rigid& rigid, const btTransform& from, bool drawnOnItsWay);

    std::span<const Vec3> watchers;    // none: everybody is near

    // Each frame and step.
    void MeasurePace(float seconds);    // of all walkers, in the last frame
    void Step(const V3& gravity);
    void Write(Rigid& rigid, const btTransform& pose);              // into its object
    void Follow(const Rigid& rigid);                                // its solids go where it is now
    V3 HoldBack(Rigid& rigid, const V3& from);                      // it has been moved from there
    static V3 Yields(const Solid& other, const V3& way);            // within the step, to who comes that way
    void Walked(Solid& walker, const V3& centre);                   // on its own feet
    const std::vector<Rigid*>& Bodies() const { return bodies; }    // parents before what stands below them
    std::span<const Touch> Touches() const { return touches; }      // of the latest step
    std::span<const Ref<Joint>> Broken() const { return broken; }
    float Drawn(const Rigid& rigid) const { return rigid.owner.interpolated ? drawn : 1; }
    float drawn = 1;    // how far bodies are shown on their way between the last two steps
    bool Writes(const Solid& solid) const { return solid.rigid && Writes(*solid.rigid); }
    bool Writes(const Rigid& rigid) const { return writing && (writing == &rigid || rigid.Moves()); }

    Tree triggers;

    /// Calls visit(solid) for all whose bounds lie on the way, those with a body first, until it returns true.
    template<class F> bool Walk(const Passage& passage, F&& visit) const
    {
        return moving.Walk(passage, visit) || walkers.Walk(passage, visit) || standing.Walk(passage, visit);
    }

private:
    struct Follower {    // a walker's body, which moves within the steps at the walker's own pace
        Solid* walker;
        V3 last;
        float pace = 0;
    };
    struct Pair {
        const Solid *first, *second;
        long seen;
        bool operator<(const Pair& b) const
        {
            return std::less<>()(first, b.first) || (first == b.first && std::less<>()(second, b.second));
        }
    };

    void ReadChanges();
    void Read(Rigid& rigid);
    void Read(Solid& solid);
    void Enter(Solid& solid, Rigid* rigid);
    void Exit(Solid& solid);
    void Settle(Solid& solid);    // in the tree, after its pose has changed
    void Enlist(Rigid& rigid);    // anew, since its kind has changed
    void Wake(const btDbvtVolume& near);
    void Forget(btCollisionObject& a, btCollisionObject& b);    // contacts, which would go on holding
    static bool SetByGame(const Rigid& rigid);                  // since it was written last

    static constexpr std::size_t mostWheels = 8;    // of a body
    void RollWheels();
    void Roll(Rigid& rigid, std::span<Tyre* const> wheels);
    bool IsFar(const Rigid& rigid) const;
    void FindGround(Tyre& tyre, bool far) const;
    static bool Extend(const Tyre& tyre, const V3& from, const V3& way, Meeting& to);    // the ground that it was on

    static bool Tied(const Rigid& a, const Rigid& b);
    void PrepareLinks();
    void StrainLinks();

    void MoveWalkers();
    void Surround(const Rigid& rigid);
    void HoldGroups();
    static void ListenToContacts();
    void CollectTouches();

    void createPredictiveContacts(btScalar) override { releasePredictiveContacts(); }    // they would swallow bounces
    void integrateTransforms(btScalar time) override;
    void solveConstraints(btContactSolverInfo& info) override;

    Tree moving, walkers, standing;    // what has a body, whoever walks, and all else
    std::vector<Solid*> solids;        // that have changed
    std::vector<Rigid*> rigids;
    std::vector<Rigid*> bodies;
    std::vector<Link*> links;    // that hold
    std::vector<Ref<Joint>> broken;
    std::vector<Tyre*> tyres;    // those of a body side by side
    std::vector<Follower> followers;
    std::vector<Touch> touches;
    std::vector<Pair> touching;    // sorted
    std::vector<V3> origins;       // of the bodies before a step moves them
    const Rigid* writing = nullptr;
    long step = 0;
};

}
