#include "phone.h"

#include "game/family/voice/family_neural_tts.h"
#include "game/family/voice/family_viseme_track.h"
#include "tests/test_world.h"

#include <cmath>

using namespace KelboGame::Family;

namespace {

std::vector<float> Hum(double seconds, int rate, float loud)
{
    std::vector<float> samples(std::size_t(seconds * rate));
    for (std::size_t i = 0; i < samples.size(); i++) samples[i] = loud * std::sin(float(i) * 0.1f);
    return samples;
}

}

TEST(FamilyHindiTts, ReadsWhatTheSpeakerWrote)
{
    const std::string two = Number(16384, 2) + Number(1, 2) + Number(-16384, 2) + Number(1, 2);
    const auto sound = FamilyHindiTts::Wav(SoundFile(Chunk("odd ", "abc") + Format(2, 22050, 16) + Chunk("data", two)));
    ASSERT_TRUE(sound);
    EXPECT_EQ(sound->samples, (std::vector{0.5f, -0.5f})) << "the first of two channels";
    EXPECT_EQ(sound->rate, 22050);
    const std::string cut = "data" + Number(1000, 4) + two;
    EXPECT_EQ(FamilyHindiTts::Wav(SoundFile(Format(1, 8000, 16) + cut))->samples.size(), 4u) << "up to the end of the file";

    const std::string data = Chunk("data", two);
    const std::pair<const char*, std::string> refused[] = {
        {"too short", SoundFile(data)},
        {"another kind", std::string(60, 'x')},
        {"8 bits", SoundFile(Format(1, 8000, 8) + data)},
        {"no rate yet", SoundFile(data + Format(1, 8000, 16))},
        {"no channels", SoundFile(Format(0, 8000, 16) + data)},
        {"no sound", SoundFile(Format(1, 8000, 16) + Chunk("more", two))},
        {"a size beyond the file", SoundFile(Format(1, 8000, 16) + "more" + Number(-8, 4) + two)}};
    for (const auto& [name, file] : refused) EXPECT_FALSE(FamilyHindiTts::Wav(file)) << name;
}

TEST(FamilyVisemeTrack, SpreadsTheTextOverTheVoice)
{
    std::vector<float> samples(3000);
    const auto voice = Hum(0.5, 3000, 0.5f);
    samples.insert(samples.end(), voice.begin(), voice.end());    // from 1.0 to 1.5 s
    samples.resize(6000);
    const auto track = FamilyVisemeTrack::Build("पा न", samples, 3000);
    EXPECT_FLOAT_EQ(track.duration, 2);
    EXPECT_EQ(track.envelope.size(), 60u);
    EXPECT_EQ(track.envelope[10], 0);
    EXPECT_EQ(track.envelope[35], 255);
    std::string shapes;
    for (const auto& cue : track.cues) shapes += char(cue.shape);
    EXPECT_EQ(shapes, "ACDHC");
    EXPECT_NEAR(track.cues.front().start, 1, 0.04);
    EXPECT_NEAR(track.cues.back().end, 1.5, 0.04);
    EXPECT_GT(track.cues[3].start, track.cues[2].end) << "the space between";
    EXPECT_TRUE(FamilyVisemeTrack::Build("12", samples, 3000).cues.empty());
}

TEST(FamilyNeuralTts, MakesTextsReadable)
{
    const std::pair<const char*, const char*> cases[] = {
        {"नमस्ते , दोस्त", "नमस्ते, दोस्त।"}, {"हाँ!! ठीक है।", "हाँ! ठीक है।"}, {"", ""}, {"अच्छा… चलो 🙂", "अच्छा, चलो।"}};
    for (const auto& [text, clean] : cases) EXPECT_EQ(FamilyNeuralTts::Clean(text), clean);
}

TEST(FamilyNeuralTts, ReplacesWordsThatItReadsWrongly)
{
    const Engine::Restore mended(FamilyNeuralTts::fixes, {{"टीवी", "टी वी"}});
    EXPECT_EQ(FamilyNeuralTts::Clean("टीवी, टीवीवाला"), "टी वी, टीवीवाला।");
}

TEST(FamilyNeuralTts, AnswersOnceAndWithoutAClip)
{
    TestWorld world;
    FamilyNeuralTts& voice = FamilyNeuralTts::Ensure(world);
    EXPECT_EQ(&FamilyNeuralTts::Ensure(world), &voice);
    int answers = 0;
    voice.Start(voice.RequestWhenReady("dadi", "हाँ", 1, [&](auto clip, auto) { answers += clip ? 100 : 1; }));
    world.Run(0.1);
    EXPECT_EQ(answers, 1);
    EXPECT_FALSE(FamilyNeuralTts::ForSpeaker(world, "dadi"));
    FamilyNeuralTts::ReadPackInfo("build 7");
    EXPECT_EQ(FamilyNeuralTts::packVersion, "build 7") << "there is no pack";
    EXPECT_TRUE(FamilyNeuralTts::packSpeakers && FamilyNeuralTts::packSpeakers->empty());
}

TEST(FamilyNeuralTts, PolishesAVoice)
{
    constexpr int Rate = 8000;
    auto samples = Hum(1, Rate, 0.0005f);    // hiss, a word, hiss
    const auto word = Hum(1, Rate, 0.05f);
    samples.insert(samples.end(), word.begin(), word.end());
    samples.resize(samples.size() + Rate, 0.0001f);
    const auto polished = FamilyNeuralTts::Polish(samples, Rate);
    EXPECT_NEAR(double(polished.size()) / Rate, 1 + 0.07 + 0.1, 0.03) << "trimmed";
    double power = 0;
    for (int i = Rate / 4; i < Rate / 2; i++) power += double(polished[std::size_t(i)]) * polished[std::size_t(i)];
    EXPECT_NEAR(10 * std::log10(power / (Rate / 4)), -20, 0.5);
    EXPECT_EQ(polished.front(), 0);
    const std::vector<float> brief(500, 0.1f);
    EXPECT_EQ(FamilyNeuralTts::Polish(brief, Rate), brief);
}
