#include "game/devices/creator/vlog_content_sampler.h"

#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Devices {

using namespace Engine;
using Family::FamilyNpc;

namespace {

constexpr float Every = 0.5f;                         // seconds
constexpr float Jump = 8;                             // metres between two samples: driven, not walked
constexpr float Steady = 30, HalfTurn = 150;          // degrees that cost nothing; and more, which cost all
constexpr float PlaceSize = 8, DirectionSize = 60;    // metres, degrees
constexpr float Near = 12, Chest = 1.2f;              // metres from the player; above the ground
constexpr std::uint32_t ButScreens = ~(1u << 5);
constexpr float ForPlace = 0.16f, ForDirection = 0.07f, ForMember = 0.18f, ForCompany = 0.6f;
constexpr float Company = 0.2f, Trip = 12;    // share of the samples; metres

float TurnBetween(Vec3 a, Vec3 b) { return std::acos(Hold(Dot(Normal(a), Normal(b)), -1, 1)) * DegreesPerRadian; }

}

VlogContentSampler::VlogContentSampler(const Object& player, const Render::Camera& lens)
    : stood(player.Position()), looked(lens.object.Rotation() * Forward)
{
    for (FamilyNpc* member : player.world.All<FamilyNpc>()) family.emplace_back(member);
}

void VlogContentSampler::Sample(const Object& player, const Render::Camera& lens, float seconds)
{
    if (seconds < next) return;
    next = seconds + Every;
    samples++;

    const Vec3 stands = player.Position(), looks = lens.object.Rotation() * Forward;
    const float step = Distance(stands, std::exchange(stood, stands));
    if (step < Jump) travel += step;
    shake += std::max(TurnBetween(looks, std::exchange(looked, looks)) - Steady, 0.f) / HalfTurn;
    places.emplace(int(std::floor(stands.x / PlaceSize)), int(std::floor(stands.z / PlaceSize)));
    const float yaw = Heading(looks);
    directions.insert(int((yaw < 0 ? yaw + 360 : yaw) / DirectionSize));

    bool anybody = false;
    for (const Ref<FamilyNpc>& member : family) {
        if (!member || member->IsPrivate() || Distance(member->object.Position(), stands) > Near) continue;
        if (Shows(lens, *member)) anybody = true, seen.insert(member.Get());
    }
    withPeople += anybody;
}

bool VlogContentSampler::Shows(const Render::Camera& lens, const FamilyNpc& member)
{
    const Vec3 chest = member.object.Position() + Up * Chest, eye = lens.object.Position();
    const Vec3 at = lens.ToView(chest);
    if (at.z <= 0 || std::min(at.x, at.y) < 0 || std::max(at.x, at.y) > 1) return false;
    const auto hit = Physics::Space::Of(member.world).Ray(eye, Normal(chest - eye), Distance(chest, eye), {ButScreens});
    return !hit || hit.collider->object.IsUnder(member.object);
}

VlogContentProfile VlogContentSampler::Finish() const
{
    const float all = float(std::max(samples, 1));
    const auto more = [](const auto& found) { return float(found.size()) - 1; };
    VlogContentProfile shown;
    shown.travel = travel;
    shown.variety = Hold(more(places) * ForPlace + more(directions) * ForDirection, 0, 1);
    shown.people = Hold(float(seen.size()) * ForMember + float(withPeople) / all * ForCompany, 0, 1);
    shown.stability = 1 - Hold(shake / all, 0, 1);
    if (float(withPeople) > Company * float(samples)) shown.topic = "Family moments";
    else if (travel > Trip) shown.topic = "City exploration";
    return shown;
}

}
