#pragma once

#include <BulletDynamics/ConstraintSolver/btSequentialImpulseConstraintSolver.h>

namespace Engine::Physics {

/// Heeds what bodies say of themselves: how many passes they need, and how fast they may leave what they overlap.
class Solver final : public btSequentialImpulseConstraintSolver {
    btScalar solveGroup(btCollisionObject** bodies, int count, btPersistentManifold** contacts, int contactCount,
                        btTypedConstraint** joints, int jointCount, const btContactSolverInfo& info,
                        btIDebugDraw* drawer, btDispatcher* dispatcher) override;
    void convertJoints(btTypedConstraint** joints, int count, const btContactSolverInfo& info) override;
    btScalar solveGroupCacheFriendlyFinish(btCollisionObject** bodies, int count,
                                           const btContactSolverInfo& info) override;
    template<class Visit> void EachHold(Visit visit);
};

}
