#include "engine/animation/clip.h"

#include "engine/data/kept_file.h"
#include "engine/data/named.h"
#include "engine/render/model_file.h"

namespace Engine::Animation {

namespace {

constexpr float FramesPerSecond = 30;
constexpr float LongestClip = 120;
constexpr float LargestGap = 2;    // degrees between the ends of a loop

using Track = Render::ModelFile::Track;

template<class T, class Blend> T At(const Track& track, const std::vector<T>& values, float time, Blend blend)
{
    const auto next = std::size_t(std::upper_bound(track.times.begin(), track.times.end(), time) - track.times.begin());
    if (next == 0) return values.front();
    if (next == values.size() || track.steps) return values[next - 1];
    return blend(values[next - 1], values[next],
                 (time - track.times[next - 1]) / (track.times[next] - track.times[next - 1]));
}

struct Draft {
    Clip clip;
    std::vector<Quat> turns;
    std::vector<Vec3> hips;
};

Draft Make(const Render::ModelFile& file, const Render::ModelFile::Clip& from, const Rig& rig)
{
    const auto note = [&](const char* name) {
        const auto found = from.numbers.find(name);
        return found == from.numbers.end() ? 0 : float(found->second);
    };
    Draft draft;
    Clip& clip = draft.clip;
    clip.name = from.name;
    clip.length = from.length;
    clip.loops = note("loops") != 0;
    clip.pace = note("speed") / rig.BodySize();
    clip.bones = rig.bones.size();
    if (!(from.length > 0 && from.length < LongestClip)) throw BadData(clip.name + " is no clip of sound length");
    clip.steps = std::max(1, int(std::ceil(clip.length * FramesPerSecond - 0.01f)));

    const auto frames = std::size_t(clip.steps) + 1;
    draft.turns.reserve(frames * clip.bones), draft.hips.reserve(frames);

    std::vector<const Track*> turning(clip.bones), moving(clip.bones);
    for (const Track& track : from.tracks) {
        const auto& joints = file.skins[0].joints;
        const auto bone = std::size_t(std::find(joints.begin(), joints.end(), track.node) - joints.begin());
        if (bone == joints.size()) throw BadData(clip.name + " moves what is no bone");
        if (track.kind == Track::Kind::Turn) turning[bone] = &track;
        if (track.kind == Track::Kind::Move) moving[bone] = &track;
    }
    const int hips = rig[Role::Hips];
    for (int frame = 0; frame <= clip.steps; frame++) {
        const float time = clip.length * float(frame) / float(clip.steps);
        for (std::size_t i = 0; i < clip.bones; i++) {
            Quat turn = rig.bones[i].rest.rotation;
            if (const Track* track = turning[i]) {
                const int above = rig.bones[i].parent;
                turn = At(*track, track->turns, time, [](Quat a, Quat b, float t) { return Slerp(a, b, t); }) *
                       rig.axes[i];
                if (above >= 0) turn = Inverse(rig.axes[std::size_t(above)]) * turn;
            }
            // neighbours lie on one side, so that sampling need not ask
            if (frame && Dot(turn, draft.turns[draft.turns.size() - clip.bones]) < 0)
                turn = {-turn.x, -turn.y, -turn.z, -turn.w};
            draft.turns.push_back(turn);
        }
        const Track* track = moving[std::size_t(hips)];
        const Vec3 place = track ? At(*track, track->moves, time, [](Vec3 a, Vec3 b, float t) { return Lerp(a, b, t); })
                                 : rig.reference[std::size_t(hips)].position;
        draft.hips.push_back(place / rig.BodySize());
    }
    float gap = 0;
    for (std::size_t i = 0; i < clip.bones; i++)
        gap = std::max(gap, Angle(draft.turns[i], draft.turns[draft.turns.size() - clip.bones + i]));
    if (clip.loops && gap > LargestGap) throw BadData(clip.name + " does not loop: its ends differ");
    return draft;
}

/// People can do a lot, and do little of it in an hour.
void PutAside(std::vector<Draft> drafts, Clips& to)
{
    std::size_t size = 0;
    for (const Draft& draft : drafts) size += std::span(draft.turns).size_bytes() + std::span(draft.hips).size_bytes();
    std::string bytes;
    bytes.reserve(size);    // they are dozens of megabytes
    for (const Draft& draft : drafts) {
        Put(bytes, draft.turns.data(), draft.turns.size());
        Put(bytes, draft.hips.data(), draft.hips.size());
    }
    to.frames = Spare(std::move(bytes));
    const char* at = to.frames.Begin();
    const auto take = [&]<class T>(std::span<const T>& list, std::size_t count) {
        list = {reinterpret_cast<const T*>(at), count};
        at += list.size_bytes();
    };
    for (Draft& draft : drafts) {
        take(draft.clip.turns, draft.turns.size()), take(draft.clip.hips, draft.hips.size());
        to.all.push_back(std::move(draft.clip));
    }
}

}

void Stance::Clear(std::size_t bones)
{
    hips = {};
    turns.assign(bones, {0, 0, 0, 0});
}

void Stance::Add(std::span<const Quat> other, float weight)
{
    for (std::size_t i = 0; i < turns.size(); i++) {
        Quat& sum = turns[i];
        const Quat& q = other[i];
        const float w = Dot(sum, q) < 0 ? -weight : weight;    // the short way round
        sum = {sum.x + q.x * w, sum.y + q.y * w, sum.z + q.z * w, sum.w + q.w * w};
    }
}

void Stance::Add(const Stance& other, float weight)
{
    Add(other.turns, weight);
    hips += other.hips * weight;
}

void Stance::Settle()
{
    for (Quat& turn : turns) turn = Normal(turn);
}

void Clip::AddTo(Stance& sum, double share, float weight) const
{
    const double at = (loops ? share - std::floor(share) : std::clamp(share, 0., 1.)) * steps;
    const auto frame = std::min(std::size_t(at), std::size_t(steps) - 1);
    const float between = float(at - double(frame));
    sum.Add(turns.subspan(frame * bones, bones), weight * (1 - between));
    sum.Add(turns.subspan((frame + 1) * bones, bones), weight * between);
    sum.hips += Lerp(hips[frame], hips[frame + 1], between) * weight;
}

const Clip* Clips::Find(std::string_view name) const
{
    const auto found = std::find_if(all.begin(), all.end(), [&](const Clip& clip) { return clip.name == name; });
    return found == all.end() ? nullptr : &*found;
}

}

namespace Engine {

Animation::Clips AssetFile<Animation::Clips>::Read(const std::string& text, const std::string& path)
{
    const Render::ModelFile file = AssetFile<Render::ModelFile>::Read(text, path);    // workers may ask for no asset
    return Named(path, [&] {
        const Animation::Rig rig(file);
        if (rig[Animation::Role::Hips] < 0) throw BadData("there are no hips");
        Animation::Clips clips;
        for (const auto& bone : rig.bones) clips.bones.push_back(bone.name);
        std::vector<Animation::Draft> drafts;
        for (const auto& clip : file.clips) drafts.push_back(Animation::Make(file, clip, rig));
        Animation::PutAside(std::move(drafts), clips);
        return clips;
    });
}

}
