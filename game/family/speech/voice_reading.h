#pragma once

#include <string>

namespace KelboGame::Family {

/// Has a worker read the lines of a speaker. True as soon as FamilyVoiceBank::Made has little left to do.
bool PrepareVoices(const std::string& speakerId);

}
