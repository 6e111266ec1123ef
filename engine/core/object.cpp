#include "engine/core/object.h"

#include "engine/core/component.h"

namespace Engine {

Object& Brood::Add(std::unique_ptr<Object> object, bool first)
{
    object->rank = first ? --low : high++;
    return **objects.insert(first ? objects.begin() : objects.end(), std::move(object));
}

std::unique_ptr<Object> Brood::Take(Object& object)
{
    const auto place = std::lower_bound(objects.begin(), objects.end(), object.rank,
                                        [](const auto& other, std::int64_t rank) { return other->rank < rank; });
    std::unique_ptr<Object> taken = std::move(*place);
    objects.erase(place);
    return taken;
}

Object::Object(World& world, Scene& scene, std::string name, std::uint32_t id)
    : name(std::move(name)), world(world), id(id), scene(&scene)
{}

Object::~Object() = default;

std::string Object::Path() const { return parent ? parent->Path() + "/" + PathName() : PathName(); }

std::string Object::PathName() const
{
    int number = 1;
    for (const auto& other : Siblings().All()) {
        if (other.get() == this) return number > 1 ? name + "#" + std::to_string(number) : name;
        number += other->name == name;
    }
    return name;    // it is leaving
}

Brood& Object::Siblings() const { return parent ? parent->children : scene->roots; }

void Object::SetActive(bool on)
{
    if (active && !on) world.Leaves(*this);
    const bool changed = active != on;
    active = on;
    Settle();
    if (changed) world.Rearranges(parent);
}

void Object::Settle()
{
    const bool should = active && (parent ? parent->inPlay : scene->open);
    if (should == inPlay || Leaving()) return;
    std::vector<Component*> met;
    Enter(should, met);
    world.components.Switched(met);
    should ? world.Greet(std::move(met)) : world.SwitchOff(std::move(met));
}

void Object::Enter(bool play, std::vector<Component*>& met)
{
    if (inPlay == play || (play && !active)) return;
    inPlay = play;
    for (const auto& component : components) met.push_back(component.get());
    for (const auto& child : children.All()) child->Enter(play, met);
}

void Object::SetParent(Object* to, bool keepWorld)
{
    if (Leaving() || to == parent) return;
    if (to && to->IsUnder(*this)) throw std::logic_error(Path() + " can't stand under itself");
    const Place place = WorldPlace();
    const Vec3 size = Scale();
    std::unique_ptr<Object> self = Siblings().Take(*this);
    Object* const before = std::exchange(parent, to);
    if (to) MoveInto(*to->scene);
    Siblings().Add(std::move(self));
    Moved();
    if (keepWorld) {
        SetPlace(place);
        const Vec3 now = Scale();
        const auto share = [](float wanted, float is) { return is == 0 ? 1 : wanted / is; };
        SetLocalScale(scale * Vec3{share(size.x, now.x), share(size.y, now.y), share(size.z, now.z)});
    }
    world.components.Moved(*this);
    if (to && to->Leaving()) Destroy(*this);    // it joins what leaves
    else Settle();
    world.Rearranges(before);
    world.Rearranges(to);
}

void Object::MoveInto(Scene& other)
{
    scene = &other;
    for (const auto& child : children.All()) child->MoveInto(other);
}

void Object::MoveToFront()
{
    Siblings().Add(Siblings().Take(*this), true);
    world.components.Moved(*this);
    world.Rearranges(parent);
}

Object* Object::Child(std::string_view name) const
{
    for (const auto& child : children.All())
        if (child->name == name) return child.get();
    return nullptr;
}

bool Object::IsUnder(const Object& other) const
{
    for (const Object* above = this; above; above = above->parent)
        if (above == &other) return true;
    return false;
}

bool Object::Precedes(const Object& other) const
{
    const auto depth = [](const Object* object) {
        int above = 0;
        while ((object = object->parent)) above++;
        return above;
    };
    const Object *a = this, *b = &other;
    int below = depth(a) - depth(b);
    for (; below > 0; below--)
        if ((a = a->parent) == b) return false;
    for (; below < 0; below++)
        if ((b = b->parent) == a) return true;
    while (a->parent != b->parent) a = a->parent, b = b->parent;
    return a->scene == b->scene ? a->rank < b->rank : a->scene->number < b->scene->number;
}

Object* Object::Find(std::string_view wanted)
{
    if (name == wanted) return this;
    for (const auto& child : children.All())
        if (Object* found = child->Find(wanted)) return found;
    return nullptr;
}

Component& Object::Add(const Type& type)
{
    if (type.onePerObject)
        if (Component* first = Present(type)) return *first;
    for (const Type* need : type.needs)
        if (!Present(*need)) Add(*need);
    Component& added = Append(type);
    if (inPlay) world.Greet({&added});
    return added;
}

std::vector<Component*> Object::Add(std::span<const Type* const> types)
{
    std::vector<Component*> added(types.size()), all;
    const auto append = [&](const auto& self, const Type& type, Component** listed) -> void {
        for (const Type* need : type.needs) {    // first, since constructors ask for them
            const auto at = std::find(types.begin(), types.end(), need) - types.begin();
            if (at < std::ssize(types) && !added[at]) self(self, *need, &added[at]);
            else if (!Present(*need)) self(self, *need, nullptr);
        }
        all.push_back(&Append(type));
        if (listed) *listed = all.back();
    };
    for (std::size_t i = 0; i < types.size(); i++)
        if (!added[i]) append(append, *types[i], &added[i]);
    if (inPlay) world.Greet(std::move(all));
    return added;
}

Component* Object::Present(const Type& type) const
{
    const auto found =
        std::find_if(components.begin(), components.end(), [&](const auto& c) { return c->type == &type; });
    return found == components.end() ? nullptr : found->get();
}

Component& Object::Append(const Type& type)
{
    Component::owner = this;
    Component& added = *components.emplace_back(type.make());
    added.type = &type;
    watched |= type.watchesPlace;
    if (Leaving()) added.Leave();    // who joins what leaves goes with it
    else world.components.Add(added);
    return added;
}

}
