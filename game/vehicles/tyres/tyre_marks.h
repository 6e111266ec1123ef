#pragma once

#include "engine/render/made_model.h"

namespace KelboGame::Vehicles {

/// Marks that tyres leave on the ground: a ring of four-cornered pieces in one mesh, where the newest takes the place of
/// the oldest. Nothing is allocated once it is there, and each piece fades with its age.
class TyreMarks {
public:
    struct Piece {
        std::array<Engine::Vec3, 4> corners;    // in the world: left and right where it begins, then where it ends
        Engine::Vec2 across{0, 1}, along;       // the part of the picture that it wears
        std::array<std::uint8_t, 4> colour;
        float lasts = 12;    // seconds
    };

    /// On an object that stands at the world's origin.
    void Begin(Engine::Object& object, const Engine::Asset<Engine::Render::Film>& film, int capacity);
    void Add(const Piece& piece);
    void Show();    // in each frame, after all have been added
    void Hide();    // until the next one

    int Capacity() const { return int(fades.size()); }
    int Live() const;    // that haven't faded
    int Written() const { return written; }

private:
    Engine::Box Bounds() const;    // of those
    double Now() const { return model->Clock().Now(); }

    Engine::Ref<Engine::Render::MadeModel> model;
    std::vector<double> fades;    // when each is gone
    std::size_t oldest = 0;
    int written = 0;
    double visibleUntil = 0;
    bool changed = false;
};

}
