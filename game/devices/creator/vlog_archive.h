#pragma once

#include <cstdint>
#include <cstdio>
#include <memory>
#include <string>
#include <vector>

/// A recording is one file: "TKVL1" and then JPEG pictures, each after its time and length.
namespace KelboGame::Devices {

using ClipFile = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

/// Reads one. What is no recording throws, with a text for the player.
class VlogArchive {
public:
    static constexpr std::size_t MostFrames = 1200;
    static constexpr std::int32_t LargestPicture = 2 << 20;    // bytes

    explicit VlogArchive(const std::string& path);

    int Count() const { return int(frames.size()); }
    int FrameAt(float seconds) const;
    float TimeOf(int index) const { return frames[std::size_t(index)].time; }
    std::string Read(int index);    // a picture

private:
    struct Frame {
        float time;
        std::int32_t length;
        std::int64_t offset;    // of the picture
    };

    void Take(void* to, std::size_t bytes);
    template<class T> T Take();
    void GoTo(std::int64_t offset);

    const std::string path;
    ClipFile file;
    std::vector<Frame> frames;
};

/// Writes one. It gets its name only when it is whole; until then, and if it never is, ".pending" follows it.
class VlogWriter {
public:
    explicit VlogWriter(const std::string& path);

    void Add(float seconds, std::string_view picture);
    std::int64_t Length() const;    // bytes so far
    std::int64_t Finish();          // gives its length
    void Drop();                    // deletes it

private:
    void Put(const void* from, std::size_t bytes);

    const std::string path;
    ClipFile file;
};

}
