#pragma once
// Events that are published when the server's answer contains a request to the client, or is late.
#include "content/Names.h"
#include "runtime/types/Array.h"

#include <string>

namespace Brackwen::Client {

// The server wants the client to begin a new session. The player may finish a round first.
struct SessionResetRequestEvent {
    static void Describe(DescriptionOf<SessionResetRequestEvent>& type);
};

// The names of events that came with the server's answer, such as "targeted_offers" if there are new offers.
struct SessionEvents {
    Array<std::string> Events;
    static void Describe(DescriptionOf<SessionEvents>& type);
};

// Published when the player has been waiting too long for an answer (IsDelayed), and again when this is over.
struct AnswerDelayedEvent {
    bool IsDelayed = false;
};

// The server no longer has the content that the player uses.
struct DCCServerRequestUpdateEvent {
    static void Describe(DescriptionOf<DCCServerRequestUpdateEvent>& type);
};

} // namespace Brackwen::Client
