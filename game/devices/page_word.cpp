#include "engine/core/world.h"
#include "game/base/tour_word.h"
#include "game/devices/digital_life.h"

namespace KelboGame::Devices {

namespace {

const TourWord page("page",
                    "APP, on the phone in his hand; also where no button leads, such as Lock, Quick, Notifications", 1,
                    [](Engine::World& world, const TourWord::Words& words) {
                        auto* life = world.First<DigitalLife>();
                        if (!life || !life->PhoneOpen()) throw std::runtime_error("he holds no phone");
                        life->State().DeviceState::OpenApp(words[0], true);    // the shade doesn't come in its place
                        return TourWord::Test();
                    });

}

}
