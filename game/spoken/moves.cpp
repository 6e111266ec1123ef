#include "game/spoken/moves.h"

#include "game/spoken/family_brain_model.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/utterance.h"
#include "game/spoken/words.h"

namespace KelboGame::Family {

namespace {

/// Where these are wrong, they hurt: joy at bad news, an apology for nothing.
constexpr std::string_view Daring[] = {"move>blame", "move>tease", "move>good",
                                       "move>funny", "move>knows", "move>grave"},
                           Bad[] = {"move>bad", "move>sad", "move>ill", "move>grave"},
                           Merry[] = {"move>good", "move>funny", "move>tease"},
                           Agreeing[] = {"move>plan", "move>wish",   "move>view",  "move>praise", "move>agree",
                                         "move>may",  "move>advice", "move>offer", "move>do",     "move>together"};
constexpr float Careful = 0.45f;                                        // where it may be a cry for help
constexpr float Dared = 0.3f, MerryAfterBad = 0.25f, Doubted = 0.5f;    // of their likelihood

constexpr std::string_view Telling[] = {"move>grave",  "move>sad",     "move>ill",   "move>bad",  "move>good",
                                        "move>funny",  "move>strange", "move>plan",  "move>wish", "move>view",
                                        "move>detail", "move>praise",  "move>agree", "move>deny", "move>drop"};

}

Moves::Moves(const FamilyBrainModel* model, std::string_view text)
    : model(model), asks(text.find('?') != text.npos || AsksInEnglish(text))
{
    if (model) model->Predict(text, &likely);
}

float Moves::Cry() const
{
    float cry = 0;
    for (std::size_t i = 0; i < likely.size(); i++)
        if (Words::Has(Tables::Safety, model->Labels[i])) cry += likely[i];
    return cry;
}

std::string Moves::Group(std::string_view before, float cry) const
{
    std::string_view best;
    float most = 0;
    for (std::size_t i = 0; i < likely.size(); i++) {
        const std::string& move = model->Labels[i];
        if (Words::Has(Tables::Safety, move) || (asks && Words::Has(Telling, move))) continue;
        if (cry > Careful && (Words::Has(Merry, move) || Words::Has(Agreeing, move))) continue;
        float weight = likely[i];
        if (Words::Has(Daring, move)) weight *= Dared;
        else if (Words::Has(Bad, move)) weight *= Doubted;    // comfort where nothing is wrong
        if (Words::Has(Merry, move) && Words::Has(Bad, before)) weight *= MerryAfterBad;
        if (weight > most) most = weight, best = move;
    }
    return std::string(best);
}

}
