#pragma once

#include "engine/render/texture.h"

namespace Engine::Render {

/// A picture of a model or of its light on the way to the GPU: as it is, or packed as phones want it.
struct GpuPicture {
    enum class Use : std::uint8_t {
        Colours,    // packed to an eighth, all but their transparency; also shown smaller
        Light,      // four numbers a pixel, packed to a quarter
        Screens     // as colours, for canvases
    };
    Use use;
    bool packed = false;

    struct Size {
        int width, height;
        std::vector<std::uint8_t> bytes;
    };
    std::vector<Size> sizes;    // the largest first; of plain colours the GPU makes the others

    static GpuPicture Of(const Texture& picture, Use use, bool packed);

    /// Of a PNG or JPEG, halved so often. Packing takes a while: what the build or an earlier start has made is kept.
    static GpuPicture Read(const std::string& file, Use use, bool packed, int halvings = 0);
    static GpuPicture Pack(const Texture& photo);          // for screens; kept as well
    static void Keep(const std::string& file, Use use);    // for later

    /// What a phone's package brings along in place of that file; `Read` takes it, too.
    static std::string Packed(const std::string& file, Use use);
    static bool IsPacked(std::string_view file);

    static constexpr int Tile = 256;    // pixels: so small ones share a texture, which is never packed
    static bool IsWorthPacking(std::string_view colours);
};
using GpuPictureRef = std::shared_ptr<const GpuPicture>;

}
