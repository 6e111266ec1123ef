#include "engine/ui/one_size.h"

#include "engine/ui/label.h"
#include "engine/ui/screens.h"

namespace Engine::Ui {

void OneSize::Add(Label& label) { members.push_back(&label); }

OneSize::Kind* OneSize::Find(std::vector<Kind>& kinds, Label& label)
{
    const float size = label.size(), height = label.box.Size().y;
    const auto same = [&](const Kind& kind) { return kind.size == size && kind.height == height; };
    const auto found = std::ranges::find_if(kinds, same);
    return found == kinds.end() ? nullptr : &*found;
}

/// Nothing changes while a picture is drawn, and each of a long list's thousands of labels asks then.
float OneSize::Of(Label& label)
{
    const uint32_t drawn = Screens::Of(world).Picture();
    const Kind* known = drawn && drawn == picture ? Find(kinds, label) : nullptr;
    if (!known) picture = drawn, Reckon(), known = Find(kinds, label);
    return known->letters;
}

/// Nor do smaller ones outgrow larger ones: what belongs to a heading never looks like one. Whoever had to shrink is none.
void OneSize::Reckon()
{
    std::erase_if(members, [](const Ref<Label>& label) { return !label; });
    std::swap(kinds, before);
    kinds.clear();
    for (const Ref<Label>& label : members) {
        Kind* kind = Find(kinds, *label);
        if (!kind) kind = &kinds.emplace_back(Kind{label->size(), label->box.Size().y});
        if (!label->object.InPlay() || label->text().empty()) continue;
        const float alone = label->Alone();
        kind->letters = std::min(kind->letters, alone);
        if (alone >= kind->size) kind->heading = std::min(kind->heading, alone);
    }
    for (Kind& kind : kinds)
        for (const Kind& larger : kinds)
            if (larger.size > kind.size) kind.letters = std::min(kind.letters, larger.heading);

    for (const Ref<Label>& label : members) {
        const Kind* const old = Find(before, *label);
        if (!old || old->letters != Find(kinds, *label)->letters) label->Redraw();
    }
}

}
