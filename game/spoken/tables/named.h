#pragma once

#include <string_view>

namespace KelboGame::Family::Tables {

/// A thing as it is spoken and as a subtitle spells it.
struct Named {
    std::string_view hi, ro;
};

}
