#pragma once
// Holds the current session. Call Session() each time that you need the server: there is no session before the player
// has signed in, and a new one after each restart.
//
//     PublishGlobal(presentation, MetaSessionInstantiated{session});
//     if (const Ref<IMetaServerSession> session = sessions->Session()) …
#include "core/events/Subscriber.h"
#include "session/IMetaServerSession.h"

namespace Brackwen::Client {

// Published when a session has begun, online or offline. Its player isn't loaded yet.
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
    // Learns of sessions from events on the client's dispatcher.
    MetaSessionProvider(const EventChannel& presentation, bool isPlayingOnline);

    const Ref<IMetaServerSession>& Session() const noexcept { return _session; } // null if there is none

private:
    Subscriber _subscriber;
    Ref<IMetaServerSession> _session;
};

} // namespace Brackwen::Client
