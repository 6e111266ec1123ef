#include "game/vehicles/services/vehicle_recovery_plan.h"

namespace KelboGame::Vehicles {

using namespace Engine;

/// Up, aside if need be, round its own middle, over to the landing, and down.
Place VehicleRecoveryPlan::LiftPose(float seconds) const
{
    constexpr float Straps = 2.4f, Rises = 2.6f, Turns = 2.4f, Carries = 3.2f, Sinks = 2.4f;    // seconds
    const float aside = LiftClearanceDuration(), t = seconds - Straps - Rises;
    const Vec3 top{liftOrigin.x, liftHeight, liftOrigin.z};
    if (t < 0) return {Lerp(liftOrigin, top, Smooth((seconds - Straps) / Rises)), liftRotation};
    if (t < aside) return {top + liftClearanceOffset * Smooth(t / aside), liftRotation};

    const auto turned = [&](Quat rotation) {
        return top + liftClearanceOffset + liftRotation * liftCenter - rotation * liftCenter;
    };
    const float turns = t - aside, carries = turns - Turns, sinks = carries - Carries;
    if (carries < 0) {
        const Quat rotation = Slerp(liftRotation, vehicleRotation, Smooth(turns / Turns));
        return {turned(rotation), rotation};
    }
    const Vec3 from = turned(vehicleRotation), over{alignedPosition.x, from.y, alignedPosition.z};
    if (sinks < 0) return {Lerp(from, over, Smooth(carries / Carries)), vehicleRotation};
    return {Lerp(over, alignedPosition, Smooth(sinks / Sinks)), vehicleRotation};
}

Place VehicleRecoveryPlan::AlignmentPose(float progress) const
{
    if (craneLift) return LiftPose(alignmentDuration * progress);
    if (alignment.size() < 2) return {alignedPosition, vehicleRotation};
    const float way = Hold01(progress) * alignment.back().metres;
    std::size_t next = 1;
    while (next + 1 < alignment.size() && way > alignment[next].metres) next++;
    const Sample &a = alignment[next - 1], &b = alignment[next];
    const float share = b.metres > a.metres ? Hold01((way - a.metres) / (b.metres - a.metres)) : 0;
    return {Lerp(a.place.position, b.place.position, share), Slerp(a.place.rotation, b.place.rotation, share)};
}

}
