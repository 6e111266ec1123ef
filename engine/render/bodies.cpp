#include "engine/render/bodies.h"

#include "engine/render/model.h"

namespace Engine::Render {

namespace {

constexpr float Near = 40;             // metres
constexpr std::size_t Turns = 16;      // pictures in which all that rest or move out of sight are asked once
constexpr std::size_t Boarding = 8;    // and those that may begin to
constexpr float Carries = 8;           // metres: from farther away nothing is carried, but goes its own way
constexpr float Ahead = 0.5f;          // metres that parties and their members may go before it is noticed
constexpr float Part = 12;    // metres of the town that a group has, or twice, four times as much for large things

bool IsGone(const Body* body) { return !body->drawable; }

}

bool Bodies::Take(World& world)
{
    const Found<Drawable> now = world.All<Drawable>(true);
    const bool same = now.Is(drawables);
    if (same && !shop.regrouped) return false;
    if (!same) {
        Bury();
        drawables = now;
        for (Drawable* drawable : drawables)
            if (!Body::Of(*drawable)) unread.push_back(all.emplace_back(std::make_unique<Body>(shop, *drawable)).get());
    }
    Regroup();
    return true;
}

bool Bodies::Bury()
{
    for (std::vector<Body*>* list : {&unread, &live, &awake, &lamps, &dressed, &chosen, &shop.woken})
        std::erase_if(*list, IsGone);
    std::erase_if(people, IsGone);
    for (Group& group : groups) std::erase_if(group.members, IsGone);
    for (Party& party : parties)
        std::erase_if(party.members, [](const Party::Member& member) { return IsGone(member.body); });
    for (const auto& body : all) body->insteadOf = nullptr;    // until they are listed anew
    standIns.clear();
    shop.regrouped = true;
    return std::erase_if(all, [](const auto& body) { return IsGone(body.get()); }) > 0;
}

void Bodies::Regroup()
{
    if (!std::exchange(shop.regrouped, false)) return;
    Rouse();
    for (Body* body : live) body->live = false;
    std::vector<Body*>& before = chosen;
    before.swap(live);
    live.clear(), awake.clear(), lamps.clear(), people.clear();
    for (Drawable* drawable : drawables) {
        Body& body = *Body::Of(*drawable);
        if (!drawable->Live()) continue;
        body.live = true;
        body.number = live.size();
        live.push_back(&body);
        if (body.awake) awake.push_back(&body);
        if (body.model && !body.lamps.empty()) lamps.push_back(&body);
        if (body.skin) people.push_back(&body);
    }
    for (Body* body : before)
        if (!body->live) Leave(*body), body->awake = true, body->Rest();
    before.clear();
    FindStandIns();
}

/// Who stands in for whom.
void Bodies::FindStandIns()
{
    standIns.clear();
    for (const auto& body : all) body->replaceable = body->replaced = false;
    for (Body* body : live) {
        const Model* fine = body->model ? body->model->insteadOf.Get() : nullptr;
        body->insteadOf = fine ? Body::Of(*fine) : nullptr;
        if (!body->insteadOf || !body->model->IsRead() || !body->model->File()) continue;
        standIns.push_back(
            {body->insteadOf, body->model->beyond, body->insteadOf->walls ? body->insteadOf->building.get() : nullptr});
        body->insteadOf->replaceable = true;
    }
}

/// Whoever has changed leaves his group.
void Bodies::Rouse()
{
    for (Body* body : shop.woken) {
        Leave(*body);
        if (body->live) awake.push_back(body);
    }
    shop.woken.clear();
}

bool Bodies::IsNear(const Body& body) const
{
    const Box box = body.drawable->Bounds();
    return std::ranges::any_of(shop.eyes, [&](const Workshop::Eye& eye) { return Distance(box, eye.at) < Near; });
}

bool Bodies::Follow(float seconds, const Patience& patience)
{
    const auto waits = [&](Body* body) { return patience.Over() || (!patience.Endless() && !body->IsKnown()); };
    std::erase_if(unread, [&](Body* body) { return !waits(body); });
    bool complete = nearIsThere = unread.empty();
    Travel();
    Rouse();
    const auto follow = [&](Body* body) {
        const bool there = (body->IsFinished() || !waits(body)) &&
                           (body->Follow(seconds, patience) || !shop.gpu.HasRoom(Gpu::ForSurfaces));
        complete &= there;
        if (!there && nearIsThere) nearIsThere = !IsNear(*body);
    };
    const bool all = patience.Endless();
    std::ranges::for_each(awake, follow);
    for (Body* body : lamps) body->Burn();
    const std::size_t turns = patience.Thorough() ? 1 : shop.moment > shop.eyesMoved + Turns ? 2 * Turns : Turns;
    for (std::size_t i = shop.moment % turns; i < live.size(); i += turns) {
        Body& body = *live[i];
        if (body.awake) continue;
        const bool rode = body.late;
        follow(&body);
        if (!rode) continue;
        if (!all && body.MayRide() && !body.MayRest()) Ride(body);
        else body.Wake();
    }
    for (Body* body : dressed)
        if (!all && body->live && !body->awake && body->IsWatched()) follow(body);
    Rouse();
    std::erase_if(awake, [&](Body* body) {
        const bool rests = body->MayRest(), due = (shop.moment + body->number) % Boarding == 0;
        if (rests) Join(*body);
        else if (!all && due && body->MayRide()) Ride(*body);
        return !body->awake;
    });
    Regroup();
    return complete;
}

void Bodies::Join(Body& body)
{
    const float length = Length(body.box.half);
    Group::Place place{body.building ? std::vector<int>{} : body.rooms, !body.CastsOnce()};
    float wide = Part;
    for (; !body.building && wide < length; wide *= 2) place.size++;
    if (!body.building)
        place.x = int(std::floor(body.box.centre.x / wide)), place.z = int(std::floor(body.box.centre.z / wide));
    auto found = std::ranges::find(groups, place, &Group::place);
    if (found == groups.end())
        found = std::ranges::find_if(groups, [](const Group& group) { return group.members.empty(); });
    if (found == groups.end()) found = groups.insert(groups.end(), Group());
    if (found->members.empty()) *found = {std::move(place), body.box, length, std::move(found->members)};
    found->box = Joined(found->box, body.box);
    found->largest = std::max(found->largest, length);
    found->judged = 0;
    found->members.push_back(&body);
    body.group = int(found - groups.begin());
    body.awake = false;
}

void Bodies::Leave(Body& body)
{
    if (body.group >= 0) std::erase(groups[std::size_t(std::exchange(body.group, -1))].members, &body);
    if (body.party >= 0)
        std::erase_if(parties[std::size_t(std::exchange(body.party, -1))].members,
                      [&](const Party::Member& member) { return member.body == &body; });
}

/// Whoever stands close to the object above him goes where it goes.
void Bodies::Board(Body& body)
{
    Object& object = body.drawable->object;
    Object* above = object.Parent();
    const bool carried = above && Distance(above->Position(), object.Position()) < Carries &&
                         Length(above->Scale()) < 2;    // else a small step on it may be a large one
    Object& carrier = carried ? *above : object;
    auto found = std::ranges::find(parties, &carrier, [](const Party& party) { return party.carrier.Get(); });
    if (found == parties.end()) found = std::ranges::find_if(parties, [](const Party& p) { return p.members.empty(); });
    if (found == parties.end()) found = parties.insert(parties.end(), Party());
    if (found->members.empty()) found->carrier = carrier, found->reach = 0;
    found->members.push_back({&body, &object, object.LocalPosition(), bool(body.made), bool(body.skin)});
    body.party = int(found - parties.begin());
}

void Bodies::Ride(Body& body)
{
    if (body.party < 0) Board(body);
    Party& party = parties[std::size_t(body.party)];
    const Vec3 at = body.drawable->object.Position();
    const float reach = Distance(party.carrier->Position(), at) + Distance(at, body.box.centre) +
                        Length(body.box.half) + 3 * Ahead;    // however both turn, and wherever it slides on it
    if (reach > party.reach) party.reach = reach, Place(party);
    body.late = true, body.awake = false;
}

void Bodies::Place(Party& party) const
{
    party.at = party.carrier->Position();
    party.box = {party.at, One * party.reach};
    party.rooms.clear();
    shop.buildings.Reach(party.box, party.rooms);
    if (party.rooms.empty() || !shop.buildings.Hold(party.box)) party.rooms.push_back(Rooms::Outdoors);
}

/// Parties go where their carriers have gone. Whoever goes his own way leaves his.
void Bodies::Travel()
{
    for (Party& party : parties) {
        if (party.members.empty()) continue;
        const Object* carrier = party.carrier.Get();
        for (const auto& [body, object, place, made, skin] : party.members) {
            const bool stays = carrier && (object == carrier || (object->Parent() == carrier &&
                                                                 Distance(object->LocalPosition(), place) < Ahead));
            if (!stays || (made && body->IsRewritten())) body->Wake();
            else if (skin) body->Pose(0, INFINITY);
        }
        if (carrier && Distance(carrier->Position(), party.at) > Ahead) Place(party);
    }
}

std::span<Body* const> Bodies::Choose(const Glance& glance, std::uint64_t look, const Casts& casts)
{
    choices++;
    chosen.clear();
    const auto add = [this](Body* body) {
        if (body->live && std::exchange(body->chosen, choices) != choices) chosen.push_back(body);
    };
    std::ranges::for_each(awake, add);
    for (const Party& party : parties) {
        if (party.members.empty()) continue;
        const bool shows = glance.MayShow(party);
        if (!shows && !casts(party.box, party.rooms)) continue;
        for (const Party::Member& member : party.members)
            if (shows || member.body->Casts()) add(member.body);
    }
    for (Body* body : chosen)
        if (body->late) body->CatchUp();
    for (Group& group : groups) {
        if (std::exchange(group.judged, look) != look) group.shows = glance.MayShow(group);
        if (group.shows || (group.place.casts && casts(group.box, group.place.rooms)))
            std::ranges::for_each(group.members, add);
    }
    std::ranges::for_each(dressed, add);
    dressed.clear();
    return chosen;
}

}
