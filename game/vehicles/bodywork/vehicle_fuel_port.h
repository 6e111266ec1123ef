#pragma once

#include "engine/maths/bounds.h"
#include "engine/particles/line.h"
#include "engine/render/made_model.h"
#include "engine/render/model.h"

namespace KelboGame::Vehicles {

class CityVehicle;

/// A car's fuel filler: a flap in its skin, behind it a neck with a screw cap on a tether. Whoever refuels the car opens
/// and shuts it. It follows the metal around it when that is dented.
class VehicleFuelPort final : public Engine::Component {
public:
    // set in the scene, in the car's own space
    bool fitted = false;    // where it is was measured on the drawing; else Defaults tells
    Engine::Vec3 localPosition, localOutward{-1, 0, 0};
    Engine::Colour paintColor;
    bool roundDoor = false;    // else a rectangle with round corners
    Engine::Vec2 doorSize{0.18f, 0.17f};
    std::vector<float> doorShape;    // how far the skin rises there, on a square grid; none: it is flat
    Engine::Ref<Engine::Render::Model> bodySurface;    // the panel in which it lies
    std::vector<std::int32_t> mountTriangle;           // the corners of that around its middle
    Engine::Vec3 mountWeights;                         // their shares in it
    Engine::Vec3 mountNormal;                          // and where they face in the undented car

    // what a drawing may have of it already
    Engine::Ref<Engine::Object> importedScrewCap;    // it is all that one sees: nothing is built
    Engine::Ref<Engine::Object> bodyFlapHinge;       // its flap, in an object whose z axis leads out of the car
    Engine::Render::MeshRef fittedDoorMesh;          // the shape of its flap, which shows in the body while it is shut

    // in the world
    Engine::Vec3 Port() const;        // where the nozzle enters
    Engine::Vec3 Outward() const;     // and from which side
    Engine::Vec3 LidTouch() const;    // the free edge of the flap, for a hand
    Engine::Vec3 CapTouch() const;

    void SetPose(float open, float removed);    // of the flap, and of the cap, which comes off: 0 to 1
    float OpenAmount() const { return openAmount; }
    float CapRemoved() const { return capRemoved; }

    struct Filler {
        Engine::Vec3 position, outward;
        Engine::Colour paint;
    };
    static Filler Defaults(const CityVehicle& car);    // where an ordinary car of its size has it, in its own space

    static constexpr bool OnePerObject = true;
    void Created() override;
    void LateFrame() override;
    void Disabled() override;

private:
    void BuildFlap();
    void BuildNeck();
    void BuildAssembly();
    void Unscrew();
    Engine::Render::MadeModel& Show(Engine::Object& on, const char* name, Engine::Render::MeshRef mesh,
                                    const Engine::Render::MaterialRef& wears);
    void Disc(const char* name, float ahead, float radius, float thickness, const Engine::Render::MaterialRef& wears);
    void HangTether();
    void FollowBodySurface();

    Engine::Ref<Engine::Object> assembly, hinge, recess, cap;    // its z axes lead out of the car
    Engine::Ref<Engine::Render::MadeModel> flap, lining, gap;
    Engine::Ref<Engine::Particles::Line> tether;
    Engine::Render::MaterialRef dark, alloy;
    Engine::Place rest;     // of the assembly, in the undented body
    Engine::Place screw;    // of the imported cap, in its parent
    Engine::Render::MeshRef followed;
    std::uint32_t followedChanges = 0;
    float openAmount = 0, capRemoved = 0;

public:
    FIELDS(VehicleFuelPort, fitted, localPosition, localOutward, paintColor, roundDoor, doorSize, doorShape,
           bodySurface, mountTriangle, mountWeights, mountNormal, importedScrewCap, bodyFlapHinge, OpenAmount,
           CapRemoved)
};

}
