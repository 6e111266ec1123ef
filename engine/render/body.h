#pragma once

#include "engine/render/drawable.h"
#include "engine/render/hinges.h"
#include "engine/render/light_store.h"
#include "engine/render/mesh_store.h"
#include "engine/render/surroundings.h"
#include "engine/render/tiles.h"

#include <list>

namespace Engine::Render {

class Body;
class MadeModel;
class Model;
class Skeleton;
class Skin;

/// What bodies are made with and stand in.
struct Workshop {
    Gpu& gpu;
    Tiles& tiles;
    MeshStore& meshes;
    LightStore& light;
    struct Opaque {
        F::Material *solid, *masked;
        F::Material *plain, *leaves;    // instead of those where they are to be matte
    };
    Opaque live, baked;    // without and with a lightmap
    F::Material *clear, *person, *caster;
    bool matte = false, matteLeaves = false;
    F::Scene& scene;
    std::list<Surroundings>& surroundings;    // of all cameras
    RenderProfile profile;

    Buildings buildings;

    struct Eye {
        Vec3 at;
        float reach;    // metres within which it sees people finely
    };
    std::vector<Eye> eyes;          // of all cameras
    std::uint64_t eyesMoved = 0;    // in that moment, by more than a step
    struct Ruler {
        Box box;
        bool twin = false, measured = false;
        int away = 0;    // of its finer pieces: the plain twin shows until they are back
    };
    std::unordered_map<std::string, Ruler> rulers;       // nodes with plain twins: both measure to the full one's box
    std::unordered_map<std::string, std::string> far;    // people's files for those far off; empty: there is none
    std::size_t dressed = 0;                             // draws with a surface
    std::uint64_t moment = 0;                            // things may stand elsewhere in the next one
    struct Posed {
        utils::Entity entity;
        std::size_t first, count;    // of the joints
    };
    std::vector<Posed> posed;    // since something was drawn: who draws lets the library know
    std::vector<mat4f> joints;
    std::vector<Body*> woken;      // since they were last asked
    bool regrouped = true;         // somebody came into or out of play, or began to move
    std::uint64_t arranged = 0;    // so often has something that stands still changed what others show

    void ShadowsChanged()    // of something that stands still
    {
        for (Surroundings& around : surroundings) around.newShadows = true;
    }
    void LampsChanged()
    {
        for (Surroundings& around : surroundings) around.newLamps = true;
    }
};

/// A drawable as the GPU knows it: a few draws, each with its surface and its shadow.
class Body {
public:
    Body(Workshop& shop, Drawable& drawable);
    ~Body();
    Body(const Body&) = delete;

    /// Takes over what its object, file and values say. False while workers still prepare what it looks like.
    bool Follow(float seconds, const Patience& patience);
    bool IsOverlooked() const { return compared != shop.moment; }    // it may look different by now
    void Compare();    // with what its drawable says; begins anew where they differ
    void Burn();       // as brightly as its lamps do now

    static Body* Of(const Drawable& drawable) { return drawable.body; }    // none before its first picture
    void Wake();                                                           // something about it has changed
    void Regroup();                                                        // so that others take notice
    bool MayRest() const;                                                  // from now on it is only asked now and then
    bool awake = true;
    int group = -1;              // where it rests
    int party = -1;              // with which it moves out of sight
    std::uint64_t chosen = 0;    // in that choice of what may show

    /// Of a building: its outside is there twice, in small parts for those within and a storey at once for those around.
    enum class Outer : std::uint8_t { No, Part, Shell };

    bool IsFinished() const { return finished; }
    bool IsKnown();    // workers have read its files, and what its pictures are
    bool MayRide() const;
    bool IsRewritten() const;    // by code
    bool late = false;           // it rides with a party, and stands here as it did when it was last looked at
    void CatchUp();
    bool Casts() const { return drawable && drawable->Live() && drawable->castsShadow && !drawable->hidden; }
    bool CastsOnce() const { return still && !varies; }

    struct Draw {
        GpuMesh* mesh;
        int level;                                 // of a person, 0: the finest
        int room = Rooms::Outdoors;                // whose light it has, of all buildings
        float inside = 0;                          // share of that light; the rest comes from out of doors
        Arriving arriving{};                       // from probes
        utils::Entity entity{}, caster{};          // the second only while a map of shadows shows it
        F::MaterialInstance* surface = nullptr;    // once it has been seen
        Box box{};                                 // in the world
        Workshop::Ruler* ruler = nullptr;          // none: it shows from any distance
        std::uint32_t dressed = 0;                 // for that version of the air
        std::uint32_t shaded = 0;                  // with that version of the maps
        Finish finish{};                           // and as that camera shows it
        Outer outer = Outer::No;
        std::uint8_t range = 0;    // of the mesh
        bool shown = false;
        std::uint64_t seen = 0;    // in that picture
        bool MayCast() const
        {
            const Piece& piece = mesh->piece;
            return !piece.shell && (piece.look == Piece::Look::Solid || piece.look == Piece::Look::TwoSided);
        }
    };
    std::vector<Draw> draws;
    BuildingRef building;      // that has cut it by its rooms
    std::vector<int> rooms;    // that it reaches into, if none has
    Box box;
    Box extent;                     // of all draws
    int casters = 0;                // of them
    bool still = true;              // has never moved, so its shadow is drawn once
    bool varies = false;            // not every camera sees it or its shadow, which is drawn each time
    bool casting = false;           // before somebody was asked
    bool walls = false;             // it is the building itself
    std::vector<FileLamp> lamps;    // as they hang in the world

    Body* insteadOf = nullptr;    // a coarse model stands for that one
    bool replaceable = false;     // by such a model
    bool replaced = false;        // to the camera at hand

    bool shows = false;          // any of it to the camera at hand
    bool idle = false;           // none of it does, nor is dressed for that
    bool castBefore = false;     // anew in the last picture
    std::size_t dressed = 0;     // draws with a surface
    std::uint64_t judged = 0;    // at that look: what it shows stays as it is until somebody looks elsewhere
    Drawable::Cost costs;        // of that
    bool live = false;
    std::size_t number = 0;    // in the order of those that are

    void Vary();
    bool IsWatched() const { return showing > 0; }
    void Rest();                               // it is live no longer
    void Resettle(const Building& changed);    // it has come or gone
    void Show(Draw& draw, bool on);
    void Cast(Draw& draw, SunMap& map, bool on);
    void Refine(Draw& draw, float distance);                        // as finely as one sees it from there
    void Pose(int level, float from);                               // joints and face; infinite: nobody sees them
    void Wear(Draw& draw, const Air& air, const Finish& finish);    // light and values, when they have changed
    void Undress(Draw& draw);
    void Mark(std::uint64_t picture, Drawable::Cost cost) { drawable->seenIn = picture, drawable->cost = cost; }
    bool IsBaked(const Draw& draw) const { return draw.mesh->piece.mapped && Lightmap(); }
    bool IsRough() const { return bool(fine); }    // nobody has come near enough yet to see more of him
    int FinestLevel() const { return draws.empty() ? 0 : std::ranges::min_element(draws, {}, &Draw::level)->level; }
    const LightStore::Map* Lightmap() const;    // none: it has the light of its surroundings

    Ref<Drawable> drawable;
    Model* const model;    // one of the three
    Skin* const skin;
    MadeModel* const made;

private:
    struct Part;
    void Build(const ModelFile& file);
    void BuildPerson(Cutting how);
    const std::string& FarModel() const;    // of a person; empty: there is none
    std::shared_ptr<MeshSet> FindMeshes(const Cutting& how, const Asset<Rooms>& rooms = {});
    bool TakeFine(const Patience& patience);
    bool FetchParts(const Patience& patience);
    int Exchange(const Patience& patience);
    void SendAway(Draw& draw);
    bool IsRemade() const;    // by code
    void Rewrite();
    bool Bend(const Patience& patience);    // as code has bent the model
    std::vector<NodeChange> TakeChanges();
    bool IsChanged() const;                         // since then
    std::uint8_t Turn(const Piece& piece) const;    // to be drawn: what is likely to hide others goes first
    bool Complete(const Patience& patience);
    void Add(Part& of, const Patience& patience);    // as much as there is time for
    void Paint(Draw& draw);
    void TakeMaps(Draw& draw, const Air& air);
    F::Material& Surface(const Draw& draw) const;
    void TakeLightmap(const Draw& draw);
    void Clear();
    void Stand();
    void Settle();    // in the rooms where it stands
    void Unite();     // what a building has cut
    BuildingRef FindBuilding() const;
    void Assign(Draw& draw) const;
    void Drop(const Draw& draw);
    void Put(utils::Entity entity, const GpuMesh& mesh, const GpuMesh::Range& range, const F::Material& wears) const;
    void Measure();
    Workshop::Ruler& RulerOf(const Piece& piece);
    void Adapt(float step);
    bool HasOwn(int slot, const ModelFile& file) const;
    std::optional<Value> Wanted(std::string_view name, int slot) const;

    static constexpr float Landscape = 60;    // metres from which a model is shown node by node
    static float Longest(const Box& box) { return std::max({box.half.x, box.half.y, box.half.z}) * 2; }

    Workshop& shop;
    struct Part {
        std::shared_ptr<MeshSet> set;
        std::vector<Layer> layers;
        int level;                // of all its pieces; -1: as they say
        std::size_t added = 0;    // of them
    };
    std::vector<Part> parts;
    std::unordered_map<std::string, Workshop::Ruler> rulers;    // of its nodes with twins
    std::optional<Part> fine;    // of a person, until it joins the others; without a set until somebody comes near
    bool finished = false;       // all parts are on the GPU
    Asset<ModelFile> far;        // of a person, from when it is read until the first parts are made of it
    bool arrives = false;        // what shows only nearby hasn't been asked for yet
    bool fetching = false;       // some of it still has to come or go
    bool lacking = false;        // somebody may soon see what is still to come
    std::vector<FileLamp> fileLamps;
    std::vector<Hinge> hinges;    // of a person
    Ref<Skeleton> skeleton;
    Asset<ModelFile> madeOf;    // held, or a later one in its place in memory would pass for it
    std::string part;
    MeshRef mesh;    // that code has made, and its state
    std::uint32_t meshMakes = 0, meshChanges = 0;
    struct Taken {
        NodeChange change;
        std::uint32_t meshChanges = 0;
        MeshRef copy;    // code may go on bending while a worker reads this
    };
    std::vector<Taken> taken;            // of the model's changes
    std::shared_ptr<MeshSet> bending;    // on its way: the old shape stays until then
    bool rough = false;                  // what one sees has no coarser shapes yet
    std::vector<bool> ownSlots;          // materials with values of their own
    bool recuts = false;                 // since those have changed: the old pieces stay until then
    std::uint32_t valueChanges = 0, materialChanges = 0;
    Arriving arriving;                          // on all of it, unless it was cut by rooms
    float power = 1;                            // of its lamps
    std::pair<std::uint64_t, int> posed;        // in that moment, at that level
    static constexpr std::uint8_t Rests = 2;    // looks at it in which it hasn't moved
    std::uint8_t calm = 0;                      // so many so far
    std::uint64_t compared = 0, fetched = 0;    // in that moment
    int showing = 0;                            // draws
    bool adapting = false;                      // to the light of another place
    bool stood = false, settled = false, landscape = false, mappable = false;
};

}
