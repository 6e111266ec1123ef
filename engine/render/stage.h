#pragma once

#include "engine/render/boards.h"
#include "engine/render/bodies.h"
#include "engine/render/camera_view.h"
#include "engine/render/contacts.h"
#include "engine/render/films.h"
#include "engine/render/overlay_view.h"
#include "engine/render/picture.h"
#include "engine/render/snapshot.h"
#include "engine/render/switches.h"

namespace Engine::Render {

class Daylight;

std::vector<std::uint8_t> WithoutAlpha(const std::vector<std::uint8_t>& rgba);

/// Everything of a picture that needs the library.
struct Picture::Stage {
    Stage(World& world, std::unique_ptr<Gpu> with);
    ~Stage();

    void Resize(Vec2 size, float scale);
    void Take(const RenderProfile& wanted);
    std::size_t TexturesWaiting() const { return tiles.Waiting() + light.Waiting(); }

    Memory OnGpu() const { return gpu->Thread().Wait(), Memory{gpu->TextureBytes(), gpu->meshBytes}; }

    bool IsBusy();                                                   // the GPU, with older pictures
    bool Draw(Figures& figures, std::vector<std::uint8_t>* read);    // false: it is
    void DrawTarget(Camera& camera, const Figures& figures);         // now, whatever the GPU does
    SnapshotRef Read(Camera& camera, const Figures& figures);        // the target's last picture, or a new one
    void Wait(const Snapshot& snapshot);
    void TakeSnapshots(bool waits);    // that have come
    void NextFrame();                  // whose pictures are new ones

private:
    /// Around each picture the owner of its camera may hide and show things for it alone.
    class Notice {
    public:
        Notice(Stage& stage, Camera* camera);
        ~Notice();

    private:
        Picture& picture;
        Camera* const camera;
    };
    struct Lens {
        Ref<const Camera> camera;
        std::unique_ptr<CameraView> view;
    };

    F::Material* Compiled(std::span<const std::uint8_t> package) { return gpu->Compiled(package); }

    /// How everything stands now, also for a camera that draws when it is told to. True: nothing is missing.
    bool Gather(bool all, const Figures& figures, const Camera* told = nullptr);
    void MakeRoom();
    void FindLightmaps();
    void TakeLight(const Patience& patience);    // that was worked out ahead
    void TakeBuildings();
    void TakeEyes(const Camera* told);

    void Light();    // the hour
    void Paint(const Hour& sky);
    void Listen(const Values& globals, const Switches& names);
    void Fit(Surroundings& around);    // to what a picture may cost
    void TakeMovers(Surroundings& around);
    void LightStreets(Surroundings& around, Vec3 eye, bool waits);
    std::vector<Burning> StreetLamps(const Air& air, Vec3 eye) const;
    void LightLamps(Surroundings& around, const Place& eye);
    std::vector<Burning> StandingLamps(const Air& air, Vec3 from) const;
    void Aim(Surroundings& around, const Place& eye);
    void Cast(SunMap& map, bool fine, bool above);
    static bool Reaches(const Box& box, std::span<const int> rooms, const Surroundings& around);
    void CastMoving(Body& body, int level, bool casts, Surroundings& around);
    void Enlighten(Surroundings& around, const Place& eye, bool waits);

    void Paint(Camera& camera, const Figures& figures);    // its target
    CameraView& ViewOf(const Camera& camera);
    Surroundings& Around(const CameraView& view, const Camera& camera);
    void Forget();
    void Thin(Glance& glance, std::span<Body* const> among) const;
    Drawable::Cost Choose(CameraView& view, const Camera& camera, std::uint64_t picture);    // what is drawn
    void Count(Body& body, const Camera& camera, std::uint64_t picture, Drawable::Cost& all);
    void Ground(const Body& body, Vec3 eye);
    void Shade(const Model& model, Vec3 eye);
    void TakePoses();
    void DrawFrame(bool seen, std::vector<std::uint8_t>* read);
    void SendOff();    // what was drawn
    void Read(std::vector<std::uint8_t>& rgb);

    World& world;
    std::unique_ptr<Gpu> gpu;
    F::Scene& scene;
    utils::Entity sky;
    F::MaterialInstance* skySurface;
    Finish skyFinish;
    Vec2 size;
    float scale = 1;

    bool openNooks = false;    // nothing darkens what lies below tables and cars

    Tiles tiles;
    LightStore light;
    MeshStore meshes;
    std::list<Surroundings> surroundings;    // the screen's first
    Workshop shop;
    std::vector<Vec3> stoodAt;    // the eyes, when they last moved
    F::Material& edges;
    ShownTextures textures;
    OverlayView overlays;
    Boards boards;
    Contacts contacts;
    Films films;
    Bodies bodies;
    std::vector<const Body*> grounded;    // those in view below whom it is darker
    struct Look {
        const CameraView* by = nullptr;
        std::uint32_t air = 0;
        Finish finish;
        std::uint64_t arranged = 0;
        bool operator==(const Look&) const = default;
    };
    Look look;
    std::uint64_t looks = 0;     // others than the last one: what doesn't move shows the same until the next
    std::size_t surfaces = 0;    // that bodies had in the last picture
    std::size_t wanted = 0;      // draws that it had, or would have had if there had been room

    CameraView screen;
    std::vector<Lens> lenses;    // cameras that have a target
    std::uint64_t frame = 1;
    struct Coming {
        std::shared_ptr<Snapshot> to;
        std::vector<std::uint8_t> rgba;
        std::atomic<bool> here = false;
    };
    std::list<Coming> coming;    // snapshots

    std::vector<F::Fence*> unfinished;        // pictures that the GPU still works at
    std::vector<Lightmap> lightmaps;          // of the models that are there
    const Lightmap* lightmapsOf = nullptr;    // the world's list of them: who writes a new one puts it elsewhere
    Vec3 lit{-1, 0, 0};                       // the hour and the range of its fog that everything is lit for
    Asset<Hours> litBy;
    double drawnAt = 0;
    Vec3 lastEye{};
    bool leapt = false;    // until all is there
};

}
