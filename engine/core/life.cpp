#include "engine/core/component.h"
#include "engine/core/routine.h"

/// How objects come into the world and leave it.
namespace Engine {

void World::Greet(std::vector<Component*> arrived)
{
    SortByOrder(arrived);
    for (Component* component : arrived) Meet(*component);
    for (Component* component : arrived) component->Settle();
}

void World::Meet(Component& component)
{
    if (component.created || component.Leaving() || !component.object.InPlay()) return;
    component.created = true;
    if (!component.Guarded("Created", [&] { component.Created(); })) component.enabled = false;
}

void World::SwitchOff(std::vector<Component*> left)
{
    EndFlows(left);
    SortByOrder(left);
    for (Component* component : left) component->Settle();
}

void World::EndFlows(const std::vector<Component*>& leavers)
{
    if (std::none_of(leavers.begin(), leavers.end(), [](auto* component) { return component->flows > 0; })) return;
    for (std::size_t i = 0; i < routines.size(); i++) {    // by number: what ends may start another one
        Routine& routine = *routines[i];
        if (!routine.Over() && (routine.owner.Leaving() || !routine.owner.object.InPlay())) routine.Stop();
    }
}

void World::Leaves(Object& object)
{
    if (object.InPlay())
        for (std::size_t i = 0; i < systems.size(); i++) systems[i].second->Leaving(object);
}

void World::Rearranges(Object* parent)
{
    if (parent && !parent->Leaving())
        for (std::size_t i = 0; i < systems.size(); i++) systems[i].second->Rearranged(*parent);
}

void World::Take(Object& top)
{
    if (top.Leaving()) return;
    Leaves(top);
    if (top.Leaving()) return;    // somebody who heard of it was quicker
    Object::Walk(top, [&](Object& object) {
        object.Leave();
        for (const auto& component : object.components) {
            component->Leave();
            components.Remove(*component);
        }
    });
    leaving.objects.push_back(top.Siblings().Take(top));
    Rearranges(top.parent);
}

void World::Take(Component& component)
{
    if (component.Leaving()) return;
    component.Leave();
    components.Remove(component);
    auto& siblings = component.object.components;
    const auto place =
        std::find_if(siblings.begin(), siblings.end(), [&](const auto& c) { return c.get() == &component; });
    leaving.components.push_back(std::move(*place));
    siblings.erase(place);
}

void Destroy(Ref<Object> object)
{
    if (object) object->world.Take(*object);
}

void Destroy(Ref<Component> component)
{
    if (component) component->world.Take(*component);
}

void World::Dismiss()
{
    std::erase_if(timed, [this](const auto& entry) {
        if (entry.second <= clock.Now()) Destroy(entry.first);
        return !entry.first;
    });
    if (leaving.objects.empty() && leaving.components.empty()) return;

    Leaving gone;
    while (!leaving.objects.empty() || !leaving.components.empty()) {    // hooks may destroy more
        const Tracked::Farewell farewell;
        Leaving batch = std::exchange(leaving, {});
        std::vector<Component*> leavers;
        for (const auto& component : batch.components) leavers.push_back(component.get());
        for (const auto& top : batch.objects)
            Object::Walk(*top, [&](Object& object) {
                for (const auto& component : object.components) leavers.push_back(component.get());
            });
        SortByOrder(leavers);
        EndFlows(leavers);
        for (Component* component : leavers) component->Settle();
        for (Component* component : leavers)
            if (component->created) component->Guarded("Destroyed", [&] { component->Destroyed(); });
        std::move(batch.objects.begin(), batch.objects.end(), std::back_inserter(gone.objects));
        std::move(batch.components.begin(), batch.components.end(), std::back_inserter(gone.components));
    }
    hooks.Sweep();
    std::erase_if(routines, [](const auto& routine) { return routine->Over(); });
}

Object& World::Create(std::string name, Object* parent)
{
    if (!parent) return scenes.open.front()->Create(std::move(name));
    Object& object = Make(std::move(name), *parent->scene, parent, true);
    object.Settle();
    Rearranges(parent);
    return object;
}

Object& World::Make(std::string name, Scene& scene, Object* parent, bool active)
{
    std::unique_ptr<Object> made(new Object(*this, scene, std::move(name), ++objects));
    made->parent = parent;
    made->active = active;
    if (parent && parent->Leaving()) made->Leave();    // who joins what leaves goes with it
    return made->Siblings().Add(std::move(made));
}

Object& World::Copy(const Object& what, const Place& place, Object* parent)
{
    Object& copy = Twin(what, parent);
    copy.SetPlace(place);
    copy.SetActive(what.active);
    return copy;
}

Object& World::Copy(const Object& what, Object* parent)
{
    Object& copy = Twin(what, parent);
    copy.SetActive(what.active);
    return copy;
}

/// The copy is not active yet: everybody must be there before the first hook runs.
Object& World::Twin(const Object& what, Object* parent)
{
    std::vector<const Object*> originals;    // counted first, since the copy may be put below its own template
    Object::Walk(what, [&](const Object& object) { originals.push_back(&object); });

    Twins twins;
    std::vector<std::pair<const Component*, Component*>> pairs;
    for (const Object* from : originals) {
        Object* under = from == &what ? parent : static_cast<Object*>(twins[from->parent]);
        Object& to =
            Make(from->name, under ? *under->scene : *scenes.open.front(), under, from != &what && from->active);
        twins[from] = &to;
        to.layer = from->layer;
        to.local = from->local;
        to.scale = from->scale;
        for (const auto& component : from->components) {
            Component& twin = to.Append(*component->type);
            twin.enabled = component->enabled;
            twins[component.get()] = &twin;
            pairs.emplace_back(component.get(), &twin);
        }
    }
    for (const auto& [from, to] : pairs) from->type->copy(*from, *to, twins);
    return static_cast<Object&>(*twins[&what]);
}

}
