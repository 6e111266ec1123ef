#include "engine/render/body.h"
#include "engine/render/model.h"
#include "engine/render/skin.h"
#include "engine/render/sun_map.h"

// What bodies wear.
namespace Engine::Render {

namespace {

constexpr Colour WholePicture{1, 1, 0, 0};
const F::TextureSampler Smooth(F::TextureSampler::MinFilter::LINEAR, F::TextureSampler::MagFilter::LINEAR);

}

bool Body::HasOwn(int slot, const ModelFile& file) const
{
    const auto glow = drawable->values.Get("_EmissionColor", slot);    // what all of it has needs no piece of its own
    if (drawable->values.Get("_BaseColor", slot) ||
        (glow && glow != drawable->values.Get("_EmissionColor", Overrides::Everywhere)))
        return true;
    if (!drawable->materialChanges) return false;
    const MaterialRef worn = drawable->Materials()[std::size_t(slot)],
                      first = MaterialOf(file.materials[std::size_t(slot)]);
    const auto differs = [&](const char* name) { return worn->values.Get(name) != first->values.Get(name); };
    return differs("_BaseColor") || differs("_EmissionColor");
}

F::Material& Body::Surface(const Draw& draw) const
{
    if (draw.mesh->joints && draw.mesh->piece.look != Piece::Look::Clear) return *shop.person;
    const Workshop::Opaque& opaque = IsBaked(draw) ? shop.baked : shop.live;
    switch (draw.mesh->piece.look) {
    case Piece::Look::Clear: return *shop.clear;
    case Piece::Look::Masked: return *(shop.matteLeaves ? opaque.leaves : opaque.masked);
    default: return *(shop.matte ? opaque.plain : opaque.solid);
    }
}

const LightStore::Map* Body::Lightmap() const { return mappable ? shop.light.Find(model->lightmap) : nullptr; }

void Body::TakeLightmap(const Draw& draw)
{
    if (!IsBaked(draw)) return;
    draw.surface->setParameter("light", Lightmap()->colour, Smooth);
    draw.surface->setParameter("direction", Lightmap()->direction, Smooth);
    const Vec2 scale = model->lightmapScale, offset = model->lightmapOffset;
    draw.surface->setParameter("piece", float4(scale.x, scale.y, offset.x, offset.y));
}

/// Gives it a surface of its own.
void Body::Paint(Draw& draw)
{
    const Piece& piece = draw.mesh->piece;
    shop.dressed++, dressed++;
    draw.surface = shop.gpu.NewSurface(Surface(draw));
    draw.surface->setParameter("map", shop.tiles.Texture(piece.texture),
                               {F::TextureSampler::MinFilter::LINEAR_MIPMAP_LINEAR,
                                F::TextureSampler::MagFilter::LINEAR, F::TextureSampler::WrapMode::REPEAT});
    draw.surface->setParameter("twoSided", piece.look == Piece::Look::Solid ? 0.f : 1.f);
    if (piece.look != Piece::Look::Solid) draw.surface->setCullingMode(F::MaterialInstance::CullingMode::NONE);
    draw.shaded = 0;
    auto& renderables = shop.gpu.engine.getRenderableManager();
    renderables.setMaterialInstanceAt(renderables.getInstance(draw.entity), 0, draw.surface);
}

/// The library has room for a few thousand things at once: who has long been out of sight lends his.
void Body::Undress(Draw& draw)
{
    auto& renderables = shop.gpu.engine.getRenderableManager();
    renderables.setMaterialInstanceAt(renderables.getInstance(draw.entity), 0, Surface(draw).getDefaultInstance());
    shop.gpu.Release(std::exchange(draw.surface, nullptr)), shop.dressed--, dressed--;
}

void Body::TakeMaps(Draw& draw, const Air& air)
{
    const SunMaps& maps = *air.maps;
    draw.shaded = maps.version;
    for (const auto& [name, map] : {std::pair{"nearShade", &maps.near},
                                    {"farShade", &maps.far},
                                    {"movingShade", &maps.moving},
                                    {"aboveShade", &maps.above}})
        draw.surface->setParameter(name, map->Depths(), map->Sampler());
    if (!IsBaked(draw)) draw.surface->setParameter("lampsAbove", air.streets->Texture(), Smooth);
}

std::optional<Value> Body::Wanted(std::string_view name, int slot) const
{
    if (const auto value = drawable->values.Get(name, slot)) return value;
    if (slot < 0 || !drawable->materialChanges) return {};
    return drawable->Materials()[std::size_t(slot)]->values.Get(name);
}

void Body::Wear(Draw& draw, const Air& air, const Finish& finish)
{
    const bool dressed = draw.surface && draw.dressed == air.version;
    if (dressed && draw.finish != finish) {
        if (draw.finish.clear != finish.clear) Haze(*draw.surface, air.hour, finish);
        Grade(*draw.surface, air.hour, draw.finish = finish);
    }
    if (dressed) return;
    const bool outdated =
        draw.surface && draw.surface->getMaterial() != &Surface(draw);    // its lightmap has come, say
    if (outdated && !shop.gpu.HasRoom()) return;
    draw.dressed = air.version;
    if (outdated) Undress(draw);
    if (!draw.surface) Paint(draw);
    if (draw.shaded != air.maps->version) TakeMaps(draw, air);
    const Piece& piece = draw.mesh->piece;
    F::MaterialInstance& surface = *draw.surface;
    Grade(surface, air.hour, draw.finish = finish);
    Haze(surface, air.hour, finish);
    Dress(surface, air, {draw.room, draw.inside, draw.arriving, draw.box, IsBaked(draw), skin != nullptr});
    TakeLightmap(draw);

    const Value tint = Wanted("_BaseColor", piece.slot).value_or(Colour{});
    const Value light = Wanted("_EmissionColor", piece.slot).value_or(0);
    const float shown = Wanted("_EmissionShown", piece.slot).value_or(1).x;
    const Value glow(Vec3{light.x, light.y, light.z} * shown);
    const Hour& hour = air.hour;
    surface.setParameter("tint", float4(Linear(tint), tint.w));
    surface.setParameter("emission", Linear(glow));
    const float burn = air.buildings->IsDark(draw.room) ? 0 : model ? model->lamps : 1;
    surface.setParameter("glow", float2{hour.lampGlow * burn, skin ? 0 : hour.windowGlow});
    const auto smooth = Wanted("_Smoothness", piece.slot), metal = Wanted("_Metallic", piece.slot);
    surface.setParameter("polish", float2{smooth ? 1 - smooth->x : -1, metal ? metal->x : -1});
    const Value part = Wanted("_BaseMap_ST", piece.slot).value_or(WholePicture);
    surface.setParameter("cell", float4(part.x, part.y, part.z, 1 - part.y - part.w));    // our rows run downwards
    if (!skin) return;
    Value soft;
    for (const MaterialRef& material : skin->Materials())
        if (material->shader && !material->shader->softLight.empty())
            soft = drawable->values.Get(material->shader->softLight).value_or(Value{});
    surface.setParameter("soft", float4(soft.x, soft.y, soft.z, soft.w > 0 ? 1 / (soft.w * soft.w) : 1e9f));
}

}
