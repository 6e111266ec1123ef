#include "game/challenges/screen/race_countdown.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Parts;

namespace {

constexpr const char* Go = "GO!";
constexpr Colour Red{1, 0.26f, 0.15f, 1}, Green{0.3f, 1, 0.65f, 1}, Dark{0.22f, 0.24f, 0.28f, 1};
constexpr float Volume = 0.42f;
constexpr float GoStays = 0.85f, GoFades = 0.28f, CountStays = 1.05f, CountFades = 0.25f;    // seconds
constexpr float Lands = 0.12f, Large = 1.45f;                                                // seconds; scale
constexpr float StreakGrows = 0.65f, StreakFrom = 0.4f, StreakTo = 1.2f;                     // seconds; scales
constexpr float StreakTilt = 6;                                                              // degrees

const char* Caption(const std::string& value)
{
    return value == Go ? "FULL THROTTLE" : value == "3" ? "ON THE GRID" : value == "2" ? "ENGINES READY" : "GET SET";
}

}

void RaceCountdown::Build(Ui::Box& safe)
{
    root = Node(safe, "Racing countdown", {{}, {510, 230}, {0.5f, 0.58f}});
    fade = root->Add<Ui::Fade>();
    fade->blocks = false;
    streak = Plain(*root, "Speed slash", {{0, -28}, {340, 7}}, Mint).box;
    streak->turn = StreakTilt;
    number = Label(*root, "Start count", {{0, 28}, {480, 160}},
                   {.size = 124, .bold = true, .italic = true, .centred = true});
    number->rim = Ui::Label::Rim{0.16f, Ink};
    caption = Label(*root, "Start caption", {{0, -69}, {400, 32}}, {.bold = true, .centred = true});
    for (std::size_t i = 0; i < lights.size(); i++)
        lights[i] = Plain(*root, "Grid light " + std::to_string(i), {{36 * (float(i) - 1), 105}, {26, 8}}, Dark);
    sound = safe.Add<Audio::Sound>();
    sound->placed = 0;
    sound->volume = Volume;
}

void RaceCountdown::Follow(const std::string& phase, const std::string& message)
{
    if (phase == "Countdown") {
        const std::string value = message == "1" || message == "2" ? message : "3";
        if (value != shown) Beat(value);
        counting = true;
    } else if (phase != "Race") Hide();
    else if (std::exchange(counting, false)) Beat(Go);
}

void RaceCountdown::Beat(const std::string& value)
{
    shown = value;
    beatAt = root->Clock().Unscaled();
    root->object.SetActive(true);
    number->text = value;
    number->colour = value == Go ? Mint : White;
    caption->text = Caption(value);
    for (std::size_t i = 0; i < lights.size(); i++)
        lights[i]->colour = value == Go ? Green : int(i) < std::stoi(value) - 1 ? Dark : Red;
    Sound(value);
    Animate();
}

void RaceCountdown::Sound(const std::string& value)
{
    const bool go = value == Go;
    sound->pitch = go ? 1.05f : 1 + 0.1f * float(3 - std::stoi(value));
    sound->PlayOnce(Load<Audio::Clip>(go ? "sounds/races/go" : "sounds/races/count"), go ? 0.65f : 1);
}

void RaceCountdown::Animate()
{
    if (shown.empty()) return;
    const auto age = float(root->Clock().Unscaled() - beatAt);
    if (shown == Go && age > GoStays) return Hide();
    const float scale = Lerp(Large, 1, age / Lands);
    number->box.scale = Vec2{scale, scale};
    streak->scale = Vec2{Lerp(StreakFrom, StreakTo, age / StreakGrows), 1};
    fade->alpha = Hold01(shown == Go ? (GoStays - age) / GoFades : (CountStays - age) / CountFades);
}

void RaceCountdown::Hide()
{
    shown.clear();
    counting = false;
    root->object.SetActive(false);
}

}
