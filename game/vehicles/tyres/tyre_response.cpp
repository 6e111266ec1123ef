#include "game/vehicles/tyres/tyre_response.h"

namespace KelboGame::Vehicles {

using Engine::Hold01;

TyreResponse TyreResponse::Evaluate(TyreSurfaceKind surface, const TyreMotion& motion)
{
    const bool paved = surface == TyreSurfaceKind::Paved;
    if (surface == TyreSurfaceKind::Unknown) return {};
    if (motion.spotTurn) return paved ? TyreResponse{0, 0.48f} : TyreResponse{0.32f, 0.3f};

    const float sideways = Hold01((std::fabs(motion.sidewaysSlip) - 0.32f) / 0.73f);
    const float ahead = Hold01((std::fabs(motion.forwardSlip) - 0.55f) / 0.45f), slip = std::max(sideways, ahead);
    const float heavy = Engine::Hold(std::sqrt(std::max(motion.massKg, 100.f) / 1500), 0.85f, 1.15f);
    const float speed = std::fabs(motion.speed), spin = std::fabs(motion.wheelSpeed) - speed;
    if (paved) {
        const float fast = Engine::InverseLerp(30 / 3.6f, 108 / 3.6f, speed);
        const float mark = Hold01(heavy * slip * fast);
        return {0, motion.burnout ? std::max(mark, ahead * Hold01((spin - 4) / 14)) : mark};
    }
    const float rolling = std::pow(Hold01((speed - 0.6f) / 27.4f), 0.65f), fast = Hold01((speed - 2) / 13);
    const float spinning = motion.burnout ? 0.5f * Hold01((spin - 4) / 16) : 0;
    return {Hold01(heavy * (0.96f * rolling + 0.22f * slip * fast + spinning)), 0};
}

}
