#pragma once

#include "engine/data/asset.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace Engine {

/// A picture in memory that screens and models show. Its first row is the lowest one.
class Texture {
public:
    // One byte a pixel: white with that alpha. Four, red first. None in memory: cameras draw it.
    enum class Kind { Coverage, Colour, Live };

    Texture(Kind kind, int width, int height, std::vector<std::uint8_t> from = {})
        : kind(kind), width(width), pixels(std::move(from))
    {
        Grow(height);
    }
    static Texture Decode(std::string_view file);                // PNG or JPEG; throws BadData
    static std::pair<int, int> SizeOf(std::string_view file);    // without decoding it
    static bool IsOpaque(std::string_view file);                 // nothing shows through

    const Kind kind;
    bool shrinks = false;    // shown much smaller, too: the GPU keeps it in all sizes, so that it doesn't shimmer
    int Width() const { return width; }
    int Height() const { return height; }
    int Depth() const { return kind == Kind::Live ? 0 : kind == Kind::Coverage ? 1 : 4; }    // bytes a pixel
    const std::uint8_t* At(int x, int y) const { return &pixels[Offset(x, y)]; }

    /// For pictures that are only looked at: memory is left to others once the GPU has its copy.
    bool onlyShown = false;
    void Uploaded() const
    {
        if (onlyShown) std::vector<std::uint8_t>().swap(pixels);
    }

    void Write(int x, int y, int columns, int rows, const std::uint8_t* from);
    void Grow(int rows);    // on top; what is there stays
    Texture Halved() const;

    // Counts the changes, so that only new rows go to the GPU.
    std::uint32_t Changes() const { return changes; }
    std::uint32_t ChangeOf(int row) const { return rowChanges[std::size_t(row)]; }

private:
    std::size_t Offset(int x, int y) const
    {
        return (std::size_t(y) * std::size_t(width) + std::size_t(x)) * std::size_t(Depth());
    }

    int width, height = 0;
    mutable std::vector<std::uint8_t> pixels;
    std::vector<std::uint32_t> rowChanges;
    std::uint32_t changes = 0;
};
using TextureRef = std::shared_ptr<const Texture>;

/// A packaged JPEG for screens: ReadPhoto("LoadingViews/01-home"). BadData when it isn't there. Works on any thread.
TextureRef ReadPhoto(const std::string& path, bool shrinks = false);

/// The one that a worker was reading. None when it couldn't, which is logged.
TextureRef TakePhoto(Job<TextureRef>& coming);

template<> struct AssetFile<Texture> {
    static constexpr const char* Ending = ".png";
    static Texture Read(const std::string& text, const std::string&) { return Texture::Decode(text); }
};

}
