/*
 * Measures how a listener understands sentences whose intent is known beforehand, or starts the
 * build of what it listens with. The listener is loaded once and handed to one of two reports,
 * which read the same kind of files. One sets the model's own guess beside the outcome of the
 * whole decision, the other decides each sentence again for every step to see what that step
 * changes.
 */
#include "engine/data/asset.h"
#include "engine/data/text.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/intent_decision.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/utterance.h"
#include "game/spoken/words.h"
#include "tools/intents/making.h"

#include <cstdio>
#include <cstring>
#include <iostream>
#include <span>
#include <sstream>

using namespace Engine;
using namespace KelboGame::Family;

namespace {

constexpr const char* Help = R"(How well the family understands sentences that it never heard.
    intents [-v] FILE.tsv...        -v: what each step made of them
    intents --steps FILE.tsv...     what each step wins and costs
    intents --make TEXTS BOOKS      what the build does
)";

/// Of some kind of sentences: how many were understood, missed, or taken for something else.
struct Share {
    const char* kind;
    // What is neither right nor wrong was heard as "unknown", so these two needn't add up to all.
    // guessed is counted apart from them, for the model without the steps.
    int all = 0, guessed = 0, right = 0, wrong = 0;

    void Print() const
    {
        // Divides by all, so it is called only below the check for a kind without sentences. 3 of
        // 4 give 75.
        const auto percent = [&](int part) { return 100. * part / all; };
        if (all)
            std::printf("  %-10s%5d   %3.0f %% right, %3.0f %% taken for something else, %3.0f %% by the model alone\n",
                        kind, all, percent(right), percent(wrong), percent(guessed));
    }
};

/// Lines of intent, tab, sentence.
std::vector<std::pair<std::string, std::string>> Read(const char* file)
{
    const auto text = Files::Read(file);
    if (!text) throw BadData(std::string(file) + ": there is no such file");
    std::vector<std::pair<std::string, std::string>> said;
    std::istringstream lines(*text);
    // The first tab divides the line, and a later one stays in the sentence. Lines without a tab
    // are passed over.
    for (std::string line; std::getline(lines, line);)
        if (const std::size_t tab = line.find('\t'); tab != line.npos)
            said.emplace_back(line.substr(0, tab), line.substr(tab + 1));
    return said;
}

/// How many sentences of all files each step gets right, and how many it spoils.
void WeighSteps(std::span<char*> files, const FamilyBrainAsset& listener)
{
    std::vector<std::pair<std::string, std::string>> all;
    for (const char* file : files)
        for (auto& one : Read(file)) all.push_back(std::move(one));
    const auto right = [&](const auto& said, std::string_view without) {
        Steps steps{without, {}};
        return Decide(said.second, listener, {}, &steps).label == said.first;
    };
    // The results to compare with are the same for each step, so they are worked out once.
    std::vector<bool> with;
    for (const auto& said : all) with.push_back(right(said, ""));
    for (const std::string_view step : StepNames()) {
        int wins = 0, costs = 0;
        for (std::size_t i = 0; i < all.size(); i++) {
            const bool without = right(all[i], step);
            // A step wins a sentence that is right with it and wrong without it, and costs one
            // where it is the other way round. A sentence that comes out the same both times
            // counts for neither.
            wins += with[i] && !without, costs += !with[i] && without;
        }
        std::printf("  %-18s wins %3d, costs %3d\n", std::string(step).c_str(), wins, costs);
    }
}

void Measure(const char* file, const FamilyBrainAsset& listener, bool verbose)
{
    Share all{"all"}, orders{"orders"}, cries{"cries"}, roman{"romanised"};
    for (const auto& [intent, sentence] : Read(file)) {
        const auto guess = listener.Model()->Predict(AsMeant(sentence));
        Steps steps;
        const Decision is = Decide(sentence, listener, {}, &steps);
        // What begins with "move>" is compared with the move that was decided, everything else
        // with the label.
        const std::string& heard = intent.starts_with("move>") ? is.move : is.label;
        const bool right = heard == intent, wrong = !right && heard != "unknown";
        // The model's best label counts only when its confidence reaches the listener's minimum.
        const bool guessed =
            listener.Model()->Labels[std::size_t(guess.label)] == intent && guess.confidence >= listener.minConfidence;
        // One sentence may count in several shares: an order without Devanagari goes to all,
        // orders and romanised.
        for (const auto& [share, counts] :
             std::initializer_list<std::pair<Share*, bool>>{{&all, true},
                                                            {&orders, intent.starts_with("cmd_")},
                                                            {&cries, Words::Has(Tables::Safety, intent)},
                                                            {&roman, !Words::HasDevanagari(sentence)}})
            if (counts) share->all++, share->right += right, share->wrong += wrong, share->guessed += guessed;
        if (!verbose || right) continue;
        std::string way = listener.Model()->Labels[std::size_t(guess.label)] + " " + Text::Decimal(guess.confidence, 2);
        for (const auto& [step, label] : steps.changed) way += ", " + std::string(step) + ": " + label;
        std::printf("    %s -> %s  (%s)  %s\n", intent.c_str(), heard.c_str(), way.c_str(), sentence.c_str());
    }
    // The misses are printed during the loop, so the name of the file stands below them and above
    // its shares.
    std::printf("%s\n", file);
    for (const Share& share : {all, orders, cries, roman}) share.Print();
}

}

int main(int count, char** words)
{
    // No argument, or an option without files, prints the help and ends with status 2. Failures
    // further down end with 1.
    if (count < 2 || (count == 2 && words[1][0] == '-')) return std::fputs(Help, stderr), 2;
    try {
        // Comes before the loading, so the build doesn't need a listener that is already there.
        if (count == 4 && !std::strcmp(words[1], "--make")) return MakeTalk(words[2], words[3]) ? 0 : 1;
        const auto listener = Load<FamilyBrainAsset>("spoken/dadi");
        if (!listener || !listener->Model() || !listener->Book()) return 1;
        if (count > 2 && !std::strcmp(words[1], "--steps")) {
            WeighSteps(std::span(words + 2, std::size_t(count - 2)), *listener);
            return 0;
        }
        const bool verbose = count > 1 && !std::strcmp(words[1], "-v");
        for (int i = verbose ? 2 : 1; i < count; i++) Measure(words[i], *listener, verbose);
        return 0;
    } catch (const std::exception& e) {
        std::cerr << e.what() << "\n";
        return 1;
    }
}
