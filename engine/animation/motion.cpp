#include "engine/animation/motion.h"

#include "engine/core/log.h"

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

bool Motion::InAir() const
{
    const Playing& playing = tracks[0].next.state ? tracks[0].next : tracks[0].now;
    return playing.state->inAir;
}

void Motion::Step(float seconds, float rate)
{
    const auto advance = [&](Playing& playing) {
        if (playing.state) playing.share += double(seconds * rate * GaitOf(*playing.state).speed);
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

void Motion::Lay(const Overlay& overlay, Stance& out)
{
    if (overlay.weight <= 0) return;
    above.Clear(bones);
    float sum = 0;
    for (const Overlay::Part& part : overlay.parts) {
        if (!part.clip || part.share <= 0) continue;
        if (part.clip->bones != bones) return Log::ErrorOnce(part.clip->name + " moves other bones than this body has");
        part.clip->AddTo(above, double(part.seconds / part.clip->length), part.share);
        sum += part.share;
    }
    if (sum <= 0) return;
    above.Settle();
    for (std::size_t bone = 0; bone < bones; bone++)
        out.turns[bone] = Slerp(out.turns[bone], above.turns[bone], overlay.weight);
    out.hips = Lerp(out.hips, above.hips / sum, overlay.weight);
}

/// Who walks slowly takes shorter steps, and not only more time for them. Both clips run in step.
Motion::Gait Motion::GaitOf(const MotionSet::State& state) const
{
    const float rate = state.number < 0 ? 1 : numbers[std::size_t(state.number)];
    const Clip& fast = *state.plays;
    if (!state.slowly || rate >= 1) return {0, rate / fast.length};
    const Clip& slow = *state.slowly;
    const float pace = rate * fast.pace, longStep = fast.pace * fast.length, shortStep = slow.pace * slow.length;
    const float quick =
        Hold01((pace * slow.length - shortStep) / (longStep - shortStep - pace * (fast.length - slow.length)));
    return {1 - quick, pace / Lerp(shortStep, longStep, quick)};
}

void Motion::Add(Stance& sum, const Playing& playing, float weight) const
{
    const float slowly = GaitOf(*playing.state).slowly;
    if (slowly < 1) playing.state->plays->AddTo(sum, playing.share, weight * (1 - slowly));
    if (slowly > 0) playing.state->slowly->AddTo(sum, playing.share, weight * slowly);
}

void Motion::Blend(const Track& track, Stance& out) const
{
    out.Clear(bones);
    const float in = Smooth(track.Way());
    if (track.held) out.Add(track.start, 1 - in);
    else Add(out, track.now, 1 - in);
    if (in > 0) Add(out, track.next, in);
    out.Settle();
}

}
