#pragma once
// The session of the player who is signed in, as the rest of the client sees it. MetaSessionProvider.h has the current
// one.
//
//     store->SetPersistencyData(session->Configuration().EncodedGameState, false);
#include "client/session/IMetaSimSession.h"
#include "client/session/Scoreboards.h"

namespace Brackwen::Client {

struct AuthenticationData {
    std::string AccessToken; // empty offline
    int64_t QzID = 0;        // the player
};

struct MetaSessionConfiguration {
    std::string SessionId;
    std::string EncodedGameState; // the player's state when the session began
    std::string ChatUrl, ChatChannel;
    JsonObject EnvConfigJson; // for EnvConfig::FromJson
    bool SendLogErrorsToServer = false;
    bool SendLogWarningsToServer = false;
};

class IMetaServerSession : public IMetaSimSession {
public:
    virtual const MetaSessionConfiguration& Configuration() const = 0;
    virtual const AuthenticationData& AuthData() const = 0;
    virtual DateTime GetSessionStartTime() const = 0; // local

    // Each failure is worth one report a session; its trace tells it from others.
    virtual bool ShouldSendException(const std::string& stackTrace) const = 0;
    virtual void SendClientException(std::string message, std::string stackTrace, bool wasShown,
                                     std::function<void(bool wasSent)> onComplete) = 0;
    virtual void SendDebugInfo(Dictionary<std::string, std::string> body) = 0;

    // Empty if the server has none.
    virtual Task<ScoreboardResponse> RequestScoreboard(ScoreboardRequest request) = 0;
    virtual Task<GroupScoreboardResponse> RequestGroupScoreboard(ScoreboardRequest request) = 0;

    // Gives the message's number in the chat.
    virtual Task<int32_t> SendChatMessage(Dictionary<std::string, std::string> fullMsgData) = 0;
    // The player's progress in a season pass, as the server's text; nothing if it can't be had.
    virtual Task<std::optional<std::string>> GetUserZidorPassData(std::string eventId, std::string tzOffset) = 0;
};

} // namespace Brackwen::Client
