#include "game/family/actions/hand_pose.h"

namespace KelboGame::Family::Actions {

namespace {

constexpr std::array<float, 3> Straight{0, 0, 0}, Tucked{0, 8, 8}, Closed{85, 100, 60};

constexpr PoseDef Poses[] = {
    {},
    {{0.6f, 0.6f, 0.3f}, {{{5, 10, 8}, {14, 18, 10}, {17, 22, 12}, {21, 26, 13}, {25, 28, 14}}}, {0, 4, 0, -4, -8}},
    {{0.5f, 0.8f, 0.05f}, {{Straight, {2, 2, 2}, {2, 2, 2}, {3, 2, 2}, {4, 2, 2}}}, {0, 6, 0, -5, -10}},
    {{0.55f, 0.4f, 0.65f}, {{Tucked, Closed, Closed, Closed, Closed}}, {0, 2, 0, -2, -4}, 1},
    {{0.55f, 0.4f, 0.65f}, {{Tucked, Straight, Closed, Closed, Closed}}, {0, 3, 0, -2, -4}, 2},
    {{0.15f, 1, 0}, {{Straight, Closed, Closed, Closed, Closed}}, {0, 2, 0, -2, -4}},
    {{0.55f, 0.4f, 0.6f}, {{{8, 20, 15}, {35, 40, 20}, {40, 45, 25}, {45, 50, 25}, {50, 50, 25}}}, {0, 3, 0, -3, -6}},
    {{0.5f, 0.6f, 0.4f}, {{{5, 15, 10}, {20, 25, 15}, {22, 27, 15}, {25, 30, 15}, {28, 30, 15}}}, {0, 3, 0, -3, -6}},
    // thumb, index and middle finger meet at a thin handle
    {{0.83f, 0.07f, 0.55f},
     {{{0, 10, 10}, {45, 60, 15}, {55, 65, 20}, {65, 75, 25}, {70, 80, 25}}},
     {0, 2, 0, -2, -4}}};

}

const PoseDef& PoseDef::Of(HandPose pose) { return Poses[std::size_t(pose)]; }

}
