/*
 * Turns patterns of sentences and the reply books into the files that understanding speech needs:
 * books with a vocabulary, a dictionary of typed Hindi and two trained models. Sentences are drawn
 * from the patterns, counted for the dictionary and then rewritten with it, and the result feeds
 * both the vocabulary and the training. The order matters: romanisation is loaded before the
 * dictionary is made, and the dictionary is learnt before sentences are converted. All texts are
 * inspected before the first file is replaced.
 */
#include "tools/intents/making.h"

#include "game/spoken/cries.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/family_reply_book.h"
#include "game/spoken/family_roman.h"
#include "game/spoken/family_speech_filter.h"
#include "game/spoken/tables/food.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/tables/people.h"
#include "game/spoken/tables/speech.h"
#include "game/spoken/typed_hindi.h"
#include "game/spoken/words.h"
#include "tools/intents/training.h"
#include "tools/intents/typing.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>
#include <sstream>

using namespace Engine;
using namespace KelboGame::Family;

namespace {

// Sentences drawn for each pattern of the talk. MakeTalk also takes a quarter of it, 10, as the
// number of times that the cries among the moves are repeated.
constexpr int EachPattern = 40;    // sentences
// The end of a book's file name. What stands before it is the member: "dadi-replies.json" belongs
// to "dadi".
constexpr std::string_view Replies = "-replies.json";

/// All words that somebody has taught: a sentence full of others isn't understood, whatever it looks like.
class Vocabulary {
public:
    // Keeps hashes of normalised words, and only of those with Devanagari. Sentences typed in
    // other letters must therefore be converted before they come here.
    void Learn(std::string_view text)
    {
        const std::string normal = FamilyBrainModel::Normalize(text);
        for (const std::string_view word : Words::Split(normal))
            if (Words::HasDevanagari(word)) hashes.insert(FamilyBrainModel::WordHash(word));
    }
    // Reads the replies and the aliases but not the book's old vocab, so making the books again
    // doesn't carry old words along.
    void Learn(const FamilyReplyBook& book)
    {
        for (const FamilyReplyGroup& group : book.groups)
            for (const FamilyReplyLine& line : group.lines)
                for (const FamilyVariant& variant : line.v) Learn(variant.t);
        for (const FamilyLexEntry& entry : book.lexicon)
            for (const std::string& alias : entry.alias) Learn(alias);
    }
    // Each hash once and in ascending order, because they come from a set. The order of learning
    // makes no difference.
    std::vector<std::int32_t> All() const { return {hashes.begin(), hashes.end()}; }

private:
    std::set<std::int32_t> hashes;
};

/// Every word of the sentences, the most usual first, as people would type it. Those that only the subtitles know follow.
TypedHindi::Dictionary WordsOf(const Sentences& sentences, const std::vector<std::string>& spelled)
{
    std::map<std::string, int> count;
    const auto learn = [&](std::string_view text) {
        for (const std::string_view word : Words::Split(text))
            if (Words::HasDevanagari(word)) count[std::string(word)]++;
    };
    for (const auto& [intent, said] : sentences)
        for (const std::string& sentence : said) learn(sentence);
    for (const auto& food : Tables::Foods) learn(food.hi);
    for (const auto& member : Tables::Members) learn(member.hi);
    // Takes a copy of the cues, because each one is changed. A "+" becomes a space, so "a+b" is
    // learnt as two words.
    const auto learnAll = [&](const auto& cues) {    // what the tables look for must be found in any letters
        for (std::string cue : std::vector<std::string>(std::begin(cues), std::end(cues)))
            Words::Replace(cue, "+", " "), learn(cue);
    };
    learnAll(Cries::AllWords()), learnAll(Tables::BadWords);

    std::vector<std::pair<std::string, int>> words(count.begin(), count.end());
    // The map hands the words over in order of their bytes, and the stable sort keeps that order
    // among words of equal count. The same texts thus give the same dictionary.
    std::ranges::stable_sort(words, std::greater(), &std::pair<std::string, int>::second);
    TypedHindi::Dictionary dictionary;
    for (const auto& [word, times] : words) {
        // Only this copy is changed for the spelling; the entry keeps the word as it was, before
        // the bar.
        std::string plain = word;    // "thoda", not "thora"
        Words::Replace(plain, "ड़", "ड"), Words::Replace(plain, "ढ़", "ढ");
        dictionary.words.push_back(word + "|" + FamilyRoman::Romanize(plain));
    }
    // The part before the bar is the word. One that was counted above already has its entry and
    // isn't added again.
    for (const std::string& entry : spelled)
        if (!count.contains(entry.substr(0, entry.find('|')))) dictionary.words.push_back(entry);
    // Verb forms that the sentences don't use go into a list of their own, so they don't mix with
    // words ranked by use.
    for (const std::string_view verb : Tables::Verbs)
        for (const std::string& form : FormsOf(verb))
            if (!count.contains(form)) dictionary.forms.push_back(form + "|" + FamilyRoman::Romanize(form));
    return dictionary;
}

/// Every word of the English patterns. The others hold typed Hindi, too.
std::vector<std::string> EnglishWords(const std::string& texts)
{
    std::set<std::string> words;
    // A file that can't be read counts as empty and adds no words.
    for (const char* file : {"/patterns-english.txt", "/moves/patterns-english.txt"}) {
        std::istringstream lines(Files::Read(texts + file).value_or(""));
        for (std::string line; std::getline(lines, line);) {
            if (line.empty() || line.front() == '#' || line.front() == '=') continue;
            for (std::size_t at; (at = line.find('$')) != line.npos;)    // "$todo" is no word
                line.erase(at, line.find_first_not_of("abcdefghijklmnopqrstuvwxyz", at + 1) - at);
            const std::string normal = FamilyBrainModel::Normalize(line);
            for (const std::string_view word : Words::Split(normal)) words.emplace(word);
        }
    }
    return {words.begin(), words.end()};
}

/// What the filter refuses is never said: an answer to a cry for help must pass.
class Inspection {
public:
    // Goes on after a refusal, so one run prints all texts that need to be changed.
    void Look(const std::string& where, std::string_view text)
    {
        if (FamilySpeechFilter::TryAccept(text)) return;
        std::printf("%s: the filter of words refuses \"%s\"\n", where.c_str(), std::string(text).c_str());
        passed = false;
    }
    void Look(const std::string& where, const FamilyVariant& line)
    {
        // Works on a copy, since the book is written later with its gaps. Each gap in braces
        // becomes "1", in the Hindi text as in the romanised one.
        FamilyVariant filled = line;    // what is put in is looked at by itself
        for (std::string* text : {&filled.t, &filled.r})
            for (std::size_t at; (at = text->find('{')) != text->npos;)
                text->replace(at, text->find('}') + 1 - at, "1");
        Look(where, filled.t), Look(where, filled.r);
    }
    void Look(const std::string& who, const FamilyReplyBook& book)
    {
        for (const FamilyReplyGroup& group : book.groups) {
            for (const FamilyReplyLine& line : group.lines)
                for (const FamilyVariant& variant : line.v) Look(who + ", " + group.id, variant);
            for (const FamilyFollowLine& question : group.follow) Look(who + ", " + group.id, {question.t, question.r});
        }
    }
    void LookAtShared(const FamilyReplyBook& book)
    {
        for (const FamilyLexEntry& entry : book.lexicon)
            Look("lexicon", {entry.hi, entry.ro}), Look("lexicon", {entry.wh, entry.wr});
        // An echo holds both spellings with a bar between them. Without a bar, find gives npos and
        // npos + 1 is 0, so the whole text is looked at twice.
        for (const std::string& echo : book.echo)
            Look("echo", {echo.substr(0, echo.find('|')), echo.substr(echo.find('|') + 1)});
        for (const auto& food : Tables::Foods) Look("foods", {std::string(food.hi), std::string(food.ro)});
        for (const auto& member : Tables::Members) Look("members", {std::string(member.hi), std::string(member.ro)});
        for (const auto& place : Tables::Places) Look("places", {std::string(place.hi), std::string(place.ro)});
        // Hints have no romanised text of their own. It is made here, after MakeTalk has loaded
        // the romanisation.
        for (const Tables::Suggestions& row : Tables::SuggestTable)
            for (const std::string_view hint : row.texts)
                Look("hints", {std::string(hint), FamilyRoman::Romanize(hint)});
        for (const std::string_view hint : Tables::SuggestChat)
            Look("hints", {std::string(hint), FamilyRoman::Romanize(hint)});
    }

    // Turns false at the first refusal and isn't set back, so one Inspection covers all books.
    bool passed = true;
};

// The map sorts the books by member, so the first one is the same whatever order the folder is
// listed in. Other files in the folder, such as typed.json, are passed over.
std::map<std::string, FamilyReplyBook> ReadBooks(const std::string& folder)
{
    std::map<std::string, FamilyReplyBook> books;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        const std::string name = entry.path().filename().string();
        if (name.ends_with(Replies))
            books[name.substr(0, name.size() - Replies.size())] =
                AssetFile<FamilyReplyBook>::Read(Files::Read(entry.path()).value_or(""), name);
    }
    // MakeTalk uses the first book without asking whether there is one.
    if (books.empty()) throw BadData(folder + " holds no reply books");
    return books;
}

}

// The first book stands for all where they share something: the romanisation, the groups, the
// lexicon and the echoes.
bool MakeTalk(const std::string& texts, const std::string& folder)
{
    auto books = ReadBooks(folder);
    FamilyRoman::Load(books.begin()->second.roman);
    std::set<std::string> groups;
    for (const FamilyReplyGroup& group : books.begin()->second.groups) groups.insert(group.id);
    Sentences sentences = SayPatterns(texts, EachPattern, groups);
    // A group with an action that no pattern asks for could not be reached by speech, so the build
    // stops here, before anything is written.
    for (const FamilyReplyGroup& group : books.begin()->second.groups)    // "yes>go" is no intent of its own
        if (!group.action.empty() && group.id.find('>') == group.id.npos && !sentences.contains(group.id))
            throw BadData("no sentence asks for " + group.id + ": write some below \"= " + group.id + "\" in " + texts +
                          "/patterns-orders.txt");
    // One sentence for each pattern here, against 40 for the talk.
    Sentences moves = SayPatterns(texts + "/moves", 1, groups);
    // Counts the sentences as the patterns wrote them. Words in other letters are left out of the
    // count, as they have yet to be converted.
    TypedHindi::Dictionary typed = WordsOf(sentences, books.begin()->second.roman);
    typed.english = EnglishWords(texts);
    TypedHindi::Learn(typed);
    for (Sentences* all : {&sentences, &moves})    // as the game will hear them
        for (auto& [label, said] : *all)
            for (std::string& sentence : said) sentence = TypedHindi::InDevanagari(sentence);
    // A cry that lacks sentences in either set makes at() throw, which ends the build.
    for (const std::string_view cry : Tables::Safety) {    // both hear all of them
        std::vector<std::string>&theirs = sentences.at(std::string(cry)), &ours = moves.at(std::string(cry));
        // A copy of the moves' own cries, because ours grows below. Without it, theirs would get
        // its own sentences back.
        const std::vector<std::string> here = ours;
        const std::size_t share = std::min(theirs.size(), here.size());    // some of each pattern
        // Picks at even distances over the whole list: with 400 of theirs and 100 here, numbers 0,
        // 4, 8 and so on up to 396. At most as many are added as were there before.
        for (std::size_t i = 0; i < share; i++) ours.push_back(theirs[i * theirs.size() / share]);
        // The few cries from the moves go in 10 times, so that they carry some weight beside the
        // 40 sentences of each pattern.
        for (int i = 0; i < EachPattern / 4; i++) theirs.insert(theirs.end(), here.begin(), here.end());
    }

    // Must be complete before the loop over the books below, since each book gets the same full
    // list.
    Vocabulary known;
    for (const auto& [intent, said] : sentences)
        for (const std::string& sentence : said) known.Learn(sentence);
    for (const auto& [who, book] : books) known.Learn(book);
    for (const auto* entries : {&typed.words, &typed.forms})
        for (const std::string& entry : *entries) known.Learn(entry.substr(0, entry.find('|')));
    for (const auto& food : Tables::Foods) known.Learn(food.hi);
    for (const auto& member : Tables::Members) known.Learn(member.hi);

    Inspection inspection;
    inspection.LookAtShared(books.begin()->second);
    for (auto& [who, book] : books) {
        inspection.Look(who, book);
        // The aliases are written to the book in normalised form.
        for (FamilyLexEntry& entry : book.lexicon)
            for (std::string& alias : entry.alias) alias = FamilyBrainModel::Normalize(alias);
        book.vocab = known.All();
    }
    // Leaves before the first Replace, so a refused text leaves all files as they were.
    if (!inspection.passed) return false;

    for (const auto& [who, book] : books) Files::Replace(folder + "/" + who + std::string(Replies), Write(book));
    Files::Replace(folder + "/typed.json", Write(typed));
    Files::Replace(folder + "/talk.intents", Train(sentences));
    // The moves are trained with settings of their own, the talk with the defaults of Train.
    Files::Replace(folder + "/moves.intents", Train(moves, {.rounds = 6, .each = 0, .leftOut = 0.3f, .varied = false}));
    return true;
}
