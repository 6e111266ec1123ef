#include "game/devices/device_state.h"

#include "engine/data/dates.h"
#include "engine/net/network.h"
#include "tests/damage.h"
#include "tests/temp_folder.h"
#include "tests/test_server.h"
#include "tests/test_world.h"

using namespace KelboGame;
using namespace KelboGame::Devices;
using Engine::Net::Network::Reachability;

namespace {

struct Truck final : Town::VehicleDelivery {
    std::string brought;
    Answer TrySpawnCodeVehicle(const std::string& number) override { return {true, "Here is " + (brought = number)}; }
    Answer TrySpawnCodeVehicleById(const std::string& id) override { return {true, "Here is " + (brought = id)}; }
};

struct Phone final : DeviceState {
    using DeviceState::DeviceState;
    int rings = 0;
    bool writes = false;
    std::string gone;    // a page that shows nothing any more
    Return Bookmark() override
    {
        return [this, app = CurrentApp()] { return app != gone; };
    }
    void Ring() override { rings++; }
    bool Writes() const override { return writes; }
};

std::int64_t now = 0;    // of the device's clock

class PhoneTest : public testing::Test {
protected:
    PhoneTest()
    {
        Engine::Net::Network::pretended = Reachability::Local;
        now = Engine::Dates::Unix + 20'000 * Engine::Dates::Day;
        Engine::Dates::machine = [] { return now; };
        phone.delivery = &truck;
        phone.wallet = &wallet;
    }
    ~PhoneTest() override
    {
        Engine::Net::Network::pretended.reset();
        Engine::Dates::machine = nullptr;
    }

    void Run(double seconds)
    {
        world.Run(seconds, [this](double) { phone.Frame(); });
    }
    /// What the phone says to a code, once the server has answered.
    std::string Redeem(const std::string& code)
    {
        phone.Dial(code);
        while (phone.CheckingCode()) phone.Frame();
        return phone.Toast();
    }

    const TempFolder folder;
    TestWorld world;
    std::string answer, asked;    // of the server, which may still be busy with them at the end
    TestServer server{[this](const std::string& request) {
        asked = request.substr(0, request.find("\r\n"));
        return answer;
    }};
    Engine::Preferences store{folder / ""};
    DeviceLibrary library{folder / "devices"};
    VehicleCodeServer codes{store, server.address + "//"};
    Town::CityWallet wallet{store, "Wallet", 1000};
    Truck truck;
    Phone phone{world.clock, library, codes};
};

}

TEST_F(PhoneTest, GoesBackTheWayItCame)
{
    for (const char* app : {"Bank", "Notes", "VideoSite", "Player", "Gallery", "Clock", "Weather", "Bank", "Settings"})
        phone.OpenApp(app, true);
    EXPECT_EQ(phone.RecentApps(), (std::vector<std::string>{"Settings", "Bank", "Weather", "Clock", "Gallery", "VIzev"}));
    phone.Back();
    phone.Back();
    EXPECT_EQ(phone.CurrentApp(), "Weather");
    phone.OpenApp("Firecrackers", true);
    EXPECT_EQ(phone.CurrentApp(), "Home");
    phone.Back();
    EXPECT_EQ(phone.CurrentApp(), "Home");
    phone.OpenApp("Notes", false);
    phone.Back();
    EXPECT_EQ(phone.CurrentApp(), "Home") << "nothing was remembered";
    for (const char* app : {"Clock", "Notes", "Notes"}) phone.OpenApp(app, true);
    phone.Back();
    EXPECT_EQ(phone.CurrentApp(), "Clock") << "Notes were open already";
    phone.ClearRecent();
    EXPECT_TRUE(phone.RecentApps().empty());
    for (const char* app : {"Gallery", "Code", "Gallery"}) phone.OpenApp(app, true);
    phone.gone = "Code";
    phone.Back();
    EXPECT_EQ(phone.CurrentApp(), "Home") << "no page lies behind itself";
}

TEST_F(PhoneTest, ShowsOneToast)
{
    phone.Notify("one");
    Run(3);
    phone.Notify("two");
    Run(3.9);
    EXPECT_EQ(phone.Toast(), "two");
    Run(0.2);
    EXPECT_EQ(phone.Toast(), "");
}

TEST_F(PhoneTest, UploadsInFourSeconds)
{
    const auto clip = std::make_shared<DeviceClip>(DeviceClip{.id = Engine::Id::New(), .duration = 10});
    EXPECT_FALSE(phone.Upload(clip, "Ride"));
    EXPECT_EQ(phone.Toast(), "Select a video and enter a title.");
    ASSERT_TRUE(library.Add(clip));
    phone.OpenApp("Upload", true);
    ASSERT_TRUE(phone.Upload(clip, "Ride"));
    Run(2);
    EXPECT_NEAR(phone.UploadProgress(), 0.5f, 0.01f);
    phone.DeleteClip(clip);
    EXPECT_EQ(phone.Toast(), "Cancel the upload before deleting this clip.");
    library.data.wifi = false;
    Run(0.1);
    EXPECT_EQ(phone.Toast(), "Upload stopped. No connection.");

    library.data.wifi = true;
    ASSERT_TRUE(phone.Upload(clip, "Ride"));
    Run(4.1);
    EXPECT_TRUE(clip->published && phone.UploadJustCompleted());
    EXPECT_FALSE(phone.Upload(clip, "Ride")) << "the banner still shows";
    Run(1.6);
    EXPECT_EQ(phone.CurrentApp(), "VIzev");
    phone.DeleteClip(clip);
    EXPECT_EQ(phone.CurrentApp(), "Gallery");
}

TEST_F(PhoneTest, LogsItsCalls)
{
    for (const auto& [name, lasts, result, seconds] : {std::tuple{"hung up as it connected", 2.5, "Cancelled", 0},
                                                       {"a short one", 3.2, "Outgoing", 1},
                                                       {"one that is forgotten", 200., "Outgoing", 120}}) {
        phone.Dial("5550102");
        phone.rings = 0;
        Run(lasts);
        phone.EndCall();
        EXPECT_EQ(library.data.calls[0].name, "Mirvan");
        EXPECT_EQ(library.data.calls[0].result, result) << name;
        EXPECT_EQ(library.data.calls[0].seconds, seconds) << name;
        EXPECT_EQ(phone.rings, 3) << name;
        EXPECT_EQ(phone.CurrentApp(), "Contacts");
    }
    for (int i = 0; i < 40; i++) phone.Call("Home");
    phone.ClosePhone();
    EXPECT_EQ(library.data.calls.size(), 30u);
    library.data.airplane = true;
    phone.Dial("12345678x");
    EXPECT_EQ(phone.Toast(), "Turn off flight mode to call.");
}

TEST_F(PhoneTest, KeepsNumbers)
{
    phone.SaveContact(" Neka ", "12345678");
    EXPECT_EQ(library.data.contacts.back(), (DeviceContact{"Neka", "12345678"}));
    EXPECT_EQ(phone.CurrentApp(), "Contacts");
    phone.Dial("12345678");
    EXPECT_EQ(phone.CallName(), "Neka") << "a friend is no code";
    answer = TestServer::Http("?");
    EXPECT_EQ(Redeem(" 12345678"), "Vehicle codes are unavailable right now. Try again later.");
    phone.SaveContact(" ", "1");
    EXPECT_EQ(phone.Toast(), "Enter a name and number.");
    for (int i = 0; i < 50; i++) phone.SaveContact("Neka", "1");
    EXPECT_EQ(phone.Toast(), "Contact limit reached.");
    EXPECT_EQ(library.data.contacts.size(), 40u);
}

TEST(VehicleCodes, AreFoundInWhatWasCopied)
{
    for (const char* copied : {"12345678", "1234-5678\n", " 1234\t5678\r\n", "1234\u00a05678"})
        EXPECT_EQ(VehicleCodeServer::CodeIn(copied), "12345678") << copied;
    for (const char* copied : {"", "1234567", "123456789", "1234567a", "1234\u20135678", "\xff"})
        EXPECT_EQ(VehicleCodeServer::CodeIn(copied), "") << copied;
}

TEST_F(PhoneTest, RedeemsCodes)
{
    const std::string expired = "Code expired. Get the latest code from Codewren.";
    const auto says = [&](const std::string& json) { answer = TestServer::Http(json); };
    const std::string hour = std::to_string((now - Engine::Dates::Unix) / 10'000 + 3'600'000);

    says(R"({"ok":true,"id":"jeep","name":"Jeep","validUntil":)" + hour + "}");
    EXPECT_EQ(Redeem(" 12345678 "), "Here is jeep");
    EXPECT_EQ(asked, "GET /v1/redeem?code=12345678 HTTP/1.1");
    for (const bool writes : {false, true}) {
        phone.OpenApp("Notes", true);
        phone.writes = writes;
        Redeem("12345678");
        EXPECT_EQ(phone.CurrentApp(), writes ? "Notes" : "Home") << "a vehicle that comes takes no pen from him";
    }
    Engine::Net::Network::pretended = Reachability::None;
    truck.brought = "";
    EXPECT_EQ(Redeem("12345678"), "Here is jeep") << "the code is kept";
    EXPECT_EQ(Redeem("87654321"), "Connect to the internet to use vehicle codes.");
    library.data.airplane = true;
    EXPECT_EQ(Redeem("87654321"), "Turn off flight mode to use vehicle codes.");
    EXPECT_EQ(Redeem("71537153"), "Here is 71537153") << "this one needs no server";

    library.data.airplane = false;
    Engine::Net::Network::pretended = Reachability::Carrier;
    says(R"({"error":"invalid"})");
    EXPECT_EQ(Redeem("12345678"), expired);
    EXPECT_EQ(Redeem("87654321"), "Wrong or expired code. Get the latest code from Codewren.");
    Engine::Net::Network::pretended = Reachability::None;
    EXPECT_EQ(Redeem("12345678"), expired);

    Engine::Net::Network::pretended = Reachability::Local;
    for (const auto& [bytes, toast] : {std::pair{TestServer::Http("", "429 Slow Down"), "Too many wrong codes. Try again in a few minutes."},
                                       {"no HTTP", "Couldn't reach the code server. Check your internet and try again."},
                                       {TestServer::Http("<html>"), "Vehicle codes are unavailable right now. Try again later."},
                                       {TestServer::Http(R"({"error":"update_required"})"), "Update Kelbo Ji to get this vehicle."},
                                       {TestServer::Http(R"({"error":"expired"})"), expired.c_str()}}) {
        answer = bytes;
        EXPECT_EQ(Redeem("87654321"), toast);
    }
    answer = "no HTTP";
    EXPECT_EQ(Redeem("12345678"), expired) << "the server is away, but this is known";

    answer = "";
    phone.Dial("87654321");
    phone.Dial("11111111");
    EXPECT_EQ(phone.Toast(), "Checking code...");
    phone.DropCodeCheck();
    EXPECT_FALSE(phone.CheckingCode());
}

TEST_F(PhoneTest, ADevelopersGameMayAskAServerOfHisOwn)
{
    store.Set(VehicleCodeServer::EditorEndpointKey, server.address);
    EXPECT_EQ(VehicleCodeServer::Endpoint(store, true), server.address);
    EXPECT_EQ(VehicleCodeServer::Endpoint(store, false), VehicleCodeServer::ProductionEndpoint);
}

TEST_F(PhoneTest, TrustsTheServersClock)
{
    const std::int64_t ours = (now - Engine::Dates::Unix) / 10'000, theirs = ours + 7'200'000;
    const auto accept = [&](const std::string& id, std::int64_t until, std::int64_t serverTime) {
        answer = TestServer::Http(R"({"ok":true,"id":")" + id + R"(","validUntil":)" + std::to_string(until) +
                                  R"(,"serverTime":)" + std::to_string(serverTime) + "}");
    };
    accept("jeep", theirs + 1000, theirs);
    Redeem("12345678");
    EXPECT_TRUE(codes.TryCached("12345678"));
    now += 2 * Engine::Dates::Second;
    EXPECT_TRUE(codes.WasExpired("12345678"));
    accept("van", theirs + 60'000, 0);
    Redeem("22222222");
    EXPECT_TRUE(codes.TryCached("22222222"));
    EXPECT_TRUE(codes.WasExpired("12345678")) << "an answer without a time changes no clock";

    for (int i = 0; i < 23; i++) Redeem(std::to_string(30000000 + i));
    const VehicleCodeServer later(store, server.address);
    EXPECT_FALSE(later.TryCached("12345678") || later.WasExpired("12345678")) << "24 are kept";
    EXPECT_TRUE(later.TryCached("22222222"));
    accept("van", INT64_MAX, INT64_MAX);
    Redeem("22222222");
    EXPECT_TRUE(codes.TryCached("22222222"));
}

TEST_F(PhoneTest, SurvivesWhateverTheServerSends)
{
    const std::string good = TestServer::Http(R"({"ok":true,"id":"jeep","name":"Jeep","type":"car",)"
                                              R"("validUntil":1900000000000,"serverTime":1800000000000,"error":""})");
    Engine::Random random(9);
    for (int i = 0; i < 200; i++) {
        answer = Damaged(good, random);
        if (answer.empty()) continue;    // it would wait for more
        EXPECT_FALSE(Redeem("12345678").empty());
        VehicleCodeServer(store, "");
    }
}

TEST_F(PhoneTest, SendsCoinsToContacts)
{
    const auto told = [&](const char* contact, int coins) { return phone.TransferCoins(contact, coins), phone.Toast(); };
    EXPECT_EQ(told("Stranger", 5), "Choose a saved contact.");
    EXPECT_EQ(told("Home", 400), "Sent 400 game coins to Home.");
    EXPECT_EQ(told("Home", 700), "Not enough coins.");
    library.data.wifi = false;
    EXPECT_EQ(told("Home", 5), "Connect to Wi-Fi to transfer game coins.");
    library.data.wifi = true;
    phone.wallet = nullptr;
    EXPECT_EQ(told("Home", 5), "Bank is starting. Try again.");
    EXPECT_EQ(wallet.data.coins, 600);
}
