#pragma once

#include "engine/render/camera.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "game/base/loading.h"
#include "game/family/speech/family_voice_bank.h"
#include "game/shell/boot/loading_views.h"

#include <array>

namespace KelboGame::Shell {

/// The only component of the first scene: shows pictures of the town while it opens the scene that is played, waits
/// until everybody there is ready and frames come evenly, fades out and goes.
class MobileBoot final : public Engine::Component {
public:
    // set in the scene
    std::string font;    // such as "fonts/default"; empty: the screens' own
    std::string gameplayScene = "HouseRefinementV9";
    // What everybody there needs at once: workers read it before.
    std::vector<std::string> bodies;     // models
    std::vector<std::string> motions;    // clips
    std::vector<std::string> grounds;    // that people walk on
    std::vector<std::string> voices;     // speakers
    std::string wallpaper;               // of phone and laptop
    std::string probes;                  // the light in the house

    static inline bool SamplingFrames = false;    // frames are being judged

    // What the last start spent its time on, in seconds. Those who get ready side by side count from the scene's opening;
    // below 0: not yet.
    static inline float UpdateCheckSeconds = 0, SceneLoadSeconds = 0, CityReadySeconds = 0, GraphicsSeconds = 0,
                        SettleSeconds = 0;
    static inline float TrafficReadySeconds = -1, PeopleReadySeconds = -1, FamilyReadySeconds = -1,
                        CellsReadySeconds = -1;

    void Created() override;
    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Focused(bool on) override;
    void Disabled() override { FinishLoading(); }

    static constexpr int Order = 30000;    // in LateFrame it has the last word on where the camera looks

private:
    static constexpr int Slides = LoadingViews::Count;
    using Slide = Engine::TextureRef;

    // mobile_boot.cpp: the order of things
    Engine::Sequence Boot();
    Engine::Sequence Warmup();
    Engine::Sequence WarmNearbyViews();
    Engine::Sequence ShowView();
    float ReadAhead() const;         // the share that is there; 1: all
    bool Prepared(float seconds);    // everybody in the scene, and there is a camera
    void RestoreCamera();
    void FinishLoading();

    // mobile_boot_update.cpp: whether this build may be played
    Engine::Sequence CheckRequiredUpdate();    // ends only when no update is required
    void ShowRequiredUpdate();

    // mobile_boot_presentation.cpp: what the player sees meanwhile
    void BuildPresentation();
    static Engine::Ui::Box& Rect(Engine::Ui::Box& parent, std::string_view name, Engine::Vec2 low, Engine::Vec2 high);
    Engine::Ui::Label& Text(Engine::Ui::Box& parent, std::string_view text, float size, Engine::Vec2 low,
                            Engine::Vec2 high);
    void BuildStatusShadow();
    void BuildRail();
    void SetProgress(float progress);
    void TickPresentation(float seconds);
    void QueueSlide(int index);
    void TakeSlide();
    Engine::Sequence ReleaseUnusedSlides();

    std::array<Slide, Slides> slides;    // none until it is loaded
    Engine::Job<Slide> pendingSlide;     // the one on its way
    int pendingIndex = 0, first = 0;
    float elapsed = 0;
    bool finishing = false;    // the pictures stand still
    Engine::Ref<Engine::Ui::TextureView> scenery, next;
    Engine::Ref<Engine::Ui::Box> safe, fill;
    Engine::Ref<Engine::Ui::Label> status, chapter;
    Engine::Ref<Engine::Ui::Fade> group;

    bool updateBlocked = false, recheckUpdate = false;
    Engine::Ref<Engine::Ui::Box> updatePanel;

    std::vector<Engine::Asset<Family::FamilyVoiceBank>> banks;    // kept until their speakers have them
    std::optional<Engine::Restore<bool>> silence;
    std::optional<Engine::Scenes::Haste> haste;    // nobody plays yet: all scenes may come at once
    Engine::Ref<Engine::Object> warmingCamera;     // it looks around
    Engine::Quat originalCameraRotation, cameraTurn;

public:
    FIELDS(MobileBoot, font, gameplayScene, bodies, motions, grounds, voices, wallpaper, probes)
};

}
