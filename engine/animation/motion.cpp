#include "engine/animation/motion.h"

namespace Engine::Animation {

void Motion::Use(Asset<MotionSet> other, const Rig& rig)
{
    set = std::move(other);
    bones = rig.bones.size();
    tracks.clear();
    numbers.clear();
    if (!set) return;
    numbers.assign(set->numbers.size(), 1);
    for (const MotionSet::Layer& layer : set->layers) {
        Track& track = tracks.emplace_back();
        track.now.state = &layer.states[0];
        track.weight = tracks.size() == 1;
        for (const std::string& role : layer.roles)
            if (const int bone = rig[RoleNamed(role)]; bone >= 0) track.bones.push_back(bone);
    }
}

const MotionSet::State* Motion::Find(std::string_view name, int layer) const
{
    if (!set || layer < 0 || layer >= std::ssize(set->layers)) return nullptr;
    const MotionSet::Layer& in = set->layers[std::size_t(layer)];
    if (name.size() > in.name.size() && name.starts_with(in.name) && name[in.name.size()] == '.')
        name.remove_prefix(in.name.size() + 1);
    const auto found = std::find_if(in.states.begin(), in.states.end(), [&](const auto& s) { return s.name == name; });
    return found == in.states.end() ? nullptr : &*found;
}

void Motion::Fade(const MotionSet::State& state, float seconds, std::size_t layer, float from)
{
    const float share = from / state.plays->length;
    if (seconds <= 0) return Play(state, layer, share);
    Track& track = tracks[layer];
    if (track.next.state) {    // hold on to what is seen now, or the body would jump
        Blend(track, above);
        std::swap(track.start, above);
        track.held = true;
        track.now = track.next;
    }
    track.next = {&state, share};
    track.faded = 0;
    track.fade = seconds;
}

void Motion::Play(const MotionSet::State& state, std::size_t layer, float at)
{
    Track& track = tracks[layer];
    track.now = {&state, at};
    track.next = {};
    track.held = false;
}

void Motion::Step(float seconds, float rate)
{
    const auto advance = [&](Playing& playing) {
        if (!playing.state) return;
        const float speed = playing.state->number < 0 ? rate : rate * numbers[std::size_t(playing.state->number)];
        playing.share += seconds * speed / playing.state->plays->length;
    };
    for (Track& track : tracks) {
        advance(track.now);
        advance(track.next);
        if (!track.next.state || (track.faded += seconds) < track.fade) continue;
        track.now = track.next;
        track.next = {};
        track.held = false;
    }
}

void Motion::Sample(Stance& out)
{
    for (std::size_t i = 0; i < tracks.size(); i++) {
        const Track& track = tracks[i];
        if (i == 0) {
            Blend(track, out);
            continue;
        }
        if (track.weight <= 0) continue;
        Blend(track, above);
        const auto lay = [&](std::size_t bone) {
            out.turns[bone] = Slerp(out.turns[bone], above.turns[bone], track.weight);
        };
        for (const int bone : track.bones) lay(std::size_t(bone));
        if (!track.bones.empty()) continue;
        for (std::size_t bone = 0; bone < bones; bone++) lay(bone);
        out.hips = Lerp(out.hips, above.hips, track.weight);
    }
}

void Motion::Blend(const Track& track, Stance& out) const
{
    out.Clear(bones);
    const float in = Smooth(track.Way());
    if (track.held) out.Add(track.start, 1 - in);
    else track.now.state->plays->AddTo(out, track.now.share, 1 - in);
    if (in > 0) track.next.state->plays->AddTo(out, track.next.share, in);
    out.Settle();
}

}
