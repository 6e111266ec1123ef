#include "engine/data/asset.h"
#include "engine/data/enum_names.h"
#include "engine/data/text.h"
#include "game/spoken/family_brain_session.h"
#include "game/spoken/family_speech_filter.h"
#include "game/spoken/utterance.h"
#include "game/spoken/words.h"

#include <iostream>
#include <memory>
#include <sstream>

using namespace Engine;
using namespace KelboGame::Family;

namespace {

constexpr double BetweenTurns = 8;    // seconds

/// "= dadi 7.5 Garden Rest": who answers, when, where, and what she is doing there.
struct Talk {
    std::unique_ptr<FamilyBrainSession> session;
    FamilyBrainContext context;

    void Begin(const std::string& line, Random dice)
    {
        std::istringstream words(line);
        std::string sign, who, place = "Hall", activity = "Leisure";
        words >> sign >> who >> context.hour >> place >> activity;
        const auto member = Load<FamilyBrainAsset>("spoken/" + who);
        if (!member) throw BadData("nobody is called " + who);
        const auto at = ValueNamed<FamilySpokenPlace>(place);
        const auto does = ValueNamed<FamilyActivity>(activity);
        if (!at || !does) throw BadData(line + ": there is no such place or activity");
        context.place = *at, context.activity = *does;
        context.weekday = 3;
        session = std::make_unique<FamilyBrainSession>(member, dice);
        std::cout << "\n" << line << "\n";
    }

    void Say(const std::string& text)
    {
        context.now += BetweenTurns;
        const bool accepted = FamilySpeechFilter::TryAccept(text) || session->MustHear(text);
        std::cout << "- " << text;
        if (!accepted) {
            std::cout << "\n  (refused)\n";
            return;
        }
        const FamilyBrainReply reply = session->Respond(text, context);
        if (const std::string meant = AsMeant(text); meant != text) std::cout << "  = " << meant;
        std::cout << "  [" << reply.intent << " " << Text::Decimal(reply.confidence, 2);
        if (reply.group != reply.intent) std::cout << " " << reply.group;
        if (!reply.action.empty()) std::cout << " >" << reply.action;
        std::cout << "]\n  " << reply.speech << "\n  " << reply.subtitle << "\n";
    }
};

}

/// spoken-talk FILE [SEED]: talks with the family as the file says, one sentence a line.
int main(int count, char** words)
{
    if (count < 2) {
        std::cerr << "spoken-talk FILE [SEED]; lines: = dadi 7.5 Garden Rest, then what he says\n";
        return 1;
    }
    try {
        const auto text = Files::Read(words[1]);
        if (!text) throw BadData(std::string(words[1]) + ": there is no such file");
        const Random dice(count > 2 ? std::stoul(words[2]) : 1);
        Talk talk;
        std::istringstream lines(*text);
        for (std::string line; std::getline(lines, line);) {
            if (line.empty() || line.front() == '#') continue;
            if (line.front() == '=') talk.Begin(line, dice);
            else if (talk.session) talk.Say(line);
        }
        return 0;
    } catch (const std::exception& e) {
        std::cerr << e.what() << "\n";
        return 1;
    }
}
