#include "session/offline/OfflineMetaServerSession.h"

#include "content/patches/InvalidDCCVersionException.h"
#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "runtime/tasks/Delay.h"
#include "runtime/text/NumberText.h"
#include "runtime/text/Parse.h"
#include "serialization/tree/ITypeValue.h"
#include "session/GameContent.h"
#include "session/SessionExceptions.h"
#include "session/delivery/patches/DCCLogger.h"
#include "session/offline/OfflineCalendar.h"
#include "session/offline/OfflineScores.h"
#include "session/offline/OfflineSeasonPass.h"
#include "session/offline/OfflineTime.h"
#include "session/rounds/RoundResults.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/StateDifference.h"
#include "simulation/time/ScaledTimeProvider.h"

#include <filesystem>

namespace Brackwen::Client {

static const SimResult& RequireSuccess(const SimResult& result) {
    if (!result.Success()) throw OfflineServerException(result.ErrorOrFailure());
    return result;
}

OfflineMetaServerSession::OfflineMetaServerSession(Services services)
    : _services(std::move(services)),
      _authData{"", _services.Config->GetValue<int64_t>("multiplayer.offline_QzID", -1)},
      _sessionData(ReadSessionData()), _traffic(_services.Content, _services.Store),
      _otherPlayers(_services.Content, _services.Clock), _host(_services.Clock), _remote(_services.DataFolder) {
    _configuration.SessionId = "offline_debug";
    _configuration.EnvConfigJson = _services.EnvConfig;
    _actions.Register("update_scoreboard", [this](const std::string&, const JsonValue& update) {
        UpdateOfflineScore(_remote.SharedDocuments(), update, _services.Clock.UtcNow());
        return OfflineServerActions::Outcome();
    });
    _actions.Register("claim_zidor_pass_reward", [this](const std::string&, const JsonValue& claim) {
        OfflineSharedDataProvider& documents = _remote.SharedDocuments();
        documents.CommitSharedValue(std::string(cPassDocument),
                                    WithPassClaim(documents.FetchSharedValue(cPassDocument), claim));
        return OfflineServerActions::Outcome();
    });
    _actions.RegisterDefaults({.Documents = [this]() -> auto& { return _remote.SharedDocuments(); },
                               .Messages = _remote.Messages(),
                               .AfterSave = [this](std::function<void()> work) { _remote.AfterSave(std::move(work)); }},
                              _host);
}

// Returns null if the text isn't valid JSON.
static JsonValue ParseIfPossible(const std::string& text) {
    try {
        return JsonValue::Parse(text);
    } catch (const FormatException&) {
        return {};
    }
}

static bool IsSchedule(const JsonValue& json) {
    const JsonArray* events = json.TryAs<JsonArray>();
    return events && std::ranges::all_of(*events, [](const JsonValue& event) { return event.Is<JsonObject>(); });
}

JsonObject OfflineMetaServerSession::ReadSessionData() const {
    static constexpr std::string_view cSegmentation = "offline_segmentation_data.txt";
    const StreamingAssets& files = _services.Files;
    const JsonValue segments =
        files.Has(cSegmentation) ? ParseIfPossible(files.LoadStreamingAssetText(cSegmentation)) : JsonValue();
    JsonObject data = segments.Is<JsonObject>() ? segments.As<JsonObject>() : JsonObject();
    const JsonValue calendar =
        ParseIfPossible(_services.Preferences->GetText("vintrel_session_offline_event_schedule"));
    if (IsSchedule(calendar["schedule"])) data.Set("schedule", calendar["schedule"]);
    return data;
}

static void LogTime(std::string_view step, const IClock& clock, TimeSpan start) {
    QzLogger::LogNormal(OfflineMetaServerSession::LogChannel, "{0} - {1}ms", step,
                        static_cast<int64_t>((clock.Elapsed() - start).TotalMilliseconds()));
}

Task<> OfflineMetaServerSession::InitializeServerAsync() {
    co_await _remote.EmulateRemotely([this] {
        const TimeSpan start = _services.Clock.Elapsed();
        _host.Start(_services.EnvConfig, _services.Files.LoadStreamingAssetBytes(cContentFile),
                    _services.Files.LoadStreamingAssetText(cContentVersionFile));
        LogTime("SharedInitialization", _services.Clock, start);
        DCCLogger::LogFinish("Offline Server read static data hash: " + _host.Versions().StaticHash());
        return true;
    });
}

Task<bool> OfflineMetaServerSession::HasPatch(std::string dynamicHash) {
    return _remote.EmulateRemotely([this, dynamicHash] {
        const Server::ContentVersions& versions = _host.Versions();
        return versions.Store->Has(versions.StaticHash(), dynamicHash);
    });
}

Task<> OfflineMetaServerSession::AddPatch(std::string dynamicHash, DCC::Shared::HashToConfigs configs,
                                          Server::ContentVersions::Segments fileHashToSegment) {
    co_await _remote.EmulateRemotely([=, this] {
        _host.Versions().Add(_host.Versions().StaticHash(), dynamicHash, configs, fileHashToSegment);
        return true;
    });
}

Task<> OfflineMetaServerSession::InitializeRemoteSimAsync(TimeSpan timeOffset, std::string dynamicHash,
                                                          std::string segmentedInfo) {
    const SimResult result =
        co_await _remote.EmulateRemotely([=, this] { return StartPlayer(timeOffset, dynamicHash, segmentedInfo); });
    _configuration.EncodedGameState = RequireSuccess(result).Data.As<std::string>();
}

// Returns the time up to which the player's state has been simulated.
static DateTime StableTimeIn(const std::string& state) {
    DateTime stableNow;
    if (state.empty()) return stableNow;
    LazyPersistencyStore store(New<ArchiverRegistry>());
    store.SetPersistencyData(state, false);
    store.Inspect(ScaledTimeProvider::PID(), [&](Serialization::ITypeValue& time) {
        stableNow = time.Member("_stableNow").GetValue().As<DateTime>();
    });
    return stableNow;
}

static constexpr std::string_view cUnreadablePrefix = "unreadable_game_state_";

// Also clears the record of claimed season pass rewards, so that the new player can claim them.
void OfflineMetaServerSession::ReplacePlayer(const std::string& state) {
    _remote.SetEncodedGameState(state);
    _remote.SharedDocuments().CommitSharedValue(std::string(cPassDocument), {});
}

// Moves a stored state that can't be read to a separate file, so that the player starts over. Otherwise, the player
// would never get past the login. RestoreFormerState() restores the file if a later version of the game can read it.
void OfflineMetaServerSession::SetAsideUnreadableState() {
    const std::string& state = _remote.EncodedGameState();
    if (state.empty()) return;
    const SimResult read(_host.ReadState(state));
    if (read.Success()) return;
    const std::string file = Format("{0}{1}.txt", cUnreadablePrefix, _services.Clock.UtcNow().Ticks());
    QzLogger::LogError(LogChannel, "The player starts over. {0} has the old state, which can't be read: {1}", file,
                       read.ErrorOrFailure());
    WriteToPlayerFolder(file, state);
    ReplacePlayer("");
}

// Restores a state that was set aside, if this version of the game can read it. Such states exist if the player has
// installed an older version, started over there, and then returned to this one. If the player has gained more
// experience since, the present state is kept.
void OfflineMetaServerSession::RestoreFormerState() {
    const auto experience = [this](const std::string& state) -> int64_t {
        if (state.empty() || !SimResult(_host.ReadState(state)).Success()) return -1;
        return Json::GetValue<int64_t>(SimResult(_host.GetSimStandardFields(state)).Data, "xp", -1);
    };
    const std::filesystem::path folder =
        std::filesystem::path(_services.DataFolder) / OfflineRemoteState::cPersistedDirectoryName;
    std::error_code isMissing; // a new player has no folder yet
    for (const auto& entry : std::filesystem::directory_iterator(folder, isMissing)) {
        if (!entry.path().filename().string().starts_with(cUnreadablePrefix)) continue;
        const std::string former = ReadTextFile(entry.path()), present = _remote.EncodedGameState();
        if (const int64_t reached = experience(former); reached < 0 || reached < experience(present)) continue;
        QzLogger::LogNormal(LogChannel, "The player continues from {0}.", entry.path().string());
        if (!present.empty())
            WriteToPlayerFolder(Format("replaced_game_state_{0}.txt", _services.Clock.UtcNow().Ticks()), present);
        ReplacePlayer(former);
        _remote.AfterSave([path = entry.path()] {
            std::error_code ignored;
            // Empties the file first, in case it can't be removed: RestoreFormerState() skips empty files.
            std::filesystem::resize_file(path, 0, ignored);
            std::filesystem::remove(path, ignored);
        });
    }
}

SimResult OfflineMetaServerSession::StartPlayer(TimeSpan timeOffset, const std::string& dynamicHash,
                                                const std::string& segmentedInfo) {
    SetAsideUnreadableState();
    RestoreFormerState();
    RoundResults::RefundLostRounds(_remote.Messages());
    const std::string player = std::to_string(_authData.QzID);
    const bool isNew = _remote.EncodedGameState().empty();
    ContinueTime(_services.Clock, GetBootId(_services.Clock.Device), StableTimeIn(_remote.EncodedGameState()),
                 _remote.SharedDocuments());
    JsonObject options{{"sid", ""},
                       {"time_coord", JsonObject{{"debug_offset", timeOffset.TotalSeconds()}}},
                       {"name", "NonNull"},
                       {"server", "offline"}, // displayed in the settings
                       {"dynamic_hash", dynamicHash},
                       {"segmented_info", segmentedInfo}};
    for (const auto& [key, value] : _sessionData)
        if (!options.Contains(key)) options.Set(key, value);
    if (!options.Contains("averageIap2Week")) options.Set("averageIap2Week", "0");
    if (!options.Contains("schedule")) options.Set("schedule", OfflineCalendar(_services.Clock.UtcNow() + timeOffset));

    TimeSpan start = _services.Clock.Elapsed();
    if (isNew) {
        const std::string seed = Format("{0:X}", _services.Clock.UtcNow().Ticks());
        SimResult created(_host.CreateNewPlayerSaveData(seed, player, JsonValue(options).ToJson()));
        if (!created.Success()) return created;
        _remote.SetEncodedGameState(created.Data.As<std::string>());
        LogTime("CreateNewPlayerSaveData", _services.Clock, std::exchange(start, _services.Clock.Elapsed()));
    }
    DCC::Shared::Logger::Log("DEBUG_ Start session with dynamicHash: " + dynamicHash);
    SimResult started = _server.StartSession(player, _remote.EncodedGameState(), options);
    if (started.Success())
        _remote.SetEncodedGameState(started.Data.As<std::string>());
    else
        QzLogger::LogError(LogChannel, "StartSessionInternal failed with error: {0}", started.Error);
    LogTime("StartSession", _services.Clock, start);
    return started;
}

Task<> OfflineMetaServerSession::UploadSimCommandsAsync(SimCommandBatch commandBatch) {
    const SimResult result = co_await _remote.EmulateRemotely([this, batch = _traffic.Encode(commandBatch)] {
        SimResult answer = _server.RunCommands(_remote.EncodedGameState(), batch);
        if (answer.Success()) _remote.SetEncodedGameState(answer.Data.As<std::string>());
        return answer;
    });
    if (result.Success()) {
        ReportStateRecords(false, commandBatch, result.ResponseMap);
        co_return;
    }
    SaveOfflineClientState(Json::GetValue<std::string>(result.ResponseMap, "state"));
    if (result.ErrorCode == "InvalidDCCVersion") throw DCC::Shared::InvalidDCCVersionException(result.ErrorOrFailure());
    throw OutOfSyncException(result.ErrorOrFailure());
}

Task<ServerFirstResponse> OfflineMetaServerSession::UploadServerFirstSimCommandAsync(SimCommandBatch commandBatch,
                                                                                     FetchRequests fetchRequests) {
    std::exception_ptr failure;
    try {
        const JsonValue response = co_await _remote.EmulateRemotely(
            [this, batch = _traffic.Encode(commandBatch), fetch = FormatFetchRequestJson(fetchRequests)] {
                return RunServerFirst(batch, fetch);
            });
        ServerFirstResponse result = _traffic.ReadServerFirst(response);
        ReportStateRecords(true, commandBatch, response);
        co_return result;
    } catch (...) {
        failure = std::current_exception();
    }
    QzLogger::LogError(LogChannel, "{0} was refused: {1}", commandBatch.Commands.front(), MessageOf(failure));
    SaveOfflineClientState();
    throw OutOfSyncException("out of sync", failure);
}

JsonValue OfflineMetaServerSession::RunServerFirst(const std::string& batch, const JsonObject& fetch) {
    const SimResult result =
        RequireSuccess(_server.RunServerFirst(_remote.EncodedGameState(), batch, fetch, FetchDocuments(fetch)));
    _remote.SetEncodedGameState(result.Data.As<std::string>());
    return result.ResponseMap;
}

Task<FetchedValues> OfflineMetaServerSession::Fetch(FetchRequests fetchRequests, FetchOption option) {
    FetchKeyMapping keys;
    const JsonObject requests = FormatFetchRequestJson(fetchRequests, &keys);
    if (requests.IsEmpty()) co_return FetchedValues();
    const JsonObject fetched =
        co_await _remote.EmulateRemotely([=, this] { return FetchSessionData(requests, option); });
    co_return _traffic.ReadFetched(fetched, keys, option);
}

JsonObject OfflineMetaServerSession::FetchDocuments(const JsonObject& requests) {
    OfflineSharedDataProvider& documents = _remote.SharedDocuments();
    return _server.Fetch(
        requests, {{"qzid", _authData.QzID}, {"groups", JsonObject{{"guild", "-1"}}}},
        [&](const std::string& name) { return documents.FetchSharedValue(name); },
        [&](const std::string& kind, const JsonValue& request) { return documents.FetchExternalValue(kind, request); });
}

JsonObject OfflineMetaServerSession::FetchSessionData(const JsonObject& requests, FetchOption option) {
    JsonObject fetched = FetchDocuments(requests);
    if (option == FetchOption::SynchronizePersistence) {
        const SimResult updated(_host.UpdateSessionData(_remote.EncodedGameState(), JsonValue(fetched).ToJson()));
        _remote.SetEncodedGameState(RequireSuccess(updated).Data.As<std::string>());
    }
    return fetched;
}

void OfflineMetaServerSession::ReportStateRecords(bool isServerFirst, const SimCommandBatch& batch,
                                                  const JsonValue& response) const {
    const auto& report = _services.Debug->RemoteSimStateRecordsGenerated;
    if (!report) return;
    std::vector<SimStateRecord> records;
    if (const JsonArray* states = response["state_data"].TryAs<JsonArray>()) {
        for (const JsonValue& state : *states)
            records.push_back({Hashing::HashingExt::FNVHash(state.As<std::string>()), state.As<std::string>()});
    } else if (const JsonArray* hashes = response["state_hashes"].TryAs<JsonArray>()) {
        for (const JsonValue& hash : *hashes) records.push_back({static_cast<int32_t>(hash.As<int64_t>()), {}});
    }
    report(isServerFirst, batch.Commands, records);
}

Task<std::optional<std::string>> OfflineMetaServerSession::GetUserZidorPassData(std::string eventId, std::string) {
    co_return co_await _remote.EmulateRemotely([this, eventId]() -> std::optional<std::string> {
        const JsonValue progress = PassProgressIn(_remote.SharedDocuments().FetchSharedValue(cPassDocument), eventId);
        return progress.IsNull() ? "" : progress.ToJson();
    });
}

Task<bool> OfflineMetaServerSession::RequestCheatResetMileStone(std::string eventId, int64_t) {
    return _remote.EmulateRemotely([this, eventId] {
        OfflineSharedDataProvider& documents = _remote.SharedDocuments();
        documents.CommitSharedValue(std::string(cPassDocument),
                                    WithoutPassClaims(documents.FetchSharedValue(cPassDocument), eventId));
        return true;
    });
}

// Simulates the latency of a server, so that testers can see how screens wait for scoreboards.
static constexpr TimeSpan cServerDelay = TimeSpan::FromMilliseconds(300);

Task<GroupScoreboardResponse> OfflineMetaServerSession::RequestGroupScoreboard(ScoreboardRequest) {
    co_await Delay(_services.Clock, cServerDelay);
    co_return GroupScoreboardResponse();
}

// All other players on the board are bots. The player is listed with the score won so far, but only if there is one.
Task<ScoreboardResponse> OfflineMetaServerSession::RequestScoreboard(ScoreboardRequest request) {
    const int32_t score = co_await _remote.EmulateRemotely(
        [this, board = request.ScoreboardName] { return OfflineScoreOn(board, _remote.SharedDocuments()); });
    co_await Delay(_services.Clock, cServerDelay);
    const std::string& requestedId = request.AlwaysIncludeEntryId;
    const int64_t included = requestedId.empty() ? _authData.QzID : TryParse<int64_t>(requestedId).value_or(0);
    if (included != _authData.QzID) co_return _otherPlayers.MakeScoreboard(request, ProfileOf(included));
    ScoreboardResponse board = _otherPlayers.MakeScoreboard(request, ProfileOf(included), score);
    if (requestedId.empty() || score == 0) board.SpecificEntry.reset();
    co_return board;
}

Ref<SocialPlayerProfile> OfflineMetaServerSession::ProfileOf(int64_t id) {
    Ref<MetaSimulation> sim;
    if (id == _authData.QzID)
        _services.Store->TryLoad<MetaSimulation>(MetaSimulation::PID(), PersistentLoadOp::ReadOnly, sim);
    if (!sim) return _otherPlayers.Find(id);
    return SocialPlayerProfile::FromPlayer(*sim->Player(), sim->Stats()->Stats(),
                                           sim->PortraitItems()->GetByCategory(Sim::Meta::ePortraitOptionType::Badge));
}

Task<std::vector<Ref<SocialPlayerProfile>>> OfflineMetaServerSession::RequestSocialPlayers(std::vector<int64_t> ids) {
    std::vector<Ref<SocialPlayerProfile>> profiles;
    for (int64_t id : ids) profiles.push_back(ProfileOf(id));
    return CompletedTask(std::move(profiles));
}

void OfflineMetaServerSession::WriteToPlayerFolder(std::string_view file, std::string_view text) const {
    Engine::WriteFileWhole(
        std::filesystem::path(_services.DataFolder) / OfflineRemoteState::cPersistedDirectoryName / file, text);
}

// Saves the client's state, so that it can be compared with the server's.
void OfflineMetaServerSession::SaveOfflineClientState(const std::string& serverState) const {
    using enum PersistenceFlags;
    LazyPersistencyStore& store = *_services.Store;
    JsonObject dump{{"timestamp", TextOf(Utils::LocalNow())}, {"state", store.RetrievePersistencyData()}};
    try {
        if (!serverState.empty()) {
            const std::string common = store.RetrievePersistencyData(None, SessionData | Unsynchronized);
            dump.Set("difference", FindDifference(common, serverState));
        }
        WriteToPlayerFolder("offline_debug_state", JsonValue(dump).ToJson(true));
    } catch (const Exception& e) {
        QzLogger::LogError(LogChannel, "{0}", e.Message());
    }
}

} // namespace Brackwen::Client
