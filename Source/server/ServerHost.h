#pragma once
// The game's server without the service around it: texts go in, and one text comes out, the envelope of
// ResultEnvelope.h. It keeps the content, and nothing of the players: whoever calls it stores their states.
//
//     ServerHost server(clock);
//     server.Init(configJson, R"({"app": "<the content in base64>", "app_staticHash": "1a2b"})");
//     answer = server.CreateNewPlayerSaveData("8C51E0F2", "42", "{}");       // "data": his state
//     answer = server.StartSession("42", state, sessionJson, "");            // "data": the next one
//     answer = server.RunSimCommands(state, commands, "");                   // or "error", and the old one counts
//
// No call raises. One call at a time; a process may have any number of hosts, each on its own thread. The client plays
// offline with one, for which it calls Start() in place of Init(): the process has its logger and types already.
//
// Programs/server makes a library of it. EntryPoints.h lists what that exports. DOCUMENTS.md, beside this file, has the
// form of all that the service hands over. What it has to know besides:
//
// - Games are answered with JSON objects. One without "error" says that what the game has sent is stored. Who can't say
//   so, or can't get a document, answers with 503: the game sends it again. "failure" is the last word: after it for a
//   receipt, the game forgets that its player has paid.
// - The folder "installed" has the content, protoData_app.bytes, with its hash beside it. serialization.json has the
//   versions of the stored types, and goes into the configuration: {"versions": {"serialization": …}}. Without
//   {"game_sim": {"logging_level": "Warning"}} the library prints each event. "enable_debug_session" is for testers:
//   with it each player's game can give itself chips.
// - The first text for a new player is a random number of his own, in hexadecimal: all that he draws comes from it.
// - All processes have the same time. Who has begun a session where it is later can't begin another one before that: a
//   process whose UtcNowTicks differs from the others' takes no players.
// - One transaction of the service locks the player, and his club's documents if the command fetches any, calls, does
//   the answer's "dependent_action" (without which a letter would pay at each start) and "actions", and stores the
//   state, the batch's number and the answer. If that number or an earlier one comes again in the same session, the
//   client has missed the answer: the stored one goes out, and nothing is called. Not only commands have actions, but
//   also the start of a session and what the customer support does.
// - The folders actions and admin have the names of all actions. One that the service doesn't know is an error: whoever
//   passes over it loses players' points and letters.
// - The document "purchase_receipt_verification" confirms a receipt for the first account that shows it, and for no
//   other. The library only knows what the player himself has paid with before.
// - The platform's store gives back what nobody acknowledges for some days, and a game that has its goods may keep
//   quiet. A day after it has confirmed a receipt, the service acknowledges by itself what it has got no
//   "acknowledge_purchase_transaction" for.
// - The action "publish_stats" has the records of all that a call did, and so each chip that came or went. Games send
//   theirs, too, but they don't know what the server gave before they began, and those that break down lose some.
//   "update_dll_data" has the number of the last record: the next session's JSON has that record, without the list
//   around it, in "dll_data".
// - A command that needs documents comes with a list of them, "fetch". The service writes them into the state
//   (UpdateSessionData), and gives RunSimCommands {"fetch": list}: session/offline/ServerCalls.h does both. Some are
//   claimed by that, such as a club's place in a tournament. The claim is stored with the state, and only if the
//   response has "sync_commands": for other commands nobody looks at the list. Who asks without a command claims
//   nothing.
// - A reward of the season pass is claimed when the dependent action "claim_zidor_pass_reward" says that the player has
//   got it. The document only says which one there is for him, and his command may be refused after that.
// - Players' games name documents, clubs and letters as they like. The service gives a player his own, and those of the
//   club that has him as a member.
// - Rounds are played in rooms, which another program of the service hosts. The dependent action
//   "gamelift_start_matchmaking" asks for a seat, and the document "gamelift_matchmaking_status" says where it is.
//   Tests/service/Rooms.h does both; without them players read that the room is closed.
// - The rooms' hosts know the compiled content alone. So what rounds are made of, such as cards, patterns and powerups,
//   changes with that, and never by a patch: phones would show what no host pays.
// - The rooms' hosts are of the same build as the servers, for neither can read what a newer one writes: an older host
//   lets nobody in, and of a newer host's results players get nothing but their bets back. Whoever updates them opens
//   no more rooms, waits until the last round has been paid, and then replaces both.
// - So are the games, the content and the serialization.json of a release: what another build has made is refused.
//   Sessions with older content stay with the older servers. These can't read who has played with the newer ones since;
//   they refuse him, and his state stays as it is. How a release is taken back stands in ARCHITECTURE.md.
// - A host takes one call after the other, so a process for each core serves most players. It works for about a second
//   on a megabyte of commands, and nobody has to send more than some kilobytes: the service refuses requests of players
//   that are longer than cLongestRequest.
// - Players go on with the content that their session began with. A process that starts meanwhile gets that version
//   first (Init), then the newer one (OnStaticDataChanged). The newest is never removed: new sessions begin with it.
// - "dynamic_hash" and "segmented_info" in a session's JSON are of the manifest that the service gave this player at
//   his login, whatever his game says: all that a patch brings comes anew after a session without it. A game that says
//   another patch is refused, and has to log in again.
// - A patch is added (AddData) before players get its manifest: one with a broken file is refused. An "error_code" of
//   "InvalidDCCVersion" is for the service, not for the game: this process lacks the patch that "data" names. The
//   service adds it, and calls again.
// - A patch with a resource of its own is never taken back, not even for an hour: whoever starts meanwhile loses what
//   he has of it, and doesn't get it back with the patch. It is replaced by one that still names its resources. A lower
//   "hard_limit" cuts what players have for good, too.
//
// Tests/service/Backend.cpp is such a service on one machine.
#include "server/ContentVersions.h"
#include "server/EndPointTracing.h"
#include "server/PlayerServices.h"
#include "server/ResultEnvelope.h"

namespace Brackwen::Server {

using Text = std::string_view;

class ServerHost {
public:
    static constexpr size_t cLongestRequest = 256 << 10; // bytes, with all that the form has in it

    explicit ServerHost(const IClock& clock) : _clock(clock), _tracing(clock) {} // which outlives it
    ServerHost(const ServerHost&) = delete;

    // Raises if the content can't be loaded.
    void Start(const JsonValue& config, std::vector<uint8_t> compiledContent, std::string staticHash);
    std::string Init(Text configJson, Text dataJson);

    // Players (PlayerEntries.cpp).
    std::string CreateNewPlayerSaveData(Text seed, Text qzid, Text optionsJson);
    std::string StartSession(Text qzid, Text state, Text sessionJson, Text optionsJson);
    std::string UpdateSessionData(Text state, Text sessionDataJson);
    std::string RunSimCommands(Text state, Text commands, Text additionalDataJson);

    // Their stored states, between sessions (StateEntries.cpp).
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

    // What the season pass asks for and gives (PassCalculation.cpp).
    std::string ZidorPassSharedCalculation(Text configJson, Text tier);

    // Pages for administrators and the customer support (admin/AdminEntries.cpp). AdminForm.h says what they are made
    // of. The documents that a "Fetch" names go into the state before the next call (UpdateSessionData).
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
    // Of a state that can't be read it only says why. Such a player can be erased after "Reset Gamestate" on his page.
    std::string ErasePlayer(Text state);

    std::string NotImplementedYet() {
        return Answer("", [] { return ResultEnvelope::Failed("Not implemented yet"); });
    }

    // For those who have it in their own process. An error says that this build can't read the state, or a part of it.
    std::string ReadState(Text state);
    // Between the calls. Start() makes both anew.
    ContentVersions& Versions() const { return *_versions; }
    PlayerServices& Player() const { return *_player; }

private:
    using Work = std::function<ResultEnvelope()>;

    // Whatever fails becomes an answer. With a name the call's time is taken.
    std::string Answer(Text endpoint, const Work& work);
    // The same for a call that works on a player's documents. Nothing of him stays behind.
    std::string AnswerForPlayer(Text endpoint, const Work& work);

    // Opens the state of somebody who may have been away for long. If the content file that it names has gone, nobody
    // can add it again, and the newest serves, as at the start of a session. InvalidDCCVersionException means that a
    // patch of the newest is missing, which can be added.
    void OpenStored(Text state);
    // The store reads documents when they are first used. This does so with the two that nearly all needs, and takes
    // the time of each.
    void ReadSimAndTime();
    // Gives the state as it is after the change.
    std::string Modify(Text endpoint, Text state, const std::function<void(MetaSimulation&)>& change);

    // For administrators: in the newest content, with the state's patch or another one.
    std::string ShowPlayer(Text state, std::optional<Text> patch);
    std::string EditPlayer(Text state, Text submittedJson, Text qzidJson, std::optional<Text> patch);
    bool ReplaceState(const JsonValue& actions, int64_t qzid);
    // Gives the version that this would take, if the server lacks it.
    std::optional<ContentVersion> OpenInNewestContent(Text state, std::optional<Text> patch);

    static void Print(Text line); // for whoever reads the process's output

    LazyPersistencyStore& Store() const { return *_player->Shared.Store; }
    MetaSimulation& Sim() const { return *_player->Shared.MetaSim->Sim(); }
    void RequireStarted() const;
    void RequireTypeVersions() const;
    void RegisterTypes(const JsonValue& versions);

    const IClock& _clock;
    const Ref<GlobalContexts::Env> _environment = New<GlobalContexts::Env>();
    EndPointTracing _tracing;
    JsonValue _typeVersions; // by which this server has registered the process's types
    bool _canStorePlayers = true;
    std::unique_ptr<ContentVersions> _versions;
    std::unique_ptr<PlayerServices> _player;
};

} // namespace Brackwen::Server
