#include "engine/physics/long_boxes.h"

#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btConvexConvexAlgorithm.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <initializer_list>

namespace Engine::Physics {

namespace {

class RoundOnBox final : public btConvexConvexAlgorithm {
public:
    using btConvexConvexAlgorithm::btConvexConvexAlgorithm;

    void processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
                          const btDispatcherInfo& info, btManifoldResult* result) override
    {
        const bool first = a->getCollisionShape()->getShapeType() == BOX_SHAPE_PROXYTYPE;
        const btCollisionObjectWrapper &box = first ? *a : *b, &other = first ? *b : *a;
        btTransform pose = box.getWorldTransform();
        btBoxShape part = Near(static_cast<const btBoxShape&>(*box.getCollisionShape()), other, pose);
        const btCollisionObjectWrapper near(box.m_parent, &part, box.getCollisionObject(), pose, box.m_partId,
                                            box.m_index);
        btConvexConvexAlgorithm::processCollision(first ? &near : a, first ? b : &near, info, result);
    }

private:
    /// New sides lie so far out that the old ones stay nearer.
    static btBoxShape Near(const btBoxShape& box, const btCollisionObjectWrapper& other, btTransform& pose)
    {
        constexpr float reach = 2;    // m
        const btVector3 half = box.getHalfExtentsWithMargin();
        btVector3 low, high;
        other.getCollisionShape()->getAabb(pose.inverseTimes(other.getWorldTransform()), low, high);
        for (int i = 0; i < 3; i++) {
            low[i] = btClamped(low[i] - reach, -half[i], half[i] - btMin(half[i], reach));
            high[i] = btClamped(high[i] + reach, -half[i] + btMin(half[i], reach), half[i]);
        }
        pose.setOrigin(pose * ((low + high) / 2));
        return btBoxShape((high - low) / 2);
    }
};

}

LongBoxes::LongBoxes(btCollisionDispatcher& dispatcher)
{
    for (const int round : {SPHERE_SHAPE_PROXYTYPE, CAPSULE_SHAPE_PROXYTYPE, CONVEX_HULL_SHAPE_PROXYTYPE}) {
        dispatcher.registerCollisionCreateFunc(round, BOX_SHAPE_PROXYTYPE, this);
        dispatcher.registerCollisionCreateFunc(BOX_SHAPE_PROXYTYPE, round, this);
    }
}

btCollisionAlgorithm* LongBoxes::CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
                                                          const btCollisionObjectWrapper* a,
                                                          const btCollisionObjectWrapper* b)
{
    void* memory = info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(RoundOnBox));
    return new (memory) RoundOnBox(info.m_manifold, info, a, b, &depth, 0, 0);
}

}
