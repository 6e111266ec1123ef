#include "engine/render/bodies.h"

#include "engine/render/model.h"

namespace Engine::Render {

namespace {

constexpr std::size_t Turns = 16;    // pictures in which all that rest are asked once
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
    for (std::vector<Body*>* list : {&unread, &live, &awake, &casting, &lamps, &dressed, &chosen, &shop.woken})
        std::erase_if(*list, IsGone);
    std::erase_if(people, IsGone);
    for (Group& group : groups) std::erase_if(group.members, IsGone);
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
    live.clear(), awake.clear(), casting.clear(), lamps.clear(), people.clear();
    for (Drawable* drawable : drawables) {
        Body& body = *Body::Of(*drawable);
        if (!drawable->Live()) continue;
        body.live = true;
        body.number = live.size();
        live.push_back(&body);
        if (body.awake) awake.push_back(&body);
        if (!body.CastsOnce()) casting.push_back(&body);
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

bool Bodies::Follow(float seconds, const Patience& patience)
{
    const auto waits = [&](const Body* body) {
        return patience.Over() || (!patience.Endless() && !body->drawable->IsRead());
    };
    std::erase_if(unread, [&](const Body* body) { return !waits(body); });
    bool complete = unread.empty();
    Rouse();
    const auto follow = [&](Body* body) {
        if (!body->IsFinished() && waits(body)) complete = false;
        else complete &= body->Follow(seconds, patience) || !shop.gpu.HasRoom(Gpu::ForSurfaces);
    };
    const bool all = patience.Endless();
    for (std::size_t i = 0; i < awake.size(); i++)
        if (all || !awake[i]->Skips(i)) follow(awake[i]);
    for (Body* body : lamps) body->Burn();
    for (std::size_t i = all ? 0 : shop.moment % Turns; i < live.size(); i += all ? 1 : Turns)
        if (!live[i]->awake) follow(live[i]);
    for (Body* body : dressed)
        if (!all && body->live && !body->awake && body->IsWatched()) follow(body);
    Rouse();
    std::erase_if(awake, [&](Body* body) {
        if (body->IsLate() || !body->MayRest()) return false;
        Join(*body);
        return true;
    });
    Regroup();
    return complete;
}

void Bodies::Join(Body& body)
{
    const float length = Length(body.box.half);
    Group::Place place{body.building ? std::vector<int>{} : body.rooms};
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
    found->members.push_back(&body);
    body.group = int(found - groups.begin());
    body.awake = false;
}

void Bodies::Leave(Body& body)
{
    if (body.group >= 0) std::erase(groups[std::size_t(std::exchange(body.group, -1))].members, &body);
}

std::span<Body* const> Bodies::Choose(const Glance& glance)
{
    choices++;
    chosen.clear();
    const auto add = [this](Body* body) {
        if (body->live && std::exchange(body->chosen, choices) != choices) chosen.push_back(body);
    };
    std::ranges::for_each(awake, add);
    std::ranges::for_each(casting, add);
    for (const Group& group : groups)
        if (glance.MayShow(group)) std::ranges::for_each(group.members, add);
    std::ranges::for_each(dressed, add);
    dressed.clear();
    return chosen;
}

}
