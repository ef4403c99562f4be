#pragma once
// The game's server without the service around it. Each call takes strings and returns one, the envelope of
// ResultEnvelope.h. The server keeps the content, but nothing of the players: the caller stores their states.
//
//     ServerHost server(clock);
//     server.Init(configJson, R"({"app": "<the content in base64>", "app_staticHash": "1a2b"})");
//     answer = server.CreateNewPlayerSaveData("8C51E0F2", "42", "{}");       // "data": the player's state
//     answer = server.StartSession("42", state, sessionJson, "");            // "data": the next one
//     answer = server.RunSimCommands(state, commands, "");                   // or "error": then the old one counts
//
// No call throws, except for Start(). Make one call at a time; a process may have any number of hosts, each on its own
// thread. The client has one for offline play. It calls Start() instead of Init(), because its process has a logger and
// types already.
//
// Programs/server builds a library of it. EntryPoints.h lists the exports. HOSTING.md, beside this file, says what the
// service around the server has to do so that no player loses anything; DOCUMENTS.md describes all documents that the
// service passes in.
#include "server/ContentVersions.h"
#include "server/EndPointTracing.h"
#include "server/PlayerServices.h"
#include "server/ResultEnvelope.h"

namespace Brackwen::Server {

class ServerHost {
public:
    using Text = std::string_view;
    static constexpr size_t cLongestRequest = 256 << 10; // bytes of the request's content

    explicit ServerHost(const IClock& clock) : _clock(clock), _tracing(clock) {} // the clock must outlive the host
    ServerHost(const ServerHost&) = delete;

    // Throws if the content can't be loaded.
    void Start(const JsonValue& config, std::vector<uint8_t> compiledContent, std::string staticHash);
    std::string Init(Text configJson, Text dataJson);

    // Players (PlayerEntries.cpp).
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

    // How much a tier of the season pass's bonus bank requires (PassCalculation.cpp).
    std::string ZidorPassSharedCalculation(Text configJson, Text tier);

    // Pages for administrators and the customer support (admin/AdminEntries.cpp). AdminForm.h says what they are made
    // of. Before you request a player's page, write the documents that GetPlayerAdminDataFetch names into the state
    // (UpdateSessionData).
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
    // If the state can't be read, only says why. Such a player can be erased after "Reset Gamestate" on the player's
    // page.
    std::string ErasePlayer(Text state);

    std::string NotImplementedYet() {
        return Answer("", [] { return ResultEnvelope::Failed("Not implemented yet"); });
    }

    // For callers that have the host in their own process. Answers with an error if this build can't read the state, or
    // a part of it.
    std::string ReadState(Text state);
    // Use these only between calls. Start() creates new ones.
    ContentVersions& Versions() const { return *_versions; }
    PlayerServices& Player() const { return *_player; }

private:
    using Work = std::function<ResultEnvelope()>;

    // Turns every failure into an answer. The call is timed if `endpoint` isn't empty.
    std::string Answer(Text endpoint, const Work& work);
    // The same for a call that works on a player's documents. Nothing of the player is kept afterwards.
    std::string AnswerForPlayer(Text endpoint, const Work& work);

    // Opens the state of a player who may have been away for long. Nobody can add a version of an older content file
    // again: if the server lacks the one that the state names, the newest file is used, as at the start of a session.
    // Throws InvalidDCCVersionException if a patch of the newest file is missing; that can be added.
    void OpenStored(Text state);
    // The store reads documents when they are first used. This function reads the two that nearly every call needs, and
    // times each.
    void ReadSimAndTime();
    // Answers with the state after the change.
    std::string Modify(Text endpoint, Text state, const std::function<void(MetaSimulation&)>& change);

    // For administrators: in the newest content, with the state's patch or another one.
    std::string ShowPlayer(Text state, std::optional<Text> patch);
    std::string EditPlayer(Text state, Text submittedJson, Text qzidJson, std::optional<Text> patch);
    bool ReplaceState(Text state, const JsonValue& actions, int64_t qzid);
    // Copies what the player has paid for from the former state to another one.
    using Handover = std::function<void(MetaSimulation&)>;
    static Handover HandoverFrom(const MetaSimulation& former);
    Handover HandoverFrom(Text state); // does nothing if the state can't be read
    // Gives the open state to a player who had another one before, and adapts it to what the backend, the rooms and the
    // platform's store know of that player.
    void GiveStateTo(int64_t qzid, const Handover& handOver);
    // If the server lacks the version that this would use, returns that version. Otherwise returns nullopt.
    std::optional<ContentVersion> OpenInNewestContent(Text state, std::optional<Text> patch);

    static void Print(Text line); // for the program that reads the process's output

    LazyPersistencyStore& Store() const { return *_player->Shared.Store; }
    MetaSimulation& Sim() const { return *_player->Shared.MetaSim->Sim(); }
    void RequireStarted() const;
    void RequireTypeVersions() const;
    void RegisterTypes(const JsonValue& versions);

    const IClock& _clock;
    const Ref<GlobalContexts::Env> _environment = New<GlobalContexts::Env>();
    EndPointTracing _tracing;
    JsonValue _typeVersions; // the versions with which this server has registered the process's types
    bool _canStorePlayers = true;
    std::unique_ptr<ContentVersions> _versions;
    std::unique_ptr<PlayerServices> _player;
};

} // namespace Brackwen::Server
