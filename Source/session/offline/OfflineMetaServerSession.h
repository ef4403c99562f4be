#pragma once
// The session of an offline player. The game's server runs in this process (OfflineRemoteServer.h), and stores the
// player's state in files. The state survives updates of the game, but if its file is damaged, the player starts over.
//
//     auto session = New<OfflineMetaServerSession>(services);
//     co_await session->InitializeServerAsync();
//     co_await session->InitializeRemoteSimAsync();               // afterwards, Configuration() is valid
//     PublishGlobal(presentation, MetaSessionInstantiated{session});
//
// Features that need a real server are replaced or missing: scoreboards are filled with bots (OfflinePlayers.h), live
// events follow a simple calendar (OfflineCalendar.h), and there are no clubs and no chat.
#include "core/config/QzConfig.h"
#include "engine/device/Preferences.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/assets/StreamingAssets.h"
#include "server/ServerHost.h"
#include "session/BrackwenClientDebug.h"
#include "session/IMetaServerSession.h"
#include "session/SimTraffic.h"
#include "session/offline/OfflinePlayers.h"
#include "session/offline/OfflineRemoteServer.h"
#include "session/offline/ServerCalls.h"
#include "simulation/time/MonotonicUtcClock.h"

namespace Brackwen::Client {

class OfflineMetaServerSession final : public Object, public IMetaServerSession {
public:
    static constexpr std::string_view LogChannel = "OfflineMetaServerSession";

    struct Services {
        MonotonicUtcClock& Clock; // also used by the client's simulation; must outlive the session
        std::string DataFolder;
        StreamingAssets Files;           // the game's files, including the compiled content
        Ref<IProtoResolver> Content;     // resolves the client's content
        Ref<LazyPersistencyStore> Store; // the store of the client's documents
        Ref<BrackwenClientDebug> Debug = New<BrackwenClientDebug>();
        Ref<Config::QzConfig> Config;         // "multiplayer.offline_QzID": the player's id
        Ref<Engine::Preferences> Preferences; // "vintrel_session_offline_event_schedule": replaces the calendar
        JsonObject EnvConfig = {{"enable_debug_session", true}};
    };
    explicit OfflineMetaServerSession(Services services);

    Task<> InitializeServerAsync(); // starts the server with the game's content
    // Starts the session. Creates the player first if there is none yet. Throws OfflineServerException on failure.
    // `timeOffset` is added to the clock's time.
    Task<> InitializeRemoteSimAsync(TimeSpan timeOffset = {}, std::string dynamicHash = {},
                                    std::string segmentedInfo = {});

    // The server needs the same content patch as the client.
    Task<bool> HasPatch(std::string dynamicHash);
    Task<> AddPatch(std::string dynamicHash, DCC::Shared::HashToConfigs configs,
                    Server::ContentVersions::Segments fileHashToSegment);

    bool IsServerWorking() const noexcept { return _remote.IsWorking(); }

    const MetaSessionConfiguration& Configuration() const override { return _configuration; }
    const AuthenticationData& AuthData() const override { return _authData; }
    DateTime GetSessionStartTime() const override { return _sessionStartTime; }

    Task<> UploadSimCommandsAsync(SimCommandBatch commandBatch) override;
    Task<ServerFirstResponse> UploadServerFirstSimCommandAsync(SimCommandBatch commandBatch,
                                                               FetchRequests fetchRequests) override;
    Task<FetchedValues> Fetch(FetchRequests fetchRequests, FetchOption option) override;
    void SetAccessToken(std::string) override {}

    bool ShouldSendException(const std::string&) const override { return false; }
    void SendClientException(std::string, std::string, bool, std::function<void(bool)>) override {}
    void SendDebugInfo(Dictionary<std::string, std::string>) override {}
    Task<ScoreboardResponse> RequestScoreboard(ScoreboardRequest request) override;
    Task<GroupScoreboardResponse> RequestGroupScoreboard(ScoreboardRequest) override;
    Task<std::vector<Ref<SocialPlayerProfile>>> RequestSocialPlayers(std::vector<int64_t> ids) override;
    Task<std::vector<ClubDescriptor>> SearchGuilds(GuildSearchType, std::string) override {
        return CompletedTask(std::vector<ClubDescriptor>());
    }
    Task<int32_t> SendChatMessage(Dictionary<std::string, std::string>) override { return CompletedTask(0); }
    Task<std::optional<std::string>> GetUserZidorPassData(std::string eventId, std::string tzOffset) override;
    Task<bool> RequestCheatResetMileStone(std::string eventId, int64_t) override;
    Task<std::optional<RollingOfferUserAttribute>> GetRollingOfferUserAttribute(std::string) override {
        return CompletedTask(std::optional<RollingOfferUserAttribute>());
    }

private:
    JsonObject ReadSessionData() const;

    // The following functions may only be called within _remote.EmulateRemotely().
    void ReplacePlayer(const std::string& state);
    void SetAsideUnreadableState();
    void RestoreFormerState();
    SimResult StartPlayer(TimeSpan timeOffset, const std::string& dynamicHash, const std::string& segmentedInfo);
    JsonValue RunServerFirst(const std::string& batch, const JsonObject& fetch);
    JsonObject FetchDocuments(const JsonObject& requests);
    JsonObject FetchSessionData(const JsonObject& requests, FetchOption option);

    Ref<SocialPlayerProfile> ProfileOf(int64_t id); // `id` may also be the player's own
    void ReportStateRecords(bool isServerFirst, const SimCommandBatch& batch, const JsonValue& response) const;
    void SaveOfflineClientState(const std::string& serverState = {}) const; // only debug servers return a state
    void WriteToPlayerFolder(std::string_view file, std::string_view text) const;

    const Services _services;
    const AuthenticationData _authData;
    const JsonObject _sessionData; // what a server would know about the player: the event calendar and the segments
    const DateTime _sessionStartTime = Utils::LocalNow();
    MetaSessionConfiguration _configuration;
    const SimTraffic _traffic;
    OfflinePlayers _otherPlayers;

    Server::ServerHost _host;
    OfflineServerActions _actions;
    const ServerCalls _server{_host, _actions};
    OfflineRemoteServer _remote; // destroyed first, because its running call uses the other members
};

} // namespace Brackwen::Client
