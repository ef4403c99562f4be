#pragma once
// The game's server, without the service around it. Each call takes strings and returns a string with a result envelope
// (ResultEnvelope.h). The server keeps the content in memory, but no player data. The caller stores the players'
// states.
//
//     ServerHost server(clock);
//     server.Init(configJson, R"({"app": "<the content in base64>", "app_staticHash": "1a2b"})");
//     answer = server.CreateNewPlayerSaveData("", "42", "{}");               // "data": the player's state
//     answer = server.StartSession("42", state, sessionJson, "");            // "data": the updated state
//     answer = server.RunSimCommands(state, commands, "");                   // with an "error", keep the old state
//
// Only Start() throws exceptions. A host can only process one call at a time, but a process may have any number of
// hosts, each on its own thread. The client uses a host for offline play. It calls Start() instead of Init(), because
// it has already set up a logger and registered its types.
//
// Programs/server builds a shared library from this class, and EntryPoints.h lists its exports. HOSTING.md, in this
// folder, describes what the service around the server has to do so that players don't lose anything. DOCUMENTS.md
// describes all documents that the service passes to the server.
#include "server/ContentVersions.h"
#include "server/EndPointTracing.h"
#include "server/PlayerServices.h"
#include "server/ResultEnvelope.h"

namespace Brackwen::Server {

class ServerHost {
public:
    using Text = std::string_view;
    static constexpr size_t cLongestRequest = 256 << 10; // the maximum size of a request's content, in bytes

    explicit ServerHost(const IClock& clock) : _clock(clock), _tracing(clock) {} // the clock must outlive the host
    ServerHost(const ServerHost&) = delete;

    // Throws if the content can't be loaded.
    void Start(const JsonValue& config, std::vector<uint8_t> compiledContent, std::string staticHash);
    std::string Init(Text configJson, Text dataJson);

    // Players (PlayerEntries.cpp). `seed` is a hexadecimal number. If it is empty, a random one is used.
    std::string CreateNewPlayerSaveData(Text seed, Text qzid, Text optionsJson);
    std::string StartSession(Text qzid, Text state, Text sessionJson, Text optionsJson);
    std::string UpdateSessionData(Text state, Text sessionDataJson);
    std::string RunSimCommands(Text state, Text commands, Text additionalDataJson);

    // Players' stored states, between sessions (StateEntries.cpp).
    std::string UtcNowTicks();
    std::string NoOp(Text state, Text friendDataJson);
    std::string SetQZID(Text state, Text qzid);
    std::string RunSimCommandsNoOp(Text state, Text commands, Text additionalDataJson);
    std::string CleanGameState(Text state, Text qzid);
    std::string DuplicateSimulation(Text source, Text current);
    std::string GetConflictData(Text state);
    std::string GetSimStandardFields(Text state);
    std::string SerializationStressTest(Text state);
    std::string SerializationStressTestFromFile(Text path);

    // Documents that players share (SharedStateEntries.cpp).
    std::string ExecuteSharedStateOperation(Text operation, Text records, Text fetch);
    std::string DecodeSharedValueKeys(Text sharedKeysJson, Text externalIDsJson);

    // Versions of the content (ContentEntries.cpp).
    std::string OnStaticDataChanged(Text compiledContent, Text staticHash);
    std::string HasDataFor(Text staticHash, Text dynamicHash);
    std::string AddData(Text staticHash, Text dynamicHash, Text configs, Text segments);
    std::string RemoveDCC(Text staticHash, Text dynamicHash);
    std::string RemoveSegmentTrackerDCC(Text dynamicHash);

    // Returns how many points a tier of the season pass's bonus bank requires (PassCalculation.cpp).
    std::string ZidorPassSharedCalculation(Text configJson, Text tier);

    // Pages for administrators and customer support (admin/AdminEntries.cpp). AdminForm.h describes their format.
    // Before requesting a player's page, add the documents that GetPlayerAdminDataFetch() returns to the state, with
    // UpdateSessionData().
    std::string GetGeneralAdminDataDefinition();
    std::string ProcessGeneralAdminDataInteraction(Text submittedPage);
    std::string GetPlayerAdminDataFetch(Text state);
    std::string GetPlayerAdminDataDefinition(Text state);
    std::string GetPlayerAdminDataDefinitionVer2(Text state, Text dynamicHash);
    std::string ProcessPlayerAdminDataInteraction(Text state, Text submittedPage, Text qzidJson);
    std::string ProcessPlayerAdminDataInteractionVer2(Text state, Text submittedPage, Text qzidJson, Text dynamicHash);

    // For the backend and its tools (admin/BackendEntries.cpp).
    std::string GetSegmentationData();
    std::string ValidateSegmentationTree(Text tree);
    std::string GetBackendServicesConfig();
    std::string GetScheduledValueData();
    std::string GetOfferData();
    std::string GetPlayerAttributesData(Text state);
    std::string GetErasePlayerFetch(Text state);
    // If the state can't be read, only returns the reason. Such a player can be erased after a "Reset Gamestate" on the
    // player's page.
    std::string ErasePlayer(Text state);

    std::string NotImplementedYet() {
        return Answer("", [] { return ResultEnvelope::Failed("Not implemented yet"); });
    }

    // For callers in the same process. Returns an error if this build can't read the state, or a part of it.
    std::string ReadState(Text state);
    // Versions() and Player() may only be used between calls. Start() replaces the objects that they return.
    ContentVersions& Versions() const { return *_versions; }
    PlayerServices& Player() const { return *_player; }

private:
    using Work = std::function<ResultEnvelope()>;

    // Runs a call, and converts any exception to an answer. The call is timed if `endpoint` isn't empty.
    std::string Answer(Text endpoint, const Work& work);
    // The same for calls that use a player's documents. The player's data is discarded afterwards.
    std::string AnswerForPlayer(Text endpoint, const Work& work);

    // Opens the state of a player who may have been away for a long time. Throws InvalidDCCVersionException if the
    // server lacks the state's patch of the newest content file, because the caller can add that patch. Versions of
    // older files can't be added again. If such a version is missing, the newest file is used, as at the start of a
    // session.
    void OpenStored(Text state);
    // Loads the two documents that nearly every call needs, and times each of them. The store loads other documents
    // when they are first used.
    void ReadSimAndTime();
    // Applies `change` to the player, and returns the changed state.
    std::string Modify(Text endpoint, Text state, const std::function<void(MetaSimulation&)>& change);

    // For administrators. ShowPlayer() and EditPlayer() use the newest content file with `patch`, or with the state's
    // patch if `patch` is nullopt.
    std::string ShowPlayer(Text state, std::optional<Text> patch);
    std::string EditPlayer(Text state, Text submittedJson, Text qzidJson, std::optional<Text> patch);
    bool ReplaceState(Text state, const JsonValue& actions, int64_t qzid);
    // Copies everything that the player has paid for from a former state to another one.
    using Handover = std::function<void(MetaSimulation&)>;
    static Handover HandoverFrom(const MetaSimulation& former);
    Handover HandoverFrom(Text state); // the result does nothing if `state` can't be read
    // Assigns the open state to a player who had another state before, and adapts it to what the backend, the rooms and
    // the platform's store know about that player.
    void GiveStateTo(int64_t qzid, const Handover& handOver);
    // Opens the state and returns nullopt. If the server doesn't have the required content version, returns that
    // version instead.
    std::optional<ContentVersion> OpenInNewestContent(Text state, std::optional<Text> patch);

    static void Print(Text line); // writes a message for the program that reads the output

    LazyPersistencyStore& Store() const { return *_player->Shared.Store; }
    MetaSimulation& Sim() const { return *_player->Shared.MetaSim->Sim(); }
    void RequireStarted() const;
    void RequireTypeVersions() const;
    void RegisterTypes(const JsonValue& versions);

    const IClock& _clock;
    const Ref<GlobalContexts::Env> _environment = New<GlobalContexts::Env>();
    EndPointTracing _tracing;
    JsonValue _typeVersions; // the versions with which this host has registered the process's types
    bool _canStorePlayers = true;
    std::unique_ptr<ContentVersions> _versions;
    std::unique_ptr<PlayerServices> _player;
};

} // namespace Brackwen::Server
