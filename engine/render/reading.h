#pragma once

#include "engine/core/object.h"

namespace Engine::Render {

/// Sets workers to the models of everything below, in templates too. True when they have read them all.
bool AreRead(const Object& top);

}
