#include "game/ui/poster_shade.h"

namespace KelboGame {

namespace {

constexpr struct {
    float at, alpha;    // share of the width
} Columns[] = {{0, 0}, {0.43f, 0}, {0.595f, 1}, {1, 1}};
constexpr Engine::Colour Ink{9 / 255.f, 17 / 255.f, 27 / 255.f, 1};

}

void PosterShade::Fill(Engine::Ui::MeshMaker& mesh)
{
    const Engine::Area place = box.Local();
    for (std::uint32_t last = 0; const auto& column : Columns) {
        const Engine::Colour ink = Engine::Faded(Ink, column.alpha);
        const std::uint32_t low = mesh.Corner(place.At({column.at, 0}), ink);
        const std::uint32_t high = mesh.Corner(place.At({column.at, 1}), ink);
        if (column.at > 0) {
            mesh.Triangle(last, last + 1, high);
            mesh.Triangle(last, high, low);
        }
        last = low;
    }
}

}
