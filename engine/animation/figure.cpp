#include "engine/animation/figure.h"

#include "engine/animation/figures.h"
#include "engine/animation/motion.h"
#include "engine/animation/solver.h"
#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/render/model_file.h"

namespace Engine::Animation {

COMPONENT(Figure)

namespace {

constexpr float Near = 12;                // metres up to which somebody is posed in each frame
constexpr std::uint32_t Rests = 3;        // frames for which one pose serves beyond
constexpr std::uint32_t Arrives = 240;    // frames: a scene that comes beside the game brings skins long after figures
constexpr int Remembered = 4;             // frames: slow machines skip some pictures

}

namespace {

/// Of a file that is there. By its path alone the whole model would be read once more.
Asset<Rig> RigOf(const std::string& model, const Asset<Render::ModelFile>& file)
{
    const auto& known = Shelf<Rig>::Of().known;
    const auto same = known.find(Assets::folder + "/" + model);
    if (!file || (same != known.end() && !same->second.expired())) return Load<Rig>(model);
    try {
        return Replace(model, Rig(*file));
    } catch (const BadData&) {
        return Load<Rig>(model);    // which tells what is wrong
    }
}

}

struct Figure::Body {
    Asset<Rig> asset;
    Asset<Render::ModelFile> file;    // so that the skins, made after the figure, need not read it again
    std::uint32_t held = 0;           // for so many frames
    std::vector<Ref<Object>> bones;

    std::string motions;    // that play
    Motion motion;
    Stance stance;
    std::vector<Place> pose;    // of each bone in its parent; what an unseen figure returns to
    std::unique_ptr<Solver> solver;
    bool measured = false;    // for it; a worker does that
    Goals animated;

    std::vector<Component*> posers;
    std::vector<Affine> joints;
    std::vector<std::pair<Place, Vec3>> jointed;    // where the bones stood for these
    bool posed = false, posing = false;

    bool told = false;     // by skins, since the last frame
    float seenFrom = 0;    // by the last picture, which counts for a few frames
    int counts = 0;
    std::uint32_t frame = 0;
    float missed = 0, passed = 0;    // seconds since the last pose; before it

    float From() const { return counts > 0 ? seenFrom : 0; }
    const Rig& Bones() const
    {
        static const Rig none;
        return asset ? *asset : none;
    }
    void Measure(const std::string& model)
    {
        if (!solver || measured || !Girth::Prepare(model, file)) return;
        measured = true;
        solver->girth = Load<Girth>(model);
    }
    Object* Bone(int index) const { return index < 0 || bones.empty() ? nullptr : bones[std::size_t(index)].Get(); }

    void Rest()
    {
        pose.clear();
        for (const Rig::Bone& bone : Bones().bones) pose.push_back(bone.rest);
    }
    void Sample(const Overlay& overlay)
    {
        if (!motion.Set()) return Rest();
        const Rig& rig = Bones();
        motion.Sample(stance);
        motion.Lay(overlay, stance);
        for (std::size_t i = 0; i < pose.size(); i++) pose[i] = {rig.bones[i].rest.position, stance.turns[i]};
        pose[std::size_t(rig[Role::Hips])].position = stance.hips * rig.BodySize();
    }
    /// Every bone in full, or late turns would pile up and a shrunken head stay small. False once some are gone: a scene
    /// that closes beside a running game takes them one by one.
    bool Lay() const
    {
        bool whole = true;
        for (std::size_t i = 0; i < pose.size(); i++)
            if (Object* bone = bones[i].Get()) {
                bone->SetLocalPlace(pose[i]);
                if (bone->LocalScale() != One) bone->SetLocalScale(One);
            } else whole = false;
        return whole;
    }
};

Figure::Figure() : body(std::make_unique<Body>()) {}
Figure::~Figure() = default;

void Figure::Coming() { Prepare<Render::ModelFile>(model); }

void Figure::Created()
{
    Figures::Of(world).all.push_back(this);
    Body& b = *body;
    b.file = Load<Render::ModelFile>(model);
    b.asset = RigOf(model, b.file);
    const Rig& rig = b.Bones();
    for (const Rig::Bone& bone : rig.bones) {
        Object& above = bone.parent < 0 ? object : *b.bones[std::size_t(bone.parent)];
        Object* own = above.Child(bone.name);    // a copied figure brings its bones along
        b.bones.push_back(own ? *own : world.Create(bone.name, &above));
    }
    b.Rest();
    b.Lay();
    if (rig.IsPerson()) b.solver = std::make_unique<Solver>(rig), b.Measure(model);
}

Figure::Body& Figure::Current() const
{
    Body& b = *body;
    if (b.motions == motions || !b.asset) return b;
    b.motions = motions;
    b.posed = false;
    auto set = motions.empty() ? Asset<MotionSet>() : Load<MotionSet>(motions);
    const auto& names = b.asset->bones;
    if (set && !std::ranges::equal(names, set->clips->bones, {}, &Rig::Bone::name)) {
        Log::Error(motions + " moves other bones than those of " + model, &object);
        set = {};
    }
    b.motion.Use(std::move(set), *b.asset);
    return b;
}

void Figure::StandOn(FindGround ground)
{
    if (body->solver) body->solver->ground = std::move(ground);
}

void Figure::Restart()
{
    if (body->solver) body->solver->Forget();
    body->motions.clear();
    body->Rest();
    body->Lay();
    goals = {};
}

// States

namespace {

Figure::Playing Told(const Motion::Playing& playing)
{
    return playing.state ? Figure::Playing{playing.state->name, playing.share} : Figure::Playing{};
}

}

static const MotionSet::State* Wanted(const Figure& figure, const Motion& motion, std::string_view state, int layer)
{
    const MotionSet::State* found = motion.Find(state, layer);
    if (!found && motion.Set())
        Log::ErrorOnce(figure.motions + " has no state \"" + std::string(state) + "\" in layer " +
                       std::to_string(layer));
    return found;
}

void Figure::Fade(std::string_view state, float seconds, int layer, float from)
{
    Motion& motion = Current().motion;
    if (const auto* found = Wanted(*this, motion, state, layer)) motion.Fade(*found, seconds, std::size_t(layer), from);
}

void Figure::Play(std::string_view state, int layer, float at)
{
    Motion& motion = Current().motion;
    if (const auto* found = Wanted(*this, motion, state, layer)) motion.Play(*found, std::size_t(layer), at);
}

static const Motion::Track* Track(const Motion& motion, int layer)
{
    return layer < 0 || layer >= std::ssize(motion.tracks) ? nullptr : &motion.tracks[std::size_t(layer)];
}

Figure::Playing Figure::Now(int layer) const
{
    const auto* track = Track(Current().motion, layer);
    return track ? Told(track->now) : Playing{};
}

Figure::Playing Figure::Next(int layer) const
{
    const auto* track = Track(Current().motion, layer);
    return track ? Told(track->next) : Playing{};
}

float Figure::FadeShare(int layer) const
{
    const auto* track = Track(Current().motion, layer);
    return track ? track->Way() : 0;
}

bool Figure::Has(std::string_view state, int layer) const { return Current().motion.Find(state, layer); }

int Figure::LayerIndex(std::string_view name) const
{
    const MotionSet* set = Current().motion.Set();
    if (!set) return -1;
    const auto found = std::ranges::find(set->layers, name, &MotionSet::Layer::name);
    return found == set->layers.end() ? -1 : int(found - set->layers.begin());
}

float Figure::LayerWeight(int layer) const
{
    const auto* track = Track(Current().motion, layer);
    return track ? track->weight : 0;
}

void Figure::SetLayerWeight(int layer, float weight)
{
    Motion& motion = Current().motion;
    if (Track(motion, layer)) motion.tracks[std::size_t(layer)].weight = Hold01(weight);
}

static const Clip* ClipOf(const Motion& motion, std::string_view state)
{
    for (int layer = 0; layer < std::ssize(motion.tracks); layer++)
        if (const auto* found = motion.Find(state, layer)) return found->plays;
    return nullptr;
}

float Figure::ClipLength(std::string_view state) const
{
    const Clip* clip = ClipOf(Current().motion, state);
    return clip ? clip->length : 0;
}

float Figure::Pace(std::string_view state) const
{
    const Clip* clip = ClipOf(Current().motion, state);
    return clip ? clip->pace * BodySize() : 0;
}

// Numbers

static float* NumberOf(Motion& motion, std::string_view name)
{
    if (!motion.Set()) return nullptr;
    const auto& names = motion.Set()->numbers;
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? nullptr : &motion.numbers[std::size_t(found - names.begin())];
}

bool Figure::HasNumber(std::string_view name) const { return NumberOf(Current().motion, name); }

float Figure::Number(std::string_view name) const
{
    const float* number = NumberOf(Current().motion, name);
    return number ? *number : 0;
}

void Figure::SetNumber(std::string_view name, float value)
{
    if (float* number = NumberOf(Current().motion, name)) *number = value;
}

// Posing

void Figure::Animate(float seconds)
{
    Body& b = Current();
    b.Measure(model);
    if (b.file && ++b.held > Arrives) b.file = {};
    const float from = b.From();
    b.told = false, b.counts = std::max(b.counts - 1, 0);
    const bool hidden = from == INFINITY, afar = from > Near && !always;
    if (b.solver) b.solver->afar = afar;
    const bool rests = hidden || (b.frame++ + object.Id()) % Rests > 0;    // they take turns
    if (!afar || !b.posed || !rests) return Evaluate(seconds);
    b.motion.Step(seconds, rate);
    b.Lay();
    b.missed = hidden ? 0 : b.missed + seconds;
    if (hidden && b.solver) b.solver->Forget();
}

void Figure::Evaluate(float seconds)
{
    Body& b = Current();
    if (b.posing) return Log::ErrorOnce("a figure is evaluated by one of its own Pose hooks", &object);
    b.motion.Step(seconds, rate);
    b.Sample(overlay);
    const bool whole = b.Lay();
    b.posed = true;
    b.passed = std::exchange(b.missed, 0.f) + seconds;
    if (b.solver && whole) LetPose(b.passed);
}

bool Figure::Hidden() const { return !always && body->posed && body->From() == INFINITY; }

float Figure::Passed() const { return body->passed; }

void Figure::LetPose(float seconds)
{
    Body& b = *body;
    const auto world = [&](Role role) { return Bone(role)->WorldPlace(); };
    std::vector<Goals::Single> none = std::move(goals.bones);    // with its memory
    none.clear();
    goals = {};
    goals.bones = std::move(none);
    goals.body = world(Role::Hips);
    for (const Side side : {LeftSide, RightSide}) {
        const Place hand = world(Role::LeftHand + side), foot = world(Role::LeftFoot + side);
        goals.hand[side] = {hand.position, hand.rotation};
        goals.foot[side] = {foot.position, foot.rotation};
    }
    b.animated = goals;

    b.posers.clear();
    for (const auto& component : object.Components()) {
        const auto after = std::ranges::upper_bound(b.posers, component->Kind().order, {},
                                                    [](const Component* other) { return other->Kind().order; });
        b.posers.insert(after, component.get());
    }
    b.posing = true;
    for (Component* poser : b.posers) {    // a hook may disable or destroy those after it
        if (poser->Leaving() || !poser->Live()) continue;
        try {
            poser->Pose(0);
        } catch (...) {
            Log::Fault(poser->Kind().name + " broke in Pose", std::current_exception(), &object);
        }
    }
    b.posing = false;
    b.solver->Solve({object.WorldPlace(), object.Scale()}, goals, b.animated, b.pose,
                    b.motion.Set() && b.motion.InAir(), seconds);
    b.Lay();
}

// The body

Object* Figure::Bone(Role role) const { return body->Bone(body->Bones()[role]); }
Object* Figure::Bone(std::string_view name) const { return body->Bone(body->Bones().Find(name)); }
bool Figure::IsPerson() const { return body->Bones().IsPerson(); }
float Figure::BodySize() const { return body->Bones().BodySize(); }
float Figure::AnkleHeight(Side side) const { return body->Bones().AnkleHeight(side); }

void Figure::Seen(float from)
{
    Body& b = *body;
    b.seenFrom = std::exchange(b.told, true) ? std::min(b.seenFrom, from) : from;
    b.counts = Remembered;
}

std::span<const Affine> Figure::Joints()
{
    Body& b = *body;
    const Rig& rig = b.Bones();
    bool same = b.joints.size() == rig.bones.size();    // several ask in one picture
    b.joints.resize(rig.bones.size()), b.jointed.resize(rig.bones.size());
    for (std::size_t i = 0; i < b.joints.size(); i++) {
        const Object* bone = b.bones[i].Get();
        const std::pair now =
            bone ? std::pair(bone->LocalPlace(), bone->LocalScale()) : std::pair(rig.bones[i].rest, One);
        same &= std::exchange(b.jointed[i], now) == now;
    }
    if (same) return b.joints;
    for (std::size_t i = 0; i < b.joints.size(); i++) {
        const Affine own = Axes(b.jointed[i].first, b.jointed[i].second);
        b.joints[i] = rig.bones[i].parent < 0 ? own : b.joints[std::size_t(rig.bones[i].parent)] * own;
    }
    for (std::size_t i = 0; i < b.joints.size(); i++) b.joints[i] = b.joints[i] * rig.unbind[i];
    return b.joints;
}

}
