#include "engine/data/asset.h"
#include "engine/data/kept_file.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/family_context_dialogue.h"
#include "game/spoken/family_roman.h"
#include "game/spoken/own_verb.h"
#include "game/spoken/typed_hindi.h"
#include "game/spoken/whereabouts.h"
#include "game/spoken/words.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace KelboGame::Family;

static std::string Answer(const char* who, const char* said)
{
    const auto speaker = Load<FamilyBrainAsset>("spoken/" + std::string(who));
    const OwnVerb own = OwnVerbIn(said, MannerOf(said, Words::Padded(said)), *speaker);
    return own.may.t + own.plan.t + own.will.t + own.so.t;
}

TEST(NormalForm, MakesOneOfAllSpellings)
{
    const std::pair<const char*, const char*> cases[] = {
        {"Hellooo!!!  KYA???", "helloo kya"}, {"  नमस्ते।  ", "नमस्ते"},  {"1000", "100"},      {"a a", "a a"},
        {"फ़ोन", "फोन"},                      {"हूँ", "हूं"},              {"कॉफ़ी", "कोफी"}, {"क्‍या", "क्या"},
        {"रुको 😀 ज़रा", "रुको जरा"},         {" ... !", ""}};
    for (const auto& [written, normal] : cases) EXPECT_EQ(FamilyBrainModel::Normalize(written), normal) << written;
}

TEST(NormalForm, HashesWholeLetters)
{
    EXPECT_EQ(FamilyBrainModel::WordHash("abc"), 440920331);
    EXPECT_EQ(FamilyBrainModel::WordHash("क"), 268321648);
    EXPECT_EQ(FamilyBrainModel::Features("a b", 1u << 31).size(), 9u);
    EXPECT_EQ(FamilyBrainModel::Features("?!", 1u << 31).size(), 1u);
}

TEST(Model, RefusesWhatIsDamaged)
{
    std::string whole(FamilyBrainModel::Magic);
    const auto number = [&](std::int32_t n) { Put(whole, &n, 1); };
    number(2), number(1), number(2);    // rows, width, labels
    whole += std::string("\1a\1b");
    const float scales[] = {1, 1}, weights[] = {0, 0}, biases[] = {0.5f, 0.5f};
    Put(whole, scales, 2), whole += "\1\1", Put(whole, weights, 2), Put(whole, biases, 2);

    const auto guess = FamilyBrainModel(whole + "more").Predict("हेलो");
    EXPECT_EQ(guess.label, 0);    // of two alike, the first
    EXPECT_FLOAT_EQ(guess.confidence, 0.5f);

    EXPECT_THROW(FamilyBrainModel("FBM2" + whole.substr(4)), BadData);
    for (std::size_t length = 0; length < whole.size(); length++)
        EXPECT_THROW(FamilyBrainModel(whole.substr(0, length)), BadData) << length;
    for (const std::size_t size : {4, 8, 12}) {
        std::string vast = whole;
        vast.replace(size, 4, "\xff\xff\xff\x7f");    // far more than there is, and than there is memory
        EXPECT_THROW(FamilyBrainModel{vast}, BadData) << size;
        vast.replace(size, 4, "\xff\xff\xff\xff");
        EXPECT_THROW(FamilyBrainModel{vast}, BadData) << size;
    }
}

TEST(Roman, SpellsAsPeopleType)
{
    const std::pair<const char*, const char*> cases[] = {
        {"नमस्ते", "namaste"}, {"क्या हाल है।", "kya haal hai."}, {"आप कैसे हैं?", "aap kaise hain?"}, {"कमरा", "kamra"},
        {"खाना", "khana"},    {"पानी", "paani"},               {"किताब", "kitab"},                  {"समझ", "samajh"},
        {"हूँ", "hoon"},       {"कहाँ", "kahan"},               {"कहें", "kahein"},                  {"जाइए", "jaiye"},
        {"आओ", "ao"},         {"बच्चे", "bachhe"},              {"सड़क", "sarak"},                   {"क", "ka"},
        {"१२३", ""},          {"ठीक है॥", "theek hai॥"},        {"अच्छा", "achha"}};
    FamilyRoman::Reset();
    for (const auto& [written, spelled] : cases) EXPECT_EQ(FamilyRoman::Romanize(written), spelled) << written;
}

TEST(TypedHindi, GetsItsOwnLettersBack)
{
    TypedHindi::Learn({{"क्या|kya", "कर|kar", "रहा|raha", "रही|rahi", "हो|ho", "है|hai", "अच्छा|achha", "पका|paka", "पक्का|pakka",
                        "मम्मी|mummy", "जाऊं|jaoon", "झूठ|jhooth", "कहां|kahan", "कहानी|kahani", "थे|the"},
                       {"खाएगी|khayegi"},
                       {"the", "knee", "hurts", "neighbour", "kar"}});
    const std::pair<const char*, const char*> cases[] = {
        {"kya kr rhe ho", "क्या कर rhe हो"},    // nobody has taught "रहे"
        {"Mummi, accha h?", "मम्मी, अच्छा है?"},
        {"pakka jau", "पक्का जाऊं"},
        {"jooth", "झूठ"},
        {"kha liya kya", "खा liya क्या"},    // "kha" alone is "where"
        {"100k", "100k"},
        {"khaegi", "खाएगी"},
        {"घर kaha hai 😀", "घर कहां है 😀"},
        {"what are you doing", "what are you doing"},
        {"I don't know", "I dont know"},
        {"the neighbour hurts", "the neighbour hurts"},    // no "थे"
        {"knee kya kar raha hai", "knee क्या कर रहा है"},    // no "कहानी"
        {"", ""}};
    for (const auto& [typed, written] : cases) EXPECT_EQ(TypedHindi::InDevanagari(typed), written) << typed;
    TypedHindi::Reset();
}

TEST(Whereabouts, TellWhereEverybodyIs)
{
    FamilyBrainContext evening;
    evening.hour = 18;
    EXPECT_EQ(FamilyWhere(evening, "dorwenna", false).t,
              "दादी छत पर हैं, चाचा गैराज में हैं, मम्मी और चाची किचन में हैं, बाकी सब घर में हैं। किसी को बुलाना है?");

    FamilyBrainContext together = evening;
    together.locateMember = [](std::string_view) { return std::optional(FamilySpokenPlace::Garden); };
    EXPECT_EQ(FamilyWhere(together, "dadi", false).r, "Sab garden mein hain. Kisi ko bulana hai?");

    FamilyBrainContext night;
    night.hour = 23;
    night.locateMember = [](std::string_view id) {
        return std::optional(id == "dorwenna" ? FamilySpokenPlace::Room : FamilySpokenPlace::Hall);
    };
    EXPECT_EQ(FamilyWhere(night, "dadi", false).t,
              "इतनी रात हो गई है, दोर्वेना अपने कमरे में सो रही होगी, बाकी सब हॉल में हैं।");
}

TEST(ContextLines, HearWhatASentenceIsAbout)
{
    using enum FamilySpokenIntent;
    const std::pair<const char*, FamilySpokenIntent> cases[] = {
        {"Kahan ho? Khana khaya?", Destination}, {"Hi!", Greeting}, {"hindi", Unknown}, {"...", Unknown}, {"क्या कर रहे हो", Activity}};
    for (const auto& [said, intent] : cases) EXPECT_EQ(FamilyHindiIntent::Recognize(said), intent) << said;
    EXPECT_TRUE(FamilyHindiIntent::NamesAnotherMember("नमस्ते पापा"));
    EXPECT_EQ(FamilyHindiIntent::Recognize(std::string(290, 'a') + " hi"), Unknown);
}

TEST(ContextLines, SayTheMostFittingAndNothingTwice)
{
    using enum FamilySpokenIntent;
    const auto kitchen = FamilySpokenPlace::Kitchen;
    const FamilyContextDialogue dialogue{
        .lines = {{"a", Food, FamilySpokenPlace::Any, FamilySpokenMotion::Any, "one"},
                  {"b", Food, FamilySpokenPlace::Any, FamilySpokenMotion::Any, "two"},
                  {"c", Food, kitchen, FamilySpokenMotion::Any, "here"},
                  {"d", Food, kitchen, FamilySpokenMotion::Travelling, "on the way"},
                  {"", Vlog, FamilySpokenPlace::Any, FamilySpokenMotion::Any, "nameless"}}};
    FamilyContextHistory history;
    const auto say = [&](FamilySpokenIntent intent, FamilySpokenPlace place, bool travelling) {
        const FamilyContextLine* line = dialogue.Select(intent, place, travelling, history);
        return line ? line->subtitle : "";
    };
    EXPECT_EQ(say(Food, FamilySpokenPlace::Hall, false), "one");
    EXPECT_EQ(say(Food, FamilySpokenPlace::Hall, false), "two");
    EXPECT_EQ(say(Food, FamilySpokenPlace::Hall, false), "one");
    EXPECT_EQ(say(Food, kitchen, false), "here");
    EXPECT_EQ(say(Food, kitchen, false), "here");    // said just now, and still better than elsewhere
    EXPECT_EQ(say(Food, kitchen, true), "on the way");
    EXPECT_EQ(say(Vlog, kitchen, true), "");
}

TEST(OwnVerb, AnswersWithWhatHeSaid)
{
    const struct {
        const char *who, *said, *answer;
    } cases[] = {{"neka", "थोड़ी देर यहीं बैठ जाऊं", "बैठ जा"},
                 {"papa", "छाता ले जाऊं फिर", "ले जाओ"},
                 {"dada", "सॉरी बोल दूं क्या", "बोल दो"},
                 {"chachi", "बिल्ली को अंदर आने दूँ", "आने दे"},
                 {"papa", "मैं टिकट देख लेता हूं", "देख लो"},
                 {"chacha", "शाम को भरवा दूंगा", "भरवा देना"},
                 {"dadi", "शाम को मिठाई लेकर आऊँगा", "लेकर आना"},
                 {"dorwenna", "घर में किसी को मत बताना अभी", "नहीं बताऊँगी"},
                 {"chachi", "हंसो मत", "नहीं हंसूँगी"},
                 {"dovil", "ग्रुप में मत डाल देना", "नहीं डालूँगा"},
                 {"oskira", "उन्हें बाहर मत जाने देना", "नहीं जाने दूँगी"},
                 {"chacha", "मेरी बात याद रखना", "याद रखूँगा"},
                 {"dadi", "दवाई टाइम पे लिया करो", "लिया करूँगी"},
                 {"dada", "दादा आपने लड़ाई देखी थी क्या", "देखी थी"},
                 {"chachi", "चाची आप बाजार गई थीं क्या", "गई थी"},
                 {"dada", "आप तो रोज जाते हो", "जाता हूँ"},
                 {"papa", "आप रेडियो सुनते सुनते सो जाते हो", "सो जाता हूँ"}};
    for (const auto& [who, said, answer] : cases) EXPECT_EQ(Answer(who, said), answer) << said;
}

TEST(OwnVerb, SaysNothingWhereItIsNotSure)
{
    const std::pair<const char*, const char*> cases[] = {
        {"dadi", "मैं इसपे एक वीडियो बनाने वाला हूँ"},
        {"dadi", "माइक अभी ले लूँ या दिवाली तक रुकूँ"},
        {"dovil", "अब वीडियो बनाना छोड़ दूँ क्या"},
        {"papa", "मैं आपको निराश नहीं करूंगा"},
        {"mirvan", "पापा को क्या बोलूंगा"},
        {"oskira", "मैं नया फ़िल्टर लेता आऊँगा"},
        {"mirvan", "चिल्ला मत पापा सो रहे हैं"},
        {"neka", "आँखों पर ज़ोर मत डालो दिन में पढ़ा करो"},
        {"dadi", "थोड़ी मालिश कर दो ना"},
        {"dadi", "मत"},
        {"neka", "आपने जो सिखाया वही काम आया"},
        {"dovil", "तू कल वाली रिहर्सल में जाएगी"},
        {"dadi", "आप ये दादी को सुनाया करते थे"},
        {"dadi", "धूप में टोपी पहन लिया करो"},
        {"papa", "एसी की वजह से"}};
    for (const auto& [who, said] : cases) EXPECT_EQ(Answer(who, said), "") << said;
}

TEST(SaidBack, TurnsHisNewsRound)
{
    const struct {
        const char *who, *said, *back;
    } cases[] = {{"dadi", "नाई ने थोड़े ज्यादा काट दिए", "नाई ने थोड़े ज्यादा काट दिए"},
                 {"oskira", "ओस्किरा मेरा फोन टूट गया", "आपका फोन टूट गया"},
                 {"dadi", "मैं ऑफिस जा रहा हूँ।", "तू ऑफिस जा रहा है"},
                 {"papa", "मैं बहुत थक गया हूँ", "तुम बहुत थक गए हो"},
                 {"papa", "सीढ़ियों से गिर गया था", ""},
                 {"dada", "मैं सिर्फ़ दरवाज़ा खोलने उठा था", ""},
                 {"chacha", "बस में छूटा फ़ोन कंडक्टर ने लौटा दिया", ""},
                 {"dadi", "दादी वाला तेल कंपनी ने बंद कर दिया", ""},
                 {"chacha", "चाचा के खर्राटे मेरे कमरे तक आते हैं", ""},
                 {"mirvan", "मेरे नंबर तुझसे भी कम आते थे", ""},
                 {"oskira", "मेरा हेलमेट पकड़ और कसकर बैठ", ""},
                 {"dadi", "तूने क्या किया", ""},
                 {"dadi", "मुझे गणित समझा दो", ""},
                 {"dadi", "थैंक यू दादी", ""}};
    for (const auto& [who, said, back] : cases)
        EXPECT_EQ(SaidBack(said, MannerOf(said, Words::Padded(said)), who), back) << said;
}
