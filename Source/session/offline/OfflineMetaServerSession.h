#pragma once
// The session of an offline player: the game's server runs in this process (OfflineRemoteServer.h), and keeps the
// player's state in files. The player continues from there, even after an update of the game, but starts over if the
// file is damaged.
//
//     auto session = New<OfflineMetaServerSession>(services);
//     co_await session->InitializeServerAsync();
//     co_await session->InitializeRemoteSimAsync();               // from here on it has a Configuration()
//     PublishGlobal(presentation, MetaSessionInstantiated{session});
//
// Answers that only a real server could give are replaced: scoreboards have invented players (OfflinePlayers.h), live
// events follow a simple calendar (OfflineCalendar.h), nobody chats, and there are no clubs.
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
        MonotonicUtcClock& Clock; // the client's simulation uses it, too; it must outlive the session
        std::string DataFolder;
        StreamingAssets Files;           // with the compiled content
        Ref<IProtoResolver> Content;     // the client's
        Ref<LazyPersistencyStore> Store; // the client's, too
        Ref<BrackwenClientDebug> Debug = New<BrackwenClientDebug>();
        Ref<Config::QzConfig> Config;         // "multiplayer.offline_QzID": the player's id
        Ref<Engine::Preferences> Preferences; // "vintrel_session_offline_event_schedule": replaces the calendar
        JsonObject EnvConfig = {{"enable_debug_session", true}};
    };
    explicit OfflineMetaServerSession(Services services);

    Task<> InitializeServerAsync(); // starts the server with the game's content
    // Creates the player if there is none yet, and starts the session. Throws OfflineServerException if that fails. The
    // offset is added to the clock.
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

    // Call these only within _remote.EmulateRemotely().
    void ReplacePlayer(const std::string& state);
    void ForgetUnreadablePlayer();
    void ReturnToFormerPlayer();
    SimResult StartPlayer(TimeSpan timeOffset, const std::string& dynamicHash, const std::string& segmentedInfo);
    JsonValue RunServerFirst(const std::string& batch, const JsonObject& fetch);
    JsonObject FetchDocuments(const JsonObject& requests);
    JsonObject FetchSessionData(const JsonObject& requests, FetchOption option);

    Ref<SocialPlayerProfile> ProfileOf(int64_t id); // the player's own, too
    void Report(bool isServerFirst, const SimCommandBatch& batch, const JsonValue& response) const;
    void SaveOfflineClientState(const std::string& serverState = {}) const; // only testers' servers return a state
    void WriteBeside(std::string_view file, std::string_view text) const;   // beside the player's state

    const Services _services;
    const AuthenticationData _authData;
    const JsonObject _sessionData; // what a server would know of the player: the calendar's events, and the segments
    const DateTime _sessionStartTime = Utils::LocalNow();
    MetaSessionConfiguration _configuration;
    const SimTraffic _traffic;
    OfflinePlayers _others;

    Server::ServerHost _host;
    OfflineServerActions _actions;
    const ServerCalls _server{_host, _actions};
    OfflineRemoteServer _remote; // destroyed first, because its call uses the rest
};

} // namespace Brackwen::Client
