// The server calls that create players, start their sessions and run their commands.
#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "core/random/LCGRandom.h"
#include "game/DCCSyncCmd.h"
#include "game/EventDomains.h"
#include "game/settings/OpenFeatures.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SessionData.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"
#include "server/CommandReplay.h"
#include "server/Documents.h"
#include "server/ServerHost.h"
#include "server/actions/ServerActionHandler.h"

#include <charconv>

namespace Brackwen::Server {

static int64_t ParseHex(std::string_view text) {
    uint64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, 16);
    if (error != std::errc() || end != text.data() + text.size())
        throw FormatException(Format("'{0}' isn't a hexadecimal number", text));
    return static_cast<int64_t>(number);
}

static std::string ReadText(const JsonObject& json, std::string_view key) {
    const JsonValue& value = json[key];
    return value.IsNull() ? "" : value.As<std::string>();
}
// Clamps numbers that don't fit, because the backend's statistics may exceed the range of an int32_t.
static int32_t ReadInteger(const JsonObject& json, std::string_view key) {
    const JsonValue& value = json[key];
    int64_t number = 0;
    if (!value.IsNull() && !Json::TryConvert(value, number))
        throw FormatException(Format("'{0}' isn't an integer: {1}", key, value.ToJson()));
    return static_cast<int32_t>(std::clamp<int64_t>(number, INT32_MIN, INT32_MAX));
}

static NewGameOptions MakeNewGameOptions(int64_t seed, int64_t qzid, const JsonObject& data,
                                         const ContentVersion& version) {
    const JsonObject time = ToObject(data["time_coord"]);
    return {seed,
            qzid,
            TimeCoordinationParameters::FromJson(&time, 0),
            ToObject(data["trees"]),
            version.StaticHash,
            version.DynamicHash};
}

std::string ServerHost::CreateNewPlayerSaveData(Text seed, Text qzid, Text optionsJson) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        const ContentVersion version{_versions->StaticHash(), ""};
        Player().Use(version);
        Player().Shared.GameSystems->CreateNewGameState(
            MakeNewGameOptions(seed.empty() ? LCGRandom::NewSeed() : ParseHex(seed), Parse<int64_t>(qzid),
                               ParseObject(optionsJson), version));
        return {.data = Store().RetrievePersistencyData()};
    });
}

static void ReadBackendData(MetaSimulation& sim, const JsonObject& data, int64_t qzid) {
    sim.SegmentedInfo = ReadText(data, "segmented_info").substr(0, DCC::Shared::DCCSyncCmd::cMaxSegmentedInfoSize);
    sim.ChipSpent = ReadInteger(data, "chip_spent");
    sim.DailyCard = ReadInteger(data, "daily_cards");
    FixedPointNumber average;
    if (!FixedPointNumber::TryParse(Json::GetValue<std::string>(data, "averageIap2Week"), average))
        QzLogger::LogWarning("DLLExports", "qzid {0} averageIap2Week is not a valid FixedPointNumber", qzid);
    sim.AverageIap2Week = average.ToFloat();
}

// Limits the length of the texts, because they are copied to the player's state, records and public profile.
static JsonObject ReadClientParams(const JsonValue& sent) {
    static constexpr int32_t cLongest = 100; // the maximum length of each text, in characters
    JsonObject params{{"install_ts", sent["install_ts"]}};
    for (const char* name : {"version", "environment", "platform", "device_model", "language"})
        params.Set(name, CutToUtf16Units(Json::GetValue<std::string>(sent, name), cLongest));
    return params;
}

// Compares releases such as "1.9" and "1.10.2". Returns false if `release` has another form.
static bool IsOlder(std::string_view release, std::string_view other) {
    const auto numbersOf = [](std::string_view text) {
        std::vector<int64_t> numbers;
        for (std::string_view part : Split(text, '.')) {
            int64_t number = 0;
            const auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
            if (error != std::errc()) break;
            numbers.push_back(number);
            if (end != part.data() + part.size()) break; // "1.9-beta.3" comes before 1.9, which its testers get next
        }
        return numbers;
    };
    const std::vector<int64_t> numbers = numbersOf(release);
    return !numbers.empty() && numbers < numbersOf(other);
}

std::string ServerHost::StartSession(Text qzidText, Text state, Text sessionJson, Text) {
    return AnswerForPlayer("StartSession", [&]() -> ResultEnvelope {
        _tracing.QzID = qzidText;
        const auto qzid = Parse<int64_t>(qzidText);
        JsonObject data = ParseObject(sessionJson);
        RequireSession(data);
        data.Set("client_params", ReadClientParams(data["client_params"]));
        if (!data["offers"].IsNull()) data.Set("offers", ToObject(data["offers"])); // null keeps the current offers
        // Each session switches the player to the server's current content. The state is already read with that
        // content.
        const ContentVersion version{_versions->StaticHash(), ReadText(data, "dynamic_hash")};
        if (!_versions->Store->Has(version.StaticHash, version.DynamicHash))
            return ResultEnvelope::InvalidVersion(version);
        Player().Use(version);
        try {
            {
                const auto step = _tracing.Measure("PersistencyStore.PersistencyLoad");
                Store().SetPersistencyDataAndCleanupRefs(state, false);
                Store().DropAll(PersistenceFlags::SessionData, PersistenceFlags::None);
            }
            const bool isUpdated = std::exchange(Sim().StaticDataHash, version.StaticHash) != version.StaticHash;
            Sim().DynamicDataHash = version.DynamicHash;
            if (const int64_t owner = Sim().SharedExternalIDs().QzID; owner >= 0 && owner != qzid)
                QzLogger::LogError("DLLExports",
                                   "qzid {0} has the state of player {1}, and gets that player's letters: call SetQZID",
                                   qzid, owner);
            // The content of an older release lacks what the player has received in a newer one, and would delete it.
            const auto release = data["client_params"]["version"].As<std::string>();
            if (isUpdated && IsOlder(release, Sim().ClientVersion))
                throw InvalidOperationException(
                    Format("The player has already used release {0}, and would lose progress in {1}",
                           Sim().ClientVersion, release));
            ReadBackendData(Sim(), data, qzid);

            ServerActionHandler actions(Store(), *Player().SharedOperations, _environment->Config);
            SynchronizedGameConstruct& systems = *Player().Shared.GameSystems;
            const auto versioning = [&] {
                const auto step = _tracing.Measure("GameConstruct.Version");
                return systems.Version();
            }();
            if (versioning == VersioningResult::RequestCompleteReset) {
                QzLogger::LogNormal("DLLExports", "VERSIONING - Fully resetting account: {0}", qzid);
                SimEventDomains::Meta()->RemoveAllSubscriptions(); // the backend receives no actions for the new player
                Store().EjectPersistencyRecord();
                systems.CreateNewGameState(MakeNewGameOptions(_clock.UtcNow().Ticks(), qzid, data, version));
            }
            {
                const auto step = _tracing.Measure("GameConstruct.StartSession");
                systems.StartSession({qzid, data, version.StaticHash, version.DynamicHash});
            }
            // After a content update, open features aren't announced as new, because the player may have had them for a
            // long time.
            if (isUpdated) MarkOpenFeaturesSeen(Sim());
            ResultEnvelope answer;
            {
                const auto step = _tracing.Measure("MetaSimulation.Serialize");
                answer.data = Store().RetrievePersistencyData();
            }
            const auto step = _tracing.Measure("MetaSimulation.ServerActions");
            answer.actions = actions.Gather();
            answer.dependent_action = actions.DependentAction();
            return answer;
        } catch (...) {
            QzLogger::LogWarning("DLLExports", "qzid {0} StartSession failed with exception: {1}", qzid,
                                 std::current_exception());
            throw;
        }
    });
}

std::string ServerHost::UpdateSessionData(Text state, Text sessionDataJson) {
    return AnswerForPlayer("", [&]() -> ResultEnvelope {
        const JsonObject documents = ParseObject(sessionDataJson);
        RequireDocuments(documents, Player().SharedKeys);
        Store().SetPersistencyData(state, false);
        SessionData::UpdateDocuments(Store(), Player().SharedKeys, documents);
        return {.data = Store().RetrievePersistencyData()};
    });
}

// Limits how many changes to shared documents a request with several commands may make. Normal play only needs a few,
// and each change to a club's document blocks the other members for about a millisecond. A request with a single
// command has no limit, because removing a member also ends all of the member's requests. There is no limit for the
// start of a session either, because it may make one change for each week that the player was away.
static void RequireFewSharedChanges(const JsonValue& actions) {
    static constexpr size_t cMaxChanges = 100;
    const auto* changes = actions["modify_shared_state"].TryAs<JsonArray>();
    if (changes && changes->Count() > cMaxChanges)
        throw InvalidOperationException("There are too many changes to documents that players share");
}

std::string ServerHost::RunSimCommands(Text state, Text commands, Text additionalDataJson) {
    return AnswerForPlayer("RunSimCommands", [&]() -> ResultEnvelope {
        {
            const auto step = _tracing.Measure("PersistencyStore.Load");
            Player().Open(state);
        }
        ReadSimAndTime();
        const int64_t qzid = Sim().SharedExternalIDs().QzID;
        _tracing.QzID = std::to_string(qzid);
        ServerActionHandler actions(Store(), *Player().SharedOperations, _environment->Config);
        std::optional<CommandReplay> replay;
        {
            const auto step = _tracing.Measure("DeserializeCommands");
            replay.emplace(CommandReplay::Host{Player(), _tracing, _environment->Config, _clock.UtcNow()}, commands,
                           additionalDataJson);
        }
        try {
            const auto step = _tracing.Measure("CommandBatch");
            replay->Run();
        } catch (const DiagnosedException&) {
            ResultEnvelope failed = ResultEnvelope::Failed(std::current_exception());
            // In debug environments, the answer includes the server's state, so that testers can compare it with the
            // client's.
            if (_environment->Config.IsDebugEnv) failed.response = JsonObject{{"state", replay->State()}};
            return failed;
        }
        ResultEnvelope answer{.response = replay->Response()};
        {
            const auto step = _tracing.Measure("PersistencyStore.Serialize");
            Store().Drop(MetaSharedKeys::ClubZidor.PersistenceID()); // the club's document isn't part of the state
            SessionData::DropSingleUseDocuments(Store());
            answer.data = Store().RetrievePersistencyData();
        }
        const auto step = _tracing.Measure("ServerActions");
        answer.actions = actions.Gather();
        if (replay->Batch().Commands.size() > 1) RequireFewSharedChanges(answer.actions);
        answer.dependent_action = actions.DependentAction();
        if (const size_t size = answer.data.As<std::string>().size(); size > 200'000)
            QzLogger::LogWarning("Server",
                                 "qzid {0} exceeded a safe threshold with persistency data of size {1} after "
                                 "processing sim command batch [{2}, {3}] {{ {4} }}",
                                 qzid, size, replay->Batch().SessionID, replay->Batch().SequenceID,
                                 Join(replay->Batch().Commands, ", "));
        return answer;
    });
}

} // namespace Brackwen::Server
