#include "engine/data/dates.h"
#include "engine/render/picture_file.h"
#include "game/devices/creator/vlog_camera.h"
#include "game/devices/device_library.h"

/// Recordings: pictures are asked for at the end of frames and written, in order, when they have come from the GPU.
namespace KelboGame::Devices {

using namespace Engine;

namespace {

constexpr double PictureEvery = 1 / 12., Rounding = 1e-6;    // seconds; sums of frames miss a due time by less
constexpr float ShortestVideo = 0.08f;                       // seconds
constexpr int Quality = 78;                                  // of the pictures
constexpr std::int64_t MostStored = 127 << 20;               // bytes, with the clip that is recorded

}

float VlogCamera::RecordingLimit() const
{
    if (!std::isfinite(maxDuration) || maxDuration <= 0) return MaxVideoDuration;
    return Engine::Hold(maxDuration, ShortestVideo, MaxVideoDuration);
}

float VlogCamera::Elapsed() const
{
    return take ? Engine::Hold(float(Clock().Unscaled() - take->started), 0, RecordingLimit()) : 0;
}

bool VlogCamera::StartRecording(bool photo)
{
    if (take || !Active() || !library) return false;
    if (!library->HasSpace()) {
        Message("Storage full. Remove a recording from Gallery.");
        return false;
    }
    const std::int64_t now = Dates::Utc();
    auto clip = std::make_shared<DeviceClip>();
    clip->id = Id::New();
    clip->title = (photo ? "Photo " : "Vlog ") + Dates::Show(Dates::LocalOf(now), "dd MMM HH:mm");
    clip->created = Dates::Write(now);
    clip->lens = Selfie() ? "Front" : "Rear";
    clip->photo = photo;
    clip->width = Preview()->Width(), clip->height = Preview()->Height();
    try {
        const double time = Clock().Unscaled();
        take.reset(new Take{VlogWriter(library->ClipPath(clip->id)), clip, nullptr, time, time, {}});
        if (!photo) {
            take->sampler = std::make_unique<VlogContentSampler>(performance->object, *lens);
            return true;
        }
        TakePicture(0);
        Write(true);
    } catch (const std::exception& e) {
        take.reset();
        Message(std::string("Cannot record: ") + e.what());
        return false;
    }
    StopRecording();
    return true;
}

Sequence VlogCamera::Capture()
{
    while (true) {
        co_await FrameEnd();
        if (take) CaptureFrame();
    }
}

void VlogCamera::CaptureFrame()
{
    const double now = Clock().Unscaled();
    if (now - take->started >= double(RecordingLimit()) - Rounding)
        return StopAtLimit("Recording limit reached. Video saved to Gallery.");
    if (library->UsedBytes() + take->writer.Length() >= MostStored)
        return StopAtLimit("Storage limit reached. Video saved to Gallery.");
    try {
        if (now >= take->due - Rounding) {
            take->due = now + PictureEvery;
            TakePicture(Elapsed());
        }
        Write(false);
    } catch (const std::exception& e) {
        take.reset();
        Message(std::string("Recording failed: ") + e.what());
    }
}

void VlogCamera::TakePicture(float time)
{
    if (take->sampler) take->sampler->Sample(performance->object, *lens, time);
    if (auto picture = lens->Read()) take->coming.push_back({time, std::move(picture)});
}

void VlogCamera::Write(bool wait)
{
    for (auto& coming = take->coming; !coming.empty(); coming.pop_front()) {
        const auto& [time, picture] = coming.front();
        if (wait) lens->Wait(*picture);
        if (!picture->Here()) return;
        take->writer.Add(time, Render::PackPhoto(picture->width, picture->height, picture->pixels, Quality));
        take->clip->frames++;
    }
}

void VlogCamera::StopRecording()
{
    if (!take) return;
    const float length = Elapsed();
    try {
        Write(true);
        const std::unique_ptr<Take> done = std::move(take);
        if (!done->clip->photo) done->clip->duration = std::max(length, ShortestVideo);
        if (done->clip->frames > 0) return Keep(*done);
        done->writer.Drop();
        Message("Recording stopped before the first frame. No video was saved.");
    } catch (const std::exception& e) {
        take.reset();
        Message(std::string("Could not finish recording: ") + e.what());
    }
}

void VlogCamera::Keep(Take& done)
{
    const Shared<DeviceClip> clip = done.clip;
    clip->bytes = done.writer.Finish();
    if (done.sampler) clip->content = std::make_shared<VlogContentProfile>(done.sampler->Finish());
    if (!library->Add(clip)) return Message(library->error);
    Saved(clip);
    Message(clip->photo ? "Photo saved to Gallery" : "Video saved to Gallery");
}

void VlogCamera::StopAtLimit(const char* text)
{
    const Shared<DeviceClip> clip = take->clip;
    StopRecording();
    const auto& clips = library->data.clips;
    if (std::ranges::find(clips, clip) != clips.end()) Message(text);
}

void VlogCamera::Paused(bool inBackground)
{
    if (inBackground) StopRecording();
}

}
