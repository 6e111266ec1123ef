#pragma once

#include <BulletCollision/CollisionDispatch/btCollisionCreateFunc.h>
#include <BulletCollision/CollisionDispatch/btCollisionDispatcher.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpaPenetrationDepthSolver.h>

namespace Engine::Physics {

/// Round things would sink into a road: the library can't tell how deep they are in a box that is so much longer. So it
/// only gets the part of a box that is near them.
class LongBoxes final : public btCollisionAlgorithmCreateFunc {
public:
    explicit LongBoxes(btCollisionDispatcher& dispatcher);
    btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                   const btCollisionObjectWrapper* a,
                                                   const btCollisionObjectWrapper* b) override;

private:
    btGjkEpaPenetrationDepthSolver depth;
};

}
