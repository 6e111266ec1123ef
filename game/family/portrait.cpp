#include "game/family/portrait.h"

#include <initializer_list>

namespace KelboGame::Family {

using Engine::Area;
using Engine::Colour;
using Engine::Vec2;

namespace {

constexpr Vec2 Sheet{264, 366};    // all places below; y up from the lower left corner
constexpr int Steps = 8;           // of a curve between two knots

Vec2 Between(Vec2 a, Vec2 b, Vec2 c, Vec2 d, float t)    // a smooth way from b to c
{
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

}

/// Draws smooth shapes into a mesh.
class Pencil {
public:
    using Knots = std::initializer_list<Vec2>;

    Pencil(Engine::Ui::MeshMaker& mesh, const Area& room)
        : mesh(mesh),
          scale(std::min(room.Size().x / Sheet.x, room.Size().y / Sheet.y)),
          low{room.Centre().x - Sheet.x * scale / 2, room.low.y}
    {}

    void Lower(float by) { low.y -= by * scale; }    // what is drawn from here on

    void Shape(Knots knots, const Colour& above, const Colour& below)    // must be seen whole from its middle
    {
        const Vec2* k = knots.begin();
        const size_t n = knots.size();
        Vec2 middle, bottom{0, 1e6f}, top{0, -1e6f};
        for (const Vec2 knot : knots) {
            middle = middle + knot / float(n);
            bottom.y = std::min(bottom.y, knot.y);
            top.y = std::max(top.y, knot.y);
        }
        const auto corner = [&](Vec2 at) {
            const float height = std::clamp((at.y - bottom.y) / (top.y - bottom.y), 0.f, 1.f);
            return mesh.Corner(low + at * scale, Engine::Lerp(below, above, height));
        };
        const uint32_t centre = corner(middle), round = uint32_t(n) * Steps;
        for (size_t i = 0; i < n; ++i)
            for (int s = 0; s < Steps; ++s) {
                const Vec2 before = k[(i + n - 1) % n], after = k[(i + 2) % n];
                corner(Between(before, k[i], k[(i + 1) % n], after, float(s) / Steps));
            }
        for (uint32_t i = 0; i < round; ++i) mesh.Triangle(centre, centre + 1 + i, centre + 1 + (i + 1) % round);
    }
    void Shape(Knots knots, const Colour& colour) { Shape(knots, colour, colour); }

    void Oval(Vec2 at, Vec2 radii, const Colour& colour)
    {
        const Vec2 x{radii.x, 0}, y{0, radii.y}, d = radii * 0.7071f, e{d.x, -d.y};
        Shape({at + x, at + d, at + y, at - e, at - x, at - d, at - y, at + e}, colour);
    }

    void Line(Knots knots, float width, const Colour& colour)
    {
        const Vec2* k = knots.begin();
        const int n = int(knots.size()), last = (n - 1) * Steps;
        const auto at = [&](int i) {
            const int from = std::min(i / Steps, n - 2);
            return Between(k[std::max(from - 1, 0)], k[from], k[from + 1], k[std::min(from + 2, n - 1)],
                           float(i - from * Steps) / Steps);
        };
        for (int i = 0; i <= last; ++i) {
            const Vec2 along = Engine::Normal(at(std::min(i + 1, last)) - at(std::max(i - 1, 0)));
            const float way = 2 * float(i) / float(last) - 1;
            const float taper = std::sqrt(std::max(0.04f, 1 - std::pow(way, 6.f)));
            const Vec2 side = Vec2{-along.y, along.x} * (width / 2 * taper);
            const uint32_t left = mesh.Corner(low + (at(i) + side) * scale, colour);
            mesh.Corner(low + (at(i) - side) * scale, colour);
            if (i == 0) continue;
            mesh.Triangle(left - 2, left - 1, left);
            mesh.Triangle(left - 1, left + 1, left);
        }
    }

private:
    Engine::Ui::MeshMaker& mesh;
    const float scale;
    Vec2 low;
};

void Portrait::Show(Painter who)
{
    painter = who;
    Redraw();
}

void Portrait::Fill(Engine::Ui::MeshMaker& mesh)
{
    if (!painter) return;
    Pencil pencil(mesh, box.Local());
    painter(pencil);
}

void Portrait::Dadi(Pencil& p)
{
    const Colour skin{0.85f, 0.63f, 0.47f, 1}, shade{0.74f, 0.51f, 0.37f, 1}, line{0.45f, 0.27f, 0.2f, 0.75f};
    const Colour hair{0.9f, 0.9f, 0.92f, 1}, grey{0.74f, 0.75f, 0.8f, 1}, ink{0.16f, 0.1f, 0.1f, 1};
    const Colour saree{0.06f, 0.5f, 0.48f, 1}, deep{0.03f, 0.31f, 0.33f, 1}, crease{0.02f, 0.24f, 0.26f, 0.6f};
    const Colour blouse{0.83f, 0.29f, 0.27f, 1}, gold{0.98f, 0.75f, 0.25f, 1}, frame{0.42f, 0.2f, 0.13f, 1};

    p.Shape({{20, -20}, {25, 62}, {50, 112}, {96, 136}, {132, 140}, {168, 136}, {214, 112}, {239, 62}, {244, -20}},
            blouse, {0.6f, 0.17f, 0.2f, 1});
    p.Shape({{106, 110}, {108, 176}, {132, 184}, {156, 176}, {158, 110}, {132, 96}}, shade);    // neck
    p.Shape({{98, 138}, {132, 96}, {166, 138}, {132, 116}}, shade);
    // drape over one shoulder
    p.Shape({{86, 142}, {126, 96}, {196, 22}, {214, -20}, {14, -20}, {19, 56}, {46, 112}}, saree, deep);
    p.Line({{88, 141}, {128, 94}, {196, 22}, {216, -24}}, 9, gold);
    p.Line({{76, 136}, {112, 90}, {174, 20}, {192, -24}}, 2, gold);
    p.Line({{50, 104}, {84, 62}, {126, 0}}, 2, crease);
    p.Line({{28, 72}, {50, 42}, {72, 0}}, 2, crease);
    p.Line({{104, 132}, {132, 112}, {160, 132}}, 3, gold);    // chain
    p.Oval({132, 110}, {5, 6}, gold);

    p.Lower(14);
    p.Oval({132, 314}, {30, 22}, grey);    // bun
    p.Oval({130, 317}, {22, 14}, hair);
    p.Oval({76, 232}, {11, 17}, shade);
    p.Oval({188, 232}, {11, 17}, shade);
    p.Oval({73, 213}, {5, 6}, gold);
    p.Oval({191, 213}, {5, 6}, gold);
    p.Shape({{132, 318}, {176, 304}, {194, 262}, {186, 226}, {132, 220}, {78, 226}, {70, 262}, {88, 304}}, hair, grey);
    p.Shape({{132, 296},
             {152, 282},
             {176, 258},
             {182, 230},
             {174, 196},
             {154, 172},
             {132, 165},
             {110, 172},
             {90, 196},
             {82, 230},
             {88, 258},
             {112, 282}},
            skin, {0.8f, 0.57f, 0.42f, 1});
    p.Line({{126, 312}, {108, 298}, {88, 270}}, 1.6f, {0.6f, 0.62f, 0.68f, 0.8f});
    p.Line({{138, 312}, {156, 298}, {176, 270}}, 1.6f, {0.6f, 0.62f, 0.68f, 0.8f});

    p.Oval({100, 208}, {13, 9}, {0.93f, 0.42f, 0.36f, 0.28f});
    p.Oval({164, 208}, {13, 9}, {0.93f, 0.42f, 0.36f, 0.28f});
    for (const float side : {-1.f, 1.f}) {    // eyes, brows, laughter lines
        const auto at = [&](float x, float y) { return Vec2{132 + side * x, y}; };
        p.Oval(at(24, 231), {9.5f, 7}, {0.99f, 0.98f, 0.95f, 1});
        p.Oval(at(23, 231), {5.2f, 6.2f}, ink);
        p.Oval(at(21, 233.5f), {1.7f, 1.7f}, {1, 1, 1, 0.95f});
        p.Line({at(12, 233), at(24, 240), at(36, 232)}, 3, ink);
        p.Line({at(12, 252), at(26, 257), at(39, 250)}, 4.2f, grey);
        p.Line({at(42, 236), at(47, 240)}, 1.5f, line);
        p.Line({at(42, 230), at(48, 229)}, 1.5f, line);
        p.Line({at(20, 206), at(27, 196), at(27, 187)}, 1.7f, line);
    }
    p.Line({{129, 226}, {125, 211}, {132, 206}, {139, 210}}, 2.2f, {0.6f, 0.37f, 0.27f, 1});
    p.Shape({{114, 192}, {132, 188}, {150, 192}, {143, 181}, {132, 177}, {121, 181}}, {0.72f, 0.24f, 0.24f, 1});
    p.Line({{117, 190.5f}, {132, 187}, {147, 190.5f}}, 3, {1, 0.97f, 0.92f, 1});
    p.Oval({132, 268}, {4.6f, 4.6f}, {0.83f, 0.1f, 0.16f, 1});

    for (const float side : {-1.f, 1.f}) {    // where she never looks for them
        const Vec2 at{132 + side * 25, 301};
        p.Oval(at, {19, 13}, {0.8f, 0.93f, 1, 0.45f});
        p.Line({at + Vec2{-19, 0}, at + Vec2{-13, 10}, at + Vec2{0, 13}, at + Vec2{13, 10}, at + Vec2{19, 0}}, 3.4f,
               frame);
        p.Line({at + Vec2{-19, 1}, at + Vec2{-13, -10}, at + Vec2{0, -13}, at + Vec2{13, -10}, at + Vec2{19, 1}}, 3.4f,
               frame);
        p.Line({at + Vec2{-10, 3}, at + Vec2{-4, 8}}, 2.2f, {1, 1, 1, 0.9f});
    }
    p.Line({{125, 303}, {132, 306}, {139, 303}}, 3.4f, frame);
}

void Portrait::Tavren(Pencil& p)
{
    const Colour skin{0.79f, 0.56f, 0.4f, 1}, shade{0.66f, 0.43f, 0.3f, 1}, beard{0.42f, 0.27f, 0.2f, 1};
    const Colour hair{0.11f, 0.08f, 0.09f, 1}, shine{0.27f, 0.2f, 0.2f, 1}, ink{0.12f, 0.08f, 0.08f, 1};
    const Colour hoodie{0.97f, 0.66f, 0.2f, 1}, fold{0.8f, 0.44f, 0.1f, 1}, shirt{0.96f, 0.96f, 0.94f, 1};
    const Colour phones{0.14f, 0.19f, 0.27f, 1}, teal{0.16f, 0.72f, 0.66f, 1};

    p.Shape({{18, -20}, {23, 60}, {46, 112}, {92, 138}, {132, 142}, {172, 138}, {218, 112}, {241, 60}, {246, -20}},
            hoodie, {0.86f, 0.5f, 0.12f, 1});
    p.Shape({{82, 138}, {92, 108}, {132, 84}, {172, 108}, {182, 138}, {132, 150}}, fold);    // hood
    p.Shape({{98, 138}, {106, 110}, {132, 96}, {158, 110}, {166, 138}, {132, 146}}, shirt);
    p.Shape({{107, 120}, {108, 180}, {132, 188}, {156, 180}, {157, 120}, {132, 104}}, shade);
    p.Line({{114, 92}, {110, 66}, {112, 42}}, 4, shirt);
    p.Line({{150, 92}, {155, 68}, {152, 48}}, 4, shirt);
    p.Line({{46, 70}, {52, 30}, {50, -10}}, 2.4f, fold);
    p.Line({{218, 70}, {212, 30}, {214, -10}}, 2.4f, fold);
    for (const float side : {-1.f, 1.f}) {    // headphones round the neck
        p.Line({{132 + side * 26, 150}, {132 + side * 42, 142}, {132 + side * 45, 112}}, 8, phones);
        p.Oval({132 + side * 42, 96}, {15, 21}, phones);
        p.Oval({132 + side * 43, 96}, {8, 13}, teal);
        p.Oval({132 + side * 43, 96}, {3, 5}, phones);
    }

    p.Lower(14);
    p.Oval({78, 234}, {10, 16}, shade);
    p.Oval({186, 234}, {10, 16}, shade);
    p.Shape({{132, 318}, {174, 306}, {190, 270}, {184, 232}, {132, 226}, {80, 232}, {74, 270}, {90, 306}}, hair);
    p.Shape({{132, 288},
             {166, 282},
             {180, 256},
             {180, 226},
             {172, 196},
             {152, 173},
             {132, 167},
             {112, 173},
             {92, 196},
             {84, 226},
             {84, 256},
             {98, 282}},
            skin, {0.74f, 0.5f, 0.35f, 1});
    p.Line({{92, 222}, {99, 195}, {114, 179}, {132, 174}, {150, 179}, {165, 195}, {172, 222}}, 17, beard);
    p.Line({{110, 200}, {121, 206}, {132, 203}, {143, 206}, {154, 200}}, 6, beard);
    p.Shape({{84, 284},
             {82, 308},
             {104, 328},
             {140, 338},
             {176, 328},
             {194, 300},
             {186, 274},
             {160, 280},
             {126, 274},
             {100, 276}},
            hair);    // swept up
    p.Line({{100, 296}, {122, 316}, {156, 322}}, 4, shine);
    p.Line({{120, 292}, {146, 304}, {176, 302}}, 3, shine);

    for (const float side : {-1.f, 1.f}) {
        const auto at = [&](float x, float y) { return Vec2{132 + side * x, y}; };
        p.Oval(at(23, 234), {10, 7.4f}, {0.99f, 0.98f, 0.96f, 1});
        p.Oval(at(22, 234), {5.6f, 6.6f}, ink);
        p.Oval(at(20, 236.5f), {1.8f, 1.8f}, {1, 1, 1, 0.95f});
        p.Line({at(11, 237), at(23, 243), at(35, 236)}, 3, ink);
        p.Line({at(10, 253), at(24, 259), at(38, 253)}, 6, hair);
    }
    p.Line({{129, 230}, {125, 214}, {132, 209}, {139, 213}}, 2.2f, {0.52f, 0.31f, 0.22f, 1});
    p.Shape({{112, 196}, {132, 192}, {152, 196}, {145, 183}, {132, 179}, {119, 183}}, {0.5f, 0.16f, 0.16f, 1});
    p.Shape({{115, 195}, {132, 192}, {149, 195}, {143, 189}, {132, 187}, {121, 189}}, {1, 0.99f, 0.96f, 1});
}

}
