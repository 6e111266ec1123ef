#include "engine/physics/solver.h"

#include "engine/physics/link.h"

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
    btContactSolverInfo own = info;
    if (jointCount) own.m_leastSquaresResidualThreshold = 1e-5f;    // (m/s)²: in the air joints need few passes
    for (int i = 0; i < count; i++)
        if (const Body* body = OwnerOf(bodies[i])) own.m_numIterations = std::max(own.m_numIterations, body->passes);
    return btSequentialImpulseConstraintSolver::solveGroup(bodies, count, contacts, contactCount, joints, jointCount,
                                                           own, drawer, dispatcher);
}

/// Visits the rows that hold two bodies together, three for each joint.
template<class Visit> void Solver::EachHold(Visit visit)
{
    const void* joint = nullptr;
    int axis = 0;
    for (int i = 0; i < m_tmpSolverNonContactConstraintPool.size(); i++) {
        btSolverConstraint& row = m_tmpSolverNonContactConstraintPool[i];
        if (std::exchange(joint, row.m_originalContactPoint) != row.m_originalContactPoint) axis = 0;
        if (row.m_contactNormal1.isZero()) continue;    // of an angle
        Link& link =
            *static_cast<Link*>(static_cast<btTypedConstraint*>(row.m_originalContactPoint)->getUserConstraintPtr());
        if (axis < 3) visit(row, link.held[axis++]);
    }
}

/// Joints begin with what held them in the last step: with a guess that good they need far fewer passes.
void Solver::convertJoints(btTypedConstraint** joints, int count, const btContactSolverInfo& info)
{
    btSequentialImpulseConstraintSolver::convertJoints(joints, count, info);
    EachHold([this](btSolverConstraint& row, float held) {
        const float guess = held * 0.9f;
        btSolverBody &a = m_tmpSolverBodyPool[row.m_solverBodyIdA], &b = m_tmpSolverBodyPool[row.m_solverBodyIdB];
        row.m_appliedImpulse = guess;
        a.internalApplyImpulse(row.m_contactNormal1 * a.internalGetInvMass(), row.m_angularComponentA, guess);
        b.internalApplyImpulse(row.m_contactNormal2 * b.internalGetInvMass(), row.m_angularComponentB, guess);
    });
}

btScalar Solver::solveGroupCacheFriendlyFinish(btCollisionObject** bodies, int count, const btContactSolverInfo& info)
{
    EachHold([](const btSolverConstraint& row, float& held) { held = row.m_appliedImpulse; });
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
