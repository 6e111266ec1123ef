#include "game/spoken/family_brain_cloud.h"

#include "engine/data/preferences.h"
#include "engine/net/network.h"
#include "engine/platform/device.h"
#include "game/spoken/family_speech_filter.h"
#include "tests/temp_folder.h"
#include "tests/test_server.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace KelboGame::Family;

namespace {

/// A service that answers with what a test says, and a member who knows it.
class Service {
public:
    Service()
    {
        FamilySpeechFilter::Reset();
        Net::Network::pretended = Net::Network::Reachability::Local;
        Platform::Device::Of(world).dataFolder = folder / "";
        world.Use<Preferences>(folder / "store");
        member.actorId = "dadi", member.cloudEndpoint = server.address, member.cloudDailyLimit = 2, member.cloudTimeout = 60;
    }
    ~Service() { Net::Network::pretended = {}; }

    /// "-" when nobody is asked, empty when no answer came.
    std::string Ask(const std::string& text)
    {
        std::string heard = "-";
        if (!FamilyBrainCloud::Ask(world, member, text, "", "", 13.5f, {}, [&](const FamilyVariant& a) { heard = a.t; })) return heard;
        for (int i = 0; i < 60'000 && heard == "-"; i++) usleep(1000), world.Step(0.001);
        return heard;
    }

    const TempFolder folder;
    std::string body = R"({"hi":"चाँद बहुत दूर है","ro":"Chaand bahut door hai"})", asked;
    const TestServer server{[this](const std::string& request) { return asked = request, TestServer::Http(body); }};
    TestWorld world;
    FamilyBrainAsset member;
};

}

TEST(BrainCloud, KeepsWhatItWasTold)
{
    Service service;
    EXPECT_EQ(service.Ask("चाँद कितनी दूर है"), "चाँद बहुत दूर है");
    EXPECT_NE(service.asked.find(R"("time":"13:30")"), std::string::npos);
    EXPECT_EQ(service.Ask("  चाँद कितनी दूर है?? "), "चाँद बहुत दूर है");
    EXPECT_EQ(service.server.asked, 1);

    service.body = R"({"hi":"fuck","ro":"x"})";
    EXPECT_EQ(service.Ask("सूरज कितनी दूर है"), "");
    service.body = "<html>";
    EXPECT_EQ(service.Ask("सूरज कितनी दूर है"), "");
    service.body = R"({"hi":"उससे भी दूर","ro":"Usse bhi door"})";
    EXPECT_EQ(service.Ask("सूरज कितनी दूर है"), "उससे भी दूर");
    EXPECT_EQ(service.Ask("तारे कितनी दूर हैं"), "-");    // two answers a day

    service.member.cloudDailyLimit = 9;
    for (const char* sum : {"5+3 kitna hota hai", "5-3 kitna hota hai", "1000 + 1 kitna hota hai", "100 + 1 kitna hota hai"}) {
        service.body = R"({"hi":"गिनकर देखो, )" + std::string(sum).substr(0, 3) + R"(","ro":"Ginkar dekho"})";
        const int before = service.server.asked;
        EXPECT_NE(service.Ask(sum), "");
        EXPECT_EQ(service.server.asked, before + 1) << sum;
    }
    const int before = service.server.asked;
    service.Ask("5 + 3  kitna hota hai?");
    EXPECT_EQ(service.server.asked, before);

    service.member.cloudEndpoint = " ";
    EXPECT_EQ(service.Ask("चाँद कितनी दूर है"), "-");
}
