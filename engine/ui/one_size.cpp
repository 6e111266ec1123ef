#include "engine/ui/one_size.h"

#include "engine/ui/label.h"

namespace Engine::Ui {

void OneSize::Add(Label& label)
{
    std::erase_if(members, [](const Member& gone) { return !gone.label; });
    members.push_back({label});
}

/// Nor do smaller ones outgrow larger ones: what belongs to a heading never looks like one. Whoever had to shrink is none.
float OneSize::Of(const Label& label)
{
    const float height = label.box.Size().y;
    const auto shown = [](const Member& other) {
        return other.label && other.label->object.InPlay() && !other.label->text().empty();
    };
    const auto counts = [&](Label& other) {
        if (other.size() == label.size()) return other.box.Size().y == height;
        return other.size() > label.size() && other.Alone() >= other.size();
    };
    float size = Typesetter::Endless;
    for (const Member& other : members)
        if (shown(other) && counts(*other.label)) size = std::min(size, other.label->Alone());

    const auto own = std::ranges::find(members, &label, [](const Member& member) { return member.label.Get(); });
    if (std::exchange(own->size, size) != size)
        for (const Member& other : members)
            if (shown(other) && other.label->size() <= label.size()) other.label->Redraw();
    return size;
}

}
