#pragma once
// The events for what a server's answer asks of the client in addition, and for answers that are late.
#include "content/Names.h"
#include "runtime/types/Array.h"

#include <string>

namespace Brackwen::Client {

// The player has to start again after leaving the round.
struct SessionResetRequestEvent {
    static void Describe(DescriptionOf<SessionResetRequestEvent>& type);
};

struct SessionEvents { // "targeted_offers": there are new ones
    Array<std::string> Events;
    static void Describe(DescriptionOf<SessionEvents>& type);
};

// The player waits for an answer that is late, because the connection seems to be broken; or it works again.
struct AnswerDelayedEvent {
    bool IsDelayed = false;
};

// The server no longer has the content that the player uses.
struct DCCServerRequestUpdateEvent {
    static void Describe(DescriptionOf<DCCServerRequestUpdateEvent>& type);
};

} // namespace Brackwen::Client
