#include "game/shell/streaming/house_sun_shadow_budget.h"

#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "game/base/day_light.h"

namespace KelboGame::Streaming {

using namespace Engine;
using Render::Model;

COMPONENT(HouseShadowGeometry)
COMPONENT(HouseSunShadowBudget)

namespace {

constexpr double BlockerPause = 0.25;    // seconds
constexpr float DarkSun = 0.01f;
constexpr float LeastFacing = 0.02f;    // of a surface towards the sun
constexpr float SameSun = 1e-5f;

bool Casts(const Ref<Model>& model) { return model && model->Live() && !model->hidden && model->castsShadow; }

}

void HouseSunShadowBudget::Enabled()
{
    world.scenes.Opened.Add<&HouseSunShadowBudget::Changed>(*this);
    world.scenes.Closed.Add<&HouseSunShadowBudget::Changed>(*this);
}

bool HouseSunShadowBudget::Shines() const
{
    if (!sun || !sun->Live()) return false;
    const Vec3 light = sun->Now().sunLight;
    const DayLight* cycle = DayLight::Instance.Get();
    return std::max({light.x, light.y, light.z}) > DarkSun && !(cycle && cycle->Transitioning());
}

void HouseSunShadowBudget::LateFrame()
{
    if (!Shines()) {
        if (std::exchange(shadowing, false)) Restore(), dirty = true;
        return;
    }
    shadowing = true;
    if (Clock().Unscaled() >= nextBlockerCheck) {
        nextBlockerCheck = Clock().Unscaled() + BlockerPause;
        dirty |= std::ranges::any_of(blockers, [](const Blocker& b) {
            return Casts(b.renderer) != b.casting || (b.renderer && b.renderer->object.ToWorld() != b.matrix);
        });
    }
    const Vec3 toSun = sun->Now().toSun;
    if ((dirty || Distance(toSun, evaluatedSun) > SameSun) && CastersAreRead()) Rebuild(toSun);
    if (cursor == targets.size()) return;
    const Marker timing("Kelbo.HouseSunShadowBudget");
    for (int i = 0; i < renderersPerFrame && cursor < targets.size(); i++) Evaluate(targets[cursor++]);
    if (cursor == targets.size()) lastPass = (Clock().Real() - passStarted) * 1000;
}

/// How large they are stands in their files, and no frame waits for those.
bool HouseSunShadowBudget::CastersAreRead() const
{
    bool all = true;
    for (const HouseShadowGeometry* geometry : world.All<HouseShadowGeometry>())
        for (const Ref<Model>& caster : geometry->casters) all &= !caster || caster->IsRead();
    return all;
}

void HouseSunShadowBudget::Evaluate(Target& target) const
{
    if (!Casts(target.renderer) || target.renderer->object.ToWorld() != target.matrix) return;
    target.owned = std::ranges::any_of(surfaces, [&](const Prism& prism) { return Covers(prism, target.bounds); });
    if (target.owned) target.renderer->castsShadow = false;
}

bool HouseSunShadowBudget::Covers(const Prism& prism, const Box& box) const
{
    return Casts(prism.renderer) && std::ranges::all_of(prism.planes, [&](const Plane& plane) {
               const Vec3 n = plane.normal;
               const float reach =
                   std::fabs(n.x) * box.half.x + std::fabs(n.y) * box.half.y + std::fabs(n.z) * box.half.z;
               return Dot(n, box.centre) + reach <= plane.offset - safetyMargin;
           });
}

void HouseSunShadowBudget::Rebuild(Vec3 toSun)
{
    Restore();
    targets.clear(), surfaces.clear(), blockers.clear();
    const std::vector<HouseShadowGeometry*> all = world.All<HouseShadowGeometry>();
    for (const HouseShadowGeometry* geometry : all)
        for (const HouseShadowGeometry::Surface& s : geometry->surfaces) {
            if (!s.renderer) continue;
            if (std::ranges::find(blockers, s.renderer, &Blocker::renderer) == blockers.end())
                blockers.push_back({s.renderer, s.renderer->object.ToWorld(), Casts(s.renderer)});
            const Vec3 normal = Normal(Cross(s.b - s.a, s.c - s.a));
            if (!Casts(s.renderer) || Dot(normal, toSun) <= LeastFacing) continue;
            std::vector<Vec3> corners{s.a, s.b, s.c};
            if (s.quad) corners.push_back(s.d);
            Vec3 centre;
            for (const Vec3 corner : corners) centre += corner / float(corners.size());
            Prism prism{s.renderer, {{normal, Dot(normal, s.a)}}};
            for (std::size_t i = 0; i < corners.size(); i++) {    // the shadow's sides run along the light
                const Vec3 start = corners[i], end = corners[(i + 1) % corners.size()];
                const Vec3 side = Normal(Cross(end - start, toSun));
                const float offset = Dot(side, start), sign = offset < Dot(side, centre) ? -1 : 1;
                prism.planes.push_back({side * sign, offset * sign});
            }
            surfaces.push_back(std::move(prism));
        }
    for (const HouseShadowGeometry* geometry : all)
        for (const Ref<Model>& caster : geometry->casters)
            if (Casts(caster) && std::ranges::find(blockers, caster, &Blocker::renderer) == blockers.end())
                targets.push_back({caster, caster->Bounds(), caster->object.ToWorld()});
    evaluatedSun = toSun;
    cursor = 0;
    passStarted = Clock().Real();
    dirty = false;
}

int HouseSunShadowBudget::SuppressedCount() const { return int(std::ranges::count(targets, true, &Target::owned)); }

void HouseSunShadowBudget::Restore()
{
    for (Target& target : targets)
        if (std::exchange(target.owned, false) && target.renderer) target.renderer->castsShadow = true;
}

void HouseSunShadowBudget::Disabled()
{
    world.scenes.Opened.Remove<&HouseSunShadowBudget::Changed>(*this);
    world.scenes.Closed.Remove<&HouseSunShadowBudget::Changed>(*this);
    Restore();
    targets.clear(), surfaces.clear(), blockers.clear();
    dirty = true;
}

}
