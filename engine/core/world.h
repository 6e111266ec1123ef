#pragma once

#include "engine/core/clock.h"
#include "engine/core/hooks.h"
#include "engine/core/object.h"
#include "engine/core/register.h"
#include "engine/core/scene.h"
#include "engine/core/sequence.h"

#include <mutex>
#include <thread>
#include <typeindex>

namespace Engine {

/// A part of the layer that works in every frame: input, physics, animation, pictures. One of each in a world.
class System {
public:
    virtual ~System() = default;
    virtual void Sample() {}         // devices and pointers, before anything moves
    virtual void Solve() {}          // one physics step, after its hooks: wheels, solver, contacts
    virtual void Interpolate() {}    // places between two physics steps
    virtual void Steer() {}          // walking agents
    virtual void Animate() {}        // clips, poses, limbs
    virtual void Show() {}           // layout, cameras, pictures
    virtual void Save() {}           // after the hooks of a pause or the end: the process may be killed now

    virtual void Leaving(Object&) {}       // it goes out of play: before its first Disabled
    virtual void Rearranged(Object&) {}    // its children came, went, or changed places
};

/// Owns all scenes, objects and components, and runs their frames.
class World {
public:
    explicit World(std::shared_ptr<const SceneSource> source = nullptr);
    ~World();
    World(const World&) = delete;

    Clocks clock;
    Scenes scenes;

    void Step(double seconds);    // one frame; in the background only the real clock moves

    Object& Create(std::string name, Object* parent = nullptr);    // a new root belongs to the first scene
    Object& Copy(const Object& what, Object* parent = nullptr);    // the whole tree, standing as the template does
    Object& Copy(const Object& what, const Place& place, Object* parent = nullptr);
    void DestroyAfter(Ref<Object> object, double seconds);    // of game time

    // Look-ups go through the scenes as opened, depth first; without the flag only through what is in play.
    template<class T> T* First(bool inactive = false);
    template<class T> Found<T> All(bool inactive = false);
    Object* Find(std::string_view name) const;    // by its exact name, inactive ones included

    template<class T, class... With> T& Use(With&&... with);    // the system of this type, made by its first use
    template<class T> T* Made() const;                          // none when nobody has used it

    // From the device. All hooks have ended when these return, since the process may be killed right after.
    void Pause(bool inBackground);
    void Focus(bool on);
    void LowMemory();
    void Quit();
    bool InBackground() const { return background; }
    bool HasFocus() const { return focus; }

    void Post(std::function<void()> call);    // from any thread, to the start of the next frame
    bool OnMainThread() const { return std::this_thread::get_id() == thread; }

private:
    friend Component;
    friend Object;
    friend Scenes;
    friend Scene;
    friend void Destroy(Ref<Object>);
    friend void Destroy(Ref<Component>);

    struct Leaving {
        std::vector<std::unique_ptr<Object>> objects;
        std::vector<std::unique_ptr<Component>> components;    // last, so that they go before their objects
    };

    void Sample();
    void CallLater();
    void Resume(Wait::Moment moment);
    void Dismiss();                                  // what was destroyed says goodbye and goes
    void Greet(std::vector<Component*> arrived);     // Created, then Enabled
    void Meet(Component& component);                 // Created
    void SwitchOff(std::vector<Component*> left);    // ends their flows, then Disabled
    void EndFlows(const std::vector<Component*>& leavers);
    void Take(Object& top);    // out of the tree and of every list
    void Take(Component& component);
    Object& Make(std::string name, Scene& scene, Object* parent, bool active);
    Object& Twin(const Object& what, Object* parent);
    void Notify(const char* name, const std::function<void(Component&)>& hook);
    void Save();
    void Leaves(Object& object);
    void Rearranges(Object* parent);

    Hooks hooks;
    Register components;
    std::vector<std::unique_ptr<Routine>> routines;
    std::vector<std::pair<Ref<Component>, std::function<void()>>> later;
    std::vector<std::pair<Ref<Object>, double>> timed;
    Leaving leaving;
    std::vector<std::pair<std::type_index, std::unique_ptr<System>>> systems;

    std::mutex access;    // of what other threads post
    std::vector<std::function<void()>> posted;
    std::thread::id thread = std::this_thread::get_id();

    std::uint32_t objects = 0;    // made so far
    bool background = false, focus = true;
};

/// Every Ref to it and to all below reads as none from the next line on. Its last hooks come at the end of the frame
/// and its memory goes after them, so whoever destroys itself may finish its call. What is gone is left alone.
void Destroy(Ref<Object> object);
void Destroy(Ref<Component> component);

}
