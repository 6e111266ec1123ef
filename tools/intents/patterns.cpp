/*
 * Reads files of sentence patterns and draws random sentences from them for each intent. Every
 * pattern is parsed into a tree of alternatives, in which round brackets hold a choice, a bar
 * parts its ways and a dollar sign names a choice kept elsewhere. All files are read before the
 * first sentence is drawn, so a pattern may use a name that another file defines. Files are sorted
 * and the dice have fixed seeds, so the same input gives the same sentences.
 */
#include "tools/intents/patterns.h"

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/maths/random.h"
#include "game/spoken/words.h"

#include <algorithm>
#include <filesystem>
#include <memory>
#include <set>
#include <sstream>

using namespace Engine;

namespace {

/// One way to say it after another, each made of words, shared choices and choices within.
struct Part;
using Way = std::vector<Part>;
// The parser fills at most one of the three. Say looks at shared first, then at choice, and
// otherwise takes the words.
struct Part {
    std::string words, shared;
    std::vector<Way> choice;
};

class Parser {
public:
    explicit Parser(std::string_view text) : left(text) {}

    // Choice stops at the end or at a closing bracket. What is left here therefore begins with a
    // bracket that nothing opened.
    std::vector<Way> All()
    {
        std::vector<Way> ways = Choice();
        if (!left.empty()) throw BadData("one ) too many");
        return ways;
    }

private:
    // Starts with one empty way, so a choice has at least one to draw. A way may stay empty:
    // "(please|) come" gives "please come" or "come".
    std::vector<Way> Choice()
    {
        std::vector<Way> ways(1);
        while (!left.empty() && left.front() != ')') {
            const char sign = left.front();
            if (sign == '|') {
                left.remove_prefix(1);
                ways.emplace_back();
            } else if (sign == '(') {
                left.remove_prefix(1);
                ways.back().push_back({"", "", Choice()});
                if (left.empty()) throw BadData("a ( stays open");
                // The inner call stops in front of its closing bracket, which is taken away here.
                left.remove_prefix(1);
            } else if (sign == '$') {
                std::size_t end = 1;
                while (end < left.size() && left[end] >= 'a' && left[end] <= 'z') end++;
                ways.back().push_back({"", std::string(left.substr(1, end - 1)), {}});
                left.remove_prefix(end);
            } else {
                // Holds at least one character, as the signs are dealt with above, so each turn of
                // the loop gets further.
                const std::string_view words = left.substr(0, left.find_first_of("()|$"));
                ways.back().push_back({std::string(words), "", {}});
                left.remove_prefix(words.size());
            }
        }
        return ways;
    }

    // What is still to be parsed. It only views the caller's text, which must outlive the parser.
    std::string_view left;
};

struct Patterns {
    std::map<std::string, std::vector<Way>, std::less<>> shared;
    // For each intent its patterns, one for each line, each with its ways.
    std::map<std::string, std::vector<std::vector<Way>>> intents;

    void Read(const std::filesystem::path& file, const std::set<std::string>& groups)
    {
        std::istringstream lines(Files::Read(file).value_or(""));
        // The intent starts empty in each file. Until the first heading, a line with "$" defines a
        // shared choice; below one, it is a pattern that begins with such a choice.
        std::string line, intent;
        for (int number = 1; std::getline(lines, line); number++) {
            if (line.empty() || line.front() == '#') continue;
            try {
                if (line.starts_with("= ")) {
                    intent = line.substr(2);
                    if (!groups.contains(intent)) throw BadData("no group of replies/groups.txt answers " + intent);
                } else if (line.front() == '$' && intent.empty()) {
                    const std::size_t space = line.find(' ');
                    shared[line.substr(1, space - 1)] = Parser(std::string_view(line).substr(space + 1)).All();
                } else {
                    intents[intent].push_back(Parser(line).All());
                }
            } catch (const BadData& e) {
                // Puts file and line before the message, as in "patterns-orders.txt:12: a ( stays
                // open". Skipped lines are counted too.
                throw BadData(file.filename().string() + ":" + std::to_string(number) + ": " + e.what());
            }
        }
    }

    std::string Say(const std::vector<Way>& choice, Random& dice) const
    {
        std::string said;
        for (const Part& part : choice[std::size_t(dice.Below(int(choice.size())))]) {
            if (!part.shared.empty()) {
                const auto found = shared.find(part.shared);
                if (found == shared.end()) throw BadData("nobody says what $" + part.shared + " is");
                // The spaces keep a shared choice apart from its neighbours, and SayPatterns
                // removes those in excess. Choices in brackets get none, so "go(ing|)" can give
                // "going". An unknown name is noticed only when a way that uses it is drawn.
                said += " " + Say(found->second, dice) + " ";
            } else {
                said += part.choice.empty() ? part.words : Say(part.choice, dice);
            }
        }
        return said;
    }
};

}

Sentences SayPatterns(const std::string& folder, int each, const std::set<std::string>& groups)
{
    // Sorted, because the folder may be listed in any order. Folders within it aren't entered, so
    // the moves are not read along with the talk.
    std::set<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().filename().string().starts_with("patterns-")) files.insert(entry.path());
    Patterns patterns;
    for (const auto& file : files) patterns.Read(file, groups);

    Sentences sentences;
    for (const auto& [intent, ways] : patterns.intents) {
        // The seed depends on how many intents already have sentences, so a new intent can change
        // what later ones draw.
        Random dice(sentences.size() + 1);
        // each pattern as often as the others: what can be said in one way alone is what people say most
        for (int i = 0; i < each * int(ways.size()); i++) {
            // Takes the patterns in turn: 3 patterns with each = 40 make 120 turns, 40 for each
            // pattern. Repeated sentences are kept.
            const std::string way = patterns.Say(ways[std::size_t(i) % ways.size()], dice);
            std::string sentence = KelboGame::Family::Words::Join(KelboGame::Family::Words::Split(way));
            if (!sentence.empty()) sentences[intent].push_back(std::move(sentence));
        }
    }
    return sentences;
}
