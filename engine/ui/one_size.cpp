#include "engine/ui/one_size.h"

#include "engine/ui/label.h"

namespace Engine::Ui {

void OneSize::Add(Label& label)
{
    std::erase_if(labels, [](const Ref<Label>& gone) { return !gone; });
    labels.emplace_back(label);
}

/// Nor do smaller ones outgrow larger ones: what belongs to a heading never looks like one. Whoever had to shrink is none.
float OneSize::Of(const Label& label)
{
    const auto shown = [](const Ref<Label>& other) {
        return other && other->object.InPlay() && !other->text().empty();
    };
    const auto counts = [&](Label& other) {
        return other.size() == label.size() || (other.size() > label.size() && other.Alone() >= other.size());
    };
    float size = Typesetter::Endless;
    for (const auto& other : labels)
        if (shown(other) && counts(*other)) size = std::min(size, other->Alone());

    auto set = std::ranges::find(sets, label.size(), &Set::wished);
    if (set == sets.end()) set = sets.insert(set, {label.size(), size});
    if (std::exchange(set->size, size) != size)
        for (const auto& other : labels)
            if (shown(other) && other->size() <= label.size()) other->Redraw();
    return size;
}

}
