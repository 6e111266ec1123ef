#include "engine/render/films.h"

#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/render/camera_view.h"

namespace Engine::Render {

namespace {

using Kind = F::VertexBuffer::AttributeType;
constexpr auto Triangles = F::RenderableManager::PrimitiveType::TRIANGLES;

constexpr int LayerSize = 256, FirstLayers = 8, MostLayers = 128;
constexpr std::uint8_t AfterGlass = 5;    // panes behind smoke are drawn before it
constexpr float SunOnPieces = 0.85f;      // share of the sun that a puff gives back to all sides
constexpr float SunOnFlat = 0.5f;         // and a mark on the ground

struct FilmCorner {
    Vec3 position;
    Vec2 uv, uv2;
    std::array<std::uint8_t, 4> colour;
};

F::TextureSampler Smooth()
{
    return {F::TextureSampler::MinFilter::LINEAR_MIPMAP_LINEAR, F::TextureSampler::MagFilter::LINEAR,
            F::TextureSampler::WrapMode::REPEAT};
}

/// A picture of the layers' size, whatever size it had.
std::vector<std::uint8_t> Fitted(const Engine::Texture& from)
{
    if (from.Width() >= LayerSize * 2 && from.Height() >= LayerSize * 2) return Fitted(from.Halved());
    std::vector<std::uint8_t> pixels(LayerSize * LayerSize * 4, 255);
    const bool coloured = from.kind == Engine::Texture::Kind::Colour;
    std::uint8_t* to = pixels.data();
    for (int y = 0; y < LayerSize; y++)
        for (int x = 0; x < LayerSize; x++, to += 4) {
            const std::uint8_t* at = from.At(x * from.Width() / LayerSize, y * from.Height() / LayerSize);
            if (coloured) std::copy_n(at, 4, to);
            else to[3] = *at;
        }
    return pixels;
}

}

Films::Films(Gpu& gpu, F::Material& sprite, F::Material& film, F::Scene& scene)
    : gpu(gpu), film(film), scene(scene), loans(gpu), entity(gpu.NewEntity()), surface(gpu.NewSurface(sprite))
{
    pictures.emplace_back("", Engine::Texture(Engine::Texture::Kind::Coverage, 1, 1, {255}));
}

Films::~Films()
{
    for (auto& [model, sheet] : sheets) Drop(sheet);
    gpu.Release(entity);
    gpu.Release(surface);
    gpu.Release(corners);
    gpu.Release(order);
    gpu.Release(layers);
}

/// Most scenes never need them.
void Films::MakeSprites()
{
    using Corner = Sprites::Corner;
    constexpr std::uint8_t stride = sizeof(Corner);
    corners = F::VertexBuffer::Builder()
                  .vertexCount(Sprites::Most * 4)
                  .bufferCount(1)
                  .attribute(F::POSITION, 0, Kind::FLOAT3, offsetof(Corner, position), stride)
                  .attribute(F::UV0, 0, Kind::SHORT2, offsetof(Corner, uv), stride)
                  .attribute(F::COLOR, 0, Kind::UBYTE4, offsetof(Corner, colour), stride)
                  .attribute(F::CUSTOM0, 0, Kind::UBYTE4, offsetof(Corner, facing), stride)
                  .attribute(F::CUSTOM1, 0, Kind::UBYTE4, offsetof(Corner, around), stride)
                  .attribute(F::CUSTOM2, 0, Kind::UBYTE4, offsetof(Corner, worn), stride)
                  .normalized(F::COLOR)
                  .normalized(F::CUSTOM0)
                  .normalized(F::CUSTOM1)
                  .normalized(F::CUSTOM2)
                  .build(gpu.engine);
    order = F::IndexBuffer::Builder()
                .indexCount(Sprites::Most * 6)
                .bufferType(F::IndexBuffer::IndexType::USHORT)
                .build(gpu.engine);
    F::RenderableManager::Builder(1)
        .boundingBox({{0, 0, 0}, {1, 1, 1}})
        .culling(false)
        .castShadows(false)
        .receiveShadows(false)
        .priority(AfterGlass)
        .geometry(0, Triangles, corners, order)
        .material(0, surface)
        .build(gpu.engine, entity);
    gpu.engine.getTransformManager().create(entity);
    gpu.Move(entity, {});
}

Drawable::Cost Films::Show(const Camera& camera, const Setting& setting, std::uint64_t picture)
{
    const Marker timing("Picture.Films");
    Lay(camera, setting, picture);
    Drawable::Cost cost;
    if (sprites.Count()) Breathe(*surface, setting), cost = {std::uint32_t(sprites.Count()) * 2, 1};
    std::erase_if(sheets, [&](const auto& entry) {
        const bool gone = !entry.second.model || !entry.second.model->film;
        if (gone) Drop(entry.second);
        return gone;
    });
    const View sees = camera.Sees();
    for (MadeModel* model : camera.world.All<MadeModel>(true)) {
        if (!model->film || !model->mesh) continue;
        Sheet& sheet = sheets[model];
        sheet.model = *model;
        const bool seen = model->Live() && !model->hidden && (camera.layers >> model->object.layer & 1) &&
                          sees.MayShow(model->Bounds());
        const auto layer = seen ? LayerOf(model->film->picture) : std::nullopt;
        const bool on = layer.has_value();
        if (on) {
            Take(sheet, *layer, setting);
            model->seenIn = picture;
            cost.draws++;
            for (std::size_t part = 0; part < sheet.mesh->Parts(); part++)
                cost.triangles += std::uint32_t(sheet.mesh->Indices(part) / 3);
        }
        if (on != sheet.shown) on ? scene.addEntity(sheet.entity) : scene.remove(sheet.entity);
        sheet.shown = on;
    }
    return cost;
}

/// Lets everybody lay out his pieces, and sends them off.
void Films::Lay(const Camera& camera, const Setting& setting, std::uint64_t picture)
{
    constexpr std::size_t size = Sprites::Most * 4 * sizeof(Sprites::Corner);
    Loans::Loan* memory = nullptr;
    const View sees{camera.object.WorldPlace(), camera.fieldOfView, camera.Aspect(), camera.closest,
                    camera.farthest + CameraView::Above};
    sprites.Begin({}, {});
    for (Effect* effect : camera.world.All<Effect>()) {
        if (!effect->Live() || effect->hidden || !(camera.layers >> effect->object.layer & 1)) continue;
        const Box box = effect->Bounds();
        if (!sees.MayShow(box)) continue;
        static const Film plain;
        const Film& worn = effect->film ? *effect->film : plain;
        const auto layer = LayerOf(worn.picture);
        if (!layer) continue;
        if (!memory) {
            memory = &loans.Find(size);
            sprites.Begin({camera.object.WorldPlace(), camera.fieldOfView}, memory->As<Sprites::Corner>());
        }
        const std::size_t before = sprites.Count();
        sprites.Wear(DressFor(worn, *layer, setting, box));
        effect->Draw(sprites);
        if (sprites.Count() > before) effect->seenIn = picture;
    }
    const std::size_t count = sprites.Count();
    if (count && !corners) MakeSprites();
    if (shown != (count > 0)) count ? scene.addEntity(entity) : scene.remove(entity);
    shown = count > 0;
    if (!count) return;
    Loans::Loan& indices = loans.Find(Sprites::Most * 6 * sizeof(std::uint16_t));
    sprites.Sort(indices.As<std::uint16_t>());
    corners->setBufferAt(gpu.engine, 0, loans.Send(*memory, count * 4 * sizeof(Sprites::Corner)));
    order->setBuffer(gpu.engine, loans.Send(indices, count * 6 * sizeof(std::uint16_t)));
    auto& renderables = gpu.engine.getRenderableManager();
    renderables.setGeometryAt(renderables.getInstance(entity), 0, Triangles, 0, count * 6);
}

Sprites::Dress Films::DressFor(const Film& worn, int layer, const Setting& setting, const Box& box)
{
    Sprites::Dress dress;
    dress.cells = std::max(worn.cells, 1);
    dress.worn = {std::uint8_t(layer), std::uint8_t(worn.adds ? 0 : 255), std::uint8_t(worn.relief ? 255 : 0),
                  Sprites::Byte(worn.heat)};
    const auto root = [](float light) { return Sprites::Byte(std::sqrt(std::max(light, 0.f)) / 2); };
    if (worn.glow > 0) {    // its bright parts are those that face the viewer
        dress.around = {root(worn.glow), root(worn.glow), root(worn.glow), 0};
        dress.toLight = {};
        return dress;
    }
    const int room = setting.air.buildings->At(box.centre);
    const Arriving arriving = setting.air.buildings->LightAt(room, box.centre);
    const float3 light = AllAround(setting.air, arriving, room) + FromLamps(setting.air, arriving, room, box);
    const bool sunny = HasSun(setting.air, room);
    dress.around = {root(light.x), root(light.y), root(light.z), std::uint8_t(sunny ? 255 * SunOnPieces : 0)};
    dress.toLight = Normal(Up + setting.air.hour.toSun * (sunny ? 2 : 0));
    return dress;
}

void Films::Breathe(F::MaterialInstance& to, const Setting& setting) const
{
    const Hour& h = setting.air.hour;
    to.setParameter("pictures", layers, Smooth());
    to.setParameter("sunLight", ToNumbers(h.sunLight));
    Haze(to, h, setting.finish);
    Grade(to, h, setting.finish);
}

std::optional<int> Films::LayerOf(const std::string& picture)
{
    if (!layers) MakeLayers(FirstLayers);
    const auto found = std::ranges::find(pictures, picture, &std::pair<std::string, Asset<Texture>>::first);
    if (found != pictures.end()) return int(found - pictures.begin());
    if (!Prepare<Engine::Texture>(picture)) return {};
    auto read = Load<Engine::Texture>(picture);
    if (!read) return 0;
    if (pictures.size() == MostLayers) {
        Log::Error("there are too many pictures of particles: this one stays white");
        return 0;
    }
    pictures.emplace_back(picture, std::move(read));
    if (int(pictures.size()) > room) MakeLayers(room * 2);
    else WriteLayer(int(pictures.size()) - 1), layers->generateMipmaps(gpu.engine);
    return int(pictures.size()) - 1;
}

void Films::MakeLayers(int count)
{
    gpu.Release(layers);
    room = count;
    layers = gpu.Build(F::Texture::Builder()
                           .width(LayerSize)
                           .height(LayerSize)
                           .depth(std::uint32_t(count))
                           .levels(0xff)
                           .sampler(F::Texture::Sampler::SAMPLER_2D_ARRAY)
                           .format(F::Texture::InternalFormat::RGBA8));
    for (int layer = 0; layer < int(pictures.size()); layer++) WriteLayer(layer);
    layers->generateMipmaps(gpu.engine);
}

void Films::WriteLayer(int layer)
{
    auto* kept =
        new std::vector<std::uint8_t>(Fitted(*pictures[std::size_t(layer)].second));    // until the driver has it
    layers->setImage(gpu.engine, 0, 0, 0, std::uint32_t(layer), LayerSize, LayerSize, 1,
                     {kept->data(), kept->size(), F::Texture::Format::RGBA, F::Texture::Type::UBYTE,
                      [](void*, std::size_t, void* v) { delete static_cast<std::vector<std::uint8_t>*>(v); }, kept});
}

void Films::Take(Sheet& sheet, int layer, const Setting& setting)
{
    const MadeModel& model = *sheet.model;
    if (sheet.mesh != model.mesh || sheet.makes != model.mesh->Makes()) {
        Drop(sheet);
        sheet = {.model = sheet.model, .mesh = model.mesh, .makes = model.mesh->Makes()};
        Build(sheet);
    }
    if (sheet.changes != sheet.mesh->Changes() && sheet.mesh->IsReadable()) Fill(sheet);
    sheet.changes = sheet.mesh->Changes();
    gpu.Move(sheet.entity, model.object.ToWorld());

    const Film& worn = *model.film;
    const Vec3 at = model.Bounds().centre;
    const int room = setting.air.buildings->At(at);
    const bool sunny = worn.glow <= 0 && HasSun(setting.air, room);
    const Value tint = model.values.Get("_BaseColor").value_or(Colour{});
    const auto steps = float(-worn.nearer);
    F::MaterialInstance& to = *sheet.surface;
    to.setCullingMode(worn.twoSided ? F::MaterialInstance::CullingMode::NONE : F::MaterialInstance::CullingMode::BACK);
    to.setPolygonOffset(steps, steps);
    to.setParameter("layer", float(layer));
    to.setParameter("tint", float4(Linear(tint), tint.w));
    to.setParameter("covers", worn.adds ? 0.f : 1.f);
    to.setParameter("ages", worn.ages ? 1.f : 0.f);
    to.setParameter("cracked", worn.cracks ? 1.f : 0.f);
    to.setParameter("now", float(model.world.clock.Now()));
    to.setParameter("arriving", worn.glow > 0 ? float3(worn.glow)
                                              : AllAround(setting.air, setting.air.buildings->LightAt(room, at), room));
    Breathe(to, setting);
    to.setParameter("sunLight", sunny ? ToNumbers(setting.air.hour.sunLight * SunOnFlat) : float3(0));
}

void Films::Build(Sheet& sheet)
{
    constexpr std::uint8_t stride = sizeof(FilmCorner);
    std::vector<std::uint32_t> all;
    for (const auto& part : sheet.mesh->parts) all.insert(all.end(), part.begin(), part.end());
    if (all.empty()) all.resize(3);    // a buffer holds something
    sheet.entity = gpu.NewEntity();
    sheet.surface = gpu.NewSurface(film);
    sheet.corners = F::VertexBuffer::Builder()
                        .vertexCount(std::uint32_t(std::max<std::size_t>(sheet.mesh->Corners(), 1)))
                        .bufferCount(1)
                        .attribute(F::POSITION, 0, Kind::FLOAT3, offsetof(FilmCorner, position), stride)
                        .attribute(F::UV0, 0, Kind::FLOAT2, offsetof(FilmCorner, uv), stride)
                        .attribute(F::UV1, 0, Kind::FLOAT2, offsetof(FilmCorner, uv2), stride)
                        .attribute(F::COLOR, 0, Kind::UBYTE4, offsetof(FilmCorner, colour), stride)
                        .normalized(F::COLOR)
                        .build(gpu.engine);
    sheet.order = gpu.Indices(all);
    F::RenderableManager::Builder(1)
        .boundingBox({{0, 0, 0}, {1, 1, 1}})
        .culling(false)
        .castShadows(false)
        .receiveShadows(false)
        .geometry(0, Triangles, sheet.corners, sheet.order)
        .material(0, sheet.surface)
        .build(gpu.engine, sheet.entity);
    gpu.engine.getTransformManager().create(sheet.entity);
}

void Films::Fill(Sheet& sheet)
{
    const Mesh& mesh = *sheet.mesh;
    const std::size_t bytes = mesh.positions.size() * sizeof(FilmCorner);
    if (!bytes) return;
    Loans::Loan& memory = loans.Find(bytes);
    const std::span<FilmCorner> to = memory.As<FilmCorner>();
    for (std::size_t i = 0; i < mesh.positions.size(); i++)
        to[i] = {mesh.positions[i], mesh.uv.empty() ? Vec2{} : mesh.uv[i], mesh.uv2.empty() ? Vec2{} : mesh.uv2[i],
                 mesh.colours.empty() ? std::array<std::uint8_t, 4>{255, 255, 255, 255} : mesh.colours[i]};
    sheet.corners->setBufferAt(gpu.engine, 0, loans.Send(memory, bytes));
}

void Films::Drop(const Sheet& sheet)
{
    if (!sheet.corners) return;
    scene.remove(sheet.entity);
    gpu.Release(sheet.entity);
    gpu.Release(sheet.surface);
    gpu.Release(sheet.corners);
    gpu.Release(sheet.order);
}

}
