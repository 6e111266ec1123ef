#include "game/devices/creator/vlog_archive.h"

#include "engine/data/files.h"
#include "engine/data/json.h"

#include <algorithm>
#include <bit>
#include <filesystem>
#include <unistd.h>

namespace KelboGame::Devices {

using Engine::BadData;
namespace Files = Engine::Files;

namespace {

constexpr std::string_view Header = "\5TKVL1";    // its length comes first

static_assert(std::endian::native == std::endian::little, "numbers stand in the file as they do in memory");

ClipFile Open(const std::string& path, const char* mode) { return {std::fopen(path.c_str(), mode), std::fclose}; }

ClipFile Begin(const std::string& path)
{
    std::error_code toldByOpening;    // after a start on a full disk there may be no folder yet
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), toldByOpening);
    return Open(path, "wbxe");
}

}

VlogArchive::VlogArchive(const std::string& path) : path(path), file(Open(path, "rbe"))
{
    if (!file) Files::Fail("read", path);
    char header[Header.size()]{};
    Take(header, 1);
    if (header[0] == Header[0]) Take(header + 1, Header.size() - 1);
    if (std::string_view(header, Header.size()) != Header) throw BadData("Unsupported recording");

    const auto size = std::int64_t(std::filesystem::file_size(path));
    std::int64_t at = Header.size();
    for (float previous = -1; at < size; previous = frames.back().time) {
        const auto time = Take<float>();
        const auto length = Take<std::int32_t>();
        at += sizeof time + sizeof length;
        if (!(time >= previous) || length < 1 || length > LargestPicture || length > size - at ||
            frames.size() == MostFrames)
            throw BadData("Damaged recording");
        frames.push_back({time, length, at});
        GoTo(at += length);
    }
    if (frames.empty()) throw BadData("Empty recording");
}

int VlogArchive::FrameAt(float seconds) const
{
    const auto next = std::ranges::upper_bound(frames, seconds, {}, &Frame::time);
    return std::max(int(next - frames.begin()) - 1, 0);
}

std::string VlogArchive::Read(int index)
{
    const Frame& frame = frames[std::size_t(std::clamp(index, 0, Count() - 1))];
    std::string picture(std::size_t(frame.length), '\0');
    GoTo(frame.offset);
    Take(picture.data(), picture.size());
    return picture;
}

void VlogArchive::Take(void* to, std::size_t bytes)
{
    if (std::fread(to, 1, bytes, file.get()) == bytes) return;
    if (std::ferror(file.get())) Files::Fail("read", path);
    throw Engine::IoError("The recording ends too early.");
}

template<class T> T VlogArchive::Take()
{
    T value;
    Take(&value, sizeof value);
    return value;
}

void VlogArchive::GoTo(std::int64_t offset)
{
    if (fseeko(file.get(), offset, SEEK_SET) != 0) Files::Fail("read", path);
}

VlogWriter::VlogWriter(const std::string& path) : path(path), file(Begin(path + ".pending"))
{
    if (!file) Files::Fail("write", path);
    Put(Header.data(), Header.size());
}

void VlogWriter::Add(float seconds, std::string_view picture)
{
    const auto length = std::int32_t(picture.size());
    Put(&seconds, sizeof seconds);
    Put(&length, sizeof length);
    Put(picture.data(), picture.size());
}

std::int64_t VlogWriter::Length() const { return ftello(file.get()); }

void VlogWriter::Drop()
{
    file.reset();
    Files::Delete(path + ".pending");
}

std::int64_t VlogWriter::Finish()
{
    const std::int64_t bytes = Length();
    if (std::fflush(file.get()) != 0 || fsync(fileno(file.get())) != 0) Files::Fail("write", path);
    file.reset();
    if (std::rename((path + ".pending").c_str(), path.c_str()) != 0) Files::Fail("write", path);
    return bytes;
}

void VlogWriter::Put(const void* from, std::size_t bytes)
{
    if (std::fwrite(from, 1, bytes, file.get()) != bytes) Files::Fail("write", path);
}

}
