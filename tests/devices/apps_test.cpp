#include "game/devices/shell/apps.h"

#include "game/devices/shell/device_page.h"
#include "tests/test_world.h"

using namespace KelboGame;
using namespace KelboGame::Devices;

TEST(Apps, HaveAPageAndASign)
{
    const FoldersAsFound folders;
    Engine::Assets::folder = CONTENT;
    for (const App& app : Apps) {
        EXPECT_TRUE(DevicePage::All().contains(app.id)) << "no DevicePage is called " << app.id;
        for (const bool laptop : {false, true}) {
            const std::string sign = DeviceShell::AppArtwork(app.id, laptop);
            EXPECT_TRUE(DeviceArt::Packaged(sign)) << "content/signs.ttf has no " << sign
                                                   << ": draw it in content/make/signs/apps.py, then run signs/build there";
        }
    }
    for (const App& app : Apps)
        EXPECT_EQ(DeviceState::IsPassing(app.id), app.laptop && !app.phone) << app.id << " and the phone's recent apps";
    for (const auto& [id, page] : DevicePage::All())
        EXPECT_TRUE(App::Of(id) || DeviceState::IsPassing(id)) << id << " has no row in game/devices/shell/apps.h";
}
