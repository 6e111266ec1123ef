#include "engine/ui/one_size.h"

#include "engine/ui/label.h"
#include "engine/ui/screens.h"

namespace Engine::Ui {

void OneSize::Add(Label& label) { members.push_back(&label); }

OneSize::Kind OneSize::KindOf(Label& label) { return {label.size(), label.box.Size().y}; }

/// Nothing changes while a picture is drawn: a long list has thousands of labels, and each of them asks.
float OneSize::Of(Label& label)
{
    const Kind kind = KindOf(label);
    const uint32_t drawn = Screens::Of(world).Picture();
    if (drawn == 0 || std::exchange(picture, drawn) != drawn || !sizes.contains(kind)) Reckon();
    return sizes.at(kind);
}

/// Nor do smaller ones outgrow larger ones: what belongs to a heading never looks like one. Whoever had to shrink is none.
void OneSize::Reckon()
{
    std::erase_if(members, [](const Ref<Label>& label) { return !label; });
    std::map<Kind, float> now;
    std::map<float, float> headings;    // the smallest of each size
    for (const Ref<Label>& label : members) {
        float& size = now.try_emplace(KindOf(*label), Typesetter::Endless).first->second;
        if (!label->object.InPlay() || label->text().empty()) continue;
        const float alone = label->Alone();
        size = std::min(size, alone);
        if (alone < label->size()) continue;
        float& heading = headings.try_emplace(label->size(), alone).first->second;
        heading = std::min(heading, alone);
    }
    for (auto& [kind, size] : now)
        for (auto larger = headings.upper_bound(kind.first); larger != headings.end(); ++larger)
            size = std::min(size, larger->second);

    std::swap(sizes, now);
    for (const Ref<Label>& label : members) {
        const Kind kind = KindOf(*label);
        const auto before = now.find(kind);
        if (before == now.end() || before->second != sizes[kind]) label->Redraw();
    }
}

}
