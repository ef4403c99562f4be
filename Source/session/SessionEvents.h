#pragma once
// Events about the server's responses: requests that they contain for the client, and delays.
#include "content/Names.h"
#include "runtime/types/Array.h"

#include <string>

namespace Brackwen::Client {

// Published when the server asks the client to start a new session. The player may finish the current round first.
struct SessionResetRequestEvent {
    static void Describe(DescriptionOf<SessionResetRequestEvent>& type);
};

// Published with the names of the events in a server response, such as "targeted_offers" for new offers.
struct SessionEvents {
    Array<std::string> Events;
    static void Describe(DescriptionOf<SessionEvents>& type);
};

// Published when the player has waited too long for a response (IsDelayed), and again once the wait is over.
struct AnswerDelayedEvent {
    bool IsDelayed = false;
};

// Published when the server no longer has the content that the player uses.
struct DCCServerRequestUpdateEvent {
    static void Describe(DescriptionOf<DCCServerRequestUpdateEvent>& type);
};

} // namespace Brackwen::Client
