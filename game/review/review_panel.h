#pragma once

#include "game/review/review_sheet.h"

namespace KelboGame::Review {

class FleetDrivingReview;

/// What a reviewer reads and presses. It is built once; from then on only texts change, and which keys are grey.
class ReviewPanel {
public:
    void Build(FleetDrivingReview& review);
    void Show();    // in each frame

private:
    using Key = ReviewSheet::Key;

    void AddPlaces();
    void AddCarControls();
    void AddPedals();
    void Fit();
    std::string Readout() const;
    std::string Damage() const;    // empty: there is nothing to tell

    Engine::Ref<FleetDrivingReview> review;
    ReviewSheet sheet;
    ReviewSheet::Plate readout, stage, status, damage;
    std::vector<Key> greyed;    // while a run owns the car
    Key night, roof, inspect, credits;
    std::vector<ReviewSheet::Plate> pedals;
};

}
