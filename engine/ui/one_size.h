#pragma once

#include "engine/core/component.h"

#include <map>
#include <vector>

namespace Engine::Ui {

class Label;

/// Labels below it that are of one size and have boxes of one size, as tabs and rows do, stay so: when one of them has no
/// room to grow on a small screen, or shrinks, all do. It must be there before them. One further below has its own.
class OneSize final : public Component {
public:
    void Add(Label& label);
    float Of(Label& label);    // canvas units

private:
    using Kind = std::pair<float, float>;    // size of the letters, height of the box
    static Kind KindOf(Label& label);
    void Reckon();

    std::vector<Ref<Label>> members;
    std::map<Kind, float> sizes;
    uint32_t picture = 0;    // for which they were reckoned
};

}
