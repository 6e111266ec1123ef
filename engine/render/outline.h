#pragma once

#include "engine/render/model_file.h"

namespace Engine::Render {

/// All that stands in a model's file but its corners, which are never in memory meanwhile. Works on any thread; throws
/// BadData.
ModelFile ReadOutline(const std::string& model);

}
