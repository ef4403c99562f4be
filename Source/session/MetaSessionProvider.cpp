#include "session/MetaSessionProvider.h"

#include "runtime/types/Describe.h"

namespace Brackwen::Client {

QZ_RECORD(MetaSessionCreated, Session)
QZ_RECORD(MetaSessionInstantiated, Session)
QZ_RECORD(MetaSessionLost, Session)

MetaSessionProvider::MetaSessionProvider(const EventChannel& presentation, bool isPlayingOnline) {
    if (isPlayingOnline)
        _subscriber.SubscribeGlobal(presentation,
                                    [this](const MetaSessionCreated& event) { _session = event.Session; });
    else
        _subscriber.SubscribeGlobal(presentation,
                                    [this](const MetaSessionInstantiated& event) { _session = event.Session; });
    _subscriber.SubscribeGlobal(presentation, [this](const MetaSessionLost&) { _session = nullptr; });
}

} // namespace Brackwen::Client
