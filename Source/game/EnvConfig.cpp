#include "game/EnvConfig.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Strings.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim {

void Describe(DescriptionOf<EnvConfig::State>& type) {
    using enum EnvConfig::State;
    type.Inside<EnvConfig>();
    type.Enumerator("None", None).Enumerator("Hash", Hash).Enumerator("Data", Data);
}
QZ_RECORD(EnvConfig, ProtoDataVersion, IsDebugEnv, UploadDebugState, CollectState, AgreementsVersion)

void GlobalContexts::Env::Describe(DescriptionOf<Env>& type) {
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("Config", &Env::Config);
}

std::string EnvConfig::GetProtoDataVersion(const JsonValue& json) {
    return Json::GetValue<std::string>(json, {"versions", "protodata", "app"});
}

EnvConfig EnvConfig::FromJson(const JsonValue& json) {
    EnvConfig config;
    config.IsDebugEnv = Json::GetValue<bool>(json, "enable_debug_session");
    config.UploadDebugState = Json::GetValue<bool>(json, "upload_debug_state");
    config.ProtoDataVersion = GetProtoDataVersion(json);
    QzLogger::LogNormal("Server", "EnvConfig.ProtoDataVersion = {0}", config.ProtoDataVersion);
    config.AgreementsVersion = Json::GetValue<int64_t>(json, "agreements_version");
    const std::string collected = ToLower(Json::GetValue<std::string>(json, "collect_state"));
    config.CollectState = collected == "hash" ? State::Hash : collected == "data" ? State::Data : State::None;
    return config;
}

} // namespace Brackwen::Sim
