#pragma once
// An online player's session with the game's server. CreateOnlineSession() signs the player in and creates it.
//
//     auto session = New<RESTfulMetaServerSession>(services, reply);         // the reply to /game/create_session
//     PublishGlobal(presentation, MetaSessionCreated{session});
//
// The server's responses may also contain requests to the client: see SessionEvents.h.
#include "core/config/QzConfig.h"
#include "core/events/EventChannel.h"
#include "core/events/Subscriber.h"
#include "core/logging/ChannelLogger.h"
#include "engine/device/Device.h"
#include "game/MetaSimulation.h"
#include "runtime/collections/HashSet.h"
#include "session/BotPlayers.h"
#include "session/IMetaServerSession.h"
#include "session/SimTraffic.h"
#include "session/online/RESTfulConnection.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

// Published before the client requests a new session, because the server then rejects the requests of any earlier one.
// An earlier session exists if, for example, a later step of the login has failed.
struct NextSessionEvent {};

class RESTfulMetaServerSession final : public Object, public IMetaServerSession {
public:
    static constexpr std::string_view LogChannel = "RESTfulMetaServerSession";

    struct Services {
        IClock& Clock; // must outlive the session
        Ref<RESTfulConnection> Connection;
        Ref<Config::QzConfig> Config; // "upload_debug_state": whether to send the state if the server refuses commands
        AuthenticationData AuthData;
        Ref<IProtoResolver> Content;     // resolves the client's content
        Ref<LazyPersistencyStore> Store; // the store of the client's documents
        Ref<DirectEventDispatcher> Presentation;
        Engine::Device Device;
        std::string ClientExceptionSalt;
        Ref<ISimulationProvider<MetaSimulation>> Player; // the player described in reports; may be null
    };
    // Throws KeyNotFoundException if the reply lacks the session's id or the player's state.
    RESTfulMetaServerSession(Services services, const JsonObject& reply);

    const MetaSessionConfiguration& Configuration() const override { return _configuration; }
    const AuthenticationData& AuthData() const override { return _services.AuthData; }
    DateTime GetSessionStartTime() const override { return _sessionStartTime; }

    Task<> UploadSimCommandsAsync(SimCommandBatch commandBatch) override;
    Task<ServerFirstResponse> UploadServerFirstSimCommandAsync(SimCommandBatch commandBatch,
                                                               FetchRequests fetchRequests) override;
    Task<FetchedValues> Fetch(FetchRequests fetchRequests, FetchOption option) override;
    void SetAccessToken(std::string token) override { _services.Connection->Fields["access_token"] = std::move(token); }

    bool ShouldSendException(const std::string& stackTrace) const override;
    void SendClientException(std::string message, std::string stackTrace, bool wasShown,
                             std::function<void(bool)> onComplete) override;
    void SendDebugInfo(Dictionary<std::string, std::string> body) override;
    Task<ScoreboardResponse> RequestScoreboard(ScoreboardRequest request) override;
    Task<GroupScoreboardResponse> RequestGroupScoreboard(ScoreboardRequest request) override;
    Task<std::vector<Ref<SocialPlayerProfile>>> RequestSocialPlayers(std::vector<int64_t> ids) override;
    Task<std::vector<ClubDescriptor>> SearchGuilds(GuildSearchType searchType, std::string value) override;
    Task<int32_t> SendChatMessage(Dictionary<std::string, std::string> fullMsgData) override;
    Task<std::optional<std::string>> GetUserZidorPassData(std::string eventId, std::string tzOffset) override;
    Task<bool> RequestCheatResetMileStone(std::string eventId, int64_t playerId) override;
    Task<std::optional<RollingOfferUserAttribute>> GetRollingOfferUserAttribute(std::string eventId) override;

private:
    enum class Source { SideService, GamesServer };
    // Sends a read-only request, and retries it if there is no answer. If a side service is down, gives up immediately.
    // Requests to the game's server are retried even then, because the player can't continue without it.
    Task<RESTfulResponse> RequestWithRetry(std::string endpoint, RESTfulConnection::FormFields fields,
                                           Source source = Source::SideService,
                                           RequestType type = RequestType::Concurrent);
    Task<JsonArray> RequestDocuments(std::string endpoint, RESTfulConnection::FormFields fields);
    std::string StandardFields() const;
    Task<RESTfulResponse> Upload(std::string endpoint, SimCommandBatch batch, JsonObject fetch);
    void CheckAndHandleError(const RESTfulResponse& response);

    const Services _services;
    const SimTraffic _traffic;
    const DateTime _sessionStartTime = Utils::LocalNow();
    MetaSessionConfiguration _configuration;
    HashSet<std::string> _sentExceptionTraces;
    BotPlayers _bots;
    bool _isOver = false; // the client has started the next session
    // When the device last woke up. The time before that doesn't count towards the timeout of RequestWithRetry().
    TimeSpan _awakeSince = TimeSpan::MinValue;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
