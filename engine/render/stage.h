#pragma once

#include "engine/render/body.h"
#include "engine/render/contacts.h"
#include "engine/render/overlay_view.h"
#include "engine/render/picture.h"
#include "engine/render/sun_map.h"
#include "engine/render/switches.h"

#include <unordered_set>

namespace Engine::Render {

class Camera;
class Daylight;
class Interior;

/// Everything of a picture that needs the library.
struct Picture::Stage {
    Stage(World& world, std::unique_ptr<Gpu> with);
    ~Stage();

    void Resize(Vec2 size, float scale);
    void Take(const RenderProfile& wanted);
    std::size_t TexturesWaiting() const { return tiles.Waiting() + light.Waiting(); }
    bool Draw(Figures& figures, std::vector<std::uint8_t>* read);    // false: the GPU is busy with older pictures

private:
    struct Target {
        F::Texture *colours = nullptr, *depths = nullptr;
        F::RenderTarget* target = nullptr;
    };

    F::Material* Compiled(std::span<const std::uint8_t> package) { return gpu->Compiled(package); }
    void MakeSky(F::Material& material);
    void MakeTarget(std::uint32_t width, std::uint32_t height);
    void TakeLight(const Patience& patience);                // that was worked out ahead
    bool Gather(float seconds, const Patience& patience);    // who is there, and where; true: nothing is missing
    void Light(const Camera* camera);                        // the hour and the lamps
    void Paint(const Hour& sky);
    void LightLamps(const Place& eye);
    void Listen(const Values& globals, const Switches& names);
    void Aim(const Camera& camera);       // the lens and the maps of shadows
    void Cast(SunMap& map, bool fine);    // what stands still
    void CastMoving(Body& body, int level, bool seen);
    void Choose(const Camera& camera, Figures& figures);    // what is drawn
    bool Replace(Vec3 eye);
    bool HasTwin(const Piece& piece) const;
    bool IsDue(const Body::Draw& draw, Vec3 eye) const;
    bool IsDue(const Body& body, const Camera& camera) const;
    bool Sees(int room, const Box& box, bool walls = false) const;
    bool SeesAny(std::span<const int> of, const Box& box) const;
    bool IsBehindHouse(const Box& box) const;
    bool SeesPart(const Body& body, const Body::Draw& draw) const;
    void Ground(const Body& body);
    int LevelOf(const Body& body, const Camera& camera) const;
    bool IsBusy();
    void Read(std::vector<std::uint8_t>& rgb);

    World& world;
    std::unique_ptr<Gpu> gpu;
    F::Scene& scene;
    F::View& view;
    utils::Entity cameraEntity, sky;
    F::Camera& lens;
    F::MaterialInstance* skySurface;
    F::VertexBuffer* skyCorners;
    F::IndexBuffer* skyOrder;
    Target target;
    std::uint32_t targetWidth = 0, targetHeight = 0;
    Vec2 size;
    float scale = 1;

    bool openNooks = false;    // nothing darkens what lies below tables and cars

    Tiles tiles;
    LightStore light;
    MeshStore meshes;
    SunMaps maps;
    Air air;
    Workshop shop;
    OverlayView overlays;
    Contacts contacts;
    std::unordered_map<const Drawable*, std::unique_ptr<Body>> bodies;

    Box house, core;    // all of them; what nobody sees through
    struct Glance {
        Vec3 eye;
        View whole;
        bool outdoors, closed, around;    // closed: nobody looks into the house; around: not on its terrace
    };
    std::optional<Glance> glance;    // of the camera whose picture is made
    struct RoomSight {
        std::size_t first, walls, end;    // of its views; from `walls` on only those show
    };
    std::vector<View> views;
    std::vector<RoomSight> sights;                                // into each room, out of doors first
    std::unordered_set<const Drawable*> replaceable, replaced;    // by coarse models that stand in
    bool movers = false;                                          // something casts that moves
    std::vector<F::Fence*> unfinished;                            // pictures that the GPU still works at
    Vec3 sunAimed, lampsFrom;
    Vec3 lit{-1, 0, 0};    // the hour and the range of its fog that everything is lit for
    double drawnAt = 0;
    const Probes* probes = nullptr;    // that everything takes its light from
};

}
