#include "game/town/city_showroom_reception.h"

#include "engine/data/scene_file.h"
#include "game/base/phone_notices.h"
#include "game/character/third_person_motor.h"
#include "game/town/city_commerce.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Character::Moment;

COMPONENT(CityShowroomReception)

void CityShowroomReception::Started()
{
    town = world.First<CityCommerce>();
    phone = world.First<PhoneNotices>();
    if (greeter) animator = greeter->object.Get<Animation::Figure>();
}

void CityShowroomReception::Frame()
{
    constexpr double BetweenChecks = 0.12;    // seconds
    if (!animator || !greeter || Clock().Unscaled() < nextCheck) return;
    nextCheck = Clock().Unscaled() + BetweenChecks;
    if (Object* now = Visitor(); now != visitor.Get()) Receive(now);

    Object* target = animator->Now().state == Standing && !animator->Fading() ? lookTarget.Get() : nullptr;
    if (target != gazeTarget.Get()) {
        gazeTarget = target;
        greeter->SetVisitor(target);
    }
    if (target && !welcomed) Welcome();
}

Object* CityShowroomReception::Visitor() const
{
    const bool comes = town && town->player && phone && phone->Ready() && !Moment::Of(world).Is(Busy::Driving);
    if (!comes || !greetingArea.Contains(object.PointToLocal(town->player->object.Position()))) return nullptr;
    return &town->player->object;
}

void CityShowroomReception::Receive(Object* next)
{
    visitor = next;
    lookTarget = next ? &ShopkeeperGreeting::FaceOf(*next) : nullptr;
    animator->SetNumber(VisitorPresent, next ? 1 : 0);
    welcomed = false;
    greetingsOnArrival = greeter->GreetingCount();
}

void CityShowroomReception::Welcome()
{
    if (greeter->VisitorNearby() && greeter->GreetingCount() == greetingsOnArrival) greeter->Greet();
    if (greeter->GreetingCount() == greetingsOnArrival) return;
    welcomed = true;
    const bool reads = !Moment::Of(world).Is(Busy::Shop | Character::AnyDevice);
    if (reads && !welcome.empty()) phone->Notify(welcome);
}

void CityShowroomReception::Disabled()
{
    if (animator) animator->SetNumber(VisitorPresent, 0);
    if (greeter) greeter->SetVisitor(nullptr);
    visitor = lookTarget = gazeTarget = {};
}

}
