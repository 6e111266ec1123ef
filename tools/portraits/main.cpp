#include "engine/animation/figure.h"
#include "engine/animation/figures.h"
#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/model_file.h"
#include "engine/render/picture.h"
#include "engine/render/skin.h"
#include "game/character/character_face_controls.h"
#include "game/family/members/gaze.h"

#include <cstdio>
#include <filesystem>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image_write.h>

using namespace Engine;
using namespace Engine::Render;

namespace {

/// How somebody is seen. Members stand on the left of the screen and look to its middle, the player does the opposite.
struct Sitter {
    std::string id, model;
    const char* motions;
    float turn;    // degrees away from the camera; positive: to the right of the picture
    float smile, brows;
    std::string body, wearing, glasses;    // that mesh alone; a mesh of a second model
    float hair = 0.235f;                   // metres over the joint of the head
    float shown = 0.57f;                   // of the body's height, from the top
    float ahead = 0;                       // metres from the middle to the head
};
constexpr const char *Person = "motions/person", *Elder = "motions/elder";
const std::vector<Sitter> Sitters = {
    {"dadi", "models/people/dadi", Elder, 24, 75, 25},
    {"dada", "models/people/dada", Elder, 24, 60, 10},
    {"papa", "models/people/papa", Person, 24, 60, 5},
    {"neka", "models/people/neka", Person, 24, 75, 15},
    {"chacha", "models/people/chacha", Person, 24, 95, 35},
    {"chachi", "models/people/chachi", Person, 24, 85, 25},
    {"dovil", "models/people/dovil", Person, 24, 60, 0},
    {"dorwenna", "models/people/dorwenna", Person, 24, 75, 20},
    {"mirvan", "models/people/mirvan", Person, 24, 80, 20},
    {"oskira", "models/people/oskira", Person, 24, 95, 30},
    {"wexmoor", "models/street/wexmoor", Person, 24, 85, 25},
    {"tavren", "models/people/tavren_himalayan-tee", Person, -24, 75, 20},
    {"tavren_boxer", "models/people/tavren_boxer", Person, -24, 75, 20, "Body"},
    {"tavren_glasses", "models/people/tavren_himalayan-tee", Person, -24, 75, 20, "", "tavren_boxer", "Glasses"},
    {"pibo", "motions/pibo", "motions/dog", 21, 0, 0, "", "", "", 0.15f, 0.95f, 0.06f}};

/// The player in whatever else there is for him to wear: a model holds clothes or a pair of sunglasses.
std::vector<Sitter> Wearing()
{
    std::vector<Sitter> sitters;
    for (const auto& file : std::filesystem::directory_iterator(Assets::folder + "/models/people")) {
        const std::string id = file.path().stem();
        const bool known = std::ranges::count(Sitters, "models/people/" + id, &Sitter::model);
        if (!id.starts_with("tavren_") || id.ends_with("_far") || known) continue;
        const auto model = Load<ModelFile>("models/people/" + id);
        const bool glasses = std::ranges::count(model->meshes, "Eyewear", &ModelFile::Mesh::name);
        sitters.push_back({id, "models/people/" + (glasses ? "tavren_himalayan-tee" : id), Person, -24, 75, 20});
        if (glasses) sitters.back().wearing = id, sitters.back().glasses = "Eyewear";
    }
    return sitters;
}

/// The player from head to foot in each of his clothes; the lowest part of a picture is cut off.
std::vector<Sitter> Whole()
{
    std::vector<Sitter> sitters = Wearing();
    sitters.insert(sitters.end(), Sitters.begin(), Sitters.end());
    std::erase_if(sitters,
                  [](const Sitter& s) { return !s.glasses.empty() || s.model.find("/tavren_") == s.model.npos; });
    for (Sitter& sitter : sitters) {
        sitter.id = "whole" + sitter.model.substr(sitter.model.rfind('_'));
        sitter.shown = 1.22f;
    }
    return sitters;
}

constexpr int Width = 1200, Height = 1952;    // three times what is kept
constexpr float Away = 4;                     // metres: faces are not bent
constexpr float Above = 0.09f;                // of it, over the hair
constexpr float Step = 1 / 30.f;

class Studio {
public:
    Studio() : world(std::make_shared<SceneFiles>())
    {
        Animation::Figures::Of(world);
        if (!picture.OpenHidden(Width, Height)) std::exit(1);
        camera.farthest = 20;
        daylight.hours = Light();
        world.Step(Step);
    }

    void Take(const Sitter& sitter, const std::string& folder)
    {
        Object& person = world.Create("Person");
        const Quat turn = Turn(180 - sitter.turn, Up);
        person.SetPlace({turn * Forward * -sitter.ahead, turn});
        person.SetActive(false);
        auto& figure = person.Add<Animation::Figure>();
        figure.model = sitter.model;
        figure.motions = sitter.motions;
        figure.always = true;
        auto& skin = person.Add<Skin>();
        skin.model = figure.model;
        skin.part = sitter.body;
        if (!sitter.wearing.empty()) {
            auto& glasses = person.Add<Skin>();
            glasses.model = "models/people/" + sitter.wearing;
            glasses.part = sitter.glasses;
        }
        auto& face = person.Add<KelboGame::Character::CharacterFaceControls>();
        face.smile = sitter.smile;
        face.browRaise = sitter.brows;
        face.automaticBlink = face.automaticGlances = false;
        auto& attention = person.Add<KelboGame::Family::Attention>();
        attention.body = person;
        attention.to = lens;
        person.SetActive(true);
        world.Step(Step);

        const float top = figure.Bone(Animation::Role::Head)->Position().y + sitter.hair, high = top * sitter.shown;
        const float middle = top * (1 + Above) - high / 2;
        lens.SetPlace({{0, middle, -Away}, {}});
        camera.fieldOfView = 2 * std::atan(high / 2 / Away) * DegreesPerRadian;
        picture.SetScale(0.1f);
        for (float t = 0; t < 2; t += Step) {
            picture.Read();    // what nobody sees isn't posed
            world.Step(Step);
        }
        picture.SetScale(1);
        Save(folder + "/" + sitter.id + ".png");
        Destroy(person);
        world.Step(Step);
    }

private:
    /// The same picture before black and before white says what covers its ground, and how much.
    void Save(const std::string& file)
    {
        const auto black = Before(Black), white = Before(White);
        const auto ground = [&](const std::vector<std::uint8_t>& of, int c) { return float(of[std::size_t(c)]); };
        std::vector<std::uint8_t> cut(std::size_t(Width) * Height * 4);
        for (std::size_t i = 0; i < std::size_t(Width) * Height; i++) {
            float seen = 0;
            for (int c = 0; c < 3; c++)
                seen += (float(white[3 * i + std::size_t(c)]) - float(black[3 * i + std::size_t(c)])) /
                        (ground(white, c) - ground(black, c)) / 3;
            const float alpha = Hold01(1 - seen);
            for (std::size_t c = 0; c < 3; c++)
                cut[4 * i + c] = std::uint8_t(Hold(float(black[3 * i + c]) / std::max(alpha, 0.01f), 0, 255));
            cut[4 * i + 3] = std::uint8_t(std::lrint(255 * alpha));
        }
        stbi_write_png(file.c_str(), Width, Height, 4, cut.data(), 4 * Width);
        std::printf("%s\n", file.c_str());
    }

    std::vector<std::uint8_t> Before(float ground)
    {
        daylight.hour = ground;
        picture.Read();
        return picture.Read();
    }

    /// The same light at two hours, with an empty sky of one colour.
    static Asset<Hours> Light()
    {
        Hour black;
        black.hour = Black;
        black.toSun = Normal(Vec3{-0.5f, 0.75f, -0.8f});
        black.sunLight = {0.48f, 0.43f, 0.37f};
        black.outdoorsAbove = {0.56f, 0.55f, 0.58f};
        black.outdoorsBelow = {0.42f, 0.36f, 0.32f};
        black.fogShare = black.reflections = 0;
        black.saturation = 1.12f;
        Hour white = black;
        white.hour = White;
        white.zenith = white.horizon = white.below = white.cloud = One;
        return Asset<Hours>(Hours{{black, white}});
    }

    static constexpr float Black = 6, White = 18;    // hours

    World world;
    Picture& picture = Picture::Of(world);
    Object& lens = world.Create("Lens");
    Camera& camera = lens.Add<Camera>();
    Daylight& daylight = world.Create("Light").Add<Daylight>();
};

}

/// Takes the half-body pictures of the family before nothing: portraits FOLDER [ids]
int main(int count, char** words)
{
    if (count < 2 || words[1][0] == '-') return std::fputs("portraits FOLDER [ids]\n", stderr), 2;
    std::filesystem::create_directories(words[1]);
    Studio studio;
    const auto wanted = [&](const std::string& id) {
        return count == 2 || std::any_of(words + 2, words + count, [&](const char* word) { return id == word; });
    };
    for (const auto& sitters : {Sitters, Wearing(), Whole()})
        for (const Sitter& sitter : sitters)
            if (wanted(sitter.id)) studio.Take(sitter, words[1]);
}
