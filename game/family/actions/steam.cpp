#include "game/family/actions/steam.h"

#include "engine/particles/emitter.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

void LetSteam(Object& hot, float high, float wide, float seconds)
{
    Object& part = hot.world.Create(SteamPart, &hot);
    part.SetLocalPosition(Up * high);
    auto& steam = part.Add<Particles::Emitter>();
    steam.film = Load<Render::Film>("particles/smoke");
    steam.loops = false;
    steam.duration = seconds;
    steam.most = 24;
    steam.rate = 7;
    steam.life = {1.1f, 1.9f};
    steam.speed = {0.07f, 0.13f};
    steam.form = Particles::Emitter::Cone;
    steam.formTurn = {-90, 0, 0};
    steam.angle = 10;
    steam.radius = wide / 2;
    steam.size = {wide * 0.8f, wide * 1.3f};
    steam.turn = {0, 0, Particles::Amount(0, 360)};
    steam.growth.keys = {{0, 0.6f}, {1, 2}};
    steam.fade.keys = {{0, 0}, {0.2f, 1}, {1, 0}};
    steam.colour = {0.94f, 0.95f, 0.96f, 0.16f};
    steam.noise = 0.03f;
    steam.Play();
}

}
