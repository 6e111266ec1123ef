#include "engine/render/gpu.h"

#include "engine/core/log.h"
#include "engine/render/native_window.h"

#include <cstdlib>
#include <thread>
#include <unistd.h>

namespace Engine::Render {

constexpr std::size_t Many = 2000;            // draws: a whole part of the town
static thread_local bool creating = false;    // the library's engine

namespace {

std::size_t BitsOf(F::Texture::InternalFormat format)    // a pixel
{
    switch (format) {
    case F::Texture::InternalFormat::ETC2_RGB8:
    case F::Texture::InternalFormat::ETC2_SRGB8: return 4;
    case F::Texture::InternalFormat::ETC2_EAC_RGBA8:
    case F::Texture::InternalFormat::R8: return 8;
    default: return 32;
    }
}

}

}

/// The library makes a worker for every second core, and wakes them several times in each picture, which takes the main
/// thread longer than they help it. So it hears of as many cores as give one.
[[gnu::weak]] unsigned int std::thread::hardware_concurrency() noexcept
{
    return Engine::Render::creating ? 2 : unsigned(std::max(sysconf(_SC_NPROCESSORS_ONLN), 1L));
}

namespace Engine::Render {

std::unique_ptr<Gpu> Gpu::Create(void* nativeWindow, int width, int height, bool blind)
{
    if (!blind && !DisplayAnswers()) return nullptr;
    // Mesa's software driver offers to read back what it draws, and returns garbage for it.
    setenv("MESA_EXTENSION_OVERRIDE", "-GL_EXT_shader_framebuffer_fetch -GL_EXT_shader_framebuffer_fetch_non_coherent",
           0);
    auto thread = std::make_unique<OwnThread>();
    F::Engine* engine = nullptr;
    thread->Do([&] {    // only the thread that makes it may draw
        creating = true;
        engine = F::Engine::create(blind ? F::Engine::Backend::NOOP : F::Engine::Backend::OPENGL);
        creating = false;
    });
    if (!engine) return nullptr;
    return std::unique_ptr<Gpu>(new Gpu(std::move(thread), *engine, nativeWindow, width, height));
}

Gpu::Gpu(std::unique_ptr<OwnThread> drawing, F::Engine& engine, void* nativeWindow, int width, int height)
    : engine(engine),
      renderer(*engine.createRenderer()),
      swapChain(nativeWindow ? engine.createSwapChain(nativeWindow, F::SwapChain::CONFIG_READABLE)
                             : engine.createSwapChain(std::uint32_t(width), std::uint32_t(height),
                                                      F::SwapChain::CONFIG_READABLE)),
      thread(std::move(drawing))
{}

Gpu::~Gpu()
{
    Release(corners);
    Release(order);
    Empty();
    for (F::Material* material : materials) engine.destroy(material);
    engine.destroy(&renderer);
    engine.destroy(swapChain);
    F::Engine* last = &engine;
    thread->Do([&] { F::Engine::destroy(&last); });
}

void Gpu::Draw(const F::View& view)
{
    thread->Do([&] { inFrame ? renderer.render(&view) : renderer.renderStandaloneView(&view); });
}

F::Material* Gpu::Compiled(std::span<const std::uint8_t> package)
{
    F::Material* made = F::Material::Builder().package(package.data(), package.size()).build(engine);
    materials.push_back(made);
    return made;
}

F::IndexBuffer* Gpu::Indices(const std::vector<std::uint32_t>& indices)
{
    const bool small = std::all_of(indices.begin(), indices.end(), [](std::uint32_t i) { return i < 0xffff; });
    auto* buffer = F::IndexBuffer::Builder()
                       .indexCount(std::uint32_t(indices.size()))
                       .bufferType(small ? F::IndexBuffer::IndexType::USHORT : F::IndexBuffer::IndexType::UINT)
                       .build(engine);
    if (!small) return buffer->setBuffer(engine, Copy(indices.data(), indices.size())), buffer;
    const std::vector<std::uint16_t> halves(indices.begin(), indices.end());
    buffer->setBuffer(engine, Copy(halves.data(), halves.size()));
    return buffer;
}

F::Texture* Gpu::Build(F::Texture::Builder& how)
{
    F::Texture* made = how.build(engine);
    textures.insert(made);
    return made;
}

F::Texture::InternalFormat Gpu::FormatOf(GpuPicture::Use use, bool packed)
{
    using Format = F::Texture::InternalFormat;
    if (use == GpuPicture::Use::Light) return packed ? Format::ETC2_EAC_RGBA8 : Format::RGBA8;
    if (use == GpuPicture::Use::Screens) return packed ? Format::ETC2_RGB8 : Format::RGBA8;
    return packed ? Format::ETC2_SRGB8 : Format::SRGB8_A8;
}

/// The other formats that phones may know are no choice: the library says of them that every GPU reads them.
bool Gpu::ReadsPacked() const
{
    return F::Texture::isTextureFormatSupported(engine, FormatOf(GpuPicture::Use::Colours, true)) &&
           F::Texture::isTextureFormatSupported(engine, FormatOf(GpuPicture::Use::Light, true));
}

/// Rows of one of its sizes; packed ones go whole.
void Gpu::Send(const GpuPictureRef& picture, std::size_t number, int from, int rows, F::Texture& to, int layer)
{
    using Pixels = F::Texture::PixelBufferDescriptor;
    using Packed = F::Texture::CompressedType;
    const GpuPicture::Size& size = picture->sizes[number];
    const std::size_t row = size.bytes.size() / std::size_t(size.height);
    const std::uint8_t* bytes = size.bytes.data() + std::size_t(from) * row;
    const std::size_t count = picture->packed ? size.bytes.size() : std::size_t(rows) * row;
    const auto letGo = [](void*, std::size_t, void* kept) { delete static_cast<GpuPictureRef*>(kept); };
    auto* kept = new GpuPictureRef(picture);    // until the driver has it
    constexpr Packed types[] = {Packed::ETC2_SRGB8, Packed::ETC2_EAC_RGBA8, Packed::ETC2_RGB8};
    const Packed type = types[std::size_t(picture->use)];
    Pixels pixels = picture->packed
                        ? Pixels(bytes, count, type, std::uint32_t(count), letGo, kept)
                        : Pixels(bytes, count, F::Texture::Format::RGBA, F::Texture::Type::UBYTE, letGo, kept);
    const auto width = std::uint32_t(size.width), height = std::uint32_t(rows), y = std::uint32_t(from);
    if (to.getTarget() == F::Texture::Sampler::SAMPLER_2D)
        to.setImage(engine, number, 0, y, width, height, std::move(pixels));
    else to.setImage(engine, number, 0, y, std::uint32_t(layer), width, height, 1, std::move(pixels));
}

/// As phones keep them; a driver in software may unpack what comes compressed.
std::size_t Gpu::TextureBytes() const
{
    std::size_t bits = 0;
    for (const F::Texture* texture : textures)
        for (std::size_t level = 0; level < texture->getLevels(); level++)
            bits += texture->getWidth(level) * texture->getHeight(level) * texture->getDepth() *
                    BitsOf(texture->getFormat());
    return bits / 8;
}

F::Texture* Gpu::NewTexture(const Engine::Texture& like)
{
    const bool coverage = like.kind == Engine::Texture::Kind::Coverage;
    return Build(F::Texture::Builder()
                     .width(std::uint32_t(like.Width()))
                     .height(std::uint32_t(like.Height()))
                     .levels(like.shrinks ? 0xff : 1)
                     .format(coverage ? F::Texture::InternalFormat::R8 : F::Texture::InternalFormat::RGBA8));
}

F::Texture* Gpu::NewTarget(const Engine::Texture& like)
{
    using Usage = F::Texture::Usage;
    const int width = like.Width(), height = like.Height();
    F::Texture* made = Build(F::Texture::Builder()
                                 .width(std::uint32_t(width))
                                 .height(std::uint32_t(height))
                                 .levels(like.shrinks ? 0xff : 1)
                                 .format(F::Texture::InternalFormat::RGBA8)
                                 .usage(Usage::COLOR_ATTACHMENT | Usage::SAMPLEABLE | Usage::UPLOADABLE));
    auto* black = new std::vector<std::uint32_t>(std::size_t(width) * std::size_t(height), 0xff000000);
    made->setImage(engine, 0,
                   {black->data(), black->size() * 4, F::Texture::Format::RGBA, F::Texture::Type::UBYTE,
                    [](void*, std::size_t, void* v) { delete static_cast<std::vector<std::uint32_t>*>(v); }, black});
    return made;
}

void Gpu::Cover(utils::Entity entity, const F::MaterialInstance* with, std::uint8_t turn)
{
    if (!corners) {
        corners = F::VertexBuffer::Builder()
                      .vertexCount(3)
                      .bufferCount(1)
                      .attribute(F::POSITION, 0, F::VertexBuffer::AttributeType::FLOAT4)
                      .build(engine);
        const float4 triangle[] = {{-1, -1, 1, 1}, {3, -1, 1, 1}, {-1, 3, 1, 1}};
        corners->setBufferAt(engine, 0, Copy(triangle, 3));
        order = Indices({0, 1, 2});
    }
    F::RenderableManager::Builder(1)
        .culling(false)
        .castShadows(false)
        .receiveShadows(false)
        .priority(turn)
        .geometry(0, F::RenderableManager::PrimitiveType::TRIANGLES, corners, order)
        .material(0, with)
        .build(engine, entity);
}

F::Texture* Gpu::Upload(const Engine::Texture& from)
{
    F::Texture* made = NewTexture(from);
    UploadRows(*made, from, 0, from.Height());
    return made;
}

F::Texture* Gpu::Upload(const Engine::Texture& from, std::shared_ptr<const void> lent)
{
    using Kept = std::shared_ptr<const void>;
    F::Texture* made = NewTexture(from);
    const bool coverage = from.kind == Engine::Texture::Kind::Coverage;
    const std::size_t bytes = std::size_t(from.Width()) * std::size_t(from.Height()) * std::size_t(from.Depth());
    made->setImage(engine, 0,
                   {from.At(0, 0), bytes, coverage ? F::Texture::Format::R : F::Texture::Format::RGBA,
                    F::Texture::Type::UBYTE, [](void*, std::size_t, void* v) { delete static_cast<Kept*>(v); },
                    new Kept(std::move(lent))});
    if (from.shrinks) made->generateMipmaps(engine);
    return made;
}

F::Texture* Gpu::Upload(const GpuPictureRef& packed)
{
    F::Texture* made = Build(F::Texture::Builder()
                                 .width(std::uint32_t(packed->sizes[0].width))
                                 .height(std::uint32_t(packed->sizes[0].height))
                                 .levels(std::uint8_t(packed->sizes.size()))
                                 .format(FormatOf(packed->use, true)));
    for (std::size_t i = 0; i < packed->sizes.size(); i++) Send(packed, i, 0, packed->sizes[i].height, *made);
    return made;
}

void Gpu::UploadRows(F::Texture& to, const Engine::Texture& from, int low, int high)
{
    if (low >= high) return;
    const bool coverage = from.kind == Engine::Texture::Kind::Coverage;
    const std::size_t bytes = std::size_t(from.Width()) * std::size_t(high - low) * std::size_t(from.Depth());
    auto* kept = new std::vector<std::uint8_t>(from.At(0, low), from.At(0, low) + bytes);
    to.setImage(engine, 0, 0, std::uint32_t(low), std::uint32_t(from.Width()), std::uint32_t(high - low),
                {kept->data(), bytes, coverage ? F::Texture::Format::R : F::Texture::Format::RGBA,
                 F::Texture::Type::UBYTE,
                 [](void*, std::size_t, void* v) { delete static_cast<std::vector<std::uint8_t>*>(v); }, kept});
    if (from.shrinks) to.generateMipmaps(engine);
}

void Gpu::Move(utils::Entity entity, const Affine& place)
{
    auto& transforms = engine.getTransformManager();
    transforms.setTransform(transforms.getInstance(entity), ToLibrary(place));
}

void Gpu::Release(utils::Entity entity) { entities.push_back(entity); }

void Gpu::Release(F::MaterialInstance* surface)
{
    if (surface) released.push_back([this, surface] { engine.destroy(surface), taken--; });
}

void Gpu::Build(F::RenderableManager::Builder& how, utils::Entity entity, bool joints)
{
    how.build(engine, entity);
    taken += places[entity.getId()] = joints ? 2 : 1;
}

void Gpu::Release(F::Texture* texture)
{
    if (texture) textures.erase(texture), released.push_back([this, texture] { engine.destroy(texture); });
}

/// The library has no room for two towns: a large one must be gone before the next comes.
void Gpu::Empty()
{
    const bool many = entities.size() > Many;
    for (const utils::Entity entity : entities) {
        engine.destroy(entity);
        if (const auto known = places.find(entity.getId()); known != places.end())
            taken -= known->second, places.erase(known);
        utils::EntityManager::get().destroy(entity);
    }
    entities.clear();
    for (const auto& destroy : released) destroy();
    released.clear();
    if (many) engine.flushAndWait();
}

}
