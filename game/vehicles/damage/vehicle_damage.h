#pragma once

#include "engine/audio/sound.h"
#include "engine/core/event.h"
#include "engine/physics/body.h"
#include "engine/render/made_model.h"
#include "engine/render/model.h"
#include "game/vehicles/damage/dented_panel.h"
#include "game/vehicles/damage/impact_effects.h"
#include "game/vehicles/damage/vehicle_impact_part.h"

#include <deque>

namespace KelboGame::Vehicles {

class CityVehicle;

/// What blows do to a vehicle: dents, cracks, loose lids, broken lamps, smoke. It stands beside CityVehicle, on cars of
/// the player and of the traffic alike. All that it knows of the drawing are the names of its nodes.
class VehicleDamage final : public Engine::Component {
public:
    // set in the scene, from the drawing's record
    std::vector<std::string> panels;            // nodes on the skin, which dents bend
    std::string lining;                         // the one of them that lies behind the metal
    std::vector<std::string> breakableParts;    // small lamps that break off; each is a bit of what is saved
    std::vector<VehicleImpactPart> impactParts;
    float dentRadius = 1.05f, maximumDent = 0.32f;    // metres: of an ordinary dent, and how deep any may go
    float savedBodyScale = 1;
    Engine::Ref<Engine::Object> engineBay;    // seen only once the bonnet doesn't shut
    bool ventedCompartment = false;           // the engine smokes only after blows on the nose, from here:
    Engine::Vec3 engineSmokeAnchor;
    float fittedFrontZ = 0;    // where the nose ends

    /// `inward` points into the vehicle. False when that was too weak, or too soon after the last one.
    bool Impact(Engine::Vec3 point, Engine::Vec3 inward, float metresPerSecond);

    Engine::Event<Engine::Vec3, float> Impacted;    // where in the world, and how hard: 0 to 1
    Engine::Event<> SurfaceChanged;                 // the skin, or what sits on it
    Engine::Event<> Repaired;

    // what has become of it
    float LocalDamage(Engine::Vec3 point) const;    // 0 to 1, at a point in the vehicle's space
    int DentCount() const { return int(dents.size()); }
    bool DentsPending() const { return !earlier.empty() || !pending.empty(); }    // the metal follows some frames later
    int Damaged(VehicleImpactKind kind) const;                                    // so many of its parts
    float LastImpactSpeedKph() const { return lastImpact * 3.6f; }
    int ParticleCount() const { return effects.Count(); }
    int CoolantParticleCount() const { return effects.SmokeCount(); }
    int LooseParts() const;
    int MissingParts() const;

    bool IsGone(std::string_view node) const;       // it broke off or burst
    Engine::Box BoundsOf(std::string_view node);    // in the world, as it sat in the whole vehicle
    std::vector<Engine::Ref<Engine::Render::Drawable>> CracksIn(const VehicleImpactPart& pane) const;

    /// Where a corner of a panel lies now, in the vehicle's space: for what sits in the metal. None while that is whole.
    std::optional<Engine::Vec3> CornerNow(std::string_view node, std::size_t corner) const;

    // kept, and made good
    void SaveTo(CityVehicleState& state) const;
    void LoadFrom(const CityVehicleState& state);    // its condition is the caller's
    void Repair();
    void ReleasePooledMeshes();                      // of one of the traffic that is put away
    void RefreshLooseAppearance();                   // what hangs loose has the vehicle's new paint and dust
    void ReleasedPanel(VehicleLoosePanel& panel);    // it tore off

    static constexpr bool OnePerObject = true;
    void Created() override;
    void Enabled() override;
    void Disabled() override;

private:
    static constexpr std::size_t MaxDents = 12, MaxDebris = 4;
    static constexpr std::size_t MostLamps = 30;       // that have a place in what is saved
    static bool BreaksOff(const std::string& node);    // lamps alone do, whatever else the scene lists

    struct Panel {    // a node of one of the vehicle's models
        Engine::Ref<Engine::Render::Model> model;
        std::string node;
        Engine::Affine inModel;
        Engine::Box size;       // in its own space
        bool hidden = false;    // from the start
        std::shared_ptr<DentedPanel> dented{};
    };
    struct Blow {    // in the vehicle's space
        Engine::Vec3 point, inward;
        float speed = 0, strength = 0;
        std::optional<std::size_t> dent;    // its number
    };
    struct Cracks {
        std::string pane;
        Engine::Ref<Engine::Render::MadeModel> overlay;
    };

    // vehicle_damage.cpp
    std::optional<std::size_t> PlaceFor(float strength);    // among the dents
    void GiveWay();                                         // the metal, to blows that wait; what sits on it follows
    Engine::Sequence ApplyPending();
    void Apply(Blow blow);
    void Rest();
    Engine::Sequence LetGo();
    bool HitsFront(Engine::Vec3 point, Engine::Vec3 inward) const;
    void PlayImpact(float strength);
    void Play(const char* clip, float volume);
    void Steam(const Blow& blow, Engine::Vec3 at);
    Engine::Sequence SteamOn();

    // vehicle_damage_panels.cpp: the drawing's nodes, and how they are bent and hidden
    void FindPanels();
    Panel* Find(std::string_view node);    // in the finest model
    Engine::Affine InVehicle(const Panel& panel) const;
    Engine::Box BoxOf(const Panel& panel) const;
    bool IsUnder(const Panel& panel, std::string_view node) const;
    void Show(std::string_view node, bool on);
    void Turn(std::string_view node, Engine::Quat turned);
    std::vector<Engine::Render::NodeChange> ChangesBelow(std::string_view node) const;
    void SeeFromAfar();    // what hangs loose or is missing, which coarser models can't tell
    bool DentReady(const VehicleDent& dent);
    void ApplyDent(const VehicleDent& dent);
    Engine::Sequence BendEarlier();    // dents of another play
    std::vector<VehicleDent> Reaching(const Panel& panel, std::span<const VehicleDent> all) const;
    float Deepest(const Panel& panel) const;
    static void Take(Panel& panel, std::shared_ptr<DentedPanel> dented);
    void FitToMetal();    // what hangs loose, and cracks
    Engine::Vec3 OnSkin(Engine::Vec3 point);
    Engine::Render::MeshRef MeshNow(Panel& panel);

    // vehicle_damage_parts.cpp
    void AffectParts(const Blow& blow);
    void Hit(VehicleImpactPart& part, const Blow& blow, bool frontal);
    void Fail(VehicleImpactPart& part, const Blow& blow);
    void ApplyPart(VehicleImpactPart& part);
    const VehicleImpactPart* CarrierOf(std::string_view node) const;    // the door in which it sits
    void BreakNearest(const Blow& blow);
    void Crack(VehicleImpactPart& pane);

    // vehicle_damage_debris.cpp: what comes off
    Engine::Object& SetFree(const std::string& name, std::string_view node, float kilograms);
    void CreateLoosePanel(VehicleImpactPart& part);
    void Throw(Engine::Object& piece, Engine::Vec3 velocity, Engine::Vec3 spin);
    void ClearDebris();

    // vehicle_damage_saving.cpp
    void ResetVisuals();

    Engine::Ref<CityVehicle> vehicle;
    Engine::Ref<Engine::Physics::Body> body;
    Engine::Ref<Engine::Audio::Sound> sound;
    Engine::Ref<Engine::Render::Model> finest;
    std::vector<Panel> surfaces;                                                  // found by the first blow
    std::vector<std::pair<Engine::Ref<Engine::Render::Model>, float>> coarser;    // and how near they are seen

    std::vector<VehicleDent> dents;
    std::vector<VehicleDent> earlier;    // those of another play that the metal doesn't show yet
    std::deque<Blow> pending;
    std::vector<Engine::Render::MeshRef> sources;    // whole panels, kept while there are blows
    Engine::Flow applying, resting;
    std::uint32_t broken = 0;    // a bit for each of the breakable parts
    std::vector<Cracks> cracks;
    std::vector<Engine::Ref<Engine::Object>> debris;    // the oldest first
    double nextImpact = 0;
    float lastImpact = 0;    // m/s
    double smokeUntil = 0;
    Engine::Flow smoking;
    ImpactEffects effects{*this};

public:
    FIELDS(VehicleDamage, panels, lining, breakableParts, impactParts, dentRadius, maximumDent, savedBodyScale,
           engineBay, ventedCompartment, engineSmokeAnchor, fittedFrontZ, DentCount, DentsPending, LastImpactSpeedKph,
           ParticleCount, LooseParts, MissingParts)
};

}
