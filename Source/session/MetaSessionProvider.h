#pragma once
// Holds the current session. Call Session() whenever you need the server instead of keeping its result: it is null
// until the player has signed in, and changes with each restart.
//
//     PublishGlobal(presentation, MetaSessionInstantiated{session});
//     if (const Ref<IMetaServerSession> session = sessions->Session()) …
#include "core/events/Subscriber.h"
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

// Published when a session has started, online or offline. The player isn't loaded yet.
struct MetaSessionCreated {
    Ref<IMetaServerSession> Session;
    static void Describe(DescriptionOf<MetaSessionCreated>& type);
};
// Published only offline, and before MetaSessionCreated, so that the login can already use the session.
struct MetaSessionInstantiated {
    Ref<IMetaServerSession> Session;
    static void Describe(DescriptionOf<MetaSessionInstantiated>& type);
};
struct MetaSessionLost {
    Ref<IMetaServerSession> Session;
    static void Describe(DescriptionOf<MetaSessionLost>& type);
};

class MetaSessionProvider final : public Object {
public:
    // Tracks the current session through events on `presentation`.
    MetaSessionProvider(const EventChannel& presentation, bool isPlayingOnline);

    const Ref<IMetaServerSession>& Session() const noexcept { return _session; } // null if there is no session

private:
    Subscriber _subscriber;
    Ref<IMetaServerSession> _session;
};

} // namespace Brackwen::Client
