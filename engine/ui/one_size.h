#pragma once

#include "engine/core/component.h"
#include "engine/ui/typesetter.h"

namespace Engine::Ui {

class Label;

/// Labels below it that are of one size and have boxes of one size, as tabs and rows do, stay so: when one of them has no
/// room to grow on a small screen, or shrinks, all do. It must be there before them. One further below has its own.
class OneSize final : public Component {
public:
    void Add(Label& label);
    float Of(Label& label);    // canvas units

private:
    struct Kind {              // labels that look alike
        float size, height;    // of their letters as they were written, and of their boxes
        float letters = Typesetter::Endless, heading = Typesetter::Endless;    // that all have room for
    };
    static Kind* Find(std::vector<Kind>& kinds, Label& label);
    void Reckon();

    std::vector<Ref<Label>> members;
    std::vector<Kind> kinds, before;
    uint32_t picture = 0;    // for which they were reckoned
};

}
