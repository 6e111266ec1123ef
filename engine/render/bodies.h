#pragma once

#include "engine/core/world.h"
#include "engine/render/glance.h"

namespace Engine::Render {

/// The bodies of all drawables of a world. Most of them stand still and don't change: those rest in groups. Those that move
/// out of sight ride with parties. So a picture costs what is in view.
class Bodies {
public:
    explicit Bodies(Workshop& shop) : shop(shop) {}

    bool Take(World& world);    // who is there, and who of them is live; true when that has changed
    void Regroup();             // the same among those who are there
    bool Bury();                // who is gone for good; true when there was one
    bool Follow(float seconds, const Patience& patience);    // what they have changed; true: nothing is missing
    bool NearIsThere() const { return nearIsThere; }         // nor was anything missing near a camera

    void Clear() { all.clear(); }

    std::span<const std::unique_ptr<Body>> All() const { return all; }
    std::span<Body* const> Live() const { return live; }              // in the order of the tree
    std::span<Body* const> Lamps() const { return lamps; }            // those that have some
    std::span<const Body* const> People() const { return people; }    // and animals
    std::span<const Glance::StandIn> StandIns() const { return standIns; }

    using Casts = std::function<bool(const Box& box, std::span<const int> rooms)>;    // from there into the picture
    /// Whoever may show to a camera, is still dressed for an earlier picture, or casts a shadow that moves.
    std::span<Body* const> Choose(const Glance& glance, std::uint64_t look, const Casts& casts);
    void Keep(Body& body) { dressed.push_back(&body); }    // he comes along in the next choice, too

private:
    bool IsNear(const Body& body) const;
    void FindStandIns();
    void Rouse();
    void Join(Body& body);    // to the group where it rests
    void Leave(Body& body);
    void Ride(Body& body);    // with its party, until that comes into view
    void Board(Body& body);
    void Travel();    // all parties
    void Place(Party& party) const;

    Workshop& shop;
    Found<Drawable> drawables;
    std::vector<std::unique_ptr<Body>> all;
    std::vector<Body*> unread;    // new ones whose files are still to come
    std::vector<Body*> live;
    std::vector<Body*> awake;    // of them: those that may look different in every picture
    std::vector<Body*> lamps;
    std::vector<const Body*> people;
    std::vector<Group> groups;    // of those that rest
    std::vector<Party> parties;
    std::vector<Body*> dressed, chosen;
    std::vector<Glance::StandIn> standIns;
    std::uint64_t choices = 0;
    bool nearIsThere = false;
};

}
