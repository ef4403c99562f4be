#include "server/ServerHost.h"

#include "content/patches/InvalidDCCVersionException.h"
#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "core/logging/Redaction.h"
#include "core/logging/SystemConsoleLogger.h"
#include "game/EventDomains.h"
#include "runtime/io/Base64.h"
#include "serialization/registration/RegisterTypes.h"
#include "server/ServerTypes.h"

#include <iostream>

namespace Brackwen::Server {

using namespace Utils;

// Marks the end of a message for the program that reads the output.
static constexpr std::string_view cLineEnd = "\x15";

void ServerHost::Print(Text line) { std::cout << line << cLineEnd << std::endl; }

// Returns the enumerator whose name or number the setting contains. Returns `fallback` if there is no such setting, and
// the enumerator 0 if its value is unknown.
template<class E> static E ReadLevel(const JsonValue& config, std::string_view setting, E fallback) {
    const JsonValue& name = config["game_sim"][setting];
    if (name.IsNull()) return fallback;
    const std::string text = Json::GetValue<std::string>(config, {"game_sim", setting});
    for (const Enumerator& each : TypeOf<E>().Enumerators())
        if (each.name == text || std::to_string(each.value) == text) return static_cast<E>(each.value);
    return E();
}

std::string ServerHost::Init(Text configJson, Text dataJson) {
    // Returns null if the text isn't valid JSON. The answer names the invalid parameter, and the output contains the
    // reason.
    const auto parse = [](Text json) -> JsonValue {
        try {
            return JsonValue::Parse(json);
        } catch (const FormatException& failure) {
            Print(failure.Message());
            return {};
        }
    };
    return Answer("", [&]() -> ResultEnvelope {
        const JsonValue config = parse(configJson);
        if (!config.Is<JsonObject>())
            return ResultEnvelope::Failed("Failed to deserialize 'configJson into a Dictionary");
        const JsonValue data = parse(dataJson);
        if (!data.Is<JsonObject>()) return ResultEnvelope::Failed("Failed to deserialize 'dataJson' into a Dictionary");

        const std::string content = Json::GetValue<std::string>(data, "app");
        if (content.empty()) throw ArgumentException("There is no content in 'app'");

        const auto level = ReadLevel(config, "logging_level", LoggingLevel::Debug);
        Print(Format("-> logging_level: {0}", level));
        const auto logger = New<SystemConsoleLogger>(level, true);
        logger->Suffix = cLineEnd;
        QzLogger::DefaultLogger = logger;

        RegisterTypes(config["versions"]["serialization"]);
        Start(config, DecodeBase64(content), Json::GetValue<std::string>(data, "app_staticHash"));
        Print(Format("-> end_point_tracing: {0}", _tracing.Level));
        return {.data = JsonObject{{"social", 1}, {"pvp", 1}}};
    });
}

// Does nothing if these versions are already registered. Otherwise, the player services are destroyed, because they
// depend on the registered types.
void ServerHost::RegisterTypes(const JsonValue& versions) {
    if (_player && versions == _typeVersions) return;
    _player.reset();
    const auto* data = versions.TryAs<JsonObject>();
    QzLogger::LogNormal("Init", data ? "serialization version data available" : "serialization version data not found");
    [[maybe_unused]] static const bool sHasRegisteredTypes = (RegisterServerTypes(), true);
    Serialization::TypeRegistry::RegisterSerializedTypes(data);
    // Players can only be stored if `versions` contains all versions of this build. Other servers couldn't read a state
    // in an unlisted version, and a later build would mistake it for its own version with the same number.
    _canStorePlayers = data && !data->IsEmpty() && Serialization::TypeRegistry::ListNewVersions().empty();
    QzLogger::LogNormal("Init", "{0} serialization at version {1}", "MetaSimulation",
                        Serialization::TypeRegistry::CurrentVersion(TypeOf<MetaSimulation>()).version);
    _typeVersions = versions;
}

void ServerHost::Start(const JsonValue& config, std::vector<uint8_t> compiledContent, std::string staticHash) {
    const TimeSpan start = _clock.Elapsed();
    auto versions = std::make_unique<ContentVersions>(_environment, [this]() -> std::optional<std::string> {
        Ref<MetaSimulation> sim;
        if (!Store().TryLoad<MetaSimulation>(MetaSimulation::PID(), PersistentLoadOp::ReadOnly, sim)) return {};
        if (sim->DynamicDataHash.empty()) return {}; // only patches contain content for segments
        return sim->DynamicDataHash;
    });
    versions->SetStatic(std::move(compiledContent), std::move(staticHash));
    versions->Store->Add("", "", versions->Store->GetDefault()); // for states without a version
    _player = std::make_unique<PlayerServices>(_clock, _environment, *versions);
    _versions = std::move(versions);

    _environment->Config = EnvConfig::FromJson(config);
    _tracing.Level = ReadLevel(config, "end_point_tracing", EndPointTracingLevel::None);
    QzLogger::LogNormal("DLLExports", "Server ProtoData took {0}s to load", (_clock.Elapsed() - start).TotalSeconds());
}

void ServerHost::RequireStarted() const {
    if (!_player) throw InvalidOperationException("The server has no content: call Init first, and it has to succeed");
}

void ServerHost::RequireTypeVersions() const {
    if (!_canStorePlayers)
        throw InvalidOperationException(
            "'versions.serialization' of Init isn't this build's serialization.json. Without "
            "it nothing could ever read the states that this server writes");
}

namespace {

// Formats actions for the log, without secrets. ToString() is only called if the message is actually logged.
struct ShownActions {
    const JsonValue& actions;
    std::string ToString() const {
        JsonValue shown = WithoutSecrets(actions);
        if (shown.Is<JsonObject>())
            shown.Edit<JsonObject>().Remove("publish_stats"); // these records are long, and the telemetry has them
        return shown.ToJson();
    }
};

} // namespace

static void LogActions(const ResultEnvelope& answer) {
    if (const auto* actions = answer.actions.TryAs<JsonObject>(); actions && !actions->IsEmpty())
        QzLogger::LogDebug("Actions", "actions: {0}", ShownActions{answer.actions});
    if (!answer.dependent_action.IsNull())
        QzLogger::LogDebug("Actions", R"(dependent_action: {{"name":{0},"data":{1}}})", answer.dependent_action["name"],
                           ShownActions{answer.dependent_action["data"]});
}

std::string ServerHost::Answer(Text endpoint, const Work& work) {
    if (!endpoint.empty()) _tracing.Begin(endpoint);
    ResultEnvelope answer;
    try {
        answer = work();
        LogActions(answer);
    } catch (...) {
        answer = ResultEnvelope::Failed(std::current_exception());
    }
    JsonObject json = answer.ToJson();
    _tracing.Finish(json);
    return JsonValue(std::move(json)).ToJson();
}

std::string ServerHost::AnswerForPlayer(Text endpoint, const Work& work) {
    return Answer(endpoint, [&]() -> ResultEnvelope {
        RequireStarted();
        RequireTypeVersions();
        // The player's events are published on a separate dispatcher that only exists during this call.
        const auto quarantine = SimEventDomains::Meta()->StartQuarantinedSection();
        struct StoreCleanup {
            LazyPersistencyStore& store;
            ~StoreCleanup() { store.EjectPersistencyRecord(); }
        } cleanup{Store()};
        try {
            return work();
        } catch (const DCC::Shared::InvalidDCCVersionException&) {
            return ResultEnvelope::InvalidVersion(ReadContentVersion(Store()));
        }
    });
}

} // namespace Brackwen::Server
