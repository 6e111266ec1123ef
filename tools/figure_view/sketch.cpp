/*
 * Shapes given in metres are turned into the eye's frame, scaled to dots without perspective, and
 * written through Put, which keeps the nearest colour for each dot. Aim has to come first, because
 * until then the drawing area is empty and Put turns everything away. A later Aim moves on to
 * another part of the same picture and leaves the dots and depths drawn so far. Save averages each
 * block of Fine by Fine dots into one pixel, which smooths the edges.
 */
#include "tools/figure_view/sketch.h"

#include <png.h>

using namespace Engine;

Sketch::Sketch(int width, int height)
    : width(width * Fine), height(height * Fine), dots(std::size_t(this->width) * std::size_t(this->height))
{}

void Sketch::Aim(int x, int y, int wide, int high, Vec3 at, float heading, float down, float metresHigh, float before)
{
    // Depth counts from the centre and grows away from the eye, so a limit in front of the centre
    // is negative: `before` 2 gives -2, and Put drops smaller depths.
    nearest = -before;
    left = x * Fine, top = y * Fine, right = (x + wide) * Fine, bottom = (y + high) * Fine;
    centre = at;
    view = Inverse(Turn(heading + 180, Up) * Turn(down, Right));
    // One scale serves both axes, so nothing is stretched: 300 pixels for 2 metres are 600 dots,
    // or 300 dots a metre.
    scale = float(high * Fine) / metresHigh;
}

Vec3 Sketch::Project(Vec3 point) const
{
    const Vec3 seen = view * (point - centre);
    // Rows count downward while y points up, hence the minus. Depth stays in metres, so Put can
    // compare it with `nearest`.
    return {float(left + right) / 2 + seen.x * scale, float(top + bottom) / 2 - seen.y * scale, seen.z};
}

void Sketch::Put(int x, int y, float depth, Colour colour)
{
    if (x < left || y < top || x >= right || y >= bottom || x >= width || y >= height || depth < nearest) return;
    Spot& dot = dots[std::size_t(y) * std::size_t(width) + std::size_t(x)];
    // At equal depth the earlier dot stays. Whatever lies flat on a surface drawn before needs
    // `nearer` to be seen.
    if (depth < dot.depth) dot = {colour, depth};
}

void Sketch::Triangle(Vec3 a, Vec3 b, Vec3 c, Colour colour)
{
    const Vec3 facing = view * Normal(Cross(b - a, c - a));
    // The absolute value lights both sides alike, so the order of the corners doesn't matter.
    // Brightness runs from 0.4 to 1.
    const float light = 0.4f + 0.6f * std::fabs(Dot(facing, Normal(Vec3{-0.4f, 0.6f, -0.7f})));
    colour = {colour.r * light, colour.g * light, colour.b * light, 1};
    a = Project(a), b = Project(b), c = Project(c);
    const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
    // A triangle seen edge-on has no area to divide by below.
    if (std::fabs(area) < 1e-6f) return;
    const int fromX = std::max(left, int(std::min({a.x, b.x, c.x}))),
              toX = std::min(right, int(std::max({a.x, b.x, c.x})) + 1);
    const int fromY = std::max(top, int(std::min({a.y, b.y, c.y}))),
              toY = std::min(bottom, int(std::max({a.y, b.y, c.y})) + 1);
    for (int y = fromY; y <= toY; y++)
        for (int x = fromX; x <= toX; x++) {
            const float px = float(x), py = float(y);
            // u and v are the weights of a and b, and c gets the rest. At corner a this gives u =
            // 1 and v = 0. Dividing by the signed area makes them positive inside for either
            // winding.
            const float u = ((b.x - px) * (c.y - py) - (b.y - py) * (c.x - px)) / area;
            const float v = ((c.x - px) * (a.y - py) - (c.y - py) * (a.x - px)) / area;
            if (u >= 0 && v >= 0 && u + v <= 1) Put(x, y, a.z * u + b.z * v + c.z * (1 - u - v), colour);
        }
}

void Sketch::Line(Vec3 a, Vec3 b, Colour colour, float thick, float nearer)
{
    a = Project(a), b = Project(b);
    // One step more than the longer side leaves no gaps, and keeps the division below from meeting
    // zero when both ends fall together.
    const int steps = int(std::max(std::fabs(b.x - a.x), std::fabs(b.y - a.y))) + 1, wide = int(thick * Fine);
    for (int i = 0; i <= steps; i++) {
        const Vec3 p = Lerp(a, b, float(i) / float(steps));
        for (int dx = 0; dx < wide; dx++)
            for (int dy = 0; dy < wide; dy++) Put(int(p.x) + dx, int(p.y) + dy, p.z - nearer, colour);
    }
}

void Sketch::Box(Vec3 low, Vec3 high, Colour colour)
{
    const auto corner = [&](int i) {
        // Bits 1, 2 and 4 of the number choose high x, y and z: corner 5 is high x, low y, high z.
        return Vec3{i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z};
    };
    // Each row goes around its side, so a-b-c and a-c-d together cover it.
    static constexpr int sides[][4] = {{0, 1, 3, 2}, {4, 5, 7, 6}, {0, 1, 5, 4},
                                       {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 3, 7, 5}};
    for (const auto& [a, b, c, d] : sides) {
        Triangle(corner(a), corner(b), corner(c), colour);
        Triangle(corner(a), corner(c), corner(d), colour);
    }
}

void Sketch::Ball(Vec3 at, float radius, Colour colour, float nearer)
{
    const Vec3 middle = Project(at);
    const float size = radius * scale;
    for (int y = int(-size); y <= int(size); y++)
        for (int x = int(-size); x <= int(size); x++) {
            // The square of how far the ball bulges toward the eye at this dot, by Pythagoras;
            // below zero the dot lies outside the disc.
            const float rise = size * size - float(x * x + y * y);
            if (rise < 0) continue;
            const float light = 0.5f + 0.5f * std::sqrt(rise) / size;
            Put(int(middle.x) + x, int(middle.y) + y, middle.z - std::sqrt(rise) / scale - nearer,
                {colour.r * light, colour.g * light, colour.b * light, 1});
        }
}

bool Sketch::Save(const std::string& path) const
{
    const int wide = width / Fine, high = height / Fine;
    std::vector<png_byte> bytes;
    for (int y = 0; y < high; y++)
        for (int x = 0; x < wide; x++) {
            Colour sum{0, 0, 0, 0};
            for (int i = 0; i < Fine * Fine; i++) {
                // With Fine 2, i = 3 is the lower right dot of the block.
                const int row = y * Fine + i / Fine, column = x * Fine + i % Fine;
                const Colour& c = dots[std::size_t(row) * std::size_t(width) + std::size_t(column)].colour;
                sum = {sum.r + c.r, sum.g + c.g, sum.b + c.b, 1};
            }
            const float share = 1.f / (Fine * Fine);
            const auto pixel = Colour{sum.r * share, sum.g * share, sum.b * share, 1}.Bytes();
            bytes.insert(bytes.end(), pixel.begin(), pixel.begin() + 3);
        }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(wide);
    image.height = png_uint_32(high);
    image.format = PNG_FORMAT_RGB;
    // A row stride of 0 tells libpng that the rows follow each other without padding.
    return png_image_write_to_file(&image, path.c_str(), 0, bytes.data(), 0, nullptr);
}
