#include "game/challenges/screen/score_popup.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Parts;

namespace {

constexpr float Lasts = 1.25f, Fades = 0.28f;                 // seconds
constexpr float Grows = 0.14f, Settles = 0.18f;               // seconds, one after the other
constexpr float Small = 0.35f, Large = 1.25f;                 // scales; it ends at 1
constexpr float Rises = 14;                                   // units a second
constexpr float TurnsFrom = -9, TurnsBy = 6, Turns = 0.3f;    // degrees, in so many seconds
constexpr Colour Golden{1, 0.8f, 0.19f, 1}, Shade{0.06f, 0.035f, 0.02f, 1}, Outline{0.08f, 0.045f, 0.02f, 1};
constexpr Spot At{{}, {520, 100}, {0.5f, 0.73f}};
constexpr Vec2 ShadeAt{3, -4};

}

void ScorePopup::Build(Ui::Box& safe)
{
    const Letters letters{.size = 48, .bold = true, .italic = true, .centred = true};
    shadow = Label(safe, "Score ink shadow", At, letters);
    shadow->colour = Shade;
    word = Label(safe, "Score pop", At, letters);
    word->rim = Ui::Label::Rim{0.22f, Outline};
}

void ScorePopup::Show(const std::string& text, bool cheerful)
{
    left = Lasts;
    word->colour = cheerful ? Golden : White;
    for (Ui::Label* label : {shadow.Get(), word.Get()}) label->text = text, label->object.SetActive(true);
    Animate(0);
}

void ScorePopup::Hide()
{
    left = 0;
    for (Ui::Label* label : {shadow.Get(), word.Get()}) label->object.SetActive(false);
}

void ScorePopup::Animate(float seconds)
{
    if (left <= 0) return;
    left -= seconds;
    if (left <= 0) return Hide();
    const float age = Lasts - left, alpha = Hold01(left / Fades);
    const float scale = age < Grows ? Lerp(Small, Large, age / Grows) : Lerp(Large, 1, (age - Grows) / Settles);
    for (Ui::Label* label : {shadow.Get(), word.Get()}) {
        label->box.scale = Vec2{scale, scale};
        label->box.turn = TurnsFrom + TurnsBy * Hold01(age / Turns);
        label->box.position = Vec2{0, Rises * age} + (label == shadow.Get() ? ShadeAt : Vec2{});
        label->Tint({1, 1, 1, alpha});
    }
}

}
