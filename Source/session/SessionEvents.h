#pragma once
// What a server's answer can ask of the client, beside what it was asked for, and what becomes of one that doesn't
// come.
#include "content/Names.h"
#include "runtime/types/Array.h"

#include <string>

namespace Brackwen::Client {

// The player has to start again, once he has left his round.
struct SessionResetRequestEvent {
    static void Describe(DescriptionOf<SessionResetRequestEvent>& type);
};

struct SessionEvents { // "targeted_offers": there are new ones
    Array<std::string> Events;
    static void Describe(DescriptionOf<SessionEvents>& type);
};

// The player waits for an answer, and can't have it since the line is broken; or it no longer is.
struct AnswerDelayedEvent {
    bool IsDelayed = false;
};

// The server no longer has the content that the player uses.
struct DCCServerRequestUpdateEvent {
    static void Describe(DescriptionOf<DCCServerRequestUpdateEvent>& type);
};

} // namespace Brackwen::Client
