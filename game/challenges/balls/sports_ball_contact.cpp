#include "game/challenges/balls/sports_ball_contact.h"

#include "engine/data/scene_file.h"
#include "game/challenges/balls/sports_net_surface.h"

namespace KelboGame::Challenges {

using namespace Engine;

COMPONENT(SportsBallContact)

void SportsBallContact::Touched(const Physics::Contact& contact)
{
    if (feedback && !contact.points.empty()) {
        const Vec3 point = contact.points[0].point;
        const float speed = Length(contact.velocity);
        if (contact.other.object.Get<SportsNetSurface>()) feedback->NetContact(point, speed);
        else feedback->Bounce(point, speed);
    }
    if (met) met(contact.other);
}

}
