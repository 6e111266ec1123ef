#include "engine/physics/matter.h"
#include "engine/physics/tyre.h"

/// Wheels stand on rays. Springs, tyres and brakes are too stiff for a whole step: they work in short ones on a copy of
/// the body's speed, and the body gets the sum as one force.
namespace Engine::Physics {

namespace {

constexpr int substeps = 8;
constexpr float dt = Clocks::StepLength / substeps;
constexpr float relax = 0.15f;      // m of rolling until a tyre has built up its force
constexpr float slowest = 2;        // m/s; slower ground counts as this fast when slip is measured
constexpr float steepest = 0.5f;    // of the ground's normal along the wheel's own up; beyond it is a wall
constexpr float hardest = 12;       // m/s² that one spring and damper give the body
constexpr float Far = 40;           // m from all who look
constexpr int Rarely = 3;           // steps in which who is so far rolls on the ground that he last felt
constexpr float pushOut = 0.05f;    // of what a wheel is too deep in the ground, for each short step

float Square(float x) { return x * x; }

float Force(const Grip& grip, float slip)    // for each newton of load
{
    if (slip >= grip.peakSlip)
        return Lerp(grip.peak, grip.end, Smooth(InverseLerp(grip.peakSlip, grip.endSlip, slip))) * grip.stiffness;
    return grip.peak * (1 - Square(Square(1 - slip / grip.peakSlip))) * grip.stiffness;
}

/// The body while the step lasts.
struct Motion {
    V3 velocity, spin;
    V3 push{0, 0, 0}, twist{0, 0, 0};    // N·s and N·m·s of all wheels so far
};

/// A direction in which a wheel pushes the body, and what comes of it.
struct Lever {
    Lever(const btRigidBody& body, const V3& arm, const V3& along)
        : along(along),
          twist(arm.cross(along) * body.getAngularFactor()),
          share(body.getInvMass()),
          turns((body.getInvInertiaTensorWorld() * twist) * body.getAngularFactor()),
          yields(share + turns.cross(arm).dot(along))
    {}

    void Push(Motion& body, float impulse) const
    {
        body.velocity += along * (impulse * share), body.spin += turns * impulse;
        body.push += along * impulse, body.twist += twist * impulse;
    }

    V3 along, twist;
    float share;
    V3 turns;
    float yields;    // m/s at the wheel for each N·s
};

/// The tread sticks to the ground and bends. Its bend is the slip of a rolling wheel and the anchor of a standing one.
struct Tread {
    float& bend;
    const Grip& grip;

    /// N·s, solved for the speed after it: stiff at a standstill, and yet it never overshoots.
    float Pull(float slide, float roll, float load, float yields) const
    {
        const float keeps = 1 + dt * roll / relax, next = (bend + dt * slide) / keeps;
        const float size = std::max(std::fabs(next), 1e-6f), hold = load * Force(grip, size / relax) / size;
        const float calm = load * 2 * std::max(1 - std::max(roll, std::fabs(slide)), 0.f);    // for who stands
        const float pull = dt * (hold * next + calm * slide) / (1 + dt * yields * (dt * hold / keeps + calm));
        return Shorten(pull, Most(load));
    }
    float Most(float load) const { return dt * load * grip.peak * grip.stiffness; }

    /// How fast it slips over the ground. As long as it holds, a part of the slide only bends it.
    float Bend(float slide, float roll)
    {
        const float next = (bend + dt * slide) / (1 + dt * roll / relax);
        bend = Shorten(next, grip.endSlip * relax);
        return bend == next ? bend * roll / relax : slide;
    }
};

const btRigidBody* Below(const Tyre& tyre)    // whoever may move there
{
    return tyre.ground && tyre.ground->rigid ? &tyre.ground->rigid->body : nullptr;
}

float Braked(float spin, float most) { return std::fabs(spin) <= most ? 0 : spin - std::copysign(most, spin); }

/// A wheel that holds up its body, for the length of a step.
class Rolling {
public:
    Rolling(Tyre& tyre, const btRigidBody& body)
        : tyre(tyre),
          wheel(tyre.wheel),
          arm(tyre.point - body.getWorldTransform().getOrigin()),
          up(body, arm, tyre.normal),
          ahead(body, arm, tyre.ahead),
          right(body, arm, tyre.right),
          inertia(std::max(wheel.mass * Square(wheel.radius) / 2, 0.01f))
    {
        if (const btRigidBody* below = Below(tyre))
            moves = below->getVelocityInLocalPoint(tyre.point - below->getWorldTransform().getOrigin());
    }

    void Push(Motion& body)
    {
        if (!tyre.ground) {
            tyre.spin = Braked(tyre.spin + wheel.motor * dt / inertia, wheel.brake * dt / inertia);
            return;
        }
        const V3 slide = Slide(body);
        const float in = -slide.dot(tyre.normal);
        tyre.squeeze += in * dt;
        tyre.load = Hold(wheel.spring * tyre.squeeze + wheel.damper * in, 0, hardest / up.share);
        if (const float deep = tyre.squeeze - wheel.drop; deep > 0)    // its way ends here
            tyre.load = std::max(tyre.load, (in + std::min(deep * pushOut / dt, 1.f)) / (up.yields * dt));
        up.Push(body, tyre.load * dt);

        const float along = slide.dot(tyre.ahead), pull = Drive(along);
        const float used = Square(pull / std::max(lengthwise.Most(tyre.load), 1e-6f));
        const float left = tyre.load * std::sqrt(std::max(1 - used, 0.f));    // for what holds it sideways
        ahead.Push(body, pull);
        right.Push(body, crosswise.Pull(-slide.dot(tyre.right), std::fabs(along), left, right.yields));
    }

    /// By the speed that is left when every wheel has pulled.
    void Bend(const Motion& body)
    {
        if (!tyre.ground) return;
        const V3 slide = Slide(body);
        const float along = slide.dot(tyre.ahead), across = slide.dot(tyre.right), roll = std::fabs(along);
        tyre.slip = lengthwise.Bend(tyre.spin * wheel.radius - along, roll) / std::max(roll, slowest);
        tyre.sideSlip = -crosswise.Bend(-across, roll) / std::max(roll, slowest);
        way += slide * dt;
    }

    /// The body goes the whole step at the speed of its end. Without the difference a standing car would creep.
    void Anchor(const Motion& body)
    {
        if (!tyre.ground) return;
        const V3 slide = Slide(body), missing = slide * Clocks::StepLength - way;
        if (slide.length2() > Square(0.1f)) return;
        tyre.bendAhead -= missing.dot(tyre.ahead), tyre.bendRight -= missing.dot(tyre.right);
    }

private:
    V3 Slide(const Motion& body) const { return body.velocity + body.spin.cross(arm) - moves; }

    /// The brake either holds the wheel still or drags with all it has, and the tyre answers to that.
    float Drive(float along)
    {
        const float roll = std::fabs(along), drag = wheel.brake * dt;
        if (drag > 0) {
            const float pull = lengthwise.Pull(-along, roll, tyre.load, ahead.yields);
            if (std::fabs(tyre.spin * inertia + wheel.motor * dt - pull * wheel.radius) <= drag) {
                tyre.spin = 0;
                return pull;
            }
        }
        const float free = Braked(tyre.spin + wheel.motor * dt / inertia, drag / inertia);
        const float pull = lengthwise.Pull(free * wheel.radius - along, roll, tyre.load,
                                           ahead.yields + Square(wheel.radius) / inertia);
        tyre.spin = free - pull * wheel.radius / inertia;
        return pull;
    }

    Tyre& tyre;
    const Wheel& wheel;
    const V3 arm;
    const Lever up, ahead, right;
    const float inertia;
    V3 moves{0, 0, 0};    // the ground
    V3 way{0, 0, 0};      // on it so far
    Tread lengthwise{tyre.bendAhead, wheel.forward}, crosswise{tyre.bendRight, wheel.sideways};
};

}

void Matter::Join(Tyre& tyre)
{
    tyre.now = {tyre.wheel.drop, tyre.wheel.steer};
    tyre.before = tyre.now;
    tyre.spin = 0;
    tyres.push_back(&tyre);
}

void Matter::Leave(Tyre& tyre)
{
    std::erase(tyres, &tyre);
    tyre.rigid = nullptr, tyre.ground = nullptr;
}

void Matter::RollWheels()
{
    bool moved = false;    // to another body
    for (Tyre* tyre : tyres) {
        const Body* body = tyre->wheel.object.Above<Body>();
        Rigid* rigid = body && body->rigid->matter ? body->rigid.get() : nullptr;
        moved |= std::exchange(tyre->rigid, rigid) != rigid;
    }
    const auto before = [](const Tyre* a, const Tyre* b) { return std::less<>()(a->rigid, b->rigid); };
    if (moved) std::stable_sort(tyres.begin(), tyres.end(), before);
    for (std::size_t first = 0, next; first < tyres.size(); first = next) {
        Rigid* rigid = tyres[first]->rigid;
        for (next = first + 1; next < tyres.size() && tyres[next]->rigid == rigid;) next++;
        if (!rigid) continue;
        if (moved && next - first > mostWheels) Log::Error("A body has at most 8 wheels", &rigid->owner.object);
        Roll(*rigid, std::span(tyres).subspan(first, std::min(next - first, mostWheels)));
    }
}

void Matter::Roll(Rigid& rigid, std::span<Tyre* const> wheels)
{
    btRigidBody& body = rigid.body;
    for (Tyre* tyre : wheels) {
        const btRigidBody* below = Below(*tyre);
        tyre->before = tyre->now;
        if (tyre->wheel.motor != 0 || tyre->wheel.steer != tyre->now.steer || (below && below->isActive()))
            rigid.owner.Wake();
    }
    if (!body.isActive()) return;    // a parked car costs nothing

    const bool far = IsFar(rigid);
    for (Tyre* tyre : wheels) FindGround(*tyre, far);
    if (body.isKinematicObject()) {
        for (Tyre* tyre : wheels) tyre->spin = 0;
        return;
    }
    std::optional<Rolling> rolling[mostWheels];
    for (std::size_t i = 0; i < wheels.size(); i++) rolling[i].emplace(*wheels[i], body);
    const std::span turning(rolling, wheels.size());

    const V3 pull = body.getGravity() + body.getTotalForce() * body.getInvMass(),
             twist = body.getInvInertiaTensorWorld() * body.getTotalTorque();
    Motion motion{body.getLinearVelocity(), body.getAngularVelocity()};
    for (int i = 0; i < substeps; i++) {
        motion.velocity += pull * dt, motion.spin += twist * dt;
        for (auto& wheel : turning) wheel->Push(motion);
        for (auto& wheel : turning) wheel->Bend(motion);
    }
    for (auto& wheel : turning) wheel->Anchor(motion);
    body.applyCentralForce(motion.push / Clocks::StepLength);
    body.applyTorque(motion.twist / Clocks::StepLength);
    for (Tyre* tyre : wheels) {
        float& turned = tyre->now.turned;
        turned += tyre->spin * Clocks::StepLength;
        const float whole = SIMD_2_PI * std::floor(turned / SIMD_2_PI);    // so that it keeps its precision
        turned -= whole, tyre->before.turned -= whole;
    }
}

bool Matter::IsFar(const Rigid& rigid) const
{
    const Vec3 at = Out(rigid.now.getOrigin());
    return !watchers.empty() && std::ranges::all_of(watchers, [&](Vec3 eye) { return Distance(eye, at) > Far; });
}

/// Streets go on as they were for the fifteenth part of a second.
bool Matter::Extend(const Tyre& tyre, const V3& from, const V3& way, Meeting& to)
{
    if (!tyre.ground || tyre.ground->rigid) return false;
    const float along = way.dot(tyre.normal);
    const float time = along < 0 ? (tyre.point - from).dot(tyre.normal) / along : -1;
    if (time < 0 || time > 1) return false;
    to = {time, tyre.normal, from + way * time};
    return true;
}

/// They stand on what their body could touch, but for people: a car would turn over on somebody's chest.
void Matter::FindGround(Tyre& tyre, bool far) const
{
    const Wheel& wheel = tyre.wheel;
    const Rigid& rigid = *tyre.rigid;
    const btTransform hub = rigid.now * In(rigid.owner.object.WorldPlace()).inverseTimes(In(wheel.object.WorldPlace()));
    const V3 up = hub.getBasis().getColumn(1), from = hub.getOrigin() + up * wheel.radius;
    const V3 way = -up * (wheel.radius * 2 + wheel.drop);
    const auto carries = [&](const Solid& solid) {
        if (!solid.shape || solid.rigid == &rigid || solid.form.kind == Shape::Walker || solid.owner.Leaving())
            return false;
        if (solid.rigid && solid.rigid->owner.Group()) return false;    // a limb
        const auto meets = [&](const Solid* own) { return !own->shape || Meet(*own, solid); };
        return rigid.owner.collides && (!solid.rigid || solid.rigid->owner.collides) &&
               std::all_of(rigid.solids.begin(), rigid.solids.end(), meets);
    };
    Meeting nearest;
    const Solid* ground = nullptr;
    if (far && tyre.since++ < Rarely && Extend(tyre, from, way, nearest)) ground = tyre.ground;
    else {
        tyre.since = 0;
        Walk(Passage(from, way, V3(0, 0, 0), nearest.time), [&](const Solid& solid) {
            if (carries(solid) && Pierce(from, way, solid, nearest)) ground = &solid;
            return false;
        });
    }
    tyre.now.steer = wheel.steer;
    if (!ground || nearest.normal.dot(up) < steepest) {
        tyre.ground = nullptr, tyre.now.drop = wheel.drop;
        tyre.load = tyre.slip = tyre.sideSlip = tyre.bendAhead = tyre.bendRight = 0;
        return;
    }
    const float steer = wheel.steer / DegreesPerRadian;
    tyre.ground = ground, tyre.point = nearest.point, tyre.normal = nearest.normal;
    tyre.ahead = (hub.getBasis() * V3(std::cos(steer), 0, -std::sin(steer))).cross(tyre.normal).normalized();
    tyre.right = tyre.normal.cross(tyre.ahead);
    tyre.squeeze = wheel.drop + wheel.radius * 2 - way.length() * nearest.time;
    tyre.now.drop = Hold(wheel.drop - tyre.squeeze, 0, wheel.drop);
}

}
