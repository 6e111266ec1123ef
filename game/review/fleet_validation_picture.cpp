/*
 * Measures how much of a crash picture is due to cracked glass, coolant smoke and the engine bay,
 * as a number of pixels. InspectPicture draws the view into a small texture, then hides one group
 * of parts at a time and counts what differs from the first picture. That first picture must have
 * settled, because any other change between two pictures would be counted for the hidden parts.
 */
#include "game/review/fleet_driving_validation.h"

/// Whether damage can be seen: the same picture once more without it.
namespace KelboGame::Review {

using namespace Engine;
using Render::Visible;

namespace {

constexpr int Width = 512, Height = 288;
constexpr int Differs = 10;    // of 255, in any colour

using Pixels = std::vector<std::uint8_t>;

Pixels Capture(Render::Camera& camera)
{
    camera.Draw();
    const Render::SnapshotRef read = camera.ReadNow();
    return read ? read->pixels : Pixels();    // none without a display
}

std::int32_t Differences(const Pixels& a, const Pixels& b)
{
    std::int32_t count = 0;
    // Three bytes make a pixel, and an incomplete one at the end is left out. Channels 100, 100,
    // 100 against 100, 109, 110 count once, for the last. An empty picture gives 0.
    for (std::size_t i = 0; i + 2 < std::min(a.size(), b.size()); i += 3) {
        const auto differs = [&](std::size_t part) { return std::abs(a[i + part] - b[i + part]) >= Differs; };
        count += differs(0) || differs(1) || differs(2);
    }
    return count;
}

/// Metal that was bent shows some pictures later, and would count as what is hidden next.
Pixels CaptureSettled(Render::Camera& camera)
{
    constexpr int Patience = 20;    // pictures
    Pixels before = Capture(camera);
    for (int i = 0; i < Patience; i++) {
        Pixels now = Capture(camera);
        const bool settled = Differences(before, now) == 0;
        before = std::move(now);
        // Two pictures in a row without a difference are enough; after 20 tries the latest is
        // taken as it is.
        if (settled) break;
    }
    return before;
}

std::int32_t Changed(Render::Camera& camera, const Pixels& base, std::vector<Ref<Visible>> parts)
{
    // Parts that are gone or already hidden can't change the picture, and with none left there is
    // no need to draw.
    std::erase_if(parts, [](const Ref<Visible>& part) { return !part || !part->Live() || part->hidden; });
    if (parts.empty()) return 0;
    std::vector<std::unique_ptr<Restore<bool>>> away;
    for (const Ref<Visible>& part : parts)
        away.push_back(std::make_unique<Restore<bool>>(part, &Visible::hidden, true));
    // The picture is taken before away is destroyed, which then gives every part its old
    // visibility back.
    return Differences(base, Capture(camera));
}

template<class Found> std::vector<Ref<Visible>> Parts(const Found& found)
{
    std::vector<Ref<Visible>> parts;
    for (const auto& part : found) parts.push_back(Ref<Visible>(&*part));
    return parts;
}

}

CrashPicture FleetDrivingValidation::InspectPicture(Vehicles::VehicleDamage& damage,
                                                    const Vehicles::VehicleImpactPart& pane)
{
    Render::Camera& camera = *Review().view;
    // The camera gets its own target back when this goes out of scope. All pictures must be drawn
    // before that, at the same size, to be comparable.
    const Restore<TextureRef> screen(Ref<Render::Camera>(camera), &Render::Camera::target,
                                     std::make_shared<Texture>(Texture::Kind::Live, Width, Height));
    std::vector<Ref<Visible>> smoke;
    for (const auto& child : damage.object.Children())
        if (child->name == "Pooled coolant smoke") smoke = Parts(child->AllBelow<Visible>(true));
    const Pixels base = CaptureSettled(camera);
    CrashPicture seen;
    seen.glass = Changed(camera, base, Parts(damage.CracksIn(pane)));
    seen.coolant = Changed(camera, base, smoke);
    if (damage.engineBay) seen.compartment = Changed(camera, base, Parts(damage.engineBay->AllBelow<Visible>()));
    return seen;
}

}
