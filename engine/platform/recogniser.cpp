#include "engine/platform/recogniser.h"

namespace Engine::Platform {

/// Desktops have none that knows Hindi.
std::unique_ptr<Recogniser> Recogniser::Create(Kind kind, const std::string&, Events events)
{
    return pretended ? pretended(kind, std::move(events)) : nullptr;
}

bool Recogniser::Allowed() { return pretendedLeave; }

void Recogniser::AskLeave(std::function<void(bool given)> answer) { pretendedQuestion = std::move(answer); }

}
