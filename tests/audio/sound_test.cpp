#include "engine/audio/sound.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

#include <cmath>
#include <numbers>

using namespace Engine;
using Audio::Clip, Audio::Listener, Audio::Mixer, Audio::Sound;

namespace {

constexpr int Rate = 44100;

Asset<Clip> Tone(double seconds, float hertz = 440, int channels = 1)
{
    std::vector<float> samples;
    for (int i = 0; i < int(seconds * Rate); i++)
        for (int c = 0; c < channels; c++)
            samples.push_back(0.5f * std::sin(2 * std::numbers::pi_v<float> * hertz * float(i) / Rate));
    return Asset<Clip>(Clip("tone", Rate, channels, samples));
}

/// A world whose sounds are recorded, with the listener in its middle.
class Studio : public TestWorld {
public:
    Object& ear = Create("Ear");

    Studio()
    {
        ear.Add<Listener>();
        Mixer::Of(*this).Record(Rate, [this](std::span<const std::int16_t> stereo) {
            recorded.insert(recorded.end(), stereo.begin(), stereo.end());
        });
    }
    Sound& Play(const Asset<Clip>& clip, Vec3 at)
    {
        Sound& sound = Create("Speaker").Add<Sound>();
        sound.clip = clip;
        sound.object.SetPosition(at);
        sound.Play();
        return sound;
    }

    struct Levels {
        double left, right;
    };
    Levels Hear(double seconds = 0.3)    // root mean square, without what begins and ends
    {
        Run(0.1);
        recorded.clear();
        Run(seconds);
        Levels levels{};
        for (std::size_t i = 0; i + 1 < recorded.size(); i += 2) {
            levels.left += std::pow(recorded[i] / 32768., 2);
            levels.right += std::pow(recorded[i + 1] / 32768., 2);
        }
        const double count = double(recorded.size()) / 2;
        return {std::sqrt(levels.left / count), std::sqrt(levels.right / count)};
    }

    /// The greatest step from one sample to the next.
    int Steepest(double seconds = 0.1)
    {
        recorded.clear();
        Run(seconds);
        int step = 0;
        for (std::size_t i = 2; i < recorded.size(); i++) step = std::max(step, std::abs(recorded[i] - recorded[i - 2]));
        return step;
    }

private:
    std::vector<std::int16_t> recorded;
};

}

TEST(Sound, EndsAndComesBackWithoutAClick)
{
    struct { const char* name; void (*end)(Sound&); } cases[] = {
        {"stopped", [](Sound& s) { s.Stop(); }}, {"held", [](Sound& s) { s.Pause(); }},
        {"all held", [](Sound& s) { Mixer::Of(s.world).paused = true; }}, {"mute", [](Sound& s) { s.mute = true; }},
        {"elsewhere", [](Sound& s) { s.SetAt(30000); }}, {"anew", [](Sound& s) { s.Play(); }},
        {"gone", [](Sound& s) { Destroy(Ref<Object>(s.object)); }}};
    for (const auto& c : cases)
        for (const float hertz : {100.f, 102.5f, 105.f}) {    // one of them is far from its middle then
            Studio studio;
            Sound& sound = studio.Play(Tone(9, hertz), {0, 0, 1});
            studio.Run(0.2);
            const int usual = studio.Steepest();
            EXPECT_GT(usual, 100);
            const Ref<Sound> still = sound;
            c.end(sound);
            EXPECT_LT(studio.Steepest(), usual * 3) << c.name;
            if (!still) continue;
            Mixer::Of(studio).paused = sound.mute = false;
            sound.Resume();
            EXPECT_LT(studio.Steepest(), usual * 3) << c.name << ", and comes back";
        }
}

TEST(Sound, LoopsBeginWithoutAClick)
{
    std::vector<float> crest(Rate);    // where it begins
    for (int i = 0; i < Rate; i++) crest[std::size_t(i)] = 0.5f * std::cos(2 * std::numbers::pi_v<float> * 100 * float(i) / Rate);
    Studio studio;
    studio.Play(Asset<Clip>(Clip("hum", Rate, 1, crest)), {0, 0, 1}).loop = true;
    const int first = studio.Steepest();
    EXPECT_LT(first, studio.Steepest() * 3);
}

TEST(Sound, TakesItsTimeWithoutADevice)
{
    TestWorld world;
    auto& sound = world.Add<Sound>();
    sound.clip = Tone(0.5);
    sound.Play();
    world.Run(0.45);
    EXPECT_TRUE(sound.Playing());
    EXPECT_NEAR(double(sound.At()), 0.45 * Rate, 1);
    world.Run(0.05 + 1 / 60.);
    EXPECT_FALSE(sound.Playing());

    sound.pitch = 2;
    sound.loop = true;
    sound.Play();
    world.clock.scale = 0;    // the game's time doesn't matter
    world.Run(0.35);
    EXPECT_NEAR(double(sound.At()), 0.2 * Rate, 2) << "in its second round";
    sound.object.SetActive(false);
    EXPECT_FALSE(sound.Playing());
}

TEST(Sound, PausesAtTheSample)
{
    for (const bool recorded : {false, true}) {
        SCOPED_TRACE(recorded ? "recorded" : "without a device");
        TestWorld world;
        Mixer& mixer = Mixer::Of(world);
        if (recorded) mixer.Record(Rate, [](auto) {});
        auto& sound = world.Add<Sound>();
        sound.clip = Tone(1);
        sound.Play();
        sound.SetAt(11025);
        sound.Pause();
        EXPECT_FALSE(sound.Playing());
        mixer.paused = true;
        world.Run(0.2);
        mixer.paused = false;
        world.Run(0.2);
        EXPECT_EQ(sound.At(), 11025);
        sound.Resume();
        mixer.paused = true;
        world.Run(5);
        EXPECT_TRUE(sound.Playing()) << "a pause of everything is no end";
        EXPECT_EQ(sound.At(), 11025);
        mixer.paused = false;
        world.Run(0.2);
        EXPECT_NEAR(double(sound.At()), 11025 + 0.2 * Rate, Rate / 30.);
        world.Run(1);
        EXPECT_FALSE(sound.Playing());
    }
}

TEST(Sound, PlaysOthersBesideItsOwn)
{
    TestWorld world;
    auto& sound = world.Add<Sound>();
    const Asset<Clip> bark = Tone(0.3);
    sound.PlayOnce(bark);
    world.Run(0.2);
    sound.PlayOnce(bark);
    world.Run(0.2);
    EXPECT_TRUE(sound.Playing());
    EXPECT_EQ(sound.At(), 0) << "its own clip doesn't play";
    world.Run(0.2);
    EXPECT_FALSE(sound.Playing());

    sound.clip = Tone(9);
    sound.Play();
    sound.PlayOnce(bark);
    Release(sound.clip);
    world.Run(0.1);
    EXPECT_TRUE(sound.Playing());
    sound.Stop();
    EXPECT_FALSE(sound.Playing());
}

TEST(Sound, IsHeardFromWhereItIs)
{
    struct { const char* name; Vec3 at; float placed; int side; } cases[] = {
        {"right", {3, 0, 0}, 1, 1}, {"left", {-3, 0, 0}, 1, -1}, {"ahead", {0, 0, 3}, 1, 0}, {"behind", {0, 0, -3}, 1, 0},
        {"right, at the ear", {3, 0, 0}, 0, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Studio studio;
        studio.Play(Tone(2), c.at).placed = c.placed;
        const Studio::Levels heard = studio.Hear();
        const double decibels = 20 * std::log10(heard.right / heard.left);
        if (c.side == 0) EXPECT_NEAR(decibels, 0, 0.5);
        else EXPECT_NEAR(decibels * c.side, 10, 1.5) << "as much as a head takes from the far ear";
        EXPECT_GT(heard.left + heard.right, 0.05);

        studio.ear.SetRotation(Euler(0, 90, 0));    // what was ahead is now on the left
        if (c.side == 0 && c.placed == 1) {
            const Studio::Levels turned = studio.Hear();
            EXPECT_GT(20 * std::log10(turned.left / turned.right) * (c.at.z > 0 ? 1 : -1), 8);
        }
    }
}

TEST(Sound, FadesWithDistance)
{
    const auto level = [](float distance, auto change) {
        Studio studio;
        Sound& sound = studio.Play(Tone(2), {0, 0, distance});
        sound.min = 3;
        sound.max = 55;
        sound.falloff = Sound::Falloff::Linear;
        change(sound);
        return studio.Hear().left;
    };
    const double full = level(1, [](Sound&) {});
    struct { const char* name; float distance, gain; void (*change)(Sound&); } cases[] = {
        {"linear", 20, 0.790f, [](Sound&) {}}, {"a quarter placed", 20, 0.954f, [](Sound& s) { s.placed = 0.25f; }},
        {"logarithmic", 12, 0.379f, [](Sound& s) { s.falloff = Sound::Falloff::Logarithmic; }},
        {"beyond", 56, 0, [](Sound& s) { s.falloff = Sound::Falloff::Logarithmic; }},
        {"mute", 1, 0, [](Sound& s) { s.mute = true; }},
        {"speech", 20, 0.740f, [](Sound& s) { s.speech = true; }}, {"soft", 1, 0.647f, [](Sound& s) { s.volume = 0.5f; }},
        {"two channels", 20, 0.790f, [](Sound& s) { s.clip = Tone(2, 440, 2), s.Play(); }}};
    for (const auto& c : cases) EXPECT_NEAR(level(c.distance, c.change) / full, c.gain, 0.01) << c.name;
}

TEST(Sound, IsMuffledAboveItsCutoff)
{
    const auto level = [](float hertz, float cutoff) {
        Studio studio;
        Sound& sound = studio.Play(Tone(2, hertz), {0, 0, 1});
        sound.muffled = cutoff > 0;
        sound.cutoff = cutoff;
        return studio.Hear().left;
    };
    const auto lost = [&](float hertz, float cutoff) { return 20 * std::log10(level(hertz, cutoff) / level(hertz, 0)); };
    for (const float cutoff : {1500.f, 3000.f}) {
        EXPECT_GT(lost(cutoff / 2, cutoff), -1) << cutoff;
        EXPECT_NEAR(lost(cutoff, cutoff), -3, 1) << cutoff;
        EXPECT_LT(lost(cutoff * 2, cutoff), -9) << cutoff;
    }
    EXPECT_NEAR(lost(12000, 22000), 0, 0.1);
}

TEST(Sound, ComesLaterFromAfar)
{
    Studio studio;
    Sound& bang = studio.Play({}, {0, 0, 171.5f});    // half a second away
    bang.late = true;
    bang.PlayOnce(Tone(1));
    EXPECT_LT(studio.Hear(0.3).left, 0.0001);
    EXPECT_GT(studio.Hear(0.3).left, 0.001);
    studio.Run(1);
    EXPECT_FALSE(bang.Playing());
}

TEST(Sound, TheMostImportantAreHeard)
{
    Studio studio;
    Mixer::Of(studio).volume = 0.3f;    // all together are still no louder than can be
    const Asset<Clip> clip = Tone(2);
    std::vector<Sound*> crowd;
    for (int i = 0; i < 250; i++) crowd.push_back(&studio.Play(clip, {0, 0, 5 + float(i)}));
    const double full = studio.Hear().left;
    EXPECT_EQ(Mixer::Of(studio).Heard(), 32);
    for (Sound* sound : crowd) EXPECT_TRUE(sound->Playing());
    crowd.back()->priority = 10;    // far away, yet the one that must be heard
    crowd.back()->placed = 0;
    EXPECT_GT(studio.Hear().left, full * 1.1);
    studio.Run(2);
    for (Sound* sound : crowd) EXPECT_FALSE(sound->Playing());
}

TEST(Sound, GivesWayToSpeech)
{
    struct { const char* name; float volume; bool loop; float spoken; bool sinks; } cases[] = {
        {"an engine", 1, true, 1, true}, {"a fan", 0.05f, true, 1, false}, {"a crash", 1, false, 1, false},
        {"a mumble far away", 1, true, 0.05f, false}};
    std::vector<float> word(9 * Rate);
    std::fill_n(word.begin(), Rate / 4, 0.5f);    // then one hears the other alone
    for (const auto& c : cases) {
        Studio studio;
        Sound& other = studio.Play(Tone(9), {0, 0, 1});
        other.volume = c.volume, other.loop = c.loop;
        const double alone = studio.Hear().left;
        Sound& voice = studio.Play(Asset<Clip>(Clip("word", Rate, 1, word)), {0, 0, 1});
        voice.speech = true, voice.volume = c.spoken;
        studio.Run(1);
        const double beside = studio.Hear().left / alone;
        if (c.sinks) EXPECT_LT(beside, 0.4) << c.name;
        else EXPECT_NEAR(beside, 1, 0.02) << c.name;
        if (!c.sinks) continue;
        voice.Stop();
        studio.Run(4);
        EXPECT_NEAR(studio.Hear().left, alone, alone * 0.02) << c.name;
    }
}

TEST(Clip, SaysWhatIsWrongWithItsFile)
{
    const TempFolder folder;
    const Restore content(Assets::folder, folder / "");
    Files::Replace(folder / "broken.ogg", "OggS, but no more");
    TestWorld world;
    const auto clip = Load<Clip>("broken");
    EXPECT_EQ(clip->Now(), Clip::State::Unloaded);
    EXPECT_EQ(clip->Length(), 0);
    EXPECT_EQ(clip->Now(), Clip::State::Failed);
    auto& sound = world.Add<Sound>();
    sound.clip = clip;
    sound.Play();
    world.Step(0.1);
    EXPECT_FALSE(sound.Playing());
    EXPECT_EQ(world.log.size(), 1u);
}
