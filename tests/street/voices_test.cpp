#include "engine/audio/mixer.h"
#include "engine/render/camera.h"
#include "game/street/voices/street_crowd_voice.h"
#include "tests/street/pavement.h"

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Street;
using Kind = StreetVoiceEvent;

namespace {

constexpr int Rate = 8000;

Asset<Audio::Clip> Seconds(float length) { return Asset<Audio::Clip>(Audio::Clip("line", Rate, 1, std::vector<float>(std::size_t(length * Rate), 0.1f))); }

StreetVoiceBank OneVoice()
{
    StreetVoiceBank bank;
    StreetVoiceBank::Profile& man = bank.profiles.emplace_back();
    man.id = "street-man";
    man.everyday = {Seconds(3), Seconds(3), Seconds(3)}, man.everydayText = {"Chai?", "Late again.", "Mangoes!"};
    man.blocked = {Seconds(2)};
    return bank;
}

/// Somebody near the player, and a voice for him.
class Talk : public Pavement {
public:
    Talk()
    {
        Audio::Mixer::Of(*this);
        std::filesystem::create_directories(folder / "voices");
        Files::Replace(folder / "voices/street.json", "{}");
        Assets::made = folder / "";
        player.SetPosition({3, 0, 0});
        player.Add<Audio::Listener>();
        Open(false);
        voice.object.SetActive(true);
        Run(0.1);
    }

private:
    StreetCrowdVoice& AddVoice()
    {
        Object& object = Create("Voice");
        object.SetActive(false);
        return object.Add<StreetCrowdVoice>();
    }
    const TempFolder folder;
    const Asset<StreetVoiceBank> bank = Replace("voices/street", OneVoice());

public:
    StreetCrowdVoice& voice = AddVoice();
};

}

TEST(StreetVoices, EverybodyKeepsHisVoice)
{
    StreetVoiceBank bank;
    EXPECT_EQ(bank.SelectProfile(7, true), 0) << "nobody has one";
    bank.profiles.resize(5);
    bank.profiles[1].feminine = bank.profiles[3].feminine = bank.profiles[4].feminine = true;
    EXPECT_EQ(bank.SelectProfile(0, true), 4) << "the third woman's";
    for (std::uint32_t who = 0; who < 50; who++) EXPECT_FALSE(bank.profiles[std::size_t(bank.SelectProfile(who, false))].feminine);
    EXPECT_FALSE(bank.Lines(5, Kind::Blocked));
    EXPECT_FALSE(bank.Lines(0, Kind::Varnok));
}

TEST(StreetVoices, SayFirstWhatWasHeardLeast)
{
    StreetVoiceBank bank = OneVoice();
    bank.profiles[0].everydaySeasons = {0, 0, 3};
    using Season = Family::FamilyDialogueSeason;
    struct { const char* name; int plays[3]; float freeAt[3]; int last; Season season; const char* says; } cases[] = {
        {"the season's own line", {1, 1, 1}, {0, 0, 0}, -1, Season::Spring, "Mangoes!"},
        {"another season", {2, 1, 0}, {0, 0, 0}, -1, Season::Winter, "Late again."},
        {"heard just now", {1, 0, 0}, {0, 150, 0}, -1, Season::Winter, "Chai?"},
        {"not the last one again", {1, 1, 0}, {0, 0, 0}, 0, Season::Winter, "Late again."},
        {"nothing is left", {1, 1, 1}, {150, 150, 150}, -1, Season::Spring, ""}};
    for (const auto& c : cases) {
        Family::StreetDialogueHistory heard;
        for (std::size_t i = 0; i < 3; i++)
            if (c.plays[i] || c.freeAt[i] > 0) heard.Lines[bank.profiles[0].everydayText[i]] = {c.plays[i], c.freeAt[i]};
        for (int i = 0; i < 8; i++) EXPECT_EQ(bank.PickAmbient(0, Kind::Everyday, c.last, c.season, heard, 100).caption, c.says) << c.name;
    }
}

TEST(StreetVoices, ShoutsCutOffSmallTalkAndNoLineComesTwice)
{
    Talk street;
    StreetCrowdVoice& voice = street.voice;
    voice.ambientDialogueEnabled = false;
    Pavement::Walker &one = street.Add({0, 0, 0}, Right), &other = street.Add({1, 0, 3}, Right, 1);
    std::set<std::string> said;
    ASSERT_TRUE(voice.TrySpeak(one, Kind::Everyday));
    street.Run(0.2);
    said.insert(voice.LastCaption());
    EXPECT_TRUE(one.Speaks);
    EXPECT_FALSE(voice.TrySpeak(other, Kind::Everyday)) << "one at a time";
    EXPECT_TRUE(voice.TrySpeak(other, Kind::Blocked));
    EXPECT_FALSE(one.Speaks);
    EXPECT_FALSE(voice.TrySpeak(one, Kind::Everyday)) << "small talk waits";
    for (int i = 0; i < 2; i++) {
        street.Run(5);
        ASSERT_TRUE(voice.TrySpeak(one, Kind::Everyday));
        street.Run(0.2);
        said.insert(voice.LastCaption());
    }
    EXPECT_EQ(said.size(), 3u);
    street.Run(5);
    EXPECT_FALSE(voice.TrySpeak(other, Kind::Everyday)) << "all was heard just now";
    street.Run(62);
    EXPECT_TRUE(voice.TrySpeak(other, Kind::Everyday));
}

TEST(StreetVoices, PeopleNearThePlayerTalkByThemselves)
{
    Talk street;
    auto& camera = street.player.Add<Render::Camera>();
    camera.object.SetPosition({3, 1.6f, 0});
    street.city.routes = {{{-5, 0, -5}, {5, 0, -5}}};    // too near for anybody to set out
    street.city.groupLimit = 1;
    street.Run(3);
    ASSERT_EQ(street.city.People().size(), 1u);
    street.city.People()[0]->Begin({0, 0, 0}, Right, 1);
    street.Run(20);
    EXPECT_EQ(street.voice.PlayedCount(), 1) << "and then he is quiet for a minute";
    street.Run(100);
    EXPECT_GE(street.voice.PlayedCount(), 2);
}
