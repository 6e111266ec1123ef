#include "engine/animation/figures.h"
#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/particles/emitter.h"
#include "engine/particles/line.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/made_model.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "engine/render/texture.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screens.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

using namespace Engine;
using namespace Engine::Render;
using Engine::Particles::Emitter;

namespace {

constexpr const char* Help = R"(Shows what particles, lines and tyre marks look like in the yard.
    particle-view FOLDER [hour [seconds [pictures a second [x,y,z,yaw,pitch]]]]
)";

constexpr float Step = 1 / 60.f;

/// A ball that rolls round and round, with dust behind it and its track on the ground.
class Ball final : public Component {
public:
    Vec3 middle;
    float radius = 1.6f, speed = 3.2f;

    void Started() override
    {
        auto& ball = world.Create("Ball", &object).Add<MadeModel>();
        ball.mesh = MakeSphere();
        ball.values.Set("_BaseColor", Colour{0.8f, 0.16f, 0.1f, 1});
        ball.object.SetLocalScale(One * (Size * 2));
        dust = &world.Create("Dust", &object).Add<Emitter>();
        dust->film = Load<Film>("particles/dust");
        dust->rate = 55, dust->life = {0.9f, 2.1f}, dust->size = {0.4f, 0.9f}, dust->speed = {0.1f, 0.5f};
        dust->form = Emitter::Sphere, dust->radius = 0.1f, dust->gravity = -0.02f;
        dust->turn.z = {0, 360}, dust->turnSpeed.z = {-25, 25};
        dust->colour = {0.9f, 0.76f, 0.58f, 0.7f};
        dust->growth.keys = {{0, 0.35f}, {1, 1.5f}}, dust->fade.keys = {{0, 0}, {0.08f, 1}, {0.5f, 0.5f}, {1, 0}};
        dust->Play();

        marks = &world.Create("Marks").Add<MadeModel>();
        marks->film = Load<Film>("particles/tyre");
        track = marks->mesh = std::make_shared<Mesh>();
        const std::size_t corners = Segments * 4;
        track->positions.resize(corners), track->uv.resize(corners), track->uv2.assign(corners, {-1000, 1});
        track->colours.assign(corners, {2, 2, 2, 190});
        track->parts.resize(1);
        for (std::uint32_t i = 0; i < corners; i += 4)
            for (const std::uint32_t k : {0, 2, 1, 1, 2, 3}) track->parts[0].push_back(i + k);
    }

    void Frame() override
    {
        angle += speed / radius * Clock().Delta();
        const Vec3 way{-std::sin(angle), 0, std::cos(angle)};
        const Vec3 at = middle + Vec3{std::cos(angle), 0, std::sin(angle)} * radius;
        object.SetPlace(
            {at + Up * Size, Turn(-angle * DegreesPerRadian, Up) * Turn(run / Size * DegreesPerRadian, Right)});
        dust->object.SetPosition(at + Up * 0.06f);
        run += speed * Clock().Delta();
        if (run - marked > 0.16f) Mark(at, Cross(way, Up) * 0.09f);
    }

private:
    static constexpr std::size_t Segments = 128;
    static constexpr float Size = 0.17f;

    void Mark(Vec3 at, Vec3 side)
    {
        const std::size_t first = cursor++ % Segments * 4;
        const Vec3 here[] = {at + side + Up * 0.012f, at - side + Up * 0.012f};
        if (marked == 0) last[0] = here[0], last[1] = here[1];
        for (std::size_t i = 0; i < 4; i++) {
            track->positions[first + i] = i < 2 ? last[i] : here[i - 2];
            track->uv[first + i] = {float(i % 2), (i < 2 ? marked : run) / 0.8f};
            track->uv2[first + i] = {float(Clock().Now()), 4.5f};
        }
        last[0] = here[0], last[1] = here[1], marked = run;
        track->Update();
    }

    Ref<Emitter> dust;
    Ref<MadeModel> marks;
    MeshRef track;
    Vec3 last[2];
    float angle = 0, run = 0, marked = 0;
    std::size_t cursor = 0;
};

Emitter& AddFountain(World& world, Vec3 at)
{
    auto& sparks = world.Create("Fountain").Add<Emitter>();
    sparks.object.SetPlace({at, Turn(-90, Right)});
    sparks.film = Load<Film>("particles/spark");
    sparks.most = 1500, sparks.rate = 620, sparks.life = {0.7f, 1.25f}, sparks.speed = {4.6f, 6.6f}, sparks.gravity = 1;
    sparks.form = Emitter::Cone, sparks.angle = 11, sparks.radius = 0.02f;
    sparks.size = {0.018f, 0.036f}, sparks.look = Emitter::Stretched, sparks.lengthBySize = 2.2f,
    sparks.lengthBySpeed = 0.025f;
    sparks.colour = {1, 0.62f, 0.2f, 1};
    sparks.tints.keys = {{0, {1, 1, 0.85f, 1}}, {0.4f, {1, 0.85f, 0.6f, 1}}, {1, {1, 0.35f, 0.12f, 1}}};
    sparks.fade.keys = {{0, 0}, {0.06f, 1}, {0.6f, 0.9f}, {1, 0}};
    sparks.growth.keys = {{0, 0.5f}, {0.13f, 1}, {0.6f, 0.7f}, {1, 0.2f}};
    sparks.Play();
    auto& glow = world.Create("Glow").Add<Emitter>();
    glow.object.SetPosition(at + Up * 0.1f);
    glow.film = sparks.film;
    glow.rate = 30, glow.life = {0.05f, 0.1f}, glow.size = {0.7f, 1.2f}, glow.colour = {1, 0.6f, 0.25f, 0.6f};
    glow.Play();
    return sparks;
}

void AddSmoke(World& world, Vec3 at)
{
    auto& smoke = world.Create("Smoke").Add<Emitter>();
    smoke.object.SetPlace({at, Turn(-90, Right)});
    smoke.film = Load<Film>("particles/smoke");
    smoke.rate = 20, smoke.life = {3, 4.5f}, smoke.speed = {0.5f, 0.8f}, smoke.gravity = -0.02f;
    smoke.form = Emitter::Cone, smoke.angle = 12, smoke.radius = 0.1f;
    smoke.size = {0.45f, 0.7f}, smoke.turn.z = {0, 360}, smoke.turnSpeed.z = {-18, 18};
    smoke.colour = {0.85f, 0.85f, 0.87f, 0.65f}, smoke.noise = 0.12f, smoke.acceleration = {0.08f, 0, 0.03f};
    smoke.growth.keys = {{0, 0.4f}, {1, 2.4f}}, smoke.fade.keys = {{0, 0}, {0.1f, 1}, {0.5f, 0.55f}, {1, 0}};
    smoke.Play();
}

/// A rope between two posts, in the wind.
class Swing final : public Component {
public:
    Vec3 from, to;

    void Started() override
    {
        for (const Vec3 top : {from, to}) {
            auto& post = world.Create("Post").Add<MadeModel>();
            post.mesh = MakeCylinder();
            post.values.Set("_BaseColor", Colour{0.45f, 0.3f, 0.2f, 1});
            post.object.SetPosition({top.x, top.y / 2, top.z});
            post.object.SetLocalScale({0.09f, top.y / 2 + 0.02f, 0.09f});
        }
        rope = &object.Add<Particles::Line>();
        rope->film = Load<Film>("particles/rope");
        rope->startWidth = rope->endWidth = 0.035f;
        rope->startColour = rope->endColour = {0.85f, 0.72f, 0.5f, 1};
        rope->points.resize(13);
    }
    void Frame() override
    {
        const auto now = float(Clock().Now());
        const float swing = 0.5f * std::sin(now * 2.3f) + 0.12f * std::sin(now * 5.1f);
        for (std::size_t i = 0; i < 13; i++) {
            const float share = float(i) / 12, sag = 0.65f * 4 * share * (1 - share);
            rope->points[i] = Lerp(from, to, share) + Vec3{0, -std::cos(swing), std::sin(swing)} * sag;
        }
    }

private:
    Ref<Particles::Line> rope;
};

/// A pane that breaks, and water that splashes, every second anew.
class Bursts final : public Component {
public:
    Vec3 pane, puddle;

    void Started() override
    {
        chips = &world.Create("Chips").Add<Emitter>();
        chips->film = Load<Film>("particles/chip");
        chips->colour = {0.72f, 0.88f, 0.9f, 0.8f};
        chips->life = {0.7f, 1.1f}, chips->speed = {1.2f, 3.6f}, chips->gravity = 1, chips->form = Emitter::Sphere;
        chips->radius = 0.2f, chips->size = {0.03f, 0.09f};
        chips->turn = {{0, 360}, {0, 360}, {0, 360}}, chips->turnSpeed = {{-700, 700}, {-500, 500}, {-400, 400}};
        drops = &world.Create("Drops").Add<Emitter>();
        drops->film = Load<Film>("particles/drop");
        drops->colour = {0.6f, 0.74f, 0.82f, 0.9f};
        drops->life = {0.45f, 0.75f}, drops->speed = {1.8f, 3.6f}, drops->gravity = 1, drops->form = Emitter::Cone;
        drops->angle = 32, drops->radius = 0.12f, drops->size = {0.015f, 0.045f};
        drops->look = Emitter::Stretched, drops->lengthBySize = 1.2f, drops->lengthBySpeed = 0.02f;
        chips->object.SetPosition(pane);
        drops->object.SetPlace({puddle, Turn(-90, Right)});
    }
    void Frame() override
    {
        if (Clock().Now() < next) return;
        next = Clock().Now() + 1;
        chips->Emit(50), drops->Emit(160);
    }

private:
    Ref<Emitter> chips, drops;
    double next = 0;
};

}

int main(int count, char** words)
{
    if (count < 2 || words[1][0] == '-') return std::fputs(Help, stderr), 2;
    const float hour = count > 2 ? float(std::atof(words[2])) : 18.2f;
    const float seconds = count > 3 ? float(std::atof(words[3])) : 4;
    const float rate = count > 4 ? float(std::atof(words[4])) : 0.5f;
    Vec3 eye{5, 1.3f, -13.2f};
    float yaw = 6, pitch = 3;
    if (count > 5) std::sscanf(words[5], "%f,%f,%f,%f,%f", &eye.x, &eye.y, &eye.z, &yaw, &pitch);

    constexpr int Width = 1280, Height = 720;
    World world(std::make_shared<SceneFiles>());
    Animation::Figures::Of(world);
    Ui::Screens::Of(world).Resize({Width, Height});
    auto& picture = Picture::Of(world);
    if (!picture.OpenHidden(Width, Height)) return 1;
    const SceneTask opening = world.scenes.Open("HouseRefinementV9");
    while (!opening.Done()) world.Step(Step);
    auto& camera = world.Create("Viewer").Add<Camera>();
    camera.depth = 1000;
    camera.object.SetPlace({eye, Euler(pitch, yaw, 0)});

    auto& ball = world.Create("Rolling ball").Add<Ball>();
    ball.middle = {4.2f, 0.05f, -9.2f};
    AddFountain(world, {6.9f, 0.06f, -9.4f});
    AddSmoke(world, {8.5f, 0.1f, -8.6f});
    auto& swing = world.Create("Swing").Add<Swing>();
    swing.from = {1.3f, 1.9f, -8.2f}, swing.to = {3.9f, 1.9f, -7};
    auto& bursts = world.Create("Bursts").Add<Bursts>();
    bursts.pane = {5.7f, 1.5f, -10.2f}, bursts.puddle = {4.4f, 0.06f, -11};

    std::filesystem::create_directories(words[1]);
    picture.draws = false;
    int taken = 0;
    std::vector<double> took;    // milliseconds
    for (float t = 0; t < seconds; t += Step) {
        if (Daylight* daylight = world.First<Daylight>()) daylight->hour = hour;
        for (Ui::Canvas* canvas : world.All<Ui::Canvas>()) canvas->object.SetActive(false);
        world.Step(Step);
        if (t * rate < float(taken) && t + Step < seconds) continue;
        char name[32];
        std::snprintf(name, sizeof name, "/%03d.jpg", taken++);
        const double before = Marker::all["Picture.Films"].total;
        SavePicture(words[1] + std::string(name), Width, Height, picture.Read());
        took.push_back(Marker::all["Picture.Films"].total - before);
    }
    std::nth_element(took.begin(), took.begin() + taken / 2, took.end());
    std::printf("%d pictures; to lay out the particles of one takes %.2f ms\n", taken, took[std::size_t(taken / 2)]);
}
