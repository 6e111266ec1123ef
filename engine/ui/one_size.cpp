#include "engine/ui/one_size.h"

#include "engine/ui/label.h"

namespace Engine::Ui {

void OneSize::Add(Label& label)
{
    std::erase_if(labels, [](const Ref<Label>& gone) { return !gone; });
    labels.emplace_back(label);
}

float OneSize::Of(const Label& label)
{
    const auto belongs = [&](const Label& other) {
        return other.size() == label.size() && other.object.InPlay() && !other.text().empty();
    };
    float size = Typesetter::Endless;
    for (const auto& other : labels)
        if (other && belongs(*other)) size = std::min(size, other->Alone());

    auto set = std::ranges::find(sets, label.size(), &Set::wished);
    if (set == sets.end()) set = sets.insert(set, {label.size(), size});
    if (std::exchange(set->size, size) != size)
        for (const auto& other : labels)
            if (other && belongs(*other)) other->Redraw();
    return size;
}

}
