#include "game/family/tasks/dance_moves.h"

#include <algorithm>
#include <numbers>
#include <vector>

namespace KelboGame::Family {

using namespace Engine;
using namespace OwnWays;
using enum Actions::HandPose;
using enum Posture::From;
using Hand = Posture::Hand;

namespace {

constexpr float ClipTempo = 120;                     // beats a minute, of the clip "dance" as it was made
constexpr float PlainTempo = 118;                    // with which it plays at its own speed
constexpr float Slowest = 0.85f, Fastest = 1.15f;    // of the clip
constexpr float LeadIn = 0.5f, Tail = 0.5f;          // seconds that belong to the clip alone
constexpr float ShortestMove = 1.4f, TwirlSeconds = 1.2f;
constexpr int LeapsOfAMove = 1000;               // at most
constexpr float Turns = 14, TurnsToClap = 24;    // degrees to either side
constexpr float Smiles = 0.8f;                   // share
constexpr double Together = 1.5;                 // seconds: who begins so soon after another one dances with him
constexpr float SharesMove = 0.5f;               // chance

constexpr float Pi = std::numbers::pi_v<float>;

/// Where the music is. Most moves change sides every two beats.
struct Beat {
    float count;      // since the dance began
    float seconds;    // since the move began

    float Sway(float later = 0) const { return std::sin(Pi * count + later); }      // back and forth in two beats
    float Hit() const { return std::pow(std::fabs(std::cos(Pi * count)), 6.f); }    // a short push on each beat
    int Whole() const { return int(std::floor(count)); }
    int Pair() const { return int(std::floor(count / 2)); }
    bool Even() const { return Pair() % 2 == 0; }
    float Side() const { return Even() ? 1 : -1; }
};

Posture HandsUp(const Beat& beat)
{
    const float sway = beat.Sway();
    return {Hand{Shoulder, {0.1f + 0.14f * sway, 0.46f, 0.08f}, Open, Up, Ahead},
            Hand{Shoulder, {0.1f - 0.14f * sway, 0.46f, 0.08f}, Open, Up, Ahead}, 0, 7 * sway};
}

Posture Bhangra(const Beat& beat)
{
    const Hand up{Shoulder, {0.14f, 0.5f, 0.05f}, Point, Up, Ahead, 0.28f};
    const Hand aside{Shoulder, {0.3f, 0.04f, 0.14f}, Open, Out, Down, 0.28f};
    return {beat.Even() ? up : aside, beat.Even() ? aside : up, 7 * beat.Hit(), 0, 10 * beat.Side()};
}

/// Hands that meet on each beat, so far to the right of the middle.
Posture Clapping(const Beat& beat, Vec3 middle, float opens, float right)
{
    const float apart = 0.035f + opens * (1 - beat.Hit());
    Posture posture;
    for (auto* hand : {&posture.right, &posture.left}) {
        const float aside = hand == &posture.right ? right : -right;
        *hand = {Chest, middle + Out * (apart + aside), Open, {0, 0.5f, 0.8f}, In, 0.25f};
    }
    return posture;
}

Posture Clap(const Beat& beat)
{
    Posture posture = Clapping(beat, {0, -0.04f, 0.33f}, 0.2f, 0.06f * beat.Sway());
    posture.bow = 4 * beat.Hit(), posture.lean = 6 * beat.Sway();
    return posture;
}

Posture SideClap(const Beat& beat)
{
    Posture posture = Clapping(beat, {0, -0.02f, 0.3f}, 0.18f, 0.2f * beat.Side());
    (beat.Even() ? posture.left : posture.right)->elbow = {0.3f, -0.2f, 0.3f};    // before the chest
    posture.lean = 6 * beat.Side();
    return posture;
}

Posture FilmiPoint(const Beat& beat)
{
    if (beat.Even())
        return {Hand{Shoulder, {0.05f, -0.02f, 0.5f}, Point, Ahead, Down, 0.28f}, Posture::OnHip(), 0, 0, 10};
    return {Hand{Shoulder, {0.2f, 0.52f, 0.12f}, Point, {0.4f, 1, 0}, Ahead, 0.28f}, Posture::OnHip(), 0, 8, -6};
}

Posture Twirl(const Beat& beat)
{
    if (beat.seconds < TwirlSeconds)
        return {Hand{Shoulder, {0, 0.5f, 0.05f}, Open, Up, In, 0.2f},
                Hand{Shoulder, {0.32f, 0.02f, 0.06f}, Open, Out, Down, 0.25f}};
    const Hand wide{Shoulder, {0.42f, 0.2f, 0.1f}, Open, Out, Ahead, 0.2f};
    return {wide, wide, -4};
}

Posture Disco(const Beat& beat)
{
    constexpr Vec3 elbow{0.5f, -0.3f, 0};    // never in the chest, nor round it on the way
    if (beat.Even())
        return {Hand{Shoulder, {0.3f, 0.46f, 0.16f}, Point, {0.6f, 1, 0}, Ahead, 0.38f, elbow}, Posture::OnHip(), 0, 9};
    return {Hand{Chest, {-0.18f, -0.34f, 0.34f}, Point, {-0.5f, -1, 0.3f}, In, 0.38f, elbow}, Posture::OnHip(), 0, -5,
            -12};
}

/// Screws bulbs in, above the head.
Posture Lightbulb(const Beat& beat)
{
    const float sway = beat.Sway(), ahead = 0.05f * sway, out = 0.05f * std::cos(Pi * beat.count);
    return {Hand{Shoulder, {0.16f + out, 0.36f, 0.12f + ahead}, Open, Up, {0.7f * sway, 0, 1}, 0.25f},
            Hand{Shoulder, {0.16f + out, 0.36f, 0.12f - ahead}, Open, Up, {0.7f * sway, 0, 1}, 0.25f}, 0, 5 * sway};
}

Posture Shimmy(const Beat& beat)
{
    const float shake = std::sin(4 * Pi * beat.count);
    return {Hand{Chest, {0.14f + 0.03f * shake, -0.06f, 0.28f}, Fist, Ahead, In, 0.25f},
            Hand{Chest, {0.14f - 0.03f * shake, -0.06f, 0.28f}, Fist, Ahead, In, 0.25f}, 6, 0, 14 * shake};
}

/// A wave that runs from one hand to the other.
Posture SnakeArms(const Beat& beat)
{
    return {Hand{Shoulder, {0.5f, 0.04f + 0.12f * beat.Sway(), 0.06f}, Open, Out, Down, 0.2f},
            Hand{Shoulder, {0.5f, 0.04f + 0.12f * beat.Sway(1.6f), 0.06f}, Open, Out, Down, 0.2f}, 0, 6 * beat.Sway()};
}

Posture Thumka(const Beat& beat)
{
    const float pushes = std::pow(std::fabs(std::sin(Pi * beat.count / 2)), 8.f);
    return {Hand{Shoulder, {0.08f, 0.45f, 0.1f}, Open, Up, Ahead, 0.25f}, Posture::OnHip(), 0, -12 * pushes,
            8 * pushes};
}

Posture Robot(const Beat& beat)
{
    const int quarter = beat.Whole() % 4;
    const bool right = quarter == 0 || quarter == 3;
    const Hand up{Shoulder, {0.1f, 0.22f, 0.3f}, Open, Ahead, Down, 0.12f};
    const Hand down{Shoulder, {0.1f, -0.06f, 0.3f}, Open, Ahead, Down, 0.12f};
    return {right ? up : down, right ? down : up, 0, 0, quarter % 2 == 0 ? 12.f : -12.f};
}

Posture Move(DanceMove move, const Beat& beat)
{
    switch (move) {
    case DanceMove::Groove: break;
    case DanceMove::HandsUp: return HandsUp(beat);
    case DanceMove::Bhangra: return Bhangra(beat);
    case DanceMove::Clap: return Clap(beat);
    case DanceMove::FilmiPoint: return FilmiPoint(beat);
    case DanceMove::Twirl: return Twirl(beat);
    case DanceMove::Disco: return Disco(beat);
    case DanceMove::Lightbulb: return Lightbulb(beat);
    case DanceMove::Shimmy: return Shimmy(beat);
    case DanceMove::SideClap: return SideClap(beat);
    case DanceMove::SnakeArms: return SnakeArms(beat);
    case DanceMove::Thumka: return Thumka(beat);
    case DanceMove::Robot: return Robot(beat);
    }
    return {};
}

/// The hands go somewhere else all at once.
int Leap(DanceMove move, const Beat& beat)
{
    switch (move) {
    case DanceMove::Bhangra:
    case DanceMove::FilmiPoint:
    case DanceMove::Disco:
    case DanceMove::SideClap: return beat.Pair();
    case DanceMove::Twirl: return beat.seconds < TwirlSeconds;
    case DanceMove::Robot: return beat.Whole();
    default: return 0;
    }
}

}

const char* NameOf(DanceMove move)
{
    constexpr const char* names[] = {"Groove",    "HandsUp", "Bhangra",  "Clap",      "FilmiPoint", "Twirl", "Disco",
                                     "Lightbulb", "Shimmy",  "SideClap", "SnakeArms", "Thumka",     "Robot"};
    return names[std::size_t(move)];
}

float DanceRoutine::ClipSpeed() const { return Hold(tempo / PlainTempo, Slowest, Fastest); }

std::string DanceRoutine::Told() const
{
    std::string told;
    for (const DanceMove move : moves) told += (told.empty() ? "" : ", ") + std::string(NameOf(move));
    return told + " at " + std::to_string(int(std::lround(tempo))) + " bpm";
}

/// As the feet have it: they can't follow the slowest tempos.
float DanceRoutine::BeatAt(float t) const { return t * ClipTempo * ClipSpeed() / 60; }

float DanceRoutine::MoveSeconds() const { return std::max(ShortestMove, (seconds - LeadIn - Tail) / float(Moves)); }

int DanceRoutine::IndexAt(float t) const
{
    const int index = int(std::floor((t - LeadIn) / MoveSeconds()));
    return t < LeadIn || t > seconds - Tail || index >= Moves ? -1 : index;
}

float DanceRoutine::SinceMove(float t) const { return t - LeadIn - float(IndexAt(t)) * MoveSeconds(); }

DanceMove DanceRoutine::MoveAt(float t) const
{
    const int index = IndexAt(t);
    return index < 0 ? DanceMove::Groove : moves[std::size_t(index)];
}

Posture DanceRoutine::At(float t) const
{
    const DanceMove move = MoveAt(t);
    const Beat beat{BeatAt(t), SinceMove(t)};
    Posture posture = Move(move, beat);
    posture.smile = Smiles;
    posture.way = IndexAt(t) * LeapsOfAMove + Leap(move, beat);
    return posture;
}

float DanceRoutine::SwayAt(float t) const
{
    const Beat beat{BeatAt(t), 0};
    return MoveAt(t) == DanceMove::SideClap ? TurnsToClap * beat.Side() : Turns * std::sin(Pi * beat.count / 2);
}

float DanceRoutine::SpinAt(float t) const
{
    return MoveAt(t) == DanceMove::Twirl ? 360 * Smooth(SinceMove(t) / TwirlSeconds) : 0;
}

const DanceStyle& DanceStyle::Of(std::string_view actorId)
{
    using enum DanceMove;
    static constexpr DanceMove all[] = {HandsUp,   Bhangra, Clap,     FilmiPoint, Twirl,  Disco,
                                        Lightbulb, Shimmy,  SideClap, SnakeArms,  Thumka, Robot};
    static constexpr DanceMove elders[] = {HandsUp, Clap, SideClap, Lightbulb, FilmiPoint};
    static constexpr DanceMove children[] = {Bhangra, Twirl, Disco, Shimmy, Robot, SnakeArms, Clap, HandsUp};
    static const std::map<std::string_view, DanceStyle> known{
        {"dadi", {elders, 94, 104}},      {"dada", {elders, 94, 104}}, {"oskira", {children, 122, 134}},
        {"mirvan", {children, 122, 134}}, {"neka", {all, 104, 116}},   {"papa", {all, 104, 116}},
        {"chacha", {all, 104, 116}},      {"chachi", {all, 104, 116}}};
    static const DanceStyle others{all, 112, 126};
    const auto found = known.find(actorId);
    return found == known.end() ? others : found->second;
}

DanceMemory::Moves DanceMemory::Choose(const std::string& actorId, double now, Random& dice)
{
    const auto& style = DanceStyle::Of(actorId).moves;
    std::vector<DanceMove> pool(style.begin(), style.end());
    if (const auto before = last.find(actorId); before != last.end()) {
        std::erase_if(pool,
                      [&](DanceMove move) { return std::ranges::find(before->second, move) != before->second.end(); });
        if (pool.size() < DanceRoutine::Moves) pool.assign(style.begin(), style.end());
    }
    Moves chosen;
    for (DanceMove& move : chosen) {
        const auto drawn = pool.begin() + dice.Below(int(pool.size()));
        move = *drawn;
        pool.erase(drawn);
    }
    if (chosen[0] == DanceMove::Twirl) std::swap(chosen[0], chosen[1]);

    if (std::fabs(now - groupBegan) < Together) {
        for (std::size_t i = 0; i < chosen.size(); i++)
            if (std::ranges::count(style, group[i]) && dice.Between(0, 1) < SharesMove) {
                const auto later = std::ranges::find(chosen, group[i]);    // no move comes twice
                if (later != chosen.end()) *later = chosen[i];
                chosen[i] = group[i];
            }
    } else {
        group = chosen;
        groupBegan = now;
    }
    return last[actorId] = chosen;
}

}
