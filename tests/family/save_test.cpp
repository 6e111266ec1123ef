#include "game/family/household/family_save.h"

#include "engine/data/files.h"
#include "engine/data/record.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

#include <csignal>
#include <sys/wait.h>

using namespace KelboGame::Family;
using Engine::Files::Read;

namespace {

FamilySave Household()
{
    FamilySave save;
    save.launches = 3;
    save.minutes = 1234.5;
    save.lastStart = "terrace";
    save.actors = {{.actorId = "dadi", .pointId = "dadi-prayer", .remaining = 12, .recentPointIds = {"a", "", "c"}},
                   {.actorId = "mirvan", .pointId = "mirvan-desk"}};
    save.conversations = {{.actorId = "dadi", .remembered = "exam", .asked = {"lost-glasses"}, .rememberedAt = 700}};
    save.dialogueHistory = {{"dadi", "neka", "chai-time", FamilyTopicTheme::Food, 60}};
    save.streetDialogue = {{"Arre bhai, side!", 2, 30}};
    save.petDialogue = {{{"Khana?", 1, 0}}, {0, 1, 2}, {1, 0, 0}, {FamilyDialogueSeason::Winter}};
    return save;
}

std::string Text(const FamilySave& save) { return Engine::Write(save, Engine::JsonWriter::Style::Indented); }

class FamilySaveFile : public testing::Test, public LogLines {
protected:
    TempFolder folder;
    std::string path = folder / "family/family-life-v1.json";
};

}

TEST_F(FamilySaveFile, ComesBackWhole)
{
    EXPECT_FALSE(ReadSave(path));
    EXPECT_TRUE(log.empty()) << "no file is no fault";
    WriteSave(path, Household());
    EXPECT_EQ(ReadSave(path), Household());
    FamilySave later = Household();
    later.minutes = 2000;
    WriteSave(path, later);
    EXPECT_EQ(ReadSave(path)->minutes, 2000);
    EXPECT_EQ(ReadSave(path + ".bak"), Household());
}

TEST_F(FamilySaveFile, IsRefusedWhenNoHouseholdCanBeLikeThat)
{
    struct { const char* name; void (*change)(FamilySave&); bool reads; } cases[] = {
        {"version 2", [](FamilySave& s) { s.version = 2; }, false},
        {"before day 1", [](FamilySave& s) { s.minutes = -1; }, false},
        {"last minute", [](FamilySave& s) { s.minutes = 99'999'999.5; }, true},
        {"beyond", [](FamilySave& s) { s.minutes = 100'000'000; }, false},
        {"somebody twice", [](FamilySave& s) { s.actors[1].actorId = "dadi"; }, false},
        {"somebody without a name", [](FamilySave& s) { s.actors[1].actorId = ""; }, false},
        {"needs beyond 1", [](FamilySave& s) { s.actors[0].needs.hunger = 1.5f; }, false},
        {"four recent points", [](FamilySave& s) { s.actors[0].recentPointIds.resize(4); }, false},
        {"32 members", [](FamilySave& s) { while (s.actors.size() < 32) s.actors.push_back({std::to_string(s.actors.size())}); }, true},
        {"33 members", [](FamilySave& s) { while (s.actors.size() < 33) s.actors.push_back({std::to_string(s.actors.size())}); }, false},
        {"two talks with one", [](FamilySave& s) { s.conversations.push_back(s.conversations[0]); }, false},
        {"an empty question", [](FamilySave& s) { s.conversations[0].asked.push_back(""); }, false},
        {"129 questions", [](FamilySave& s) { s.conversations[0].asked.resize(129, "q"); }, false},
        {"remembered before time", [](FamilySave& s) { s.conversations[0].rememberedAt = -1; }, false}};
    Engine::Files::Replace(folder / "save", "");
    for (const auto& c : cases) {
        FamilySave save = Household();
        c.change(save);
        Engine::Files::Replace(folder / "save", Text(save));
        EXPECT_EQ(ReadSave(folder / "save").has_value(), c.reads) << c.name;
    }
    for (const char* text : {"", "null", "{", "[]", "{}", R"({"minutes":1})", R"({"minutes":1,"actors":[null]})",
                             R"({"minutes":1,"actors":[{"actorId":"dadi"}]})", R"({"minutes":1,"actors":[],"conversations":[null]})"}) {
        Engine::Files::Replace(folder / "save", text);
        EXPECT_FALSE(ReadSave(folder / "save")) << text;
    }
    Engine::Files::Replace(folder / "save", R"({"minutes":1,"actors":[]})");
    EXPECT_TRUE(ReadSave(folder / "save")) << "memories may be missing";
}

TEST_F(FamilySaveFile, IsReadUpToItsLongestLength)
{
    std::string text = Text(Household());
    text.resize(256'000, ' ');
    Engine::Files::Replace(folder / "save", text);
    EXPECT_TRUE(ReadSave(folder / "save"));
    Engine::Files::Replace(folder / "save", text + " ");
    EXPECT_FALSE(ReadSave(folder / "save"));
}

TEST_F(FamilySaveFile, IsWrittenSoThatItCanBeRead)
{
    FamilySave save = Household();
    const std::string caption(300, 'x');
    for (int i = 0; i < 250; i++) save.streetDialogue.push_back({std::to_string(i) + caption, 1, float(-i)});
    for (int i = 0; i < 30; i++) {
        save.conversations.push_back({.actorId = std::to_string(i), .asked = std::vector<std::string>(300, std::string(30, 'q'))});
        save.actors.push_back({std::to_string(i)});
    }
    save.dialogueHistory.resize(50, save.dialogueHistory[0]);
    WriteSave(path, save);
    const auto back = ReadSave(path);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->actors, save.actors);
    EXPECT_EQ(back->conversations.size(), save.conversations.size());
    EXPECT_EQ(back->dialogueHistory.size(), 32u);
    EXPECT_GT(Read(path)->size(), 240'000u) << "no more goes than must";
    EXPECT_EQ(back->streetDialogue[0], save.streetDialogue[0]);
    EXPECT_EQ(back->petDialogue, save.petDialogue) << "the street's lines go first";

    save.lastStart.resize(300'000, 'x');
    EXPECT_THROW(WriteSave(path, save), std::runtime_error);
    save = Household();
    save.actors[1].actorId = "dadi";
    EXPECT_THROW(WriteSave(path, save), std::runtime_error);
    EXPECT_EQ(ReadSave(path), back) << "the good file stays";
}

TEST_F(FamilySaveFile, KeepsWhatCantBeReadAside)
{
    FamilySave newer = Household(), older = Household();
    newer.version = 2, older.minutes = 7;
    WriteSave(path, older);
    WriteSave(path, older);
    Engine::Files::Replace(path, Text(newer));
    for (int i = 0; i < 3; i++) {
        WriteSave(path, Household());
        EXPECT_EQ(ReadSave(path + ".bak"), i ? Household() : older) << "the good backup stays until there is a better one";
    }
    std::vector<std::string> kept;
    for (const auto& file : std::filesystem::directory_iterator(folder / "family"))
        if (file.path().string().find(".damaged-") != std::string::npos) kept.push_back(*Read(file.path()));
    EXPECT_EQ(kept, std::vector{Text(newer)});
}

TEST_F(FamilySaveFile, StaysReadableWhenTheGameIsKilled)
{
    WriteSave(path, Household());
    for (int round = 0; round < 10; round++) {
        const pid_t game = fork();
        if (game == 0)
            for (FamilySave save = Household();; save.minutes++) WriteSave(path, save);
        usleep(useconds_t(1000 + 700 * round));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        ASSERT_TRUE(ReadSave(path)) << round;
    }
}

TEST(StreetDialogueHistory, ForgetsWhatCantBe)
{
    StreetDialogueHistory street;
    street.Restore({{"once", 1, -5'000'000}, {"twice", 2, 500}, {"twice", 9, 0}, {"", 1, 0}, {std::string(301, 'x'), 1, 0},
                    {"never", 0, 0}, {"broken", 1, NAN}}, 10);
    const std::vector<StreetLineMemory> kept = {{"twice", 2, 75}, {"once", 1, -2'592'000}};
    EXPECT_EQ(street.Capture(10), kept);
}
