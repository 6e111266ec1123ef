/*
 * Gives each shell a copy of its mesh without the triangles that the cuts name, and takes the
 * copies back at the end. One reader walks through the numbers for all shells, so its position
 * carries over from one to the next, and a single number too many or too few would shift all that
 * follows.
 */
#include "game/review/fleet_crash_shell.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Review {

using Engine::BadData;
using Engine::Render::Mesh;

COMPONENT(FleetCrashShell)

namespace {

/// Reads the cuts of one shell after the other. Whatever doesn't fit is the same error.
class CutReader {
public:
    // Keeps a reference, so the numbers must outlive the reader.
    explicit CutReader(const std::string& numbers) : numbers(numbers) {}

    void Trim(Mesh& shell, const std::string& name)
    {
        for (std::int32_t records = Next(name); records > 0; records--) {
            const std::int32_t part = Next(name), triangles = Next(name), gone = Next(name);
            // The part is checked before it is used as an index. The triangle count must fit the
            // mesh exactly, which catches cuts made for another mesh.
            if (part < 0 || std::size_t(part) >= shell.parts.size() || triangles < 0 || gone > triangles ||
                shell.parts[std::size_t(part)].size() != std::size_t(triangles) * 3)
                Fail(name);
            Cut(shell.parts[std::size_t(part)], gone, name);
        }
    }

private:
    [[noreturn]] static void Fail(const std::string& name)
    {
        throw BadData("Crash panel indices do not match " + name);
    }

    std::int32_t Next(const std::string& name)
    {
        if (at + 4 > numbers.size()) Fail(name);
        std::uint32_t value = 0;
        // The cast to an unsigned byte keeps high bytes from spreading their sign. The bytes 44,
        // 1, 0, 0 give 300; four times 255 gives -1.
        for (int byte = 0; byte < 4; byte++) value |= std::uint32_t(std::uint8_t(numbers[at++])) << 8 * byte;
        return std::int32_t(value);
    }

    void Cut(std::vector<std::uint32_t>& corners, std::int32_t gone, const std::string& name)
    {
        const auto count = std::int32_t(corners.size() / 3);
        std::vector<std::uint32_t> left;
        std::int32_t kept = 0;    // triangles that have been looked at
        // Copies what lies between two cuts: of five triangles without 1 and 3, it takes 0, then
        // 2, then 4.
        const auto keepUpTo = [&](std::int32_t triangle) {
            left.insert(left.end(), corners.begin() + kept * 3, corners.begin() + triangle * 3);
        };
        // Has to be read although it isn't used, or the next record would begin with it.
        if (gone <= 0) Next(name);    // stands for none
        for (; gone > 0; gone--) {
            const std::int32_t triangle = Next(name);
            // Refuses numbers that repeat or fall as well as those beyond the end.
            if (triangle < kept || triangle >= count) Fail(name);
            keepUpTo(triangle);
            kept = triangle + 1;
        }
        keepUpTo(count);
        corners = std::move(left);
    }

    const std::string& numbers;
    std::size_t at = 0;
};

}

void FleetCrashShell::Created()
{
    if (!cuts) return;
    CutReader reader(cuts->numbers);
    for (const auto& shell : shells) {
        const Mesh& whole = *shell->mesh;
        auto trimmed = std::make_shared<Mesh>(whole);
        trimmed->name = whole.name + " crash shell";
        reader.Trim(*trimmed, whole.name);
        trimmed->Update(whole.Bounds());
        // Before the move, which empties the pointer. Entry i here belongs to shell i, as
        // Destroyed expects.
        kept.push_back(trimmed);
        shell->mesh = std::move(trimmed);
    }
}

void FleetCrashShell::Destroyed()
{
    // A shell that has been given another mesh since then keeps it.
    for (std::size_t i = 0; i < kept.size(); i++)
        if (shells[i] && shells[i]->mesh == kept[i]) shells[i]->mesh = nullptr;
    kept.clear();
}

}
