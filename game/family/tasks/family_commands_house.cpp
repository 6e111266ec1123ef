#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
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
constexpr float FirstStep = 0.4f, Step = 0.3f, Beyond = 0.8f, Reach = 0.5f;
constexpr float Storey = 3.2f;    // metres below which no floor belongs to a fitting

/// The nearest of its kind. Fittings move their parts; they themselves may stand anywhere.
template<class T> T* Nearest(const FamilyNpc& member, Vec3 (*place)(const T&))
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

/// On the floor below the fitting, on the side from which the member comes.
Vec3 FamilyCommands::FloorPoint(FamilyNpc& member, Vec3 fitting, float radius) const
{
    const auto& map = Navigation::Map::Of(world);
    const Vec3 way = Normal(Flat(member.object.Position() - fitting));
    for (float down = 0; down <= Storey; down += Reach)
        for (float off = FirstStep; off <= radius + Beyond; off += Step)
            for (const float turn : {0.f, 60.f, -60.f, 120.f, -120.f, 180.f}) {
                const Vec3 spot = fitting - Up * down + Turn(turn, Up) * way * off;
                const auto floor = map.Nearest(spot, Reach, Navigation::AllAreas);
                if (floor && member.legs.Reachable(*floor, true)) return *floor;
            }
    return {fitting.x, member.object.Position().y, fitting.z};
}

FamilyActionTasks::Task FamilyCommands::DeviceTask(FamilyNpc& member, const Wish& wish) const
{
    const auto names = [](const std::string& text, std::initializer_list<std::string_view> words) {
        return std::ranges::any_of(words, [&](std::string_view word) { return text.find(word) != text.npos; });
    };
    const auto says = [&](std::initializer_list<std::string_view> words) { return names(wish.norm, words); };
    const bool off = wish.action == "switch_off" || wish.action == "close";
    const auto device = [&](Vec3 fitting, float radius, Vec3 look, std::function<void()> press) {
        return FamilyActionTasks::Device(member, FloorPoint(member, fitting, radius), look, std::move(press));
    };

    if (says({"पर्द", "कर्टन", "कर्टेन", "parde", "parda", "curtain"}) || names(wish.item, {"parde"})) {
        auto* curtains = Nearest<House::HouseCurtainMotor>(member, PlaceOf);
        if (!curtains) return nullptr;
        const bool close = off || says({"बंद", "खींच", "लगा", "band"});
        return device(PlaceOf(*curtains), 1.1f, PlaceOf(*curtains) - Up * 0.6f, [curtains = Ref(*curtains), close] {
            if (curtains) curtains->targetOpen = !close;
        });
    }
    if (says({"पंखा", "पंखे", "fan", "pankha"})) {
        auto* fan = Nearest<House::HouseCeilingFan>(member, PlaceOf);
        if (!fan) return nullptr;
        const Vec3 there = PlaceOf(*fan), here = member.object.Position();
        if (!FamilyHouse::SameFloor(there - Up * BelowFan, here) && Distance(there, here) > SeesFan) return nullptr;
        const bool on = !off && !says({"बंद", "band"});
        return device(there, 1.2f, there, [fan = Ref(*fan), on] {
            if (fan) fan->SetRunning(on);
        });
    }
    if (says({"सनरूफ", "छत खोल", "छत बंद", "sunroof"})) {
        auto* roof = Nearest<House::StudioSunroofControl>(member, PlaceOf);
        if (!roof) return nullptr;
        const bool open = !off && !says({"बंद", "band"});
        return device(PlaceOf(*roof), 1.5f, PlaceOf(*roof), [roof = Ref(*roof), open] {
            if (roof) roof->SetOpen(open);
        });
    }
    const bool moves = says({"नीचे", "ऊपर", "neeche", "upar"});
    if ((says({"टीवी", " tv "}) || names(wish.item, {"TV"})) && (wish.action == "tv" || moves)) {
        auto* lift = Nearest<House::HouseTvLift>(member, PlaceOf);
        if (!lift) return nullptr;
        const bool down = off || says({"नीचे", "बंद", "अंदर", "neeche", "band"});
        const bool raise = !down || says({"ऊपर", "upar", "बाहर"});
        return device(PlaceOf(*lift), 0.8f, PlaceOf(*lift) + Up, [lift = Ref(*lift), raise] {
            if (lift) lift->targetRaised = raise;
        });
    }
    return nullptr;
}

}
