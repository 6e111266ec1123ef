#pragma once

#include <string>

namespace KelboGame::Family {

/// What a passenger from the family says on a drive, as the screens see it.
class FamilyRideConversation {
public:
    virtual ~FamilyRideConversation() = default;
    virtual bool RepliesOpen() const = 0;
    virtual std::string ReplyLabel(int reply) const = 0;
    virtual void Reply(int reply) = 0;
};

}
