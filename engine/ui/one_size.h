#pragma once

#include "engine/core/component.h"

#include <vector>

namespace Engine::Ui {

class Label;

/// Labels below it that are of one size and have boxes of one size, as tabs and rows do, stay so: when one of them has no
/// room to grow on a small screen, or shrinks, all do. It must be there before them. One further below has its own.
class OneSize final : public Component {
public:
    void Add(Label& label);
    float Of(const Label& label);    // canvas units

private:
    struct Member {
        Ref<Label> label;
        float size = 0;    // as it was last
    };
    std::vector<Member> members;
};

}
