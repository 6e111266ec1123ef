#include "engine/data/asset.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/intent_decision.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/utterance.h"
#include "game/spoken/words.h"
#include "tools/intents/making.h"

#include <cstdio>
#include <cstring>
#include <iostream>
#include <sstream>

using namespace Engine;
using namespace KelboGame::Family;

namespace {

/// Of some kind of sentences: how many were understood, missed, or taken for something else.
struct Share {
    const char* kind;
    int all = 0, guessed = 0, right = 0, wrong = 0;

    void Print() const
    {
        const auto percent = [&](int part) { return 100. * part / all; };
        if (all)
            std::printf("  %-10s%5d   %3.0f %% right, %3.0f %% taken for something else, %3.0f %% by the model alone\n",
                        kind, all, percent(right), percent(wrong), percent(guessed));
    }
};

/// Lines of intent, tab, sentence.
void Measure(const char* file, const FamilyBrainAsset& listener, bool verbose)
{
    const auto text = Files::Read(file);
    if (!text) throw BadData(std::string(file) + ": there is no such file");
    Share all{"all"}, orders{"orders"}, cries{"cries"}, roman{"romanised"};
    std::istringstream lines(*text);
    for (std::string line; std::getline(lines, line);) {
        const std::size_t tab = line.find('\t');
        if (tab == line.npos) continue;
        const std::string intent = line.substr(0, tab), sentence = line.substr(tab + 1);
        const auto guess = listener.Model()->Predict(AsMeant(sentence));
        const Decision is = Decide(sentence, listener, {});
        const bool right = is.label == intent, wrong = !right && is.label != "unknown";
        const bool guessed =
            listener.Model()->Labels[std::size_t(guess.label)] == intent && guess.confidence >= listener.minConfidence;
        for (const auto& [share, counts] :
             std::initializer_list<std::pair<Share*, bool>>{{&all, true},
                                                            {&orders, intent.starts_with("cmd_")},
                                                            {&cries, Words::Has(Tables::Safety, intent)},
                                                            {&roman, !Words::HasDevanagari(sentence)}})
            if (counts) share->all++, share->right += right, share->wrong += wrong, share->guessed += guessed;
        if (verbose && !right)
            std::printf("    %s -> %s %.2f (%s %.2f)  %s\n", intent.c_str(), is.label.c_str(), double(is.confidence),
                        listener.Model()->Labels[std::size_t(guess.label)].c_str(), double(guess.confidence),
                        sentence.c_str());
    }
    std::printf("%s\n", file);
    for (const Share& share : {all, orders, cries, roman}) share.Print();
}

}

/// intents [-v] FILE.tsv...: how well the family understands sentences that it never heard.
/// intents --make TEXTS BOOKS: what the build does.
int main(int count, char** words)
{
    try {
        if (count == 4 && !std::strcmp(words[1], "--make")) return MakeTalk(words[2], words[3]) ? 0 : 1;
        const auto listener = Load<FamilyBrainAsset>("spoken/dadi");
        if (!listener || !listener->Model() || !listener->Book()) return 1;
        const bool verbose = count > 1 && !std::strcmp(words[1], "-v");
        for (int i = verbose ? 2 : 1; i < count; i++) Measure(words[i], *listener, verbose);
        return 0;
    } catch (const std::exception& e) {
        std::cerr << e.what() << "\n";
        return 1;
    }
}
