#include "game/spoken/moves.h"

#include "game/spoken/family_brain_model.h"
#include "game/spoken/words.h"

namespace KelboGame::Family {

std::string MoveOf(const FamilyBrainModel& model, std::string_view text, std::string_view mood)
{
    constexpr std::string_view heavy[] = {"move>grave", "move>sad", "move>ill", "move>bad"},
                               light[] = {"move>good", "move>funny"};
    std::vector<float> likely;
    model.Predict(text, &likely);
    std::size_t best = 0;
    float most = 0;
    for (std::size_t i = 0; i < likely.size(); i++) {
        const std::string& move = model.Labels[i];
        const bool opposite = (mood == "heavy" && Words::Has(light, move)) || (mood == "light" && Words::Has(heavy, move));
        if (likely[i] > most && !opposite) most = likely[i], best = i;
    }
    return model.Labels[best];
}

}
