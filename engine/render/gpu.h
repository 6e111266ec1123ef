#pragma once

// The drawing library stays behind this header: only sources of this folder include it.
#include "engine/maths/bounds.h"
#include "engine/maths/colour.h"
#include "engine/render/gpu_picture.h"
#include "engine/render/own_thread.h"

#include <filament/Camera.h>
#include <filament/Engine.h>
#include <filament/Fence.h>
#include <filament/IndexBuffer.h>
#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/RenderTarget.h>
#include <filament/RenderableManager.h>
#include <filament/Renderer.h>
#include <filament/Scene.h>
#include <filament/SwapChain.h>
#include <filament/Texture.h>
#include <filament/TextureSampler.h>
#include <filament/TransformManager.h>
#include <filament/VertexBuffer.h>
#include <filament/View.h>
#include <filament/Viewport.h>
#include <math/mat4.h>
#include <math/vec3.h>
#include <math/vec4.h>
#include <utils/EntityManager.h>

#include <functional>
#include <span>
#include <unordered_map>
#include <unordered_set>

namespace Engine::Render {

namespace F = filament;
using F::math::float2, F::math::float3, F::math::float4, F::math::mat4f;

// The game is left-handed, the library right-handed. Mirroring z here, for every transform that goes in, is the only
// conversion: meshes stay as they are, since the library turns the faces of mirrored objects itself.
inline mat4f ToLibrary(const Affine& a)
{
    return mat4f(float4(a.x.x, a.x.y, -a.x.z, 0), float4(a.y.x, a.y.y, -a.y.z, 0), float4(a.z.x, a.z.y, -a.z.z, 0),
                 float4(a.origin.x, a.origin.y, -a.origin.z, 1));
}
inline mat4f CameraToLibrary(const Place& place) { return ToLibrary(Axes(place, {1, 1, -1})); }
inline float3 ToNumbers(Vec3 v) { return {v.x, v.y, v.z}; }

/// Owns the library's engine, counts what lives in it, and gives things back when no picture needs them any more.
class Gpu {
public:
    /// None when there is no display that answers: the library would end the process. A blind one needs none.
    static std::unique_ptr<Gpu> Create(void* nativeWindow, int width, int height, bool blind = false);
    ~Gpu();

    F::Engine& engine;
    F::Renderer& renderer;
    F::SwapChain* const swapChain;

    F::Material* Compiled(std::span<const std::uint8_t> package);

    template<class T> F::backend::BufferDescriptor Copy(const T* from, std::size_t count)
    {
        auto* kept = new std::vector<T>(from, from + count);    // until the driver has it
        return {kept->data(), count * sizeof(T),
                [](void*, std::size_t, void* v) { delete static_cast<std::vector<T>*>(v); }, kept};
    }
    /// A part of what others hold, too, until the driver has it.
    static F::backend::BufferDescriptor Part(const std::shared_ptr<const std::string>& of, std::size_t from,
                                             std::size_t bytes)
    {
        auto* kept = new std::shared_ptr<const std::string>(of);
        return {of->data() + from, bytes,
                [](void*, std::size_t, void* v) { delete static_cast<std::shared_ptr<const std::string>*>(v); }, kept};
    }
    F::IndexBuffer* Indices(const std::vector<std::uint32_t>& indices);
    F::Texture* Build(F::Texture::Builder& how);    // every texture: so we know what all of them take
    bool ReadsPacked() const;                       // pictures
    static F::Texture::InternalFormat FormatOf(GpuPicture::Use use, bool packed);
    void Send(const GpuPictureRef& picture, std::size_t size, int from, int rows, F::Texture& to, int layer = 0);
    F::Texture* NewTexture(const Engine::Texture& like);    // empty
    F::Texture* NewTarget(const Engine::Texture& like);     // to draw into; black
    F::Texture* Upload(const Engine::Texture& texture);
    F::Texture* Upload(const Engine::Texture& texture, std::shared_ptr<const void> lent);    // until the driver has it
    F::Texture* Upload(const GpuPictureRef& packed);
    void UploadRows(F::Texture& to, const Engine::Texture& from, int low, int high);

    utils::Entity NewEntity() { return utils::EntityManager::get().create(); }
    void Cover(utils::Entity entity, const F::MaterialInstance* with, std::uint8_t turn = 4);    // all of a picture
    void Move(utils::Entity entity, const Affine& place);

    /// The library draws here, since that takes as long as all else of a picture. Whoever touches anything of it waits.
    OwnThread& Thread() const { return *thread; }

    // The screen's picture is a frame; those of other cameras are drawn before it, or without one.
    bool Begin() { return inFrame = renderer.beginFrame(swapChain); }    // in its thread, as is End
    void End() { renderer.endFrame(), inFrame = false; }
    void Draw(const F::View& view);

    // The library keeps the handles of what it draws in a space of fixed size, and the game ends when that is full.
    static constexpr std::size_t Places = 7281;    // of that space: one for each thing, its joints, and each surface
    // What must stay free of it: for screens and smoke, for the surfaces of what shows, and for that before its shadow.
    static constexpr std::size_t Spare = 400, ForSurfaces = 1500, ForThings = 2400;
    F::MaterialInstance* NewSurface(const F::Material& of) { return taken++, of.createInstance(); }
    void Build(F::RenderableManager::Builder& how, utils::Entity entity, bool joints);
    std::size_t Taken() const { return taken; }
    bool HasRoom(std::size_t spare = Spare) const { return taken + spare < Places; }

    std::uint32_t Stamp() { return ++stamps; }    // never the same twice

    /// Destroyed after the picture that is being made; renderers and materials' instances before buffers and textures.
    void Release(utils::Entity entity);
    void Release(F::Texture* texture);
    void Release(F::MaterialInstance* surface);
    template<class T> void Release(T* thing)
    {
        if (thing) released.push_back([this, thing] { engine.destroy(thing); });
    }
    void Empty();    // between two pictures

    std::size_t TextureBytes() const;
    std::size_t meshBytes = 0;    // of models

private:
    Gpu(std::unique_ptr<OwnThread> thread, F::Engine& engine, void* nativeWindow, int width, int height);

    const std::unique_ptr<OwnThread> thread;
    bool inFrame = false;
    std::uint32_t stamps = 0;
    F::VertexBuffer* corners = nullptr;    // of a triangle larger than the picture
    F::IndexBuffer* order = nullptr;
    std::vector<utils::Entity> entities;
    std::size_t taken = 0;                                    // places
    std::unordered_map<std::uint32_t, std::size_t> places;    // of each thing
    std::vector<std::function<void()>> released;
    std::vector<F::Material*> materials;
    std::unordered_set<const F::Texture*> textures;
};

}
