#include "engine/physics/solver.h"

#include "engine/physics/rigid.h"

namespace Engine::Physics {

namespace {

const Body* OwnerOf(const btCollisionObject* object)
{
    const void* rigid = object ? object->getUserPointer() : nullptr;
    return rigid ? &static_cast<const Rigid*>(rigid)->owner : nullptr;
}

}

btScalar Solver::solveGroup(btCollisionObject** bodies, int count, btPersistentManifold** contacts, int contactCount,
                            btTypedConstraint** joints, int jointCount, const btContactSolverInfo& info,
                            btIDebugDraw* drawer, btDispatcher* dispatcher)
{
    constexpr int jointed = 24;    // with fewer a hard fall bends knees too far, and nobody comes to rest
    btContactSolverInfo own = info;
    if (jointCount) own.m_numIterations = jointed;
    for (int i = 0; i < count; i++)
        if (const Body* body = OwnerOf(bodies[i])) own.m_numIterations = std::max(own.m_numIterations, body->passes);
    return btSequentialImpulseConstraintSolver::solveGroup(bodies, count, contacts, contactCount, joints, jointCount,
                                                           own, drawer, dispatcher);
}

btScalar Solver::solveGroupCacheFriendlyFinish(btCollisionObject** bodies, int count, const btContactSolverInfo& info)
{
    for (int i = 0; i < m_tmpSolverBodyPool.size(); i++) {
        btSolverBody& moved = m_tmpSolverBodyPool[i];
        const Body* body = OwnerOf(moved.m_originalBody);
        const float speed = moved.m_pushVelocity.length();
        if (!body) continue;
        if (speed > 0.03f) moved.m_originalBody->setDeactivationTime(0);    // it would fall asleep on its way out
        if (speed <= body->fastestEscape) continue;
        moved.m_pushVelocity *= body->fastestEscape / speed, moved.m_turnVelocity *= body->fastestEscape / speed;
    }
    return btSequentialImpulseConstraintSolver::solveGroupCacheFriendlyFinish(bodies, count, info);
}

}
