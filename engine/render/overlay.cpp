#include "engine/render/overlay.h"

#include <algorithm>

namespace Engine {

namespace {

OverlaySheets sheets;
std::uint64_t versions = 0;

}

const OverlaySheets& ShownOverlays() { return sheets; }

void ShowOverlay(std::uint32_t canvas, int order, std::span<const OverlayVertex> vertices,
                 std::span<const std::uint32_t> indices, std::span<const OverlayBatch> batches, const TextureRef& into)
{
    std::erase_if(sheets, [&](const auto& sheet) {
        const auto& [oldOrder, number] = sheet.first;
        return number == canvas && (oldOrder != order || indices.empty());
    });
    if (indices.empty()) return;
    OverlaySheet& sheet = sheets[{order, canvas}];    // its memory is used again
    sheet.vertices.assign(vertices.begin(), vertices.end());
    sheet.indices.assign(indices.begin(), indices.end());
    sheet.batches.assign(batches.begin(), batches.end());
    sheet.into = into;
    sheet.version = ++versions;
}

}
