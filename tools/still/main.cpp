#include "engine/animation/figure.h"
#include "engine/animation/figures.h"
#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/maths/random.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "game/ui/device_ui.h"

#include <cstdio>

using namespace Engine;

namespace {

/// Somebody who stops in the middle of a motion. Hips, hands and feet may be held somewhere.
class Held final : public Component {
public:
    std::string state = "Idle";
    float share = 0;    // of the motion
    float rate = 0;     // films let him go on
    Ref<Object> hips, leftHand, rightHand, leftFoot, rightFoot, sees;

    void Started() override
    {
        auto& figure = *object.Get<Animation::Figure>();
        figure.rate = rate;
        figure.Play(state, 0, share);
    }
    void Pose(int) override
    {
        auto& goals = object.Get<Animation::Figure>()->goals;
        if (hips) goals.body.position = hips->Position();
        Hold(goals.hand[0], leftHand), Hold(goals.hand[1], rightHand);
        Hold(goals.foot[0], leftFoot), Hold(goals.foot[1], rightFoot);
        if (sees) goals.look = {sees->Position(), 1, 0.1f, 0.8f, 1};
    }

private:
    static void Hold(Animation::Reach& reach, Ref<Object> place)
    {
        if (place) reach = {place->Position(), place->Rotation(), 1, 1};
    }

public:
    FIELDS(Held, state, share, rate, hips, leftHand, rightHand, leftFoot, rightFoot, sees)
};
COMPONENT(Held)

/// Moves and turns evenly while a film is shot.
class Travels final : public Component {
public:
    Vec3 along;        // metres a second
    float turn = 0;    // degrees a second, to the right

    void Frame() override
    {
        const float passed = Clock().Delta();
        object.SetPosition(object.Position() + along * passed);
        object.SetRotation(Turn(turn * passed, Up) * object.Rotation());
    }

    FIELDS(Travels, along, turn)
};
COMPONENT(Travels)

/// What somebody wrote below a video.
class Comment final : public Component {
public:
    std::string from, text;
    Colour colour{0, 0, 0, 1};
    float x = 0, y = 0, width = 300;    // in the smaller picture

    void Started() override
    {
        auto& canvas = object.Add<Ui::Canvas>();
        canvas.fit = Ui::Fit::Pixels(2);
        ui.emplace(nullptr);
        ui->Panel(canvas.box, "Shadow", {x, y + 4, width, 78}, {0, 0, 0, 0.25f}, 24);
        Ui::Box& card = ui->Panel(canvas.box, "Card", {x, y, width, 78}, {1, 1, 1, 0.97f}, 24).box;
        Ui::Box& face = ui->Panel(card, "Face", {14, 14, 50, 50}, colour, 25).box;
        ui->Text(face, from.substr(0, 1), {0, 0, 50, 50}, {26, Colour{1, 1, 1, 1}, true, {0.5f, 0.5f}});
        ui->Text(card, from, {78, 10, width - 90, 28}, {18, ui->Muted, true});
        ui->Text(card, text, {78, 36, width - 90, 32}, {22, {}, true}).wraps = false;
    }

private:
    std::optional<KelboGame::DeviceUI> ui;

public:
    FIELDS(Comment, from, text, colour, x, y, width)
};
COMPONENT(Comment)

/// A crack of an exhaust: sparks that fly out of a point, seen by the camera.
class Sparks final : public Component {
public:
    Vec3 towards;        // metres, as far as they fly
    float size = 200;    // of the glow, in the smaller picture

    void Started() override
    {
        auto& canvas = object.Add<Ui::Canvas>();
        canvas.fit = Ui::Fit::Pixels(2);
        const auto seen = [&](Vec3 point) { return Render::Camera::Main(world)->ToView(point); };
        const auto spot = [&](Vec2 at, Vec2 size, float turn, const Colour& colour) {
            auto& dot = canvas.box.New("Spark").Add<Ui::Picture>();
            dot.box.anchorLow = dot.box.anchorHigh = at;
            dot.box.extra = size;
            dot.box.turn = turn;
            dot.radius = std::min(size.x, size.y) / 2;
            dot.colour = colour;
        };
        const Vec3 from = object.Position(), middle = seen(from);
        for (float share = 1; share > 0.05f; share *= 0.86f)
            spot({middle.x, middle.y}, Vec2{size, size} * share, 0,
                 {1, 0.45f + 0.5f * (1 - share), 0.3f * (1 - share), 0.07f});
        Random dice(11);
        for (int i = 0; i < 90; i++) {
            const auto any = [&] { return dice.Between(-1.f, 1.f); };
            const float far = Length(towards), way = std::pow(dice.Between(0.f, 1.f), 0.7f);
            const Vec3 aim = towards + Vec3{any(), any(), any()} * (0.45f * far);
            const Vec3 head = seen(from + aim * way), tail = seen(from + aim * (way * 0.86f));
            const Vec2 step = (Vec2{head.x, head.y} - Vec2{tail.x, tail.y}) * canvas.Units();
            const float heat = 1 - way;
            spot({head.x, head.y}, {std::max(Length(step), 3.f), 2 + 2 * heat},
                 std::atan2(step.y, step.x) * DegreesPerRadian, {1, 0.55f + 0.4f * heat, 0.15f + 0.6f * heat, 1});
        }
    }

    FIELDS(Sparks, towards, size)
};
COMPONENT(Sparks)

/// Drawn with twice as many pixels each way, for smooth edges.
std::vector<std::uint8_t> Halved(const std::vector<std::uint8_t>& from, std::size_t width, std::size_t height)
{
    std::vector<std::uint8_t> to;
    to.reserve(width * height * 3);
    for (std::size_t y = 0; y < height; y++)
        for (std::size_t x = 0; x < width * 3; x++) {
            const std::size_t first = y * width * 12 + x / 3 * 6 + x % 3, below = first + width * 6;
            to.push_back(std::uint8_t((from[first] + from[first + 3] + from[below] + from[below + 3] + 2) / 4));
        }
    return to;
}

constexpr const char* Help = R"(still FOLDER SCENE 1600x900 PICTURE.jpg [COUNT RATE]
Takes a picture of the scene in FOLDER/scenes/SCENE.json, or films it: COUNT pictures, RATE of them a second, which are
called PICTURE.jpg.0 and so on.
)";

}

int main(int count, char** words)
{
    int width = 0, height = 0;
    if ((count != 5 && count != 7) || std::sscanf(words[3], "%dx%d", &width, &height) != 2)
        return std::fputs(Help, stderr), 2;
    const int pictures = count == 7 ? std::atoi(words[5]) : 1;
    const float between = count == 7 ? 1 / float(std::atof(words[6])) : 0;
    constexpr float Step = 1 / 30.f, Settles = 1;    // seconds
    World world(std::make_shared<SceneFiles>(words[1]));
    Animation::Figures::Of(world);
    Ui::Screens::Of(world).Resize({2 * float(width), 2 * float(height)});
    auto& picture = Render::Picture::Of(world);
    if (!picture.OpenHidden(2 * width, 2 * height)) return 1;
    const SceneTask opening = world.scenes.Open(words[2]);
    while (!opening.Done()) world.Step(Step);
    if (!opening.Error().empty()) return std::fprintf(stderr, "%s\n", opening.Error().c_str()), 1;
    picture.draws = false;
    for (float t = 0; t < Settles; t += Step) {
        picture.SetScale(0.1f);
        picture.Read();    // what nobody sees isn't posed
        world.Step(Step);
    }
    picture.SetScale(1);
    picture.Read();
    for (int i = 0; i < pictures; i++) {
        const std::string file = words[4] + (count == 7 ? "." + std::to_string(i) : "");
        Render::SavePicture(file, width, height, Halved(picture.Read(), std::size_t(width), std::size_t(height)));
        if (between > 0) world.Step(between);
    }
}
