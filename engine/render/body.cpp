#include "engine/render/body.h"

#include "engine/render/made_model.h"
#include "engine/render/model.h"
#include "engine/render/skeleton.h"
#include "engine/render/skin.h"
#include "engine/render/sun_map.h"

namespace Engine::Render {

namespace {

constexpr int CoarseLevel = 2;                         // of a person's far file, which may have coarser ones
constexpr float ThroughDoor = 0.4f;                    // seconds in which the light changes for who walks into a room
constexpr float CastFrom = 3;                          // metres from which what casts is seen
constexpr float GoesBeyond = 45, ComesWithin = 30;     // metres farther than a part shows from
constexpr int MostGoing = 30;                          // parts at once
constexpr std::uint64_t LookedAfter = 6, Calm = 30;    // pictures from one look at them to the next; while all is still
constexpr std::uint64_t MostOverlooked = 7;            // pictures

/// Shadows are blurred by more than that.
const GpuMesh::Range& Casting(const GpuMesh& mesh)
{
    const auto finer = [](const GpuMesh::Range& range) { return range.from <= CastFrom; };
    return *std::find_if(mesh.ranges.rbegin(), mesh.ranges.rend(), finer);
}

}

Body::Body(Workshop& shop, Drawable& drawable)
    : drawable(drawable),
      model(dynamic_cast<Model*>(&drawable)),
      skin(dynamic_cast<Skin*>(&drawable)),
      made(dynamic_cast<MadeModel*>(&drawable)),
      shop(shop)
{
    still = model;
    fetched = shop.moment + drawable.object.Id() % LookedAfter;    // they take turns
    drawable.body = this;
}

Body::~Body()
{
    Clear();
    if (drawable) drawable->body = nullptr;
}

void Body::Wake()
{
    if (!std::exchange(awake, true)) shop.woken.push_back(this);
}

void Body::Regroup()
{
    shop.regrouped = true;
    Wake();
}

bool Body::MayRest() const
{
    const bool same = finished && madeOf && !skin && !made;
    const bool stays = settled && !late && !adapting && !drawable->moved && (still || calm >= Rests);
    return same && stays && madeOf->outline && !fetching && !bending && !rough && !recuts;
}

void Body::Clear()
{
    for (const Draw& draw : draws) Drop(draw);
    draws.clear();
    judged = 0;
    if (still) shop.arranged++;
    parts.clear();
    fine.reset();
    bending = nullptr;
    finished = false;
    fileLamps.clear(), lamps.clear();
    stood = false;
    if (still) shop.ShadowsChanged();
    for (Surroundings& around : shop.surroundings) around.air.version = shop.gpu.Stamp();
}

void Body::Drop(const Draw& draw)
{
    if (!draw.entity) return void(draw.ruler->away--);
    if (draw.shown) shop.scene.remove(draw.entity), showing--;
    for (Surroundings& around : shop.surroundings)
        for (SunMap* map : around.maps.All()) map->scene.remove(draw.caster);
    shop.gpu.Release(draw.entity);
    if (draw.caster) shop.gpu.Release(draw.caster), casters--;
    if (draw.surface) shop.gpu.Release(draw.surface), shop.dressed--, dressed--;
}

void Body::Compare()
{
    compared = shop.moment;
    const ModelFile* file = drawable->File();
    static const std::string everything;
    const std::string& wanted = model ? model->part : skin ? skin->part : everything;
    const bool same = madeOf.Get() == file && part == wanted && !(made && file && IsRemade());
    if (same && valueChanges == drawable->values.Changes() && materialChanges == drawable->materialChanges) return;
    valueChanges = drawable->values.Changes(), materialChanges = drawable->materialChanges;
    judged = 0;
    std::vector<bool> own;
    for (int slot = 0; file && slot < int(file->materials.size()); slot++) own.push_back(HasOwn(slot, *file));
    if (same && own != ownSlots && model && finished && !building) {
        ownSlots = own, recuts = true;
        Wake();
    } else if (!same || own != ownSlots) {
        Clear();
        madeOf = file ? drawable->file : Asset<ModelFile>(), ownSlots = own;
        part = wanted;
        if (file) Build(*file);
        Regroup();
    }
    for (Draw& draw : draws) draw.dressed = 0;
}

bool Body::Follow(float seconds, const Patience& patience)
{
    const bool due = !awake || IsWatched() || shop.moment > compared + MostOverlooked;
    if (!finished || !madeOf || made || patience.Endless() || due) Compare();
    if (!madeOf) return true;
    if (!finished && !Complete(patience)) return false;
    if (!madeOf->outline && madeOf.Get() == drawable->File()) {
        madeOf = {};    // or it would be freed here, and not by a worker
        drawable->LetGo();
        madeOf = drawable->file;
    }
    const bool complete = !fine || TakeFine(patience);
    if (made && meshChanges != mesh->Changes()) Rewrite();
    const bool bent = model && !building && Bend(patience);
    const bool anew = std::exchange(late, false) || !stood;
    const float change = anew ? 1 : seconds / ThroughDoor;    // who first shows has the light of his room
    calm = drawable->moved ? 0 : std::min<std::uint8_t>(calm + 1, Rests);
    if (drawable->moved || anew) Stand();
    if (!settled || skin) Settle();
    if (!still) Adapt(change);
    return FetchParts(bent ? Patience() : patience) && complete;
}

void Body::Burn()
{
    if (power != model->lamps) power = model->lamps, shop.LampsChanged();
}

/// What moves changes its light a little at a time; a step of 1 is all at once.
void Body::Adapt(float step)
{
    adapting = false;
    for (Draw& draw : draws) {
        const float inside = draw.room >= 0;
        if (draw.inside == inside && draw.arriving.IsNear(arriving)) continue;
        adapting = step < 1;
        Arriving light;
        light.Add(draw.arriving, 1 - Hold01(step));
        light.Add(arriving, Hold01(step));
        draw.arriving = light, draw.inside = Towards(draw.inside, inside, step), draw.dressed = 0;
    }
}

bool Body::IsRemade() const { return mesh != made->mesh || meshMakes != mesh->Makes(); }
bool Body::IsRewritten() const { return made && (IsRemade() || meshChanges != mesh->Changes()); }

void Body::Rewrite()
{
    meshChanges = mesh->Changes();
    if (!mesh->IsReadable()) return;    // its last picture stays
    parts[0].set->Rewrite(*mesh);
    drawable->moved = true;    // its box is another one
}

bool Body::IsChanged() const
{
    const auto same = [](const Taken& taken, const NodeChange& now) {
        return taken.change.bent == now.bent && (!now.bent || taken.meshChanges == now.bent->Changes()) &&
               taken.change.hidden == now.hidden && taken.change.turned == now.turned && taken.change.node == now.node;
    };
    return !std::ranges::equal(taken, model->changes, same);
}

std::vector<NodeChange> Body::TakeChanges()
{
    std::vector<NodeChange> changes = model->changes;
    std::vector<Taken> now;
    for (NodeChange& change : changes) {
        const std::uint32_t version = change.bent ? change.bent->Changes() : 0;
        const auto same = [&](const Taken& t) { return t.change.bent == change.bent && t.meshChanges == version; };
        const auto known = std::ranges::find_if(taken, same);
        const MeshRef copy = !change.bent           ? nullptr
                             : known != taken.end() ? known->copy
                                                    : std::make_shared<Mesh>(*change.bent);
        now.push_back({change, version, copy});
        change.bent = copy;
    }
    taken = std::move(now);
    return changes;
}

/// A dent shows at once; the coarser shapes for those farther off come when there is time. True when it has another shape.
bool Body::Bend(const Patience& patience)
{
    const bool anew = recuts || IsChanged();
    if (anew && !rough) bending = nullptr;    // what is on its way is outdated
    if (!bending && !anew && !rough) return false;
    std::vector<Layer> layers = parts[0].layers;
    if (!bending) {
        rough = anew && std::ranges::any_of(model->changes, [](const NodeChange& c) { return bool(c.bent); });
        recuts = false;
        Cutting how;
        how.part = part, how.layers = layers, how.ownValues = ownSlots, how.apart = landscape;
        how.changes = TakeChanges(), how.atOnce = rough;
        bending = shop.meshes.Find("", drawable->model, drawable->file, how, {});
    }
    if (!bending->IsReady(patience)) return false;
    const std::shared_ptr<MeshSet> next = std::exchange(bending, nullptr);
    Clear(), Regroup();
    parts.push_back({next, std::move(layers), -1});
    return Complete(Patience());
}

/// Sets the workers to it.
void Body::Build(const ModelFile& file)
{
    if (made) {
        mesh = made->mesh, meshMakes = mesh->Makes(), meshChanges = mesh->Changes();
        const Piece::Look look = made->twoSided ? Piece::Look::TwoSided : Piece::Look::Solid;
        parts.push_back({shop.meshes.Make(*mesh, look), shop.tiles.Find(drawable->file), -1});
        return;
    }
    Cutting how;
    how.part = part;
    if (model) how.inOpenings = model->inOpenings, how.changes = TakeChanges();
    how.layers = shop.tiles.Find(drawable->file);
    how.ownValues = ownSlots;

    building = FindBuilding();
    walls = building && std::ranges::find(building->rooms->walls, drawable->model) != building->rooms->walls.end();
    const Asset<Rooms> rooms = building ? building->rooms : Asset<Rooms>();
    how.rooms = rooms.Get(), how.place = drawable->object.ToWorld();
    landscape = how.apart = Longest(drawable->Bounds()) >= Landscape;

    if (skin) return hinges = Hinges(file), BuildPerson(std::move(how));
    parts.push_back({FindMeshes(how, rooms), how.layers, -1});
}

/// Of its model, shared with others that look alike.
std::shared_ptr<MeshSet> Body::FindMeshes(const Cutting& how, const Asset<Rooms>& rooms)
{
    const bool own = std::find(ownSlots.begin(), ownSlots.end(), true) != ownSlots.end();
    const bool alone = building || own || !how.changes.empty() || !ShapeNames(*drawable->File()).empty();
    const std::string& name = drawable->model;
    return shop.meshes.Find(alone ? "" : name + "|" + part, name, drawable->file, how, rooms);
}

const std::string& Body::FarModel() const
{
    static const std::string none;
    if (!skin) return none;
    const auto [known, isNew] = shop.far.try_emplace(drawable->model);
    if (isNew && IsThere<ModelFile>(drawable->model + "_far")) known->second = drawable->model + "_far";
    return known->second;
}

bool Body::IsKnown()
{
    if (!drawable->IsRead()) return false;
    if (const ModelFile* file = drawable->File(); !file || file == madeOf.Get()) return true;
    if (const std::string& coarse = FarModel(); !far && !coarse.empty()) {
        if (!Prepare<ModelFile>(coarse)) return false;
        far = Load<ModelFile>(coarse);
    }
    return shop.tiles.Knows(drawable->file) && shop.tiles.Knows(far);
}

/// Many walk about far away, and each has a fine face of his own: it is made when somebody comes near.
void Body::BuildPerson(Cutting how)
{
    const std::string& coarse = FarModel();
    if (!far && !coarse.empty()) far = Load<ModelFile>(coarse);
    Part finest{nullptr, how.layers, -1};
    if (far) {
        how.layers = shop.tiles.Find(far), how.ownValues.clear();
        parts.push_back({shop.meshes.Find(coarse + "|" + part, coarse, far, how, {}), how.layers, CoarseLevel});
        fine = std::move(finest), far = {};
        return;
    }
    finest.set = FindMeshes(how);
    parts.push_back(std::move(finest));
}

/// False when somebody is near who could see it.
bool Body::TakeFine(const Patience& patience)
{
    if (!fine->set) {
        const Vec3 at = drawable->object.Position();
        const auto sees = [&](const Workshop::Eye& eye) { return Distance(eye.at, at) < eye.reach; };
        if (std::ranges::none_of(shop.eyes, sees)) return true;
        Cutting how;
        how.part = part, how.layers = fine->layers, how.ownValues = ownSlots;
        fine->set = FindMeshes(how);
    }
    if (!fine->set->IsReady(patience) || !shop.tiles.Has(fine->layers)) return false;
    parts.push_back(*std::exchange(fine, std::nullopt));
    Add(parts.back(), Patience());
    return drawable->moved = true;
}

/// Takes what they have made.
bool Body::Complete(const Patience& patience)
{
    for (const Part& p : parts)
        if (!p.set->IsReady(patience) || !shop.tiles.Has(p.layers)) return false;
    if (model && shop.light.IsComing(model->lightmap)) return false;
    for (Part& p : parts) {
        Add(p, patience);
        if (p.added < p.set->meshes.size()) return false;
    }
    if (model) fileLamps = Lamps(*madeOf, part), mappable = shop.buildings.Fit(drawable->model, *madeOf);
    drawable->moved = finished = arrives = true;
    Regroup();
    return true;
}

/// Parts that only show nearby are on the GPU only there. False while one is missing that somebody may soon see.
bool Body::FetchParts(const Patience& patience)
{
    const bool some = parts.size() == 1 && parts[0].set->stores && !shop.eyes.empty();
    const bool calm = !fetching && shop.moment > shop.eyesMoved + Calm;
    const std::uint64_t every = calm ? Calm : LookedAfter;
    if (!arrives && (!some || (!patience.Endless() && shop.moment < fetched + every))) return !lacking;
    fetched = shop.moment;
    lacking = false;
    const int gone = some ? Exchange(patience) : 0;
    fetching = lacking || gone > 0;
    if (!lacking && std::exchange(arrives, false) && still) shop.ShadowsChanged();
    return !lacking;
}

/// Sends away and fetches what is due. Gives how many parts have gone.
int Body::Exchange(const Patience& patience)
{
    const bool alone = parts[0].set.use_count() == 1;    // else others show them elsewhere
    std::vector<std::shared_ptr<const std::string>> spent;
    int gone = 0;
    for (Draw& draw : draws) {
        const Piece& piece = draw.mesh->piece;
        if (!draw.mesh->space) continue;
        const Box& whole = piece.vanishes ? draw.box : draw.ruler->box;
        float distance = INFINITY;
        for (const Workshop::Eye& eye : shop.eyes) distance = std::min(distance, Distance(whole, eye.at));
        distance -= piece.to * std::max(shop.profile.detail, 1.f);
        if (!piece.vanishes && !draw.ruler->twin) distance = 0;    // nothing stands in for it
        if (alone && draw.entity && distance > GoesBeyond && !draw.shown && gone < MostGoing) SendAway(draw), gone++;
        if (!draw.entity && distance > ComesWithin && draw.mesh->content)
            spent.push_back(std::exchange(draw.mesh->content, nullptr));
        if (draw.entity || distance > ComesWithin) continue;
        if (patience.Over() || !draw.mesh->Comes(shop.gpu, patience)) {
            lacking = true;
            continue;
        }
        Put(draw.entity = shop.gpu.NewEntity(), *draw.mesh, draw.mesh->ranges[0], Surface(draw));
        shop.gpu.Move(draw.entity, drawable->object.ToWorld() * draw.mesh->grid);
        draw.range = 0, draw.dressed = 0, draw.ruler->away--;
        judged = 0, shop.arranged++;
    }
    if (!spent.empty()) Jobs::Run([spent = std::move(spent)] {});    // who has made them frees them without a wait
    return gone;
}

void Body::SendAway(Draw& draw)
{
    Drop(draw);
    draw.entity = draw.caster = {}, draw.surface = nullptr, draw.shown = false;
    draw.mesh->Go(shop.gpu);
    draw.ruler->away++;
    judged = 0, shop.arranged++;
}

void Body::Add(Part& of, const Patience& patience)
{
    for (; of.added < of.set->meshes.size() && !patience.Over() && shop.gpu.HasRoom(Gpu::ForSurfaces); of.added++) {
        GpuMesh& mesh = of.set->meshes[of.added];
        const bool waits = mesh.space && of.set.use_count() == 1;    // until somebody is near
        if (!waits && !mesh.Comes(shop.gpu, patience)) return;
        const int level = std::max(of.level, 0) + mesh.piece.level;
        Draw draw{.mesh = &mesh, .level = level};
        if (building) Assign(draw);
        if (waits) draw.ruler = &RulerOf(mesh.piece), draw.ruler->away++;
        else Put(draw.entity = shop.gpu.NewEntity(), mesh, mesh.ranges[0], Surface(draw));
        draws.push_back(draw);
    }
}

void Body::Put(utils::Entity entity, const GpuMesh& mesh, const GpuMesh::Range& range, const F::Material& wears) const
{
    F::RenderableManager::Builder builder(1);
    builder.geometry(0, F::RenderableManager::PrimitiveType::TRIANGLES, mesh.vertices, mesh.indices, range.first * 3,
                     range.triangles * 3);
    builder.boundingBox({ToNumbers(mesh.bounds.centre), ToNumbers(mesh.bounds.half)});
    builder.material(0, wears.getDefaultInstance());
    builder.castShadows(false).receiveShadows(false).culling(false);    // we know better what shows
    if (mesh.joints) builder.skinning(mesh.joints);
    builder.priority(Turn(mesh.piece));
    shop.gpu.Build(builder, entity, mesh.joints > 0);
    shop.gpu.engine.getTransformManager().create(entity);
}

std::uint8_t Body::Turn(const Piece& piece) const
{
    if (skin) return 1;
    if (landscape) return 6;
    if (!building) return 2;
    return piece.room == Rooms::Outdoors ? 5 : walls ? 4 : 3;
}

void Body::Stand()
{
    const Affine place = drawable->object.ToWorld();
    drawable->moved = settled = false;
    judged = 0;
    if (still) shop.arranged++;
    if (std::exchange(stood, true) && still) {
        still = false, shop.ShadowsChanged(), Regroup();
        if (building) Unite();    // it is no part of it after all
    }
    for (Draw& draw : draws) {
        const Affine corners = place * draw.mesh->grid;
        if (draw.entity) shop.gpu.Move(draw.entity, corners);
        if (draw.caster) shop.gpu.Move(draw.caster, corners);
        draw.box = Moved(draw.mesh->bounds, place);
        extent = &draw == &draws.front() ? draw.box : Joined(extent, draw.box);
        draw.dressed = 0;
    }
    Measure();
    lamps.clear();
    for (const FileLamp& lamp : fileLamps) lamps.push_back({place.Point(lamp.at), lamp.reach, lamp.cool});
    if (!lamps.empty()) shop.LampsChanged();
}

/// Whoever brings both twins has one of his own: the same model may stand elsewhere, too.
Workshop::Ruler& Body::RulerOf(const Piece& piece)
{
    const auto isTwin = [&](const GpuMesh& other) {
        return other.piece.ruler == piece.ruler && (other.piece.from > 0) != (piece.from > 0);
    };
    const bool own = !landscape && parts.size() == 1 && std::ranges::any_of(parts[0].set->meshes, isTwin);
    return (own ? rulers : shop.rulers)[piece.ruler];
}

/// The boxes by which finer and plainer nodes give way to each other.
void Body::Measure()
{
    for (Draw& draw : draws) {
        const Piece& piece = draw.mesh->piece;
        if (piece.from == 0 && piece.to == 0) continue;
        if (!draw.ruler) draw.ruler = &RulerOf(piece);
        draw.ruler->twin |= piece.from > 0;
        draw.ruler->measured &= piece.to == 0;
    }
    for (const Draw& draw : draws) {
        if (draw.mesh->piece.to == 0) continue;
        Workshop::Ruler& whole = *draw.ruler;
        whole.box = std::exchange(whole.measured, true) ? Joined(whole.box, draw.box) : draw.box;
    }
}

void Body::Vary()
{
    varies = true;
    Regroup();
    for (Surroundings& around : shop.surroundings)
        for (SunMap* map : {&around.maps.near, &around.maps.far, &around.maps.above}) {
            for (Draw& draw : draws) Cast(draw, *map, false);
            map->stale = true;
        }
}

void Body::Rest()
{
    settled = false;    // it may come back elsewhere
    judged = 0;
    for (Draw& draw : draws) {
        Show(draw, false);
        for (Surroundings& around : shop.surroundings)
            for (SunMap* map : around.maps.All())
                if (draw.caster && map->scene.hasEntity(draw.caster)) Cast(draw, *map, false), map->stale = true;
    }
}

void Body::Show(Draw& draw, bool on)
{
    if (draw.shown == on) return;
    draw.shown = on, showing += on ? 1 : -1;
    if (on) shop.scene.addEntity(draw.entity);
    else shop.scene.remove(draw.entity);
}

/// The library has room for ten thousand things to draw, and most of a town is too far away to cast a shadow that shows.
void Body::Cast(Draw& draw, SunMap& map, bool on)
{
    if (!on && !draw.caster) return;
    if (!draw.caster && (!draw.entity || !shop.gpu.HasRoom(Gpu::ForThings))) return;
    if (!draw.caster) {
        Put(draw.caster = shop.gpu.NewEntity(), *draw.mesh, Casting(*draw.mesh), *shop.caster);
        auto& transforms = shop.gpu.engine.getTransformManager();
        const mat4f stands = transforms.getTransform(transforms.getInstance(draw.entity));
        transforms.setTransform(transforms.getInstance(draw.caster), stands);
        casters++;
        posed = {};    // its joints are still to come
    }
    if (on) return map.scene.addEntity(draw.caster);
    map.scene.remove(draw.caster);
    const auto shows = [&](const SunMap* other) { return other->scene.hasEntity(draw.caster); };
    const auto any = [&](Surroundings& around) { return std::ranges::any_of(around.maps.All(), shows); };
    if (std::ranges::none_of(shop.surroundings, any)) shop.gpu.Release(std::exchange(draw.caster, {})), casters--;
}

void Body::Refine(Draw& draw, float distance)
{
    const std::vector<GpuMesh::Range>& ranges = draw.mesh->ranges;
    std::uint8_t wanted = 0;
    while (wanted + 1u < ranges.size() && distance >= ranges[wanted + 1u].from) wanted++;
    if (wanted == draw.range) return;
    draw.range = wanted;
    auto& renderables = shop.gpu.engine.getRenderableManager();
    renderables.setGeometryAt(renderables.getInstance(draw.entity), 0, F::RenderableManager::PrimitiveType::TRIANGLES,
                              draw.mesh->vertices, draw.mesh->indices, ranges[wanted].first * 3,
                              ranges[wanted].triangles * 3);
}

void Body::Pose(int level, float from)
{
    if (!skeleton) skeleton = drawable->object.Get<Skeleton>();
    if (skeleton) skeleton->Seen(from);
    const std::pair now{shop.moment, level};
    if (from == INFINITY || std::exchange(posed, now) == now) return;    // or for another camera
    const std::span<const Affine> joints = skeleton ? skeleton->Joints() : std::span<const Affine>{};
    std::vector<mat4f>& moves = shop.joints;    // in the file's own space, so nothing is mirrored
    const std::size_t first = moves.size();
    const auto column = [](Vec3 v, float w) { return float4(ToNumbers(v), w); };
    const auto move = [&](const Affine& a) {
        moves.emplace_back(column(a.x, 0), column(a.y, 0), column(a.z, 0), column(a.origin, 1));
    };
    for (const Affine& joint : joints) move(joint);
    if (!joints.empty())
        for (const Hinge& hinge : hinges) move(Halfway(hinge, joints));

    for (Draw& draw : draws) {
        if (draw.level != level) continue;
        const std::size_t count = std::min(moves.size() - first, std::size_t(draw.mesh->joints));
        for (const utils::Entity entity : {draw.entity, draw.caster})
            if (entity && count) shop.posed.push_back({entity, first, count});
        if (!draw.mesh->face) continue;
        if (const auto corners = draw.mesh->face->Shape(skin->weights); !corners.empty())
            draw.mesh->vertices->setBufferAt(shop.gpu.engine, 0, shop.gpu.Copy(corners.data(), corners.size()));
    }
}

}
