#include "engine/data/dates.h"
#include "engine/ui/column.h"
#include "tests/devices/phone_in_hand.h"
#include "tests/full_disk.h"
#include "tests/shell/test_ads.h"

using namespace KelboGame;
using namespace KelboGame::Devices;

namespace {

class CreatorPages : public PhoneInHand {
protected:
    struct Form {
        int width = 480, height = 270;
        const char* topic = "Daily vlog";
        bool photo = false;
    };
    Shared<DeviceClip> Film(const char* title, const Form& form)
    {
        auto clip = std::make_shared<DeviceClip>();
        clip->id = Engine::Id::New();
        clip->title = title;
        clip->duration = 20;
        clip->width = form.width;
        clip->height = form.height;
        clip->photo = form.photo;
        clip->content = std::make_shared<VlogContentProfile>(VlogContentProfile{.topic = form.topic});
        EXPECT_TRUE(life.Library().Add(clip));
        return clip;
    }
    Shared<CreatorVideo> Publish(const char* title, const Form& form)
    {
        EXPECT_TRUE(life.Library().Publish(Film(title, form), title));
        return life.Library().data.channel.back();
    }

    bool Shown(const std::string& text)
    {
        return std::ranges::any_of(world.All<Engine::Ui::Label>(), [&](auto* label) { return label->text() == text; });
    }
    Engine::Ui::Button* Button(const std::string& name)
    {
        for (auto* button : world.All<Engine::Ui::Button>())
            if (button->object.name == name) return button;
        return nullptr;
    }
    void Press(const std::string& name)
    {
        auto* button = Button(name);
        ASSERT_TRUE(button) << name;
        button->Submit();
        world.Next();
    }
    std::string Cards()
    {
        std::string all;
        for (auto* button : world.All<Engine::Ui::Button>())
            if (button->object.name.starts_with("Watch ")) all += button->object.name.substr(6) + " ";
        return all;
    }
    std::string FirstHandle() { return world.Find("Viewer comment list")->Below<Engine::Ui::Column>()->object.Children()[0]->name; }
};

}

TEST_F(CreatorPages, TheFeedShowsWhatIsAskedFor)
{
    Publish("Ride", {.topic = "City exploration"});
    const std::string dadi = Publish("Dadi", {270, 480, "Family moments"})->id;
    Publish("Square", {270, 270});
    Film("Draft", {});
    Film("Photo", {.photo = true});
    Open("VIzev");
    EXPECT_EQ(Cards(), "Square Dadi Ride ") << "without any file they still have their cards";
    const struct { const char *press, *cards; } cases[] = {
        {"Shorts", "Dadi "}, {"Following", ""}, {"Home", "Square Dadi Ride "}, {"City", "Ride "}, {"Vlogs", "Square "}};
    for (const auto& c : cases) {
        Press(c.press);
        EXPECT_EQ(Cards(), c.cards) << c.press;
    }
    Press("Family");
    Press("Like");
    EXPECT_EQ(life.Library().data.likedVideos, std::vector{dadi});
    EXPECT_TRUE(Shown("1 like"));
    Press("Following");
    EXPECT_EQ(Cards(), "Dadi ");
    Press("Unlike");
    EXPECT_TRUE(Shown("No liked videos yet"));

    Press("Your channel");
    Press("Your videos");
    Press("Watch Ride");
    EXPECT_EQ(life.App(), "Gallery") << "its file is gone";
    EXPECT_TRUE(life.Toast().starts_with("Cannot open media: "));
}

TEST_F(CreatorPages, ASearchEndsWithItsRow)
{
    Publish("Ride", {});
    Publish("Dadi", {});
    Open("VIzev");
    Press("Your channel");
    Press("Search videos");
    world.Find("Search your videos")->Get<Engine::Ui::Field>()->Write({Engine::TypingStep::Kind::Letters, "rid"});
    Press("Search");
    EXPECT_EQ(Cards(), "Ride ");
    Press("Search videos");
    EXPECT_EQ(Cards(), "Dadi Ride ");
}

TEST_F(CreatorPages, OnFiveInchesNamesAndCommentsCanBeRead)
{
    constexpr float Millimetre = 11.56f, Readable = 1.9f;
    world.screens.millimetre = Millimetre;
    const auto video = Publish("Pibo ne naachna seekh liya, aur phir yeh hua", {});
    video->comments = 3;
    const ViewerComment newest = CreatorDiscussion::Read(*video, 2);
    const struct { const char *app, *press; std::vector<std::string> texts; } cases[] = {
        {"Apps", nullptr, {"Calculator", "VI Studio", "Phone"}},
        {"Studio", nullptr, {"Dashboard", "Content", "Analytics", "Revenue", newest.Text, video->title}},
        {"VIzev", "Open comments", {newest.Handle, newest.Text}}};
    for (const auto& c : cases) {
        Open(c.app);
        if (c.press) Press(c.press);
        for (const std::string& text : c.texts) {
            const auto labels = world.All<Engine::Ui::Label>();
            const auto label = std::ranges::find_if(labels, [&](auto* other) { return other->text() == text; });
            ASSERT_NE(label, labels.end()) << text;
            EXPECT_GE((*label)->Smallest() * (*label)->box.OnCanvas()->Scale(), Readable * Millimetre) << text;
            EXPECT_FALSE((*label)->Cut()) << text;
        }
        life.State().ClosePhone();
        Run(0.5);
    }
}

TEST_F(CreatorPages, CommentsComeOnTopAndMoveNobodysPage)
{
    const auto video = Publish("Dadi", {});
    const auto handle = [&](int index) { return CreatorDiscussion::Read(*video, index).Handle; };
    video->comments = 30;
    Open("VIzev");
    Press("Open comments");
    EXPECT_EQ(FirstHandle(), handle(29));
    video->comments = 31;
    Run(1.1);
    EXPECT_EQ(FirstHandle(), handle(30));
    EXPECT_TRUE(Shown("Comments  31"));
    EXPECT_FALSE(Button("Newer comments")) << "there are none";
    Press("Older comments");
    EXPECT_EQ(FirstHandle(), handle(18));
    video->comments = 40;
    Run(1.1);
    EXPECT_EQ(FirstHandle(), handle(18));

    life.State().Back();
    EXPECT_EQ(life.App(), "VIzev") << "only the comments are closed";
    EXPECT_FALSE(Button("Close comments"));
    Press("Open comments");
    life.State().OpenApp("Bank", true);
    life.State().Back();
    EXPECT_FALSE(Button("Close comments")) << "they don't wait for him";
}

TEST_F(CreatorPages, AVideoGoesOnlineOnceItIsSaved)
{
    const auto clip = Film("  ", {});
    Open("VIzev");
    Press("Create");
    Press("Publish");
    EXPECT_EQ(life.Toast(), "Select an unpublished video and enter a title first.");

    clip->title = "Dadi";
    Press("Home");
    Press("VIzev");
    Press("Create");
    Press("Publish");
    Run(2);
    EXPECT_TRUE(Shown("Uploading  50%"));
    {
        const FullDisk full(10);
        Run(2.1);
    }
    EXPECT_TRUE(life.Toast().starts_with("Could not save: ")) << life.Toast();
    EXPECT_TRUE(!clip->published && life.Library().data.channel.empty());

    Press("Publish");
    Run(4.1);
    EXPECT_TRUE(clip->published);
    EXPECT_TRUE(Shown("Video Uploaded Successfully"));
    EXPECT_FALSE(Button("Uploaded")->Usable());
    Run(1.7);
    EXPECT_EQ(life.App(), "VIzev");
    life.State().Back();
    EXPECT_EQ(life.App(), "Home");
    Run(1);
    EXPECT_FALSE(Shown("Video Uploaded Successfully"));
}

TEST_F(CreatorPages, CreateOffersWhatIsNotYetOnline)
{
    const auto draft = Film("Draft", {});
    Publish("Ride", {});
    Open("VIzev");
    Press("Create");
    EXPECT_TRUE(Shown("Draft") && Button("Publish"));
    EXPECT_TRUE(life.Library().Publish(draft, "Draft"));
    life.State().Back();
    Press("Create");
    EXPECT_TRUE(Shown("Already on VIzev"));
    EXPECT_FALSE(Button("Published")->Usable());
}

TEST_F(CreatorPages, WhoWritesWhileAnUploadEndsGoesOn)
{
    const struct { const char *app, *field, *after; } cases[] = {
        {"Notes", "Write a note...", "Notes"}, {"VIzev", "Search your videos", "VIzev"}, {"Upload", "Video title", "Upload"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.app);
        const auto clip = Film("Dadi", {});
        Open();
        life.Shell().Open("Upload", clip->id);
        Press("Publish");
        life.State().OpenApp(c.app, true);
        if (!world.Find(c.field)) Press("Search videos");
        const Engine::Ref field = world.Find(c.field)->Get<Engine::Ui::Field>();
        world.screens.focus.Set(field.Get());
        for (const double moment : {4.1, 1.7}) {
            Run(moment);
            ASSERT_TRUE(field && life.Typing());
        }
        EXPECT_TRUE(clip->published);
        EXPECT_FALSE(Button("Cancel upload"));
        world.screens.focus.Set(nullptr);
        world.Next();
        EXPECT_EQ(life.App(), c.after);
        EXPECT_NE(bool(field), life.App() == "VIzev") << "what shows uploads is drawn anew";
        life.State().ClosePhone();
    }
}

TEST_F(CreatorPages, AnAdvertisementThatIsLeftPublishesNothing)
{
    auto& ads = world.Add<TestAds>();
    Film("Dadi", {});
    Open("Upload");
    Press("Watch Ad to publish this video");
    ASSERT_TRUE(ads.shows);
    EXPECT_EQ(ads.shows->placement, "video_publish");
    EXPECT_FALSE(life.State().Uploading());
    ads.End().unavailable();
    EXPECT_TRUE(life.State().Uploading()) << "one that isn't there holds nobody up";
}

TEST_F(CreatorPages, TheStudioKeepsItsVideoUntilAnotherTab)
{
    Publish("Ride", {});
    Publish("Dadi", {});
    const auto ofOne = [&] { return Button("Channel analytics") != nullptr; };
    Open("Studio");
    Press("Latest video analytics");
    EXPECT_TRUE(ofOne() && Shown("Last 28 game days"));
    Press("28 days");
    EXPECT_TRUE(Shown("Last 7 game days"));
    life.State().Home();
    life.State().OpenApp("Studio", true);
    EXPECT_TRUE(ofOne());
    Press("Dashboard");
    Press("Analytics");
    EXPECT_FALSE(ofOne());
}
