#include "client/features/prebingo/scoreboard/SessionScoreboards.h"

#include "core/injection/Container.h"

namespace Brackwen::Client {

void SessionScoreboards::Describe(DescriptionOf<SessionScoreboards>& type) {
    type.Base<Object>();
    type.Constructor<>();
    type.Field("_sessions", &SessionScoreboards::_sessions).Mark(Injected{});
    type.Field("_clock", &SessionScoreboards::_clock).Mark(Injected{});
    type.Field("_protoResolver", &SessionScoreboards::_protoResolver).Mark(Injected{});
}

const Ref<ScoreboardsClient>& SessionScoreboards::Client() {
    if (_session != _sessions->Session()) {
        _session = _sessions->Session();
        _client = _session ? New<ScoreboardsClient>(*_clock, *_protoResolver, _session) : nullptr;
    }
    return _client;
}

} // namespace Brackwen::Client
