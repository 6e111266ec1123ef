#include "tools/house_light/light_map.h"

#include <png.h>

#include <atomic>
#include <thread>

namespace HouseLight {

namespace {

constexpr float Sharpness = 5;           // how much less than the distance of other things light is smoothed
constexpr float Sharpest = 1 / 0.05f;    // metres
constexpr float Rim = 1.5f;              // texels around a surface that filters may touch

struct Corners {
    Vec2 a, ab, ac;
    float area;    // twice; negative for sides that nobody sees

    explicit Corners(const Surface& s) : a(s.map[0]), ab(s.map[1] - s.map[0]), ac(s.map[2] - s.map[0])
    {
        const auto& [p, q, r] = s.corners;
        area = (ab.x * ac.y - ab.y * ac.x) * (Dot(Cross(q - p, r - p), s.facing) < 0 ? -1.f : 1.f);
        sign = ab.x * ac.y - ab.y * ac.x;
    }
    Vec2 Find(Vec2 p) const
    {
        const Vec2 off = p - a;
        return {(off.x * ac.y - off.y * ac.x) / sign, (ab.x * off.y - ab.y * off.x) / sign};
    }

private:
    float sign;
};

struct Range {
    int x0, x1, y0, y1;

    Range(const Surface& s, int size, float more)
    {
        const auto& [a, b, c] = s.map;
        x0 = std::max(int(std::floor(std::min({a.x, b.x, c.x}) - more)), 0);
        y0 = std::max(int(std::floor(std::min({a.y, b.y, c.y}) - more)), 0);
        x1 = std::min(int(std::ceil(std::max({a.x, b.x, c.x}) + more)), size);
        y1 = std::min(int(std::ceil(std::max({a.y, b.y, c.y}) + more)), size);
    }
};

std::uint8_t Byte(float value, float noise) { return std::uint8_t(Hold(std::floor(value * 255 + noise), 0, 255)); }

void WritePicture(const std::string& path, int size, const std::vector<std::uint8_t>& pixels)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = image.height = png_uint_32(size);
    image.format = PNG_FORMAT_RGBA;
    if (!png_image_write_to_file(&image, path.c_str(), 0, pixels.data(), 0, nullptr))
        throw IoError(path + ": " + image.message);
}

}

void ForEach(int count, const std::function<void(int)>& deed)
{
    std::atomic<int> next = 0;
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < std::max(std::thread::hardware_concurrency(), 1u); i++)
        workers.emplace_back([&] {
            for (int k; (k = next++) < count;) deed(k);
        });
}

LightMap::LightMap(int size)
    : size(size),
      spots(std::size_t(size) * std::size_t(size)),
      points(spots.size()),
      normals(spots.size()),
      kinds(spots.size()),
      sun(spots.size()),
      direct(spots.size()),
      gathered(spots.size()),
      from(spots.size())
{}

void LightMap::Lay(const House& house, int model)
{
    std::vector<float> gaps(spots.size(), Rim);
    for (int i = 0; i < std::ssize(house.surfaces); i++)
        if (house.surfaces[std::size_t(i)].model == model) Draw(house, i);
    for (auto& texel : spots)
        std::stable_partition(texel.begin(), texel.end(), [](const Spot& spot) { return spot.surface >= 0; });
    for (std::size_t i = 0; i < spots.size(); i++)
        if (spots[i][0].surface >= 0) gaps[i] = 0;
    for (int i = 0; i < std::ssize(house.surfaces); i++)
        if (house.surfaces[std::size_t(i)].model == model) DrawRim(house, i, gaps);
    for (std::size_t i = 0; i < spots.size(); i++) {
        float count = 0;
        for (const Spot& spot : spots[i])
            if (spot.surface >= 0) {
                const Surface& surface = house.surfaces[std::size_t(spot.surface)];
                points[i] += surface.At(spot.u, spot.v), normals[i] += surface.NormalAt(spot.u, spot.v), count++;
            }
        if (count > 0) kinds[i] = Kind::Good;
        if (count > 0) points[i] = points[i] / count, normals[i] = Normal(normals[i]);
    }
}

/// Visits the used texels of a square, with the weights of a soft filter.
template<class Visit> void LightMap::Near(int texel, int reach, int stride, Visit visit) const
{
    static constexpr float Share[] = {0.4f, 0.24f, 0.06f};
    const int column = texel % size, row = texel / size;
    for (int v = -reach; v <= reach; v++)
        for (int u = -reach; u <= reach; u++) {
            const int x = column + u * stride, y = row + v * stride;
            if (x < 0 || y < 0 || x >= size || y >= size || !Used(y * size + x)) continue;
            visit(y * size + x, Share[std::abs(u)] * Share[std::abs(v)]);
        }
}

void LightMap::Draw(const House& house, int surface)
{
    const Surface& s = house.surfaces[std::size_t(surface)];
    const Corners corners(s);
    if (corners.area <= 1e-6f) return;
    const Range range(s, size, 0);
    for (int y = range.y0; y < range.y1; y++)
        for (int x = range.x0; x < range.x1; x++)
            for (int k = 0; k < Spots; k++) {
                const Vec2 at = corners.Find({float(x) + (k & 1 ? 0.75f : 0.25f), float(y) + (k & 2 ? 0.75f : 0.25f)});
                if (at.x >= 0 && at.y >= 0 && at.x + at.y <= 1)
                    spots[std::size_t(y * size + x)][std::size_t(k)] = {surface, at.x, at.y};
            }
}

/// Texels that lie beside a surface, but count when it is drawn, get the light of its nearest point.
void LightMap::DrawRim(const House& house, int surface, std::vector<float>& gaps)
{
    const Surface& s = house.surfaces[std::size_t(surface)];
    const Corners corners(s);
    if (corners.area <= 1e-6f) return;
    const Range range(s, size, Rim);
    for (int y = range.y0; y < range.y1; y++)
        for (int x = range.x0; x < range.x1; x++) {
            const std::size_t texel = std::size_t(y * size + x);
            const Vec2 middle{float(x) + 0.5f, float(y) + 0.5f};
            for (std::size_t k = 0; k < 3 && gaps[texel] > 0; k++) {
                const Vec2 a = s.map[k], way = s.map[(k + 1) % 3] - a;
                const Vec2 nearest = a + way * Hold01(Dot(middle - a, way) / std::max(Dot(way, way), 1e-9f));
                const float gap = Length(middle - nearest);
                if (gap >= gaps[texel]) continue;
                const Vec2 at = corners.Find(nearest) * 0.96f + Vec2{0.0133f, 0.0133f};    // off the very edge
                gaps[texel] = gap;
                spots[texel][0] = {surface, Hold01(at.x), Hold01(at.y)};
            }
        }
}

void LightMap::Fill(std::vector<Light>& light) const
{
    std::vector<Kind> now = kinds;
    std::vector<int> open;
    for (int i = 0; i < std::ssize(now); i++)
        if (now[std::size_t(i)] == Kind::Buried) open.push_back(i);
    for (int round = 0; round < 12; round++) {
        std::vector<std::pair<int, Light>> found;
        for (const int i : open) {
            Light sum;
            float count = 0;
            Near(i, 1, 1, [&](int k, float) {
                const std::size_t other = std::size_t(k);
                if (now[other] != Kind::Good || Dot(normals[other], normals[std::size_t(i)]) < 0.7f) return;
                if (Distance(points[other], points[std::size_t(i)]) < 0.5f) sum = sum + light[other], count++;
            });
            if (count > 0) found.emplace_back(i, sum * (1 / count));
        }
        if (found.empty()) break;
        for (const auto& [i, value] : found) light[std::size_t(i)] = value, now[std::size_t(i)] = Kind::Good;
        std::erase_if(open, [&](int i) { return now[std::size_t(i)] == Kind::Good; });
    }
}

void LightMap::Smooth(std::vector<Light>& light, int step) const
{
    if (step > 1) Spread(light, 1, step);
    Spread(light, 2, 1);
}

void LightMap::SmoothWell(std::vector<Light>& light, int step) const
{
    if (step > 1) Spread(light, 1, step);
    std::vector<Light> calm = light;    // a few rays tell little of what is near
    Spread(calm, 1, 2);
    for (std::size_t i = 0; i < light.size(); i++) light[i].nearness = calm[i].nearness;
    for (const int stride : {1, 2, 4}) Spread(light, stride, 1);
}

void LightMap::Spread(std::vector<Light>& light, int stride, int step) const
{
    const std::vector<Light> before = light;
    ForEach(size, [&](int row) {
        for (int i = row * size; i < (row + 1) * size; i++) {
            const std::size_t own = std::size_t(i);
            if (!Good(i)) continue;
            Light sum;
            float all = 0;
            Near(i, 2, stride, [&](int k, float weight) {
                const std::size_t other = std::size_t(k);
                if (!Good(k) || !Known(k, step)) return;
                const Vec3 off = points[other] - points[own];
                const float square = Dot(off, off), across = std::fabs(Dot(off, normals[own]));
                if (step > 1) {    // small things are known by few texels
                    if (Dot(normals[other], normals[own]) < 0.8f || square > 0.09f || across > 0.03f) weight *= 1e-4f;
                } else if (other != own) {
                    const float near =
                        std::min((before[own].nearness + before[other].nearness) / 2 * Sharpness, Sharpest);
                    if (Dot(normals[other], normals[own]) < 0.9f || across > 0.02f) return;
                    weight *= std::exp(-square * near * near);
                }
                sum = sum + before[other] * weight, all += weight;
            });
            if (all > 0) light[own] = sum * (1 / all);
        }
    });
}

void LightMap::Write(const std::string& path) const
{
    Random dice(1);
    std::vector<std::uint8_t> pixels;
    pixels.reserve(spots.size() * 4);
    for (std::size_t i = 0; i < spots.size(); i++) {
        const Light& light = gathered[i];
        for (const float part : {light.day.x / 2, light.day.y / 2, light.day.z / 2, light.lamps / 4})
            pixels.push_back(Used(int(i)) ? Byte(std::sqrt(std::max(part, 0.f)), dice.Between(0, 1))
                                          : 0);    // noise hides the steps
    }
    WritePicture(path + ".png", size, pixels);

    const int step = 4, small = size / step;
    pixels.clear();
    for (int y = 0; y < small; y++)
        for (int x = 0; x < small; x++) {
            Vec3 way;
            float all = 0;
            for (int k = 0; k < step * step; k++) {
                const std::size_t i = std::size_t((y * step + k / step) * size + x * step + k % step);
                way += from[i], all += Dot(gathered[i].day, One) / 3;
            }
            const float share = all > 0 ? Hold01(Length(way) / all) : 0;
            way = Normal(way);
            for (const float part : {way.x, way.y, way.z}) pixels.push_back(Byte((part + 1) / 2, 0.5f));
            pixels.push_back(Byte(share, 0.5f));
        }
    WritePicture(path + "-from.png", small, pixels);
}

}
