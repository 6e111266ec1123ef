#include "game/character/fingers.h"

namespace KelboGame::Character {

void Fingers::Bend(Engine::Animation::Side side, int finger, int joint, Engine::Quat turn, float share) const
{
    const Engine::Animation::Role role = Engine::Animation::Finger(side, finger, joint);
    const Engine::Object* bone = figure.Bone(role);
    if (!bone) return;
    const Engine::Quat bent = rig->bones[std::size_t((*rig)[role])].rest.rotation * turn;
    figure.goals.SetBone(role, share < 1 ? Slerp(bone->LocalRotation(), bent, share) : bent);
}

}
