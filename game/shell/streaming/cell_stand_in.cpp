#include "game/shell/streaming/cell_stand_in.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/model_file.h"
#include "engine/render/picture.h"

using Engine::Render::Model;

namespace KelboGame::Streaming {

COMPONENT(CellStandIn)

namespace {

constexpr float Slack = 10;    // metres, so that nobody who stands at the border sees them change in turns

}

void CellStandIn::Find()
{
    const Engine::Scene* scene = world.scenes.At(cell);
    if (const Engine::Object* town = scene ? scene->Find("Town") : nullptr) real = town->Get<Model>(), read = false;
}

void CellStandIn::LateFrame()
{
    Model* own = object.Get<Model>();
    const std::vector<Engine::Vec3> eyes = Engine::Render::Camera::Eyes(world);
    if (!own || eyes.empty()) return;
    if (!real) Find();
    if (real && !read) read = real->IsRead();
    if (!real || !read) {    // a frame that measured it now would wait for its file
        own->hidden = false;
        return;
    }
    const Engine::Box box = real->Bounds();
    float distance = Distance(box, eyes[0]);
    for (const Engine::Vec3 eye : eyes) distance = std::min(distance, Distance(box, eye));
    if (distance > beyond + (real->hidden ? 0 : Slack)) own->hidden = false, real->hidden = true;
    else real->hidden = false;
    // It is drawn some frames after its scene has opened, but whole in a picture that is taken only now and then.
    if (real->Seen() || (!real->hidden && !Engine::Render::Picture::Of(world).draws)) own->hidden = true;
}

}
