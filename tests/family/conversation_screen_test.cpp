#include "at_home.h"

#include "engine/input/input.h"
#include "engine/ui/label.h"
#include "engine/ui/screens.h"
#include "game/family/screen/family_interaction_ui.h"
#include "game/family/voice/voice_conversation.h"

using namespace Engine;

namespace {

/// Dadi asks, and the screen shows it.
class Asked : public AtHome {
public:
    explicit Asked(float width)
    {
        life.AutoConversations = false;
        mirvan.object.SetActive(false);
        Open();
        Ui::Screens::Of(*this).Resize({width, 864});
        auto& screen = house.Add<FamilyInteractionUI>();
        screen.life = life;
        screen.art = house.Add<KelboGame::DeviceArt>();
        Run(1);
        Stand({1.5f, 0, 0});
        Step(Frame);
        life.BeginPlayerConversation(dadi);
    }
    Ui::Box& Shown(const char* name) { return *Find(name)->Get<Ui::Box>(); }
    Area Place(const char* name) { return {Shown(name).Corners()[0], Shown(name).Corners()[2]}; }
    void Type(Key key)
    {
        auto& input = Use<Input>();
        for (const bool down : {true, false}) input.Feed(key, down), Step(Frame);
    }
};

}

TEST(ComicConversation, LaysItselfOutByTheWidth)
{
    Asked wide(1536);
    wide.Run(1);
    EXPECT_NEAR(wide.Place("Comic speech bubble").low.x, 256, 0.1f);
    EXPECT_NEAR(wide.Place("Replies of TAVREN").low.x, 853.3f, 0.1f);
    EXPECT_NEAR(wide.Place("Replies of TAVREN").Size().x, 414.7f, 0.1f);
    EXPECT_TRUE(wide.Find("Tavren half-body")->InPlay());

    Asked narrow(979);
    narrow.Run(1);
    EXPECT_GT(narrow.Place("Comic speech bubble").low.y, narrow.Place("Replies of TAVREN").high.y);
    EXPECT_FALSE(narrow.Find("Tavren half-body") && narrow.Find("Tavren half-body")->InPlay());
}

TEST(ComicConversation, HasAMicrophoneOnlyWhenTalksAreSwitchedOn)
{
    for (const bool on : {false, true}) {
        const Restore switched(FamilyReleaseFeatures::VoiceInputEnabled, on);
        Asked house(1536);
        house.Run(1);
        EXPECT_EQ(house.Place("Replies of TAVREN").Size().y, on ? 312 : 216);
        for (const char* control : {"Speak to family", "Voice input row"}) EXPECT_EQ(bool(house.Find(control)), on) << control;
        if (!on) continue;

        house.Find("Toggle voice input")->Get<Ui::Button>()->Submit();
        house.Run(0.5);
        auto* talk = house.life.object.Get<VoiceConversation>();
        ASSERT_TRUE(talk->IsVoiceConversation());
        EXPECT_EQ(talk->VoiceNotice(), "Speech recognition is not available on this phone. Use the question buttons.");
        house.Type(Key::One);
        EXPECT_TRUE(house.life.IsSpeaking(house.dadi)) << "she answers what he has tapped";
        EXPECT_NE(talk->VoiceResponse(), "");
        house.Type(Key::Escape);
        EXPECT_FALSE(house.life.ConversationActor());
    }
}

TEST(ComicConversation, ABuildWithoutAnEarSaysSo)
{
    const Restore switched(FamilyReleaseFeatures::VoiceInputEnabled, true), deaf(FamilyReleaseFeatures::VoiceInputBuilt, false);
    Asked house(1536);
    house.Run(1);
    house.Find("Toggle voice input")->Get<Ui::Button>()->Submit();
    house.Run(5);
    ASSERT_TRUE(house.Find("Voice chat notice")->InPlay());
    EXPECT_FALSE(house.life.object.Get<VoiceConversation>()->IsVoiceConversation());
    house.Run(2);
    EXPECT_FALSE(house.Find("Voice chat notice") && house.Find("Voice chat notice")->InPlay());
}

TEST(ComicConversation, TypesTheLineAndWaitsForItsAnswers)
{
    Asked house(1536);
    auto& line = *house.Shown("Comic speech bubble").object.AllBelow<Ui::Label>()[1];
    const double asked = house.clock.Unscaled();
    const auto since = [&] { return house.clock.Unscaled() - asked; };
    while (house.life.ChosenReply() < 0 && since() < 2) {
        EXPECT_NEAR(line.visible, std::max((since() - 0.29) * 52, 0.), 1.1);
        house.Type(Key::Two);
    }
    EXPECT_EQ(house.life.ChosenReply(), 1);
    EXPECT_NEAR(since(), 0.3 + 0.45, 0.05);    // the rows come 0.3 s after the bubble
}

TEST(ComicConversation, CanBeReadOnSmallPhones)
{
    constexpr float Readable = 1.9f;    // millimetres
    struct { const char* name; Vec2 pixels; float inches, notch; } cases[] = {
        {"short screen", {1280, 720}, 5, 0}, {"with a notch", {1280, 720}, 5, 50}, {"long screen", {2400, 1080}, 5, 90},
        {"usual phone", {2400, 1080}, 6.5f, 90}};
    Asked house(1536);
    Ui::Screens& screens = Ui::Screens::Of(house);
    house.Run(1);
    for (const char* answer : {"Jaldi jaiye, warna pudina bhi repair ho jaayega.", "जल्दी जाइए, वरना पुदीना भी रिपेयर हो जाएगा।"})
        for (const auto& c : cases) {
            SCOPED_TRACE(std::string(c.name) + ": " + answer);
            screens.millimetre = Engine::Length(c.pixels) / (c.inches * 25.4f);
            screens.Resize(c.pixels, {{c.notch, 0}, c.pixels});
            for (const char* row : {"Reply 1", "Reply 2", "Reply 3"}) house.Shown(row).object.Below<Ui::Label>()->text = answer;
            house.Run(0.1);
            const Area replies = house.Place("Replies of TAVREN"), bubble = house.Place("Comic speech bubble");
            EXPECT_GE(replies.low.x, bubble.high.x);
            EXPECT_LE(replies.high.x, c.pixels.x);
            EXPECT_GE(bubble.low.x, c.notch);
            for (const char* name : {"Reply 1", "Reply 2", "Reply 3", "Comic speech bubble"})
                for (Ui::Label* label : house.Shown(name).object.AllBelow<Ui::Label>()) {
                    const float size = label->Smallest() * Engine::Length(label->box.ToCanvas().up) * label->box.OnCanvas()->Scale();
                    EXPECT_GE(size / screens.millimetre, Readable - 0.02f) << label->text();
                    EXPECT_FALSE(label->Cut()) << label->text();
                }
        }
}
