#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/space.h"
#include "game/family/actions/family_house.h"
#include "game/family/house/house_ceiling_fan.h"
#include "game/family/house/house_curtain_motor.h"
#include "game/family/house/house_tv_lift.h"
#include "game/family/house/studio_sunroof_control.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_commands.h"

/// What hangs, slides and turns in the house, for whoever is asked to see to it.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float SeesFan = 12, BelowFan = 2.6f;    // metres
constexpr float Eyes = 1.45f, AroundFitting = 0.5f, SeesWell = 6;
constexpr float Around[] = {2.2f, 2.8f, 3.4f, 1.6f, 1}, Reach = 0.5f;    // the best ones first
constexpr float Storey = 3.6f;    // metres below which no floor belongs to a fitting

/// The nearest of its kind. Fittings move their parts; they themselves may stand anywhere.
template<class T> T* NearestTo(const FamilyNpc& member, Vec3 (*place)(const T&))
{
    T* nearest = nullptr;
    float least = INFINITY;
    for (T* one : member.world.All<T>())
        if (const float far = Distance(place(*one), member.object.Position()); far < least) nearest = one, least = far;
    return nearest;
}

Vec3 PlaceOf(const House::HouseCurtainMotor& curtains)
{
    const Vec3 panel = curtains.leftPanel ? curtains.leftPanel->Position() : curtains.object.Position();
    return {(curtains.leftEdge + curtains.rightEdge) / 2, panel.y, panel.z};
}
Vec3 PlaceOf(const House::HouseCeilingFan& fan) { return (fan.rotor ? *fan.rotor : fan.object).Position(); }
Vec3 PlaceOf(const House::StudioSunroofControl& roof)
{
    return (roof.leftShade ? *roof.leftShade : roof.object).Position();
}
Vec3 PlaceOf(const House::HouseTvLift& lift)
{
    return (lift.controlPoint ? *lift.controlPoint : lift.television ? *lift.television : lift.object).Position();
}

}

/// A remote works only in sight of the fitting: from where the member is, else from the floor around it.
Vec3 FamilyCommands::InSightOf(Vec3 fitting, FamilyNpc& member) const
{
    const auto& map = Navigation::Map::Of(world);
    const auto& queue = FamilyTaskQueue::Of(member);
    const auto sees = [&](Vec3 floor) {
        if (!queue.SpotFree(floor)) return false;
        const Vec3 eyes = floor + Up * Eyes, way = fitting - eyes;
        const auto hides = [](const Physics::Collider& c) { return c.Form() != Physics::Shape::Walker; };
        return !Physics::Space::Of(world).Ray(eyes, Normal(way), Length(way) - AroundFitting,
                                              {Physics::WorldLayers, false, hides});
    };
    const Vec3 here = member.object.Position(), way = Normal(Flat(here - fitting));
    if (const auto floor = map.Nearest(here, Reach, Navigation::Ways);
        floor && Distance(here, fitting) < SeesWell && GroundDistance(here, fitting) > Around[3] && sees(*floor))
        return *floor;
    for (const float off : Around)
        for (const float turn : {0.f, 40.f, -40.f, 80.f, -80.f, 120.f, -120.f, 180.f})
            for (float down = 0; down <= Storey; down += Reach) {
                const auto floor =
                    map.Nearest(fitting - Up * down + Turn(turn, Up) * way * off, Reach, Navigation::Ways);
                if (floor && sees(*floor) && member.legs.Reachable(*floor, true)) return *floor;
            }
    return here;
}

FamilyActionTasks::Task FamilyCommands::DeviceTask(FamilyNpc& member, const Wish& wish) const
{
    const auto names = [](const std::string& text, std::initializer_list<std::string_view> words) {
        return std::ranges::any_of(words, [&](std::string_view word) { return text.find(word) != text.npos; });
    };
    const auto says = [&](std::initializer_list<std::string_view> words) { return names(wish.norm, words); };
    const bool off = wish.action == "switch_off" || wish.action == "close";
    const auto device = [&](Vec3 fitting, std::function<void()> press) {
        const auto stand = [fitting](FamilyNpc& m) { return FamilyCommands::Of(*m.life).InSightOf(fitting, m); };
        return FamilyActionTasks::Device(member, FamilyActionTasks::WhileFree(stand), fitting, std::move(press));
    };

    if (says({"पर्द", "कर्टन", "कर्टेन", "parde", "parda", "curtain"}) || names(wish.item, {"parde"})) {
        auto* curtains = NearestTo<House::HouseCurtainMotor>(member, PlaceOf);
        if (!curtains) return nullptr;
        const bool close = off || says({"बंद", "खींच", "लगा", "band"});
        return device(PlaceOf(*curtains) - Up * 1.4f, [curtains = Ref(*curtains), close] {
            if (curtains) curtains->targetOpen = !close;
        });
    }
    if (says({"पंखा", "पंखे", "fan", "pankha"})) {
        auto* fan = NearestTo<House::HouseCeilingFan>(member, PlaceOf);
        if (!fan || wish.action == "adjust") return nullptr;    // none turns slower
        const Vec3 there = PlaceOf(*fan), here = member.object.Position();
        if (!FamilyHouse::SameFloor(there - Up * BelowFan, here) && Distance(there, here) > SeesFan) return nullptr;
        const bool on = !off && !says({"बंद", "band"});
        return device(there, [fan = Ref(*fan), on] {
            if (fan) fan->SetRunning(on);
        });
    }
    if (says({"सनरूफ", "छत खोल", "छत बंद", "sunroof"})) {
        auto* roof = NearestTo<House::StudioSunroofControl>(member, PlaceOf);
        if (!roof) return nullptr;
        const bool open = !off && !says({"बंद", "band"});
        return device(PlaceOf(*roof), [roof = Ref(*roof), open] {
            if (roof) roof->SetOpen(open);
        });
    }
    const bool moves = says({"नीचे", "ऊपर", "neeche", "upar"});
    if ((says({"टीवी", " tv "}) || names(wish.item, {"TV"})) && (wish.action == "tv" || moves)) {
        auto* lift = NearestTo<House::HouseTvLift>(member, PlaceOf);
        if (!lift) return nullptr;
        const bool down = off || says({"नीचे", "बंद", "अंदर", "neeche", "band"});
        const bool raise = !down || says({"ऊपर", "upar", "बाहर"});
        return device(PlaceOf(*lift), [lift = Ref(*lift), raise] {
            if (lift) lift->targetRaised = raise;
        });
    }
    return nullptr;
}

}
