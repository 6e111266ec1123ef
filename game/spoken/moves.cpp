#include "game/spoken/moves.h"

#include "game/spoken/family_brain_model.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/words.h"

namespace KelboGame::Family {

namespace {

constexpr std::string_view Telling[] = {"move>grave",  "move>sad",     "move>ill",   "move>bad",  "move>good",
                                        "move>funny",  "move>strange", "move>plan",  "move>wish", "move>view",
                                        "move>detail", "move>praise",  "move>agree", "move>deny", "move>drop"};

}

float CryAmongMoves(const FamilyBrainModel& model, std::string_view text)
{
    std::vector<float> likely;
    model.Predict(text, &likely);
    float cry = 0;
    for (std::size_t i = 0; i < likely.size(); i++)
        if (Words::Has(Tables::Safety, model.Labels[i])) cry += likely[i];
    return cry;
}

std::string MoveOf(const FamilyBrainModel& model, std::string_view text)
{
    std::vector<float> likely;
    model.Predict(text, &likely);
    const bool asks = text.find('?') != text.npos;
    std::size_t best = 0;
    float most = 0;
    for (std::size_t i = 0; i < likely.size(); i++) {
        const std::string& move = model.Labels[i];
        if (Words::Has(Tables::Safety, move) || (asks && Words::Has(Telling, move))) continue;
        if (likely[i] > most) most = likely[i], best = i;
    }
    return model.Labels[best];
}

}
