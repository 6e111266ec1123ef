#include "game/family/speech/family_mouth_rig.h"

#include "engine/animation/figure.h"
#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "engine/render/skin.h"

namespace KelboGame::Family {

using Engine::Hold01;
using Engine::Render::Skin;

COMPONENT(FamilyMouthRig)

namespace {

constexpr float Step = 0.04f;    // smaller changes are not written
constexpr float SmileOpen = 0.045f, SmileWide = 0.29f;

}

void FamilyMouthRig::Created()
{
    if (auto* figure = object.Get<Engine::Animation::Figure>()) head = figure->Bone(Engine::Animation::Role::Head);
    Cache();
}

void FamilyMouthRig::Cache()
{
    if (renderers.empty())
        for (Skin* skin : object.AllBelow<Skin>(true)) renderers.push_back(skin);
    masks.assign(renderers.size(), {});
    for (std::size_t i = 0; i < masks.size(); i++) {
        masks[i].skin = renderers[i];
        Refresh(masks[i]);
    }
}

void FamilyMouthRig::Refresh(Mask& mask)
{
    mask.applied.fill(-1);
    if (!mask.skin) return;
    mask.mesh = mask.skin->Shapes().data();
    for (std::size_t i = 0; i < Names.size(); i++) mask.shapes[i] = mask.skin->FindShape(Names[i]);
}

void FamilyMouthRig::SetCelebrationSmile(bool active)
{
    celebrationSmile = active;
    Apply(MouthPose(speechPose));
}

void FamilyMouthRig::Apply(const MouthPose& pose, const Engine::Render::Camera* view)
{
    const Engine::Marker timing("Family.MouthPose");
    if (masks.size() != renderers.size()) Cache();
    speechPose = pose;
    auto [open, wide, round, closed] = pose;
    if (celebrationSmile) {    // it makes room for speech
        const float silent = 1 - Hold01(open + round + closed);
        open = std::max(open, SmileOpen * silent);
        wide = std::max(wide, SmileWide * silent);
    }
    const bool far = view && head && Engine::Distance(view->object.Position(), head->Position()) > maximumDistance;
    currentPose = {};
    if (Live() && !far) {
        currentPose = {open, wide, round, closed};
        for (float& weight : currentPose) weight *= 100 * articulation;
    }
    for (Mask& mask : masks) {
        if (!mask.skin) continue;
        if (mask.mesh != mask.skin->Shapes().data()) Refresh(mask);    // other clothes, another body
        const bool shows = mask.skin->Live() && !mask.skin->hidden && (!view || mask.skin->Seen());
        const MouthPose weights = shows ? currentPose : MouthPose{};
        for (std::size_t i = 0; i < weights.size(); i++) {
            if (mask.shapes[i] < 0 || std::fabs(weights[i] - mask.applied[i]) < Step) continue;
            mask.skin->SetWeight(mask.shapes[i], Hold01(weights[i] / 100));
            mask.applied[i] = weights[i];
        }
    }
}

}
