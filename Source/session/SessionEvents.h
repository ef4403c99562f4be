#pragma once
// What a server's answer can ask of the client, beside what it was asked for.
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

// The server no longer has the content that the player uses.
struct DCCServerRequestUpdateEvent {
    static void Describe(DescriptionOf<DCCServerRequestUpdateEvent>& type);
};

} // namespace Brackwen::Client
