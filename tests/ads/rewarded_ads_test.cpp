#include "engine/data/json.h"
#include "tests/ads/phone_with_ads.h"

using namespace KelboGame::Ads;
using Button = PhoneWithAds::StandIn::Button;
using Age = PhoneWithAds::Age;
using Ads = PhoneWithAds::Facts::Ads;
using Consent = PhoneWithAds::Facts::Consent;

TEST(RewardedAds, GiveWhatWasEarnedOnceAndTheGameBack)
{
    struct { const char* name; Ads ads; double closedAfter; bool saves; int reports; bool breaks; int grants; const char *after, *notice; } cases[] = {
        {"seen to its end", Ads::Filled, 6, true, 0, false, 1, "completed", ""},
        {"closed early", Ads::Filled, 3, true, 0, false, 0, "", "Ad not completed. No reward was granted."},
        {"can't be saved", Ads::Filled, 6, false, 0, false, 1, "", "Unable to save reward. Please try again."},
        {"reported twice, then it fails", Ads::Filled, 6, true, 2, true, 1, "completed", "Reward saved."},
        {"seen, then it fails", Ads::Filled, 3, true, 0, true, 0, "", "Ad unavailable. Please try again later."},
        {"there is none", Ads::Empty, 0, true, 0, false, 0, "went on without", "No ad available. Continuing this time."},
        {"can't be shown", Ads::Fail, 0, true, 0, false, 0, "went on without", "No ad available. Continuing this time."}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        PhoneWithAds phone(c.ads);
        phone.Watch(c.saves);
        phone.Watch();    // by mistake
        EXPECT_EQ(phone.world->clock.scale, 0);
        if (c.closedAfter > 0) {
            ASSERT_TRUE(phone.UntilShown());
            const auto events = phone.service->Shown()->events;
            for (int i = 0; i < c.reports; i++) events.rewarded();
            if (c.breaks) events.failed({7, "broke"});
            phone.world->Run(c.closedAfter);
            phone.service->Press(Button::Close);
        }
        phone.world->Run(3);
        EXPECT_EQ(phone.grants, c.grants);
        EXPECT_EQ(phone.after, c.after);
        EXPECT_EQ(phone.Notice(), c.notice);
        EXPECT_TRUE(phone.Free() && phone.ranFreely);
    }
}

TEST(RewardedAds, ThatHangHoldUpNobody)
{
    PhoneWithAds phone(Ads::Hang);
    phone.Watch();
    phone.world->Run(5);
    phone.world->Type(Engine::Key::Escape);
    EXPECT_TRUE(phone.Free());
    phone.world->Run(20);
    EXPECT_FALSE(phone.service->Shown());
    EXPECT_TRUE(phone.after.empty() && phone.phone->notices.empty());
    EXPECT_NE(AdDiagnostics::ToJson().find("Rewarded.LoadDiscarded"), std::string::npos);

    phone.Watch();
    ASSERT_TRUE(phone.UntilShown());
    phone.world->Run(6);
    phone.service->Press(Button::Close);    // and it never says so
    phone.world->Run(1);
    EXPECT_FALSE(phone.Free());
    phone.world->Run(0.2);
    EXPECT_TRUE(phone.Free());
    EXPECT_EQ(phone.after, "completed");
}

TEST(RewardedAds, MayComeLate)
{
    struct { const char* name; double opensAfter, looksAway; bool comes; } cases[] = {
        {"after six seconds", 6, 0, true}, {"after a glance at the notifications", 2, 0.3, true},
        {"almost too late", 19, 0, true}, {"too late", 21, 0, false}, {"after another window", 8, 2, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        PhoneWithAds phone;
        phone.service->opensAfter = c.opensAfter;
        phone.Watch();
        phone.world->Run(2.5);
        if (c.looksAway > 0) phone.service->PullDownNotifications(c.looksAway);
        EXPECT_EQ(phone.UntilShown(), c.comes) << "what was given up never opens";
        if (!c.comes) {
            EXPECT_EQ(phone.after, "went on without");
            continue;
        }
        phone.world->Run(6);
        phone.service->Press(Button::Close);
        phone.world->Run(1);
        EXPECT_EQ(phone.after, "completed");
        EXPECT_EQ(phone.grants, 1);
    }
}

TEST(RewardedAds, LoseAndDoubleNothingWhateverHappensMeanwhile)
{
    Engine::Random random(67);
    PhoneWithAds phone;
    auto& world = *phone.world;
    const auto sometimes = [&](double seconds) { return random.Between(0, 1) < 0.1 / seconds; };    // about so often
    int seen = 0, paid = 0;
    for (int ad = 0; ad < 100; ad++) {
        SCOPED_TRACE(ad);
        Engine::Platform::Device::Of(world).ads = random.Below(6) ? Ads::Filled : Ads(random.FromTo(1, 3));
        phone.service->opensAfter = random.Below(2) ? random.Between(0, 24) : 0;
        phone.after.clear(), phone.grants = 0;
        random.Below(2) ? phone.ads->Watch(phone.Prize()) : phone.ads->Offer(phone.Prize());
        const double patience = random.Between(1, 9);
        double watched = 0;
        bool earned = false;
        for (int tenth = 0; tenth < 900; tenth++) {
            if (phone.ads->Busy() && sometimes(5)) phone.service->PullDownNotifications(random.Between(0.05, 2.5));
            if (sometimes(1)) world.Type(Engine::Key::Enter);
            if (sometimes(15)) world.Type(Engine::Key::Escape);
            if (phone.service->Shown() && (watched += 0.1) > patience) {
                seen++, earned = phone.service->Shown()->ended;
                phone.service->Press(Button::Close);
            }
            world.Run(0.1);
            ASSERT_TRUE(!phone.service->Shown() || world.clock.scale == 0) << "nothing runs beneath it";
        }
        ASSERT_TRUE(phone.Free());
        ASSERT_EQ(phone.grants, earned);
        ASSERT_EQ(phone.after == "completed", earned) << phone.after;
        paid += earned;
    }
    EXPECT_GT(seen, 30);
    EXPECT_GT(paid, 15);
}

TEST(RewardedAds, BeginTheNextCardWithNothingChosen)
{
    PhoneWithAds phone;
    phone.ads->Offer(phone.Prize());
    for (int i = 0; i < 3; i++) phone.world->Type(Engine::Key::Enter);
    EXPECT_TRUE(phone.UntilShown());
}

TEST(RewardedAds, WaitForThePlayerToReturn)
{
    PhoneWithAds phone;
    phone.Watch();
    ASSERT_TRUE(phone.UntilShown());
    phone.world->Run(6);
    phone.service->Press(Button::Close);
    phone.world->Focus(false);
    phone.world->Run(10);
    EXPECT_EQ(phone.grants, 1) << "saved at once";
    EXPECT_EQ(phone.after, "");
    phone.world->Focus(true);
    phone.world->Run(0.5);
    EXPECT_EQ(phone.after, "completed");
}

TEST(RewardedAds, AskTheAgeFirst)
{
    PhoneWithAds phone(Ads::Filled, Consent::NotNeeded, Age::Unknown);
    phone.Watch();    // before he was asked
    EXPECT_FALSE(phone.ads->Busy());
    phone.service->stored = {{"IABUSPrivacy_String", "1YNN"}};
    phone.ads->PrepareAtStartup();
    phone.world->Type(Engine::Key::Escape);    // is no answer
    phone.world->Type(Engine::Key::Enter);     // and none is chosen beforehand
    ASSERT_TRUE(phone.ads->Busy());
    for (const auto* label : phone.world->All<Engine::Ui::Label>())
        if (label->text() == "Prefer not to say") phone.world->Tap(label->box);
    EXPECT_TRUE(phone.Free());
    phone.world->Run(2);
    phone.Watch();
    ASSERT_TRUE(phone.UntilShown());
    const auto& told = phone.service->told;
    EXPECT_TRUE(told.underAge == true && told.mixedAudience == true);
    EXPECT_EQ(told.dataOptions, std::vector<std::string>{"LDU"});
    EXPECT_FALSE(told.doNotSell) << "this network is left alone";
}

TEST(RewardedAds, AskNothingOfTheServiceWithoutConsent)
{
    struct { const char* name; Consent consent; std::optional<Button> answer; int requests; std::optional<bool> doNotSell; } cases[] = {
        {"agreed", Consent::Needed, Button::Agree, 1, false}, {"refused", Consent::Needed, Button::Refuse, 1, true},
        {"closed", Consent::Needed, Button::Close, 0, {}}, {"can't be asked", Consent::Fails, {}, 0, {}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        PhoneWithAds phone(Ads::Filled, c.consent);
        phone.ads->PrepareAtStartup();
        if (c.answer) {
            while (!phone.service->Shown()) {
                EXPECT_TRUE(phone.Free()) << "while it loads";
                phone.world->Next();
            }
            phone.world->Run(2);
            EXPECT_EQ(phone.world->clock.scale, 0);
            phone.service->Press(*c.answer);
        }
        phone.world->Run(2);
        EXPECT_TRUE(phone.Free());
        phone.Watch();
        phone.world->Run(1.5);
        if (phone.service->Shown() && phone.service->Shown()->form) phone.service->Press(Button::Close);
        phone.world->Run(1);
        EXPECT_EQ(phone.service->requests, c.requests);
        EXPECT_EQ(phone.service->told.doNotSell, c.doNotSell);
        EXPECT_EQ(phone.after, c.requests ? "" : "went on without");
    }
}

TEST(RewardedAds, AFormThatComesLateStopsTheGameAllTheSame)
{
    PhoneWithAds phone(Ads::Filled, Consent::Needed);
    phone.Watch();
    phone.world->Run(0.5);
    phone.world->Type(Engine::Key::Escape);
    EXPECT_TRUE(phone.Free());
    ASSERT_TRUE(phone.UntilShown());
    phone.world->Next(2);
    EXPECT_EQ(phone.world->clock.scale, 0);
    phone.service->Press(Button::Agree);
    phone.world->Next(3);
    EXPECT_TRUE(phone.Free());
}

TEST(RewardedAds, AFormStopsTheGameAfterAFalseAlarm)
{
    for (const double looksAway : {0.5, 2.}) {
        SCOPED_TRACE(looksAway);
        PhoneWithAds phone(Ads::Filled, Consent::Needed);
        phone.service->opensAfter = 6;
        phone.ads->PrepareAtStartup();
        phone.world->Run(1);
        phone.service->PullDownNotifications(looksAway);
        phone.world->Run(4);
        EXPECT_TRUE(phone.Free());
        ASSERT_TRUE(phone.UntilShown());
        phone.world->Run(3);
        EXPECT_EQ(phone.world->clock.scale, 0);
        phone.service->Press(Button::Agree);
        phone.world->Run(2);
        EXPECT_TRUE(phone.Free());
        phone.service->opensAfter = 0;
        phone.Watch();
        ASSERT_TRUE(phone.UntilShown());
        EXPECT_FALSE(phone.service->Shown()->form);
    }
}

TEST(RewardedAds, LetHimChangeHisMind)
{
    PhoneWithAds phone(Ads::Filled, Consent::Needed);
    phone.ads->PrepareAtStartup();
    ASSERT_TRUE(phone.UntilShown());
    EXPECT_FALSE(phone.ads->PrivacyOptionsRequired()) << "he hasn't answered yet";
    phone.service->Press(Button::Agree);
    phone.world->Run(1);
    ASSERT_TRUE(phone.ads->PrivacyOptionsRequired());
    phone.ads->ShowPrivacyOptions();
    phone.Watch();    // before the form is there
    ASSERT_TRUE(phone.UntilShown());
    ASSERT_TRUE(phone.service->Shown()->form);
    phone.service->Press(Button::Refuse);
    ASSERT_TRUE(phone.UntilShown());
    EXPECT_FALSE(phone.service->Shown()->form);
    EXPECT_TRUE(phone.service->told.doNotSell == true) << "from the next ad on";
}

TEST(AdServicePreparation, GivesUpOnASilentService)
{
    PhoneWithAds phone(Ads::Filled, Consent::Silent);
    phone.ads->PrepareAtStartup();
    phone.world->Run(5);
    phone.Watch();    // joins it
    phone.world->Run(9.9);
    EXPECT_TRUE(phone.ads->Busy());
    phone.world->Run(0.3);
    EXPECT_EQ(phone.ads->Preparation().Error(), "Privacy check timed out.");
    EXPECT_EQ(phone.after, "went on without");
    phone.world->Run(2);    // now it answers
    EXPECT_FALSE(phone.ads->Preparation().HasConsent());
    Engine::Platform::Device::Of(*phone.world).consent = Consent::NotNeeded;
    phone.Watch();
    EXPECT_TRUE(phone.UntilShown()) << "it was asked anew";
}

TEST(RewardedAds, AskDevelopersOnlyTheirAge)
{
    PhoneWithAds phone(Ads::Filled, Consent::Needed, Age::Unknown);
    auto& device = Engine::Platform::Device::Of(*phone.world);
    device.android = false, device.development = true;
    phone.ads->PrepareAtStartup();
    EXPECT_TRUE(phone.Free());
    phone.Watch();
    for (const auto* label : phone.world->All<Engine::Ui::Label>())
        if (label->text() == "18 or older") {
            phone.world->Tap(label->box);
            break;    // the others are gone with the question
        }
    ASSERT_TRUE(phone.UntilShown());
    EXPECT_FALSE(phone.service->Shown()->form);
    phone.world->Run(6);
    phone.service->Press(Button::Close);
    phone.world->Run(1);
    EXPECT_EQ(phone.after, "completed");
    phone.world->Quit();
    EXPECT_FALSE(std::filesystem::exists(phone.folder / "AdDiagnostics"));
}

TEST(RewardedAds, MayBeRunningWhenTheGameEnds)
{
    for (const double after : {0., 0.2, 0.5, 1., 2., 4.}) {
        PhoneWithAds phone(Ads::Filled, Consent::Needed, after > 0 ? Age::Adult : Age::Unknown);
        phone.ads->PrepareAtStartup();
        phone.Watch();
        phone.world->Run(after);
        if (phone.service->Shown()) phone.service->Press(Button::Agree);
        phone.world->Run(after);
    }
}
