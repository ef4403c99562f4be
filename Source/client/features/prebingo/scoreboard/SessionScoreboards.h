#pragma once
// Scoreboards are kept for as long as the session with the server from which they came. This has those of the one that
// there is now.
//
//     if (const Ref<ScoreboardsClient> boards = _scoreboards->Client()) …
#include "client/session/MetaSessionProvider.h"
#include "client/session/Scoreboards.h"

namespace Brackwen::Client {

class SessionScoreboards final : public Object {
public:
    static void Describe(DescriptionOf<SessionScoreboards>& type);
    const Ref<ScoreboardsClient>& Client(); // empty without a session

private:
    Ref<IMetaServerSession> _session;
    Ref<ScoreboardsClient> _client;

    Ref<MetaSessionProvider> _sessions;
    Ref<IClock> _clock;
    Ref<IProtoResolver> _protoResolver;
};

} // namespace Brackwen::Client
