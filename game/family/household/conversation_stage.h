#pragma once

#include "game/character/moment.h"
#include "game/character/orbit_camera.h"
#include "game/character/veil.h"
#include "game/family/members/gaze.h"

namespace KelboGame::Family {

class FamilyLife;
class FamilyNpc;

/// Sets the scene for a talk: the player turns to whom he talks with, the dog too, and the camera shows who speaks as soon
/// as he faces the other, over whose shoulder it looks. It gives the view back as soon as the player walks or looks around.
class ConversationStage final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<FamilyLife> life;
    Engine::Ref<Character::OrbitCamera> orbit;

    static constexpr int Order = 110;    // behind the camera that it replaces
    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;

    struct Framing {
        float height = 1, faceAt = 0.5f;    // metres that the picture shows at the face; its place, from below
        float above = 0;                    // metres that the camera looks down from
    };

private:
    struct Partner {    // of the player
        Engine::Object *body, *head;
        bool speaks;
        FamilyNpc* member;    // none: the dog
    };
    struct Shot {
        Engine::Ref<Engine::Object> speaker, listener;    // their heads
        Engine::Vec3 offset;                              // of the camera from the speaker's face
        Framing framing;
        Engine::Vec3 between;    // from the speaker to the listener
        float ahead = 0;         // where the speaker's body looked
    };
    std::optional<Partner> WithWhom() const;
    void FacePartner(const Engine::Object& head);
    bool PlayerLeads();                               // he walks or looks around
    float Ahead(const Engine::Object& head) const;    // degrees: where the body under it looks
    bool WaitsFor(const Engine::Object& speaker, const Engine::Object& listener, const Partner& partner);
    bool Moved(const Shot& shot) const;    // one of both, since it was found
    void ShowBoth(Engine::Vec3 way, bool dog);
    std::optional<Shot> FindShot(Engine::Object& speaker, Engine::Object& listener, const Framing& framing) const;
    float OffPicture(const Shot& shot, Engine::Vec3 person) const;    // degrees beyond its rim
    bool SeesFrom(Engine::Vec3 eye, Engine::Vec3 person) const;
    int Bystanders(const Shot& shot) const;    // who stay there
    bool Clear(const Shot& shot, float belowFace = 0, float radius = 0.07f) const;
    void Show();
    void HideOthers(bool cut);
    void GiveBack();

    Engine::Ref<Engine::Render::Camera> view;
    Engine::Ref<Attention> attention;    // the player's
    Engine::Ref<Engine::Object> playerHead;
    std::optional<Shot> shot;                     // none: the view is the player's
    std::optional<Character::TakenOver> taken;    // while there is one
    bool released = false;                        // for the rest of the talk
    bool down = false;                            // at the dog: so the player's view was turned last
    float looked = 0;                             // degrees that he has turned the view
    double began = 0, nextCheck = 0;
    double waitsSince = -1;    // for the next speaker
    Engine::Vec3 face;         // of the speaker, without the trembling of his head
    float fieldOfView = 60;    // as it was found
    Character::Veil hidden;
    std::vector<Engine::Ref<const Engine::Object>> keptOut;    // of the picture

public:
    FIELDS(ConversationStage, life, orbit)
};

}
