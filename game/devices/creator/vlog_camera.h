#pragma once

#include "engine/animation/figure.h"
#include "engine/core/event.h"
#include "engine/render/camera.h"
#include "engine/render/visible.h"
#include "game/character/filming.h"
#include "game/character/phone_performance.h"
#include "game/devices/creator/vlog_archive.h"
#include "game/devices/creator/vlog_content_sampler.h"
#include "game/devices/device_save.h"

#include <deque>

namespace KelboGame::Character {
class OrbitCamera;
}

namespace KelboGame::Devices {

class DeviceLibrary;

/// The phone's camera. While it is open its lens draws a live picture in every frame, from his hand or from a mount. A
/// video keeps up to twelve of them a second, a photo is a video of one.
class VlogCamera final : public Engine::Component, public Character::Filming {
public:
    // set in the scene
    Engine::Ref<Character::PhonePerformance> performance;
    Engine::Ref<Engine::Render::Camera> worldCamera;    // the game's own
    float maxDuration = 30;                             // seconds of a video

    static constexpr float MaxVideoDuration = 30;

    DeviceLibrary* library = nullptr;    // whoever sets it takes it back before it goes

    Engine::Event<const std::string&> Message;    // for the player
    Engine::Event<const Shared<DeviceClip>&> Saved;

    // What ends a recording keeps it: closing, flipping, another size or orientation.
    void Open(bool selfie);
    void Close();
    void Flip();
    bool Active() const { return lens && lens->IsEnabled(); }
    enum Wish { Lasting, Passing };    // remembered for the next time, or not
    void SetOrientation(bool landscape, Wish wish = Lasting);
    void SetLongSide(int pixels);    // of the picture
    void SetZoom(float times);       // 1 to 2

    /// The lens stands there, not at his hand. Whoever carries it is not in the picture.
    void SetWorldMount(Engine::Ref<Engine::Object> mount, Engine::Ref<Engine::Object> carrier = {});

    bool StartRecording(bool photo);
    void StopRecording();

    bool Recording() const override { return take != nullptr; }
    bool Selfie() const override { return performance && performance->Mode() == Character::PhoneMode::SelfieVideo; }
    Engine::Render::Camera* Lens() const override { return Active() ? lens.Get() : nullptr; }
    Engine::TextureRef Preview() const { return lens ? lens->target : nullptr; }
    bool Landscape() const { return lens && lens->Aspect() > 1; }
    int LongSide() const { return longSide; }
    float Zoom() const { return zoom; }
    float BaseFieldOfView() const;
    float RecordingLimit() const;    // seconds
    float Elapsed() const;           // seconds, 0 without a recording

    static constexpr int Order = 110;    // after arms and the game's camera
    void Created() override;
    void Started() override;
    void LateFrame() override;
    void Paused(bool inBackground) override;
    void Disabled() override { Close(); }

private:
    // vlog_camera.cpp: the lens
    void Shape(bool landscape);
    void BuildPreview(bool landscape);
    const Character::OrbitCamera* Eyes() const;    // none where nobody plays
    float Upwards() const;                         // degrees that his lens looks above the horizon
    Engine::Place InHand() const;
    Engine::Place OnMount() const;
    void Film(bool on);
    void Hide(Engine::Render::Camera& camera);
    void Show(Engine::Render::Camera& camera);
    void Put(Engine::Render::Visible& thing, bool hidden);

    // vlog_camera_recording.cpp
    struct Frame {
        float time;
        Engine::Render::SnapshotRef picture;    // on its way from the GPU
    };
    struct Take {
        VlogWriter writer;
        Shared<DeviceClip> clip;
        std::unique_ptr<VlogContentSampler> sampler;    // of a video
        double started, due;                            // when the next picture is
        std::deque<Frame> coming;
    };

    Engine::Sequence Capture();
    void CaptureFrame();
    void TakePicture(float time);
    void Write(bool wait);    // what has come, or all
    void Keep(Take& done);    // in the gallery
    void StopAtLimit(const char* text);

    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<Engine::Render::Camera> lens;
    Engine::Ref<Engine::Object> mount, carrier;
    int longSide = 480;    // pixels
    float zoom = 1;

    struct Found {
        Engine::Ref<Engine::Render::Visible> thing;
        bool hidden;
    };
    std::vector<Found> found;    // before the lens looked

    std::unique_ptr<Take> take;
    Engine::Flow capture;

public:
    FIELDS(VlogCamera, performance, worldCamera, maxDuration, Active, Recording, Elapsed)
};

}
